#pragma once

#include <optional>
#include <string>

#include "Engine/Scopes/All.h"
#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Session/Sdks/SdkValues.h"

// The links that lead into the game. A feature follows the manager, and clears a link that it has acted on:
//
//   _links = manager.ListenToUpdates(On<&Invitations::OnLink>(this));   // at once, if one has come already
//
// Anybody can send a player a link. What is overlong or holds control characters gets no further than the receivers;
// whether a parameter makes sense is for the feature to check. Values may be secrets, and stand in no log.
namespace Zendrik::Game {

class IAttributionSdk;
class ISystemLinks;
struct ResolvedDeepLink;

struct DeepLink {
  std::string BaseUrl;
  TextMap Parameters;  // as they stand: nothing is unescaped

  bool operator==(const DeepLink&) const = default;
};

class IDeepLinkReceiver {
 public:
  virtual ~IDeepLinkReceiver() = default;

  // Hands over the latest link at once, if there is one.
  [[nodiscard]] Framework::Subscription Listen(Framework::Handler<const DeepLink&> handler);

 protected:
  void Receive(DeepLink link);

 private:
  Framework::Event<const DeepLink&> _received;
  std::optional<DeepLink> _deepLink;
};

// What the system hands over: the link of the launch, and those that are opened later.
class EngineDeepLinkReceiver final : public IDeepLinkReceiver {
 public:
  explicit EngineDeepLinkReceiver(ISystemLinks& system);

 private:
  void OnDeepLinkActivated(const std::string& address);

  Framework::Subscription _activations;
};

// What the attribution service has resolved, also a link that was opened before the game was installed.
class AttributionDeepLinkReceiver final : public IDeepLinkReceiver {
 public:
  explicit AttributionDeepLinkReceiver(IAttributionSdk& sdk) : _sdk(sdk) {}

  // It listens from the first call on.
  void Init();

 private:
  void OnResolved(const ResolvedDeepLink& resolved);

  IAttributionSdk& _sdk;
  Framework::Subscription _resolutions;
};

// Keeps the latest link of all receivers. A service of the root.
class DeepLinkManager {
 public:
  explicit DeepLinkManager(Engine::All<IDeepLinkReceiver> receivers);

  const std::optional<Game::DeepLink>& DeepLink() const { return _deepLink; }
  [[nodiscard]] Framework::Subscription ListenToUpdates(Framework::Handler<> handler);
  void Clear() { _deepLink.reset(); }

 private:
  void OnReceived(const Game::DeepLink& link);

  std::optional<Game::DeepLink> _deepLink;
  Framework::Event<> _updated;
  std::vector<Framework::Subscription> _receivers;
};

}  // namespace Zendrik::Game
