#pragma once

#include "Zendrik.Scripts/Features/Store/Offers/OfferLimit.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
class StateObserver;
}

// The collections of offers. Some are active only for a few days, or only after the player has reached something. Each
// active collection has an icon at the left of the board.
namespace Zendrik::Game {

struct OfferCollectionViewDescription;

class OfferCollectionModel {
 public:
  OfferCollectionModel(Shared::IUser& user, const Shared::OfferCollectionDescription& description);
  ~OfferCollectionModel();

  const Shared::OfferCollectionDescription& Description;
  Shared::OfferCollectionData& Data;
  std::vector<const Shared::OfferDescription*> Offers;
  // Whether the collection is active: the requirement of at least one of its offers is met. This may change in the
  // middle of an action, such as an upgrade. So whoever listens to the change must not make another action at once.
  Property<bool> State;
  // Whether the player has ever seen the collection's window, even before the game was last started.
  Property<bool> Seen;
  // Null if the collection's requirement names no schedule.
  std::unique_ptr<ScheduleTimerModel> Timer;

  Awaiter<Ref<OfferCollectionViewDescription>> GetOfferCollectionViewDescription() const;

 private:
  void ObserveOffers();
  void OnOfferStateChanged(bool, bool);

  Shared::IUser& _user;
  std::vector<std::unique_ptr<Shared::StateObserver>> _requirements;
};

struct OffersModel {
  // All collections that have a look, active or not, in the order of the configuration. Filled at the start of the
  // session.
  std::vector<std::unique_ptr<OfferCollectionModel>> Collections;
};
using IOffersModel = OffersModel;

}  // namespace Zendrik::Game
