#pragma once

#include <vector>

#include "Engine/Animation/Animation.h"
#include "Engine/Objects/Object.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"
#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// What one upgrade of a card adds to a base. A part is hidden by the first frame of its clip, and shown by playing it.
// Its animation, particles and sound are those on its own object, unless it names others.
namespace Zendrik::Game {

class BuildingRoomControllerMono;
class CutSceneControllerMono;
class NpcContainerMono;

// The sound with which a part appears.
struct BuilderAnimationParams : Engine::Component {
  SoundField AudioElement;

  void PlayPartAnimationParamsSound() const;
  static constexpr Members<&BuilderAnimationParams::AudioElement> DeclareFields;
};

struct BuildingMaterialTweenAnimation : DataBinding::MaterialTweenAnimation {
  void OnDisabled() override { StopAndReset(); }
};

class BuildingPartState {
 public:
  int PartStateIndex = -1;                                   // 0 hidden, 1 shown
  std::vector<Ref<Engine::AnimationClip>> AppearAnimations;  // one is drawn whenever a frame is set
  Ref<Engine::Animation> PartAnimation;
  Ref<Engine::ParticleSystem> EffectObject;
  Ref<BuildingMaterialTweenAnimation> EffectAnimation;
  Ref<Engine::Object> OverrideFloorTransform;  // where the part moves to as it is shown

  void SetInitialPartState(bool reset);
  void ImmediateAppear();
  void PlayAppearAnimation(float speed);
  void ForceSkipAnimation();
  float GetAnimationTime() const { return _animationClip ? _animationClip->Length : 0; }
  void StartParticles() const;
  void CheckFloorOverride(Engine::Object& part) const;

  using Self = BuildingPartState;
  static constexpr Members<&Self::AppearAnimations, &Self::PartAnimation, &Self::EffectObject, &Self::EffectAnimation,
                           &Self::OverrideFloorTransform>
      DeclareFields;

 private:
  void SetAnimationFrame(float share);

  Ref<Engine::AnimationClip> _animationClip;
};

class BuildingAbstractPartMono : public Engine::Component {
 public:
  Game::BuildingPartState BuildingPartState;
  Ref<Engine::Object> FocusPoint;  // in a room whose parts have their own
  Ref<BuildingRoomControllerMono> MyRoom;
  Ref<BuilderAnimationParams> PartAnimationParams;
  std::vector<Ref<NpcContainerMono>> LinkedNpcControllers;
  std::vector<Ref<CutSceneControllerMono>> LinkedCutSceneControllers;
  Ref<Engine::Object> TrophyPointSpawnPosition;  // the part itself without one

  virtual void Init() {}
  virtual void SetPartState(bool reset);
  // One that is a piece of another part does not count for its room.
  virtual void StartPartAnimation(bool immediately, bool isObjectPart);
  void StartParticles() { BuildingPartState.StartParticles(); }
  void AddLinkedNpc(NpcContainerMono& npc);
  Vector3 GetTrophyPointSpawnPosition() const;
  void SetActiveState(bool isActive) const { Owner().SetActive(isActive); }

  void OnCreated() override;
  void OnDisabled() override { BuildingPartState.ForceSkipAnimation(); }
  static void DeclareFields(Framework::Fields<BuildingAbstractPartMono> fields);
  static void DeclareMethods(Engine::Methods<BuildingAbstractPartMono> methods);

 protected:
  void PlayPartAnimationParamsSound() const;
  void StartLinkedNpcs(bool immediately) const;
  void CountForRoom(bool immediately, bool isObjectPart);
};
using BuildingPartList = std::vector<Ref<BuildingAbstractPartMono>>;

// Those on the object's children, in their order.
BuildingPartList PartsOfChildren(const Engine::Object& object);

struct BuildingFoundationPartMono : BuildingAbstractPartMono {};
struct BuildingInteriorPartMono : BuildingAbstractPartMono {};

// Shows several parts one after the other.
class BuildingCompositePartMono : public BuildingAbstractPartMono {
 public:
  BuildingPartList BuildingParts;  // without a list, its children
  float DelayBetweenComponents = 0.15f;

  void Init() override;
  void SetPartState(bool reset) override;
  void StartPartAnimation(bool immediately, bool isObjectPart) override;

  void OnCreated() override;
  void OnDisabled() override {}
  using Self = BuildingCompositePartMono;
  static constexpr MembersAfter<BuildingAbstractPartMono, &Self::BuildingParts, &Self::DelayBetweenComponents>
      DeclareFields{};

 private:
  Framework::Awaiter<> Cascade();
};

// Stands in for another part, and so counts as built from the start.
class BuildingReplacePartMono : public BuildingCompositePartMono {
 public:
  void SetPartState(bool reset) override;
  void StartPartAnimation(bool immediately, bool isObjectPart) override;
};

// The parts of one card, in the order of its grades.
class BuildingPartsMono : public Engine::Component {
 public:
  BuildingPartList BuildingParts;  // without a list, its children

  // What is shown at once brings all earlier parts along.
  void UpdatePartView(int partIndex, bool immediately) const;

  void OnCreated() override;
  static constexpr Members<&BuildingPartsMono::BuildingParts> DeclareFields;
};

}  // namespace Zendrik::Game
