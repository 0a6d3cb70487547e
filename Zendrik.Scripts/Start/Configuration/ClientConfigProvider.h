#pragma once

#include "Engine/Web/EngineHttpTransport.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

struct BuildSettings;

// The client configuration is a document that tells each version of the client where its servers are. Returns the entry
// for this version, or nothing if there is none. Throws an error if the text isn't such a document.
std::optional<ClientConfig> FindClientConfig(std::string_view document, std::int32_t version);

// Downloads the client configuration, at every start of the game, and finds the entry for this version of the client.
class ClientConfigProvider final : public Service {
 public:
  enum class Failure { LoadError, VersionNotFound };

  ClientConfigProvider(const BuildSettings& build, Engine::WebRequests& web);

  // Tries one address after the other until one of them has an entry for this version of the client. If none of them
  // has one, returns why the last one has failed.
  Awaiter<Framework::IEither<Failure, ClientConfig>> LoadClientConfig();

 private:
  const BuildSettings& _build;
  Engine::EngineHttpTransport _transport;
};

}  // namespace Zendrik::Game
