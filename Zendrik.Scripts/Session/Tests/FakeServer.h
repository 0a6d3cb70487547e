/*
 * Answers requests in memory the way a game server would, for tests of the sending side. The bytes
 * are read as a type name and then that message's fields, and the answer is Right for success or
 * Left with a short reason. All requests share one counter, Next, which a command's index must
 * equal in order to run. What came in stays in the public fields, for a test to look at
 * afterwards.
 */
#pragma once

#include <string>
#include <vector>

#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/MessagesExtensions.h"
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Zendrik.Scripts/Session/Commands/CommandChannel.h"

namespace Zendrik::Game {

inline Framework::Reply Refusal(std::string_view text) {
  return Framework::Left(Framework::StringValue(text));
}

// Keeps the books of a game server for one player: it runs each number once, and in order.
struct FakeServer {
  Framework::Reply Handle(std::span<const std::uint8_t> request) {
    Framework::BinaryReadStream stream(request);
    std::string type;
    stream.TryReadString(type, 64);
    return Handle(type, stream);
  }

  Framework::Reply Handle(const std::string& type, Framework::BinaryReadStream& fields) {
    using namespace Framework;
    std::shared_ptr<Message> message = Shared::BuildUserRoomMessage(Configuration, type, true);
    if (!message || !message->ReadImage(fields)) return Refusal("error");
    if (const auto* init = dynamic_cast<Shared::ConnectionInitRequest*>(message.get())) {
      if (init->MetadataVersion.Value() != Configuration.Version) return Refusal("version");
      // Tells the client which number is expected, and leaves the counter alone.
      return Right(ListValue({LongValue(Next), BoolValue(true)}));
    }
    if (const auto* batch = dynamic_cast<Shared::SendMessagesRequest*>(message.get())) {
      Batches.push_back(batch->Messages.Count());
      std::vector<IValue> entries;
      for (const auto& each : batch->Messages) {
        // Each part goes through the whole path again, type name first. With Next at 41, a batch
        // of 41 and 43 gives one success and one "out_of_sync", while the batch itself is still
        // Right.
        const Reply reply = Handle(*each.Value());
        entries.push_back(ListValue({BoolValue(reply.IsRight()), reply.IsRight() ? reply.AsRight() : reply.AsLeft()}));
      }
      return Right(ListValue(std::move(entries)));
    }
    const auto command = std::static_pointer_cast<Shared::UserMessage>(message);
    if (command->Index.Value() > Next) return Refusal("out_of_sync");
    if (command->Index.Value() < Next) return ++Duplicates, Refusal("duplicate");
    // The number is spent even if the command is refused below: a refused 41 moves Next to 42,
    // stays out of Run, and counts as a duplicate when sent again.
    ++Next;
    const auto* action = dynamic_cast<const Shared::ActionMakeRequest*>(message.get());
    if ((action ? action->Action.Value()->Id() : type) == Refuses) return Refusal("error");
    Run.push_back(command);
    return Right(type == "get_user_data_request" ? State : StringValue("ok"));
  }

  // Held by reference, so it must outlive the server.
  const Shared::Metadata& Configuration;
  std::int64_t Next = 41;
  Framework::IValue State = {};
  std::vector<std::shared_ptr<Shared::UserMessage>> Run = {};
  std::vector<int> Batches = {};
  int Duplicates = 0;
  std::string Refuses = {};  // the id of an action, or the name of another message
};

}  // namespace Zendrik::Game
