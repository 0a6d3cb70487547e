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

// The result of a payment. If it has failed, Left says why, such as "error_cancel_purchase".
using PurchaseResult = Framework::IEither<std::string, Framework::Unit>;

enum class PaymentsManagerInitializationStatus { Ready = 1, InProcess, Success, Fail, Disposed = 7 };

// Each payment is announced to the game server first, and only then does the device's shop take the money.
class PaymentsManager : public Engine::IDisposable {
 public:
  // The largest number of prices that one request to the shop asks for.
  static constexpr std::size_t BatchLimit = 400;

  PaymentsManager(Shared::IUser& user, const Network::NetworkModel& network, CommandManagerModel& commands,
                  IShopSdk& shop)
      : _user(user), _network(network), _commands(commands), _shop(shop) {}

  const Shared::StoreInfo& Store = Shared::StoreInfo::Enum().GooglePlay;

  PaymentsManagerInitializationStatus InitializerStatus() const { return _status; }
  bool IsPaying() const { return _isPaying; }

  // Asks the shop for its prices, and writes them into the configuration. If the shop doesn't name all of them, the
  // player can't buy anything, not even what is free.
  Framework::Awaiter<> Init();
  // Only one payment can be under way at a time.
  Framework::Awaiter<PurchaseResult> Buy(const Shared::OfferDescription& offer);
  // Makes sure that the game server hears of each payment, even if the connection was lost or the game was closed in
  // the middle of it. Keeps trying every few seconds, and only returns after Dispose.
  Framework::Awaiter<> DeliverPaid();
  void Dispose() override { _status = PaymentsManagerInitializationStatus::Disposed; }

 private:
  IShopSdk::Customer Customer() const;
  Framework::Awaiter<bool> GrabPricesAsync();
  std::string IdInStore(const Shared::StoreProductDescription& product) const;
  // There is a TRequest for free offers, and another one for those that cost money.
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
