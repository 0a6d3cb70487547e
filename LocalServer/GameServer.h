#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Network.Client/EnetSockets.h"
#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"

namespace LocalServer {

// The game server, for clients on this machine. All of it runs in the calls of its owner's thread.
class GameServer {
 public:
  // Answers one message of a player: its wire name, and its fields as the full image holds them.
  using Handler = std::function<Framework::Reply(const std::string& uid, const std::string& type,
                                                 Framework::BinaryReadStream& fields)>;

  static constexpr std::int32_t MaxTypeLength = 64;

  // Listens on the loopback address, at any free port unless one is given.
  GameServer(Handler handler, Framework::AddressFamily family, std::uint16_t port = 0);
  ~GameServer();

  std::uint16_t Port() const { return _port; }

  // Lets the player in who comes with the token. The account service hands out both.
  void Grant(const std::string& uid, const std::string& token) { _players[uid].Token = token; }
  // Does what there is to do, and waits up to that long for more.
  void Serve(int milliseconds = 0);
  // For whoever waits for other things too: until the socket can be read, but no longer than so many milliseconds.
  int Socket() const { return _host->socket; }
  int RestTime() const;
  // False when the player is not connected. On channel 1 the payload travels as it is.
  bool Push(const std::string& uid, const Framework::Bytes& payload, std::uint8_t channel = 0);

  // Whether a client has yet to confirm something that was sent.
  bool IsSending() const;

  // A player's connection has ended, or another has taken its place.
  Framework::Event<const std::string&> Disconnected;

  // What a server does on a bad day:
  std::optional<std::string> RefuseWith;  // the answer to everybody who authorizes
  std::chrono::milliseconds AnswerAfter{0};
  void Cut(std::uint32_t reason = 0);  // ends all connections
  void Restart();                      // forgets all connections without a word

 private:
  struct Player {
    std::string Token;
    ENetPeer* Connection = nullptr;
  };
  // A connection carries its player once that is authorized, and each knows the other.
  using Players = std::map<std::string, Player>;

  using Time = std::chrono::steady_clock::time_point;
  struct Answer {
    Time Due;
    ENetPeer* Connection;
    Framework::PacketData Packet;
  };

  void Open();
  // Of those who don't sign in, the latest may stay.
  void KeepRoom(Time now);
  void Receive(ENetPeer& connection, std::span<const std::uint8_t> bytes, Time now);
  Framework::Reply Authorize(ENetPeer& connection, const Framework::ClientAuthorizePacket& packet);
  Framework::Reply Handle(ENetPeer& connection, const Framework::ClientRequestPacket& packet);
  void SendDueAnswers(Time now);
  void Forget(ENetPeer& connection);

  const Handler _handler;
  const Framework::AddressFamily _family;
  std::uint16_t _port;
  ENetHost* _host = nullptr;
  bool _isBehind = false;     // messages were left for the next turn
  std::vector<Time> _freeAt;  // when each place was last seen free
  Time _keptRoomAt;
  Framework::NetworkProtocol _protocol;
  Players _players;
  std::deque<Answer> _answers;
};

}  // namespace LocalServer
