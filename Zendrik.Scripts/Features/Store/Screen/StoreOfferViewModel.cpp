/*
 * Prepares what one offer of the store displays, and decides when it is shown and what happens
 * when it is bought. Load fetches the view description into Look before anything else, because the
 * texts and the icon come from it. After that, the rewards are refreshed by an observer of the
 * player's data, and the texts by a change of language. The requirement of the offer and the goods
 * it would give now decide together whether it is open.
 */
#include "Zendrik.Scripts/Features/Store/Screen/StoreOfferViewModel.h"

#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Store/Payments/OfferGoods.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {

StoreOfferViewModel::StoreOfferViewModel(const Shared::OfferDescription& offer, const StoreServices& store)
    : ViewModel(offer), Limit(OfferLimitModel::TryCreate(store.User, offer)), _store(store) {}

StoreOfferViewModel::~StoreOfferViewModel() {
  // Load leaves Look null if the offer has no view description, and then there is nothing to give
  // back.
  if (Look) ViewDescriptionManager::Release(Look);
}

double StoreOfferViewModel::Cost() const {
  return _store.User.Metadata().StoreProducts.Get(Model().StoreProduct).ProductMetadata.LocalizedPrice;
}

Awaiter<> StoreOfferViewModel::Load() {
  Look = co_await ViewDescriptionManager::GetViewDescription<OfferViewDescription>(Model().Id());
  // UpdateView reads Look without a check. By stopping here, Load sets up neither the observer nor
  // the language listener, so neither of them can lead there.
  if (!Look) co_return;
  ProductIcon = co_await _sprites.LoadAssetAsync(Look->Icon);

  // Some amounts depend on the player's state.
  co_await UpdateRewardsAsync();
  _observer = std::make_unique<Shared::SharedDataObserver>(RewardOfProduct(_store.User, Model().Product), _store.User,
                                                           [this] { Forget(UpdateRewardsAsync()); });
  Keep(Engine::Localization::LanguageChanged().Listen(On<&StoreOfferViewModel::OnLanguageChanged>(this)));
  UpdateView();
}

Awaiter<> StoreOfferViewModel::UpdateRewardsAsync() {
  Rewards.SetValue(co_await RewardUIDataFactory::Create(RewardOfProduct(_store.User, Model().Product), _store.User));
}

void StoreOfferViewModel::OnLanguageChanged() {
  UpdateView();
  Forget(UpdateRewardsAsync());  // each language writes the amounts in its own way
}

void StoreOfferViewModel::UpdateView() {
  using Engine::Localization;
  Title.SetValue(Localization::Translate(Look->TitleLocale));

  const bool hasDescription = Localization::HasTerm(Look->DescriptionLocale);
  Description.SetValue(hasDescription ? Localization::Translate(Look->DescriptionLocale) : "");
  FormattedCost.SetValue(_store.Payments.CostOf(Model()));
}

bool StoreOfferViewModel::IsOffered() const {
  // Meeting the requirement isn't enough. A pack of cards, for example, gives nothing while no
  // album is open for them, and is then hidden as well.
  return Model().Requirement->IsMet(_store.User) && !GivesNothing(_store.User, Model());
}

void StoreOfferViewModel::ShowIfOffered() {
  const bool isOffered = IsOffered();
  // This runs in each frame, so Open and Close are called only when the answer differs from what
  // is on the screen.
  if (isOffered == IsShown().Value()) return;
  if (isOffered) {
    Open();
  } else {
    Close();
  }
}

Awaiter<> StoreOfferViewModel::Purchase() {
  const PurchaseResult result = co_await _store.Payments.Buy(Model());
  // A right result means that the purchase went through, and a left one carries the name of an
  // error. The click is reported in both cases, but not before Buy has ended.
  if (result.IsRight()) _wasBought = true;
  _store.Analytics.SendClickBuy(Model());
}

}  // namespace Zendrik::Game
