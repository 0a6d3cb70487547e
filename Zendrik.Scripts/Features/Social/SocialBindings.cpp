#include "Zendrik.Scripts/Features/Social/SocialBindings.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Network/SignIn/AccountCommands.h"
#include "Orvane.Local.Network/SignIn/NetworkAuthModel.h"
#include "Orvane.Local.Network/SignIn/TokenCommands.h"
#include "Orvane.Tools/Awaiting/AwaitComponent.h"
#include "Zendrik.Scripts/Interface/Dialogs/UniversalConfirmPopup.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"

namespace Zendrik::Game {
namespace {

using Network::SocialType;

// Asks the account service with which social accounts the player's account is connected. The game can be played without
// the answer, so its start waits only for the first three attempts.
class LoadBindingsController final : public ILoadBindingsController, public IDisposable {
 public:
  LoadBindingsController(Network::NetworkAuthModel& auth, SocialBindingModel& bindings)
      : _auth(auth), _bindings(bindings) {}

  // The start of the game waits for the returned task.
  Awaiter<> Load(CancellationToken token) override {
    Forget(Ask(std::move(token)));
    return _waitIsOver.GetAwaiter();
  }
  void Dispose() override { _waiter.Dispose(); }

 private:
  static constexpr int AttemptsWaitedFor = 3;

  // Asks each second with which social accounts the player's account is connected (its bindings), until there is an
  // answer or the player isn't signed in anymore.
  Awaiter<> Ask(CancellationToken token) {
    for (int attempt = 1; _auth.Token().Value(); ++attempt) {
      // If the session ends during this wait, `_waiter` ends the wait, and nothing below happens anymore.
      const Network::GetBindingsResult result = co_await _waiter.Create(_auth.GetBindings(_auth.Token().Value()->Key));
      if (result.IsRight()) {
        for (const auto& [type, id] : result.AsRight()) _bindings.SetBindUserId(type, id);
        _bindings.IsLoaded.SetValue(true);
        break;
      }
      Engine::Logger::LogWarning("get bindings result failed: " + result.AsLeft());

      // After some attempts, let the game start without the answer.
      if (attempt == AttemptsWaitedFor) _waitIsOver.Complete();
      co_await Engine::UnscaledSeconds(1, token);
    }
    _waitIsOver.Complete();  // changes nothing if it was already called above
  }

  Network::NetworkAuthModel& _auth;
  SocialBindingModel& _bindings;
  Framework::Deferred<> _waitIsOver;
  Tools::AwaitComponent _waiter;
};

// Connects ("binds") the player's account with a social account, as soon as the player has signed in there. If one of
// the two is already connected with another account, asks the player whether to load the game that belongs to the
// social account.
class SyncBindingsController final : public IScopeStarter<SessionInstaller>, public IDisposable, Bindings {
 public:
  SyncBindingsController(Network::NetworkModel& network, SocialServiceModel& social, SocialBindingModel& bindings,
                         ILobbyReloadController& lobby, UniversalConfirmPopupFacade& confirm)
      : _network(network),
        _auth(network.AuthModel),
        _social(social),
        _bindings(bindings),
        _lobby(lobby),
        _confirm(confirm) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (const SocialType type : _social.AvailableSocials()) {
      Follow(_social.GetAuthorization(type), [this, type](const SocialServiceModel::Authorization& authorization) {
        if (authorization) StartTask(Sync(type));
      });
    }
    co_return;
  }
  void Dispose() override {
    ClearBindings();
    _waiter.Dispose();
  }

 private:
  // Called when the player has signed in at a social network, and also at the beginning of the session if they are
  // signed in: the game may have been loaded anew before their sign-in was dealt with.
  Awaiter<> Sync(SocialType type) {
    // Wait until it is known how the accounts are connected, and until an earlier sign-in has been dealt with.
    while (!_bindings.IsLoaded.Value() || _waiter.IsAwaiting()) co_await Engine::NextFrame();
    const SocialServiceModel::Authorization authorization = _social.GetAuthorization(type).Value();
    if (!authorization) co_return;  // the player has signed out meanwhile

    const std::string connectedId = _bindings.GetBindUserId(type).Value();
    // A reload may have cut Connect off after the account service had connected them.
    if (connectedId == authorization->SocialUserId) co_return co_await RememberSignIn(type);
    if (connectedId.empty()) {
      co_await Connect(type, *authorization);
    } else {
      // The player's account can't be connected with a second account of the same network.
      co_await OfferGameOfSocialAccount(type, UniversalConfirmPopupVariants::AskBindingAlreadyExists);
    }
  }

  Awaiter<> Connect(SocialType type, Network::SocialAuthorization authorization) {
    using Network::BindResult;
    const BindResult result = co_await UnlessSessionEnds(_auth.Bind(authorization.AuthInfo));
    const bool belongsToOtherPlayer = result.Kind == BindResult::DatabaseConflict;
    if (belongsToOtherPlayer) {
      co_await OfferGameOfSocialAccount(type, UniversalConfirmPopupVariants::AskBindingDatabaseConflict);
      co_return;
    }
    if (result.Kind == BindResult::OtherError) {
      Engine::Logger::LogError("Bind error '" + result.Error + "': Bind: " + authorization.SocialUserId);
      _social.LogOut(type);  // so that no screen says that the accounts are connected, and the player can try it again
      co_return;
    }
    _bindings.SetBindUserId(type, authorization.SocialUserId);
    co_await RememberSignIn(type);
  }

  // Lets the next start of the game sign the player in at the social network, too.
  Awaiter<> RememberSignIn(SocialType type) {
    const Network::Token token = _auth.Token().Value();  // empty if it has become invalid in the meantime
    if (token && token->Type != type) co_await UnlessSessionEnds(_auth.SaveToken({token->Key, type}));
  }

  // If the session ends before the command, the coroutine that waits never goes on.
  template <class TCommand>
  TCommand& UnlessSessionEnds(std::unique_ptr<TCommand> command) {
    return _waiter.Create(std::move(command));
  }

  // Called when the social account can't be connected with the player's account, for example because it belongs to
  // another player. `ask` opens a popup that offers to load the game of the social account instead.
  Awaiter<> OfferGameOfSocialAccount(SocialType type, Awaiter<bool> (&ask)(UniversalConfirmPopupViewModel&)) {
    UniversalConfirmPopupViewModel* const popup = co_await _confirm.CreatePopUp();
    const bool changesGame = co_await ask(*popup);
    if (changesGame) {
      co_await ReloadNewUser(type);
    } else {
      _social.LogOut(type);
    }
  }

  // Loads the game that belongs to the social account instead of the player's present game.
  Awaiter<> ReloadNewUser(SocialType type) {
    for (const SocialType other : _social.AvailableSocials()) {
      if (other != type) _social.LogOut(other);
    }

    _network.Dispose();
    _auth.ClearToken();
    const Network::ValidToken token = co_await _auth.RequestNewToken(type);
    co_await UnlessSessionEnds(_auth.SaveToken(token));
    _lobby.Reload();
  }

  Network::NetworkModel& _network;
  Network::NetworkAuthModel& _auth;
  SocialServiceModel& _social;
  SocialBindingModel& _bindings;
  ILobbyReloadController& _lobby;
  UniversalConfirmPopupFacade& _confirm;
  Tools::AwaitComponent _waiter;
};

const Services<SocialBindingModel, LoadBindingsController, SyncBindingsController> services;

}  // namespace
}  // namespace Zendrik::Game
