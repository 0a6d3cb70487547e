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

void TrophyCongratulationsPopupUIPresenter::BeginWait() {
  if (!_orderConfirmation || _orderConfirmation->IsCompleted()) _orderConfirmation.emplace();
}

void TrophyCongratulationsPopupUIPresenter::CompleteWaiting(bool result) {
  if (!_orderConfirmation || _orderConfirmation->IsCompleted()) return;
  QueueQuestDone.empty() ? _orderConfirmation.reset() : _orderConfirmation->Complete(result);
}

void TrophyCongratulationsPopupUIPresenter::CompleteOrderedProcess() {
  // Its announcement may not have begun to wait yet, behind an earlier one.
  if (_orderConfirmation && _orderConfirmation->IsCompleted()) _orderConfirmation.reset();
  if (auto process = std::exchange(_orderedProcess, std::nullopt)) process->Complete();
}

void TrophyCongratulationsPopupUIPresenter::EndWaiting() {
  CompleteWaiting(false);
  CompleteOrderedProcess();
  _orderConfirmation.reset();
}

Awaiter<> TrophyCongratulationsPopupUIPresenter::Wait() {
  if (!_orderConfirmation) co_return;
  const bool isHeldOn = co_await _orderConfirmation->GetAwaiter();
  _orderConfirmation.reset();
  if (isHeldOn) co_await _orderedProcess.emplace().GetAwaiter();
}

Awaiter<> TrophyCongratulationsPopupUIPresenter::Setup(const Shared::QuestDescription& quest,
                                                       const TrophyRoadViewDescription& road, bool isInScene) {
  const std::optional<std::int64_t> target = TrophyTarget(_user, quest);
  View()->NextTrophyRoadLevelPointsLabel->SetText(target ? std::to_string(*target) : "");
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
  Listen(View()->RunCounterAnimationEvent, [this] { _panel.RunCounterAnimationIfNeed(); });
  // It stays until its clip has ended, and takes a second tap, which would press what lies beneath.
  OnClick(View()->CloseButton, [this] { View()->Owner().Find<Engine::Animation>()->Play("Hide"); });
  Listen(View()->HideAnimationEnded, [this] { CloseUI(); });
}

}  // namespace Zendrik::Game
