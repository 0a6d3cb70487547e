#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Store/Offers/OfferRewards.h"

namespace Zendrik::Game {

class PaymentFacade;

// What a card of a chain shows.
struct OfferData {
  const Shared::OfferDescription* OfferDescription = nullptr;
  RewardUIDataList RewardsData;
  std::string FormattedCost;
};

// The player is read before the call returns.
Awaiter<std::vector<OfferData>> LoadOffers(Shared::IUser& user, const PaymentFacade& payments,
                                           std::vector<const Shared::OfferDescription*> offers);

// The names of a card's clips. One that moves starts when the card is in its new slot, and leads there from the old
// one.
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
  Int32ReactivePropertyAsset ArrowState;  // by the layout's own enumeration
  Int32ReactivePropertyAsset LockState;   // 1 is locked
  RectTransformReactivePropertyAsset RewardsContent;
  AnimationReactivePropertyAsset Animation, ArrowAnimation;
  VoidCommandAsset Click;

  using Self = EndlessPromotionItemModel;
  static constexpr Members<&Self::IsActive, &Self::Cost, &Self::ArrowState, &Self::LockState, &Self::RewardsContent,
                           &Self::Animation, &Self::ArrowAnimation, &Self::Click>
      DeclareFields;
};

class EndlessPromotionItemViewModel : public MultipleViewModel<EndlessPromotionItemModel> {
 public:
  using AnimationType = PromotionEndlessItemAnimationType;
  using MultipleViewModel::MultipleViewModel;

  // All of these need its view. It is locked until it is told otherwise.
  void Setup(const OfferData& offer);
  void SetCost(const std::string& cost) { Model().Cost.SetValue(cost); }
  void SetParent(Engine::Rectangle& slot);
  void SetArrowState(int state) { Model().ArrowState.SetValue(state); }
  void SetLockState(bool isLocked) { Model().LockState.SetValue(isLocked); }
  bool IsLocked() const { return Model().LockState.Value() == 1; }
  // Shows the first frame of the clip.
  void Pose(AnimationType clip);
  // The seconds that it takes.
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
