#include "Zendrik.Scripts/Session/Commands/NetworkCommandsSerializationController.h"

#include <fmt/format.h>

#include <algorithm>
#include <system_error>

#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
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

// The client has run these commands itself, by the same rules, so the server should never refuse them. What others ask
// for may no longer be possible when they arrive.
bool WasRunByClient(const Shared::UserMessage& message) {
  return dynamic_cast<const Shared::ActionMakeRequest*>(&message) ||
         dynamic_cast<const Shared::CollectionExchangeRequest*>(&message) ||
         dynamic_cast<const Shared::CollectMailRequest*>(&message);
}

// Returns true if the server has refused the whole batch, and would refuse it again each time.
bool IsRefusedForGood(const Framework::Reply& reply) {
  return reply.IsLeft() && !Replies::IsLost(reply) && !Replies::IsInvalid(reply) && !Replies::IsNotRun(reply);
}

// Logs which commands of the last run the server has refused. `haveRulesChanged` is true if the rules of the game have
// been updated since then.
void LogRefusals(const std::vector<std::unique_ptr<Shared::UserMessage>>& messages,
                 const std::vector<Framework::Reply>& replies, bool haveRulesChanged) {
  for (std::size_t i = 0; i < replies.size(); ++i) {
    if (Replies::HasRun(replies[i])) continue;
    const std::string refusal = fmt::format("The server refuses {0}, which was left from before, with {1}",
                                            messages[i]->ToString(), replies[i].AsLeft().ToString());

    // If the client has already run the command, and by the same rules, the server should have accepted it.
    const bool isError = WasRunByClient(*messages[i]) && !haveRulesChanged;
    if (isError) {
      Engine::Logger::LogError(refusal);
    } else {
      Engine::Logger::Log(refusal);
    }
  }
}

}  // namespace

const Services<NetworkCommandsSerializationController> services;

// The commands that the server hasn't answered are kept in a file, so that they aren't lost if the game is killed.
NetworkCommandsSerializationController::NetworkCommandsSerializationController(CommandManagerModel& commands,
                                                                               const ICommandChannel& channel,
                                                                               const Shared::Metadata& metadata,
                                                                               ExceptionsModel& exceptions)
    : _commands(commands), _channel(channel), _metadata(metadata), _exceptions(exceptions) {
  using Framework::On;
  using Self = NetworkCommandsSerializationController;
  Engine::Application& application = Engine::Application::Current();
  _queueChanged = commands.QueueChanged().OnCall.Listen(On<&Self::OnQueueChanged>(this));
  _focusChanged = application.FocusChanged.Listen(On<&Self::OnFocusChanged>(this));
  _pauseChanged = application.PauseChanged.Listen(On<&Self::OnPauseChanged>(this));
  _quitting = application.Quitting.Listen(On<&Self::SavePending>(this));
}

// Writes the file two seconds after the first change, and not after each one.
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
  const bool isDue = _saveTime && *_saveTime <= Engine::Time::Now();
  if (isDue && _ownsFile && !_backgroundSave) _tasks.Start(SaveInBackground());
}

// Writes the commands that the server hasn't answered yet to the file, in another thread, so that the game goes on.
Awaiter<> SavedCommands::SaveInBackground() {
  _saveTime.reset();
  _backgroundSave = std::make_shared<BackgroundSave>();
  try {
    co_await Engine::OnWorker([writing = _backgroundSave, content = SerializeQueue()] {
      const std::lock_guard lock(writing->Mutex);
      // SavePending cancels this, and writes a newer queue itself.
      if (!writing->IsCancelled) SaveExtension::SaveToFile(SaveExtension::MessagesFileName, content);
    });
    _backgroundSave.reset();
  } catch (const std::exception& error) {
    _backgroundSave.reset();
    OnNotStored(error);
  }
}

void SavedCommands::Dispose() {
  SavePending();
  _ownsFile = false;
}

// Writes the commands that the server hasn't answered yet to the file at once, for the game may be killed now.
void SavedCommands::SavePending() {
  // The file may still hold commands of the last run that haven't been sent. They must not be overwritten.
  if (!_ownsFile) return;

  // _saveTime is set when the queue has changed, and _backgroundSave while another thread is writing the file.
  const bool isFileUpToDate = !_saveTime && !_backgroundSave;
  if (isFileUpToDate) return;

  StopBackgroundSave();
  try {
    SaveExtension::SaveToFile(SaveExtension::MessagesFileName, SerializeQueue());
    _saveTime.reset();
  } catch (const std::system_error& error) {
    OnNotStored(error);
  }
}

// Called before the file is written at once. Otherwise, the other thread could overwrite it with an older queue. If
// that thread is already writing, this function waits until it has ended.
void SavedCommands::StopBackgroundSave() {
  if (!_backgroundSave) return;
  _tasks.Stop();  // ends SaveInBackground, which waits for the other thread
  const std::shared_ptr<BackgroundSave> writing = std::exchange(_backgroundSave, nullptr);
  const std::lock_guard lock(writing->Mutex);
  writing->IsCancelled = true;
}

// Tells the player that the file can't be written. PostLateTick then tries it again.
void SavedCommands::OnNotStored(const std::exception& error) {
  _saveTime = Engine::Time::Now() + SaveDelay;
  _exceptions.Process(NotStoredParameters(error.what()));
}

Framework::Bytes SavedCommands::SerializeQueue() const {
  // Some kinds of commands must not be saved, such as chat messages.
  std::vector<const Shared::UserMessage*> messages = _commands.GetUserRoomQueue();
  std::erase_if(messages, [](const Shared::UserMessage* message) { return !message->IsSaved(); });
  return Serialize(messages);
}

Framework::Bytes SavedCommands::Serialize(std::span<const Shared::UserMessage* const> messages) const {
  Engine::Logger::Log(fmt::format("Serialized Messages: {0}", messages.size()));
  return MessagesSerializer::Serialize(_account, _metadata.Version, messages);
}

void SavedCommands::Write(const std::vector<std::unique_ptr<Shared::UserMessage>>& messages) const {
  std::vector<const Shared::UserMessage*> pointers;
  for (const auto& message : messages) pointers.push_back(message.get());
  SaveExtension::SaveToFile(SaveExtension::MessagesFileName, Serialize(pointers));
}

// Returns the commands that the last run has left in the file.
SavedMessages SavedCommands::Load() const {
  constexpr std::string_view fileName = SaveExtension::MessagesFileName;
  const auto file = SaveExtension::TryLoadFileBytes(fileName);
  if (!file) return {};

  // `Messages` are the commands that can be sent, and `Lost` are those that an update has made meaningless.
  std::optional<SavedMessages> saved = MessagesSerializer::Deserialize(*file, _metadata);
  const bool isEmpty = saved && saved->Messages.empty() && saved->Lost.empty();
  if (isEmpty) {
    SaveExtension::RemoveFile(fileName);
    return {};
  }
  const bool isOfThisAccount = saved && saved->Account == _account;
  if (isOfThisAccount) return std::move(*saved);

  SaveExtension::PutAside(fileName, saved ? "it is of another account" : "it is damaged");
  return {};
}

// Called while the game starts, before the player's state is loaded. Returns false if the start can't go on.
Awaiter<bool> SavedCommands::SendSavedCommands() {
  try {
    _account = _channel.Uid();  // Load ignores commands of another account
    SavedMessages saved = Load();
    Engine::Logger::Log(fmt::format("Send Serialized Messages: {0}", saved.Messages.size()));

    // Resend sends the `Messages`. It only logs the `Lost` ones, which an update has made meaningless.
    const bool isNothingLeft = saved.Messages.empty() && saved.Lost.empty();
    const bool canGoOn = isNothingLeft || co_await Resend(std::move(saved));
    _ownsFile = canGoOn;  // if true, SavePending may now write the commands of this run to the file
    co_return canGoOn;
  } catch (const std::system_error& error) {  // the file can't be read or written
    _exceptions.Process(NotStoredParameters(error.what()));
    co_return false;
  }
}

namespace {

// Some kinds of commands are never saved, so there may be gaps between the old numbers, and the server accepts no gaps.
void Renumber(const std::vector<std::unique_ptr<Shared::UserMessage>>& messages, std::int64_t nextIndex) {
  std::int64_t index = nextIndex;
  for (const auto& message : messages) {
    message->Index.SetValue(index);
    ++index;
  }
}

// `nextIndex` is the number of the first command that the server hasn't run.
void LogLost(const std::vector<SavedMessages::Outdated>& lost, std::int64_t nextIndex) {
  for (const auto& [index, text] : lost) {
    const bool wasRun = index < nextIndex;
    if (wasRun) continue;
    Engine::Log::Warning(
        "A command of the last run can't be sent, because it names something that an update has removed: " + text);
  }
}

}  // namespace

// Sends the commands that are left from the last run, several at a time. Returns false if this fails. The player has
// then been told, or the game is loaded again.
Awaiter<bool> SavedCommands::Resend(SavedMessages saved) {
  // Ask the server which commands it has already run. If the server has another configuration than the client, this
  // fails, and nothing is sent. Otherwise, the server could take a command for something else.
  const std::optional<ConnectionInit> init = co_await InitConnection(_commands, _metadata.Version, _exceptions);
  if (!init) co_return false;

  // Keep only the commands that the server hasn't run yet.
  auto& messages = saved.Messages;
  std::erase_if(messages, [&](const auto& message) { return message->Index.Value() < init->CommandIndex; });
  Renumber(messages, init->CommandIndex);
  LogLost(saved.Lost, init->CommandIndex);
  Write(messages);

  Framework::MessageEncoder encoder;
  while (!messages.empty()) {
    const std::size_t count = std::min<std::size_t>(messages.size(), Network::NetworkOptions::MessagesMergingLimitMax);
    Shared::SendMessagesRequest batch;
    for (std::size_t i = 0; i < count; ++i) batch.Add(*messages[i], encoder);
    const Framework::Reply reply = co_await _commands.SendBeforeQueue(batch);

    // Nothing has been run if the server has another configuration or can't write to its disk.
    if (_commands.TryUpdate(reply)) co_return false;
    if (Replies::IsNotStored(reply)) {
      _exceptions.Process(NotStoredParameters(reply.AsLeft().ToString()));
      co_return false;
    }

    // The game goes on without these commands. Otherwise they would be refused at every start, and the player could
    // never play again.
    if (IsRefusedForGood(reply)) {
      SaveExtension::PutAside(SaveExtension::MessagesFileName, "the server answers " + reply.AsLeft().ToString());
      co_return true;
    }

    // If there is no valid reply, nobody knows what the server has run. The next start tries again.
    const auto replies = reply.IsRight() ? Replies::Split(reply.AsRight(), count) : std::nullopt;
    if (!replies || std::ranges::any_of(*replies, Replies::IsOutOfSync)) {
      const Framework::IValue& answer = reply.IsLeft() ? reply.AsLeft() : reply.AsRight();
      _exceptions.Process(Replies::ErrorOf(reply, fmt::format("{0}, Left: {1}", batch.ToString(), answer.ToString())));
      co_return false;
    }

    LogRefusals(messages, *replies, /*haveRulesChanged=*/saved.Configuration != _metadata.Version);
    messages.erase(messages.begin(), messages.begin() + static_cast<std::ptrdiff_t>(count));
    Write(messages);
  }
  co_return true;
}

}  // namespace Zendrik::Game
