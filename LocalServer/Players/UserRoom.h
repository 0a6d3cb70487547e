#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "LocalServer/Players/Player.h"

namespace LocalServer {

// Where the game server takes its players' messages. Each number is run once, by the rules that the client has too.
class UserRoom {
 public:
  // Reaches the player ahead of any reply that follows.
  using Push = std::function<void(const std::string& uid, const Framework::Bytes& payload)>;

  UserRoom(Player::Surroundings surroundings, Push push) : _surroundings(surroundings), _push(std::move(push)) {}

  Framework::Reply Handle(const std::string& uid, const std::string& type, Framework::BinaryReadStream& fields);

  // Loaded or made when first asked for.
  Player& PlayerOf(const std::string& uid);
  // Tells those who have been here when the server will stop; 0 calls it off.
  void AnnounceRestart(std::int64_t time);

 private:
  std::unique_ptr<Zendrik::Shared::UserMessage> Read(const std::string& type,
                                                     Framework::BinaryReadStream& fields) const;
  Framework::Reply AnswerBatch(const std::string& uid, Framework::BinaryReadStream& fields);
  std::vector<Framework::Reply> Answer(const std::string& uid, Player::Messages messages);

  const Player::Surroundings _surroundings;
  const Push _push;
  std::map<std::string, Player> _players;
};

}  // namespace LocalServer
