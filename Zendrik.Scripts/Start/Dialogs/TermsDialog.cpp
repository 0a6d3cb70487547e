/*
 * Holds up the start until the player has accepted the license agreement, and remembers this in
 * the preferences so that later starts skip the dialog. Execute shows the dialog in place of the
 * loading progress and waits for _accepted, which only OkButton completes. After that it restores
 * the progress, saves the answer and destroys the dialog once it has had time to disappear.
 */
#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"
#include "Zendrik.Scripts/Start/Dialogs/AsyncLoadComponent.h"
#include "Zendrik.Scripts/Start/Dialogs/SystemDialog.h"
#include "Zendrik.Scripts/Start/Loading/LoadingScreenViewModel.h"

namespace Zendrik::Game {

// Only its button closes this dialog: the back key and the background do nothing.
class LicenseAgreementDialogContainer final : public SystemDialog {
 public:
  Ref<Engine::Button> OkButton, PrivacyButton, TermsButton;

  using Self = LicenseAgreementDialogContainer;
  static constexpr Framework::MembersAfter<SystemDialog, &Self::OkButton, &Self::PrivacyButton, &Self::TermsButton>
      DeclareFields{};

 private:
  void OnBackgroundClick() override {}
};

class ShowLicenseAgreementDialogStep final : public AsyncStartStep {
 public:
  ShowLicenseAgreementDialogStep(AssetManagement::LoadModel& loadModel, const AppClientInfo& info,
                                 PlayerPrefsWrapper& preferences, LoadingScreenViewModel& loadingScreen)
      : _dialog(loadModel, "license_agreement_dialog"),
        _pages(info.SettingsConstants),
        _preferences(preferences),
        _loadingScreen(loadingScreen) {}

  Awaiter<> Execute(LoadContext&, CancellationToken) override {
    constexpr std::string_view acceptedKey = "license_agreement_accepted";
    // Only the presence of the key counts, not its value.
    if (_preferences.HasKey(acceptedKey)) co_return;  // at an earlier start

    LicenseAgreementDialogContainer& dialog = *co_await _dialog.Get();
    // The two links leave _accepted alone, so the dialog stays open and the player can read both
    // pages before accepting.
    _clicks.OnClick(dialog.PrivacyButton, [this] { Engine::Application::Current().OpenUrl(_pages.PrivacyUrl); });
    _clicks.OnClick(dialog.TermsButton, [this] { Engine::Application::Current().OpenUrl(_pages.TermsOfServiceUrl); });
    _clicks.OnClick(dialog.OkButton, [this] { _accepted.Complete(); });

    // Nothing is loaded while the player reads, so there is no progress to show.
    _loadingScreen.HideProgress();
    dialog.Show();
    co_await _accepted.GetAwaiter();

    // The dialog remains visible for a moment after Hide, and a second press of OkButton would
    // otherwise complete _accepted again.
    _clicks.ClearBindings();
    dialog.Hide();
    _loadingScreen.ShowProgress();
    // Stored only after the acceptance, so a player who quits with the dialog open is asked again
    // at the next start.
    _preferences.SetBool(acceptedKey, true);
    _preferences.Save();
    // Hide only starts the closing clip and deactivates the dialog 0.1 seconds after its end, so
    // this fixed wait covers clips of up to about 0.9 seconds.
    co_await Engine::Seconds(1);  // until the dialog has disappeared
    _dialog.Destroy();
  }

 private:
  AsyncLoadComponent<LicenseAgreementDialogContainer> _dialog;
  // Only a reference, so the constants have to outlive this step.
  const SettingsConstants& _pages;
  PlayerPrefsWrapper& _preferences;
  LoadingScreenViewModel& _loadingScreen;
  Framework::Deferred<> _accepted;
  Bindings _clicks;
};

const Register<LicenseAgreementDialogContainer> classes;
const Services<ShowLicenseAgreementDialogStep> services;

}  // namespace Zendrik::Game
