#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Says when the chat reminds the players that the server will restart soon.
struct RestartMessagesDescription : DataAsset {
  std::vector<std::int64_t> Timings;  // milliseconds before the game closes, the longest time first

  void OnLoaded() override;

  static constexpr Members<&RestartMessagesDescription::Timings> DeclareFields;
};

}  // namespace Zendrik::Game
