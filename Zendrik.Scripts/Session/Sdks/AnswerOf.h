#pragma once

#include <algorithm>
#include <type_traits>

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Session/Running/Presence.h"

namespace Zendrik::Game {

// Exists while an outside service shows a form within the game, such as one in which the player pays. They may take as
// long as they like, so the time of AnswerOf stands still.
class OpenForm {
 public:
  OpenForm() { ++_count; }
  OpenForm(const OpenForm&) = delete;
  OpenForm& operator=(const OpenForm&) = delete;
  ~OpenForm() { --_count; }

  static bool IsAnyOpen() { return _count > 0; }

 private:
  static inline int _count = 0;
};

// Returns what an outside service answers, or `otherwise` if it hasn't answered after so many seconds. The time stands
// still while the player uses another application, for the service may have opened it.
template <class T>
Framework::Awaiter<T> AnswerOf(Framework::Awaiter<T> answer, std::type_identity_t<T> otherwise, double seconds = 10) {
  while (!answer.IsCompleted()) {
    if (seconds <= 0) co_return otherwise;
    co_await Engine::NextFrame();
    // When the player returns to the game, the first frame may count all the time that they were away.
    const bool isWaiting = IsPlayerHere() && !OpenForm::IsAnyOpen();
    if (isWaiting) seconds -= std::min(Engine::Time::UnscaledDelta(), 1.0f);
  }
  co_return co_await std::move(answer);
}

}  // namespace Zendrik::Game
