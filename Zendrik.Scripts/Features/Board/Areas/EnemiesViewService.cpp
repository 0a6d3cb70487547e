#include "Zendrik.Scripts/Features/Board/Areas/EnemiesViewService.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

const Services<EnemiesViewService> services;

// Notes how each enemy of the area may look, and which sounds it has. Some looks only come at later stages.
void EnemiesViewService::Load() {
  _npcsById.clear();
  _npcsByAssetKey.clear();
  _npcsAudioByType.clear();
  const Ref<NpcsContainer>& npcs = _area.AreaViewDescription()->NpcsContainer;
  if (!npcs) return;

  for (const Ref<NpcsPoolConfiguration>& pool : npcs->Pools) {
    const NpcsTypeConfiguration& type = *pool->Type;
    for (const NpcsStageGroup& group : pool->Stages) {
      for (const std::string& id : type.Ids) _npcsById[id].push_back(&group);
      for (const NpcViewConfiguration& look : group.Views) _npcsByAssetKey.emplace(look.Template.Key, &look);
    }
    for (const std::string& id : type.Ids) _npcsAudioByType.emplace(id, type.AudioKey);
  }
}

// Chooses how the enemy with this id looks. With `firstShowing`, prefers a look that the player hasn't met yet, and
// otherwise one that the player knows.
const NpcViewConfiguration* EnemiesViewService::GetRandomNpcViewConfiguration(std::string_view id, bool firstShowing,
                                                                              int stage) const {
  const auto groups = _npcsById.find(id);
  if (groups == _npcsById.end()) {
    throw Framework::Error(fmt::format(
        "No view data for npc with id: {}. Probably container in PathAreaViewDescription doesn't contain it.", id));
  }

  Looks unmet, familiar;
  for (const NpcsStageGroup* group : groups->second) {
    if (group->Stage > stage) continue;  // enemies look like this only later on the board
    for (const NpcViewConfiguration& look : group->Views) {
      const bool canBeChosen = !look.Template.Key.empty() && look.Weight > 0;
      if (!canBeChosen) continue;
      // Looks without FirstShow are never preferred as new ones.
      const bool isUnmet = look.FirstShow && _clientData.ZombiesData.IsFirstZombie(look.Template.Key);
      Looks& looks = isUnmet ? unmet : familiar;
      looks.push_back(&look);
    }
  }

  const Looks& preferred = firstShowing ? unmet : familiar;
  const Looks& others = firstShowing ? familiar : unmet;
  return Pick(preferred.empty() ? others : preferred);
}

// On the same tile, the choice from the same looks is always the same.
const NpcViewConfiguration* EnemiesViewService::Pick(const Looks& looks) const {
  if (looks.empty()) {
    Engine::Logger::LogError("List not contain link to Prefab");
    return nullptr;
  }

  Shared::RandomData random("EnemiesViewService");
  random.SetSeed(SeedOfPlace());
  return *random.RandomByWeight(looks, [](const NpcViewConfiguration* look) { return look->Weight; });
}

std::int64_t EnemiesViewService::SeedOfPlace() const {
  // It doesn't matter how the tile and the path are mixed, as long as it is always done in the same way.
  const auto tile = static_cast<std::uint64_t>(_user.GetCurrentTileId());
  const auto bits = (_user.CurrentPath().Path().Index() + 32) % 64;
  return static_cast<std::int64_t>(tile << bits);
}

const NpcViewConfiguration* EnemiesViewService::TryGetNpcViewConfiguration(std::string_view assetId) const {
  const auto found = _npcsByAssetKey.find(assetId);
  return found == _npcsByAssetKey.end() ? nullptr : found->second;
}

std::string EnemiesViewService::GetNpcAudioKey(std::string_view id) const {
  const auto found = _npcsAudioByType.find(id);  // despite its name, by the enemy's id
  const bool isKnown = found != _npcsAudioByType.end();
  if (isKnown && !found->second.empty()) return found->second;

  // The second error is logged in both cases. The first one tells that the area doesn't know this enemy at all.
  if (!isKnown) Engine::Logger::LogError(fmt::format("No audio key for npc with id: {}!", id), id);
  Engine::Logger::LogError(fmt::format("Audio key for npc with id: {} is null or empty!", id), id);
  return {};
}

}  // namespace Zendrik::Game
