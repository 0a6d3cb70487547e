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

LegacyViewModel::LegacyViewModel(UICommander& commander, Shared::IUser& user, const AppClientInfo& info,
                                 IConsentSdk& consent)
    : SettingsWindow(commander), _user(user), _info(info), _consent(consent), _publicId(user.PublicId(), [this] {
        UpdateUserId();
      }) {}

void LegacyViewModel::Hide(Completion completion) {
  if (!_isFormOpen) SettingsWindow::Hide(std::move(completion));
}

void LegacyViewModel::Fill() {
  using Engine::Application;
  UpdateUserId();
  Model().Version.SetValue(_info.Version);
  Model().PrivacyOptions.SetValue(_info.GdprData.UserNeedConsent);
  OnCommand(Model().TermsClicked,
            [this] { Application::Current().OpenUrl(_info.SettingsConstants.TermsOfServiceUrl); });
  OnCommand(Model().PrivacyClicked, [this] { Application::Current().OpenUrl(_info.SettingsConstants.PrivacyUrl); });
  OnCommand(Model().PrivacySettingsClicked, [this] { Forget(ShowPrivacyOptions()); });
  OnCommand(Model().CopyId, [this] {
    Model().IdTooltip.SetValue(false);
    Model().IdTooltip.SetValue(true);
    Application::Current().CopyToClipboard(Model().Id);
  });
}

void LegacyViewModel::UpdateUserId() {
  Model().IdTooltip.SetValue(false);
  Model().Id.SetValue(std::to_string(_user.PublicId().Value()));
}

Awaiter<> LegacyViewModel::ShowPrivacyOptions() {
  if (!_info.IsMobile()) co_return Engine::Logger::Log("The privacy settings are skipped on this platform", "client");
  if (std::exchange(_isFormOpen, true)) co_return;
  if (const IConsentSdk::Failure failure = co_await _consent.ShowPrivacyOptionsForm()) {
    Engine::Logger::LogError("Error ShowPrivacyOptionsForm: " + *failure, "client");
  }
  _isFormOpen = false;
}

}  // namespace Zendrik::Game
