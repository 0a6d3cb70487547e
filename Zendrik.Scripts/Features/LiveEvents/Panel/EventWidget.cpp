/*
 * Joins an event icon's state to what is on screen. Tick copies the remaining time into a property
 * that the view follows, and the view passes presses back to Click. PlayShowAnimation opens the
 * icon and then calls a trigger, on which the view starts the clip.
 */
#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventWidget.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Image.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Session/Application/EventsData.h"

namespace Zendrik::Game {

// The model, the board and the panel's flag are kept by reference, so they must outlive the icon.
BaseEventWidgetViewModel::BaseEventWidgetViewModel(IEventModel& model, EventsPanelViewModel& panel,
                                                   const EventBoard& board, Shared::MilestonesComponent& milestones,
                                                   Shared::ICounterData& points)
    : Interactable(panel.IconsInteractable), ProgressBar(board, milestones, points), _model(model), _board(board) {}

void BaseEventWidgetViewModel::Click() {
  // A press during a step is dropped, not kept for later.
  if (!_board.IsStepPlaying()) ShowPopUp();
}

Awaiter<> BaseEventWidgetViewModel::Activate() {
  ProgressBar.Open();
  const Awaiter<> shown = ViewModel::Activate();
  // Sets the time at once, without waiting for `shown` or the panel's next tick.
  Tick();
  return shown;
}

Awaiter<> BaseEventWidgetViewModel::Deactivate() {
  ProgressBar.Close();
  return ViewModel::Deactivate();
}

// The panel counts places from one here: the top icon gets a delay of 0.075 seconds, the third
// 0.225.
void BaseEventWidgetViewModel::PlayShowAnimation(float delay) {
  Open();
  ShowTrigger.Call(delay);
}

void BaseEventWidgetViewModel::Tick() {
  RemainingTime.SetValue(_model.GetRemainingTime());
  ProgressBar.TryPlay();
}

void BaseEventWidgetUIComponent::DeclareFields(Framework::Fields<BaseEventWidgetUIComponent> fields) {
  using Self = BaseEventWidgetUIComponent;
  Members<&Self::Button, &Self::Timer, &Self::Icon, &Self::Animation, &Self::ShowAnimation, &Self::ProgressBar>()(
      fields);
}

void BaseEventWidgetView::BindViewModel() {
  BaseEventWidgetViewModel& widget = ViewModel();
  Follow(widget.Icon, Instance().Icon);
  Follow(widget.RemainingTime, [this](TimeSpan left) { Instance().Timer->Set(left); });
  Listen(widget.SiblingIndex.Changed, [this](int, int index) { Root()->SetSiblingIndex(index); });
  Listen(widget.ShowTrigger, [this](float delay) {
    // The icon may have got its place in the column before this view existed.
    Root()->SetSiblingIndex(ViewModel().SiblingIndex.Value());

    // The icons appear one after the other, so each has a delay of its own.
    StartTask(PlayClipAfter(Instance().Animation, Instance().ShowAnimation, delay));
  });
  OnClick(Instance().Button->Button, [this] { ViewModel().Click(); });
  Instance().Button->Interactable.AddUniqueFlag(widget.Interactable);  // the column can block all of its icons
  // The bar has its own view, but its view model is part of the icon's.
  AddView<EventProgressBarView>(widget.ProgressBar, *Instance().ProgressBar);
}

}  // namespace Zendrik::Game
