#pragma once

#include "Zendrik.Scripts/Interface/Values/TimerView.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

// A countdown as a part of a reactive screen.
namespace Zendrik::Game {

struct TimerModel {
  virtual ~TimerModel() = default;

  Property<TimeSpan> TimeField;

  // Where a derived model writes what is left.
  virtual void Update() {}
};

struct TimerViewModel : ViewModel<TimerModel&> {
  using ViewModel::ViewModel;

  const Property<TimeSpan>& TimeField() const { return Model().TimeField; }
  void Tick() { Model().Update(); }
};

struct TimerUIComponent : ViewComponent {
  Ref<Game::TimerView> TimerView;

  static constexpr Framework::Members<&TimerUIComponent::TimerView> DeclareFields{};
};

struct TimerNView : View<TimerViewModel, TimerUIComponent> {
  using View::View;
  void BindViewModel() override;
};

}  // namespace Zendrik::Game
