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
constexpr double SecondsBetweenTooltips = 0.3;

// What all tooltips share, from the start of the program to its end.
struct TooltipRun {
  Engine::Ref<Engine::Scene> Run = Engine::World::Current().FirstScene();  // exists as long as the program runs
  AssetManagement::AssetLoader<Engine::Object> Loader;
  std::set<std::string> KeysToReset, KeysToDelete;  // the saved values that DeleteSavedKeys sets to 0 or deletes
  double NextTooltipAt = 0;  // a tap opens no tooltip before this time, so that two quick taps don't open two

  void OnQuitting() { TooltipInstancer::DeleteSavedKeys(); }
  Framework::Subscription Quitting =
      Engine::Application::Current().Quitting.Listen(Framework::On<&TooltipRun::OnQuitting>(this));
};

// Returns the present run. If its first scene is destroyed, the program has started again, as it does in tests.
TooltipRun& Tooltips() {
  static std::optional<TooltipRun> run;
  if (!run || !run->Run) run.emplace();
  return *run;
}

// Returns the name of the screen in which the tooltip's object lies. If content gives the screen a number, returns
// that.
std::string WindowOf(const Engine::Object& owner, const BaseTooltipData& data) {
  std::vector<const Engine::Object*> ancestors;
  for (const Engine::Object* object = &owner; object; object = object->Parent()) ancestors.push_back(object);

  // The last ancestor is the root of all layers. The one before it is a layer, and the one before that is the screen.
  const bool isInScreen = ancestors.size() >= 3;
  if (data.ConnectedWindow != 0 || !isInScreen) return std::to_string(data.ConnectedWindow);
  return ancestors[ancestors.size() - 3]->Name();
}

// The file in which the program remembers which tooltips have opened by themselves.
Engine::Preferences& TooltipKeys() {
  return Engine::Application::Current().Preferences();
}

}  // namespace

void TooltipInstancer::DeclareFields(Framework::Fields<TooltipInstancer> fields) {
  Framework::Members<&TooltipInstancer::_data, &TooltipInstancer::_beside>()(fields);
}

// The key under which it is saved whether this tooltip has opened by itself.
std::string TooltipInstancer::ShowedStatusSaveKey() const {
  return fmt::format("TTSS_w{}_i{}", WindowOf(Owner(), *_data), _data->Index);
}

// The key under which the last index is saved that a tooltip of this kind has got on this screen.
std::string TooltipInstancer::LastAvailableIndexSaveKey() const {
  return fmt::format("TTLAI_w{}_t{}", WindowOf(Owner(), *_data), static_cast<int>(_data->Type()));
}

void TooltipInstancer::DeleteSavedKeys() {
  for (const std::string& key : Tooltips().KeysToReset) TooltipKeys().SetInt(key, 0);
  for (const std::string& key : Tooltips().KeysToDelete) TooltipKeys().DeleteKey(key);
}

bool TooltipInstancer::IsInteractBlocked() const {
  const bool isActive = _activeStatus || _data->IgnoreActiveStatusRequirement;
  return !_data->ShowOnInteract || !isActive;
}

TooltipView* TooltipInstancer::Shown() const {
  return _view && _view->IsActiveInScene() ? _view.Get() : nullptr;
}

// Activates the tooltip, which may open it by itself, or deactivates and closes it.
void TooltipInstancer::SetTooltipActiveStatus(bool isActive) {
  _activeStatus = isActive;
  if (isActive) {
    HandleAutoShow();
  } else {
    HandleDisable();
  }
}

// Closes the tooltip.
void TooltipInstancer::HandleDisable() {
  // With AutoIncrementIndex, the tooltips get the indices 0, 1, 2 and so on as they open by themselves. Begin at 0
  // again: at once, or in the next run of the program.
  if (_data->AutoIncrementIndex) {
    if (_data->Mode == AutoShowMode::Always) {
      TooltipKeys().DeleteKey(LastAvailableIndexSaveKey());
    } else {
      Tooltips().KeysToDelete.insert(LastAvailableIndexSaveKey());
    }
  }
  TryCloseTooltip();
}

// Opens the tooltip by itself, if content wants this, and if it hasn't been opened too often already.
void TooltipInstancer::HandleAutoShow() {
  if (!_data->AutoShow || !Owner().IsActiveInScene()) return;
  const std::vector<int>& indices = _data->AutoShowForIndices;
  const bool mayOpenByItself = indices.empty() || std::ranges::find(indices, _data->Index) != indices.end();
  if (!mayOpenByItself) return;

  // When a tooltip opens by itself, its Mode is saved. Nothing, or 0, is saved if it never has.
  const auto savedMode = static_cast<AutoShowMode>(TooltipKeys().GetInt(ShowedStatusSaveKey()));
  const bool wasShown = savedMode != AutoShowMode();
  const bool hasNewMode = savedMode == AutoShowMode::GameSingle && _data->Mode != savedMode;
  if (hasNewMode) {
    // It was to open once and never again, but it has another mode now. So begin again.
    TooltipKeys().SetInt(ShowedStatusSaveKey(), 0);
  } else if (wasShown && _data->Mode != AutoShowMode::Always) {
    return;
  }

  if (_data->AutoIncrementIndex) {
    const int lastIndex = TooltipKeys().GetInt(LastAvailableIndexSaveKey(), -1);
    if (lastIndex >= MaxTooltipIndex) {
      return Engine::Logger::LogError("The maximum number of tooltips has been exceeded");
    }
    _data->Index = lastIndex + 1;
    TooltipKeys().SetInt(LastAvailableIndexSaveKey(), _data->Index);
  }

  TooltipKeys().SetInt(ShowedStatusSaveKey(), static_cast<int>(_data->Mode));
  if (_data->Mode == AutoShowMode::SessionSingle) Tooltips().KeysToReset.insert(ShowedStatusSaveKey());
  Open();
}

// Called when the finger touches the object. Opens the tooltip, or waits until the press is long enough for it.
void TooltipInstancer::OnPointerDown(Engine::PointerEvent& event) {
  // Each touch closes an open tooltip. If it was this one, the same touch must not open it again.
  _hasPressClosed = _closedInFrame == Engine::Time::Frame();
  if (IsInteractBlocked() || _view || _hasPressClosed) return;

  if (_data->InteractType == InteractType::PointerDown) OpenUnlessTooSoon();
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
  const bool canOpen = !_view && !_hasPressClosed && !IsInteractBlocked();
  if (_data->InteractType == InteractType::Tap && canOpen) OpenUnlessTooSoon();
  OnDragClick(event);
}

// Called when the finger is lifted from the object, also if it has moved meanwhile.
void TooltipInstancer::OnDragClick(Engine::PointerEvent&) {
  if (IsInteractBlocked()) return;
  const bool endsPress =
      _data->InteractType == InteractType::LongPointerDown && _data->HideCondition == HideCondition::Click;
  if (endsPress) CloseOrInterruptTooltip();
}

// Runs during a long press: opens the tooltip after some time. With HideOnDrag, also watches the finger after that, and
// closes the tooltip when the finger has moved too far.
Framework::Awaiter<> TooltipInstancer::HoldPress(Engine::Vector2 pressedAt) {
  const double opensAt = Engine::Time::Now() + _data->InteractThreshold;
  _isCountingDown = true;
  while (_isCountingDown || _data->HideOnDrag) {
    co_await Engine::NextFrame();
    const Engine::Vector2 moved = Engine::Input::Actions().Finger0Position.Value() - pressedAt;
    const float squaredDistance = Dot(moved, moved);
    const bool isDragged = _data->HideOnDrag && squaredDistance >= _data->DragMagnitudeThreshold;
    if (isDragged) co_return CloseOrInterruptTooltip();

    const bool isTimeUp = _isCountingDown && Engine::Time::Now() >= opensAt;
    if (!isTimeUp) continue;
    _isCountingDown = false;
    _blocksButton = static_cast<bool>(_data->ButtonToBlock);
    if (_blocksButton) _data->ButtonToBlock->SetEnabled(false);
    Open();
  }
}

// Ends a long press. If it was too short to open the tooltip, it clicks the button instead.
void TooltipInstancer::CloseOrInterruptTooltip() {
  const bool wasTooShort = _isCountingDown;
  TryCloseTooltip();
  if (wasTooShort && _data->ButtonToBlock) _data->ButtonToBlock->Clicked.Raise();
}

// Opens the tooltip, unless another one was opened a moment ago.
void TooltipInstancer::OpenUnlessTooSoon() {
  if (Engine::Time::Now() < Tooltips().NextTooltipAt) return;
  Tooltips().NextTooltipAt = Engine::Time::Now() + SecondsBetweenTooltips;
  Open();
}

void TooltipInstancer::Open() {
  const bool isOpen = _view || _life.IsRunning();
  if (!isOpen && Owner().IsActiveInScene()) _life = StartRoutine(Run());
}

// Loads the tooltip, shows it, and closes it after ShowTime, if it has one.
Framework::Awaiter<> TooltipInstancer::Run() {
  const Engine::Object* const source = co_await Tooltips().Loader.LoadAssetAsync("Tooltip");
  if (!source) co_return;
  Engine::Object& parent = _beside ? *_beside : Owner();
  _view = parent.AddChild(source->Clone()).Find<TooltipView>();
  try {
    co_await _data->Prepare(*_view);
    _view->Show(*_data);
  } catch (...) {
    const auto view = std::exchange(_view, nullptr);
    if (view) view->Close();
    throw;
  }

  // The next touch closes the tooltip, wherever it is.
  _touches = Engine::Input::Actions().Finger0Touch.Performed.Listen(Framework::On<&TooltipInstancer::OnTouch>(this));
  const bool closesByItself = _data->ShowTime > 0 && _data->InteractType == InteractType::Tap;
  if (!closesByItself) co_return;
  co_await Engine::Seconds(_data->ShowTime);
  TryCloseTooltip();
}

// Called when the finger touches the screen anywhere while the tooltip is open.
void TooltipInstancer::OnTouch(const Engine::InputAction&) {
  _closedInFrame = Engine::Time::Frame();
  TryCloseTooltip();
}

// Closes the tooltip, or stops opening it, and lets the button be pressed again.
void TooltipInstancer::TryCloseTooltip() {
  _life.Stop();
  _press.Stop();
  _isCountingDown = false;
  _touches = {};

  const bool wasButtonBlocked = std::exchange(_blocksButton, false);
  if (wasButtonBlocked && _data->ButtonToBlock) _data->ButtonToBlock->SetEnabled(true);
  const auto view = std::exchange(_view, nullptr);
  if (view) view->Close();
}

void TooltipInstancer::OnDisabled() {
  if (_view) Destroy(_view->Owner());  // at once, for an animation would not be seen
  TryCloseTooltip();
}

}  // namespace Zendrik::Game
