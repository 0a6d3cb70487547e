#pragma once

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Settings/SettingsWindow.h"

namespace Zendrik::Game {

struct AppClientInfo;
class IConsentSdk;

struct LegacyModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset Id, Version;
  BooleanReactivePropertyAsset IdTooltip, PrivacyOptions;
  VoidCommandAsset Close, TermsClicked, PrivacyClicked, PrivacySettingsClicked, CopyId;

  using Self = LegacyModel;
  static constexpr Members<&Self::IsActive, &Self::Id, &Self::Version, &Self::IdTooltip, &Self::PrivacyOptions,
                           &Self::Close, &Self::TermsClicked, &Self::PrivacyClicked, &Self::PrivacySettingsClicked,
                           &Self::CopyId>
      DeclareFields;
};

// The window that shows the player's id and the version of the game, with links to the terms and the privacy policy.
class LegacyViewModel : public SettingsWindow<LegacyModel> {
 public:
  LegacyViewModel(UICommander& commander, Shared::IUser& user, const AppClientInfo& info, IConsentSdk& consent);

 private:
  void Fill() override;
  void UpdateUserId();
  Awaiter<> ShowPrivacyOptions();

  Shared::IUser& _user;
  const AppClientInfo& _info;
  IConsentSdk& _consent;
  bool _isFormOpen = false;  // the form of the privacy options
  Shared::SharedDataObserver _publicId;
};

}  // namespace Zendrik::Game
