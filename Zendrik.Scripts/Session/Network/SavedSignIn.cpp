/*
 * Deletes all that the storage holds; a failure that DeleteAll returns is only logged, and callers
 * aren't told.
 */
#include "Zendrik.Scripts/Session/Network/SavedSignIn.h"

#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

void ClearSave(Network::FileSystemStorage& storage) {
  const auto cleared = storage.DeleteAll();
  if (cleared.IsLeft()) {
    Engine::Logger::Log("Fail to clear saves. Probably save folder is not found. Exception : " + cleared.AsLeft());
  }
}

}  // namespace Zendrik::Game
