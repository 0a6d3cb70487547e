#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventsPanel.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/ScrollView.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineRequirements.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

Awaiter<> PlayClipAfter(Ref<Engine::Animation> animation, std::string clip, float delay) {
  if (!animation) co_return;
  AnimationExtension::Reset(*animation, clip);
  co_await Engine::Seconds(delay);
  if (animation && animation->IsActiveInScene()) AnimationExtension::PlayFromStart(*animation, clip);
}

EventsPanelViewModel::EventsPanelViewModel(Shared::IUser& user, GameStateMachineModel& states, UIManager& hud,
                                           ButtonsInteractableController& buttons)
    : _user(user), _states(states) {
  hud.Add(Views::EventsPanel, *this);
  buttons.Add(ButtonGroup::PathEvents, IconsInteractable);
}

ViewParentConfigData EventsPanelViewModel::InColumn() {
  return {"", [this] { return &RootTransform().Value()->Owner(); }};
}

// Only a column that is too long, and has to be scrolled, is cut off at its ends: sparks fly beyond them.
void EventsPanelViewModel::HandleInstanceCreation() {
  auto& scroll = *RootTransform().Value()->Owner().Find<Engine::ScrollView>();
  Listen(scroll.Changed, [&scroll](Engine::Vector2) {
    const Engine::Rectangle& place = scroll.Viewport();
    const bool isTooLong = scroll.Content()->Area().Height() > place.Area().Height();
    place.Owner().Find<Engine::Mask>()->SetEnabled(isTooLong);
  });
}

void EventsPanelViewModel::TryAdd(IEventIconViewModel& icon) {
  const bool isThere = std::ranges::count(_viewModels, &icon) > 0;
  if (isThere) return;

  const auto next = std::ranges::upper_bound(_viewModels, icon.Order(), {}, &IEventIconViewModel::Order);
  _viewModels.insert(next, &icon);
  ArrangeIcons(&icon);  // places all icons, and lets the new one appear
}

// With `only`, the other icons can be seen already.
void EventsPanelViewModel::ArrangeIcons(const IEventIconViewModel* only) {
  if (!IsShowed()) return;
  int place = 0;
  for (IEventIconViewModel* icon : _viewModels) {
    icon->SetChildIndex(place);
    ++place;
    if (!only || icon == only) icon->PlayShowAnimation(static_cast<float>(place) * SHOW_ANIMATION_DELAY);
  }
}

// If the tutorial isn't over, also makes sure that the column of icons is shown as soon as it is.
bool EventsPanelViewModel::WaitsForTutorial() {
  const Shared::Requirement& tutorialComplete = *Shared::TutorialCompleteRequirement::Instance();
  if (tutorialComplete.IsMet(_user)) return false;

  if (!_tutorialCompleteObserver) {
    _tutorialCompleteObserver = tutorialComplete.Observe(_user);
    _tutorialCompleteObserver->OnValueChanged.Subscribe(On<&EventsPanelViewModel::OnTutorialChanged>(this));
    _tutorialCompleteObserver->Activate();
  }
  return true;
}

// _tutorialCompleteObserver calls this function once at the beginning, and again when the tutorial is over.
void EventsPanelViewModel::OnTutorialChanged(bool /*wasComplete*/, bool isComplete) {
  if (!isComplete) {
    HideInstantly();
    return;
  }
  _tutorialCompleteObserver = nullptr;    // the tutorial is over, so there is nothing more to observe
  if (_states.IsIn<PathState>()) Show();  // elsewhere, the column is shown when the player comes back to the board
}

void EventsPanelViewModel::Show(Completion completion) {
  if (WaitsForTutorial()) {
    CreateInstanceIfRequired(std::move(completion));  // the icons can be created already, but nothing is shown
    return;
  }
  SingletonViewModel::Show([this, completion] {
    ArrangeIcons();
    if (completion) completion();
  });
}

void EventsPanelViewModel::ShowInstantly() {
  if (WaitsForTutorial()) return;
  SingletonViewModel::ShowInstantly();
  ArrangeIcons();
}

void EventsPanelViewModel::Hide(Completion completion) {
  for (IEventIconViewModel* icon : _viewModels) icon->OnPanelHidden();
  SingletonViewModel::Hide(std::move(completion));
}

void EventsPanelViewModel::HideInstantly() {
  for (IEventIconViewModel* icon : _viewModels) icon->OnPanelHidden();
  SingletonViewModel::HideInstantly();
}

// Shows the column of icons while the player is on the board, and creates its icons the first time.
class EventsPanelActivationController : public IScopeLoader<SessionInstaller>, public IStateActivatable<PathState> {
 public:
  EventsPanelActivationController(EventsPanelViewModel& panel, All<IMiniEventsController> controllers)
      : _panel(panel), _controllers(std::move(controllers)) {}

  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    _panel.CreateInstanceIfRequired();
    co_return;
  }
  // Called when the player comes to the board. The panel is the column of icons at its right.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    _panel.Show([this] {
      const bool hasColumn = _panel.HasTemplateInstance();  // false if the panel's view couldn't be loaded
      if (!hasColumn || _isMiniEventsSetup) return;
      _isMiniEventsSetup = true;
      for (IMiniEventsController& controller : _controllers) controller.Setup();  // creates the icons
    });
    co_return;
  }
  void StateDeactivate() override { _panel.Hide(); }

 private:
  EventsPanelViewModel& _panel;
  All<IMiniEventsController> _controllers;
  bool _isMiniEventsSetup = false;
};

namespace {
const Services<EventsPanelViewModel, EventsPanelActivationController> services;
}  // namespace

}  // namespace Zendrik::Game
