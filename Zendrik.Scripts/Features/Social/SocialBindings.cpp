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

// Asks until it is answered. The game waits for the first few attempts only, and can be played without the bindings.
class LoadBindingsController final : public ILoadBindingsController, public IDisposable {
 public:
  LoadBindingsController(Network::NetworkAuthModel& auth, SocialBindingModel& bindings)
      : _auth(auth), _bindings(bindings) {}

  Awaiter<> Load(CancellationToken token) override {
    Forget(Ask(std::move(token)));
    return _waitIsOver.GetAwaiter();
  }
  void Dispose() override { _waiter.Dispose(); }

 private:
  static constexpr int AttemptsWaitedFor = 3;

  Awaiter<> Ask(CancellationToken token) {
    for (int attempt = 1; _auth.Token().Value(); ++attempt) {
      const Network::GetBindingsResult result = co_await _waiter.Create(_auth.GetBindings(_auth.Token().Value()->Key));
      if (result.IsRight()) {
        for (const auto& [type, id] : result.AsRight()) _bindings.SetBindUserId(type, id);
        _bindings.IsLoaded.SetValue(true);
        break;
      }
      Engine::Logger::LogWarning("get bindings result failed: " + result.AsLeft());
      if (attempt == AttemptsWaitedFor) _waitIsOver.Complete();
      co_await Engine::UnscaledSeconds(1, token);
    }
    _waitIsOver.Complete();
  }

  Network::NetworkAuthModel& _auth;
  SocialBindingModel& _bindings;
  Framework::Deferred<> _waitIsOver;
  Tools::AwaitComponent _waiter;
};

// Binds a social account that has signed in. Where it or the game's account is bound elsewhere, the player either
// changes to the game of that social account, or is signed out of it again, as they are where the binding fails.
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
      Listen(_social.GetAuthorization(type).Changed, [this, type](const auto&, const auto&) { StartTask(Sync(type)); });
    }
    co_return;
  }
  void Dispose() override {
    ClearBindings();
    _waiter.Dispose();
  }

 private:
  Awaiter<> Sync(SocialType type) {
    while (!_bindings.IsLoaded.Value() || _waiter.IsAwaiting()) co_await Engine::NextFrame();
    const SocialServiceModel::Authorization authorization = _social.GetAuthorization(type).Value();
    const std::string bound = _bindings.GetBindUserId(type).Value();
    if (!authorization || bound == authorization->SocialUserId) co_return;
    if (!bound.empty()) co_return co_await Resolve(type, UniversalConfirmPopupVariants::AskBindingAlreadyExists);

    using Network::BindResult;
    const BindResult result = co_await _waiter.Create(_auth.Bind(authorization->AuthInfo));
    if (result.Kind == BindResult::DatabaseConflict)
      co_return co_await Resolve(type, UniversalConfirmPopupVariants::AskBindingDatabaseConflict);
    if (result.Kind == BindResult::OtherError) {
      Engine::Logger::LogError("Bind error '" + result.Error + "': Bind: " + authorization->SocialUserId);
      // Or it would be called connected, and the next sign-in would not try again.
      co_return _social.LogOut(type);
    }
    _bindings.SetBindUserId(type, authorization->SocialUserId);
    // The account may have been lost meanwhile.
    if (const Network::Token token = _auth.Token().Value())
      co_await _waiter.Create(_auth.SaveToken({token->Key, type}));
  }

  Awaiter<> Resolve(SocialType type, Awaiter<bool> (&ask)(UniversalConfirmPopupViewModel&)) {
    UniversalConfirmPopupViewModel* const popup = co_await _confirm.CreatePopUp();
    if (co_await ask(*popup)) co_return co_await ReloadNewUser(type);
    _social.LogOut(type);
  }

  Awaiter<> ReloadNewUser(SocialType type) {
    for (const SocialType other : _social.AvailableSocials()) {
      if (other != type) _social.LogOut(other);
    }
    _network.Dispose();
    _auth.ClearToken();
    const Network::ValidToken token = co_await _auth.RequestNewToken(type);
    co_await _waiter.Create(_auth.SaveToken(token));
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
