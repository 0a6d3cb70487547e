#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Store/Offers/OfferRewards.h"

namespace Zendrik::Game {

class PaymentFacade;

// What a card of an EndlessPromotionViewModel shows about its offer.
struct OfferData {
  const Shared::OfferDescription* OfferDescription = nullptr;
  RewardUIDataList RewardsData;
  std::string FormattedCost;
};

Awaiter<std::vector<OfferData>> LoadOffers(Shared::IUser& user, const PaymentFacade& payments,
                                           std::vector<const Shared::OfferDescription*> offers);

// The clips of a card, by their names in the template. MoveLeft, MoveRight and MoveTop show how a card moves to its new
// place. First put the card there. Then play the clip: it begins at the old place, and ends at the new one.
enum class PromotionEndlessItemAnimationType {
  Jump,
  Show,
  Hide,
  MoveLeft,
  MoveRight,
  MoveTop,
  Unlock,
  ArrowHide,
  ArrowShow
};

struct EndlessPromotionItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset Cost;
  Int32ReactivePropertyAsset ArrowState;  // where the arrow points: see EndlessPromotionLayouts.cpp
  Int32ReactivePropertyAsset LockState;   // 1 if the card is locked, otherwise 0
  RectTransformReactivePropertyAsset RewardsContent;
  AnimationReactivePropertyAsset Animation, ArrowAnimation;
  VoidCommandAsset Click;

  using Self = EndlessPromotionItemModel;
  static constexpr Members<&Self::IsActive, &Self::Cost, &Self::ArrowState, &Self::LockState, &Self::RewardsContent,
                           &Self::Animation, &Self::ArrowAnimation, &Self::Click>
      DeclareFields;
};

// A card of an EndlessPromotionViewModel, which sells one offer. Create its view before you call its functions.
class EndlessPromotionItemViewModel : public MultipleViewModel<EndlessPromotionItemModel> {
 public:
  using AnimationType = PromotionEndlessItemAnimationType;
  using MultipleViewModel::MultipleViewModel;

  // The card is locked until SetLockState(false) is called.
  void Setup(const OfferData& offer);
  void SetCost(const std::string& cost) { Model().Cost.SetValue(cost); }
  void SetParent(Engine::Rectangle& slot);
  void SetArrowState(int state) { Model().ArrowState.SetValue(state); }
  void SetLockState(bool isLocked) { Model().LockState.SetValue(isLocked); }
  bool IsLocked() const { return Model().LockState.Value() == 1; }
  // Shows the first frame of the clip, and doesn't play it.
  void Pose(AnimationType clip);
  // Returns how many seconds the clip takes.
  float Play(AnimationType clip);

 private:
  void HandleInstanceRelease() override { _rewardItems.Clear(); }
  Engine::Animation& AnimationOf(AnimationType clip) const;

  OfferRewardItems _rewardItems;
};

struct BigEndlessPromotionItemViewModel : EndlessPromotionItemViewModel {
  using EndlessPromotionItemViewModel::EndlessPromotionItemViewModel;
};

struct SmallEndlessPromotionItemViewModel : EndlessPromotionItemViewModel {
  using EndlessPromotionItemViewModel::EndlessPromotionItemViewModel;
};

}  // namespace Zendrik::Game
