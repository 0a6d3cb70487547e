/*
 * Fills AudioReferences from a single data asset that links to one further asset per feature. Load
 * awaits that asset, passes each link to one of the two TakeSounds overloads, and then releases
 * the handle, so afterwards the keys live in AudioReferences alone. A link that isn't set leaves
 * its field as it was, and the other features still load.
 */
#include "Zendrik.Scripts/Common/Audio/AudioReferences.h"

#include "Engine/Content/Assets.h"
#include "Engine/Scopes/ServiceClass.h"

namespace Zendrik::Game {

// The asset "audio_references".
struct AudioDescriptionsSo : Engine::DataAsset {
  // The first five links lead to assets with several things of one kind, and end up in a
  // DescriptionCollection. The later ones each hold a single Description.
  Engine::Ref<WeaponAudioDescriptionsSo> WeaponAudioDescriptions;
  Engine::Ref<PathAreaAudioDescriptionsSo> PathAreaAudioDescriptions;
  Engine::Ref<BuilderAudioDescriptionsSo> BuilderAudioDescriptions;
  Engine::Ref<ZombieVariantAudioDescriptionsSo> ZombieVariantAudioDescriptions;
  Engine::Ref<DialogsAudioDescriptionsSo> DialogAudioDescriptions;
  Engine::Ref<RaidAudioDescriptionSo> RaidAudioDescription;
  Engine::Ref<AdditionalMusicAudioDescriptionSo> AdditionalMusicAudioDescription;
  Engine::Ref<TileAudioDescriptionSo> TileAudioDescription;
  Engine::Ref<HeistAudioDescriptionSo> HeistAudioDescription;
  Engine::Ref<PvpAudioDescriptionSo> PvpAudioDescription;
  Engine::Ref<GlobalMapAudioDescriptionSo> GlobalMapAudioDescription;
  Engine::Ref<InventoryAudioDescriptionSo> InventoryAudioDescription;
  Engine::Ref<ChanceCardsAudioDescriptionSo> ChanceCardsAudioDescription;
  Engine::Ref<UniversalRewardAudioDescriptionSo> UniversalRewardAudioDescription;
  Engine::Ref<StoryLineAudioDescriptionSo> StoryLineAudioDescription;

  using Self = AudioDescriptionsSo;
  // A link stands in three places: its field, this list and a TakeSounds call in Load. Without
  // that call, the field of the same name in AudioReferences would keep its silent keys.
  static constexpr Framework::Members<
      &Self::WeaponAudioDescriptions, &Self::PathAreaAudioDescriptions, &Self::BuilderAudioDescriptions,
      &Self::ZombieVariantAudioDescriptions, &Self::DialogAudioDescriptions, &Self::RaidAudioDescription,
      &Self::AdditionalMusicAudioDescription, &Self::TileAudioDescription, &Self::HeistAudioDescription,
      &Self::PvpAudioDescription, &Self::GlobalMapAudioDescription, &Self::InventoryAudioDescription,
      &Self::ChanceCardsAudioDescription, &Self::UniversalRewardAudioDescription, &Self::StoryLineAudioDescription>
      DeclareFields;
};

namespace {

const Engine::Register<AudioDescriptionsSo> classes;
const Engine::Services<AudioReferences> services;

// Without this asset, the feature stays silent.
template <class T, class Asset>
void TakeSounds(T& description, const Engine::Ref<Asset>& asset) {
  if (asset) description = asset->Description;
}

// For the sounds of several things of one kind, such as all weapons.
template <class T, class Asset>
void TakeSounds(DescriptionCollection<T>& descriptions, const Engine::Ref<Asset>& asset) {
  // A DescriptionCollection matches both overloads, and this one wins because its template is more
  // specialised. It builds the collection from the whole asset, whereas the other overload copies
  // only the asset's Description.
  if (asset) descriptions = DescriptionCollection<T>(*asset);
}

}  // namespace

// Reads only the keys, not the sounds themselves.
Framework::Awaiter<> AudioReferences::Load() {
  const auto handle = Engine::Assets::Current().Load<AudioDescriptionsSo>("audio_references");
  // This is a reference into what the handle holds, so it must not be used after Release. If the
  // load fails, the coroutine ends here, before any field has been changed.
  const AudioDescriptionsSo& asset = *co_await handle;
  TakeSounds(RaidAudioDescription, asset.RaidAudioDescription);
  TakeSounds(AdditionalMusicAudioDescription, asset.AdditionalMusicAudioDescription);
  TakeSounds(TileAudioDescription, asset.TileAudioDescription);
  TakeSounds(HeistAudioDescription, asset.HeistAudioDescription);
  TakeSounds(PvpAudioDescription, asset.PvpAudioDescription);
  TakeSounds(GlobalMapAudioDescription, asset.GlobalMapAudioDescription);
  TakeSounds(InventoryAudioDescription, asset.InventoryAudioDescription);
  TakeSounds(ChanceCardsAudioDescription, asset.ChanceCardsAudioDescription);
  TakeSounds(UniversalRewardAudioDescription, asset.UniversalRewardAudioDescription);
  TakeSounds(StoryLineAudioDescription, asset.StoryLineAudioDescription);
  // From here on the targets are collections, so the second overload is chosen.
  TakeSounds(WeaponAudioDescriptions, asset.WeaponAudioDescriptions);
  TakeSounds(PathAreaAudioDescriptions, asset.PathAreaAudioDescriptions);
  TakeSounds(BuilderAudioDescriptions, asset.BuilderAudioDescriptions);
  TakeSounds(ZombieVariantAudioDescriptions, asset.ZombieVariantAudioDescriptions);
  TakeSounds(DialogAudioDescriptions, asset.DialogAudioDescriptions);
  handle.Release();  // everything has been copied
}

}  // namespace Zendrik::Game
