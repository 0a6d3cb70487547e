#pragma once

#include "Zendrik.Scripts/Features/Store/Offers/OfferLimit.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
class StateObserver;
}

// The collections of offers that come and go on the board's HUD.
namespace Zendrik::Game {

struct OfferCollectionViewDescription;

class OfferCollectionModel {
 public:
  OfferCollectionModel(Shared::IUser& user, const Shared::OfferCollectionDescription& description);
  ~OfferCollectionModel();

  const Shared::OfferCollectionDescription& Description;
  Shared::OfferCollectionData& Data;
  std::vector<const Shared::OfferDescription*> Offers;
  // While the requirement of any of its offers is met. It changes inside actions.
  Property<bool> State;
  // Its screen has been shown, in this run or an earlier one.
  Property<bool> Seen;
  // Of the schedule in its own requirement; null without one.
  std::unique_ptr<ScheduleTimerModel> Timer;

  // Fails without one.
  Awaiter<Ref<OfferCollectionViewDescription>> GetOfferCollectionViewDescription() const;

 private:
  void OnOfferStateChanged(bool, bool);

  Shared::IUser& _user;
  std::vector<std::unique_ptr<Shared::StateObserver>> _requirements;
};

// A service of the session.
struct OffersModel {
  // In the order of the configuration, from the start of the session on.
  std::vector<std::unique_ptr<OfferCollectionModel>> Collections;
};
using IOffersModel = OffersModel;

}  // namespace Zendrik::Game
