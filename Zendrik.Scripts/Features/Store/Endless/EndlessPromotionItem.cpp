/*
 * Gathers what a chain's cards need to show, and drives a single card. The window calls LoadOffers
 * once, then passes one of the results to Setup for each card, and again when a taken card comes
 * back with another offer.
 */
#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotionItem.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Log/Log.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Zendrik.Scripts/Features/Store/Payments/OfferGoods.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"

namespace Zendrik::Game {
namespace {

const Engine::Services<BigEndlessPromotionItemViewModel, SmallEndlessPromotionItemViewModel> services;

}  // namespace

Awaiter<std::vector<OfferData>> LoadOffers(Shared::IUser& user, const PaymentFacade& payments,
                                           std::vector<const Shared::OfferDescription*> offers) {
  // Begin to load the rewards of all offers at the same time.
  std::vector<OfferData> loaded;
  std::vector<Awaiter<RewardUIDataList>> rewards;
  for (const Shared::OfferDescription* offer : offers) {
    // CostOf may still give a placeholder here; the window's ShowPrices replaces it once the shop
    // is ready.
    loaded.push_back({.OfferDescription = offer, .RewardsData = {}, .FormattedCost = payments.CostOf(*offer)});
    rewards.push_back(RewardUIDataFactory::Create(RewardOfProduct(user, offer->Product), user));
  }

  // Both lists were filled in the same loop, so rewards[i] belongs to loaded[i], whichever
  // finishes first.
  for (std::size_t i = 0; i < loaded.size(); ++i) loaded[i].RewardsData = co_await rewards[i];
  co_return loaded;
}

void EndlessPromotionItemViewModel::Setup(const OfferData& offer) {
  TemplateInstance()->SetName(offer.OfferDescription->Id());
  SetCost(offer.FormattedCost);
  _rewardItems.Show(offer.RewardsData, Model().RewardsContent);
  // A card that comes back was unlocked as the first one, so it must be locked again.
  SetLockState(true);
}

void EndlessPromotionItemViewModel::SetParent(Engine::Rectangle& slot) {
  TemplateInstance()->SetParent(&slot.Owner());
}

Engine::Animation& EndlessPromotionItemViewModel::AnimationOf(AnimationType clip) const {
  // ShowCard can pose ArrowShow and then Jump, because they use different animations and neither
  // resets the other.
  const bool isOfArrow = clip == AnimationType::ArrowShow || clip == AnimationType::ArrowHide;
  return *(isOfArrow ? Model().ArrowAnimation : Model().Animation).Value();
}

void EndlessPromotionItemViewModel::Pose(AnimationType clip) {
  if (!AnimationOf(clip).Find(Framework::EnumName(clip))) {
    Engine::Log::Error("The card of a chain has no clip " + std::string(Framework::EnumName(clip)));
  }
  AnimationExtension::Reset(AnimationOf(clip), Framework::EnumName(clip));
}

// Doesn't wait for the clip to end: MoveCardsUp relies on this to let moves overlap.
float EndlessPromotionItemViewModel::Play(AnimationType clip) {
  Pose(clip);
  return AnimationExtension::PlayFromStart(AnimationOf(clip), Framework::EnumName(clip));
}

}  // namespace Zendrik::Game
