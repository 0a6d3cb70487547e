#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"
#include "Zendrik.Scripts/Session/Sdks/SdkValues.h"

namespace Zendrik::Game {

// What the service knows about the link that has opened the game, or by which the player has found and installed it.
struct ResolvedDeepLink {
  enum class Outcome { Found, NotFound, Error };
  using Value = std::variant<std::monostate, std::string, std::int64_t, double, bool>;

  Outcome Status = Outcome::Found;
  bool IsDeferred = false;  // true if the link was opened before the game was installed
  std::map<std::string, Value> Parameters = {};
  std::string Error = {};
};

// The attribution service. It finds out by which advertisement or link a player has come to the game, and makes links
// by which players invite their friends.
class IAttributionSdk {
 public:
  // Right is the link, and Left says why there is none.
  using Link = Framework::IEither<std::string, std::string>;

  virtual ~IAttributionSdk() = default;

  // ConversionDataReceived says by which advertisement the player has come to install the game, and
  // AppOpenAttributionReceived by which one they have opened it. Both pass a JSON object.
  Framework::Event<const std::string&> ConversionDataReceived, ConversionDataFailed;
  Framework::Event<const std::string&> AppOpenAttributionReceived, AppOpenAttributionFailed;
  Framework::Event<const ResolvedDeepLink&> DeepLinkReceived;

  virtual void EnableTcfDataCollection() = 0;
  virtual void Initialize(const std::string& devKey, const std::string& appId) = 0;
  // From now on, the service counts purchases and subscriptions by itself.
  virtual void ObserveStoreTransactions() = 0;
  // Switches the service to its debug mode, and the store to its test mode.
  virtual void SetDebug(bool isDebug) = 0;
  virtual void SetCustomerUserId(const std::string& id) = 0;
  // Sets what is sent with each event from now on.
  virtual void SetAdditionalData(const TextMap& data) = 0;
  virtual void Start() = 0;
  virtual void SendEvent(const std::string& name, const TextMap& values) = 0;
  virtual void Log(const std::string& callback, const std::string& text) = 0;

  virtual void SetInviteTemplate(const std::string& id) = 0;
  virtual Framework::Awaiter<Link> GenerateUserInviteLink(const LinkParameters& parameters) = 0;
};

}  // namespace Zendrik::Game
