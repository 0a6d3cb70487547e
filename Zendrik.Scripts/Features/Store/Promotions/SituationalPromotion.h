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

// Chooses what to offer to a player who has run out of energy or supplies. The functions return null if the player
// can't have any of the offers that the settings name for this.
class PromotionHelper : public IScopeLoader<SessionInstaller> {
 public:
  explicit PromotionHelper(Shared::IUser& user) : _user(user) {}
  ~PromotionHelper() override;

  // `rate` is the player's bet.
  const Shared::OfferDescription* GetEnergySituationalPromotionOffer(std::int64_t rate) const;
  // Returns the smallest offer that gives at least this many supplies. If none does, returns the largest.
  const Shared::OfferDescription* GetSupplySituationalPromotionOffer(std::int64_t requiredResources) const;
  // Returns the least number of seconds between two popups that ask the player to invite friends.
  float GetEnergyReferalTimeout() const { return _energy->ReferalCooldownSec; }

  Awaiter<> ScopeLoadAsync(CancellationToken token) override;

 private:
  const Shared::OfferDescription* FindOffered(const std::string& id) const;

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

// The window that sells energy or supplies at the moment when the player has run out of them.
class SituationalPromotionViewModel : public BlurSingletonViewModel<SituationalPromotionModel> {
 public:
  SituationalPromotionViewModel(BlurController& blur, UICommander& commander, Shared::IUser& user,
                                PaymentFacade& payments, PromotionHelper& helper, IReferralPopup& referral,
                                PopupManager& popups, AnalyticsModel& analytics,
                                TrophyCongratulationsPopupUIPresenter& trophies);

  // The value is true if the player has bought the offer.
  Framework::Event<bool> ClosePopupEvent;

  // Queues the window as a popup, and returns when the player has closed it. `rate` is the player's bet.
  Awaiter<> ShowBuyEnergy(std::int64_t rate);
  // `requiredResources` is how many supplies the player is short of.
  Awaiter<> ShowBuyResources(std::int64_t requiredResources);
  // Returns true from when ShowBuyResources has queued the window until the window is closed.
  bool IsOfferingResources() const { return _isOfferingResources; }
  Awaiter<> Setup(const Shared::OfferDescription& offer);

  void Hide(Completion completion = {}) override { HideFor(false, std::move(completion)); }

 private:
  void HandleInstanceCreation() override;
  void HandleBackButtonInternal() override { OnCloseClick(); }
  Awaiter<> QueueOfferOfResources(const Shared::OfferDescription& offer);
  void FillBeforeOpening(const Shared::OfferDescription& offer);
  void OnOpened(const Shared::OfferDescription& offer);
  void OnBuyClick();
  void OnCloseClick();
  void TryShowReferral();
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
  double _referralShownAt = 0;  // when the player was last asked to invite friends, in Engine::Time
};

}  // namespace Zendrik::Game
