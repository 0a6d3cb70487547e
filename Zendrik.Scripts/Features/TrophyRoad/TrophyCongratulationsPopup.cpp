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
  const bool isWaiting = _orderConfirmation && !_orderConfirmation->IsCompleted();
  if (!isWaiting) _orderConfirmation.emplace();
}

// Called after an action that may have reached a power goal, by a screen that has called BeginWait before the action.
// If `result` is false, the popup for the goal can come now. If it is true, the popup waits until
// CompleteOrderedProcess is called, because the screen wants to show something else first.
void TrophyCongratulationsPopupUIPresenter::CompleteWaiting(bool result) {
  const bool isWaiting = _orderConfirmation && !_orderConfirmation->IsCompleted();
  if (!isWaiting) return;

  const bool hasReachedGoal = !QueueQuestDone.empty();
  if (hasReachedGoal) {
    _orderConfirmation->Complete(result);
  } else {
    _orderConfirmation.reset();  // there is nothing that could wait
  }
}

// Called when a screen has shown what it wanted to show before the popup for a power goal. The popup can come now.
void TrophyCongratulationsPopupUIPresenter::CompleteOrderedProcess() {
  // _orderConfirmation holds what the screen has told CompleteWaiting, until Wait reads it. If it is still there, Wait
  // hasn't been called for the new goal yet, because the popup of an earlier goal is still open. In this case, forget
  // that the screen has asked the popup to wait. Wait then returns at once.
  if (_orderConfirmation && _orderConfirmation->IsCompleted()) _orderConfirmation.reset();

  // If Wait is already waiting for the screen (_orderedProcess), let it return.
  if (auto process = std::exchange(_orderedProcess, std::nullopt)) process->Complete();
}

// Called when the player goes elsewhere, for example from the inventory to the board. The popup for a power goal can
// come now, even if a screen still lets it wait.
void TrophyCongratulationsPopupUIPresenter::EndWaiting() {
  CompleteWaiting(false);
  CompleteOrderedProcess();
  _orderConfirmation.reset();
}

// Called before the popup for a power goal is shown. Waits until no screen delays the popup any more. A screen can
// delay it twice: from BeginWait until CompleteWaiting, and if CompleteWaiting was called with true, also until
// CompleteOrderedProcess.
Awaiter<> TrophyCongratulationsPopupUIPresenter::Wait() {
  if (!_orderConfirmation) co_return;  // no screen has asked for a wait
  const bool hasToWaitOn = co_await _orderConfirmation->GetAwaiter();
  _orderConfirmation.reset();
  if (hasToWaitOn) co_await _orderedProcess.emplace().GetAwaiter();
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
