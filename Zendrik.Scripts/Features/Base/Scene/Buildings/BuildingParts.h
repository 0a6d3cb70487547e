#pragma once

#include <vector>

#include "Engine/Animation/Animation.h"
#include "Engine/Objects/Object.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"
#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// A part is what one upgrade of a card adds to a base: a wall, a floor, a piece of furniture. Each part has an
// animation clip with which it appears. The clip's first frame hides the part, and its last frame shows it.
//
// A part can name its clip, its particles and its sound in the fields below. What a part doesn't name is taken from the
// part's own object.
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

// Shows and hides one part.
class BuildingPartState {
 public:
  static constexpr int NeverPrepared = -1, Hidden = 0, Shown = 1;
  int PartStateIndex = NeverPrepared;                        // one of these three
  std::vector<Ref<Engine::AnimationClip>> AppearAnimations;  // the part appears with a random one of these
  Ref<Engine::Animation> PartAnimation;
  Ref<Engine::ParticleSystem> EffectObject;
  Ref<BuildingMaterialTweenAnimation> EffectAnimation;
  Ref<Engine::Object> OverrideFloorTransform;  // the part is moved below this object when it appears

  void SetInitialPartState(bool reset);
  void ImmediateAppear();
  void PlayAppearAnimation(float speed);
  void ForceSkipAnimation();
  float GetAnimationTime() const { return _animationClip ? _animationClip->Length : 0; }
  void StartParticles() const;
  // Some parts belong to another floor as soon as they are built. Makes such a part a child of this floor's object
  // (OverrideFloorTransform), so that both are hidden and shown together.
  void CheckFloorOverride(Engine::Object& part) const;

  using Self = BuildingPartState;
  static constexpr Members<&Self::AppearAnimations, &Self::PartAnimation, &Self::EffectObject, &Self::EffectAnimation,
                           &Self::OverrideFloorTransform>
      DeclareFields;

 private:
  void SetAnimationFrame(float share);

  Ref<Engine::AnimationClip> _animationClip;
};

// One part of a base, and what comes with it.
class BuildingAbstractPartMono : public Engine::Component {
 public:
  Game::BuildingPartState BuildingPartState;
  Ref<Engine::Object> FocusPoint;  // what the camera looks at, if the parts of the room have points of their own
  Ref<BuildingRoomControllerMono> MyRoom;
  Ref<BuilderAnimationParams> PartAnimationParams;
  std::vector<Ref<NpcContainerMono>> LinkedNpcControllers;  // the people who come with this part
  std::vector<Ref<CutSceneControllerMono>> LinkedCutSceneControllers;
  Ref<Engine::Object> TrophyPointSpawnPosition;  // where a trophy flies off; if null, from the part itself

  virtual void Init() {}
  // Called whenever the base is shown. The first call hides the part. Later calls hide it only if `reset` is true.
  virtual void SetPartState(bool reset);
  // Shows the part. When all parts of a room have been shown, its RoomRoofObject appears. Pass isObjectPart if this is
  // only a piece of another part, because such pieces don't count for the room.
  virtual void StartPartAnimation(bool immediately, bool isObjectPart);
  void StartParticles() { BuildingPartState.StartParticles(); }
  // Lets this person come to the base together with the part. If the part is shown already, the person comes now.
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
  void CountForRoom(bool isRoofThereAtOnce, bool isObjectPart);
};
using BuildingPartList = std::vector<Ref<BuildingAbstractPartMono>>;

BuildingPartList PartsOfChildren(const Engine::Object& object);

struct BuildingFoundationPartMono : BuildingAbstractPartMono {};
struct BuildingInteriorPartMono : BuildingAbstractPartMono {};

class BuildingCompositePartMono : public BuildingAbstractPartMono {
 public:
  BuildingPartList BuildingParts;        // if this is empty, the parts on the object's children
  float DelayBetweenComponents = 0.15f;  // in seconds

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

// A part that takes the place of another part. For example, when raiders have broken a chest, such a part stands in the
// place of the chest during the repair. It counts as built from the start.
class BuildingReplacePartMono : public BuildingCompositePartMono {
 public:
  void SetPartState(bool reset) override;
  void StartPartAnimation(bool immediately, bool isObjectPart) override;
};

// The parts of one card, in the order of its upgrades.
class BuildingPartsMono : public Engine::Component {
 public:
  BuildingPartList BuildingParts;  // if this is empty, the parts on the object's children

  // If `immediately` is true, shows all earlier parts of the card, too.
  void UpdatePartView(int partIndex, bool immediately) const;

  void OnCreated() override;
  static constexpr Members<&BuildingPartsMono::BuildingParts> DeclareFields;
};

}  // namespace Zendrik::Game
