#pragma once

#include <utility>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Features/Board/Actors/Emitters.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

// What hands an award to the character on the board. Both are a process from Init until they have finished.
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

// Death plays one of its clips, each of which has to call OpenChest and then DisableObject.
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
  // Further calls before it has opened only add their awards.
  void Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager* audioManager,
             Engine::Camera* camera) override;
  bool IsCurrentProcess() const override { return !_isDisabled; }
  void SpeedUp() override;

  void OnCreated() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<ChestCommonMono> fields);

 private:
  void OnOpened();
  void OnClipOver() { DisableObject(false); }
  void ApplyRewards();
  Engine::ClipState& OpeningClip() const;

  std::vector<std::pair<Ref<ICharacterObject>, Shared::SharedAwardResult>> _rewards;  // until it opens
  Ref<Engine::Object> _target;
  AudioManager* _audioManager = nullptr;
  Framework::Subscription _opened, _over;
};

// Death hands the award over at once; the process lasts as long as the emitter's particles.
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
  void OnDisabled() override { DisableObject(false); }
  static void DeclareFields(Framework::Fields<AutoRewardLandingObject> fields);

 private:
  void OnEmitted() { DisableObject(false); }

  Framework::Subscription _emitted;
};

}  // namespace Zendrik::Game
