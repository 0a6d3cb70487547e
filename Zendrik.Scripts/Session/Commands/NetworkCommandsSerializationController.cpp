#include "Zendrik.Scripts/Session/Commands/NetworkCommandsSerializationController.h"

#include <fmt/format.h>

#include <algorithm>
#include <system_error>

#include "Engine/Application/Application.h"
#include "Engine/Log/Log.h"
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

// Returns true for commands that repeat at the server what the client has already done by the same rules. So the server
// should never refuse them. All other commands only ask for something, and may come too late for it.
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
    Write(messages);
    _saveTime.reset();
  } catch (const std::system_error& error) {
    _exceptions.Process(NotStoredParameters(error.what()));
  }
}

void SavedCommands::Write(std::span<const Shared::UserMessage* const> messages) const {
  Engine::Logger::Log(fmt::format("Serialized Messages: {0}", messages.size()));
  SaveExtension::SaveToFile(SaveExtension::MessagesFileName,
                            MessagesSerializer::Serialize(_account, _metadata.Version, messages));
}

void SavedCommands::Write(const std::vector<std::unique_ptr<Shared::UserMessage>>& messages) const {
  std::vector<const Shared::UserMessage*> pointers;
  for (const auto& message : messages) pointers.push_back(message.get());
  Write(pointers);
}

SavedMessages SavedCommands::Load() const {
  constexpr std::string_view fileName = SaveExtension::MessagesFileName;
  const auto file = SaveExtension::TryLoadFileBytes(fileName);
  if (!file) return {};
  std::optional<SavedMessages> saved = MessagesSerializer::Deserialize(file->Bytes(), _metadata);
  if (saved && saved->Messages.empty() && saved->Lost.empty()) {
    SaveExtension::RemoveFile(fileName);
    return {};
  }
  if (saved && saved->Account == _account) return std::move(*saved);
  SaveExtension::PutAside(fileName, saved ? "it is of another account" : "it is damaged");
  return {};
}

Awaiter<bool> SavedCommands::SendSavedCommands() {
  try {
    _account = _channel.Uid();
    SavedMessages saved = Load();
    Engine::Logger::Log(fmt::format("Send Serialized Messages: {0}", saved.Messages.size()));
    _ownsFile = (saved.Messages.empty() && saved.Lost.empty()) || co_await Resend(std::move(saved));
  } catch (const std::system_error& error) {
    _exceptions.Process(NotStoredParameters(error.what()));
  }
  co_return _ownsFile;
}

Awaiter<bool> SavedCommands::Resend(SavedMessages saved) {
  // A server with another configuration would read them as other actions.
  const std::optional<ConnectionInit> init = co_await InitConnection(_commands, _metadata.Version, _exceptions);
  if (!init) co_return false;

  // What the server has run is done. It has run none of the others, which may therefore close the gaps of messages that
  // are never saved; but the file must know their numbers before the server does.
  auto& messages = saved.Messages;
  std::erase_if(messages, [&](const auto& message) { return message->Index.Value() < init->CommandIndex; });
  for (std::int64_t index = init->CommandIndex; const auto& message : messages) message->Index.SetValue(index++);
  for (const auto& [index, text] : saved.Lost) {
    if (index < init->CommandIndex) continue;
    Engine::Log::Warning("What was left from before names something that an update has taken away: " + text);
  }
  Write(messages);

  Framework::MessageEncoder encoder;
  while (!messages.empty()) {
    const std::size_t count = std::min<std::size_t>(messages.size(), Network::NetworkOptions::MessagesMergingLimitMax);
    Shared::SendMessagesRequest batch;
    for (std::size_t i = 0; i < count; ++i) batch.Add(*messages[i], encoder);
    const Framework::Reply reply = co_await _commands.SendAside(batch);

    if (_commands.TryUpdate(reply)) co_return false;
    if (Replies::IsNotStored(reply)) {
      _exceptions.Process(NotStoredParameters(reply.AsLeft().ToString()));
      co_return false;
    }
    if (reply.IsLeft() && !Replies::IsLost(reply) && !Replies::IsInvalid(reply) && !Replies::IsNotRun(reply)) {
      // It would be refused at every start, and the player could never play again.
      SaveExtension::PutAside(SaveExtension::MessagesFileName, "the server answers " + reply.AsLeft().ToString());
      co_return true;
    }
    const auto replies = reply.IsRight() ? Replies::Split(reply.AsRight(), count) : std::nullopt;
    if (!replies || std::ranges::any_of(*replies, Replies::IsOutOfSync)) {
      const Framework::IValue& answer = reply.IsLeft() ? reply.AsLeft() : reply.AsRight();
      _exceptions.Process(Replies::ErrorOf(reply, fmt::format("{0}, Left: {1}", batch.ToString(), answer.ToString())));
      co_return false;
    }
    for (std::size_t i = 0; i < count; ++i) {
      if (Replies::HasRun((*replies)[i])) continue;
      const std::string refusal = fmt::format("The server refuses {0}, which was left from before, with {1}",
                                              messages[i]->ToString(), (*replies)[i].AsLeft().ToString());
      // Other rules may ask for more.
      const bool isWrong = WasMadeHere(*messages[i]) && saved.Configuration == _metadata.Version;
      isWrong ? Engine::Logger::LogError(refusal) : Engine::Logger::Log(refusal);
    }
    messages.erase(messages.begin(), messages.begin() + static_cast<std::ptrdiff_t>(count));
    Write(messages);
  }
  co_return true;
}

}  // namespace Zendrik::Game
