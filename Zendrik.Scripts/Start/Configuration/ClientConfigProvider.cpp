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

// Null where it is left out, or null.
const Json* MemberOf(const Json& record, const char* key) {
  if (!record.is_object()) throw Framework::FormatError(std::string("A record is expected around ") + key);
  const auto found = record.find(key);
  return found == record.end() || found->is_null() ? nullptr : &*found;
}

template <class T>
void ReadMember(const Json& record, const char* key, T& value) {
  const Json* const member = MemberOf(record, key);
  if (!member) return;
  if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    const bool fits = member->is_number_unsigned()
                          ? std::in_range<T>(member->get<std::uint64_t>())
                          : member->is_number_integer() && std::in_range<T>(member->get<std::int64_t>());
    if (!fits) throw Framework::FormatError(std::string(key) + " is no whole number that fits");
  }
  member->get_to(value);
}

ClientConfig ReadClientConfig(const Json& entry) {
  ClientConfig config;
  ReadMember(entry, "version", config.Version);
  if (const Json* works = MemberOf(entry, "technical_works")) {
    ReadMember(*works, "enable", config.TechnicalWorks.Enable);
    ReadMember(*works, "start_ts", config.TechnicalWorks.StartTs);
    ReadMember(*works, "duration", config.TechnicalWorks.Duration);
  }
  if (const Json* addresses = MemberOf(entry, "server_addresses")) {
    for (const Json& address : addresses->get_ref<const Json::array_t&>()) {
      QVConnectionInfo& info = config.ServerAddresses.emplace_back();
      ReadMember(address, "address", info.Address);
      ReadMember(address, "port", info.Port);
    }
  }
  ReadMember(entry, "cdn_urls", config.CdnUrls);
  if (MemberOf(entry, "metadata_version")) ReadMember(entry, "metadata_version", config.MetadataVersion.emplace());
  ReadMember(entry, "metadata_url_patterns", config.MetadataUrlPatterns);
  ReadMember(entry, "facebook_available", config.FacebookAvailable);
  return config;
}

}  // namespace

std::optional<ClientConfig> FindClientConfig(std::string_view document, std::int32_t version) {
  const Json root = Json::parse(document);
  for (const Json& entry : root.at("versions").get_ref<const Json::array_t&>()) {
    std::int32_t itsVersion = 0;
    ReadMember(entry, "version", itsVersion);
    if (itsVersion == version) return ReadClientConfig(entry);
  }
  return std::nullopt;
}

ClientConfigProvider::ClientConfigProvider(const BuildSettings& build, Engine::WebRequests& web)
    : _build(build), _transport(web, std::chrono::milliseconds(Network::NetworkConfig::HttpTimeout)) {}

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

class LoadClientConfigStep final : public AsyncStartStep {
 public:
  LoadClientConfigStep(ClientConfigProvider& provider, const BuildSettings& build, AppClientInfo& info)
      : _provider(provider), _build(build), _info(info) {}

  Awaiter<> Execute(LoadContext& context, CancellationToken) override {
    ViewDescriptionManager::ReleaseAll();
    const auto loaded = co_await _provider.LoadClientConfig();
    if (loaded.IsLeft()) {
      co_return context.ProcessError(loaded.AsLeft() == ClientConfigProvider::Failure::VersionNotFound
                                         ? VersionNotFoundParameters("Incorrect client config version")
                                         : LoadingExceptionParameters("Failed to load client config"));
    }
    const ClientConfig& config = loaded.AsRight();
    context.GameConfig = std::make_unique<GameConfig>(config, _build.AnalyticUrl);
    _info.FacebookAvailable = config.FacebookAvailable;
    if (const TechnicalWorksConfig& works = config.TechnicalWorks; works.ConnectionRestartReady(DeviceNow())) {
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
