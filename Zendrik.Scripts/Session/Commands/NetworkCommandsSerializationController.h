#pragma once

#include <optional>

#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Commands/MessagesSerializer.h"

// Carries unanswered commands from one run, or one lobby, to the next. "Messages.bin" is written two seconds after the
// queue begins to change, and at once when the application loses the focus, pauses, quits or reloads. A command stays
// in it until it is answered; "Messages.owner" beside it says for which account and configuration it was written.
namespace Zendrik::Game {

class NetworkCommandsSerializationController final : public Engine::IPostLateTickable, public IDisposable {
 public:
  static constexpr double SaveDelay = 2;
  static constexpr std::string_view OwnerFileName = "Messages.owner";

  NetworkCommandsSerializationController(CommandManagerModel& commands, const ICommandChannel& channel,
                                         const Shared::Metadata& metadata, ExceptionsModel& exceptions);

  // Has the server run what an earlier lobby left, before the player is loaded. False after a failure, which is then on
  // the error bus; the file keeps the rest. Until this has succeeded, nothing else is written to the file.
  Awaiter<bool> SendSavedCommands();

  void PostLateTick() override;
  void Dispose() override;

 private:
  MessagesSerializer::Messages Load() const;
  Awaiter<bool> Resend(MessagesSerializer::Messages saved);
  void OnQueueChanged();
  void OnFocusChanged(bool hasFocus);
  void OnPauseChanged(bool isPaused);
  void SavePending();

  CommandManagerModel& _commands;
  const ICommandChannel& _channel;
  const Shared::Metadata& _metadata;
  ExceptionsModel& _exceptions;
  std::optional<double> _saveTime;
  bool _ownsFile = false;
  Framework::Subscription _queueChanged, _focusChanged, _pauseChanged, _quitting;
};

}  // namespace Zendrik::Game
