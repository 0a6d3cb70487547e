/*
 * Registers the NPC configuration types with the engine, and collects the views of all pools in a
 * container.
 */
#include "Zendrik.Scripts/Board/Npcs.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<NpcsTypeConfiguration, NpcsPoolConfiguration, NpcsContainer, NpcHpBarOffsetConfiguration>
    classes;

}  // namespace

// Adds to `result` without clearing it. The pointers lead into the pools, so they must not be used
// after those views are gone. The set orders them by address, and a pool that is listed twice adds
// its views once.
void NpcsContainer::GetAllNpc(std::set<const NpcViewConfiguration*>& result) const {
  for (const auto& pool : Pools) {
    if (!pool) continue;
    for (const NpcsStageGroup& group : pool->Stages) {
      for (const NpcViewConfiguration& view : group.Views) result.insert(&view);
    }
  }
}

}  // namespace Zendrik::Game
