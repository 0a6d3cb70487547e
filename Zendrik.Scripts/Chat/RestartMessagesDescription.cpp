/*
 * Registers the description of restart messages and puts its timings in descending order once it
 * is loaded.
 */
#include "Zendrik.Scripts/Chat/RestartMessagesDescription.h"

#include <algorithm>
#include <functional>

#include "Engine/Classes/FieldTypes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<RestartMessagesDescription> classes;

}  // namespace

void RestartMessagesDescription::OnLoaded() {
  // For example, 10, 60, 30 becomes 60, 30, 10.
  std::ranges::sort(Timings, std::greater<>());
}

}  // namespace Zendrik::Game
