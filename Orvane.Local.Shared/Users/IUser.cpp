/*
 * Throws the error for a part of the state that is absent, and searches the visited biomes by
 * name.
 */
#include "Orvane.Local.Shared/Users/IUser.h"

#include <fmt/format.h>

namespace Zendrik::Shared {

void IUser::ThrowAbsent(const char* key) const {
  // In a player's own state, _player is the object itself.
  const bool isStash = &_player != this;
  if (isStash) throw Framework::NotSupportedError(fmt::format("A stash has no \"{}\"", key));
  throw Framework::InvalidOperationError(fmt::format("The player's \"{}\" is asked for before it is built", key));
}

bool IUser::IsVisitedBiome(std::string_view biome) const {
  for (const StringData& visited : BiomesVisited()) {
    if (visited.Value() == biome) return true;
  }
  return false;
}

}  // namespace Zendrik::Shared
