/*
 * Puts the loaded reminder times into descending order, so that 5, 10, 1 becomes 10, 5, 1.
 */
#include "Zendrik.Scripts/Features/Chat/RestartMessagesDescription.h"

#include <algorithm>
#include <functional>

namespace Zendrik::Game {
namespace {

const Engine::Register<RestartMessagesDescription> classes;

}  // namespace

void RestartMessagesDescription::OnLoaded() {
  std::ranges::sort(Timings, std::greater<>());
}

}  // namespace Zendrik::Game
