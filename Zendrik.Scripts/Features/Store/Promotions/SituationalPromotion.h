#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Store/OfferViewDescriptions.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentsManager.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class AnalyticsModel;
class IReferralPopup;
class PaymentFacade;
class PopupManager;
class TrophyCongratulationsPopupUIPresenter;
class UICommander;

// Picks the offer for a player who has run short. Where the settings have none, it logs an error and gives null.
class PromotionHelper : public IScopeLoader<SessionInstaller> {
 public:
  explicit PromotionHelper(Shared::IUser& user) : _user(user) {}
  ~PromotionHelper() override;

  const Shared::OfferDescription* GetEnergySituationalPromotionOffer(std::int64_t rate) const;
  // The first that gives so much, or else the last.
  const Shared::OfferDescription* GetSupplySituationalPromotionOffer(std::int64_t requiredResources) const;
  float GetEnergyReferalTimeout() const { return _energy->ReferalCooldownSec; }

  Awaiter<> ScopeLoadAsync(CancellationToken token) override;

 private:
  Shared::IUser& _user;
  Ref<SituationalPromotionViewDescription> _energy, _supply;
};

struct SituationalPromotionModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset RewardIcon, Banner;
  StringReactivePropertyAsset RewardAmount, Cost, Title;
  VoidCommandAsset Buy, Close;

  using Self = SituationalPromotionModel;
  static constexpr Members<&Self::IsActive, &Self::RewardIcon, &Self::Banner, &Self::RewardAmount, &Self::Cost,
                           &Self::Title, &Self::Buy, &Self::Close>
      DeclareFields;
};

// Sells energy or supplies at the moment that they are missed.
class SituationalPromotionViewModel : public BlurSingletonViewModel<SituationalPromotionModel> {
 public:
  SituationalPromotionViewModel(BlurController& blur, UICommander& commander, Shared::IUser& user,
                                PaymentFacade& payments, PromotionHelper& helper, IReferralPopup& referral,
                                PopupManager& popups, AnalyticsModel& analytics,
                                TrophyCongratulationsPopupUIPresenter& trophies);

  // However it is closed; true when that is for a purchase.
  Framework::Event<bool> ClosePopupEvent;

  // Both queue it, and are over when it has had its turn.
  Awaiter<> ShowBuyEnergy(std::int64_t rate);
  Awaiter<> ShowBuyResources(std::int64_t requiredResources);
  // From the queue until it has closed. Trophies wait that long.
  bool IsOfferingResources() const { return _isOfferingResources; }
  Awaiter<> Setup(const Shared::OfferDescription& offer);

  void Hide(Completion completion = {}) override { HideFor(false, std::move(completion)); }

 private:
  void HandleInstanceCreation() override;
  void HandleBackButtonInternal() override { OnCloseClick(); }
  Completion OnShown(const Shared::OfferDescription& offer);
  void OnBuyClick();
  void OnCloseClick();
  void HideFor(bool withPurchase, Completion completion = {});

  UICommander& _commander;
  Shared::IUser& _user;
  PaymentFacade& _payments;
  PromotionHelper& _helper;
  IReferralPopup& _referral;
  PopupManager& _popups;
  AnalyticsModel& _analytics;
  TrophyCongratulationsPopupUIPresenter& _trophies;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  const Shared::OfferDescription* _offer = nullptr;
  std::optional<Awaiter<PurchaseResult>> _purchase;
  bool _isOfferingResources = false;
  double _referralShownAt = 0;
};

}  // namespace Zendrik::Game
