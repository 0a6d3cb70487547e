#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// When the chat tells of an announced restart of the server.
struct RestartMessagesDescription : DataAsset {
  std::vector<std::int64_t> Timings;  // milliseconds before the restart, the longest first

  void OnLoaded() override;

  static constexpr Members<&RestartMessagesDescription::Timings> DeclareFields;
};

}  // namespace Zendrik::Game
