#pragma once

#include "Engine/Animation/Animation.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

struct ClientData;

struct DefeatMessageModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  AnimationReactivePropertyAsset AnimationComponent;

  static constexpr Members<&DefeatMessageModel::IsActive, &DefeatMessageModel::AnimationComponent> DeclareFields;
};

// Says that a fight is lost, and what helps. It lies over the dark in which the survivor gets up, and goes with
// its clip, or with the next roll.
class DefeatMessageViewModel : public SingletonViewModel<DefeatMessageModel> {
 public:
  explicit DefeatMessageViewModel(ClientData& client) : _client(client) {}

  void Say();

 private:
  void LeaveStage() override { _run.ClearBindings(); }
  Awaiter<> Run();

  ClientData& _client;
  Bindings _run;
};

}  // namespace Zendrik::Game
