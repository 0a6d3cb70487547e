// A small panel beside the button of the map. It tells the player when the mine is partly full or full. A click on it
// opens the map, and there the mine's popup.

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"
#include "Zendrik.Scripts/Features/Mining/MiningPopup.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// The parts and settings of the panel. Its animation has the clips "Show" and "Hide" for a reminder, and "ShowFull",
// "Idle" and "HideFull" for a full mine.
struct AutofarmHudUIView : UIView {
  int MinAutofarmTicksRequirement = 144;  // the panel is only shown if the mine has produced this many units
  float RemindTimeInSeconds = 500;        // between two reminders
  float DelayBeforeHideInSeconds = 2;     // how long a reminder can be seen
  float TimeToShakeInSeconds = 5;         // how often the panel shakes if the mine is full
  Ref<PanelUINotifyView> Notification;
  Ref<FlaggedButton> FlaggedGlobalMapButton;
  Ref<Engine::Animation> Animation;

  static void DeclareFields(Framework::Fields<AutofarmHudUIView> fields) {
    using Self = AutofarmHudUIView;
    UIView::DeclareFields(fields);
    Members<&Self::MinAutofarmTicksRequirement, &Self::RemindTimeInSeconds, &Self::DelayBeforeHideInSeconds,
            &Self::TimeToShakeInSeconds, &Self::Notification, &Self::FlaggedGlobalMapButton, &Self::Animation>()(
        fields);
  }
};

// While the mine is partly full, the panel comes up from time to time as a reminder. While the mine is full, the panel
// stays, and shakes every few seconds.
class AutofarmHudUIPresenter : public IScopeTickable<SessionInstaller> {
 public:
  AutofarmHudUIPresenter(Shared::IUser& user, MapBtnUIPresenter& mapButton, AutoRewardPopUpNViewModel& popup,
                         ButtonsInteractableController& buttons)
      : _user(user),
        _mapButton(mapButton),
        _popup(popup),
        _buttons(buttons),
        _mined(user.GetCounter("current_mining_amount")),
        _most(user.GetCounter("max_afk_mining_amount")) {}

  // A small panel beside the map's button tells how full the mine is.
  void ScopeTick() override {
    const Ref<MapBtnUIView> button = _mapButton.View();
    const bool isSeen = button && button->IsActiveInScene();
    const bool hasAppeared = isSeen && !_wasSeen;  // the player sees the button again, for example after a fight
    _wasSeen = isSeen;
    if (!isSeen) return _reminder.Stop();
    if (!_view) SetView(*button->AutofarmNotificationWidget->Find<AutofarmHudUIView>());

    _time += Engine::Time::Delta();  // the seconds since the panel's last animation began
    const State state = SelectState();
    if (state != _state) return Enter(state);
    if (_state == State::Full) ShakeIfDue(hasAppeared);
    if (_state == State::PartlyFull) RemindIfDue(hasAppeared);
  }

 private:
  // How full the mine is. While it has produced only a little, this is still Empty.
  enum class State { Empty, PartlyFull, Full };

  // The panel beside the button of the map tells that the player's mine is full of supplies, or partly full. This is
  // called once, when the player sees the button for the first time.
  void SetView(AutofarmHudUIView& panel) {
    _view = panel;
    FlaggedButton& clickablePanel = *panel.FlaggedGlobalMapButton;  // a click on the panel opens the map, too

    // The panel is blocked together with the buttons at the bottom of the board.
    _buttons.Add(ButtonGroup::PathBottomPanel, clickablePanel.Interactable);
    _clicks.OnClick(clickablePanel.Button, [this] {
      _popup.ShowAtStateActivate.SetValue(true);    // on the map, the popup with the mine's supplies opens by itself
      _mapButton.OnGlobalMapBtnClickEvent.Raise();  // opens the map
    });
    Enter(State::Empty);  // hides the panel until the mine is partly full
  }

  void ShakeIfDue(bool hasAppeared) {
    const bool shakesAgain = _time >= _view->TimeToShakeInSeconds;
    if (hasAppeared || shakesAgain) Play("Idle");  // the clip in which the panel shakes
  }

  void RemindIfDue(bool hasAppeared) {
    if (hasAppeared) EndReminder();  // a reminder may have been interrupted when the button disappeared
    const bool isTimeToRemind = _time > _view->RemindTimeInSeconds;
    if (isTimeToRemind) _reminder.Start(Remind());  // this also sets _time to 0
  }

  // During the tutorial, and before the player has a mine, the panel stays hidden.
  State SelectState() const {
    const bool hasMine = _most.Amount() > 0;
    if (!hasMine || !IsTutorialComplete(_user)) return State::Empty;
    if (_mined.Amount() >= _most.Amount()) return State::Full;
    return _mined.Amount() >= _view->MinAutofarmTicksRequirement ? State::PartlyFull : State::Empty;
  }

  // For a partly full mine, the panel comes up for some seconds as a reminder. For a full mine, it stays.
  void Enter(State state) {
    const bool wasFull = _state == State::Full;
    _state = state;
    if (wasFull) Play("HideFull");  // ends early, because the panel now disappears or comes up as a reminder
    _reminder.Stop();
    _view->Owner().SetActive(state != State::Empty);
    _view->Notification->SetActiveState(state == State::Full, _user);  // a small mark at the button of the map
    if (state == State::Full) Play("ShowFull");
    if (state == State::PartlyFull) _reminder.Start(Remind());
  }

  Awaiter<> Remind() {
    co_await Engine::Seconds(Play("Show") + _view->DelayBeforeHideInSeconds);
    if (_view) co_await Engine::Seconds(Play("Hide"));  // the button of the map may have been destroyed meanwhile
    if (_view) EndReminder();
  }

  // Hides the reminder at once. A small mark stays at the button of the map.
  void EndReminder() {
    DataBinding::AnimationExtension::SetLastFrame(*_view->Animation, "Hide");
    _view->Notification->SetActiveState(true, _user);
  }

  // Returns how many seconds the clip lasts. The time until the next reminder is counted from here.
  float Play(const char* clip) {
    _time = 0;
    return DataBinding::AnimationExtension::PlayFromStart(*_view->Animation, clip);
  }

  Shared::IUser& _user;
  MapBtnUIPresenter& _mapButton;
  AutoRewardPopUpNViewModel& _popup;
  ButtonsInteractableController& _buttons;
  Shared::ICounterData &_mined, &_most;  // how many units the mine has produced, and how many it can hold
  Ref<AutofarmHudUIView> _view;
  State _state = State::Empty;
  float _time = 0;  // seconds since the last animation began
  bool _wasSeen = false;
  Bindings _clicks;
  Framework::Tasks _reminder;
};

namespace {

const Register<AutofarmHudUIView> classes;
const Services<AutofarmHudUIPresenter> services;

}  // namespace
}  // namespace Zendrik::Game
