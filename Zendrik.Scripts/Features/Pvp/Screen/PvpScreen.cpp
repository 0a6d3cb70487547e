#include "Zendrik.Scripts/Features/Pvp/Screen/PvpScreen.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationPattern.h"
#include "Zendrik.Scripts/Common/Texts/TextChecks.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpState.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

using DataBinding::AnimationExtension::PlayFromStart;

// Shows one of the two players.
struct ProfileWidgetUIComponent : ViewComponent {
  Ref<Engine::Text> Nickname;
  Ref<Engine::Image> Avatar;
  Ref<Engine::Object> Revenge;
  Ref<DataBinding::StateGroup> Status;  // 0 while the player decides, then 1

  using Self = ProfileWidgetUIComponent;
  static constexpr Members<&Self::Nickname, &Self::Avatar, &Self::Revenge, &Self::Status> DeclareFields{};
};

struct DecisionUIComponent : ViewComponent {
  Ref<Engine::Button> FriendlyButton, HostileButton, InfoButton;
  Ref<Engine::Object> FriendlySelected, HostileSelected;
  Ref<Engine::Animation> SelectionButtonsAnimation, InfoAnimation, Animation;
  Ref<Engine::Localize> Title, Description;
  Ref<DataBinding::StateGroup> State;  // 0 for greeting, 1 for attacking, 2 before the player has decided

  using Self = DecisionUIComponent;
  static constexpr Members<&Self::FriendlyButton, &Self::HostileButton, &Self::InfoButton, &Self::FriendlySelected,
                           &Self::HostileSelected, &Self::SelectionButtonsAnimation, &Self::InfoAnimation,
                           &Self::Animation, &Self::Title, &Self::Description, &Self::State>
      DeclareFields{};
};

struct EmoteButtonUIComponent : Engine::Component {
  int AnimationActionIndex = 0;  // a PvpEmoteType

  static constexpr Members<&EmoteButtonUIComponent::AnimationActionIndex> DeclareFields{};
};

struct PvpChatBubbleUIComponent : ViewComponent {
  Ref<Engine::Text> Body;
  Ref<Engine::Animation> Animation;
  Engine::Vector3 Offset;  // where the bubble is, relative to the character's chest

  using Self = PvpChatBubbleUIComponent;
  static constexpr Members<&Self::Body, &Self::Animation, &Self::Offset> DeclareFields{};
};

struct PvpChatUIComponent : ViewComponent {
  Ref<PvpChatBubbleUIComponent> PlayerBubble, EnemyBubble;
  Ref<Engine::Button> ChatButton;
  Ref<Engine::InputField> ChatInput;

  using Self = PvpChatUIComponent;
  static constexpr Members<&Self::PlayerBubble, &Self::EnemyBubble, &Self::ChatButton, &Self::ChatInput>
      DeclareFields{};
};

struct PvpScreenUIComponent : ViewComponent {
  Ref<HealthBarUIComponent> Stats;
  Ref<DecisionUIComponent> Decision;
  Ref<Engine::Animation> EmotesPanel;
  Ref<PvpChatUIComponent> PvpChat;
  Ref<ProfileWidgetUIComponent> PlayerProfile, EnemyProfile;
  Ref<Engine::Image> TimeoutProgressBar;
  Ref<Engine::Object> TimeoutProgressBarRoot;
  Ref<Engine::Animation> Animation, PlayerPanelAnimation;

  using Self = PvpScreenUIComponent;
  static constexpr Members<&Self::Stats, &Self::Decision, &Self::EmotesPanel, &Self::PvpChat, &Self::PlayerProfile,
                           &Self::EnemyProfile, &Self::TimeoutProgressBar, &Self::TimeoutProgressBarRoot,
                           &Self::Animation, &Self::PlayerPanelAnimation>
      DeclareFields{};
};

class DecisionView : public View<PvpScreenViewModel, DecisionUIComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override {
    DecisionModel& model = ViewModel().Decision;
    const Shared::PvpDecisions& decisions = Shared::PvpDecisionDescription::Enum();
    OnClick(Instance().HostileButton, [&] { model.SetDecision(decisions.Attack); });
    OnClick(Instance().FriendlyButton, [&] { model.SetDecision(decisions.Greet); });
    Follow(model.DecisionMade, [this](const Shared::PvpDecisionDescription* decision) { Show(decision); });
    OnClick(Instance().InfoButton, [this] { ShowInfo(true); });
    Listen(model.HideInfo, [this] { ShowInfo(false); });
  }

  // Null means that the player hasn't chosen yet.
  void Show(const Shared::PvpDecisionDescription* decision) const {
    DecisionUIComponent& panel = Instance();
    const bool isHostile = decision == &Shared::PvpDecisionDescription::Enum().Attack;
    const bool isFriendly = decision && !isHostile;
    panel.HostileSelected->SetActive(isHostile);
    panel.FriendlySelected->SetActive(isFriendly);

    constexpr int friendlyState = 0, hostileState = 1, undecidedState = 2;
    if (!decision) {
      panel.State->SetState(undecidedState);
      return;
    }
    panel.State->SetState(isHostile ? hostileState : friendlyState);
    DataBinding::AnimationExtension::Reset(*panel.SelectionButtonsAnimation);  // the buttons pulse no longer
    panel.Title->SetTerm(isHostile ? "pvp_title_first_shoot" : "pvp_title_peace");
    panel.Description->SetTerm(isHostile ? "pvp_action_description_attack" : "pvp_action_description_friendly");
    PlayFromStart(*panel.Animation);
  }

  // The info explains greeting and attacking.
  void ShowInfo(bool isShown) {
    Engine::Animation& info = *Instance().InfoAnimation;
    if (info.IsPlaying() || isShown == _isInfoShown) return;
    _isInfoShown = isShown;
    PlayFromStart(info, isShown ? "Show" : "Hide");
  }

  bool _isInfoShown = false;
};

// A text that was typed but not sent stays in the text field.
class PvpChatView : public View<PvpScreenViewModel, PvpChatUIComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override {
    PvpChatUIComponent& chat = Instance();
    chat.ChatButton->Owner().SetActive(ViewModel().MayChat());
    OnClick(chat.ChatButton, [&chat] {
      chat.ChatInput->Owner().SetActive(true);
      chat.ChatInput->Focus();
    });
    Listen(chat.ChatInput->Submitted, [this](const std::string& line) {
      const bool isSent = ViewModel().Chat.SendMessage(line);
      if (isSent) Instance().ChatInput->SetText("");
    });
    Listen(ViewModel().Chat.PlayerNewMessage, [&chat](const std::string& line) { Say(*chat.PlayerBubble, line); });
    Listen(ViewModel().Chat.EnemyNewMessage, [&chat](const std::string& line) { Say(*chat.EnemyBubble, line); });
    Listen(ViewModel().UpdateViewField, [this] { Update(); });  // in each frame
  }

  static void Say(const PvpChatBubbleUIComponent& bubble, const std::string& line) {
    bubble.Owner().SetActive(true);
    bubble.Body->SetText(TextBeautifyHelper::Beautify(bubble.Body->Font(), line));
    PlayFromStart(*bubble.Animation);
  }

  // The text field is only visible while the player types, from a click on ChatButton on. When the time to choose
  // between greeting and attacking is over (IsTimeOut), it disappears in any case.
  void Update() const {
    const PvpChatUIComponent& chat = Instance();
    const bool isTyping = chat.ChatInput->IsFocused() && !ViewModel().IsTimeOut.Value();
    if (!isTyping) chat.ChatInput->Owner().SetActive(false);
    const PvpSceneRoot* const arena = ViewModel().Scene.Root();
    if (!arena) return;
    Place(*chat.PlayerBubble, *arena->CharacterSelf);
    Place(*chat.EnemyBubble, *arena->CharacterOther);
  }

  // Called in each frame, so the FollowingComponent is only needed for one step, and isn't kept.
  static void Place(const PvpChatBubbleUIComponent& bubble, const UserCharacterMono& speaker) {
    FollowingComponent()
        .SetFollower(Engine::Rectangle::Of(bubble.Owner()))
        .SetTarget(speaker.GetBoneTransform("Spine"))
        .SetOffset(bubble.Offset)
        .Reposition();
  }
};

class PvpScreenView : public ActivationView<PvpScreenViewModel, PvpScreenUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override {
    PvpScreenUIComponent& screen = Instance();
    AddView<DecisionView>(ViewModel(), *screen.Decision);
    AddView<PvpChatView>(ViewModel(), *screen.PvpChat);
    AddView<HealthBarView>(ViewModel().Stats.Bar, *screen.Stats);
    BindProfile(ViewModel().Model().PlayerProfileWidgetModel, *screen.PlayerProfile);
    BindProfile(ViewModel().Model().EnemyProfileWidgetModel, *screen.EnemyProfile);
    ConnectEmotes(*screen.EmotesPanel);
    Follow(ViewModel().Model().TimerLeftProgress, screen.TimeoutProgressBar);

    // When the time is over, everything disappears except the player's own health.
    Listen(ViewModel().IsTimeOut.Changed, [&screen](const bool&, const bool& isTimeOut) {
      screen.TimeoutProgressBarRoot->SetActive(!isTimeOut);
      if (isTimeOut) PlayFromStart(*screen.Animation, "Hide");
    });
  }

  // Emotes are gestures of the player's character.
  void ConnectEmotes(Engine::Animation& panel) {
    for (const EmoteButtonUIComponent* emote :
         panel.Owner().FindAllInChildren<EmoteButtonUIComponent>(Engine::Search::All)) {
      OnClick(emote->Owner().Find<Engine::Button>(),
              [this, index = emote->AnimationActionIndex] { ViewModel().ShowEmote(index); });
    }
    // The panel disappears a little earlier than the rest of the screen.
    Listen(ViewModel().AreEmotesHidden.Changed, [&panel](const bool&, const bool& areHidden) {
      if (areHidden) PlayFromStart(panel, "Hide");
    });
  }

  void BindProfile(const ProfileWidgetModel& model, ProfileWidgetUIComponent& profile) {
    Follow(model.Nickname, profile.Nickname);
    Follow(model.AvatarId, [&profile](const std::string& id) { ShowAvatar(*profile.Avatar, id); });
    Follow(model.IsRevenge, profile.Revenge);
    Follow(model.IsReady, [&profile](bool isReady) { profile.Status->SetState(isReady); });  // has the player decided?
  }

  void Activate() override {
    ActivationView::Activate();
    for (const auto& animation : ShowAnimations()) DataBinding::AnimationExtension::Reset(*animation, "Show");
    StartTask(PlayShowAnimations());
  }

  // The first frames take long, because so much is shown for the first time, and the player wouldn't see the beginning
  // of these animations.
  Awaiter<> PlayShowAnimations() {
    constexpr int SKIP_FRAMES_TO_SHOW_ANIMATIONS = 20;
    for (int frame = 0; frame < SKIP_FRAMES_TO_SHOW_ANIMATIONS; ++frame) co_await Engine::NextFrame();
    if (ViewModel().IsTimeOut.Value()) co_return;  // the time is over already
    for (const auto& animation : ShowAnimations()) PlayFromStart(*animation, "Show");
  }
  std::array<Ref<Engine::Animation>, 2> ShowAnimations() const {
    return {Instance().Animation, Instance().PlayerPanelAnimation};
  }
};

struct PvpScreenUIFactory : ViewFactory<PvpScreenUIComponent, PvpScreenViewModel, PvpScreenView> {};

bool PvpScreenViewModel::MayChat() const {
  return IsTutorialComplete(_user);
}

void PvpScreenViewModel::ShowEmote(int animationActionIndex) {
  if (!AreEmotesHidden.Value()) Emotes.ShowEmote(animationActionIndex);
}

Awaiter<> PvpScreenViewModel::Activate() {
  Emotes.EmotesLocked = false;
  AreEmotesHidden.SetValue(false);
  IsTimeOut.SetValue(false);
  _enemyEmotes.Activate();

  co_await ViewModel::Activate();
  Stats.Bar.Open();             // the health of the player's own character
  Model().NormalizeProgress();  // fills the time bar

  // PvpScreenController calls UpdateViewField in each frame.
  _whileShown.ClearBindings();
  _whileShown.Listen(UpdateViewField, [this] {
    OnTimeLeft(Model().TimeLeft.Value());
    Stats.Bar.UpdateView();
  });
}

Awaiter<> PvpScreenViewModel::Deactivate() {
  _whileShown.ClearBindings();
  _enemyEmotes.Deactivate();
  Stats.Bar.Close();
  return ViewModel::Deactivate();
}

// Called in each frame with the milliseconds that are left to decide.
void PvpScreenViewModel::OnTimeLeft(std::int64_t timeLeft) {
  const bool isOver = timeLeft <= 0;
  const bool isAlmostOver = timeLeft <= SET_DEFAULT_FRIENDLY_SHIFT_MS;
  if (isAlmostOver) GreetIfUndecided();  // a player who hasn't decided by now greets the opponent

  // The gestures (emotes) end three seconds before everything else. But if the player's character is just making a
  // gesture (EmotesLocked), it can finish this gesture.
  const bool canEndEmotes = timeLeft <= EmotesEndMs && !Emotes.EmotesLocked;
  if (canEndEmotes || isOver) EndEmotes();

  if (isOver) {
    IsTimeOut.SetValue(true);  // hides the rest of the screen
    StopHeartbeat.Call();      // the phone no longer vibrates
  }
}

// Called right before the time is over.
void PvpScreenViewModel::GreetIfUndecided() {
  if (Decision.IsSelectedDecisionMade()) return;
  Decision.SetDecision(Shared::PvpDecisionDescription::Enum().Greet);
  StopHeartbeat.Call();  // the phone no longer vibrates
}

void PvpScreenViewModel::EndEmotes() {
  AreEmotesHidden.SetValue(true);
  _enemyEmotes.Deactivate();
}

// While the player decides, the phone vibrates like a heartbeat.
class PvpScreenController : public IStateActivatable<PvpState>, public IStateTickable<PvpState>, Bindings {
 public:
  PvpScreenController(PvpScreenUIFactory& factory, PvpScreenViewModel& screen, InputService& input)
      : _popup(factory, screen), _screen(screen), _input(input) {
    Listen(screen.StopHeartbeat, [this] { _heartbeat.Cancel(); });
  }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    co_await _popup.CreatePopUp();
    _heartbeat = {};
    Forget(RepeatVibration(HeartbeatVibration, _heartbeat.Token()));  // until _heartbeat is cancelled
    _input.SetActiveInput(true);  // PvpStartController has switched it off for the way to the arena
  }

  void StateDeactivate() override {
    _heartbeat.Cancel();
    _popup.RemovePopUp();
  }

  void StateTick() override { _screen.UpdateViewField.Call(); }

 private:
  SingletonPopUpNViewModelLifeCycleFacade<PvpScreenUIFactory> _popup;
  PvpScreenViewModel& _screen;
  InputService& _input;
  Framework::CancellationSource _heartbeat;
};

const Register<ProfileWidgetUIComponent, DecisionUIComponent, EmoteButtonUIComponent, PvpChatBubbleUIComponent,
               PvpChatUIComponent, PvpScreenUIComponent>
    classes;
const Services<PvpScreenViewModel, PvpScreenUIFactory, PvpScreenController> services;

}  // namespace Zendrik::Game
