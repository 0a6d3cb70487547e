#include <fmt/format.h>

#include <charconv>

#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "LocalGame/GameConfiguration.h"
#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Network/Options/ConnectionParams.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"
#include "Zendrik.Scripts/Common/Texts/TextLines.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"

namespace Zendrik::Game {
namespace {

constexpr std::size_t MaxContent = 64 << 20;  // 64 MiB, after the file has been unpacked

using LoadedMetadata = Framework::IEither<std::string, std::shared_ptr<const Shared::Metadata>>;

// Returns an error text (Left) if the content of the GZip file can't be read as metadata, which are the game's rules
// and numbers. If the file can't even be unpacked, or its checksum is wrong, throws an error.
LoadedMetadata ParseMetadata(std::int32_t version, std::span<const std::uint8_t> file) {
  auto metadata = std::make_shared<Shared::Metadata>(version);
  Framework::GZipSource source(file, MaxContent);  // unpacks the file while `stream` reads it
  Framework::BinaryReadStream stream(source);
  const bool isRead = Shared::Serialization::TryDeserialize(stream, *metadata);
  const bool isIncomplete = stream.HasOverrun();  // the content has ended in the middle of the last number
  if (!isRead || isIncomplete) return Framework::Left(std::string("Metadata deserialization error"));

  // The content looks right, but a number in it may be damaged. A GZip file ends with a checksum, so read up to the
  // end: `source` throws an error if the checksum is wrong.
  std::uint8_t rest[256];
  while (source.Read(rest) > 0) continue;
  return Framework::Right(std::shared_ptr<const Shared::Metadata>(std::move(metadata)));
}

// Returns nothing if no earlier start has stored metadata, or if the file is damaged or can't be read.
std::optional<std::int32_t> GetCachedMetadataVersion() {
  std::string file;
  try {
    file = SaveExtension::TryLoadFileText(SaveExtension::CachedMetadataVersion).value_or("");
  } catch (const std::system_error& error) {
    Engine::Logger::Log(std::string("the cache can't be read: ") + error.what(), "MetadataProvider");
  }
  std::string_view text = Trimmed(file);
  if (text.starts_with('+')) text.remove_prefix(1);  // "+12" is a number, too, but not for from_chars
  std::int32_t version = 0;
  const char* const textEnd = text.data() + text.size();
  const auto [end, error] = std::from_chars(text.data(), textEnd, version);
  const bool isNumber = error == std::errc() && end == textEnd;
  return isNumber ? std::optional(version) : std::nullopt;
}

// For version 12, "https://example.com/{0}.bin" gives "https://example.com/12.bin".
std::string WithVersion(std::string pattern, std::int32_t version) {
  constexpr std::string_view placeholder = "{0}";
  std::size_t place = pattern.find(placeholder);
  while (place != pattern.npos) {
    pattern.replace(place, placeholder.size(), std::to_string(version));
    place = pattern.find(placeholder);
  }
  return pattern;
}

}  // namespace

// Loads the game's rules and numbers, called metadata, and creates an empty state of the player. The client
// configuration says which version is needed. The step takes it from a file that an earlier start has stored, or
// downloads it. If the client configuration names no version, the step takes the metadata that is built into the
// client.
class LoadMetadataStep final : public AsyncStartStep {
 public:
  explicit LoadMetadataStep(Engine::WebRequests& web) : _web(web) {}

  // Puts the metadata (the game's rules and numbers) and an empty state of the player into the context.
  Awaiter<> Execute(LoadContext& context, CancellationToken) override {
    const LoadedMetadata loaded =
        co_await LoadMetadata(context.GameConfig->Version(), context.GameConfig->UrlPatterns());
    if (loaded.IsLeft())
      co_return context.ProcessError(LoadingExceptionParameters("Failed to load metadata", loaded.AsLeft()));

    context.Metadata = loaded.AsRight();
    context.User = std::make_unique<Shared::UserClientData>(*context.Metadata);
  }

 private:
  static void Log(std::string_view text) { Engine::Logger::Log(text, "MetadataProvider"); }

  // If no version is given, takes the metadata (the game's rules and numbers) that is built into the client.
  Awaiter<LoadedMetadata> LoadMetadata(std::optional<std::int32_t> version, std::vector<std::string> urlPatterns) {
    const auto start = std::chrono::steady_clock::now();
    const auto elapsed = [&] { return (std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(1); };

    if (!version) {
      Log("metadata start load from assets");
      std::shared_ptr<const Shared::Metadata> builtIn = co_await Engine::OnWorker(&LocalGame::LoadConfiguration);
      Log(fmt::format("deserialize metadata from assets: {0}ms", elapsed()));
      co_return Framework::Right(std::move(builtIn));
    }

    if (GetCachedMetadataVersion() == version) {
      Log("metadata start load from cache");
      const LoadedMetadata cached = co_await LoadFromCache(*version);
      Log(fmt::format("deserialize metadata from cache{1}: {0}ms", elapsed(), cached.IsRight() ? "" : " failed"));
      if (cached.IsRight()) co_return cached;
    }

    Log("metadata start load remote");
    co_return co_await LoadRemotes(*version, std::move(urlPatterns));
  }

  // An earlier start has stored the file.
  Awaiter<LoadedMetadata> LoadFromCache(std::int32_t version) {
    try {
      std::optional<Framework::Bytes> file = SaveExtension::TryLoadFileBytes(SaveExtension::CachedMetadata);
      if (!file) co_return Framework::Left(std::string("Cached file not found"));
      // Reading the metadata takes a while, so it is done in the background.
      co_return co_await Engine::OnWorker([version, file = std::move(*file)] { return ParseMetadata(version, file); });
    } catch (const std::exception& error) {
      Log(std::string("exception load metadata from cache: ") + error.what());
    }
    co_return Framework::Left(std::string("exception on load"));
  }

  // Asks one server after the other, until one of them has sent an intact file.
  Awaiter<LoadedMetadata> LoadRemotes(std::int32_t version, std::vector<std::string> urlPatterns) {
    for (const std::string& pattern : urlPatterns) {
      const std::string url = WithVersion(pattern, version);
      try {
        // If the file can't be unpacked, LoadRemote throws an error. If only its content can't be read, LoadRemote
        // returns an error text. The next server isn't asked then, for it most likely has the same file.
        co_return co_await LoadRemote(version, url);
      } catch (const std::exception& error) {
        Log("load " + url + " failed: " + error.what());  // go on with the next server
      }
    }
    co_return Framework::Left(std::string("all remote urls failed"));
  }

  // Throws an error if the server sends no file, or one that can't be unpacked. If only its content can't be read,
  // returns an error text (Left).
  Awaiter<LoadedMetadata> LoadRemote(std::int32_t version, std::string url) {
    // Over a slow line, this file takes long. So only a pause in which hardly anything comes ends the request.
    const int timeoutSeconds = (Network::NetworkConfig::HttpTimeout + 999) / 1000;  // milliseconds, rounded up
    Engine::WebResponse answer = co_await _web.Send({.Url = url, .StallSeconds = timeoutSeconds});
    const bool hasAnswered = answer.Code != 0;
    if (!hasAnswered) throw Framework::Error(answer.Error);
    const bool isSuccess = answer.Code / 100 == 2;
    if (!isSuccess) throw Framework::Error(fmt::format("HTTP {}", answer.Code));

    // The file is first read and then stored, both in the background. Both tasks share its bytes.
    const auto file = std::make_shared<const std::string>(std::move(answer.Body));
    LoadedMetadata parsed = co_await Engine::OnWorker([version, file] {
      // Throws an error if the file is damaged.
      return ParseMetadata(version, {reinterpret_cast<const std::uint8_t*>(file->data()), file->size()});
    });
    if (parsed.IsRight()) co_await Store(version, file);  // only a file that can be read
    co_return parsed;
  }

  // If the disk is full, the next start has to download the file again.
  Awaiter<> Store(std::int32_t version, std::shared_ptr<const std::string> file) {
    try {
      co_await Engine::OnWorker([version, file, files = Engine::Application::Current().Data()] {
        // The version is removed first and written last. So if the client is killed in between, there is no version,
        // and the next start doesn't take the new file for one of the old version.
        files.Remove(SaveExtension::CachedMetadataVersion);
        files.Write(SaveExtension::CachedMetadata, *file);
        files.Write(SaveExtension::CachedMetadataVersion, std::to_string(version));
      });
    } catch (const std::system_error& error) {
      Log(std::string("the cache can't be written: ") + error.what());
    }
  }

  Engine::WebRequests& _web;
};

const Services<LoadMetadataStep> services;

}  // namespace Zendrik::Game
