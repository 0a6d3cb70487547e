#include "Zendrik.Scripts/Session/Commands/ConnectionInit.h"

#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"

namespace Zendrik::Game {

namespace {

std::optional<ConnectionInit> ReadConnectionInit(const Framework::IValue& answer) {
  std::span<const Framework::IValue> values;
  if (!answer.TryAsList(values) || values.size() < 2) return std::nullopt;

  ConnectionInit init{};
  const bool hasIndex = values[0].TryAsLong(init.CommandIndex) && init.CommandIndex >= 0;
  const bool hasCheatsFlag = values[1].TryAsBool(init.ServerCheatsEnabled);
  if (!hasIndex || !hasCheatsFlag) return std::nullopt;
  return init;
}

// Returns the error that the player sees if the server doesn't let this client in.
ExceptionParameters ErrorOfFailedConnection(const Framework::Reply& reply) {
  const std::string text = reply.AsLeft().ToString();  // the reason, which such a reply has instead of a result
  const bool hasServerFailed =
      Replies::IsLost(reply) || Replies::IsInvalid(reply) || Replies::IsOutOfSync(reply) || Replies::IsNotStored(reply);
  if (hasServerFailed) return Replies::ErrorOf(reply, text);

  // Any other reply means that the server refuses the client's version.
  return VersionNotFoundParameters(text);
}

}  // namespace

// Asks the server which command it expects next, and whether it has the same rules as the client.
Awaiter<std::optional<ConnectionInit>> InitConnection(CommandManagerModel& commands, int metadataVersion,
                                                      ExceptionsModel& exceptions) {
  const Shared::ConnectionInitRequest request(Shared::IUser::DataVersion, metadataVersion);
  const Framework::Reply reply = co_await commands.SendBeforeQueue(request);

  // If the server has other rules than this client, TryUpdate loads the game again, to get the new rules.
  const bool isLoadedAgain = commands.TryUpdate(reply);
  if (isLoadedAgain) co_return std::nullopt;

  if (reply.IsLeft()) {
    exceptions.Process(ErrorOfFailedConnection(reply));
    co_return std::nullopt;
  }

  const std::optional<ConnectionInit> init = ReadConnectionInit(reply.AsRight());
  if (!init) exceptions.Process(NetworkExceptionParameters("The answer to connection_init_request can't be read"));
  co_return init;
}

}  // namespace Zendrik::Game
