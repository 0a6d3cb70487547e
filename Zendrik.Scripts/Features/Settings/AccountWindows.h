#pragma once

#include "Zendrik.Scripts/Features/Settings/SettingsWindow.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipRewardUpdater.h"

namespace Zendrik::Game {

class FacebookSocialFacade;

struct DeleteAccountModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  VoidCommandAsset Close, Success;

  using Self = DeleteAccountModel;
  static constexpr Members<&Self::IsActive, &Self::Close, &Self::Success> DeclareFields;
};

// A window that says how players can have their account deleted. It doesn't delete anything itself.
class DeleteAccountViewModel : public SettingsWindow<DeleteAccountModel> {
 public:
  explicit DeleteAccountViewModel(UICommander& commander) : SettingsWindow(commander) {}

 private:
  void Fill() override;
};

struct AccountManageModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  TooltipInstancerReactivePropertyAsset FacebookTooltip;
  Int32ReactivePropertyAsset FacebookConnectionState;
  BooleanReactivePropertyAsset InteractableFacebookSync;
  VoidCommandAsset Facebook, Delete, Close;

  using Self = AccountManageModel;
  static constexpr Members<&Self::IsActive, &Self::FacebookTooltip, &Self::FacebookConnectionState,
                           &Self::InteractableFacebookSync, &Self::Facebook, &Self::Delete, &Self::Close>
      DeclareFields;
};

// The window in which the player connects the game with a social network, or learns how to delete the account.
class AccountManageViewModel : public SettingsWindow<AccountManageModel> {
 public:
  AccountManageViewModel(UICommander& commander, DeleteAccountViewModel& deletion, FacebookSocialFacade& social)
      : SettingsWindow(commander), _deletion(deletion), _social(social) {}

 private:
  void Fill() override;
  void SetInstanceIsActive(bool isActive) override;
  Awaiter<> FollowSocialNetwork();

  DeleteAccountViewModel& _deletion;
  FacebookSocialFacade& _social;
  TooltipRewardUpdater _rewardTooltip{Model().FacebookTooltip};
};

}  // namespace Zendrik::Game
