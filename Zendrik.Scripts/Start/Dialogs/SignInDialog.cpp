/*
 * Lets the player pick a sign-in method on a panel over the loading screen and hands the choice to
 * AuthorizationSelectorModel. The model's IsEnabled drives the panel: true loads it, connects its
 * buttons and hides the progress bar, and false removes it and brings the bar back. A click only
 * stores the selected type in the model, so the panel stays until IsEnabled changes or the
 * controller is deactivated. A separate window at the end of the code merely hides itself on
 * either of its two commands.
 */
#include "Engine/Interface/Button.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/SignIn/AuthorizationSelectorModel.h"
#include "Orvane.Tools/Controllers/Controllers.h"
#include "Zendrik.Scripts/Start/Dialogs/AsyncLoadComponent.h"
#include "Zendrik.Scripts/Start/Loading/LoadingScreenViewModel.h"

namespace Zendrik::Game {

struct SelectAuthorizationContainer final : Engine::Component {
  Ref<Engine::Button> FbButton, GuestButton, GooglePlayButton, GameServicesButton, OrvaneIdButton;

  using Self = SelectAuthorizationContainer;
  static constexpr Members<&Self::FbButton, &Self::GuestButton, &Self::GooglePlayButton, &Self::GameServicesButton,
                           &Self::OrvaneIdButton>
      DeclareFields{};
};

// While the player chooses how to sign in, the buttons replace the progress bar of the loading screen.
class SelectAuthorizationFieldController final : public Tools::IController, public Service {
 public:
  SelectAuthorizationFieldController(AssetManagement::LoadModel& loadModel, LoadingScreenViewModel& loadingScreen,
                                     Network::AuthorizationSelectorModel& model)
      : _panel(loadModel, "AuthorizationPanel"), _loadingScreen(loadingScreen), _model(model) {}

  // IsEnabled is true while the client waits for the player to choose how to sign in.
  void Activate() override {
    _enabled.Follow(_model.IsEnabled(), [this](bool isEnabled) {
      if (isEnabled) {
        Framework::Forget(Open());
      } else {
        Close();
      }
    });
  }
  void Deactivate() override {
    // Stops following the model before closing, so that a change of IsEnabled can't open the panel
    // again afterwards.
    _enabled.ClearBindings();
    Close();
  }

 private:
  // The player chooses here how to sign in.
  Awaiter<> Open() {
    using enum Network::SocialType;
    // The progress bar stays visible during this wait and is hidden only once the buttons are
    // ready.
    const SelectAuthorizationContainer& panel = *co_await _panel.Get();
    Offer(panel.GuestButton, Guest, "Guest auth");
    Offer(panel.GameServicesButton, GameCenter, "game service auth");
    Offer(panel.GooglePlayButton, GooglePlay, "google play auth");
    Offer(panel.OrvaneIdButton, OrvaneId, "OrvaneId auth");
    Offer(panel.FbButton, Facebook, "Fb auth");
    _loadingScreen.HideProgress();
  }

  void Offer(const Ref<Engine::Button>& button, Network::SocialType type, const char* logLine) {
    // A method that the model doesn't offer has its whole button object switched off, not just its
    // click. The click is connected in either case.
    button->Owner().SetActive(_model.IsSocialAuthorizationAvailable(type));
    _clicks.OnClick(button, [this, type, logLine] {
      Engine::Logger::Log(logLine);
      _model.SetSelected(type);
    });
  }

  void Close() {
    // Deactivate also calls this when the panel was never requested or is already closed.
    // Returning here keeps it from showing the progress bar without a matching HideProgress.
    if (!_panel.IsRequested()) return;
    _clicks.ClearBindings();
    _panel.Destroy();
    _loadingScreen.ShowProgress();
  }

  AsyncLoadComponent<SelectAuthorizationContainer> _panel;
  LoadingScreenViewModel& _loadingScreen;
  Network::AuthorizationSelectorModel& _model;
  // Kept apart because they end at different times: _clicks is cleared at each closing of the
  // panel, while _enabled has to last until Deactivate so that the panel can open again.
  Bindings _enabled, _clicks;
};

struct AuthWindowModel : ModelAsset {
  StringReactivePropertyAsset Username;
  BooleanReactivePropertyAsset IsActive;
  VoidCommandAsset GuestLogin, FbLogin;

  using Self = AuthWindowModel;
  static constexpr Members<&Self::Username, &Self::IsActive, &Self::GuestLogin, &Self::FbLogin> DeclareFields;
};

// Doesn't sign anybody in: both buttons only close the window.
class AuthScreenViewModel final : public SingletonViewModel<AuthWindowModel> {
  void HandleInstanceCreation() override {
    OnCommand(Model().FbLogin, [this] { HideInstantly(); });
    OnCommand(Model().GuestLogin, [this] { HideInstantly(); });
  }
  bool ReleaseInstanceOnHide() const override { return true; }
};

const Register<SelectAuthorizationContainer> classes;
const Services<SelectAuthorizationFieldController, AuthScreenViewModel> services;

}  // namespace Zendrik::Game
