/*
 * Wraps the application's data folder: the loaders check first that a file exists, and both kinds
 * of save end in one write, which takes text and binary data alike.
 */
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"

#include "Engine/Application/Application.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Zendrik::Game {
namespace {

const Engine::Files& Folder() {
  return Engine::Application::Current().Data();
}

bool Has(std::string_view fileName) {
  const bool has = Folder().Has(fileName);
  if (!has) Engine::Logger::LogWarning("Save file not found", "client");
  return has;
}

}  // namespace

std::optional<Framework::Bytes> SaveExtension::TryLoadFileBytes(std::string_view fileName) {
  if (!Has(fileName)) return std::nullopt;
  // The check has to come first, because value() needs content that was found.
  const std::string content = Folder().Read(fileName).value();
  return Framework::Bytes(content.begin(), content.end());
}

std::optional<std::string> SaveExtension::TryLoadFileText(std::string_view fileName) {
  if (!Has(fileName)) return std::nullopt;
  return Framework::DecodeUtf8(Folder().Read(fileName).value());
}

void SaveExtension::SaveToFile(std::string_view fileName, std::span<const std::uint8_t> data) {
  // The bytes are viewed as characters, neither copied nor encoded. Their number is passed along,
  // so a zero doesn't end the data: {65, 0, 66} stays three bytes long.
  SaveToFile(fileName, std::string_view(reinterpret_cast<const char*>(data.data()), data.size()));
}

void SaveExtension::SaveToFile(std::string_view fileName, std::string_view text) {
  Folder().Write(fileName, text);
}

void SaveExtension::PutAside(std::string_view fileName, std::string_view reason) {
  Folder().PutAside(fileName, reason);
}

void SaveExtension::RemoveFile(std::string_view fileName) {
  Folder().Remove(fileName);
}

void SaveExtension::RemoveDirectory() {
  Folder().RemoveAll();
}

}  // namespace Zendrik::Game
