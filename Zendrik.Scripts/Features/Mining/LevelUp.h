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
  // The animation raises AnimationCountAutofarmEvent when the new level has to be shown, and
  // AnimationResourceCountEvent when the supplies per minute begin to count up.
  VoidCommandAsset AnimationCountAutofarmEvent, AnimationResourceCountEvent;

  static void DeclareFields(Framework::Fields<AutorewardLvlUpModel> fields);
};

// Tells the player that the mine has reached a new level, and how many supplies it brings now. The screen can only be
// closed when its animation is over.
class AutorewardLvlUpViewModel : public BlurSingletonViewModel<AutorewardLvlUpModel>, public IMineLevelUp {
 public:
  AutorewardLvlUpViewModel(BlurController& blur, Shared::IUser& user, IAfkMiningData& mining)
      : BlurSingletonViewModel(blur), _user(user), _mining(mining) {}

  // Completes when the player has closed the screen.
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
