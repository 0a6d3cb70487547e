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

// Lets the player buy a skip. With it, they get at once what the mine produces in several hours.
class PaySkipTimeAFKViewModel : public BlurSingletonViewModel<PaySkipTimeAFKModel>, public ILegacyPhysicRaycastLocker {
 public:
  PaySkipTimeAFKViewModel(BlurController& blur, Shared::IUser& user, IAfkMiningData& mining, AFKPaymentService& offers,
                          PaymentFacade& payments);

  // Raised when the player gets the skip that they have bought, if this screen is still open. If it isn't, they can use
  // the skip later.
  Framework::Event<> OnSuccessfulBuy;

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  void HandleInstanceCreation() override;
  void Buy() const;
  Awaiter<> ShowPrice();
  void OnProductPurchased();

  Shared::IUser& _user;
  IAfkMiningData& _mining;
  AFKPaymentService& _offers;
  PaymentFacade& _payments;
};

}  // namespace Zendrik::Game
