#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "Engine/Storage/MappedFile.h"

// The client's small files, each read and written whole by its name. All of them lie in the application's data folder.
//
// A file that is missing gives nothing, and a warning; an error of the system is thrown.
namespace Zendrik::Game {

class SaveExtension {
 public:
  static constexpr std::string_view MessagesFileName = "Messages.bin";
  static constexpr std::string_view SettingsFileName = "GameSettings.json";
  static constexpr std::string_view CollectionsFileName = "Collections.json";
  static constexpr std::string_view EventsFileName = "Events.json";
  static constexpr std::string_view QuestsFileName = "Quests.json";
  static constexpr std::string_view PromotionsFileName = "Promotions.json";
  static constexpr std::string_view LastBuilderBuildName = "LastBuilderBuilding.json";
  static constexpr std::string_view SavedUnreadMailboxDataName = "SavedUnreadMailboxDataName.json";
  static constexpr std::string_view CachedMetadataVersion = "CachedMetadataVersion";
  static constexpr std::string_view CachedMetadata = "CachedMetadata.bin";

  static std::optional<Engine::MappedFile> TryLoadFileBytes(std::string_view fileName);
  static std::optional<std::string> TryLoadFileText(std::string_view fileName);

  static void SaveToFile(std::string_view fileName, std::span<const std::uint8_t> data);
  static void SaveToFile(std::string_view fileName, std::string_view text);

  // For a file that can't be understood: it is kept beside the others, and the reason is logged as an error.
  static void PutAside(std::string_view fileName, std::string_view reason);
  static void RemoveFile(std::string_view fileName);
  static void RemoveDirectory();
};

}  // namespace Zendrik::Game
