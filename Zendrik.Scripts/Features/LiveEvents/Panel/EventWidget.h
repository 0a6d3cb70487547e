#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventsPanel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/EventProgressBar.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"

// The base classes for the icons of the hunt and of the tournament. Such an icon has a picture, the time that is left,
// and a bar that shows how far the player is on the way to the next prize.
namespace Zendrik::Game {

class FlaggedButton;
class IEventModel;

class BaseEventWidgetViewModel : public ViewModel<>, public IEventIconViewModel {
 public:
  Property<Ref<Engine::Sprite>> Icon;
  Property<TimeSpan> RemainingTime;
  Property<int> SiblingIndex;     // the icon's place in the column, counted from the top
  Trigger1<float> ShowTrigger;    // lets the icon appear after this many seconds
  Shared::AndFlag& Interactable;  // while false, the icon can't be pressed
  EventProgressBarViewModel ProgressBar;

  // Opens the event's window, unless the board is busy.
  void Click();

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

  void SetChildIndex(int index) override { SiblingIndex.SetValue(index); }
  void PlayShowAnimation(float delay) override;
  void OnPanelHidden() override { Close(); }
  void Tick() override;

 protected:
  BaseEventWidgetViewModel(IEventModel& model, EventsPanelViewModel& panel, const EventBoard& board,
                           Shared::MilestonesComponent& milestones, Shared::ICounterData& points);

  virtual void ShowPopUp() = 0;

  AssetManagement::AssetLoader<Engine::Sprite> _sprites;

 private:
  IEventModel& _model;
  const EventBoard& _board;
};

struct BaseEventWidgetUIComponent : ViewComponent {
  Ref<FlaggedButton> Button;
  Ref<TimerView> Timer;
  Ref<Engine::Image> Icon;
  Ref<Engine::Animation> Animation;
  std::string ShowAnimation = "HUD_MiniEventIcon";
  Ref<EventProgressBarUIComponent> ProgressBar;

  static void DeclareFields(Framework::Fields<BaseEventWidgetUIComponent> fields);
};

class BaseEventWidgetView : public ActivationView<BaseEventWidgetViewModel, BaseEventWidgetUIComponent> {
 public:
  using ActivationView::ActivationView;

 protected:
  void BindViewModel() override;
};

}  // namespace Zendrik::Game
