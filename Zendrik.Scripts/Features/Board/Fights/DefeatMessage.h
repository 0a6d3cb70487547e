#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

struct DefeatMessageModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  AnimationReactivePropertyAsset AnimationComponent;
  StringReactivePropertyAsset Hint;  // a term

  using Self = DefeatMessageModel;
  static constexpr Members<&Self::IsActive, &Self::AnimationComponent, &Self::Hint> DeclareFields;
};

// Says that a fight is lost, and why or what helps. It lies over the dark in which the survivor gets up, and goes with
// its clip.
class DefeatMessageViewModel : public SingletonViewModel<DefeatMessageModel> {
 public:
  explicit DefeatMessageViewModel(Shared::IUser& user);

  void Say(bool wasWeaker);

 private:
  void LeaveStage() override { _run.ClearBindings(); }
  Awaiter<> Run(bool wasWeaker);

  Shared::IUser& _user;
  Bindings _run;
};

}  // namespace Zendrik::Game
