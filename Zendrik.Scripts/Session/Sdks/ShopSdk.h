#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"

namespace Zendrik::Game {

// The device's shop, which knows the prices and takes the money. It tells the game server of a payment itself, and
// keeps each until that has confirmed it, also when the game is killed.
class IShopSdk {
 public:
  // By the shop's own ids; what it does not sell is left out. Left says why there is no answer.
  using Products = Framework::IEither<std::string, Framework::OrderedMap<std::string, Shared::InternalProductMetadata>>;
  // Whose payment it is. The token names them to the game server, and is a secret.
  struct Customer {
    std::int64_t PublicId = 0;
    std::string Token;
  };
  enum class Outcome { Paid, Cancelled, Pending, Declined, Unreachable };

  virtual ~IShopSdk() = default;

  virtual Framework::Awaiter<Products> FetchProducts(std::vector<std::string> ids) = 0;
  // One at a time.
  virtual Framework::Awaiter<Outcome> Purchase(std::string id, Customer customer) = 0;
  // Tells the game server again of what this customer has paid and it has not confirmed.
  virtual Framework::Awaiter<> DeliverPaid(Customer customer) = 0;
};

}  // namespace Zendrik::Game
