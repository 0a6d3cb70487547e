#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"

namespace Zendrik::Game {

// The shop of the device, which knows the prices and takes the money. When the player has paid, the shop itself tells
// the game server, from which the goods come. It keeps each payment until the server has confirmed it, even if the game
// is killed.
class IShopSdk {
 public:
  // Right has the products by their ids, without those that the shop doesn't sell. Left says why it doesn't answer.
  using Products = Framework::IEither<std::string, Framework::OrderedMap<std::string, Shared::InternalProductMetadata>>;
  // The token tells the game server who the player is. Whoever has it can sign in as this player, so an outside shop
  // must get only the PublicId.
  struct Customer {
    std::int64_t PublicId = 0;
    std::string Token;
  };
  enum class Outcome { Paid, Cancelled, Pending, Declined, Unreachable };

  virtual ~IShopSdk() = default;

  // If a single product is missing, the player can't buy anything.
  virtual Framework::Awaiter<Products> FetchProducts(std::vector<std::string> ids) = 0;
  // Lets the player pay for a product, and tells them why if that has failed. Until the answer, they can't buy
  // anything else. So if the player comes back from the shop's page in the browser without having paid, answer
  // Cancelled after some seconds. Should they pay later, they get the goods all the same. After two minutes without an
  // answer, the player can try again. So that they don't pay twice, go on with an earlier payment for the product that
  // isn't finished, or answer Pending.
  virtual Framework::Awaiter<Outcome> Purchase(std::string id, Customer customer) = 0;
  // Tells the game server again of all payments by this player that it hasn't confirmed.
  virtual Framework::Awaiter<> DeliverPaid(Customer customer) = 0;
};

}  // namespace Zendrik::Game
