#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

class GameStateMachineModel;

struct MaxBetMessageModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  AnimationReactivePropertyAsset AnimationComponent;

  static constexpr Members<&MaxBetMessageModel::IsActive, &MaxBetMessageModel::AnimationComponent> DeclareFields;
};

// A short message that the player has set the highest possible bet.
class MaxBetMessageViewModel : public SingletonViewModel<MaxBetMessageModel> {
 public:
  explicit MaxBetMessageViewModel(GameStateMachineModel& states) : _states(states) {}

  // Call this when the message is shown.
  void Initialize();

 private:
  void HandleInstanceCreation() override;
  void CleanUpShow() override { _timer.ClearBindings(); }
  Awaiter<> HideAfter(float seconds);

  GameStateMachineModel& _states;
  Bindings _timer;
};

}  // namespace Zendrik::Game
