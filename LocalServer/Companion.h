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

// Another player at the same services, without a screen or sockets: each message is answered at once.
//
//   Companion ann(Play.Services, "ann");   // in a GameTest after Start(), which takes "player1"
//   ann.Send(SetUserNameRequest("Ann"));
//   ann.Make("dice_roll");                 // on her own state and at the server
//   ann.User().ReadOnly()...               // follows the pushes
//   Listener hears(ann.Events.PvpEmote.Handler, [&](int emote) { ... });
//   ann.Leave();
//
// The same device is the same player again, also at later services on the same folder. Without a game whose frames do,
// call services.Serve() for ticks and arrivals.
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

  // As after a start of the client.
  void SignIn() {
    const Framework::Reply reply = Send(Zendrik::Shared::GetUserDataRequest());
    if (_user) _user->DeactivateAll();
    if (!_user.emplace(Metadata()).ReadValue(reply.AsRight()))
      throw Framework::FormatError("No state was handed over.");
    _user->ActivateAll();
    _isConnected = true;
  }
  void Leave() {
    _isConnected = false;
    _room.OnDisconnected(Uid);
  }
  void Reconnect() {
    _isConnected = true;
    Send(Zendrik::Shared::SoftReconnectedRequest());
  }

  // With the next number, unless one is given.
  Framework::Reply Send(Zendrik::Shared::UserMessage&& message, std::optional<std::int64_t> index = std::nullopt) {
    message.Index.SetValue(index.value_or(AtServer().NextIndex()));
    Framework::BinaryWriteStream written;
    message.WriteBinary(written);
    const Framework::Bytes bytes = written.ToArray();
    Framework::BinaryReadStream fields(bytes);
    return _room.Handle(Uid, std::string(message.Type()), fields);
  }
  // At the server's time; whether both sides have made it.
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
  int Images = 0;  // that were pushed

 private:
  void OnPush(const std::string& uid, const Framework::Bytes& payload) {
    if (uid != Uid || !_isConnected) return;
    Framework::BinaryReadStream stream(payload);
    std::uint8_t kind;
    stream.TryReadByte(kind);
    if (kind == 0) return Events.Handle(stream);
    ++Images;
    if (!_user->ReadOnly().ReadImage(stream)) throw Framework::FormatError("The image can't be read.");
  }

  UserRoom& _room;
  std::optional<Zendrik::Shared::UserClientData> _user;
  bool _isConnected = false;
  Framework::Subscription _pushes;
};

}  // namespace LocalServer
