#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

#include <fmt/format.h>

#include <set>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Button.h"
#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipView.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TooltipInstancer> classes;

constexpr int MaxTooltipIndex = 100;
constexpr double TapGateSeconds = 0.3;

// What all tooltips of a run share.
struct TooltipRun {
  Engine::Ref<Engine::Scene> Run = Engine::World::Current().FirstScene();
  AssetManagement::AssetLoader<Engine::Object> Loader;
  std::set<std::string> KeysToReset, KeysToDelete;
  double GateOpensAt = 0;  // a time, so that nothing can leave it shut

  void OnQuitting() { TooltipInstancer::DeleteSavedKeys(); }
  Framework::Subscription Quitting =
      Engine::Application::Current().Quitting.Listen(Framework::On<&TooltipRun::OnQuitting>(this));
};

TooltipRun& Tooltips() {
  static std::optional<TooltipRun> run;
  if (!run || !run->Run) run.emplace();
  return *run;
}

// Where content names none, the screen that it lies in: that is a child of one of the layers.
std::string WindowOf(const Engine::Object& owner, const BaseTooltipData& data) {
  std::vector<const Engine::Object*> line;
  for (const Engine::Object* above = &owner; above; above = above->Parent()) line.push_back(above);
  return data.ConnectedWindow != 0 || line.size() < 3 ? std::to_string(data.ConnectedWindow)
                                                      : line[line.size() - 3]->Name();
}

Engine::Preferences& TooltipKeys() {
  return Engine::Application::Current().Preferences();
}

}  // namespace

void TooltipInstancer::DeclareFields(Framework::Fields<TooltipInstancer> fields) {
  Framework::Members<&TooltipInstancer::_data, &TooltipInstancer::_beside>()(fields);
}

std::string TooltipInstancer::ShowedStatusSaveKey() const {
  return fmt::format("TTSS_w{}_i{}", WindowOf(Owner(), *_data), _data->Index);
}

std::string TooltipInstancer::LastAvailableIndexSaveKey() const {
  return fmt::format("TTLAI_w{}_t{}", WindowOf(Owner(), *_data), static_cast<int>(_data->Type()));
}

void TooltipInstancer::DeleteSavedKeys() {
  for (const std::string& key : Tooltips().KeysToReset) TooltipKeys().SetInt(key, 0);
  for (const std::string& key : Tooltips().KeysToDelete) TooltipKeys().DeleteKey(key);
}

bool TooltipInstancer::IsInteractBlocked() const {
  return !_data->ShowOnInteract || !(_data->IgnoreActiveStatusRequirement || _activeStatus);
}

TooltipView* TooltipInstancer::Shown() const {
  return _view && _view->IsActiveInScene() ? _view.Get() : nullptr;
}

void TooltipInstancer::SetTooltipActiveStatus(bool isActive) {
  _activeStatus = isActive;
  isActive ? HandleAutoShow() : HandleDisable();
}

void TooltipInstancer::HandleDisable() {
  if (_data->AutoIncrementIndex && _data->Mode == AutoShowMode::Always) {
    TooltipKeys().DeleteKey(LastAvailableIndexSaveKey());
  } else if (_data->AutoIncrementIndex) {
    Tooltips().KeysToDelete.insert(LastAvailableIndexSaveKey());
  }
  TryCloseTooltip();
}

void TooltipInstancer::HandleAutoShow() {
  const std::vector<int>& indices = _data->AutoShowForIndices;
  if (!_data->AutoShow || !Owner().IsActiveInScene()) return;
  if (!indices.empty() && std::ranges::find(indices, _data->Index) == indices.end()) return;
  const auto shownAs = static_cast<AutoShowMode>(TooltipKeys().GetInt(ShowedStatusSaveKey()));
  if (shownAs == AutoShowMode::GameSingle && _data->Mode != shownAs) {
    TooltipKeys().SetInt(ShowedStatusSaveKey(), 0);
  } else if (shownAs != AutoShowMode() && _data->Mode != AutoShowMode::Always) {
    return;
  }
  if (_data->AutoIncrementIndex) {
    const int last = TooltipKeys().GetInt(LastAvailableIndexSaveKey(), -1);
    if (last >= MaxTooltipIndex) return Engine::Logger::LogError("The maximum number of tooltips has been exceeded");
    TooltipKeys().SetInt(LastAvailableIndexSaveKey(), _data->Index = last + 1);
  }
  TooltipKeys().SetInt(ShowedStatusSaveKey(), static_cast<int>(_data->Mode));
  if (_data->Mode == AutoShowMode::SessionSingle) Tooltips().KeysToReset.insert(ShowedStatusSaveKey());
  Open();
}

void TooltipInstancer::OnPointerDown(Engine::PointerEvent& event) {
  _hasPressClosed = _closedInFrame == Engine::Time::Frame();
  if (IsInteractBlocked() || _view || _hasPressClosed) return;
  if (_data->InteractType == InteractType::PointerDown) OpenThroughGate();
  if (_data->InteractType != InteractType::LongPointerDown) return;
  _press.Stop();
  _press = StartRoutine(HoldPress(event.Position));
}

void TooltipInstancer::OnPointerUp(Engine::PointerEvent&) {
  const bool endsPress =
      _data->InteractType == InteractType::LongPointerDown && _data->HideCondition == HideCondition::PointerUp;
  if (endsPress && !IsInteractBlocked()) CloseOrInterruptTooltip();
}

void TooltipInstancer::OnPointerClick(Engine::PointerEvent& event) {
  if (_data->InteractType == InteractType::Tap && !_view && !_hasPressClosed && !IsInteractBlocked()) OpenThroughGate();
  OnDragClick(event);
}

void TooltipInstancer::OnDragClick(Engine::PointerEvent&) {
  if (IsInteractBlocked()) return;
  if (_data->InteractType == InteractType::LongPointerDown && _data->HideCondition == HideCondition::Click) {
    CloseOrInterruptTooltip();
  }
}

Framework::Awaiter<> TooltipInstancer::HoldPress(Engine::Vector2 pressedAt) {
  const double opensAt = Engine::Time::Now() + _data->InteractThreshold;
  for (_isCountingDown = true; _isCountingDown || _data->HideOnDrag;) {
    co_await Engine::NextFrame();
    const Engine::Vector2 moved = Engine::Input::Actions().Finger0Position.Value() - pressedAt;
    if (_data->HideOnDrag && Dot(moved, moved) >= _data->DragMagnitudeThreshold) co_return CloseOrInterruptTooltip();
    if (!_isCountingDown || Engine::Time::Now() < opensAt) continue;
    _isCountingDown = false;
    _blocksButton = static_cast<bool>(_data->ButtonToBlock);
    if (_blocksButton) _data->ButtonToBlock->SetEnabled(false);
    Open();
  }
}

void TooltipInstancer::CloseOrInterruptTooltip() {
  const bool wasTooShort = _isCountingDown;
  TryCloseTooltip();
  if (wasTooShort && _data->ButtonToBlock) _data->ButtonToBlock->Clicked.Raise();
}

void TooltipInstancer::OpenThroughGate() {
  if (Engine::Time::Now() < Tooltips().GateOpensAt) return;
  Tooltips().GateOpensAt = Engine::Time::Now() + TapGateSeconds;
  Open();
}

void TooltipInstancer::Open() {
  if (!_view && !_life.IsRunning() && Owner().IsActiveInScene()) _life = StartRoutine(Run());
}

Framework::Awaiter<> TooltipInstancer::Run() {
  const Engine::Object* const source = co_await Tooltips().Loader.LoadAssetAsync("Tooltip");
  if (!source) co_return;
  _view = (_beside ? *_beside : Owner()).AddChild(source->Clone()).Find<TooltipView>();
  try {
    co_await _data->Prepare(*_view);
    _view->Show(*_data);
  } catch (...) {
    if (const auto view = std::exchange(_view, nullptr)) view->Close();
    throw;
  }
  _touches = Engine::Input::Actions().Finger0Touch.Performed.Listen(Framework::On<&TooltipInstancer::OnTouch>(this));
  if (_data->ShowTime <= 0 || _data->InteractType != InteractType::Tap) co_return;
  co_await Engine::Seconds(_data->ShowTime);
  TryCloseTooltip();
}

void TooltipInstancer::OnTouch(const Engine::InputAction&) {
  _closedInFrame = Engine::Time::Frame();
  TryCloseTooltip();
}

void TooltipInstancer::TryCloseTooltip() {
  _life.Stop();
  _press.Stop();
  _isCountingDown = false;
  _touches = {};
  if (std::exchange(_blocksButton, false) && _data->ButtonToBlock) _data->ButtonToBlock->SetEnabled(true);
  if (const auto view = std::exchange(_view, nullptr)) view->Close();
}

void TooltipInstancer::OnDisabled() {
  if (_view) Destroy(_view->Owner());
  TryCloseTooltip();
}

}  // namespace Zendrik::Game
