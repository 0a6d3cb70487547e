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

// Called by a screen before an action that may reach a power goal. The popup for the goal then waits until the screen
// calls CompleteWaiting.
void TrophyCongratulationsPopupUIPresenter::BeginWait() {
  if (IsAwaitingAnswer()) return;  // it waits for CompleteWaiting already
  _orderConfirmation.emplace();
}

// Called after an action that may have reached a power goal, by a screen that has called BeginWait before the action.
// If `result` is false, the popup for the goal can come now. If it is true, the screen wants to show something else
// first: the popup then waits until the screen calls CompleteOrderedProcess.
void TrophyCongratulationsPopupUIPresenter::CompleteWaiting(bool result) {
  if (!IsAwaitingAnswer()) return;  // nobody has called BeginWait, or the answer is known already

  // `result` is the answer for which the function Wait waits. If no goal is reached, no popup comes, and nobody needs
  // the answer.
  const bool hasReachedGoal = !QueueQuestDone.empty();
  if (hasReachedGoal) {
    _orderConfirmation->Complete(result);
  } else {
    _orderConfirmation.reset();
  }
}

// Called when a screen has shown what it wanted to show before the popup for a power goal. The popup can come now.
void TrophyCongratulationsPopupUIPresenter::CompleteOrderedProcess() {
  // Usually, the function Wait is waiting for this call. But while the popup of an earlier goal is still open, Wait has
  // not been called for the new goal yet. When it is called, it must not wait for this screen any more. So forget what
  // the screen has answered by CompleteWaiting.
  const bool isAnswerUnread = _orderConfirmation && _orderConfirmation->IsCompleted();
  if (isAnswerUnread) _orderConfirmation.reset();

  // If Wait is waiting, let it return.
  auto process = std::exchange(_orderedProcess, std::nullopt);
  if (process) process->Complete();
}

// Called when the player goes elsewhere, for example from the inventory to the board. The popup for a power goal can
// come now, even if a screen still lets it wait.
void TrophyCongratulationsPopupUIPresenter::EndWaiting() {
  CompleteWaiting(false);
  CompleteOrderedProcess();
  _orderConfirmation.reset();
}

// Called before the popup for a power goal is shown. A screen may want to show something else first, such as a building
// that is finished. Waits until this screen lets the popup come.
Awaiter<> TrophyCongratulationsPopupUIPresenter::Wait() {
  if (!_orderConfirmation) co_return;  // no screen has called BeginWait

  // The screen answers by calling CompleteWaiting.
  const bool showsSomethingFirst = co_await _orderConfirmation->GetAwaiter();
  _orderConfirmation.reset();
  if (!showsSomethingFirst) co_return;

  // When the screen has shown it, it calls CompleteOrderedProcess, which ends this wait.
  co_await _orderedProcess.emplace().GetAwaiter();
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

// Called when the popup, which congratulates the player on a power goal, has been shown. Connects its animations and
// its button.
void TrophyCongratulationsPopupUIPresenter::Subscribe() {
  _audio.Play(AudioGroupType::Dialogs, _audio.References.UniversalRewardAudioDescription.TrophyPopUpWindow);
  Listen(View()->RunCounterAnimationEvent, [this] { _panel.RunCounterAnimationIfNeed(); });  // the reward appears

  // The popup is only hidden when its animation has ended. Until then, it catches a second tap, which would otherwise
  // press something behind it.
  OnClick(View()->CloseButton, [this] { View()->Owner().Find<Engine::Animation>()->Play("Hide"); });
  Listen(View()->HideAnimationEnded, [this] { CloseUI(); });
}

}  // namespace Zendrik::Game
