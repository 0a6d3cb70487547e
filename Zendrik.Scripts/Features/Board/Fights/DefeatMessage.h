#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

struct ClientData;

struct DefeatMessageModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  AnimationReactivePropertyAsset AnimationComponent;
  StringReactivePropertyAsset Hint;  // a term

  using Self = DefeatMessageModel;
  static constexpr Members<&Self::IsActive, &Self::AnimationComponent, &Self::Hint> DeclareFields;
};

// Says that a fight is lost, and why. It lies over the dark in which the survivor gets up, and goes with its clip, or
// with the next roll.
class DefeatMessageViewModel : public SingletonViewModel<DefeatMessageModel> {
 public:
  explicit DefeatMessageViewModel(ClientData& client);

  void Say(bool wasWeaker);

 private:
  void LeaveStage() override { _run.ClearBindings(); }
  Awaiter<> Run(bool wasWeaker);

  ClientData& _client;
  Bindings _run;
};

}  // namespace Zendrik::Game
