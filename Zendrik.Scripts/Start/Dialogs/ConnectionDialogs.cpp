// What the player sees when the connection to the server is lost: a small widget at once, and a dialog if the
// connection doesn't come back soon.

#include <cmath>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Text.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Network/Options/NetworkOptions.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Tools/Controllers/Controllers.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/Scopes/GamePauseStateProvider.h"
#include "Zendrik.Scripts/Start/Dialogs/AsyncLoadComponent.h"
#include "Zendrik.Scripts/Start/Dialogs/SystemDialog.h"

namespace Zendrik::Game {

// This small sign disappears only when its animation has reached its end, so that it never just flashes.
class ConnectionWidget final : public Engine::Component {
 public:
  void Show() {
    _hideIsWaiting = false;
    Owner().SetActive(true);
    _animation->Play();
  }
  void Hide() { _hideIsWaiting = true; }

  static void DeclareFields(Framework::Fields<ConnectionWidget> fields) {
    fields("Animation", &ConnectionWidget::_animation);
  }
  static void DeclareMethods(Engine::Methods<ConnectionWidget> methods) {
    methods("OnAnimationFinish", &ConnectionWidget::OnAnimationFinish);
  }

 private:
  // The clip calls this whenever it reaches its end.
  void OnAnimationFinish() {
    if (!_hideIsWaiting) return;
    _hideIsWaiting = false;
    Owner().SetActive(false);
  }

  Ref<Engine::Animation> _animation;
  bool _hideIsWaiting = false;
};

class CheckConnectionController final : public Tools::IController, public Service {
 public:
  CheckConnectionController(AssetManagement::LoadModel& loadModel, const Network::NetworkModel& network)
      : _widget(loadModel, "connection_widget"), _isConnected(network.UserPeer.IsConnected()) {}

  void Activate() override {
    _bindings.Listen(_isConnected.Changed, [this](bool, bool isConnected) {
      // The widget is loaded when the connection is lost for the first time. Before that, there is nothing to hide.
      if (!isConnected || _widget.IsRequested()) Framework::Forget(Refresh());
    });
  }
  void Deactivate() override {
    _bindings.ClearBindings();
    _widget.Destroy();
  }

 private:
  // A small sign on the screen says that the connection is lost.
  Awaiter<> Refresh() {
    ConnectionWidget& widget = *co_await _widget.Get();
    if (_isConnected.Value()) {
      widget.Hide();
    } else {
      widget.Show();
    }
  }

  AsyncLoadComponent<ConnectionWidget> _widget;
  const Tools::Property<bool>& _isConnected;
  Bindings _bindings;
};

// Covers the game while the client makes its last attempt to reconnect. The player can't close it.
class ReconnectionDialog final : public SystemDialog {
 public:
  Engine::Signal<> OnTimerEnd;

  static void DeclareFields(Framework::Fields<ReconnectionDialog> fields) {
    using Self = ReconnectionDialog;
    Framework::MembersAfter<SystemDialog, &Self::_options, &Self::_clicksInterceptor, &Self::_timer>()(fields);
  }

 private:
  void OnShow() override {
    _clicksInterceptor->SetActive(true);  // covers the screen, so that nothing else can be pressed
    EnqueueClip(WaitClip);                // the clip that shows that the client is reconnecting
    const double secondsUntilReload = _options->ReloadGameTimeoutSec;
    _counter = StartRoutine(Count(secondsUntilReload));

    // Developers want to know how often connections are lost.
    Engine::Logger::SendCrashReport(
        std::make_exception_ptr(Framework::Error("Connection issues. Show Reconnection Dialog.")));
  }
  void OnHide() override {
    _counter.Stop();
    _clicksInterceptor->SetActive(false);
  }
  void OnConfirmClick() override {}
  void OnBackgroundClick() override {}

  Awaiter<> Count(double seconds) {
    for (double elapsed = 0; elapsed < seconds; elapsed += Engine::Time::UnscaledDelta()) {
      ShowTime(elapsed);
      co_await Engine::NextFrame();
    }
    ShowTime(seconds);
    OnTimerEnd.Raise();  // the game then reloads
  }

  void ShowTime(double seconds) const {
    _timer->SetText(
        Engine::Localization::Translate("exception_dialog_timer", {{"TIME", std::to_string(std::lround(seconds))}}));
  }

  static constexpr std::size_t WaitClip = 1;  // repeats as long as the dialog is shown

  Ref<Network::ReconnectionDialogOptions> _options;
  Ref<Engine::Object> _clicksInterceptor;
  Ref<Engine::Text> _timer;
  Engine::Routine _counter;
};

// At first, the player can go on playing without a connection. The ReconnectionDialog is shown after a while, or as
// soon as the player does something that needs the server at once.
class ConnectionTimeoutController final : public Tools::IController,
                                          public IConnectionTimeoutController,
                                          public Service {
 public:
  ConnectionTimeoutController(const Network::NetworkModel& network, ExceptionsModel& exceptions,
                              AssetManagement::LoadModel& loadModel, Framework::Timers& timers,
                              ILobbyReloadController& lobby, const CommandManagerModel& commands,
                              GamePauseStateProvider& pauseState)
      : _isConnected(network.UserPeer.IsConnected()),
        _options(network.RequestsModel),
        _exceptions(exceptions),
        _timers(timers),
        _lobby(lobby),
        _commands(commands),
        _pauseState(pauseState),
        _dialog(loadModel, "reconnection_dialog") {}

  void Activate() override {
    // The dialog is shown only some time after the connection was lost, because the client may soon have reconnected.
    _bindings.Listen(_isConnected.Changed, [this](bool /*wasConnected*/, bool isConnected) {
      _timeout.Stop();
      if (isConnected) {
        HideDialog();
      } else {
        _timeout.Start(ShowDialogAfterTimeout());
      }
    });

    // Some messages need an answer at once, such as a new name. Without a connection, the game stops for them.
    _bindings.Listen(_commands.Added(),
                     [this](const Shared::UserMessage& message) { StopGameIfItCannotWait(message.Type()); });
  }

  void Deactivate() override {
    _bindings.ClearBindings();
    _timeout.Stop();
    HideDialog();
    _dialog.Destroy();
  }

  void ShowDialog() override {
    if (_isWanted) return;  // it is shown already, or still being loaded
    _isWanted = true;
    _showing.Start(ShowDialogAsync());
  }

 private:
  Awaiter<> ShowDialogAfterTimeout() {
    co_await _timers.StartTimer(_timers.Now() + _options.ReconnectionTimeoutMs);
    ShowDialog();
  }

  // Most messages can wait until the connection is back.
  void StopGameIfItCannotWait(std::string_view type) {
    if (_isConnected.Value()) return;

    // Messages in ReloadRequiredRequests can't wait at all: after an error dialog, the game reloads.
    const bool needsReload = std::ranges::count(_options.ReloadRequiredRequests, type) > 0;
    if (needsReload) {
      _exceptions.Process(NetworkExceptionParameters("Send " + std::string(type) + " while peer disconnected"));
      return;
    }

    // For some others, the game only stops until there is a connection again.
    const bool needsConnection = std::ranges::count(_options.ReconnectRequiredRequests, type) > 0;
    const bool areTooManyWaiting = std::cmp_greater(_commands.Count(), _options.RequestsQueueLimit);
    if (needsConnection || areTooManyWaiting) ShowDialog();
  }

  Awaiter<> ShowDialogAsync() {
    _shown = co_await _dialog.Get();
    // This pauses the game, but not the services that reconnect to the server.
    _pause = _pauseState.Hold(PauseState::Unscaled);
    _timerEnd = _shown->OnTimerEnd.Listen(On<&ConnectionTimeoutController::OnTimerEnd>(this));
    _shown->Show();
    OnDialogShow.Raise();
  }

  void HideDialog() {
    _isWanted = false;  // ShowDialog can show it again
    _showing.Stop();    // ends ShowDialogAsync if it is still loading the dialog
    _pause.reset();
    _timerEnd = {};  // the end of the dialog's countdown must not reload the game any more
    if (_shown) _shown->Hide();
  }

  // Called when the client hasn't reconnected in time.
  void OnTimerEnd() {
    HideDialog();
    _dialog.Destroy();
    _lobby.Reload();
  }

  const Tools::Property<bool>& _isConnected;
  const Network::NetworkOptions& _options;
  ExceptionsModel& _exceptions;
  Framework::Timers& _timers;
  ILobbyReloadController& _lobby;
  const CommandManagerModel& _commands;
  GamePauseStateProvider& _pauseState;
  AsyncLoadComponent<ReconnectionDialog> _dialog;
  Ref<ReconnectionDialog> _shown;
  bool _isWanted = false;  // true from ShowDialog to HideDialog, also while the dialog is being loaded
  GamePauseStateProvider::Pause _pause;
  Subscription _timerEnd;
  Bindings _bindings;
  Framework::Tasks _timeout, _showing;
};

const Register<ConnectionWidget, ReconnectionDialog> classes;
const Services<CheckConnectionController, ConnectionTimeoutController> services;

}  // namespace Zendrik::Game
