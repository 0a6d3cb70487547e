#include "Zendrik.Scripts/Session/Commands/ConnectionInit.h"

#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"

namespace Zendrik::Game {

Awaiter<std::optional<ConnectionInit>> InitConnection(CommandManagerModel& commands, int metadataVersion,
                                                      ExceptionsModel& exceptions) {
  const Shared::ConnectionInitRequest request(Shared::IUser::DataVersion, metadataVersion);
  const Framework::Reply reply = co_await commands.SendAside(request);
  if (commands.TryUpdate(reply)) co_return std::nullopt;
  if (reply.IsLeft()) {
    // Only a refusal says anything about the version.
    const bool isRefused = !Replies::IsLost(reply) && !Replies::IsInvalid(reply) && !Replies::IsOutOfSync(reply) &&
                           !Replies::IsNotStored(reply);
    const std::string text = reply.AsLeft().ToString();
    exceptions.Process(isRefused ? VersionNotFoundParameters(text) : Replies::ErrorOf(reply, text));
    co_return std::nullopt;
  }
  ConnectionInit init{};
  std::span<const Framework::IValue> values;
  if (reply.AsRight().TryAsList(values) && values.size() >= 2 && values[0].TryAsLong(init.CommandIndex) &&
      init.CommandIndex >= 0 && values[1].TryAsBool(init.ServerCheatsEnabled)) {
    co_return init;
  }
  exceptions.Process(NetworkExceptionParameters("The answer to connection_init_request can't be read"));
  co_return std::nullopt;
}

}  // namespace Zendrik::Game
