#pragma once

#include "Engine/Web/EngineHttpTransport.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

struct BuildSettings;

// The client configuration is a document that tells each version of the client where its servers are. Returns nothing
// if there is no entry for this version.
std::optional<ClientConfig> FindClientConfig(std::string_view document, std::int32_t version);

class ClientConfigProvider final : public Service {
 public:
  enum class Failure { LoadError, VersionNotFound };

  ClientConfigProvider(const BuildSettings& build, Engine::WebRequests& web);

  // Tries one address after the other. If none has an entry for this version, returns why the last one has failed.
  Awaiter<Framework::IEither<Failure, ClientConfig>> LoadClientConfig();

 private:
  const BuildSettings& _build;
  Engine::EngineHttpTransport _transport;
};

}  // namespace Zendrik::Game
