#pragma once

#include <utility>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Features/Board/Actors/Emitters.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

// Two kinds of objects that give the player's character an award: a chest, and an effect for tiles that have no chest.
// Both give the award in the function `Death`, which they have in common with enemies. For a chest, it means that the
// chest opens.
namespace DataBinding {
class StateAnimation;
}

namespace Engine {
struct ClipState;
}

namespace Zendrik::Game {

struct AnimatedEvents;
class RewardsAnimationMono;
class VibrationFeedBackEmitter;

// A chest. `Death` opens it, and plays one of the chest's opening clips, chosen at random. Each of these clips needs
// two events, which call functions of AnimatedEvents: OpenChest when the award flies out, and DisableObject when the
// chest has finished.
class ChestCommonMono : public LandingZoneObject, public IDeathPreparableLandingZoneObject {
 public:
  EmitterRarityType RarityType = EmitterRarityType::Common;
  Ref<DataBinding::StateAnimation> ChestStateAnimation;
  Ref<EmitterToTargetMono> Emitter;
  Ref<VibrationFeedBackEmitter> Vibration;
  Ref<RewardsAnimationMono> RewardAnim;
  Ref<AnimatedEvents> Events;

  using LandingZoneObject::Init;
  void Init(const LandingZoneObjectContext& context) override;
  void PrepareDeath(const Shared::IAwardResult& awardResult, const Shared::CollectionsService& collections) override;
  // Starts to open the chest. If Death is called again before the chest is open, it only adds another award.
  void Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager* audioManager,
             Engine::Camera* camera) override;
  bool IsCurrentProcess() const override { return !_isDisabled; }
  void SpeedUp() override;

  void OnCreated() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<ChestCommonMono> fields);

 private:
  void StartOpening(const ICharacterObject* target, Engine::Camera* camera);
  // IsCurrentProcess returns true until DisableObject is called.
  void LetScenariosWait() { _isDisabled = false; }
  void OnOpened();
  // From now on, the game no longer waits for the chest.
  void OnClipOver() { DisableObject(/*immediately=*/false); }
  void ApplyRewards();
  Engine::ClipState& OpeningClip() const;

  // The awards that are still in the chest, each with the character who gets it. OnOpened gives them away.
  std::vector<std::pair<Ref<ICharacterObject>, Shared::SharedAwardResult>> _rewards;
  Ref<Engine::Object> _target;  // the character to whom the particles fly when the chest opens
  AudioManager* _audioManager = nullptr;
  Framework::Subscription _opened, _over;  // to the two events of the opening clips
};

// An effect that gives an award without a chest, such as on a tile with supplies. Death gives the character the award
// at once. The object has finished when the last particle of Emitter has disappeared.
class AutoRewardLandingObject : public LandingZoneObject, public IDeathPreparableLandingZoneObject {
 public:
  Ref<EmitterMono> Emitter;
  Ref<RewardsAnimationMono> RewardAnim;  // may be absent

  // Lets the particles start from this place in the world, such as where an enemy has fallen.
  void SetEmitterPosition(const Vector3& position) const { Emitter->SetRootXZPosition(position); }
  void SetOriginalEmitterPosition() const { Emitter->SetDefaultRootLocalPosition(); }

  void PrepareDeath(const Shared::IAwardResult& awardResult, const Shared::CollectionsService& collections) override;
  void Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager* audioManager,
             Engine::Camera* camera) override;
  bool IsCurrentProcess() const override { return !_isDisabled; }
  void SpeedUp() override {}

  void OnCreated() override;
  void OnDisabled() override { DisableObject(/*immediately=*/false); }
  static void DeclareFields(Framework::Fields<AutoRewardLandingObject> fields);

 private:
  // IsCurrentProcess returns true until DisableObject is called.
  void LetScenariosWait() { _isDisabled = false; }
  // Called when the last particle has disappeared. From now on, the game no longer waits for the effect.
  void OnEmitted() { DisableObject(/*immediately=*/false); }

  Framework::Subscription _emitted;
};

}  // namespace Zendrik::Game
