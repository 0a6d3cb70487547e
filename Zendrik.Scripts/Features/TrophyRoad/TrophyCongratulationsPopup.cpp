#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRewardPanel.h"

namespace Zendrik::Game {
namespace {
const Register<TrophyCongratulationsPopupUIView> classes;
const Services<TrophyCongratulationsPopupUIPresenter> services;
}  // namespace

// Lets the JSON files in Content/ set these members by their names.
void TrophyCongratulationsPopupUIView::DeclareFields(Framework::Fields<TrophyCongratulationsPopupUIView> fields) {
  using Self = TrophyCongratulationsPopupUIView;
  MembersAfter<UIView, &Self::RewardPanel, &Self::NextTrophyRoadLevelPointsLabel, &Self::CloseButton,
               &Self::SceneState>()(fields);
}

// Lets events in animation clips call these functions by their names.
void TrophyCongratulationsPopupUIView::DeclareMethods(Engine::Methods<TrophyCongratulationsPopupUIView> methods) {
  methods("TrophyRoadSimpleRewardAnimationEvent",
          &TrophyCongratulationsPopupUIView::TrophyRoadSimpleRewardAnimationEvent);
  methods("EndHideAnimationEvent", &TrophyCongratulationsPopupUIView::EndHideAnimationEvent);
}

TrophyCongratulationsPopupUIPresenter::TrophyCongratulationsPopupUIPresenter(BlurController& blur, AudioManager& audio,
                                                                             MultipleUIPresenterFactory& factory,
                                                                             Shared::IUser& user)
    : BlurSingletonUIPresenter(blur),
      _audio(audio),
      _user(user),
      _panel(BindChild(std::make_unique<TrophyRewardPanelUIPresenter>(factory, user))) {}

// A screen calls this before an upgrade, which may reach a power goal. The popup for this goal then waits until the
// screen calls CompleteWaiting.
void TrophyCongratulationsPopupUIPresenter::BeginWait() {
  if (IsAwaitingAnswer()) return;  // the popup waits for CompleteWaiting already
  _orderConfirmation.emplace();
}

// A screen that has called BeginWait calls this after the upgrade, and tells by `result` whether the popup for a power
// goal has to go on waiting. If `result` is false, the popup can come now. If `result` is true, the screen first shows
// something else, such as a finished building. The popup then waits until the screen calls CompleteOrderedProcess.
void TrophyCongratulationsPopupUIPresenter::CompleteWaiting(bool result) {
  if (!IsAwaitingAnswer()) return;  // the screen hasn't called BeginWait, or has already called this function

  const bool hasReachedGoal = !QueueQuestDone.empty();
  if (hasReachedGoal) {
    _orderConfirmation->Complete(result);  // the function Wait, which delays the popup, gets this result
  } else {
    _orderConfirmation.reset();  // there is no popup that waits
  }
}

// Lets the popup for a power goal come now. A screen has delayed this popup by CompleteWaiting(true), to show something
// else first, such as a finished building. The screen calls this function when the player has seen that.
void TrophyCongratulationsPopupUIPresenter::CompleteOrderedProcess() {
  // CompleteWaiting(true) has stored in _orderConfirmation that the popup has to wait. If an earlier popup is still
  // open, the function Wait hasn't read this value yet. Remove the value. Otherwise, Wait would read it later, and wait
  // for a second call of this function, which never comes.
  const bool isResultUnread = _orderConfirmation && _orderConfirmation->IsCompleted();
  if (isResultUnread) _orderConfirmation.reset();

  // If the popup is already waiting, end its wait.
  auto waitForScreen = std::exchange(_waitForScreen, std::nullopt);
  if (waitForScreen) waitForScreen->Complete();
}

// Called when the player goes elsewhere, for example from the inventory to the board. Lets the popup for a power goal
// come now, even if a screen has asked it to wait.
void TrophyCongratulationsPopupUIPresenter::EndWaiting() {
  CompleteWaiting(false);
  CompleteOrderedProcess();
  _orderConfirmation.reset();
}

// Called before the popup for a power goal is shown. If a screen wants to show something else first, such as a finished
// building, waits until the screen has done so.
Awaiter<> TrophyCongratulationsPopupUIPresenter::Wait() {
  if (!_orderConfirmation) co_return;  // no screen has called BeginWait

  // The screen tells by CompleteWaiting whether it shows something else first.
  const bool showsSomethingFirst = co_await _orderConfirmation->GetAwaiter();
  _orderConfirmation.reset();

  // If the screen shows something first, wait until it calls CompleteOrderedProcess.
  if (showsSomethingFirst) co_await _waitForScreen.emplace().GetAwaiter();
}

// Fills the popup: tells how much power this goal (`quest`) needed, and what the player gets for it. If `isInScene` is
// true, the popup leaves room for the character, who is then shown beside it.
Awaiter<> TrophyCongratulationsPopupUIPresenter::Setup(const Shared::QuestDescription& quest,
                                                       const TrophyRoadViewDescription& road, bool isInScene) {
  const std::optional<std::int64_t> power = TrophyTarget(_user, quest);
  View()->NextTrophyRoadLevelPointsLabel->SetText(power ? std::to_string(*power) : "");
  View()->SceneState->SetState(isInScene ? 1 : 0);
  return _panel.Setup(quest, road);
}

void TrophyCongratulationsPopupUIPresenter::HideView(bool useAnimation, Completion completion) {
  BlurSingletonUIPresenter::HideView(useAnimation, std::move(completion));
  HideEvent.Raise();
}

void TrophyCongratulationsPopupUIPresenter::OnSetView() {
  _panel.SetView(View()->RewardPanel);
  View()->Owner().SetActive(false);
}

// Called when the popup for a power goal has been shown. Connects its animations and its button.
void TrophyCongratulationsPopupUIPresenter::Subscribe() {
  _audio.Play(AudioGroupType::Dialogs, _audio.References.UniversalRewardAudioDescription.TrophyPopUpWindow);
  Listen(View()->RunCounterAnimationEvent, [this] { _panel.RunCounterAnimationIfNeed(); });  // the reward appears

  // The popup stays until its closing animation has ended. This way, it also catches the second tap of a double tap,
  // which would otherwise press something behind it.
  OnClick(View()->CloseButton, [this] { View()->Owner().Find<Engine::Animation>()->Play("Hide"); });
  Listen(View()->HideAnimationEnded, [this] { CloseUI(); });
}

}  // namespace Zendrik::Game
