#pragma once

#include <map>

#include "Zendrik.Scripts/Features/Board/Actors/Npcs.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class PathAreaViewDescriptionProvider;
struct ClientData;

// Says which of the area's looks an enemy takes. On one tile the same question always has the same answer.
//
// An id that the area has no looks for throws. Where none is valid at the stage, that is logged and the look is null.
class EnemiesViewService {
 public:
  EnemiesViewService(Shared::IUser& user, PathAreaViewDescriptionProvider& area, ClientData& clientData)
      : _user(user), _area(area), _clientData(clientData) {}

  void Load();

  // With firstShowing it prefers a look that the player has yet to meet, otherwise one that needs no introduction.
  const NpcViewConfiguration* GetRandomNpcViewConfiguration(std::string_view id, bool firstShowing, int stage) const;
  const NpcViewConfiguration* GetRandomBossViewConfiguration(std::string_view id, int stage) const {
    return GetRandomNpcViewConfiguration(id, true, stage);
  }
  // By the address of its template; null when the area has none.
  const NpcViewConfiguration* TryGetNpcViewConfiguration(std::string_view assetId) const;
  // Logs an error, and is empty, where there is none.
  std::string GetNpcAudioKey(std::string_view id) const;

 private:
  using Looks = std::vector<const NpcViewConfiguration*>;
  const NpcViewConfiguration* Pick(const Looks& looks) const;

  Shared::IUser& _user;
  PathAreaViewDescriptionProvider& _area;
  ClientData& _clientData;
  std::map<std::string, std::vector<const NpcsStageGroup*>, std::less<>> _npcsById;
  std::map<std::string, const NpcViewConfiguration*, std::less<>> _npcsByAssetKey;
  std::map<std::string, std::string, std::less<>> _npcsAudioByType;
};

}  // namespace Zendrik::Game
