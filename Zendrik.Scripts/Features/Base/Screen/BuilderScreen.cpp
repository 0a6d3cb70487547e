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

void HideAtOnce(const std::vector<BuildingCardUIPresenter*>& cards) {
  for (BuildingCardUIPresenter* card : cards) card->HideCard(/*useAnimation=*/false);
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
  if (CloseButtonLockFlag.Value()) return;  // for example at the end of a repair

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

// The cards are hidden at once, together with the screen. StopMotion and DropCommands call back whoever waits for them.
void BuilderScreenUIPresenter::HideView(bool useAnimation, Completion completion) {
  // Usually, one group of cards appears or disappears after the other. Now, BuildingGroupQueue ends this at once.
  OnForceChangeCardsState.Raise();
  BuilderScreenUIPresenterBase::HideView(useAnimation, std::move(completion));
  StopMotion();    // the cards may be just appearing or disappearing
  DropCommands();  // these are requests to show or hide cards that haven't been carried out yet
  for (BuildingCardUIPresenter* card : BuildingCards.Cards()) {
    card->TryEndDoneAnimation();  // the clip "Done" may still be playing after an upgrade
    card->HideCard(/*useAnimation=*/false);
  }
}

// The commands are requests to show or hide the cards, which wait for a moment before they are carried out.
void BuilderScreenUIPresenter::DropCommands() {
  _framesToWait = 0;

  // A callback may make a new request, so the list has to be empty before the first call.
  const std::vector<CardCommand> dropped = std::exchange(_commands, {});
  for (const CardCommand& command : dropped) Finish(command.FinishCallback);
}

void BuilderScreenUIPresenter::ShowCards(bool useAnimation, Completion finishCallback, Priority priority) {
  Enqueue({.Priority = priority,
           .Action = [=, this](Completion then) { ShowCardsInternal(useAnimation, then); },
           .FinishCallback = finishCallback});
}

void BuilderScreenUIPresenter::HideCards(bool useAnimation, Completion finishCallback, Priority priority) {
  Enqueue({.Priority = priority,
           .Action = [=, this](Completion then) { HideCardsInternal(BuildingCards.Cards(), useAnimation, then); },
           .FinishCallback = finishCallback});
}

void BuilderScreenUIPresenter::HideCard(BuildingCardUIPresenter& card, bool useAnimation, Completion finishCallback,
                                        Priority priority) {
  Enqueue({.Priority = priority,
           .Action = [=, this, &card](Completion then) { HideCardsInternal({&card}, useAnimation, then); },
           .FinishCallback = finishCallback});
}

void BuilderScreenUIPresenter::ForceShowCards(bool useAnimation, Completion finishCallback, Priority priority) {
  OnForceChangeCardsState.Raise();  // whoever is waiting to show or hide cards gives this up
  ShowCards(useAnimation, std::move(finishCallback), priority);
}

void BuilderScreenUIPresenter::ForceHideCards(bool useAnimation, Completion finishCallback, Priority priority) {
  OnForceChangeCardsState.Raise();  // whoever is waiting to show or hide cards gives this up
  HideCards(useAnimation, std::move(finishCallback), priority);
}

bool BuilderScreenUIPresenter::AreCardsAtRest() const {
  return _commands.empty() && BuildingCards.CardsAnimation.IsComplete();
}

// ResolveCommands carries out the request a moment later.
void BuilderScreenUIPresenter::Enqueue(CardCommand command) {
  if (!ViewIsShowed().Value()) return Finish(command.FinishCallback);  // ResolveCommands runs only while it is shown
  ++_framesToWait;
  _commands.push_back(std::move(command));
}

// If several requests have the highest priority, the last one counts.
const BuilderScreenUIPresenter::CardCommand& BuilderScreenUIPresenter::MostImportant(
    const std::vector<CardCommand>& commands) {
  const CardCommand* chosen = &commands.front();
  for (const CardCommand& command : commands) {
    if (command.Priority >= chosen->Priority) chosen = &command;
  }
  return *chosen;
}

// Only the most important of several requests is carried out. So each request waits for a moment, in case a more
// important one follows, and makes this wait one frame longer (_framesToWait).
Awaiter<> BuilderScreenUIPresenter::ResolveCommands() {
  while (true) {
    co_await Engine::NextFrame();
    if (_commands.empty()) continue;
    --_framesToWait;
    const bool isWaitOver = _framesToWait <= 0;
    if (isWaitOver) CarryOutMostImportant();
  }
}

// The callbacks of the dropped requests are called, too, because somebody may be waiting for them.
void BuilderScreenUIPresenter::CarryOutMostImportant() {
  const std::vector<CardCommand> commands = std::exchange(_commands, {});
  const CardCommand& chosen = MostImportant(commands);
  for (const CardCommand& command : commands) {
    const bool isDropped = &command != &chosen;
    if (isDropped) Finish(command.FinishCallback);
  }
  chosen.Action(chosen.FinishCallback);
}

void BuilderScreenUIPresenter::ShowCardsInternal(bool useAnimation, Completion finishCallback) {
  if (_motion == Motion::Hiding) StopMotion();  // the cards don't disappear any more

  const auto& cards = BuildingCards.Cards();
  const bool isShownAlready = _motion == Motion::Showing || std::ranges::all_of(cards, IsCardShown);
  if (isShownAlready) return Finish(finishCallback);

  const bool isLocked = _clientData.StoryLinesData.LockCardsImmediately.Value();
  if (isLocked) {
    HideAtOnce(cards);
    return Finish(finishCallback);
  }
  if (!useAnimation) {
    for (BuildingCardUIPresenter* card : cards) card->ShowCard(/*useAnimation=*/false);
    return Finish(finishCallback);
  }

  HideAtOnce(cards);  // the animation begins with hidden cards
  _motion = Motion::Showing;
  _afterMotion = std::move(finishCallback);
  CardsAnimationHelper::Show(BuildingCards.CardsAnimation, {cards.begin(), cards.end()}, [this] { EndMotion(); });
}

void BuilderScreenUIPresenter::HideCardsInternal(std::vector<BuildingCardUIPresenter*> cards, bool useAnimation,
                                                 Completion finishCallback) {
  if (_motion != Motion::None) StopMotion();

  // While a story locks the cards, nobody should see them, not even during an animation.
  const bool isLocked = _clientData.StoryLinesData.LockCardsImmediately.Value();
  const bool hidesAtOnce = !useAnimation || isLocked || std::ranges::none_of(cards, IsCardShown);
  if (hidesAtOnce) {
    HideAtOnce(cards);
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
  const Completion callback = std::exchange(_afterMotion, {});  // the callback may start the next motion
  Finish(callback);
}

void BuilderScreenUIPresenter::SetDamagedBuilderBackgroundState(bool isShown) {
  if (!View()) return;
  Engine::Animation& background = *View()->DamagedBuilderBackground;
  _backgroundHide.Stop();
  if (isShown) {
    background.Owner().SetActive(true);
    // The background's clip fades it out. Reset shows the first frame of this clip, in which the background is seen.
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
