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

// Holds what all tooltips share, from the start of the program to its end.
struct TooltipRun {
  Engine::Ref<Engine::Scene> Run = Engine::World::Current().FirstScene();  // exists as long as the program runs
  AssetManagement::AssetLoader<Engine::Object> Loader;
  std::set<std::string> KeysToReset, KeysToDelete;  // the saved values that DeleteSavedKeys sets to 0 or deletes
  double NextTooltipAt = 0;  // a tap opens no tooltip before this time, so that two quick taps don't open two

  void OnQuitting() { TooltipInstancer::DeleteSavedKeys(); }
  Framework::Subscription Quitting =
      Engine::Application::Current().Quitting.Listen(Framework::On<&TooltipRun::OnQuitting>(this));
};

// Returns what all tooltips share. If the first scene is destroyed, the program has started again, as it does in tests.
// Then makes a new TooltipRun.
TooltipRun& Tooltips() {
  static std::optional<TooltipRun> run;
  if (!run || !run->Run) run.emplace();
  return *run;
}

// The program saves which tooltips of a screen have opened. Returns the id by which it knows the screen: its number in
// the tooltip's data (ConnectedWindow), or its name if it has no number. `owner` is the object that the tooltip
// explains.
std::string ScreenIdOf(const Engine::Object& owner, const BaseTooltipData& data) {
  const bool hasNumber = data.ConnectedWindow != 0;
  if (hasNumber) return std::to_string(data.ConnectedWindow);

  // Find the screen that contains the object. Screens lie in layers, and the layers in the root, which has no parent.
  for (const Engine::Object* object = &owner; object; object = object->Parent()) {
    const Engine::Object* const layer = object->Parent();
    const Engine::Object* const root = layer ? layer->Parent() : nullptr;
    const bool isScreen = root && !root->Parent();
    if (isScreen) return object->Name();
  }
  return "0";  // the object isn't in a screen
}

// Returns the store of settings on this device, where the program saves which tooltips have opened by themselves.
Engine::Preferences& TooltipKeys() {
  return Engine::Application::Current().Preferences();
}

}  // namespace

void TooltipInstancer::DeclareFields(Framework::Fields<TooltipInstancer> fields) {
  Framework::Members<&TooltipInstancer::_data, &TooltipInstancer::_beside>()(fields);
}

// Returns the key under which it is saved whether this tooltip has opened by itself.
std::string TooltipInstancer::ShowedStatusSaveKey() const {
  return fmt::format("TTSS_w{}_i{}", ScreenIdOf(Owner(), *_data), _data->Index);
}

// The tooltips of a screen can be numbered, and the last number is saved for each kind of tooltip. Returns the key
// under which it is saved.
std::string TooltipInstancer::LastAvailableIndexSaveKey() const {
  return fmt::format("TTLAI_w{}_t{}", ScreenIdOf(Owner(), *_data), static_cast<int>(_data->Type()));
}

void TooltipInstancer::DeleteSavedKeys() {
  for (const std::string& key : Tooltips().KeysToReset) TooltipKeys().SetInt(key, 0);
  for (const std::string& key : Tooltips().KeysToDelete) TooltipKeys().DeleteKey(key);
}

// Returns true if a touch of the object can't open the tooltip now.
bool TooltipInstancer::IsInteractBlocked() const {
  const bool isActive = _activeStatus || _data->IgnoreActiveStatusRequirement;
  return !_data->ShowOnInteract || !isActive;
}

TooltipView* TooltipInstancer::Shown() const {
  return _view && _view->IsActiveInScene() ? _view.Get() : nullptr;
}

// Activates the tooltip, or deactivates and closes it. Only an active tooltip opens when the player touches its object.
// If its data says so, it also opens by itself as soon as it is activated.
void TooltipInstancer::SetTooltipActiveStatus(bool isActive) {
  _activeStatus = isActive;
  if (isActive) {
    HandleAutoShow();
  } else {
    HandleDisable();
  }
}

// Closes the tooltip. If the tooltips of the screen are numbered (AutoIncrementIndex), also lets their numbers begin at
// 0 again.
void TooltipInstancer::HandleDisable() {
  if (_data->AutoIncrementIndex) RestartIndices();
  TryCloseTooltip();
}

// With AutoIncrementIndex, the tooltips of a screen that open by themselves are numbered: 0, 1, 2 and so on. The last
// number is saved. This function deletes the saved number, so that the next tooltip gets the number 0 again.
void TooltipInstancer::RestartIndices() {
  const std::string lastIndexKey = LastAvailableIndexSaveKey();

  // Tooltips that may open again and again get new numbers at once, and all others in the next run of the program.
  const bool canOpenAgain = _data->Mode == AutoShowMode::Always;
  if (canOpenAgain) {
    TooltipKeys().DeleteKey(lastIndexKey);
  } else {
    Tooltips().KeysToDelete.insert(lastIndexKey);  // DeleteSavedKeys deletes it at the end of the program
  }
}

// Called when the tooltip is activated. Opens it at once if its data says that it opens by itself.
void TooltipInstancer::HandleAutoShow() {
  if (!MayOpenByItself()) return;

  // With AutoIncrementIndex, each tooltip that opens by itself gets an index of its own, as long as there are any left.
  if (_data->AutoIncrementIndex && !TakeNextIndex()) return;

  // Save that the tooltip has opened, so that MayOpenByItself knows this next time. With the mode SessionSingle, it may
  // open again in the next run of the program. So what is saved here is set back to 0 at the end of this run.
  TooltipKeys().SetInt(ShowedStatusSaveKey(), static_cast<int>(_data->Mode));
  if (_data->Mode == AutoShowMode::SessionSingle) Tooltips().KeysToReset.insert(ShowedStatusSaveKey());
  Open();
}

// Returns true if the tooltip may open by itself now. Its Mode says how often it may do this: once in each run of the
// program (SessionSingle), once and never again (GameSingle), or Always.
bool TooltipInstancer::MayOpenByItself() {
  if (!_data->AutoShow || !Owner().IsActiveInScene()) return false;

  // Each tooltip of a screen can have an index. If AutoShowForIndices lists any indices, only the tooltips with these
  // indices open by themselves.
  const std::vector<int>& indices = _data->AutoShowForIndices;
  const bool hasRightIndex = indices.empty() || std::ranges::find(indices, _data->Index) != indices.end();
  if (!hasRightIndex) return false;
  return !HasOpenedByItself() || _data->Mode == AutoShowMode::Always;
}

// Returns true if the tooltip has opened by itself before.
bool TooltipInstancer::HasOpenedByItself() {
  // When the tooltip opens by itself, HandleAutoShow saves its Mode, which is never 0. With the mode SessionSingle, the
  // saved number becomes 0 again at the end of the program.
  const int savedNumber = TooltipKeys().GetInt(ShowedStatusSaveKey());
  if (savedNumber == 0) return false;

  // If the tooltip was to open once and never again, but its JSON file has another Mode now, forget that it has opened.
  const auto savedMode = static_cast<AutoShowMode>(savedNumber);
  const bool hasNewMode = savedMode == AutoShowMode::GameSingle && _data->Mode != savedMode;
  if (hasNewMode) TooltipKeys().SetInt(ShowedStatusSaveKey(), 0);
  return !hasNewMode;
}

// Numbers the tooltips of a screen, so that the program can remember which of them have opened: gives this tooltip the
// index after the last one. Logs an error and returns false if too many tooltips have got an index.
bool TooltipInstancer::TakeNextIndex() {
  const int lastIndex = TooltipKeys().GetInt(LastAvailableIndexSaveKey(), -1);
  if (lastIndex >= MaxTooltipIndex) {
    Engine::Logger::LogError("The maximum number of tooltips has been exceeded");
    return false;
  }
  _data->Index = lastIndex + 1;
  TooltipKeys().SetInt(LastAvailableIndexSaveKey(), _data->Index);
  return true;
}

// Called when the finger touches the object. Opens the tooltip, or waits until the press is long enough for it.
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

// Called when the finger is lifted. If the HideCondition is PointerUp, this ends a long press: the tooltip closes, or
// doesn't open if the press was too short.
void TooltipInstancer::OnPointerUp(Engine::PointerEvent&) {
  const bool endsPress =
      _data->InteractType == InteractType::LongPointerDown && _data->HideCondition == HideCondition::PointerUp;
  if (endsPress && !IsInteractBlocked()) CloseOrInterruptTooltip();
}

// Called when the player has tapped the object. Opens the tooltip if its InteractType is Tap.
void TooltipInstancer::OnPointerClick(Engine::PointerEvent& event) {
  const bool canOpen = !_view && !_hasPressClosed && !IsInteractBlocked();
  if (_data->InteractType == InteractType::Tap && canOpen) OpenUnlessTooSoon();
  OnDragClick(event);
}

// Called when the finger is lifted from the object, even if the finger has moved meanwhile. If the HideCondition is
// Click, this ends a long press: the tooltip closes, or doesn't open if the press was too short.
void TooltipInstancer::OnDragClick(Engine::PointerEvent&) {
  if (IsInteractBlocked()) return;
  const bool endsPress =
      _data->InteractType == InteractType::LongPointerDown && _data->HideCondition == HideCondition::Click;
  if (endsPress) CloseOrInterruptTooltip();
}

// Runs during a long press, and opens the tooltip after some time. If the finger is dragged away from `pressedAt`,
// where the press has begun, the tooltip doesn't open, or closes again.
Framework::Awaiter<> TooltipInstancer::HoldPress(Engine::Vector2 pressedAt) {
  const double opensAt = Engine::Time::Now() + _data->InteractThreshold;
  _isCountingDown = true;

  // Wait until the press is long enough.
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

// Returns true if the finger has moved so far from this place that the tooltip has to close. This is only possible with
// HideOnDrag.
bool TooltipInstancer::IsDraggedFrom(Engine::Vector2 pressedAt) const {
  const Engine::Vector2 moved = Engine::Input::Actions().Finger0Position.Value() - pressedAt;
  const float squaredDistance = Dot(moved, moved);  // the threshold is the square of a distance too
  return _data->HideOnDrag && squaredDistance >= _data->DragMagnitudeThreshold;
}

// Opens the tooltip while the finger still presses its object. If the object is a button, disables the button, so that
// the player doesn't click it by lifting the finger.
void TooltipInstancer::OpenDuringPress() {
  _isCountingDown = false;
  _blocksButton = static_cast<bool>(_data->ButtonToBlock);
  if (_blocksButton) _data->ButtonToBlock->SetEnabled(false);
  Open();
}

// Ends a long press, and closes the tooltip. If the press was too short to open the tooltip, clicks the button instead.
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

// Opens the tooltip, unless it is open already or its object can't be seen.
void TooltipInstancer::Open() {
  const bool isOpen = _view || _life.IsRunning();
  if (!isOpen && Owner().IsActiveInScene()) _life = StartRoutine(Run());
}

// Opens the tooltip: loads it and shows it. The next touch closes it. A tooltip that opens by a tap can also have a
// ShowTime, after which it closes by itself.
Framework::Awaiter<> TooltipInstancer::Run() {
  const Engine::Object* const source = co_await Tooltips().Loader.LoadAssetAsync("Tooltip");
  if (!source) co_return;
  Engine::Object& parent = _beside ? *_beside : Owner();  // the tooltip is shown beside this object
  _view = parent.AddChild(source->Clone()).Find<TooltipView>();
  try {
    co_await _data->Prepare(*_view);
    _view->Show(*_data);
  } catch (...) {
    // What the tooltip should show couldn't be loaded, or isn't right. Remove it, so that it doesn't stay half empty.
    const auto view = std::exchange(_view, nullptr);
    if (view) view->Close();
    throw;
  }

  // The next touch closes the tooltip, wherever on the screen the finger is.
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

// Closes the tooltip. If it is still loading, or a long press was to open it, it doesn't open any more. The button that
// was blocked during a long press can be pressed again.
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
