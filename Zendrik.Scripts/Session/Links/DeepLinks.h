#pragma once

#include <optional>
#include <string>

#include "Engine/Scopes/All.h"
#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Session/Sdks/SdkValues.h"

// A deep link is a web address that opens the game, such as an invitation by a friend. The DeepLinkManager keeps the
// latest one. A feature listens to it, and clears the link when it has dealt with it:
//
//   _links = manager.ListenToUpdates(On<&Invitations::OnLink>(this));   // called at once if there is already a link
//
// Links can come from anybody. Links that are too long or contain control characters are refused here, but each feature
// has to check whether the parameters make sense. The values may be secret, so they aren't logged here.
namespace Zendrik::Game {

class IAttributionSdk;
class ISystemLinks;
struct ResolvedDeepLink;

struct DeepLink {
  std::string BaseUrl;
  TextMap Parameters;  // exactly as they are in the address, with escapes such as "%20"

  bool operator==(const DeepLink&) const = default;
};

// A source of deep links.
class IDeepLinkReceiver {
 public:
  virtual ~IDeepLinkReceiver() = default;

  // If there is already a link, the handler is called with it at once.
  [[nodiscard]] Framework::Subscription Listen(Framework::Handler<const DeepLink&> handler);

 protected:
  // Passes on a new link, unless it is malformed.
  void Receive(DeepLink link);

 private:
  Framework::Event<const DeepLink&> _received;
  std::optional<DeepLink> _deepLink;
};

class EngineDeepLinkReceiver final : public IDeepLinkReceiver {
 public:
  explicit EngineDeepLinkReceiver(ISystemLinks& system);

 private:
  void OnDeepLinkActivated(const std::string& address);

  Framework::Subscription _activations;
};

// The attribution service also knows the link that the player opened before they installed the game.
class AttributionDeepLinkReceiver final : public IDeepLinkReceiver {
 public:
  explicit AttributionDeepLinkReceiver(IAttributionSdk& sdk) : _sdk(sdk) {}

  void Init();

 private:
  void OnResolved(const ResolvedDeepLink& resolved);

  IAttributionSdk& _sdk;
  Framework::Subscription _resolutions;
};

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
