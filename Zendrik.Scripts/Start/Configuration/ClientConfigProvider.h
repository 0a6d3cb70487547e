#pragma once

#include "Engine/Web/EngineHttpTransport.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

struct BuildSettings;

// The entry of a version in the document of the client configuration; nothing where it has none. Throws for a text that
// is no such document.
std::optional<ClientConfig> FindClientConfig(std::string_view document, std::int32_t version);

// Fetches this build's entry, anew at every start.
class ClientConfigProvider final : public Service {
 public:
  enum class Failure { LoadError, VersionNotFound };

  ClientConfigProvider(const BuildSettings& build, Engine::WebRequests& web);

  // Asks one address after the other until one has the entry. The failure is that of the last.
  Awaiter<Framework::IEither<Failure, ClientConfig>> LoadClientConfig();

 private:
  const BuildSettings& _build;
  Engine::EngineHttpTransport _transport;
};

}  // namespace Zendrik::Game
