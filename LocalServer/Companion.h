#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "LocalServer/LocalServices.h"
#include "LocalServer/Players/PlayerFile.h"
#include "Orvane.Framework/Http/AccountMessages.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {

// Another player at the same services, for tests and the bot. A companion has neither a screen nor a connection: it
// calls the game server directly, so each message is answered at once.
//
//   Companion ann(Play.Services, "ann");   // in a GameTest, after Start() has made "player1"
//   ann.Send(SetUserNameRequest("Ann"));
//   ann.Make("dice_roll");                 // on her own state and at the server
//   ann.User().ReadOnly()...               // as the server has sent it last
//   Listener hears(ann.Events.PvpEmote.Handler, [&](int emote) { ... });
//   ann.Leave();
//
// A companion with the same device is the same player again, also if the services were restarted with the same folder.
// A running game calls services.Serve() in each frame. Without a game, the test has to call it. Otherwise OnArrive and
// OnTick of the server's features are never called.
class Companion {
 public:
  Companion(LocalServices& services, const std::string& device)
      : Token(Framework::Http::ReadMessage<Framework::Http::TokenResponse>(
                  services.Accounts.Handle({"POST", "/guest", {{"device_id", device}}, ""}).Body)
                  ->AuthToken),
        Uid(services.Accounts.UidOfToken(Token)),
        Id(PublicIdOf(Uid)),
        _room(services.Room),
        _pushes(_room.Pushed.Listen(Framework::On<&Companion::OnPush>(this))) {
    SignIn();
  }
  ~Companion() {
    if (_user) _user->DeactivateAll();
  }

  // Loads the player's state, as a client does when it starts.
  void SignIn() {
    const Framework::Reply reply = Send(Zendrik::Shared::GetUserDataRequest());
    if (_user) _user->DeactivateAll();
    if (!_user.emplace(Metadata()).ReadValue(reply.AsRight()))
      throw Framework::FormatError("No state was handed over.");
    _user->ActivateAll();
    _isConnected = true;
  }
  // What the server sends from now on doesn't arrive here.
  void Leave() {
    _isConnected = false;
    _room.OnDisconnected(Uid);
  }
  // Does what a client does whose line was cut: it still has the player's state.
  void Reconnect() {
    _isConnected = true;
    Send(Zendrik::Shared::SoftReconnectedRequest());
  }

  Framework::Reply Send(Zendrik::Shared::UserMessage&& message, std::optional<std::int64_t> index = std::nullopt) {
    message.Index.SetValue(index.value_or(AtServer().NextIndex()));
    Framework::BinaryWriteStream written;
    message.WriteBinary(written);
    const Framework::Bytes bytes = written.ToArray();
    Framework::BinaryReadStream fields(bytes);
    return _room.Handle(Uid, std::string(message.Type()), fields);
  }
  // Makes an action, such as "dice_roll", on the player's state here, as a client does, and then at the server. Returns
  // whether both have accepted it.
  bool Make(std::string_view id) {
    const Zendrik::Shared::ActionDescription& action = Metadata().Actions.Get(id);
    _user->Time().CurrentTime.SetValue(_room.Now());
    return action.Make(*_user).IsRight() &&
           Send(Zendrik::Shared::ActionMakeRequest(Metadata().Actions.Enum(), action, _room.Now())).IsRight();
  }

  Zendrik::Shared::UserClientData& User() { return *_user; }
  Player& AtServer() const { return _room.PlayerOf(Uid); }
  const Zendrik::Shared::Metadata& Metadata() const { return _room.Metadata(); }

  const std::string Token, Uid;
  const std::int64_t Id;
  Zendrik::Shared::ClientEvents Events;
  int Images = 0;  // how often the server has pushed ReadOnly()

 private:
  // The server sends events, and the player's ReadOnly() after a change. The payload's first byte says which it is.
  void OnPush(const std::string& uid, const Framework::Bytes& payload) {
    if (uid != Uid || !_isConnected) return;
    Framework::BinaryReadStream stream(payload);
    std::uint8_t kind;
    stream.TryReadByte(kind);
    const bool isEvent = kind == 0;
    if (isEvent) return Events.Handle(stream);
    ++Images;
    if (!_user->ReadOnly().ReadImage(stream)) throw Framework::FormatError("The image can't be read.");
  }

  UserRoom& _room;
  std::optional<Zendrik::Shared::UserClientData> _user;
  bool _isConnected = false;
  Framework::Subscription _pushes;
};

}  // namespace LocalServer
