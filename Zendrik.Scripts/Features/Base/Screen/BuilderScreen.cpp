#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"
#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgressBar.h"
#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgressPanel.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {

const Register<BuilderScreenUIView> classes;
const Services<BuilderScreenUIPresenter, CompletedBuilderScreenUIPresenter> services;

void Finish(const Completion& callback) {
  if (callback) callback();
}

bool IsCardShown(const BuildingCardUIPresenter* card) {
  return card->ViewIsShowed().Value();
}

}  // namespace

void BuilderScreenUIView::DeclareFields(Framework::Fields<BuilderScreenUIView> fields) {
  using Self = BuilderScreenUIView;
  UIView::DeclareFields(fields);
  Members<&Self::BuilderProgressUIView, &Self::BuilderCardsUIView, &Self::CloseButton,
          &Self::ChangeBuilderElevationButton, &Self::BuilderProgress, &Self::DamagedBuilderBackground,
          &Self::RaidedWidgets, &Self::RaidedWidgetTemplate>()(fields);
}

BuilderScreenUIPresenterBase::BuilderScreenUIPresenterBase(PopupManager& popups, Shared::IUser& user)
    : _popups(popups), _progress(BindChild(std::make_unique<BuilderProgressUIPresenter>(user))) {}

void BuilderScreenUIPresenterBase::OnSetView() {
  _progress.SetView(View()->BuilderProgressUIView);
}

void BuilderScreenUIPresenterBase::Subscribe() {
  OnClick(View()->CloseButton, [this] { OnClose(); });
  OnClick(View()->ChangeBuilderElevationButton, [this] { OnChangeElevation.Raise(); });
}

void BuilderScreenUIPresenterBase::InitBuilderViewDescription(const Shared::BuilderDescription& builder) {
  _progress.UpdateBuilder(builder);
}

void BuilderScreenUIPresenterBase::ShowView(bool useAnimation, Completion completion) {
  ShowCloseButton();
  SingletonUIPresenter::ShowView(useAnimation, std::move(completion));
}

void BuilderScreenUIPresenterBase::SetCloseButtonActive(bool isActive) {
  if (View()) View()->CloseButton->Owner().SetActive(isActive);
}

void BuilderScreenUIPresenterBase::ChangeButtonLockState(bool needWait) {
  if (!View()) return;
  View()->CloseButton->SetInteractable(!needWait);
  View()->ChangeBuilderElevationButton->SetInteractable(!needWait);
}

void BuilderScreenUIPresenterBase::HandleBackButton() {
  if (View()->CloseButton->CanBeUsed()) OnClose();
}

void BuilderScreenUIPresenterBase::OnClose() {
  if (_popups.IsExecutingPopups() || _popups.HasAwaitingPopups({PopupTriggerEvent::AnyBuilder})) return;
  if (CloseButtonLockFlag.Value()) return;
  HideView();
  OnCloseClick.Raise();
}

BuilderScreenUIPresenter::BuilderScreenUIPresenter(PopupManager& popups, Shared::IUser& user, ClientData& clientData,
                                                   Engine::Scope& scope)
    : BuilderScreenUIPresenterBase(popups, user),
      BuildingCards(BindChild(std::make_unique<BuildingCardsUIPresenter>(scope))),
      _clientData(clientData) {}

void BuilderScreenUIPresenter::OnSetView() {
  BuilderScreenUIPresenterBase::OnSetView();
  BuildingCards.SetView(View()->BuilderCardsUIView);
}

void BuilderScreenUIPresenter::Subscribe() {
  BuilderScreenUIPresenterBase::Subscribe();
  StartTask(ResolveCommands());
}

void BuilderScreenUIPresenter::HideView(bool useAnimation, Completion completion) {
  OnForceChangeCardsState.Raise();
  BuilderScreenUIPresenterBase::HideView(useAnimation, std::move(completion));
  StopMotion();
  _skipFrames = 0;
  for (const CardCommand& command : std::exchange(_commands, {})) Finish(command.FinishCallback);
  for (BuildingCardUIPresenter* card : BuildingCards.Cards()) {
    card->TryEndDoneAnimation();
    card->HideCard(false);
  }
}

void BuilderScreenUIPresenter::ShowCards(bool useAnimation, Completion finishCallback, Priority priority) {
  Enqueue({priority, [=, this](Completion then) { ShowCardsInternal(useAnimation, then); }, finishCallback});
}

void BuilderScreenUIPresenter::HideCards(bool useAnimation, Completion finishCallback, Priority priority) {
  Enqueue({priority, [=, this](Completion then) { HideCardsInternal(BuildingCards.Cards(), useAnimation, then); },
           finishCallback});
}

void BuilderScreenUIPresenter::HideCard(BuildingCardUIPresenter& card, bool useAnimation, Completion finishCallback,
                                        Priority priority) {
  Enqueue({priority, [=, this, &card](Completion then) { HideCardsInternal({&card}, useAnimation, then); },
           finishCallback});
}

void BuilderScreenUIPresenter::ForceShowCards(bool useAnimation, Completion finishCallback, Priority priority) {
  OnForceChangeCardsState.Raise();
  ShowCards(useAnimation, std::move(finishCallback), priority);
}

void BuilderScreenUIPresenter::ForceHideCards(bool useAnimation, Completion finishCallback, Priority priority) {
  OnForceChangeCardsState.Raise();
  HideCards(useAnimation, std::move(finishCallback), priority);
}

bool BuilderScreenUIPresenter::AreCardsAtRest() const {
  return _commands.empty() && BuildingCards.CardsAnimation.IsComplete();
}

void BuilderScreenUIPresenter::Enqueue(CardCommand command) {
  if (!ViewIsShowed().Value()) return Finish(command.FinishCallback);
  ++_skipFrames;
  _commands.push_back(std::move(command));
}

// Each request waits a frame for others to meet it.
Awaiter<> BuilderScreenUIPresenter::ResolveCommands() {
  while (true) {
    co_await Engine::NextFrame();
    if (_commands.empty() || --_skipFrames > 0) continue;
    const std::vector<CardCommand> commands = std::exchange(_commands, {});
    const CardCommand& chosen =
        *std::ranges::max_element(commands.rbegin(), commands.rend(), {}, &CardCommand::Priority);
    for (const CardCommand& command : commands) {
      if (&command != &chosen) Finish(command.FinishCallback);
    }
    chosen.Action(chosen.FinishCallback);
  }
}

void BuilderScreenUIPresenter::ShowCardsInternal(bool useAnimation, Completion finishCallback) {
  if (_motion == Motion::Hiding) StopMotion();
  const auto& cards = BuildingCards.Cards();
  if (_motion == Motion::Showing || std::ranges::all_of(cards, IsCardShown)) return Finish(finishCallback);

  const bool isLocked = _clientData.StoryLinesData.LockCardsImmediately.Value();
  for (BuildingCardUIPresenter* card : cards) useAnimation || isLocked ? card->HideCard(false) : card->ShowCard(false);
  if (!useAnimation || isLocked) return Finish(finishCallback);
  _motion = Motion::Showing;
  _afterMotion = std::move(finishCallback);
  CardsAnimationHelper::Show(BuildingCards.CardsAnimation, {cards.begin(), cards.end()}, [this] { EndMotion(); });
}

void BuilderScreenUIPresenter::HideCardsInternal(std::vector<BuildingCardUIPresenter*> cards, bool useAnimation,
                                                 Completion finishCallback) {
  if (_motion != Motion::None) StopMotion();
  if (!useAnimation || _clientData.StoryLinesData.LockCardsImmediately.Value() ||
      std::ranges::none_of(cards, IsCardShown)) {
    for (BuildingCardUIPresenter* card : cards) card->HideCard(false);
    return Finish(finishCallback);
  }
  _motion = Motion::Hiding;
  _afterMotion = std::move(finishCallback);
  CardsAnimationHelper::Hide(BuildingCards.CardsAnimation, {cards.begin(), cards.end()}, [this] { EndMotion(); });
}

void BuilderScreenUIPresenter::StopMotion() {
  BuildingCards.CardsAnimation.ForceDestroy();
  for (BuildingCardUIPresenter* card : BuildingCards.Cards()) card->FinishSequenceHide();
  EndMotion();
}

void BuilderScreenUIPresenter::EndMotion() {
  _motion = Motion::None;
  Finish(std::exchange(_afterMotion, {}));
}

void BuilderScreenUIPresenter::SetDamagedBuilderBackgroundState(bool isShown) {
  if (!View()) return;
  Engine::Animation& background = *View()->DamagedBuilderBackground;
  _backgroundHide.Stop();
  if (isShown) {
    background.Owner().SetActive(true);
    DataBinding::AnimationExtension::Reset(background);
  } else if (background.Owner().IsActive()) {
    _backgroundHide.Start(HideDamagedBackground());
  }
}

Awaiter<> BuilderScreenUIPresenter::HideDamagedBackground() {
  const Ref<Engine::Animation> background = View()->DamagedBuilderBackground;
  if (background->IsActiveInScene()) co_await DataBinding::AnimationExtension::PlayFromStartAsync(background);
  if (background) background->Owner().SetActive(false);
}

}  // namespace Zendrik::Game
