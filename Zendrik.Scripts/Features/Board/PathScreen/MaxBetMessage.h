#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

class GameStateMachineModel;

struct MaxBetMessageModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  AnimationReactivePropertyAsset AnimationComponent;

  static constexpr Members<&MaxBetMessageModel::IsActive, &MaxBetMessageModel::AnimationComponent> DeclareFields;
};

// Says that the bet is as high as it goes. It is gone when its clip is over, or the board is left.
class MaxBetMessageViewModel : public SingletonViewModel<MaxBetMessageModel> {
 public:
  explicit MaxBetMessageViewModel(GameStateMachineModel& states) : _states(states) {}

  // Starts the clip, once it is shown.
  void Initialize();

 private:
  void HandleInstanceCreation() override;
  void LeaveStage() override { _timer.ClearBindings(); }
  Awaiter<> HideAfter(float seconds);

  GameStateMachineModel& _states;
  Bindings _timer;
};

}  // namespace Zendrik::Game
