#pragma once

#include <map>

#include "Zendrik.Scripts/Features/Board/Actors/Npcs.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class PathAreaViewDescriptionProvider;
struct ClientData;

// Chooses how an enemy looks. The choice is random, but depends on the tile and on the looks that the player has met.
class EnemiesViewService {
 public:
  EnemiesViewService(Shared::IUser& user, PathAreaViewDescriptionProvider& area, ClientData& clientData)
      : _user(user), _area(area), _clientData(clientData) {}

  // Call this when the area has been loaded.
  void Load();

  // If `firstShowing` is true, prefers a look that is new to the player, otherwise one that the player has met before.
  // Some looks only come after several bosses, so `stage` says how far the player is.
  const NpcViewConfiguration* GetRandomNpcViewConfiguration(std::string_view id, bool firstShowing, int stage) const;
  const NpcViewConfiguration* GetRandomBossViewConfiguration(std::string_view id, int stage) const {
    return GetRandomNpcViewConfiguration(id, /*firstShowing=*/true, stage);
  }
  // Returns the look whose template has this address.
  const NpcViewConfiguration* TryGetNpcViewConfiguration(std::string_view assetId) const;
  // Returns an empty text if the enemy has no sounds.
  std::string GetNpcAudioKey(std::string_view id) const;

 private:
  using Looks = std::vector<const NpcViewConfiguration*>;
  const NpcViewConfiguration* Pick(const Looks& looks) const;
  std::int64_t SeedOfPlace() const;

  Shared::IUser& _user;
  PathAreaViewDescriptionProvider& _area;
  ClientData& _clientData;
  std::map<std::string, std::vector<const NpcsStageGroup*>, std::less<>> _npcsById;
  std::map<std::string, const NpcViewConfiguration*, std::less<>> _npcsByAssetKey;
  std::map<std::string, std::string, std::less<>> _npcsAudioByType;  // despite its name, by the enemy's id
};

}  // namespace Zendrik::Game
