#pragma once

#include <utility>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Features/Board/Actors/Emitters.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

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

// A chest. Enemies have the function `Death`, too; here it opens the chest. Each of the opening clips needs two events,
// which call functions of AnimatedEvents: OpenChest when the award flies out, and DisableObject when the chest has
// finished.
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
  void LetGameWait() { _isDisabled = false; }
  void OnOpened();
  // From now on, the game no longer waits for the chest.
  void OnClipOver() { DisableObject(/*immediately=*/false); }
  void ApplyRewards();
  Engine::ClipState& OpeningClip() const;

  // The awards that are still in the chest, each with the character who gets it.
  std::vector<std::pair<Ref<ICharacterObject>, Shared::SharedAwardResult>> _rewards;
  Ref<Engine::Object> _prizeReceiver;  // the character to whom the particles fly when the chest is open
  AudioManager* _audioManager = nullptr;
  bool _isOpen = false;
  Framework::Subscription _opened, _over;  // to the two events of the opening clips
};

// An effect that gives an award without a chest, such as on a tile with supplies.
class AutoRewardLandingObject : public LandingZoneObject, public IDeathPreparableLandingZoneObject {
 public:
  Ref<EmitterMono> Emitter;
  Ref<RewardsAnimationMono> RewardAnim;  // may be absent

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
  void LetGameWait() { _isDisabled = false; }
  // The last particle has disappeared, so the game no longer waits for the effect.
  void OnEmitted() { DisableObject(/*immediately=*/false); }

  Framework::Subscription _emitted;
};

}  // namespace Zendrik::Game
