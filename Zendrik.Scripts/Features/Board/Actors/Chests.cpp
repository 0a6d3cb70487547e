#include "Zendrik.Scripts/Features/Board/Actors/Chests.h"

#include <limits>

#include "Engine/Geometry/Random.h"
#include "Orvane.DataBinding/States/StateKinds.h"
#include "Orvane.Local.Shared/Paths/StepRewards.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Features/Board/Actors/RewardsAnimationMono.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatedEvents.h"
#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ChestCommonMono, AutoRewardLandingObject> classes;

// By EmitterRarityType.
using TileSounds = SoundField TileAudioDescription::* const[3];
constexpr TileSounds PushSounds{&TileAudioDescription::TilePushResourcesCommonSound,
                                &TileAudioDescription::TilePushResourcesRareSound,
                                &TileAudioDescription::TilePushResourcesUniqueSound};
constexpr TileSounds DropSounds{&TileAudioDescription::TileChestDropCommonSound,
                                &TileAudioDescription::TileChestDropRareSound,
                                &TileAudioDescription::TileChestDropUniqueSound};

void PlayTileSound(AudioManager* audio, const TileSounds& sounds, EmitterRarityType rarity) {
  const auto index = static_cast<std::size_t>(rarity);
  if (!audio || index >= std::size(sounds)) return;
  audio->Play(AudioGroupType::Tiles, audio->References.TileAudioDescription.*sounds[index]);
}

}  // namespace

void ChestCommonMono::DeclareFields(Framework::Fields<ChestCommonMono> fields) {
  using Self = ChestCommonMono;
  MembersAfter<LandingZoneObject, &Self::RarityType, &Self::ChestStateAnimation, &Self::Emitter, &Self::Vibration,
               &Self::RewardAnim, &Self::Events>()(fields);
}

void ChestCommonMono::OnCreated() {
  _opened = Events->Reward.Listen(Framework::On<&ChestCommonMono::OnOpened>(this));
  _over = Events->Disable.Listen(Framework::On<&ChestCommonMono::OnClipOver>(this));
}

// Its clip has stopped: nobody may go on waiting for it, and no award for its next use.
void ChestCommonMono::OnDisabled() {
  ApplyRewards();
  DisableObject(false);
}

void ChestCommonMono::Init(const LandingZoneObjectContext& context) {
  LandingZoneObject::Init(context);
  _audioManager = context.AudioManager;
  Engine::Object& placed = LandingObjectTransform();
  if (context.NavigationSystem) placed.SetPosition(context.NavigationSystem->GetNavMeshPoint(placed.Position()));
}

void ChestCommonMono::PrepareDeath(const Shared::IAwardResult& awardResult,
                                   const Shared::CollectionsService& collections) {
  RewardAnim->AddItem(awardResult, collections);
}

void ChestCommonMono::Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager*,
                            Engine::Camera* camera) {
  if (_rewards.empty() && ChestStateAnimation) {
    _isDisabled = false;
    ChestStateAnimation->SetState(Engine::Random::Range(0, ChestStateAnimation->MaxState() + 1));
    Engine::ClipState& clip = OpeningClip();
    clip.Speed = 1;
    clip.Time = 0;  // one that has opened and still plays has to open again
    ChestStateAnimation->Target()->Sample();
    _target = target ? &target->LandingObjectTransform() : nullptr;
    RewardAnim->Play(camera);
    PlayTileSound(_audioManager, DropSounds, RarityType);
  }
  _rewards.emplace_back(target, std::move(awardResult));
}

Engine::ClipState& ChestCommonMono::OpeningClip() const {
  Engine::Animation* const animation = ChestStateAnimation->Target();
  Engine::ClipState* const clip = animation ? animation->State(ChestStateAnimation->Current().ClipName) : nullptr;
  if (!clip) throw Framework::KeyNotFoundError();
  return *clip;
}

void ChestCommonMono::SpeedUp() {
  if (ChestStateAnimation) OpeningClip().Speed = std::numeric_limits<float>::max();
}

void ChestCommonMono::ApplyRewards() {
  for (const auto& [character, award] : std::exchange(_rewards, {})) {
    if (character) character->ApplyReward(award, RewardSource::Path);
  }
}

void ChestCommonMono::OnOpened() {
  ApplyRewards();
  PlayTileSound(_audioManager, PushSounds, Emitter->RarityType);
  Emitter->Play(_target.Get());
  if (Vibration) Vibration->IsActive = true;
}

void AutoRewardLandingObject::DeclareFields(Framework::Fields<AutoRewardLandingObject> fields) {
  using Self = AutoRewardLandingObject;
  MembersAfter<LandingZoneObject, &Self::Emitter, &Self::RewardAnim>()(fields);
}

void AutoRewardLandingObject::OnCreated() {
  _emitted = Emitter->Complete.Listen(Framework::On<&AutoRewardLandingObject::OnEmitted>(this));
}

void AutoRewardLandingObject::PrepareDeath(const Shared::IAwardResult& awardResult,
                                           const Shared::CollectionsService& collections) {
  if (RewardAnim) RewardAnim->AddItem(awardResult, collections);
}

void AutoRewardLandingObject::Death(ICharacterObject* target, Shared::SharedAwardResult awardResult,
                                    AudioManager* audioManager, Engine::Camera* camera) {
  _isDisabled = false;
  if (!dynamic_cast<const Shared::TileStandReward::Result*>(awardResult.get())) {
    PlayTileSound(audioManager, PushSounds, Emitter->RarityType);
  }
  Emitter->Play(target ? &target->LandingObjectTransform() : nullptr);
  if (RewardAnim) RewardAnim->Play(camera);
  if (target) target->ApplyReward(awardResult, RewardSource::Path);
}

}  // namespace Zendrik::Game
