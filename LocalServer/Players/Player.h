#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Framework/Time/Now.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace LocalServer {

// One player as the server keeps them: their state, and the number of the message that is run next. Both stand in one
// file, in the open form, which outlasts a change of the configuration.
class Player {
 public:
  // Null stands for a message that can't be read.
  using Messages = std::span<const std::unique_ptr<Zendrik::Shared::UserMessage>>;

  struct Surroundings {
    const Engine::Files& Files;
    const Zendrik::Shared::Metadata& Metadata;
    const Framework::INow& Now;
    bool AllowsDeveloperMessages = false;
    std::optional<std::uint64_t> Seed = std::nullopt;  // of new players; each has another where it is missing
    bool LogsMessages = false;
    const std::string* StartAt = nullptr;  // of new players
  };

  // The stored player, or a new one.
  Player(const Surroundings& surroundings, std::string uid);
  ~Player();

  Zendrik::Shared::UserClientData& State() const { return *_state; }
  std::int64_t NextIndex() const { return _nextIndex; }

  // One reply for each message. What they did is on the disk by then; where it can't be stored, this throws, and the
  // object is of no further use.
  std::vector<Framework::Reply> Answer(Messages messages);
  // For changes that no message has made.
  void Store();

 private:
  Framework::Reply Run(const Zendrik::Shared::UserMessage& message);
  Framework::Reply Greet(const Zendrik::Shared::UserMessage& message) const;
  Framework::IValue HandOverState();
  void MakeNew();
  bool TryLoad();
  bool TryTake(const Framework::IValue& state);
  void Replace(std::unique_ptr<Zendrik::Shared::UserClientData> state);
  std::int64_t Now() const;

  const Surroundings& _surroundings;
  const std::string _uid;
  std::unique_ptr<Zendrik::Shared::UserClientData> _state;
  std::int64_t _nextIndex = 0;
};

}  // namespace LocalServer
