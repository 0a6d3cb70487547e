#pragma once

#include <string>

#include "Engine/Scopes/Service.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Framework/Results/Unit.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Purchases/StoreInfo.h"
#include "Zendrik.Scripts/Session/Sdks/ShopSdk.h"

namespace Network {
class NetworkModel;
}

namespace Zendrik::Game {

class CommandManagerModel;

// Left says why nothing was bought.
using PurchaseResult = Framework::IEither<std::string, Framework::Unit>;

enum class PaymentsManagerInitializationStatus { Ready = 1, InProcess, Success, Fail, Disposed = 7 };

// Announces a purchase to the game server, and only then has the shop take the money.
class PaymentsManager : public Engine::IDisposable {
 public:
  // The shop is asked for one product first, and then for so many at a time.
  static constexpr std::size_t BatchLimit = 400;

  PaymentsManager(Shared::IUser& user, const Network::NetworkModel& network, CommandManagerModel& commands,
                  IShopSdk& shop)
      : _user(user), _network(network), _commands(commands), _shop(shop) {}

  const Shared::StoreInfo& Store = Shared::StoreInfo::Enum().GooglePlay;

  PaymentsManagerInitializationStatus InitializerStatus() const { return _status; }
  bool IsPaying() const { return _isPaying; }

  // Writes the shop's prices into the configuration. Unless all of them come, nothing can be had, not even for free.
  Framework::Awaiter<> Init();
  Framework::Awaiter<PurchaseResult> Buy(const Shared::OfferDescription& offer);
  // Goes on until it is disposed: a payment of which the game server has not heard, maybe of an earlier run, reaches it
  // as soon as there is a way.
  Framework::Awaiter<> DeliverPaid();
  void Dispose() override { _status = PaymentsManagerInitializationStatus::Disposed; }

 private:
  IShopSdk::Customer Customer() const;
  Framework::Awaiter<bool> GrabPricesAsync();
  // Empty for what this store does not sell.
  std::string IdInStore(const Shared::StoreProductDescription& product) const;
  template <class TRequest>
  Framework::Awaiter<PurchaseResult> Announce(const Shared::OfferDescription& offer);
  Framework::Awaiter<PurchaseResult> Pay(const Shared::OfferDescription& offer, std::string idInStore);

  Shared::IUser& _user;
  const Network::NetworkModel& _network;
  CommandManagerModel& _commands;
  IShopSdk& _shop;
  PaymentsManagerInitializationStatus _status = PaymentsManagerInitializationStatus::Ready;
  bool _isPaying = false;
};

}  // namespace Zendrik::Game
