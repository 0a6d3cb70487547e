/*
 * Passes a record's JSON text between the subclass, which converts it in Read and Write, and the
 * file named by FileName.
 */
#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"

#include <fmt/format.h>

#include <system_error>
#include <utility>

#include "Engine/Application/Application.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"

namespace Zendrik::Game {

void AnyClientSaveData::Load() {
  try {
    const std::optional<std::string> text = SaveExtension::TryLoadFileText(FileName());
    // Without a file, Read isn't called, so OnLoadHandler doesn't run either. Whatever Read throws
    // ends up in the log below.
    if (text) Read(*text);
  } catch (const std::exception& error) {
    Engine::Logger::LogError(fmt::format("Load {0} failed: {1}", Framework::FullTypeName(_record), error.what()));
  }
}

void AnyClientSaveData::Save() {
  try {
    // Only a std::system_error is handled here; any other exception from Write reaches the caller.
    SaveExtension::SaveToFile(FileName(), Write());
    _isRefused = false;
  } catch (const std::system_error& error) {
    // Records change often, but the player is told only once, until a save succeeds again.
    const bool wasPlayerTold = _isRefused;
    _isRefused = true;
    if (wasPlayerTold) return;
    Engine::Logger::LogError(fmt::format("{} can't be saved: {}", FileName(), error.what()));
    Engine::Application::Current().Preferences().Refused.Raise();  // tells the player
  }
}

}  // namespace Zendrik::Game
