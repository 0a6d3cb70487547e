#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventsPanel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/EventProgressBar.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"

// What the icons of the PvE event and the tournament share: a picture, the time left and the bar of its milestones.
namespace Zendrik::Game {

class FlaggedButton;
class IEventModel;

class BaseEventWidgetViewModel : public ViewModel<>, public IEventIconViewModel {
 public:
  Property<Ref<Engine::Sprite>> Icon;
  Property<TimeSpan> RemainingTime;
  Property<int> SiblingIndex;
  Trigger1<float> ShowTrigger;  // with the delay
  Shared::AndFlag& Interactable;
  EventProgressBarViewModel ProgressBar;

  // Does nothing while a step plays.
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
