#pragma once

#include <optional>

#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Commands/MessagesSerializer.h"

// Carries unanswered commands from one run, or one lobby, to the next. "Messages.bin" is written two seconds after the
// queue begins to change, and at once when the application loses the focus, pauses, quits or reloads. A command stays
// in it until it is answered, also when the configuration changes meanwhile.
namespace Zendrik::Game {

class NetworkCommandsSerializationController final : public Engine::IPostLateTickable, public IDisposable {
 public:
  static constexpr double SaveDelay = 2;

  NetworkCommandsSerializationController(CommandManagerModel& commands, const ICommandChannel& channel,
                                         const Shared::Metadata& metadata, ExceptionsModel& exceptions);

  // Has the server run what an earlier lobby left, before the player is loaded. False after a failure, which is then on
  // the error bus; the file keeps the rest. Until this has succeeded, nothing else is written to the file.
  Awaiter<bool> SendSavedCommands();

  void PostLateTick() override;
  void Dispose() override;

 private:
  SavedMessages Load() const;
  Awaiter<bool> Resend(SavedMessages saved);
  void Write(std::span<const Shared::UserMessage* const> messages) const;
  void Write(const std::vector<std::unique_ptr<Shared::UserMessage>>& messages) const;
  void OnQueueChanged();
  void OnFocusChanged(bool hasFocus);
  void OnPauseChanged(bool isPaused);
  void SavePending();

  CommandManagerModel& _commands;
  const ICommandChannel& _channel;
  const Shared::Metadata& _metadata;
  ExceptionsModel& _exceptions;
  std::optional<double> _saveTime;
  std::string _account;
  bool _ownsFile = false;
  Framework::Subscription _queueChanged, _focusChanged, _pauseChanged, _quitting;
};

}  // namespace Zendrik::Game
