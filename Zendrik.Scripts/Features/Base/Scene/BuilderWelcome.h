#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"

namespace Zendrik::Game {

struct BuilderWelcomeModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset BaseName;  // the key of a text
  SpriteReactivePropertyAsset Sprite;
  Int32ReactivePropertyAsset NewLocationTextStateGroup;  // 0 for a new base, 1 for one that was visited before
  AnimationReactivePropertyAsset Animation;

  using Self = BuilderWelcomeModel;
  static constexpr Members<&Self::IsActive, &Self::BaseName, &Self::Sprite, &Self::NewLocationTextStateGroup,
                           &Self::Animation>
      DeclareFields;
};

// The banner that welcomes the player to a base and shows the base's name.
class BuilderWelcomeViewModel : public SingletonViewModel<BuilderWelcomeModel>, public IAvailableForPopupView {
 public:
  // Loads the banner and the base's picture. Wait for this before you call Play.
  Awaiter<> Prepare(Ref<BuilderViewDescription> base, bool wasSeen);
  // Shows the banner, and waits until its animation has ended.
  Awaiter<> Play();

 private:
  bool HideOnBackButton() const override { return false; }

  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

}  // namespace Zendrik::Game
