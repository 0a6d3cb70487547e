#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"

namespace Zendrik::Game {

// The keys of the sounds, by feature. Until AudioManager::Init has loaded them, every key is that of a silent sound.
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

  // Fails if the asset "audio_references" is missing, or if two things of one kind, such as weapons, share a name.
  Framework::Awaiter<> Load();
};

}  // namespace Zendrik::Game
