#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"

namespace Zendrik::Game {

struct BuilderWelcomeModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset BaseName;  // a term
  SpriteReactivePropertyAsset Sprite;
  Int32ReactivePropertyAsset NewLocationTextStateGroup;  // 1 for a base that was seen before
  AnimationReactivePropertyAsset Animation;

  using Self = BuilderWelcomeModel;
  static constexpr Members<&Self::IsActive, &Self::BaseName, &Self::Sprite, &Self::NewLocationTextStateGroup,
                           &Self::Animation>
      DeclareFields;
};

// The banner with a base's name.
class BuilderWelcomeViewModel : public SingletonViewModel<BuilderWelcomeModel>, public IAvailableForPopupView {
 public:
  // Loads what it needs, and fills it in.
  Awaiter<> Prepare(Ref<BuilderViewDescription> base, bool wasSeen);
  // Shows it; over with its clip.
  Awaiter<> Play();

 private:
  bool HideOnBackButton() const override { return false; }

  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

}  // namespace Zendrik::Game
