#include "Zendrik.Scripts/Features/Settings/LegalWindow.h"

#include "Engine/Application/Application.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Sdks/ConsentSdk.h"

namespace Zendrik::Game {
namespace {

const Services<LegacyViewModel> services;

}  // namespace

// If the server gives the player an id only later, `_publicId` calls UpdateUserId when it has come.
LegacyViewModel::LegacyViewModel(UICommander& commander, Shared::IUser& user, const AppClientInfo& info,
                                 IConsentSdk& consent)
    : SettingsWindow(commander),
      _user(user),
      _info(info),
      _consent(consent),
      _publicId(user.PublicId(), std::bind_front(&LegacyViewModel::UpdateUserId, this)) {}

void LegacyViewModel::Fill() {
  using Engine::Application;
  _isFormOpen = false;  // or the form for the privacy settings couldn't be opened again if it has never answered
  UpdateUserId();
  Model().Version.SetValue(_info.Version);
  Model().PrivacyOptions.SetValue(_info.GdprData.UserNeedConsent);
  OnCommand(Model().TermsClicked,
            [this] { Application::Current().OpenUrl(_info.SettingsConstants.TermsOfServiceUrl); });
  OnCommand(Model().PrivacyClicked, [this] { Application::Current().OpenUrl(_info.SettingsConstants.PrivacyUrl); });
  OnCommand(Model().PrivacySettingsClicked, [this] { Forget(ShowPrivacyOptions()); });
  OnCommand(Model().CopyId, [this] {
    // The tooltip says that the id was copied. It may still be shown, so hide it first, to let it appear again.
    Model().IdTooltip.SetValue(false);
    Model().IdTooltip.SetValue(true);
    Application::Current().CopyToClipboard(Model().Id);
  });
}

// The tooltip that says "copied" is hidden, because it was about the old id.
void LegacyViewModel::UpdateUserId() {
  Model().IdTooltip.SetValue(false);
  Model().Id.SetValue(std::to_string(_user.PublicId().Value()));
}

// Opens the form in which the player decides about the use of their data.
Awaiter<> LegacyViewModel::ShowPrivacyOptions() {
  if (!_info.IsMobile()) {
    Engine::Logger::Log("The privacy settings are skipped on this platform", "client");
    co_return;
  }
  if (_isFormOpen) co_return;
  _isFormOpen = true;
  const IConsentSdk::Failure failure = co_await _consent.ShowPrivacyOptionsForm();
  if (failure) Engine::Logger::LogError("Error ShowPrivacyOptionsForm: " + *failure, "client");
  _isFormOpen = false;
}

}  // namespace Zendrik::Game
