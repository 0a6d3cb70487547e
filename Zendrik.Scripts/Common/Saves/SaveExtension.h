#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "Orvane.Framework/Streams/Bytes.h"

// Reads and writes the client's small files, which are all in the application's data folder. If the disk is full or a
// file can't be accessed, the system's error is thrown.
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

  // If the file doesn't exist, these two return nothing and log a warning.
  static std::optional<Framework::Bytes> TryLoadFileBytes(std::string_view fileName);
  static std::optional<std::string> TryLoadFileText(std::string_view fileName);

  static void SaveToFile(std::string_view fileName, std::span<const std::uint8_t> data);
  static void SaveToFile(std::string_view fileName, std::string_view text);

  // Renames a file, so that it is kept but not used again. Logs the reason as an error.
  static void PutAside(std::string_view fileName, std::string_view reason);
  static void RemoveFile(std::string_view fileName);
  // Deletes all files in the data folder.
  static void RemoveDirectory();
};

}  // namespace Zendrik::Game
