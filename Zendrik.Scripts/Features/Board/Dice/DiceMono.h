#pragma once

#include <string>
#include <vector>

#include "Engine/Animation/Animation.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Renderer.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// The die of the board. Nothing is simulated: it is turned and placed so that a recorded throw ends with the wanted
// side up, on the ground beside the player.
namespace Zendrik::Game {

class NavigationSystem;

struct AnimationSimulationClip : Engine::DataAsset {
  Engine::Ref<Engine::AnimationClip> DiceAnimationClip;  // calls "PlaySound" where the die hits the ground
  // The ranges of where it starts, as seen from the player.
  Engine::Vector2 DropOffsetEndX, DropOffsetEndZ{-2.25f, -0.25f};
  std::vector<Engine::Vector3> ViewForwardUp;  // for each side, the angles of the view that bring it up in the end
  float OffsetY = 0.04f;
  Engine::Vector3 FinalAnimationPosition;  // as seen from the root

  using Self = AnimationSimulationClip;
  static constexpr Framework::Members<&Self::DiceAnimationClip, &Self::DropOffsetEndX, &Self::DropOffsetEndZ,
                                      &Self::ViewForwardUp, &Self::OffsetY, &Self::FinalAnimationPosition>
      DeclareFields;
};

// Stands on the root of the die, beside its Animation.
class DiceMono : public Engine::Component, public IProcessableObject {
 public:
  static constexpr float PlayerRadiusMin = 0.75f;

  Engine::Ref<Engine::Object> DiceView;
  Engine::Ref<Engine::Renderer> DiceRenderer;
  std::vector<Engine::Ref<AnimationSimulationClip>> RollDiceAnimations;
  int LeftAnimationsCount = 4;  // the first throws go to the left, the others to the right

  void Init(AudioManager& audio, NavigationSystem& navigation, AudioGroupType group, std::string diceSound);
  void Dispose();
  // Throws where there is no ground near.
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
  const AnimationSimulationClip& ChooseThrow(bool isOnlyLeft) const;
  void PlaySound();

  AudioManager* _audio = nullptr;
  Engine::Ref<NavigationSystem> _navigation;
  AudioGroupType _group = AudioGroupType::PathAreas;
  std::string _sound;
  int _vibrations = 0;
};

}  // namespace Zendrik::Game
