/*
 * Fetches the client configuration, a JSON document, and picks the entry that belongs to this
 * build. LoadClientConfig walks through the addresses and gives each answer to FindClientConfig,
 * which parses it and reads the matching entry through ReadMember. Broken JSON, wrong types and
 * numbers that don't fit surface as exceptions, which count as a failure of that one address. The
 * start step then puts the result into the LoadContext as GameConfig. It has to run before
 * LoadMetadataStep, which reads the metadata version and the URL patterns from there.
 */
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

// A missing member and an explicit null both give nullptr, so callers treat them alike. The
// pointer leads into the record and is valid only while the parsed document exists.
const Json* MemberOf(const Json& record, const char* key) {
  if (!record.is_object()) throw Framework::FormatError(std::string("A record is expected around ") + key);
  const auto found = record.find(key);
  return found == record.end() || found->is_null() ? nullptr : &*found;
}

// The unsigned case comes first because is_number_integer is true for unsigned numbers as well.
// Read as signed, 18446744073709551615 would turn into -1 and seem to fit. A number with a
// fraction part, even 1.0, gives false.
template <class T>
bool IsInRangeOf(const Json& number) {
  if (number.is_number_unsigned()) return std::in_range<T>(number.get<std::uint64_t>());
  return number.is_number_integer() && std::in_range<T>(number.get<std::int64_t>());
}

// Leaves the value untouched if the member is missing or null, so whatever the caller has put
// there serves as the default.
template <class T>
void ReadMember(const Json& record, const char* key, T& value) {
  const Json* const member = MemberOf(record, key);
  if (!member) return;

  // get_to would silently cut off what doesn't fit into a whole number.
  if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    // For a 32-bit version, 3000000000, 1.5 and "12" in quotes all end here.
    if (!IsInRangeOf<T>(*member)) throw Framework::FormatError(std::string(key) + " is not a whole number that fits");
  }
  // Throws if the JSON type doesn't match. Bools rely on this alone, since std::in_range doesn't
  // accept them.
  member->get_to(value);
}

TechnicalWorksConfig ReadMaintenance(const Json& entry) {
  TechnicalWorksConfig maintenance;
  const Json* const works = MemberOf(entry, "technical_works");
  if (!works) return maintenance;
  ReadMember(*works, "enable", maintenance.Enable);
  ReadMember(*works, "start_ts", maintenance.StartTs);
  ReadMember(*works, "duration", maintenance.Duration);
  return maintenance;
}

// What is missing keeps its default.
ClientConfig ReadClientConfig(const Json& entry) {
  ClientConfig config;
  ReadMember(entry, "version", config.Version);
  config.TechnicalWorks = ReadMaintenance(entry);

  const Json* const addresses = MemberOf(entry, "server_addresses");
  if (addresses) {
    // get_ref throws if the member isn't an array, which makes the whole entry unreadable instead
    // of leaving the list empty.
    for (const Json& address : addresses->get_ref<const Json::array_t&>()) {
      QVConnectionInfo& info = config.ServerAddresses.emplace_back();
      ReadMember(address, "address", info.Address);
      ReadMember(address, "port", info.Port);
    }
  }

  ReadMember(entry, "cdn_urls", config.CdnUrls);
  // Without a version of the metadata (the game's rules and numbers), the client uses what is built into it.
  const bool hasVersion = MemberOf(entry, "metadata_version") != nullptr;
  // emplace makes the optional hold a value, so it may run only after the check. Otherwise a
  // missing version would look like a given one.
  if (hasVersion) ReadMember(entry, "metadata_version", config.MetadataVersion.emplace());
  ReadMember(entry, "metadata_url_patterns", config.MetadataUrlPatterns);
  ReadMember(entry, "facebook_available", config.FacebookAvailable);
  return config;
}

}  // namespace

// Only the matching entry is read in full, so a bad address list in another version's entry does
// no harm. If two entries have the same version, the first wins. Throws if the document has no
// "versions" array.
std::optional<ClientConfig> FindClientConfig(std::string_view document, std::int32_t version) {
  const Json root = Json::parse(document);
  for (const Json& entry : root.at("versions").get_ref<const Json::array_t&>()) {
    // Starts at 0 for each entry, so that one without a version can't take over the number of the
    // entry before it.
    std::int32_t entryVersion = 0;
    ReadMember(entry, "version", entryVersion);
    if (entryVersion == version) return ReadClientConfig(entry);
  }
  return std::nullopt;
}

ClientConfigProvider::ClientConfigProvider(const BuildSettings& build, Engine::WebRequests& web)
    : _build(build), _transport(web, std::chrono::milliseconds(Network::NetworkConfig::HttpTimeout)) {}

// The failure is that of the last address: if the first document lacks this version and the second
// address doesn't answer, the result is LoadError. The same goes for an empty list of addresses.
Awaiter<Framework::IEither<ClientConfigProvider::Failure, ClientConfig>> ClientConfigProvider::LoadClientConfig() {
  Failure failure = Failure::LoadError;
  for (const std::string& url : _build.ConfigUrls) {
    auto answer = co_await _transport.Send("GET", url, {}, {});
    // Over a bad line, an answer can get lost. If there is no other address, ask here once more.
    const bool isLast = &url == &_build.ConfigUrls.back();
    // With addresses A and B that both fail to answer, the requests are A, B, B. An answer that
    // arrives but can't be read isn't requested again.
    if (answer.IsLeft() && isLast) answer = co_await _transport.Send("GET", url, {}, {});
    try {
      // Thrown only to reach the catch below, so that a lost answer is logged like an unreadable
      // one.
      if (answer.IsLeft()) throw Framework::Error(answer.AsLeft());
      if (auto config = FindClientConfig(answer.AsRight().Data, _build.ConfigVersion)) {
        co_return Framework::Right(std::move(*config));
      }
      failure = Failure::VersionNotFound;
    } catch (const std::exception& error) {
      // A lost answer has no status code, so the log then shows only the error text.
      const std::string status = answer.IsRight() ? fmt::format("HTTP {}, ", answer.AsRight().StatusCode) : "";
      Engine::Logger::LogWarning("Failed to get client config from " + url + ". Reason: " + status + error.what());
      failure = Failure::LoadError;
    }
  }
  co_return Framework::Left(failure);
}

class LoadClientConfigStep final : public AsyncStartStep {
 public:
  LoadClientConfigStep(ClientConfigProvider& provider, const BuildSettings& build, AppClientInfo& info)
      : _provider(provider), _build(build), _info(info) {}

  // ProcessError tells the player and ends the start.
  Awaiter<> Execute(LoadContext& context, CancellationToken) override {
    // Unload icons and names from before a reload, if any are left.
    ViewDescriptionManager::ReleaseAll();

    const auto loaded = co_await _provider.LoadClientConfig();
    if (loaded.IsLeft()) {
      const bool isVersionUnknown = loaded.AsLeft() == ClientConfigProvider::Failure::VersionNotFound;
      co_return context.ProcessError(isVersionUnknown ? VersionNotFoundParameters("Incorrect client config version")
                                                      : LoadingExceptionParameters("Failed to load client config"));
    }

    const ClientConfig& config = loaded.AsRight();
    // Set before the maintenance check, so the context has its GameConfig even when that check
    // reports an error.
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
