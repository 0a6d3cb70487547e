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

// Takes the place of the dialog in which a phone's shop lets the player pay. No real money is paid here: the player
// chooses how the payment should end, for example that it fails.
class LocalShopDialogViewModel : public BlockerSingletonViewModel<LocalShopDialogModel> {
 public:
  enum class Choice { Cancel, Pay, PayLater, Fail };

  explicit LocalShopDialogViewModel(IUIFeedbackContext& feedback) : BlockerSingletonViewModel(feedback) {}

  // Returns Cancel if the player closes the dialog without a choice.
  Awaiter<Choice> Ask(std::string price);
  // Returns when the player has closed the dialog.
  Awaiter<> TellFailure(std::string_view term);

 private:
  void HandleInstanceCreation() override;
  void Choose(Choice choice);

  Choice _choice = Choice::Cancel;
};

}  // namespace Zendrik::Game
