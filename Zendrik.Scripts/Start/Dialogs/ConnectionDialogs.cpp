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

// A small sign at the edge of the screen. It repeats an animation, and disappears only when the animation has reached
// its end. So it never just flashes.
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

// Shows the ConnectionWidget while there is no connection.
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
  // The widget is a small sign that the client isn't connected to the server. Shows it as long as this is so, and hides
  // it otherwise.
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

// The dialog that covers the game while the client makes its last attempt to reconnect. It counts the seconds, and the
// player can't close it.
class ReconnectionDialog final : public SystemDialog {
 public:
  Engine::Signal<> OnTimerEnd;

  static void DeclareFields(Framework::Fields<ReconnectionDialog> fields) {
    using Self = ReconnectionDialog;
    Framework::MembersAfter<SystemDialog, &Self::_options, &Self::_clicksInterceptor, &Self::_timer>()(fields);
  }

 private:
  // Is called when the dialog appears because the connection is lost. Blocks all clicks on the game behind the dialog,
  // and begins to count the seconds until the game reloads.
  void OnShow() override {
    _clicksInterceptor->SetActive(true);
    EnqueueClip(WaitClip);  // the clip that shows that the client is reconnecting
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

  // Shows how many seconds have passed. After the given time it raises OnTimerEnd, and the game then reloads.
  Awaiter<> Count(double seconds) {
    for (double elapsed = 0; elapsed < seconds; elapsed += Engine::Time::UnscaledDelta()) {
      ShowTime(elapsed);
      co_await Engine::NextFrame();
    }
    ShowTime(seconds);
    OnTimerEnd.Raise();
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

// Decides when a lost connection stops the game. At first the player can go on playing, while the client tries to
// reconnect. The ReconnectionDialog is shown after a while, or as soon as the player does something that needs the
// server at once. If the connection hasn't come back when the dialog has counted to its end, the game reloads.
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

  // Begins to watch whether the client is connected, and whether it wants to send something that can't wait.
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

    // Most of what the player does can be sent later. But some messages need the server at once, and without a
    // connection, they stop the game.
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

  // Is called when the client wants to send a message of this type. Without a connection, most messages can wait until
  // it is back, and the game goes on.
  void StopGameIfItCannotWait(std::string_view type) {
    if (_isConnected.Value()) return;

    // Some messages can't wait at all. The player is shown an error, and then the game reloads.
    const bool needsReload = std::ranges::count(_options.ReloadRequiredRequests, type) > 0;
    if (needsReload) {
      _exceptions.Process(NetworkExceptionParameters("Send " + std::string(type) + " while peer disconnected"));
      return;
    }

    // Some other messages need the server at once. For these, the game stops until there is a connection again. It also
    // stops if too many messages are waiting.
    const bool needsConnection = std::ranges::count(_options.ReconnectRequiredRequests, type) > 0;
    const bool areTooManyWaiting = std::cmp_greater(_commands.Count(), _options.RequestsQueueLimit);
    if (needsConnection || areTooManyWaiting) ShowDialog();
  }

  // Loads and shows the dialog that says that the client is reconnecting. If the dialog counts to its end before the
  // connection is back, OnTimerEnd reloads the game.
  Awaiter<> ShowDialogAsync() {
    _shown = co_await _dialog.Get();
    // This pauses the game, but not the services that reconnect to the server.
    _pause = _pauseState.Hold(PauseState::Unscaled);
    _timerEnd = _shown->OnTimerEnd.Listen(On<&ConnectionTimeoutController::OnTimerEnd>(this));
    _shown->Show();
    OnDialogShow.Raise();
  }

  // Hides the dialog, and lets the game go on. If the dialog is still being loaded, it isn't shown any more.
  void HideDialog() {
    _isWanted = false;  // ShowDialog can show it again
    _showing.Stop();    // ends ShowDialogAsync if it is still loading the dialog
    _pause.reset();
    _timerEnd = {};  // the end of the dialog's countdown must not reload the game any more
    if (_shown) _shown->Hide();
  }

  // Called when the client hasn't reconnected in time. Reloads the game.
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
