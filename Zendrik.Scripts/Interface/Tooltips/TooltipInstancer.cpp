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

constexpr int MaxTooltipIndex = 100;  // the highest index that TakeFreeIndex gives to a tooltip
constexpr double SecondsBetweenTooltips = 0.3;

// Holds what all tooltips share, until the program ends.
struct TooltipRun {
  Engine::Ref<Engine::Scene> Run = Engine::World::Current().FirstScene();  // exists as long as the program runs
  AssetManagement::AssetLoader<Engine::Object> Loader;
  std::set<std::string> KeysToReset, KeysToDelete;  // the saved values that DeleteSavedKeys sets to 0 or deletes
  double NextTooltipAt = 0;  // a tap opens no tooltip before this time, so that two quick taps don't open two

  void OnQuitting() { TooltipInstancer::DeleteSavedKeys(); }
  Framework::Subscription Quitting =
      Engine::Application::Current().Quitting.Listen(Framework::On<&TooltipRun::OnQuitting>(this));
};

// Tests start the game several times within one program. Each time, the first scene is a new one.
TooltipRun& Tooltips() {
  static std::optional<TooltipRun> run;
  if (!run || !run->Run) run.emplace();
  return *run;
}

// The program saves which tooltips of a screen have opened, by the screen's number or name. `owner` is the object that
// the tooltip explains.
std::string ScreenIdOf(const Engine::Object& owner, const BaseTooltipData& data) {
  const bool hasNumber = data.ConnectedWindow != 0;
  if (hasNumber) return std::to_string(data.ConnectedWindow);

  // Screens lie in layers, and the layers in the root, which has no parent.
  for (const Engine::Object* object = &owner; object; object = object->Parent()) {
    const Engine::Object* const layer = object->Parent();
    const Engine::Object* const root = layer ? layer->Parent() : nullptr;
    const bool isScreen = root && !root->Parent();
    if (isScreen) return object->Name();
  }
  return "0";  // the object isn't in a screen
}

// The program saves here which tooltips have opened by themselves.
Engine::Preferences& TooltipKeys() {
  return Engine::Application::Current().Preferences();
}

}  // namespace

void TooltipInstancer::DeclareFields(Framework::Fields<TooltipInstancer> fields) {
  Framework::Members<&TooltipInstancer::_data, &TooltipInstancer::_beside>()(fields);
}

std::string TooltipInstancer::ShowedStatusSaveKey() const {
  return fmt::format("TTSS_w{}_i{}", ScreenIdOf(Owner(), *_data), _data->Index);
}

// TakeFreeIndex saves here the last index that it has given to a tooltip of this screen and kind.
std::string TooltipInstancer::LastAvailableIndexSaveKey() const {
  return fmt::format("TTLAI_w{}_t{}", ScreenIdOf(Owner(), *_data), static_cast<int>(_data->Type()));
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

void TooltipInstancer::SetTooltipActiveStatus(bool isActive) {
  _activeStatus = isActive;
  if (isActive) {
    HandleAutoShow();  // some tooltips now open by themselves
  } else {
    HandleDisable();
  }
}

void TooltipInstancer::HandleDisable() {
  if (_data->AutoIncrementIndex) FreeIndices();
  TryCloseTooltip();
}

// By its number, the program remembers that a tooltip has opened by itself. The tooltips of a screen get the numbers 0,
// 1, 2 and so on (TakeFreeIndex), and the last one is saved. When this is deleted, the numbers begin with 0 again.
void TooltipInstancer::FreeIndices() {
  const std::string lastIndexKey = LastAvailableIndexSaveKey();
  if (_data->Mode == AutoShowMode::Always) {
    TooltipKeys().DeleteKey(lastIndexKey);  // at once, for nobody has to recognise a tooltip that may always open
  } else {
    // In this run of the program, the tooltip must not open by itself again, so no other tooltip may get its number.
    // DeleteSavedKeys deletes the key when the program ends.
    Tooltips().KeysToDelete.insert(lastIndexKey);
  }
}

// Called when the tooltip is activated.
void TooltipInstancer::HandleAutoShow() {
  if (!MayOpenByItself()) return;

  // By its number (Index), MayOpenByItself will recognise that this tooltip has opened before. Some tooltips have a
  // fixed number. Those with AutoIncrementIndex get the next free one now, and keep it.
  const bool hasIndex = !_data->AutoIncrementIndex || TakeFreeIndex();
  if (!hasIndex) return;
  SaveOpening();
  Open();
}

// HasOpenedByItself reads what is saved here.
void TooltipInstancer::SaveOpening() {
  const std::string key = ShowedStatusSaveKey();
  TooltipKeys().SetInt(key, static_cast<int>(_data->Mode));

  // With the mode SessionSingle, the tooltip may open again in the next run of the program.
  if (_data->Mode == AutoShowMode::SessionSingle) Tooltips().KeysToReset.insert(key);
}

// Mode says how often the tooltip may open by itself: once in each run of the program, once and never again, or always.
bool TooltipInstancer::MayOpenByItself() {
  if (!_data->AutoShow || !Owner().IsActiveInScene()) return false;

  // The tooltips of a screen have numbers (Index). If the list isn't empty, only those in it open by themselves.
  const std::vector<int>& allowed = _data->AutoShowForIndices;
  const bool isAllowed = allowed.empty() || std::ranges::find(allowed, _data->Index) != allowed.end();
  if (!isAllowed) return false;
  return !HasOpenedByItself() || _data->Mode == AutoShowMode::Always;
}

bool TooltipInstancer::HasOpenedByItself() {
  // SaveOpening has saved the Mode that the tooltip had when it opened. 0 means that it hasn't opened. With
  // SessionSingle, DeleteSavedKeys sets this back to 0 when the program ends.
  const int savedNumber = TooltipKeys().GetInt(ShowedStatusSaveKey());
  if (savedNumber == 0) return false;

  // With GameSingle, the saved value stays for ever. But if a new version of the game has given the tooltip another
  // Mode since then, it may open again after all.
  const auto savedMode = static_cast<AutoShowMode>(savedNumber);
  const bool mayOpenAgain = savedMode == AutoShowMode::GameSingle && _data->Mode != AutoShowMode::GameSingle;
  if (mayOpenAgain) TooltipKeys().SetInt(ShowedStatusSaveKey(), 0);
  return !mayOpenAgain;
}

// Gives the tooltip a number of its own, by which the program remembers that it has opened by itself. Returns false if
// none is free.
bool TooltipInstancer::TakeFreeIndex() {
  const int lastIndex = TooltipKeys().GetInt(LastAvailableIndexSaveKey(), -1);  // -1 if no tooltip has got an index yet
  const bool areAllTaken = lastIndex >= MaxTooltipIndex;
  if (areAllTaken) {
    Engine::Logger::LogError("The maximum number of tooltips has been exceeded");
    return false;
  }
  _data->Index = lastIndex + 1;
  TooltipKeys().SetInt(LastAvailableIndexSaveKey(), _data->Index);
  return true;
}

void TooltipInstancer::OnPointerDown(Engine::PointerEvent& event) {
  // If the tooltip was open, OnTouch has closed it in this frame, because of this touch. The same touch must not open
  // it again, neither here nor in OnPointerClick.
  _hasPressClosed = _closedInFrame == Engine::Time::Frame();
  if (IsInteractBlocked() || _view || _hasPressClosed) return;

  if (_data->InteractType == InteractType::PointerDown) {
    OpenUnlessTooSoon();
  } else if (_data->InteractType == InteractType::LongPointerDown) {
    _press.Stop();
    _press = StartRoutine(HoldPress(event.Position));
  }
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

// Called when the finger is lifted over the object, even if it has moved too far in between for a tap.
void TooltipInstancer::OnDragClick(Engine::PointerEvent&) {
  if (IsInteractBlocked()) return;
  const bool endsPress =
      _data->InteractType == InteractType::LongPointerDown && _data->HideCondition == HideCondition::Click;
  if (endsPress) CloseOrInterruptTooltip();
}

// Runs during a long press, and opens the tooltip after some time.
Framework::Awaiter<> TooltipInstancer::HoldPress(Engine::Vector2 pressedAt) {
  const double opensAt = Engine::Time::Now() + _data->InteractThreshold;
  _isCountingDown = true;  // while this is true, CloseOrInterruptTooltip knows that the tooltip hasn't opened yet

  do {
    co_await Engine::NextFrame();
    if (IsDraggedFrom(pressedAt)) co_return CloseOrInterruptTooltip();
  } while (Engine::Time::Now() < opensAt);
  OpenDuringPress();

  // With HideOnDrag, go on watching the finger, until TryCloseTooltip stops this coroutine.
  while (_data->HideOnDrag) {
    co_await Engine::NextFrame();
    if (IsDraggedFrom(pressedAt)) co_return CloseOrInterruptTooltip();
  }
}

bool TooltipInstancer::IsDraggedFrom(Engine::Vector2 pressedAt) const {
  const Engine::Vector2 moved = Engine::Input::Actions().Finger0Position.Value() - pressedAt;
  const float squaredDistance = Dot(moved, moved);  // the threshold is the square of a distance too
  return _data->HideOnDrag && squaredDistance >= _data->DragMagnitudeThreshold;
}

// The button is disabled, so that the player doesn't click it by lifting the finger.
void TooltipInstancer::OpenDuringPress() {
  _isCountingDown = false;
  _blocksButton = static_cast<bool>(_data->ButtonToBlock);
  if (_blocksButton) _data->ButtonToBlock->SetEnabled(false);
  Open();
}

void TooltipInstancer::CloseOrInterruptTooltip() {
  const bool wasTooShort = _isCountingDown;
  TryCloseTooltip();
  if (wasTooShort && _data->ButtonToBlock) _data->ButtonToBlock->Clicked.Raise();  // a short press is a click
}

void TooltipInstancer::OpenUnlessTooSoon() {
  if (Engine::Time::Now() < Tooltips().NextTooltipAt) return;
  Tooltips().NextTooltipAt = Engine::Time::Now() + SecondsBetweenTooltips;
  Open();
}

void TooltipInstancer::Open() {
  const bool isOpen = _view || _life.IsRunning();
  if (!isOpen && Owner().IsActiveInScene()) _life = StartRoutine(Run());
}

Framework::Awaiter<> TooltipInstancer::Run() {
  const Engine::Object* const source = co_await Tooltips().Loader.LoadAssetAsync("Tooltip");
  if (!source) co_return;
  Engine::Object& parent = _beside ? *_beside : Owner();  // the tooltip is shown beside this object
  _view = parent.AddChild(source->Clone()).Find<TooltipView>();
  try {
    co_await _data->Prepare(*_view);
    _view->Show(*_data);
  } catch (...) {
    // What the tooltip should show couldn't be loaded. Remove it, so that it doesn't stay half empty.
    const auto view = std::exchange(_view, nullptr);
    if (view) view->Close();
    throw;
  }

  // The next touch closes the tooltip, wherever on the screen the finger is.
  _touches = Engine::Input::Actions().Finger0Touch.Performed.Listen(Framework::On<&TooltipInstancer::OnTouch>(this));
  const bool closesByItself = _data->ShowTime > 0 && _data->InteractType == InteractType::Tap;
  if (!closesByItself) co_return;
  co_await Engine::Seconds(_data->ShowTime);  // if a touch closes the tooltip before, this function ends here
  TryCloseTooltip();
}

void TooltipInstancer::OnTouch(const Engine::InputAction&) {
  _closedInFrame = Engine::Time::Frame();  // so that OnPointerDown doesn't open it again by the same touch
  TryCloseTooltip();
}

void TooltipInstancer::TryCloseTooltip() {
  _life.Stop();   // ends Run
  _press.Stop();  // ends HoldPress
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
