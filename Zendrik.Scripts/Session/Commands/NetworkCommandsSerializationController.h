#pragma once

#include <memory>
#include <mutex>
#include <optional>

#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Commands/MessagesSerializer.h"

// Stores the commands that the server hasn't answered yet, and sends them again at the next start. So hardly anything
// that the player has done is lost when the game is killed.
//
// The file, "Messages.bin", is written two seconds after the command queue has changed, by another thread, for a busy
// disk may take seconds. It is written at once when the game loses the focus, is paused, ends or is loaded again. A
// command stays in the file until the server has answered it, or until an update has removed what it names.
namespace Zendrik::Game {

class NetworkCommandsSerializationController final : public Engine::IPostLateTickable, public IDisposable {
 public:
  static constexpr double SaveDelay = 2;

  NetworkCommandsSerializationController(CommandManagerModel& commands, const ICommandChannel& channel,
                                         const Shared::Metadata& metadata, ExceptionsModel& exceptions);

  // Sends the commands that are left from before. This must happen before the player's state is loaded, so that the
  // state contains their results. Returns false after a failure: the player has been told, or the game is loaded again.
  // The file keeps what hasn't been sent. New commands are written to the file only after this function has succeeded.
  Awaiter<bool> SendSavedCommands();

  void PostLateTick() override;
  void Dispose() override;

 private:
  SavedMessages Load() const;
  Awaiter<bool> Resend(SavedMessages saved);
  Framework::Bytes Serialize(std::span<const Shared::UserMessage* const> messages) const;
  Framework::Bytes SerializeQueue() const;
  void Write(const std::vector<std::unique_ptr<Shared::UserMessage>>& messages) const;
  void OnQueueChanged();
  void OnFocusChanged(bool hasFocus);
  void OnPauseChanged(bool isPaused);
  Awaiter<> SaveInBackground();
  void SavePending();
  void StopBackgroundSave();
  void OnNotStored(const std::exception& error);

  // Shared with the thread that writes the file.
  struct BackgroundSave {
    std::mutex Mutex;          // held by the thread while it writes
    bool IsCancelled = false;  // if true, the thread doesn't begin any more
  };

  CommandManagerModel& _commands;
  const ICommandChannel& _channel;
  const Shared::Metadata& _metadata;
  ExceptionsModel& _exceptions;
  std::optional<double> _saveTime;                  // when the file has to be written; empty if nothing has changed
  std::shared_ptr<BackgroundSave> _backgroundSave;  // null unless another thread writes the file, or is about to
  std::string _account;                             // whose commands these are
  bool _ownsFile = false;  // false while the file may hold commands of the last run, and after Dispose
  Framework::Subscription _queueChanged, _focusChanged, _pauseChanged, _quitting;
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
