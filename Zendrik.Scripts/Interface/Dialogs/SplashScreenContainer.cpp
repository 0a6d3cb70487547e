/*
 * Plays the animation of a splash screen as soon as the component starts, and destroys the splash
 * screen's object when DestroyObject is called. The object, the animation and the clip are all set
 * through the declared fields.
 */
#include "Engine/Animation/Animation.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Objects/World.h"

namespace Zendrik::Game {

// At the end of the animation, an event in the clip calls DestroyObject.
struct SplashScreenContainer : Engine::Component {
  Engine::Ref<Engine::Object> SplashScreen;
  Engine::Ref<Engine::Animation> SplashScreenAnimation;
  Engine::Ref<Engine::AnimationClip> SplashScreenAnimationClip;

  void OnStarted() override { SplashScreenAnimation->Play(*SplashScreenAnimationClip); }
  void DestroyObject() {
    // If no splash screen is set, the call does nothing.
    if (SplashScreen) Destroy(*SplashScreen);
  }

  using Self = SplashScreenContainer;
  static constexpr Framework::Members<&Self::SplashScreen, &Self::SplashScreenAnimation,
                                      &Self::SplashScreenAnimationClip>
      DeclareFields{};
  // The clip's event refers to the method by this name, so both must stay the same.
  static void DeclareMethods(Engine::Methods<Self> methods) { methods("DestroyObject", &Self::DestroyObject); }
};

namespace {

const Engine::Register<SplashScreenContainer> classes;

}  // namespace
}  // namespace Zendrik::Game
