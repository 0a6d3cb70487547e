#include "Zendrik.Scripts/Session/Network/UserEntityController.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "Engine/Log/Logger.h"

namespace Zendrik::Game {
namespace {

// The first byte of a message says what follows: an event, the server's part of the player's state, or only what has
// changed in this part.
enum : std::uint8_t { ClientEvent = 0, FullImage = 6, Delta = 7 };

constexpr std::size_t MaxPrinted = 1000;  // how many bytes of an unknown message are logged

}  // namespace

void UserEntityController::Activate() {
  _packetReceived = _peer.PacketReceived.OnCall.Listen(Framework::On<&UserEntityController::OnPacket>(this));
  _unreliablePacketReceived =
      _peer.UnreliablePacketReceived.OnCall.Listen(Framework::On<&UserEntityController::OnUnreliablePacket>(this));
}

void UserEntityController::Deactivate() {
  _packetReceived = {};
  _unreliablePacketReceived = {};
}

// `push` is a message that the server has sent by itself.
void UserEntityController::Handle(std::span<const std::uint8_t> push) {
  if (push.empty()) return;
  Framework::BinaryReadStream stream(push);
  std::uint8_t kind;
  stream.TryReadByte(kind);
  if (kind == ClientEvent) {
    _events.Handle(stream);  // something has happened: somebody has written in the chat, for example
  } else if (kind == FullImage || kind == Delta) {
    // _readOnly is the part of the player's state that only the server may change. The message contains all of it, or
    // only what has changed there (Delta).
    const bool wasRead = kind == Delta ? _readOnly.ReadDelta(stream) : _readOnly.ReadImage(stream);
    if (!wasRead) throw Framework::Error("The server's part of the player's state could not be read.");
  } else {
    Engine::Logger::LogError(fmt::format("Undefined ClientMessageType:{0}; bytes: '{1}'", kind,
                                         fmt::join(push.first(std::min(push.size(), MaxPrinted)), ",")));
  }
}

}  // namespace Zendrik::Game
