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

// The connections of the game server, over which clients on this machine send messages and get replies and pushes. It
// has no thread of its own: everything happens while its owner calls Serve.
class GameServer {
 public:
  // Answers a player's message. The type is the message's name, such as "action_make_request", and the fields are its
  // encoded content.
  using Handler = std::function<Framework::Reply(const std::string& uid, const std::string& type,
                                                 Framework::BinaryReadStream& fields)>;

  static constexpr std::int32_t MaxTypeLength = 64;

  // Listens on the loopback address, which only this machine can reach. If the port is 0, takes any free one.
  GameServer(Handler handler, Framework::AddressFamily family, std::uint16_t port = 0);
  ~GameServer();

  std::uint16_t Port() const { return _port; }

  // Allows a client to connect as this player if it shows this token. The client has got both from the account service.
  void Grant(const std::string& uid, const std::string& token) { _players[uid].Token = token; }
  // Answers the messages that have arrived. If there are none, waits up to this long for one.
  void Serve(int milliseconds = 0);
  // Keeps the connections alive while Serve can't be called for long. Messages that arrive wait for the next Serve.
  void KeepAlive() { enet_host_service(_host, nullptr, 0); }
  // Socket and RestTime are for an owner who also waits for other things. Call Serve as soon as the socket can be read,
  // and at the latest after RestTime milliseconds.
  int Socket() const { return _host->socket; }
  int RestTime() const;
  // Sends bytes to a player's client. Returns false if the player is not connected. The game only uses channel 0.
  bool Push(const std::string& uid, const Framework::Bytes& payload, std::uint8_t channel = 0);

  // Returns whether something was sent that a client hasn't confirmed yet. A test can wait until this is false.
  bool IsSending() const;

  // Raised with the player's uid when the player's connection has ended, or was replaced by a new one.
  Framework::Event<const std::string&> Disconnected;

  // With these members, tests see how a client copes with a server in trouble:
  std::optional<std::string> RefuseWith;     // the answer to every client that wants to sign in
  std::chrono::milliseconds AnswerAfter{0};  // how long replies and pushes are held back
  void Cut(std::uint32_t reason = 0);        // ends all connections
  void Restart();                            // forgets all connections without telling the clients

 private:
  struct Player {
    std::string Token;
    ENetPeer* Connection = nullptr;
  };
  // All players who may connect, by uid. While a player is signed in, Player::Connection is their connection. The
  // connection also knows its player: its field `data` points to the player's entry in this map.
  using Players = std::map<std::string, Player>;

  using Time = std::chrono::steady_clock::time_point;
  // A reply or push that waits to be sent.
  struct Answer {
    Time Due;
    ENetPeer* Connection;
    Framework::PacketData Packet;
  };

  void Open();
  void ReceiveAll(int milliseconds, Time now);
  void MakeRoomForClients(Time now);
  void PreparePlaces(Time now);
  void EndOldStrangers();
  void Receive(ENetPeer& connection, std::span<const std::uint8_t> bytes, Time now);
  Framework::Reply Authorize(ENetPeer& connection, const Framework::ClientAuthorizePacket& packet);
  Framework::Reply Handle(ENetPeer& connection, const Framework::ClientRequestPacket& packet);
  void Link(Players::value_type& player, ENetPeer& connection);
  void SendInTurn(ENetPeer& connection, Framework::PacketData packet, Time now);
  void SendDueAnswers(Time now);
  void Forget(ENetPeer& connection);

  const Handler _handler;
  const Framework::AddressFamily _family;
  std::uint16_t _port;
  ENetHost* _host = nullptr;
  bool _hasMessagesLeft = false;  // whether the last Serve has left messages for the next one
  // There is a fixed number of places for connections. These are the times at which each place was last seen free. If a
  // place is taken now, this is about when its client has connected.
  std::vector<Time> _lastFreeAt;
  Time _lastMadeRoomAt;  // when MakeRoomForClients was last called
  Framework::NetworkProtocol _protocol;
  Players _players;
  std::deque<Answer> _answers;  // replies and pushes that are not sent yet, in their order
  // While a message is handled, its pushes wait here with their uids, because the reply is sent first.
  std::optional<std::vector<std::pair<std::string, Framework::Bytes>>> _heldPushes;
};

}  // namespace LocalServer
