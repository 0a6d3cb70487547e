#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"

namespace Zendrik::Game {

void AnyClientSaveData::Load() {
  try {
    if (const std::optional<std::string> text = SaveExtension::TryLoadFileText(FileName())) Read(*text);
  } catch (const std::exception& error) {
    Engine::Logger::LogError(fmt::format("Load {0} failed: {1}", Framework::FullTypeName(_record), error.what()));
  }
}

void AnyClientSaveData::Save() const {
  SaveExtension::SaveToFile(FileName(), Write());
}

}  // namespace Zendrik::Game
