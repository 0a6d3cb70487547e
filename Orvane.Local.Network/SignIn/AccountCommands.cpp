#include "Orvane.Local.Network/SignIn/AccountCommands.h"

#include "Orvane.Framework/Http/HttpProtocol.h"
#include "Orvane.Local.Network/NetworkContext.h"

namespace Network::Commands {
namespace {

// Errors of the account service: the account exists already, or the service doesn't know the token.
constexpr const char* Conflict = "database_conflict";
constexpr const char* NotFound = "database_not_found";

}  // namespace

// Asks the account service ("qv") for the token of a guest, whom it recognises by the device.
Tools::AwaitModelTask<> GuestCommand::Run(NetworkContext& context, NetworkModel&, NetworkComponent&) {
  const auto reply = co_await context.Accounts.Guest(context.Settings.QvUrl, _deviceId);
  if (reply.IsLeft()) {
    CallComplete(GuestResult::OtherError, "", reply.AsLeft());
  } else if (reply.AsRight().AuthToken.empty()) {
    CallComplete(GuestResult::Empty);
  } else {
    CallComplete(GuestResult::Success, reply.AsRight().AuthToken);
  }
}

// Asks the account service ("qv") to make an account for a player who has signed in at another service.
Tools::AwaitModelTask<> RegisterCommand::Run(NetworkContext& context, NetworkModel&, NetworkComponent&) {
  const auto reply = co_await context.Accounts.Register(context.Settings.QvUrl, _deviceId, _info, _metadata);
  if (reply.IsRight()) {
    CallComplete(RegisterResult::Success, reply.AsRight().AuthToken);
  } else if (reply.AsLeft() == Conflict) {
    CallComplete(RegisterResult::DatabaseConflict);  // there is such an account already
  } else {
    CallComplete(RegisterResult::OtherError, "", reply.AsLeft());
  }
}

Tools::AwaitModelTask<> LoginCommand::Run(NetworkContext& context, NetworkModel&, NetworkComponent&) {
  const auto reply = co_await context.Accounts.Login(context.Settings.QvUrl, _info);
  if (reply.IsRight()) {
    CallComplete(Framework::Right(reply.AsRight().AuthToken));
  } else {
    CallComplete(Framework::Left(reply.AsLeft()));
  }
}

// Asks the account service for the grant: where the game server is, and a token for it.
Tools::AwaitModelTask<> GameCommand::Run(NetworkContext& context, NetworkModel&, NetworkComponent&) {
  const auto reply = co_await context.Accounts.Game(context.Settings.QvUrl, _token);
  if (reply.IsLeft()) {
    if (reply.AsLeft() == NotFound) {
      CallComplete(GameRequestResult::DatabaseNotFound);
    } else {
      CallComplete(GameRequestResult::OtherError, AuthData(), reply.AsLeft());
    }
    co_return;
  }

  const auto& [uid, token, host, port] = reply.AsRight();
  const bool isIncomplete = uid.empty() || host.empty() || port == 0 || token.empty();
  if (isIncomplete) {
    CallComplete(GameRequestResult::InvalidData);
  } else {
    CallComplete(GameRequestResult::Success, AuthData{uid, host, port, token});
  }
}

// Bindings are the ways in which the player can sign in to this account.
Tools::AwaitModelTask<> GetBindingsCommand::Run(NetworkContext& context, NetworkModel&, NetworkComponent&) {
  const auto reply = co_await context.Accounts.GetBindings(context.Settings.QvUrl, _token);
  if (reply.IsLeft()) {
    CallComplete(Framework::Left(reply.AsLeft()));
    co_return;
  }
  std::vector<std::pair<SocialType, std::string>> bindings;
  for (const auto& binding : reply.AsRight()) {
    bindings.emplace_back(SocialTypeFromBindingId(binding.Social), binding.SocialId);
  }
  CallComplete(Framework::Right(std::move(bindings)));
}

// Lets the player sign in to this account by another service too.
Tools::AwaitModelTask<> BindCommand::Run(NetworkContext& context, NetworkModel&, NetworkComponent&) {
  const auto reply = co_await context.Accounts.Bind(context.Settings.QvUrl, _token, _info, _metadata);
  if (reply.IsRight()) {
    CallComplete(BindResult::Success);
  } else if (reply.AsLeft() == Conflict) {
    CallComplete(BindResult::DatabaseConflict);
  } else {
    CallComplete(BindResult::OtherError, reply.AsLeft());
  }
}

}  // namespace Network::Commands
