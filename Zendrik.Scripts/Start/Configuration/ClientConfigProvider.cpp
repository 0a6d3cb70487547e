#include "Zendrik.Scripts/Start/Configuration/ClientConfigProvider.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/Options/ConnectionParams.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Application/BuildSettings.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"

namespace Zendrik::Game {
namespace {

using Json = nlohmann::json;

// Returns the value of this key, or null if it is missing. Throws a FormatError if `record` isn't a JSON object.
const Json* MemberOf(const Json& record, const char* key) {
  if (!record.is_object()) throw Framework::FormatError(std::string("A record is expected around ") + key);
  const auto found = record.find(key);
  return found == record.end() || found->is_null() ? nullptr : &*found;
}

// Returns true if the number can be stored in a T: it has no fraction, and isn't too large or too small.
template <class T>
bool IsInRangeOf(const Json& number) {
  if (number.is_number_unsigned()) return std::in_range<T>(number.get<std::uint64_t>());
  return number.is_number_integer() && std::in_range<T>(number.get<std::int64_t>());
}

// Reads the value of this key. If the key is missing, `value` doesn't change.
template <class T>
void ReadMember(const Json& record, const char* key, T& value) {
  const Json* const member = MemberOf(record, key);
  if (!member) return;

  // get_to, below, reads the value. It would silently cut off what doesn't fit into a whole number, so check this
  // first.
  if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    if (!IsInRangeOf<T>(*member)) throw Framework::FormatError(std::string(key) + " is not a whole number that fits");
  }
  member->get_to(value);
}

// Reads whether there is maintenance, and when.
TechnicalWorksConfig ReadMaintenance(const Json& entry) {
  TechnicalWorksConfig maintenance;
  const Json* const works = MemberOf(entry, "technical_works");
  if (!works) return maintenance;
  ReadMember(*works, "enable", maintenance.Enable);
  ReadMember(*works, "start_ts", maintenance.StartTs);
  ReadMember(*works, "duration", maintenance.Duration);
  return maintenance;
}

// Reads what the configuration says for one version of the client: whether there is maintenance, and where the servers
// and the metadata (the game's rules and numbers) are. What is missing keeps its default.
ClientConfig ReadClientConfig(const Json& entry) {
  ClientConfig config;
  ReadMember(entry, "version", config.Version);
  config.TechnicalWorks = ReadMaintenance(entry);

  const Json* const addresses = MemberOf(entry, "server_addresses");
  if (addresses) {
    for (const Json& address : addresses->get_ref<const Json::array_t&>()) {
      QVConnectionInfo& info = config.ServerAddresses.emplace_back();
      ReadMember(address, "address", info.Address);
      ReadMember(address, "port", info.Port);
    }
  }

  ReadMember(entry, "cdn_urls", config.CdnUrls);
  // If no version of the metadata (the game's rules and numbers) is given, the client uses the metadata that is built
  // into it.
  const bool hasVersion = MemberOf(entry, "metadata_version") != nullptr;
  if (hasVersion) ReadMember(entry, "metadata_version", config.MetadataVersion.emplace());
  ReadMember(entry, "metadata_url_patterns", config.MetadataUrlPatterns);
  ReadMember(entry, "facebook_available", config.FacebookAvailable);
  return config;
}

}  // namespace

// Looks in the client configuration, a JSON text that a server has sent, for the entry of this version of the client.
// Returns nothing if there is none.
std::optional<ClientConfig> FindClientConfig(std::string_view document, std::int32_t version) {
  const Json root = Json::parse(document);
  for (const Json& entry : root.at("versions").get_ref<const Json::array_t&>()) {
    std::int32_t entryVersion = 0;
    ReadMember(entry, "version", entryVersion);
    if (entryVersion == version) return ReadClientConfig(entry);
  }
  return std::nullopt;
}

ClientConfigProvider::ClientConfigProvider(const BuildSettings& build, Engine::WebRequests& web)
    : _build(build), _transport(web, std::chrono::milliseconds(Network::NetworkConfig::HttpTimeout)) {}

// Asks one server after the other for the configuration, until one of them has an entry for this version of the client.
// If none of them has an entry, returns why the last one has failed.
Awaiter<Framework::IEither<ClientConfigProvider::Failure, ClientConfig>> ClientConfigProvider::LoadClientConfig() {
  Failure failure = Failure::LoadError;
  for (const std::string& url : _build.ConfigUrls) {
    const auto answer = co_await _transport.Send("GET", url, {}, {});
    try {
      if (answer.IsLeft()) throw Framework::Error(answer.AsLeft());
      if (auto config = FindClientConfig(answer.AsRight().Data, _build.ConfigVersion)) {
        co_return Framework::Right(std::move(*config));
      }
      failure = Failure::VersionNotFound;
    } catch (const std::exception& error) {
      const std::string status = answer.IsRight() ? fmt::format("HTTP {}, ", answer.AsRight().StatusCode) : "";
      Engine::Logger::LogWarning("Failed to get client config from " + url + ". Reason: " + status + error.what());
      failure = Failure::LoadError;
    }
  }
  co_return Framework::Left(failure);
}

// The start step that downloads the client configuration. It also tells the player if the servers are under
// maintenance.
class LoadClientConfigStep final : public AsyncStartStep {
 public:
  LoadClientConfigStep(ClientConfigProvider& provider, const BuildSettings& build, AppClientInfo& info)
      : _provider(provider), _build(build), _info(info) {}

  // Loads the configuration, and puts it into the context, where the next steps find it. If there is none, or if the
  // servers are under maintenance, ProcessError tells the player and ends the start.
  Awaiter<> Execute(LoadContext& context, CancellationToken) override {
    // After a reload, the icons and names that the game had loaded before are still in memory. Release them.
    ViewDescriptionManager::ReleaseAll();

    const auto loaded = co_await _provider.LoadClientConfig();
    if (loaded.IsLeft()) {
      const bool isVersionUnknown = loaded.AsLeft() == ClientConfigProvider::Failure::VersionNotFound;
      co_return context.ProcessError(isVersionUnknown ? VersionNotFoundParameters("Incorrect client config version")
                                                      : LoadingExceptionParameters("Failed to load client config"));
    }

    const ClientConfig& config = loaded.AsRight();
    context.GameConfig = std::make_unique<GameConfig>(config, _build.AnalyticUrl);
    _info.FacebookAvailable = config.FacebookAvailable;

    const TechnicalWorksConfig& works = config.TechnicalWorks;
    const bool mustPlayersStop = works.ConnectionRestartReady(DeviceNow());  // from five minutes before maintenance on
    if (mustPlayersStop) {
      context.ProcessError(
          TechnicalWorksExceptionParameters("Technical works active", {}, works.StartTs, works.Duration));
    }
  }

 private:
  ClientConfigProvider& _provider;
  const BuildSettings& _build;
  AppClientInfo& _info;
};

const Services<ClientConfigProvider, LoadClientConfigStep> services;

}  // namespace Zendrik::Game
