#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"
#include "Zendrik.Scripts/Session/Sdks/SdkValues.h"

namespace Zendrik::Game {

// What the service has made of the link that opened the game, or that led to its installation.
struct ResolvedDeepLink {
  enum class Outcome { Found, NotFound, Error };
  using Value = std::variant<std::monostate, std::string, std::int64_t, double, bool>;

  Outcome Status = Outcome::Found;
  bool IsDeferred = false;
  std::map<std::string, Value> Parameters = {};
  std::string Error = {};
};

// Finds out where a player came from, and makes the links by which friends are invited.
class IAttributionSdk {
 public:
  // Left says why there is none.
  using Link = Framework::IEither<std::string, std::string>;

  virtual ~IAttributionSdk() = default;

  // The data are JSON objects.
  Framework::Event<const std::string&> ConversionDataReceived, ConversionDataFailed;
  Framework::Event<const std::string&> AppOpenAttributionReceived, AppOpenAttributionFailed;
  Framework::Event<const ResolvedDeepLink&> DeepLinkReceived;

  virtual void EnableTcfDataCollection() = 0;
  virtual void Initialize(const std::string& devKey, const std::string& appId) = 0;
  // From then on it logs the revenue of the store's purchases and subscriptions by itself.
  virtual void ObserveStoreTransactions() = 0;
  // Its own debug mode, and the store's test mode.
  virtual void SetDebug(bool isDebug) = 0;
  virtual void SetCustomerUserId(const std::string& id) = 0;
  // Replaces what goes with every event.
  virtual void SetAdditionalData(const TextMap& data) = 0;
  virtual void Start() = 0;
  virtual void SendEvent(const std::string& name, const TextMap& values) = 0;
  virtual void Log(const std::string& callback, const std::string& text) = 0;

  virtual void SetInviteTemplate(const std::string& id) = 0;
  virtual Framework::Awaiter<Link> GenerateUserInviteLink(const LinkParameters& parameters) = 0;
};

}  // namespace Zendrik::Game
