#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

struct LocalShopDialogModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, HasFailed;
  StringReactivePropertyAsset Price, Failure;
  VoidCommandAsset Pay, PayLater, Fail, Cancel;

  using Self = LocalShopDialogModel;
  static constexpr Members<&Self::IsActive, &Self::HasFailed, &Self::Price, &Self::Failure, &Self::Pay, &Self::PayLater,
                           &Self::Fail, &Self::Cancel>
      DeclareFields;
};

// The dialog of the stand-in for the device's shop. It takes no money, and asks how the payment is to go.
class LocalShopDialogViewModel : public BlockerSingletonViewModel<LocalShopDialogModel> {
 public:
  enum class Choice { Cancel, Pay, PayLater, Fail };

  explicit LocalShopDialogViewModel(IUIFeedbackContext& feedback) : BlockerSingletonViewModel(feedback) {}

  // To close it in any other way is to cancel.
  Awaiter<Choice> Ask(std::string price);
  // Until the player has read it.
  Awaiter<> TellFailure(std::string_view term);

 private:
  void HandleInstanceCreation() override;
  void Choose(Choice choice);

  Choice _choice = Choice::Cancel;
};

}  // namespace Zendrik::Game
