#pragma once

#include "Zendrik.Scripts/Features/Base/Stages/IMineLevelUp.h"
#include "Zendrik.Scripts/Features/Mining/AfkMiningData.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

struct AutorewardLvlUpModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset ResourcesRate, LvlText;
  AnimationReactivePropertyAsset Animation;
  VoidCommandAsset Close, SkipAnimation;
  // Raised by the clip when the level is to be shown, and when the rate is to count up.
  VoidCommandAsset AnimationCountAutofarmEvent, AnimationResourceCountEvent;

  static void DeclareFields(Framework::Fields<AutorewardLvlUpModel> fields);
};

// Tells that the mine has risen to the level that it has. It can be closed once its clip is over.
class AutorewardLvlUpViewModel : public BlurSingletonViewModel<AutorewardLvlUpModel>, public IMineLevelUp {
 public:
  AutorewardLvlUpViewModel(BlurController& blur, Shared::IUser& user, IAfkMiningData& mining)
      : BlurSingletonViewModel(blur), _user(user), _mining(mining) {}

  Awaiter<> ShowLevel() override;

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  bool HideOnBackButton() const override { return false; }
  void HandleInstanceCreation() override;

  std::int64_t Level() const;
  bool IsCompleted() const;
  void CountRate();
  void SkipAnimation();

  Shared::IUser& _user;
  IAfkMiningData& _mining;
};

}  // namespace Zendrik::Game
