#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"

namespace Zendrik::Game {

// Reads the record from its file. If this fails, the record stays as it is.
void AnyClientSaveData::Load() {
  try {
    const std::optional<std::string> text = SaveExtension::TryLoadFileText(FileName());
    if (text) Read(*text);
  } catch (const std::exception& error) {
    Engine::Logger::LogError(fmt::format("Load {0} failed: {1}", Framework::FullTypeName(_record), error.what()));
  }
}

void AnyClientSaveData::Save() const {
  SaveExtension::SaveToFile(FileName(), Write());
}

}  // namespace Zendrik::Game
