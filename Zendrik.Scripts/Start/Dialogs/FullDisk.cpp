/*
 * Shows a message dialog whenever the application's preferences raise Refused. Start subscribes to
 * that event, each event gets the dialog, fills in its texts and shows it, and Dispose ends both.
 */
#include "Engine/Application/Application.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Start/Dialogs/AsyncLoadComponent.h"
#include "Zendrik.Scripts/Start/Dialogs/SystemDialog.h"

namespace Zendrik::Game {

// Tells the player if a small file can't be written to the disk. The game goes on all the same.
class FullDiskController final : public IStartable, public IDisposable {
 public:
  explicit FullDiskController(AssetManagement::LoadModel& loadModel) : _dialog(loadModel, "system_message_dialog") {}

  void Start() override {
    _refused = Engine::Application::Current().Preferences().Refused.Listen(
        Framework::On<&FullDiskController::OnRefused>(this));
  }
  void Dispose() override {
    // The subscription ends first, so that no later event asks for the dialog once it is
    // destroyed.
    _refused = {};
    _dialog.Destroy();
  }

 private:
  void OnRefused() { Framework::Forget(Tell()); }
  Awaiter<> Tell() {
    SystemMessageDialog& dialog = *co_await _dialog.Get();
    dialog.SetTerm(ExceptionDialogConstants::HeaderTerm, ExceptionDialogConstants::NotStoredTerm, "settings_ok");
    // Does nothing if the dialog is still shown after an earlier event, so repeated events don't
    // replay its clip.
    dialog.Show();
  }

  AsyncLoadComponent<SystemMessageDialog> _dialog;
  Framework::Subscription _refused;
};

const Services<FullDiskController> services;

}  // namespace Zendrik::Game
