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

// Three sounds, by EmitterRarityType.
using TileSounds = SoundField TileAudioDescription::* const[3];

// Played when the award flies to the character.
constexpr TileSounds PushSounds{&TileAudioDescription::TilePushResourcesCommonSound,
                                &TileAudioDescription::TilePushResourcesRareSound,
                                &TileAudioDescription::TilePushResourcesUniqueSound};

// Played when a chest starts to open.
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

// These two events come from the clips that open the chest.
void ChestCommonMono::OnCreated() {
  _opened = Events->Reward.Listen(Framework::On<&ChestCommonMono::OnOpened>(this));
  _over = Events->Disable.Listen(Framework::On<&ChestCommonMono::OnClipOver>(this));
}

// If a chest is switched off while it opens, its clip never ends. So give the awards now, and let the game no longer
// wait for the chest.
void ChestCommonMono::OnDisabled() {
  ApplyRewards();
  DisableObject(/*immediately=*/false);
}

// The chest must neither float over the ground nor sink in.
void ChestCommonMono::Init(const LandingZoneObjectContext& context) {
  LandingZoneObject::Init(context);
  _audioManager = context.AudioManager;
  _isOpen = false;
  Engine::Object& placed = LandingObjectTransform();
  if (context.NavigationSystem) placed.SetPosition(context.NavigationSystem->GetNavMeshPoint(placed.Position()));
}

// The icons of the award will float out of the chest when Death opens it.
void ChestCommonMono::PrepareDeath(const Shared::IAwardResult& awardResult,
                                   const Shared::CollectionsService& collections) {
  RewardAnim->AddItem(awardResult, collections);
}

// For a chest, `Death` only means that it is opened.
void ChestCommonMono::Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager*,
                            Engine::Camera* camera) {
  // A tile can give several awards, and each calls Death. The target gets them all when the clip says that the chest is
  // open (OnOpened). A chest without clips never opens, and so gives them when it disappears (OnDisabled).
  const bool isFirstAward = _rewards.empty();
  if (isFirstAward && ChestStateAnimation && !_isOpen) StartOpening(target, camera);
  _rewards.emplace_back(target, std::move(awardResult));
  if (_isOpen) ApplyRewards();
}

// Plays one of the opening clips, chosen at random. When the chest is open, the clip calls OnOpened.
void ChestCommonMono::StartOpening(const ICharacterObject* target, Engine::Camera* camera) {
  LetGameWait();  // until the clip ends (OnClipOver)

  const int clipCount = ChestStateAnimation->MaxState() + 1;  // there is a clip for each state, from 0 to MaxState
  ChestStateAnimation->SetState(Engine::Random::Range(0, clipCount));

  // The chest may have opened before, and SpeedUp may have made this clip faster.
  Engine::ClipState& clip = OpeningClip();
  clip.Speed = 1;
  clip.Time = 0;
  ChestStateAnimation->Target()->Sample();  // shows the clip's first frame at once

  // When the chest is open, the prizes will fly to this character.
  _prizeReceiver = target ? &target->LandingObjectTransform() : nullptr;
  RewardAnim->Play(camera);  // shows above the chest what it contains
  PlayTileSound(_audioManager, DropSounds, RarityType);
}

Engine::ClipState& ChestCommonMono::OpeningClip() const {
  Engine::Animation* const animation = ChestStateAnimation->Target();
  Engine::ClipState* const clip = animation ? animation->State(ChestStateAnimation->Current().ClipName) : nullptr;
  if (!clip) throw Framework::KeyNotFoundError();
  return *clip;
}

// Called when the player skips the animations: lets the opening clip end in the next frame.
void ChestCommonMono::SpeedUp() {
  if (ChestStateAnimation) OpeningClip().Speed = std::numeric_limits<float>::max();
}

void ChestCommonMono::ApplyRewards() {
  const auto rewards = std::exchange(_rewards, {});
  for (const auto& [character, award] : rewards) {
    if (character) character->ApplyReward(award, RewardSource::Path);
  }
}

void ChestCommonMono::OnOpened() {
  _isOpen = true;  // an award that comes later is given at once
  ApplyRewards();
  PlayTileSound(_audioManager, PushSounds, Emitter->RarityType);
  Emitter->Play(_prizeReceiver.Get());  // the prizes fly there, as particles
  if (Vibration) Vibration->IsActive = true;
}

void AutoRewardLandingObject::DeclareFields(Framework::Fields<AutoRewardLandingObject> fields) {
  using Self = AutoRewardLandingObject;
  MembersAfter<LandingZoneObject, &Self::Emitter, &Self::RewardAnim>()(fields);
}

void AutoRewardLandingObject::OnCreated() {
  _emitted = Emitter->Complete.Listen(Framework::On<&AutoRewardLandingObject::OnEmitted>(this));
}

// Loads the icons that will be shown when Death gives the award.
void AutoRewardLandingObject::PrepareDeath(const Shared::IAwardResult& awardResult,
                                           const Shared::CollectionsService& collections) {
  if (RewardAnim) RewardAnim->AddItem(awardResult, collections);
}

// Lets an award, such as the supplies that a dead enemy leaves behind, fly to the character (`target`). The function
// has this name because chests and enemies have one like it.
void AutoRewardLandingObject::Death(ICharacterObject* target, Shared::SharedAwardResult awardResult,
                                    AudioManager* audioManager, Engine::Camera* camera) {
  LetGameWait();  // until the particles that fly to the target have all disappeared (OnEmitted)

  // Stopping on a tile already has a sound of its own (TilePassSound).
  const bool isForStopping = dynamic_cast<const Shared::TileStandReward::Result*>(awardResult.get()) != nullptr;
  if (!isForStopping) PlayTileSound(audioManager, PushSounds, Emitter->RarityType);

  Emitter->Play(target ? &target->LandingObjectTransform() : nullptr);
  if (RewardAnim) RewardAnim->Play(camera);
  if (target) target->ApplyReward(awardResult, RewardSource::Path);
}

}  // namespace Zendrik::Game
