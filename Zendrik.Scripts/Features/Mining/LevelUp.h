#pragma once

#include "Zendrik.Scripts/Features/Base/Stages/IMineLevelUp.h"
#include "Zendrik.Scripts/Features/Mining/AfkMiningData.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

// What the screen shows when the mine has reached a new level, and what can be tapped there.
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

  // Shows the screen. Completes when the player has closed it.
  Awaiter<> ShowLevel() override;

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  bool HideOnBackButton() const override { return false; }
  void HandleInstanceCreation() override;

  // Returns the mine's level.
  std::int64_t Level() const;
  // Returns whether the animation is over.
  bool IsCompleted() const;
  // Shows the supplies per minute: the number counts up from the previous level's to the new level's.
  void CountRate();
  void SkipAnimation();

  Shared::IUser& _user;
  IAfkMiningData& _mining;
};

}  // namespace Zendrik::Game
