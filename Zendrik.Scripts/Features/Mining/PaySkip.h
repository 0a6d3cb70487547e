#pragma once

#include "Zendrik.Scripts/Features/Mining/AfkMiningData.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/World/Cameras/RaycastLockers.h"

namespace Zendrik::Game {

class PaymentFacade;

struct PaySkipTimeAFKModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset Price, Description;
  VoidCommandAsset Close, SuccessBuy;

  using Self = PaySkipTimeAFKModel;
  static constexpr Members<&Self::IsActive, &Self::Price, &Self::Description, &Self::Close, &Self::SuccessBuy>
      DeclareFields{};
};

// Sells a skip when the free one is used up.
class PaySkipTimeAFKViewModel : public BlurSingletonViewModel<PaySkipTimeAFKModel>, public ILegacyPhysicRaycastLocker {
 public:
  PaySkipTimeAFKViewModel(BlurController& blur, Shared::IUser& user, IAfkMiningData& mining, AFKPaymentService& offers,
                          PaymentFacade& payments);

  // The skip that was bought has arrived while it is shown. One that comes later stays the player's to use.
  Framework::Event<> OnSuccessfulBuy;

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  void HandleInstanceCreation() override;
  Awaiter<> Buy();
  Awaiter<> ShowPrice();
  void OnProductPurchased();

  Shared::IUser& _user;
  IAfkMiningData& _mining;
  AFKPaymentService& _offers;
  PaymentFacade& _payments;
  bool _isPaying = false;
};

}  // namespace Zendrik::Game
