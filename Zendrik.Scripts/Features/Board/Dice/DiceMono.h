#pragma once

#include <string>
#include <vector>

#include "Engine/Animation/Animation.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Renderer.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// The die that is thrown on the board. Its throws are recorded animations. The die is turned and placed beforehand, so
// that a throw ends with the wanted number on top, and on the ground next to the player.
namespace Zendrik::Game {

class NavigationSystem;

// One recorded throw of the die.
struct AnimationSimulationClip : Engine::DataAsset {
  Engine::Ref<Engine::AnimationClip> DiceAnimationClip;  // calls "PlaySound" each time the die hits the ground
  // Where the throw begins, relative to the player's position. X and Y of each are the smallest and the largest value.
  Engine::Vector2 DropOffsetEndX, DropOffsetEndZ{-2.25f, -0.25f};
  // How the die has to be turned before the throw, so that the wanted side is on top in the end: one for each side.
  std::vector<Engine::Vector3> ViewForwardUp;
  float OffsetY = 0.04f;                   // how far above the ground the die's object is
  Engine::Vector3 FinalAnimationPosition;  // where the die comes to rest, seen from the die's object

  using Self = AnimationSimulationClip;
  static constexpr Framework::Members<&Self::DiceAnimationClip, &Self::DropOffsetEndX, &Self::DropOffsetEndZ,
                                      &Self::ViewForwardUp, &Self::OffsetY, &Self::FinalAnimationPosition>
      DeclareFields;
};

// The object with this component also needs an Animation, which moves its child DiceView.
class DiceMono : public Engine::Component, public IProcessableObject {
 public:
  static constexpr float PlayerRadiusMin = 0.75f;  // the die never lands nearer to the player than this

  Engine::Ref<Engine::Object> DiceView;
  Engine::Ref<Engine::Renderer> DiceRenderer;
  std::vector<Engine::Ref<AnimationSimulationClip>> RollDiceAnimations;
  int LeftAnimationsCount = 4;  // how many of these throws go to the left; the others go to the right

  void Init(AudioManager& audio, NavigationSystem& navigation, AudioGroupType group, std::string diceSound);
  void Dispose();
  // `sideIndex` says which side is on top in the end; side 0 shows the number 1. If isOnlyLeftDiceDrop is true, the die
  // falls to the left of the player, otherwise to either side.
  void Drop(int sideIndex, const Engine::Object& player, bool isOnlyLeftDiceDrop, bool immediately);
  void SetDiceTintColor(const Engine::Color& color);

  bool IsCurrentProcess() const override;
  void SpeedUp() override {}

  using Self = DiceMono;
  static constexpr Framework::Members<&Self::DiceView, &Self::DiceRenderer, &Self::RollDiceAnimations,
                                      &Self::LeftAnimationsCount>
      DeclareFields;
  static void DeclareMethods(Engine::Methods<DiceMono> methods);

 private:
  const AnimationSimulationClip& ChooseThrow(bool mustLandLeft) const;
  void PlaceForThrow(const AnimationSimulationClip& clip, const Engine::Object& player, bool mustLandLeft);
  static Engine::Vector3 RandomStart(const AnimationSimulationClip& clip);
  Engine::Vector3 FindLanding(const Engine::Vector3& end, const Engine::Vector3& playerPosition,
                              bool mustLandLeft) const;
  void PlaySound();

  AudioManager* _audio = nullptr;
  Engine::Ref<NavigationSystem> _navigation;
  AudioGroupType _group = AudioGroupType::PathAreas;
  std::string _sound;
  int _vibrations = 0;  // how often the device has vibrated during this throw
};

}  // namespace Zendrik::Game
