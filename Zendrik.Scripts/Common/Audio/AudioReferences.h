#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"

namespace Zendrik::Game {

// Where features find their sounds. Until the audio manager has filled it, every sound is the empty one.
struct AudioReferences {
  DescriptionCollection<WeaponAudioDescription> WeaponAudioDescriptions;
  DescriptionCollection<PathAreaAudioDescription> PathAreaAudioDescriptions;
  DescriptionCollection<BuilderAudioDescription> BuilderAudioDescriptions;
  DescriptionCollection<ZombieVariantAudioDescription> ZombieVariantAudioDescriptions;
  DescriptionCollection<DialogAudioDescription> DialogAudioDescriptions;
  Game::RaidAudioDescription RaidAudioDescription;
  Game::AdditionalMusicAudioDescription AdditionalMusicAudioDescription;
  Game::TileAudioDescription TileAudioDescription;
  Game::HeistAudioDescription HeistAudioDescription;
  Game::PvpAudioDescription PvpAudioDescription;
  Game::GlobalMapAudioDescription GlobalMapAudioDescription;
  Game::InventoryAudioDescription InventoryAudioDescription;
  Game::ChanceCardsAudioDescription ChanceCardsAudioDescription;
  Game::UniversalRewardAudioDescription UniversalRewardAudioDescription;
  Game::StoryLineAudioDescription StoryLineAudioDescription;

  // From the asset "audio_references". Fails without it, and for two descriptions of one name.
  Framework::Awaiter<> Load();
};

}  // namespace Zendrik::Game
