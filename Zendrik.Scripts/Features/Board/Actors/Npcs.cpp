#include "Zendrik.Scripts/Features/Board/Actors/Npcs.h"

#include <algorithm>

namespace Zendrik::Game {
namespace {

const Engine::Register<NpcsTypeConfiguration, NpcsPoolConfiguration, NpcsContainer, NpcHpBarOffsetConfiguration>
    classes;

}  // namespace

std::vector<const NpcViewConfiguration*> NpcsContainer::GetAllNpc() const {
  std::vector<const NpcViewConfiguration*> looks;
  for (const auto& pool : Pools) {
    if (!pool) continue;
    for (const NpcsStageGroup& group : pool->Stages) {
      for (const NpcViewConfiguration& view : group.Views) {
        // The same pool may be listed twice, so leave out what is in the list already.
        const bool isKnown = std::ranges::find(looks, &view) != looks.end();
        if (!isKnown) looks.push_back(&view);
      }
    }
  }
  return looks;
}

}  // namespace Zendrik::Game
