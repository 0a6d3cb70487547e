/*
 * Groups sound keys by feature, so that code names a field instead of a key and can load a whole
 * group at once. Each description holds SoundField members and declares them in DeclareFields;
 * SoundSet reads that declaration back and returns the keys. AudioManager takes such a set as an
 * IPreloadAssetGuidsProvider in Preload and Free. The So structs wrap the descriptions as types
 * that are registered with the engine, and six of them also have a collection type. Adding a sound
 * therefore takes two steps: a member here and an entry in DeclareFields.
 */
#pragma once

#include <string>
#include <vector>

#include "Engine/Content/AssetReference.h"
#include "Zendrik.Scripts/Common/Descriptions/DescriptionCollection.h"

// Lists the sounds that each feature can play. Every field holds the key of a sound, which Content/Audio/ assigns:
//
//   _audio.Play(AudioGroupType::Tiles, _audio.References.TileAudioDescription.TilePassSound);
namespace AudioCore {
// A declaration is enough, as the type serves here as a template argument.
struct AudioElement;
}

namespace Zendrik::Game {

// AudioManager logs an error when it is asked to play an empty key. This key isn't empty, so a
// field that nobody has assigned passes that check.
inline constexpr std::string_view EmptySoundKey = "sound_none";

// The key of a sound, by default that of a silent one.
struct SoundField : Engine::AssetReference<AudioCore::AudioElement> {
  SoundField() : AssetReference{std::string(EmptySoundKey)} {}

  // Covers both a field that kept its default and one whose key was set to an empty text.
  bool IsEmpty() const { return Key.empty() || Key == EmptySoundKey; }
};

// A set of sounds that are loaded in advance, and unloaded, together.
class IPreloadAssetGuidsProvider {
 public:
  // Sets are used through this interface, so deleting one through it must reach the destructor of
  // the description.
  virtual ~IPreloadAssetGuidsProvider() = default;
  // Returns the keys of the sounds.
  virtual std::vector<std::string> Elements() const = 0;
};

// The base of descriptions whose fields are all sounds.
template <class Description>
struct SoundSet : IPreloadAssetGuidsProvider {
  // Neither leaves out silent keys nor removes duplicates: a DialogAudioDescription with two
  // unassigned fields returns "sound_none" twice. AudioManager keeps one entry for each key it
  // preloads and Free removes one for each, so the two calls balance as long as the keys don't
  // change in between.
  std::vector<std::string> Elements() const override {
    std::vector<std::string> keys;
    // Goes by what DeclareFields lists, so a member that is missing there is missing from the keys
    // too.
    for (const Framework::Field& field : Framework::FieldsOf<Description>()) {
      // `this` is converted to the full description first, because the fields belong to that
      // struct and not to this base. The field's address is then read as a SoundField without any
      // check, so a SoundSet must not declare fields of another type.
      keys.push_back(static_cast<const SoundField*>(field.In(static_cast<const Description*>(this)))->Key);
    }
    return keys;
  }
};

// Passes itself to SoundSet as the template argument, which is how the base finds the fields of
// the struct that derives from it. The other sets below do the same.
struct WeaponAudioDescription : SoundSet<WeaponAudioDescription> {
  // The numbers of the craft sounds start at 1, but operator[] counts from 0, so level 0 plays
  // CraftSound1.
  SoundField ShootSound, PrepareShootSound, CraftSound1, CraftSound2, CraftSound3, CraftSound4, CraftSound5,
      CraftCompleteSound;

  // The sound of an upgrade to this level, counted from 0. Levels without a sound of their own use the first one.
  const SoundField& operator[](int gradeIndex) const;
  static void DeclareFields(Framework::Fields<WeaponAudioDescription> fields);
};
// Adds no members; it gives the wrapped description a type of its own, which the .cpp registers.
struct WeaponAudioDescriptionSo : BaseGetAssetDescription<WeaponAudioDescription> {};
// Takes the So type as its element, not the plain description.
struct WeaponAudioDescriptionsSo : BaseGetAssetDescriptionCollection<WeaponAudioDescriptionSo> {};

struct PathAreaAudioDescription : SoundSet<PathAreaAudioDescription> {
  SoundField AmbientEnvironment, MusicEnvironment, CharacterSprintStep, PvpAmbientEnvironment, DiceAudio;

  static void DeclareFields(Framework::Fields<PathAreaAudioDescription> fields);
};
struct PathAreaAudioDescriptionSo : BaseGetAssetDescription<PathAreaAudioDescription> {};
struct PathAreaAudioDescriptionsSo : BaseGetAssetDescriptionCollection<PathAreaAudioDescriptionSo> {};

struct BuilderAudioDescription : SoundSet<BuilderAudioDescription> {
  // FinalAnimationRoom is a sound like the others, despite its name.
  SoundField BuilderAmbientEnvironment, BuilderMusicEnvironment, RaidAmbientEnvironment, RaidMusicEnvironment,
      HeistAmbientEnvironment, HeistMusicEnvironment, FinalAnimationRoom;

  static void DeclareFields(Framework::Fields<BuilderAudioDescription> fields);
};
struct BuilderAudioDescriptionSo : BaseGetAssetDescription<BuilderAudioDescription> {};
struct BuilderAudioDescriptionsSo : BaseGetAssetDescriptionCollection<BuilderAudioDescriptionSo> {};

// Derives from nothing, unlike the other descriptions, so it has no Elements and can't be passed
// to AudioManager::Preload or Free as a set. Its sounds can still be preloaded one at a time by
// key.
struct ZombieVariantAudioDescription {
  SoundField IntroSound, BossIntroSound, SpawnSound, SprintSound, DeathSound, AttackSound;

  static void DeclareFields(Framework::Fields<ZombieVariantAudioDescription> fields);
};
struct ZombieVariantAudioDescriptionSo : BaseGetAssetDescription<ZombieVariantAudioDescription> {};
struct ZombieVariantAudioDescriptionsSo : BaseGetAssetDescriptionCollection<ZombieVariantAudioDescriptionSo> {};

struct DialogAudioDescription : SoundSet<DialogAudioDescription> {
  SoundField ShowSound, HideSound;

  static void DeclareFields(Framework::Fields<DialogAudioDescription> fields);
};
struct DialogAudioDescriptionSo : BaseGetAssetDescription<DialogAudioDescription> {};
struct DialogsAudioDescriptionsSo : BaseGetAssetDescriptionCollection<DialogAudioDescriptionSo> {};

// From here to StoryLineAudioDescription, the descriptions have a So type but no collection.
struct RaidAudioDescription : SoundSet<RaidAudioDescription> {
  SoundField BreakDoorWoodSound, BreakDoorChainLinkSound, BreakDoorMetalSound, SuccessOpenChest, FailedOpenChest,
      AllertSound;

  static void DeclareFields(Framework::Fields<RaidAudioDescription> fields);
};
struct RaidAudioDescriptionSo : BaseGetAssetDescription<RaidAudioDescription> {};

struct AdditionalMusicAudioDescription : SoundSet<AdditionalMusicAudioDescription> {
  SoundField GlobalMapMusicTheme, CharacterDeathSound, CharacterHealSound;

  static void DeclareFields(Framework::Fields<AdditionalMusicAudioDescription> fields);
};
struct AdditionalMusicAudioDescriptionSo : BaseGetAssetDescription<AdditionalMusicAudioDescription> {};

struct TileAudioDescription : SoundSet<TileAudioDescription> {
  // The rarity is part of the field name, so the caller has to choose the field; there is no
  // lookup by index as for weapons.
  SoundField TilePushResourcesCommonSound, TilePushResourcesRareSound, TilePushResourcesUniqueSound,
      TileChestDropCommonSound, TileChestDropRareSound, TileChestDropUniqueSound, TilePassSound, TileBossSound;

  static void DeclareFields(Framework::Fields<TileAudioDescription> fields);
};
struct TileAudioDescriptionSo : BaseGetAssetDescription<TileAudioDescription> {};

struct HeistAudioDescription : SoundSet<HeistAudioDescription> {
  SoundField WindowOpen, WinDemonstration, Reward, CutsceneSound;

  static void DeclareFields(Framework::Fields<HeistAudioDescription> fields);
};
struct HeistAudioDescriptionSo : BaseGetAssetDescription<HeistAudioDescription> {};

struct PvpAudioDescription : SoundSet<PvpAudioDescription> {
  // Self and Other tell apart the same emote from the two sides, and each side can have a
  // different sound.
  SoundField AirDropCutsceneCounterSound, CameraMotionCutsceneSound, SelfGreetingsEmoteSound, SelfAngryEmoteSound,
      SelfChickenEmoteSound, OtherGreetingsEmoteSound, OtherAngryEmoteSound, OtherChickenEmoteSound, GreetChoiceSound,
      OtherDeathSound;

  static void DeclareFields(Framework::Fields<PvpAudioDescription> fields);
};
struct PvpAudioDescriptionSo : BaseGetAssetDescription<PvpAudioDescription> {};

struct GlobalMapAudioDescription : SoundSet<GlobalMapAudioDescription> {
  SoundField ChipAudio, ShowSceneSound, HideSceneSound, ShowAutoMiningPopupSound, SkipAutoMiningPopupSound;

  static void DeclareFields(Framework::Fields<GlobalMapAudioDescription> fields);
};
struct GlobalMapAudioDescriptionSo : BaseGetAssetDescription<GlobalMapAudioDescription> {};

struct InventoryAudioDescription : SoundSet<InventoryAudioDescription> {
  // Both upgrade sounds, for stats in the inventory and for stats in crafting, are independent
  // fields and may hold the same key.
  SoundField ShowInventoryCraftPopupSound, ShowInventoryRecyclePopupSound, ShowInventoryCostumePopupSound,
      StatInventoryUpgradeSound, StatCraftUpgradeSound, EquipmentCardFinalGradeUpgradeSound, ShowSceneSound,
      HideSceneSound;

  static void DeclareFields(Framework::Fields<InventoryAudioDescription> fields);
};
struct InventoryAudioDescriptionSo : BaseGetAssetDescription<InventoryAudioDescription> {};

struct ChanceCardsAudioDescription : SoundSet<ChanceCardsAudioDescription> {
  SoundField PositiveCardRevealSound, NegativeCardRevealSound;

  static void DeclareFields(Framework::Fields<ChanceCardsAudioDescription> fields);
};
struct ChanceCardsAudioDescriptionSo : BaseGetAssetDescription<ChanceCardsAudioDescription> {};

struct UniversalRewardAudioDescription : SoundSet<UniversalRewardAudioDescription> {
  SoundField ItemDrop, ItemHide, TrophyPopUpWindow, TrophyLvlUpScore, ShowPvpNotify, CollectionCardSwipeSound,
      CollectionCardHideSound, DailyRewardPopUpCheckMarkFlySound, PveEventIconCollectSound;

  static void DeclareFields(Framework::Fields<UniversalRewardAudioDescription> fields);
};
struct UniversalRewardAudioDescriptionSo : BaseGetAssetDescription<UniversalRewardAudioDescription> {};

struct StoryLineAudioDescription : SoundSet<StoryLineAudioDescription> {
  SoundField ShowNpcBubbleSound, UpdateNpcBubbleTextSound, ShowTransmitterBubbleSound, UpdateTransmitterBubbleTextSound;

  static void DeclareFields(Framework::Fields<StoryLineAudioDescription> fields);
};
struct StoryLineAudioDescriptionSo : BaseGetAssetDescription<StoryLineAudioDescription> {};

struct DeathWindowAudioDescription : SoundSet<DeathWindowAudioDescription> {
  // An unassigned field holds the silent key, so even this set never returns an empty list.
  SoundField ExampleSound;

  static void DeclareFields(Framework::Fields<DeathWindowAudioDescription> fields);
};
struct DeathWindowAudioDescriptionSo : BaseGetAssetDescription<DeathWindowAudioDescription> {};
struct DeathWindowAudioDescriptionsSo : BaseGetAssetDescriptionCollection<DeathWindowAudioDescriptionSo> {};

}  // namespace Zendrik::Game

// Makes the framework handle a SoundField just like the AssetReference it derives from. Template
// specialisations aren't inherited by derived types, so without this one the base's field type
// wouldn't apply. It has to be declared before anything uses the field type of SoundField.
template <>
struct Framework::FieldTypeOf<Zendrik::Game::SoundField>
    : FieldTypeOf<Engine::AssetReference<AudioCore::AudioElement>> {};
