// Start steps for developers. They don't run by themselves. To use one, add it to StartOrder in LoadController.cpp.

#include <fmt/format.h>

#include "Engine/Application/Application.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Text.h"
#include "Engine/Interface/ValueWidget.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"
#include "Zendrik.Scripts/Session/Network/SavedSignIn.h"
#include "Zendrik.Scripts/Start/Dialogs/AsyncLoadComponent.h"

namespace Zendrik::Game {

struct UnlockUIStep final : SyncStartStep {
  void Execute(LoadContext&) override {
    UiBlockController::Instance().UnlockUi();
    BackButtonController::BlockBackButton = false;
  }
};

// The dialog in which a developer chooses whether to play online or offline.
struct ServerSelectContainer final : Engine::Component {
  Ref<Engine::Button> Offline, Online, ClearSavesButton;
  Ref<Engine::Toggle> SkipTutor, FpsCounter;
  Ref<Engine::Text> ClearSavesText;

  using Self = ServerSelectContainer;
  static constexpr Members<&Self::Offline, &Self::Online, &Self::ClearSavesButton, &Self::SkipTutor, &Self::FpsCounter,
                           &Self::ClearSavesText>
      DeclareFields{};
};

class FpsCounterLabel final : public Engine::Component {
  void Update() override {
    ++_frames;
    _seconds += Engine::Time::UnscaledDelta();
    if (_seconds < 1) return;
    Owner().Find<Engine::Text>()->SetText(fmt::format("{:.0f} fps", _frames / _seconds));
    _frames = 0;
    _seconds = 0;
  }

  double _frames = 0, _seconds = 0;
};

class DevelopSelectServerStep final : public AsyncStartStep {
 public:
  DevelopSelectServerStep(AssetManagement::LoadModel& loadModel, const UILayerStackManager& layers,
                          PlayerPrefsWrapper& prefs)
      : _dialog(loadModel, "select_server_dialog"), _layers(layers), _prefs(prefs) {}

  Awaiter<> Execute(LoadContext&, CancellationToken) override {
    StaticOptions::SkipOptions.SkipTutorial = true;  // only counts until the developer has chosen
    ServerSelectContainer& dialog = *co_await _dialog.Get();
    ListenToButtons(dialog);
    const bool isOffline = co_await _isOffline.GetAwaiter();  // until the developer has chosen
    if (isOffline) {
      // Nothing reads the address and the port. Offline, only the clock is different: see SetTimeCreatingStep.
      StaticOptions::IsOffline = true;
      StaticOptions::Address = "127.0.0.1";
      StaticOptions::Port = 0;
    }
    _clicks.ClearBindings();
    StaticOptions::SkipOptions.SkipTutorial = dialog.SkipTutor->Value();
    ClearSavesIfServerHasChanged();

    if (dialog.FpsCounter->Value()) {
      Framework::Forget(
          Engine::Assets::Current().Instantiate("FpsCounter", &_layers[UILayerStackType::EmergencyLayer]));
    }
    _dialog.Destroy();
  }

 private:
  void ListenToButtons(ServerSelectContainer& dialog) {
    // Execute waits for _isOffline, and then goes on. The third button leaves the dialog open.
    _clicks.OnClick(dialog.Online, [this] { _isOffline.Complete(false); });
    _clicks.OnClick(dialog.Offline, [this] { _isOffline.Complete(true); });
    _clicks.OnClick(dialog.ClearSavesButton, [this, &dialog] {
      ClearSaves();
      _prefs.DeleteAll();
      dialog.ClearSavesText->SetText("Save cleared");
    });
  }

  // The saved files wouldn't fit the player on the other server.
  void ClearSavesIfServerHasChanged() {
    constexpr std::string_view serverKey = "type_load_server";
    const int server = StaticOptions::IsOffline ? 0 : 1;
    const int lastServer = _prefs.GetInt(serverKey, server);  // the same server if this is the first time
    if (lastServer != server) ClearSaves();
    _prefs.SetInt(serverKey, server);
  }

  static void ClearSaves() {
    Network::FileSystemStorage tokens(Engine::Application::Current().Data());
    ClearSave(tokens);  // signs the player out
    SaveExtension::RemoveDirectory();
  }

  AsyncLoadComponent<ServerSelectContainer> _dialog;
  const UILayerStackManager& _layers;
  PlayerPrefsWrapper& _prefs;
  Framework::Deferred<bool> _isOffline;
  Bindings _clicks;
};

const Register<ServerSelectContainer, FpsCounterLabel> classes;
const Services<UnlockUIStep, DevelopSelectServerStep> services;

}  // namespace Zendrik::Game
