#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

struct DefeatMessageModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  AnimationReactivePropertyAsset AnimationComponent;

  static constexpr Members<&DefeatMessageModel::IsActive, &DefeatMessageModel::AnimationComponent> DeclareFields;
};

// Says that a fight is lost, and what helps. It lies over the dark in which the survivor gets up, and goes with
// its clip.
class DefeatMessageViewModel : public SingletonViewModel<DefeatMessageModel> {
 public:
  void Say();

 private:
  void LeaveStage() override { _run.ClearBindings(); }
  Awaiter<> Run();

  Bindings _run;
};

}  // namespace Zendrik::Game
