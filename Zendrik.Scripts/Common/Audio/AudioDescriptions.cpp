/*
 * Registers the audio description types and lists the sound fields of each description for the
 * framework. Every DeclareFields hands member pointers to Framework::Members, and
 * SoundSet::Elements in the header walks the resulting fields to collect keys for preloading. The
 * lists have to be kept in step with the structs by hand, because a member that is missing here
 * still compiles. Apart from these lists, the one piece of logic is the choice of a weapon's craft
 * sound by level.
 */
#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"

namespace Zendrik::Game {
namespace {

// Lists the So types and their collections, not the plain descriptions inside them. A new So type
// has to be added here to be registered with the others.
const Engine::Register<WeaponAudioDescriptionSo, WeaponAudioDescriptionsSo, PathAreaAudioDescriptionSo,
                       PathAreaAudioDescriptionsSo, BuilderAudioDescriptionSo, BuilderAudioDescriptionsSo,
                       ZombieVariantAudioDescriptionSo, ZombieVariantAudioDescriptionsSo, DialogAudioDescriptionSo,
                       DialogsAudioDescriptionsSo, RaidAudioDescriptionSo, AdditionalMusicAudioDescriptionSo,
                       TileAudioDescriptionSo, HeistAudioDescriptionSo, PvpAudioDescriptionSo,
                       GlobalMapAudioDescriptionSo, InventoryAudioDescriptionSo, ChanceCardsAudioDescriptionSo,
                       UniversalRewardAudioDescriptionSo, StoryLineAudioDescriptionSo, DeathWindowAudioDescriptionSo,
                       DeathWindowAudioDescriptionsSo>
    classes;

}  // namespace

// Index 0 gives CraftSound1 and 4 gives CraftSound5, while -1 and 5 both fall back to CraftSound1.
// Just the range is checked: a field within it is returned even if its key is that of the silent
// sound. The reference points into this description and is valid as long as the description is.
const SoundField& WeaponAudioDescription::operator[](int gradeIndex) const {
  const SoundField* const sounds[] = {&CraftSound1, &CraftSound2, &CraftSound3, &CraftSound4, &CraftSound5};
  // std::ssize is signed, so a negative index isn't turned into a huge unsigned number by the
  // comparison.
  const bool hasSound = gradeIndex >= 0 && gradeIndex < std::ssize(sounds);
  return *sounds[hasSound ? gradeIndex : 0];
}

void WeaponAudioDescription::DeclareFields(Framework::Fields<WeaponAudioDescription> fields) {
  using Self = WeaponAudioDescription;
  // The five craft sounds are declared one by one, although operator[] treats them as an array, so
  // preloading a weapon covers every level at once.
  Framework::Members<&Self::ShootSound, &Self::PrepareShootSound, &Self::CraftSound1, &Self::CraftSound2,
                     &Self::CraftSound3, &Self::CraftSound4, &Self::CraftSound5, &Self::CraftCompleteSound>()(fields);
}

void PathAreaAudioDescription::DeclareFields(Framework::Fields<PathAreaAudioDescription> fields) {
  using Self = PathAreaAudioDescription;
  // Everything listed here must be a SoundField, because SoundSet::Elements reads each declared
  // field as one.
  Framework::Members<&Self::AmbientEnvironment, &Self::MusicEnvironment, &Self::CharacterSprintStep,
                     &Self::PvpAmbientEnvironment, &Self::DiceAudio>()(fields);
}

void BuilderAudioDescription::DeclareFields(Framework::Fields<BuilderAudioDescription> fields) {
  using Self = BuilderAudioDescription;
  // Ambience and music come in pairs for the builder, the raid and the heist. Preloading the set
  // loads all three pairs, whichever of them is going to be played.
  Framework::Members<&Self::BuilderAmbientEnvironment, &Self::BuilderMusicEnvironment, &Self::RaidAmbientEnvironment,
                     &Self::RaidMusicEnvironment, &Self::HeistAmbientEnvironment, &Self::HeistMusicEnvironment,
                     &Self::FinalAnimationRoom>()(fields);
}

void ZombieVariantAudioDescription::DeclareFields(Framework::Fields<ZombieVariantAudioDescription> fields) {
  using Self = ZombieVariantAudioDescription;
  // This description isn't a SoundSet, so declaring a sound here doesn't make it part of a
  // preloaded set.
  Framework::Members<&Self::IntroSound, &Self::BossIntroSound, &Self::SpawnSound, &Self::SprintSound, &Self::DeathSound,
                     &Self::AttackSound>()(fields);
}

void DialogAudioDescription::DeclareFields(Framework::Fields<DialogAudioDescription> fields) {
  using Self = DialogAudioDescription;
  Framework::Members<&Self::ShowSound, &Self::HideSound>()(fields);
}

void RaidAudioDescription::DeclareFields(Framework::Fields<RaidAudioDescription> fields) {
  using Self = RaidAudioDescription;
  // The three kinds of door have separate fields, so a further kind needs a member in the header
  // and an entry here.
  Framework::Members<&Self::BreakDoorWoodSound, &Self::BreakDoorChainLinkSound, &Self::BreakDoorMetalSound,
                     &Self::SuccessOpenChest, &Self::FailedOpenChest, &Self::AllertSound>()(fields);
}

void AdditionalMusicAudioDescription::DeclareFields(Framework::Fields<AdditionalMusicAudioDescription> fields) {
  using Self = AdditionalMusicAudioDescription;
  Framework::Members<&Self::GlobalMapMusicTheme, &Self::CharacterDeathSound, &Self::CharacterHealSound>()(fields);
}

void TileAudioDescription::DeclareFields(Framework::Fields<TileAudioDescription> fields) {
  using Self = TileAudioDescription;
  // Pushed resources and chest drops each have a common, a rare and a unique sound, which makes
  // six; passing a tile and the boss tile add two more.
  Framework::Members<&Self::TilePushResourcesCommonSound, &Self::TilePushResourcesRareSound,
                     &Self::TilePushResourcesUniqueSound, &Self::TileChestDropCommonSound,
                     &Self::TileChestDropRareSound, &Self::TileChestDropUniqueSound, &Self::TilePassSound,
                     &Self::TileBossSound>()(fields);
}

void HeistAudioDescription::DeclareFields(Framework::Fields<HeistAudioDescription> fields) {
  using Self = HeistAudioDescription;
  Framework::Members<&Self::WindowOpen, &Self::WinDemonstration, &Self::Reward, &Self::CutsceneSound>()(fields);
}

void PvpAudioDescription::DeclareFields(Framework::Fields<PvpAudioDescription> fields) {
  using Self = PvpAudioDescription;
  // Three emotes, each with one sound for the player and one for the other side, make up six of
  // these ten entries.
  Framework::Members<&Self::AirDropCutsceneCounterSound, &Self::CameraMotionCutsceneSound,
                     &Self::SelfGreetingsEmoteSound, &Self::SelfAngryEmoteSound, &Self::SelfChickenEmoteSound,
                     &Self::OtherGreetingsEmoteSound, &Self::OtherAngryEmoteSound, &Self::OtherChickenEmoteSound,
                     &Self::GreetChoiceSound, &Self::OtherDeathSound>()(fields);
}

void GlobalMapAudioDescription::DeclareFields(Framework::Fields<GlobalMapAudioDescription> fields) {
  using Self = GlobalMapAudioDescription;
  // ShowSceneSound and HideSceneSound also exist in InventoryAudioDescription, but they are
  // separate fields with keys of their own.
  Framework::Members<&Self::ChipAudio, &Self::ShowSceneSound, &Self::HideSceneSound, &Self::ShowAutoMiningPopupSound,
                     &Self::SkipAutoMiningPopupSound>()(fields);
}

void InventoryAudioDescription::DeclareFields(Framework::Fields<InventoryAudioDescription> fields) {
  using Self = InventoryAudioDescription;
  Framework::Members<&Self::ShowInventoryCraftPopupSound, &Self::ShowInventoryRecyclePopupSound,
                     &Self::ShowInventoryCostumePopupSound, &Self::StatInventoryUpgradeSound,
                     &Self::StatCraftUpgradeSound, &Self::EquipmentCardFinalGradeUpgradeSound, &Self::ShowSceneSound,
                     &Self::HideSceneSound>()(fields);
}

void ChanceCardsAudioDescription::DeclareFields(Framework::Fields<ChanceCardsAudioDescription> fields) {
  using Self = ChanceCardsAudioDescription;
  Framework::Members<&Self::PositiveCardRevealSound, &Self::NegativeCardRevealSound>()(fields);
}

void UniversalRewardAudioDescription::DeclareFields(Framework::Fields<UniversalRewardAudioDescription> fields) {
  using Self = UniversalRewardAudioDescription;
  // Sounds of trophies, collection cards and daily rewards share this one set, so they are loaded
  // and freed together.
  Framework::Members<&Self::ItemDrop, &Self::ItemHide, &Self::TrophyPopUpWindow, &Self::TrophyLvlUpScore,
                     &Self::ShowPvpNotify, &Self::CollectionCardSwipeSound, &Self::CollectionCardHideSound,
                     &Self::DailyRewardPopUpCheckMarkFlySound, &Self::PveEventIconCollectSound>()(fields);
}

void StoryLineAudioDescription::DeclareFields(Framework::Fields<StoryLineAudioDescription> fields) {
  using Self = StoryLineAudioDescription;
  Framework::Members<&Self::ShowNpcBubbleSound, &Self::UpdateNpcBubbleTextSound, &Self::ShowTransmitterBubbleSound,
                     &Self::UpdateTransmitterBubbleTextSound>()(fields);
}

void DeathWindowAudioDescription::DeclareFields(Framework::Fields<DeathWindowAudioDescription> fields) {
  using Self = DeathWindowAudioDescription;
  // A set with a single field still goes through Members, so Elements works for it as for the
  // larger ones.
  Framework::Members<&Self::ExampleSound>()(fields);
}

}  // namespace Zendrik::Game
