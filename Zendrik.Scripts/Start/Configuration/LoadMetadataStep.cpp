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

constexpr std::size_t MaxContent = 64 << 20;

using LoadedMetadata = Framework::IEither<std::string, std::shared_ptr<const Shared::Metadata>>;

// Throws for what is no GZip file, or a damaged one, or far too much.
LoadedMetadata ParseMetadata(std::int32_t version, std::span<const std::uint8_t> file) {
  auto metadata = std::make_shared<Shared::Metadata>(version);
  Framework::GZipSource source(file, MaxContent);
  Framework::BinaryReadStream stream(source);
  if (!Shared::Serialization::TryDeserialize(stream, *metadata) || stream.HasOverrun()) {
    return Framework::Left(std::string("Metadata deserialization error"));
  }
  // The checksum comes last.
  for (std::uint8_t rest[256]; source.Read(rest) > 0;) continue;
  return Framework::Right(std::shared_ptr<const Shared::Metadata>(std::move(metadata)));
}

// Of the configuration that was fetched last.
std::optional<std::int32_t> GetCachedMetadataVersion() {
  const std::string file = SaveExtension::TryLoadFileText(SaveExtension::CachedMetadataVersion).value_or("");
  std::string_view text = Trimmed(file);
  if (text.starts_with('+')) text.remove_prefix(1);
  std::int32_t version = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), version);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(version) : std::nullopt;
}

std::string WithVersion(std::string pattern, std::int32_t version) {
  for (std::size_t at; (at = pattern.find("{0}")) != pattern.npos;) pattern.replace(at, 3, std::to_string(version));
  return pattern;
}

}  // namespace

// Loads the game's rules and numbers, called metadata, and creates an empty state of the player that follows them. The
// client configuration says which version is needed. The step takes it from a file that an earlier start has stored, or
// downloads it. If the client configuration names no version, the step takes the metadata that is built into the
// client.
class LoadMetadataStep final : public AsyncStartStep {
 public:
  explicit LoadMetadataStep(Engine::WebRequests& web) : _web(web) {}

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

  Awaiter<LoadedMetadata> LoadFromCache(std::int32_t version) {
    try {
      std::optional<Engine::MappedFile> file = SaveExtension::TryLoadFileBytes(SaveExtension::CachedMetadata);
      if (!file) co_return Framework::Left(std::string("Cached file not found"));
      co_return co_await Engine::OnWorker(
          [version, file = std::move(*file)] { return ParseMetadata(version, file.Bytes()); });
    } catch (const std::exception& error) {
      Log(std::string("exception load metadata from cache: ") + error.what());
    }
    co_return Framework::Left(std::string("exception on load"));
  }

  Awaiter<LoadedMetadata> LoadRemotes(std::int32_t version, std::vector<std::string> urlPatterns) {
    for (const std::string& pattern : urlPatterns) {
      const std::string url = WithVersion(pattern, version);
      try {
        co_return co_await LoadRemote(version, url);
      } catch (const std::exception& error) {
        Log("load " + url + " failed: " + error.what());
      }
    }
    co_return Framework::Left(std::string("all remote urls failed"));
  }

  // Throws unless the address answers with a GZip file.
  Awaiter<LoadedMetadata> LoadRemote(std::int32_t version, std::string url) {
    Engine::WebResponse answer =
        co_await _web.Send({.Url = url, .TimeoutSeconds = (Network::NetworkConfig::HttpTimeout + 999) / 1000});
    if (answer.Code == 0) throw Framework::Error(answer.Error);
    if (answer.Code / 100 != 2) throw Framework::Error(fmt::format("HTTP {}", answer.Code));

    const auto file = std::make_shared<const std::string>(std::move(answer.Body));
    LoadedMetadata parsed = co_await Engine::OnWorker([version, file] {
      return ParseMetadata(version, {reinterpret_cast<const std::uint8_t*>(file->data()), file->size()});
    });
    if (parsed.IsRight()) co_await Store(version, file);
    co_return parsed;
  }

  Awaiter<> Store(std::int32_t version, std::shared_ptr<const std::string> file) {
    try {
      co_await Engine::OnWorker([version, file, files = Engine::Application::Current().Data()] {
        // At no moment does a version stand beside the content of another.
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
