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

void TrophyCongratulationsPopupUIView::DeclareFields(Framework::Fields<TrophyCongratulationsPopupUIView> fields) {
  using Self = TrophyCongratulationsPopupUIView;
  MembersAfter<UIView, &Self::RewardPanel, &Self::NextTrophyRoadLevelPointsLabel, &Self::CloseButton,
               &Self::SceneState>()(fields);
}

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

// When an upgrade brings the player to a goal such as 500 power, a popup congratulates them. A screen calls BeginWait
// before the upgrade, and this function after it. Usually, the popup comes now. If the screen shows something else
// first, such as a finished building, the popup waits on until the screen calls CompleteOrderedProcess.
void TrophyCongratulationsPopupUIPresenter::CompleteWaiting(bool showsSomethingFirst) {
  if (!IsAwaitingAnswer()) return;  // the screen hasn't called BeginWait, or has already called this function

  const bool hasReachedGoal = !QueueQuestDone.empty();
  if (hasReachedGoal) {
    _orderConfirmation->Complete(showsSomethingFirst);  // the popup waits for this in the function Wait
  } else {
    _orderConfirmation.reset();  // there is no popup that waits
  }
}

// This popup congratulates the player on their power. If a screen shows something else first, such as a finished
// building, it calls CompleteWaiting(true), and the popup waits. This function then lets the popup come.
void TrophyCongratulationsPopupUIPresenter::CompleteOrderedProcess() {
  // _orderConfirmation is the request to wait. The popup reads it when its turn comes (Wait), which may be later, if
  // another popup is still open. It needn't wait any more then, so withdraw the request.
  const bool isRequestUnread = _orderConfirmation && _orderConfirmation->IsCompleted();
  if (isRequestUnread) _orderConfirmation.reset();

  // If the popup has read the request, it is waiting for _waitForScreen.
  auto waitForScreen = std::exchange(_waitForScreen, std::nullopt);
  if (waitForScreen) waitForScreen->Complete();
}

// Called when the player goes elsewhere, for example from the inventory to the board.
void TrophyCongratulationsPopupUIPresenter::EndWaiting() {
  CompleteWaiting(false);
  CompleteOrderedProcess();
  _orderConfirmation.reset();
}

// Called before the popup for a power goal is shown. It may have to come after something else, such as a finished
// building. The screen that shows this tells so in two steps.
Awaiter<> TrophyCongratulationsPopupUIPresenter::Wait() {
  if (!_orderConfirmation) co_return;  // no screen has called BeginWait

  // First, the screen says whether it shows something before the popup (CompleteWaiting).
  const bool showsSomethingFirst = co_await _orderConfirmation->GetAwaiter();
  _orderConfirmation.reset();

  // Then, it says when this is over (CompleteOrderedProcess).
  if (showsSomethingFirst) co_await _waitForScreen.emplace().GetAwaiter();
}

// `quest` is a power goal. If `isInScene` is true, the popup leaves room for the character.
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

void TrophyCongratulationsPopupUIPresenter::Subscribe() {
  _audio.Play(AudioGroupType::Dialogs, _audio.References.UniversalRewardAudioDescription.TrophyPopUpWindow);
  Listen(View()->RunCounterAnimationEvent, [this] { _panel.RunCounterAnimationIfNeed(); });  // the reward appears

  // The popup stays until its closing animation has ended. This way, it also catches the second tap of a double tap,
  // which would otherwise press something behind it.
  OnClick(View()->CloseButton, [this] { View()->Owner().Find<Engine::Animation>()->Play("Hide"); });
  Listen(View()->HideAnimationEnded, [this] { CloseUI(); });
}

}  // namespace Zendrik::Game
