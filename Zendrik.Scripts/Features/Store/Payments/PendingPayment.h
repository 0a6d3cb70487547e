#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

struct PendingPaymentModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  VoidCommandAsset Close;

  using Self = PendingPaymentModel;
  static constexpr Members<&Self::IsActive, &Self::Close> DeclareFields;
};

// Tells that the shop has taken the order, and that the goods come once it is paid.
class PendingPaymentViewModel : public BlurSingletonViewModel<PendingPaymentModel> {
 public:
  explicit PendingPaymentViewModel(BlurController& blur) : BlurSingletonViewModel(blur) {}

 private:
  void HandleInstanceCreation() override;
};

}  // namespace Zendrik::Game
