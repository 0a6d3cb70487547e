#include "Zendrik.Scripts/Session/Commands/NetworkCommandsSerializationController.h"

#include <fmt/format.h>

#include <algorithm>
#include <system_error>

#include "Engine/Application/Application.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/Options/NetworkOptions.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"
#include "Zendrik.Scripts/Session/Commands/ConnectionInit.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"

namespace Zendrik::Game {
namespace {

using SavedCommands = NetworkCommandsSerializationController;

void WriteMessages(std::span<const Shared::UserMessage* const> messages) {
  Engine::Logger::Log(fmt::format("Serialized Messages: {0}", messages.size()));
  SaveExtension::SaveToFile(SaveExtension::MessagesFileName, MessagesSerializer::Serialize(messages));
}

void WriteMessages(const MessagesSerializer::Messages& messages) {
  std::vector<const Shared::UserMessage*> pointers;
  for (const auto& message : messages) pointers.push_back(message.get());
  WriteMessages(pointers);
}

// By the rules that the server has too, so that it refuses none. The others only ask, and may come too late.
bool WasMadeHere(const Shared::UserMessage& message) {
  return dynamic_cast<const Shared::ActionMakeRequest*>(&message) ||
         dynamic_cast<const Shared::CollectionExchangeRequest*>(&message) ||
         dynamic_cast<const Shared::CollectMailRequest*>(&message);
}

}  // namespace

const Services<NetworkCommandsSerializationController> services;

SavedCommands::NetworkCommandsSerializationController(CommandManagerModel& commands, const ICommandChannel& channel,
                                                      const Shared::Metadata& metadata, ExceptionsModel& exceptions)
    : _commands(commands), _channel(channel), _metadata(metadata), _exceptions(exceptions) {
  using Framework::On;
  Engine::Application& application = Engine::Application::Current();
  _queueChanged = commands.QueueChanged().OnCall.Listen(On<&SavedCommands::OnQueueChanged>(this));
  _focusChanged = application.FocusChanged.Listen(On<&SavedCommands::OnFocusChanged>(this));
  _pauseChanged = application.PauseChanged.Listen(On<&SavedCommands::OnPauseChanged>(this));
  _quitting = application.Quitting.Listen(On<&SavedCommands::SavePending>(this));
}

void SavedCommands::OnQueueChanged() {
  if (!_saveTime) _saveTime = Engine::Time::Now() + SaveDelay;
}

void SavedCommands::OnFocusChanged(bool hasFocus) {
  if (!hasFocus) SavePending();
}

void SavedCommands::OnPauseChanged(bool isPaused) {
  if (isPaused) SavePending();
}

void SavedCommands::PostLateTick() {
  if (_saveTime && *_saveTime <= Engine::Time::Now()) SavePending();
}

void SavedCommands::Dispose() {
  SavePending();
  _ownsFile = false;
}

void SavedCommands::SavePending() {
  if (!_ownsFile || !_saveTime) return;
  // A write that fails is tried again after the delay.
  _saveTime = Engine::Time::Now() + SaveDelay;
  std::vector<const Shared::UserMessage*> messages = _commands.GetUserRoomQueue();
  std::erase_if(messages, [](const Shared::UserMessage* message) { return !message->IsSaved(); });
  try {
    WriteMessages(messages);
    _saveTime.reset();
  } catch (const std::system_error& error) {
    _exceptions.Process(NotStoredParameters(error.what()));
  }
}

// Another's file goes before the owner is replaced, so that a crash between the two can't make it this account's.
MessagesSerializer::Messages SavedCommands::Load() const {
  constexpr std::string_view fileName = SaveExtension::MessagesFileName;
  const std::string owner = fmt::format("{}\n{}\n", _channel.Uid(), _metadata.Version);
  const bool isOurs = Engine::Application::Current().Data().Read(OwnerFileName) == owner;
  std::optional<MessagesSerializer::Messages> messages;
  if (const auto file = SaveExtension::TryLoadFileBytes(fileName)) {
    messages = MessagesSerializer::Deserialize(file->Bytes(), _metadata);
    if (messages && messages->empty()) {
      SaveExtension::RemoveFile(fileName);
    } else if (!isOurs || !messages) {
      SaveExtension::PutAside(fileName, isOurs ? "it can't be read" : "it is of another account or configuration");
      messages.reset();
    }
  }
  if (!isOurs) SaveExtension::SaveToFile(OwnerFileName, owner);
  return messages ? std::move(*messages) : MessagesSerializer::Messages();
}

Awaiter<bool> SavedCommands::SendSavedCommands() {
  try {
    MessagesSerializer::Messages saved = Load();
    Engine::Logger::Log(fmt::format("Send Serialized Messages: {0}", saved.size()));
    _ownsFile = saved.empty() || co_await Resend(std::move(saved));
  } catch (const std::system_error& error) {
    _exceptions.Process(NotStoredParameters(error.what()));
  }
  co_return _ownsFile;
}

Awaiter<bool> SavedCommands::Resend(MessagesSerializer::Messages saved) {
  // A server with another configuration would read them as other actions.
  const std::optional<ConnectionInit> init = co_await InitConnection(_commands, _metadata.Version, _exceptions);
  if (!init) co_return false;

  // What the server has run is done. It has run none of the others, which may therefore close the gaps of messages that
  // are never saved; but the file must know their numbers before the server does.
  std::erase_if(saved, [&](const auto& message) { return message->Index.Value() < init->CommandIndex; });
  for (std::int64_t index = init->CommandIndex; const auto& message : saved) message->Index.SetValue(index++);
  WriteMessages(saved);

  Framework::MessageEncoder encoder;
  while (!saved.empty()) {
    const std::size_t count = std::min<std::size_t>(saved.size(), Network::NetworkOptions::MessagesMergingLimitMax);
    Shared::SendMessagesRequest batch;
    for (std::size_t i = 0; i < count; ++i) batch.Add(*saved[i], encoder);
    const Framework::Reply reply = co_await _commands.SendAside(batch);

    if (Replies::IsNotStored(reply)) {
      _exceptions.Process(NotStoredParameters(reply.AsLeft().ToString()));
      co_return false;
    }
    if (reply.IsLeft() && !Replies::IsLost(reply) && !Replies::IsInvalid(reply) && !Replies::IsOutOfSync(reply)) {
      // It would be refused at every start, and the player could never play again.
      SaveExtension::PutAside(SaveExtension::MessagesFileName, "the server answers " + reply.AsLeft().ToString());
      co_return true;
    }
    const auto replies = reply.IsRight() ? Replies::Split(reply.AsRight(), count) : std::nullopt;
    if (!replies || std::ranges::any_of(*replies, Replies::IsOutOfSync)) {
      const Framework::IValue& answer = reply.IsLeft() ? reply.AsLeft() : reply.AsRight();
      _exceptions.Process(
          NetworkExceptionParameters(fmt::format("{0}, Left: {1}", batch.ToString(), answer.ToString())));
      co_return false;
    }
    for (std::size_t i = 0; i < count; ++i) {
      if (Replies::HasRun((*replies)[i])) continue;
      const std::string refusal = fmt::format("The server refuses {0}, which was left from before, with {1}",
                                              saved[i]->ToString(), (*replies)[i].AsLeft().ToString());
      WasMadeHere(*saved[i]) ? Engine::Logger::LogError(refusal) : Engine::Logger::Log(refusal);
    }
    saved.erase(saved.begin(), saved.begin() + static_cast<std::ptrdiff_t>(count));
    WriteMessages(saved);
  }
  co_return true;
}

}  // namespace Zendrik::Game
