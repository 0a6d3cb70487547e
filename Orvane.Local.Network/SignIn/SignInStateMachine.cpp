#include "Orvane.Local.Network/SignIn/SignInStateMachine.h"

#include "Orvane.Local.Network/Waits/SessionWaits.h"
#include "Orvane.Tools/Awaiting/Waits.h"

namespace Network {
namespace {

using Tools::AwaitComponent;
using Work = Framework::Awaiter<>;
using NetworkAuthBehavior = Tools::StateMachine::BaseBehavior<NetworkContext, NetworkAuthModel>;

// In milliseconds.
constexpr std::int64_t GuestRetryTime = 1000;
constexpr std::int64_t GuestTimeout = 50000;
// The account service answers this if it can't write to its disk. Trying again wouldn't help.
constexpr const char* NotStored = "not_stored";

class TryLoadTokenBehavior final : public NetworkAuthBehavior {
  // With a stored token, the player is still signed in from the last time.
  Work RunAsync(NetworkContext& context, NetworkAuthModel& model, AwaitComponent& waiter) override {
    const Token token = co_await waiter.Create(model.LoadToken());
    if (token) context.Errors.Remove(NetworkSource::Auth);
    model.CompleteTokenLoad(token);
  }
};

class SelectAuthorizationBehavior final : public NetworkAuthBehavior {
  Work RunAsync(NetworkContext& context, NetworkAuthModel& model, AwaitComponent& waiter) override {
    if (context.Settings.TestEnvironment) {
      model.SetAuthRequest(SocialType::Guest);
      co_return;
    }

    // A dialog is shown while the selector is enabled. It sets SelectedType when the player has chosen. The state
    // machine then leaves this state, and OnExit disables the selector.
    AuthorizationSelectorModel& selector = context.AuthorizationSelector;
    selector.Enable();
    co_await WaitForNotNull(waiter, selector.SelectedType());
    model.SetAuthRequest(*selector.SelectedType().Value());
  }
  void OnExit(NetworkContext& context, NetworkAuthModel&) override { context.AuthorizationSelector.Disable(); }
};

class GuestAuthorizationBehavior final : public NetworkAuthBehavior {
  Work RunAsync(NetworkContext& context, NetworkAuthModel& model, AwaitComponent& waiter) override {
    while (!model.AttemptsExpired()) {
      const GuestResult result = co_await waiter.Create(model.Guest());
      if (result.Kind == GuestResult::Success) {
        model.ClearAttempts();
        model.CompleteNewTokenReceiving({result.Token, SocialType::Guest});
        co_return;
      }
      // The account service can't write to its disk, so trying again wouldn't help. Instead, a dialog asks the player
      // to make room there, and then loads the game again.
      if (result.Error == NotStored) {
        context.Errors.CriticalErrorReceived.Call(result.Error);
        co_return;
      }

      context.Logger.Error(result.Kind == GuestResult::Empty ? "Receive an empty token during guest auth"
                                                             : "Receive an error during guest auth: " + result.Error);
      model.IncrementAttempts();
      co_await WaitTime(waiter, context.Timers, GuestRetryTime);
    }
    model.ClearAttempts();
    context.Errors.CriticalErrorReceived.Call("authorization attempts expired");
  }
};

class SocialAuthorizationBehavior : public NetworkAuthBehavior {
 public:
  explicit SocialAuthorizationBehavior(SocialType type) : _type(type) {}

  // Signs the player in at another service. The account service ("qv") then gives a token for this sign-in.
  Work RunAsync(NetworkContext& context, NetworkAuthModel& model, AwaitComponent& waiter) override {
    model.IsReadyToRequestTokenFromQv = false;  // once Finish sets it, the state machine asks for the token
    context.Logger.Debug("Requesting auth by social...");
    ISocialServiceModel& social = context.SocialServices;
    social.LogIn(_type);
    co_await WaitForNotValue(waiter, social.State(), SocialServiceState::Process);
    Finish(social, model);
  }

 protected:
  // After a sign-in at the other service, the state machine next asks the account service ("qv") for a token.
  static void Finish(const ISocialServiceModel& social, NetworkAuthModel& model) {
    if (social.State().Value() == SocialServiceState::Success) {
      model.IsReadyToRequestTokenFromQv = true;
    } else {
      model.AuthTokenReceiveError({AuthorizationError::EmptySocialData});
    }
  }

 private:
  const SocialType _type;
};

class OrvaneIdAuthorizationBehavior final : public SocialAuthorizationBehavior {
 public:
  OrvaneIdAuthorizationBehavior() : SocialAuthorizationBehavior(SocialType::OrvaneId) {}

  // If the game was opened by a link that signs the player in, the player isn't asked.
  Work RunAsync(NetworkContext& context, NetworkAuthModel& model, AwaitComponent& waiter) override {
    const std::string& token = model.DeeplinkToken();
    if (token.empty()) return SocialAuthorizationBehavior::RunAsync(context, model, waiter);

    context.Logger.Debug("Using the token of the account link");
    model.SetAuthRequest(SocialType::OrvaneId);  // the player hasn't chosen this in the dialog

    // The token from the link proves who the player is, as a sign-in would. So store it as the result of a sign-in.
    ISocialServiceModel& social = context.SocialServices;
    social.SetAuthorization(SocialType::OrvaneId,
                            SocialAuthorization{token, Framework::Http::OrvaneIdAuthorizationInfo{token}});
    social.SetState(SocialServiceState::Success);
    Finish(social, model);
    return Framework::ToAsync();
  }
};

class RequestingTokenFromQvBehavior final : public NetworkAuthBehavior {
  // The player has signed in at another service. Now the account service ("qv") gives the token: new players get an
  // account there, and others have one already.
  Work RunAsync(NetworkContext& context, NetworkAuthModel& model, AwaitComponent& waiter) override {
    context.Logger.Debug("Requesting token from qv...");
    const SocialType type = model.SelectedAuth().value();
    const std::optional<SocialAuthorization> authorization = context.SocialServices.GetAuthorization(type).Value();
    if (!authorization) {
      model.AuthTokenReceiveError({AuthorizationError::OtherError, "has not auth info"});
      co_return;
    }

    const RegisterResult registered = co_await waiter.Create(model.Register(authorization->AuthInfo));
    if (registered.Kind == RegisterResult::Success) {
      Finish(model, registered.Token, type);
    } else if (registered.Error == NotStored) {
      // The account service can't write to its disk, so trying again wouldn't help. Instead, a dialog asks the player
      // to make room there, and then loads the game again.
      context.Errors.CriticalErrorReceived.Call(registered.Error);
    } else if (registered.Kind == RegisterResult::OtherError) {
      context.Logger.Error("Can't register at game service. Error " + registered.Error);
      model.AuthTokenReceiveError({AuthorizationError::OtherError, registered.Error});
    } else {
      // The conflict means that this player has an account already.
      context.Logger.Debug("database conflict, trying to login");
      const LoginResult token = co_await waiter.Create(model.Login(authorization->AuthInfo));
      if (token.IsRight()) {
        Finish(model, token.AsRight(), type);
      } else {
        context.Logger.Error("Can't login at game service. Error " + token.AsLeft());
        model.AuthTokenReceiveError({AuthorizationError::DatabaseConflict});
      }
    }
  }

  // Gives the account's token to the code that has asked for one.
  static void Finish(NetworkAuthModel& model, const std::string& token, SocialType type) {
    if (token.empty()) {
      model.AuthTokenReceiveError({AuthorizationError::OtherError, "empty token"});
    } else {
      model.CompleteNewTokenReceiving({token, type});
    }
  }
};

}  // namespace

NetworkAuthStateMachineDescription CreateTokenStateMachine() {
  using enum NetworkAuthState;
  using Model = const NetworkAuthModel&;
  const auto hasToken = [](Model model) { return model.Token().Value().has_value(); };
  const auto hasFailed = [](Model model) { return model.AuthorizationError().has_value(); };
  const auto isReady = [](Model model) { return model.IsReadyToRequestTokenFromQv; };
  const auto hasSelected = [](SocialType type) { return [type](Model model) { return model.SelectedAuth() == type; }; };

  // The state machine stays in Disabled until somebody asks NetworkAuthModel for a token. In each state, the first
  // condition that is true leads to the next state.
  NetworkAuthStateMachineDescription machine;
  machine.AddState(Disabled)
      .AddCondition(TryLoadToken, [](Model model) { return model.LoadTokenRequesting(); })
      .AddCondition(RequestingTokenFromQv, [](Model model) { return model.SelectedAuth().has_value(); })
      .AddCondition(SelectSocialAuth,
                    [](Model model) { return model.GetNewTokenRequesting() && !model.LoginWithDeeplink(); })
      .AddCondition(OrvaneIdAuthorizing, [](Model model) { return model.GetNewTokenRequesting(); });
  machine.AddState(TryLoadToken).SetBehaviour<TryLoadTokenBehavior>().AddCondition(Disabled, [](Model model) {
    return !model.LoadTokenRequesting();
  });

  // The player chooses how to sign in. Each way has a state of its own, and a failure leads back to the choice.
  machine.AddState(SelectSocialAuth)
      .SetBehaviour<SelectAuthorizationBehavior>()
      .AddCondition(GuestAuthorizing, hasSelected(SocialType::Guest))
      .AddCondition(GameCenterAuthorizing, hasSelected(SocialType::GameCenter))
      .AddCondition(GooglePlayAuthorizing, hasSelected(SocialType::GooglePlay))
      .AddCondition(OrvaneIdAuthorizing, hasSelected(SocialType::OrvaneId))
      .AddCondition(FacebookAuthorizing, hasSelected(SocialType::Facebook));
  machine.AddState(GuestAuthorizing)
      .SetBehaviour<GuestAuthorizationBehavior>()
      .AddCondition(Disabled, hasToken)
      .SetExitTime(SelectSocialAuth, GuestTimeout);
  const auto addSocialState = [&](NetworkAuthState state, std::unique_ptr<NetworkAuthBehavior> behavior) {
    machine.AddState(state)
        .SetBehaviour(std::move(behavior))
        .AddCondition(RequestingTokenFromQv, isReady)
        .AddCondition(SelectSocialAuth, hasFailed)
        .AddCondition(Disabled, hasToken);
  };
  using Social = SocialAuthorizationBehavior;
  addSocialState(FacebookAuthorizing, std::make_unique<Social>(SocialType::Facebook));
  addSocialState(GameCenterAuthorizing, std::make_unique<Social>(SocialType::GameCenter));
  addSocialState(GooglePlayAuthorizing, std::make_unique<Social>(SocialType::GooglePlay));
  addSocialState(OrvaneIdAuthorizing, std::make_unique<OrvaneIdAuthorizationBehavior>());

  // After a sign-in at another service, the account service gives the token.
  machine.AddState(RequestingTokenFromQv)
      .SetBehaviour<RequestingTokenFromQvBehavior>()
      .AddCondition(SelectSocialAuth, hasFailed)
      .AddCondition(Disabled, hasToken);
  return machine;
}

}  // namespace Network
