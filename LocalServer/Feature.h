#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "LocalServer/HttpServer.h"
#include "LocalServer/Players/Replies.h"
#include "LocalServer/Players/UserRoom.h"
#include "Orvane.Local.Shared/Time/TimeData.h"

// The server's side of a feature, such as the friends or the shop. To add one, write a class like this in a file of its
// own, anywhere below this folder. The last line makes the server use it:
//
//   struct Waves {
//     static constexpr const char* RecordName = "waves";
//     int Received = 0;
//     static constexpr Framework::Members<&Waves::Received> DeclareFields;
//   };
//
//   class Waving final : public Feature {
//    public:
//     explicit Waving(UserRoom& room) : Feature(room) {
//       OnMessage(&Waving::Wave);
//       AfterAction("wave_back", &Waving::OnWavedBack);
//       Route("POST /waves", &Waving::Count);
//     }
//
//    private:
//     Reply Wave(Player& sender, const WaveRequest& message) {
//       Player* const other = Room.Find(message.PlayerId.Value());
//       if (!other) return Replies::Error();
//       ++other->Record<Waves>().Received;
//       other->State().ReadOnly()...;                 // what changes here is sent to the other player's client
//       other->Tell(Events().PvpEmote, 4);
//       return Framework::Right(Framework::LongValue(7));
//     }
//   };
//   const Joins<Waving> services;
//
// Whenever the server calls a function of a feature, the function can change any player, and any record about a player
// or the world. All these changes are stored together, so a crash can't separate them. Only then are the clients sent
// the changes in ReadOnly(), the events, and the reply. If the function throws or refuses the message, all that it has
// changed is taken back. For this to work, a feature has to keep some rules:
//
//   - Keep everything that matters in records. Members of the class are not stored, and not taken back.
//   - Don't keep a reference to a Player, a state or a record after the function has returned, because the server may
//     replace or unload them. Keep public ids instead.
//   - In a player's state, change only ReadOnly(). The client is not sent changes anywhere else, so it has to make them
//     by itself. For the same reason, never draw from the state's random streams: take random numbers from Room.Luck.
namespace LocalServer {

using Framework::Reply;

class Feature {
 public:
  virtual ~Feature() = default;

  virtual void OnStart() {}
  // Called four times a second. If the clock jumps, Room.Now() may be hours later than at the last call.
  virtual void OnTick() {}
  // Called after OnTick for a player who is online. Returns when to call it for this player again: 0 stands for the
  // next tick, and NeverTs for never. When the player has changed, it is called at the next tick in any case.
  virtual std::int64_t OnPlayerTick(Player&) { return Zendrik::Shared::NeverTs; }

  // Called when a player starts the game, before the client gets the player's state. This is the place to catch up on
  // the time that the player was away.
  virtual void OnSignIn(Player&) {}
  // The client still has the player's state. Only ReadOnly(), the part that the server changes, is sent to it again.
  virtual void OnReconnect(Player&) {}
  // Called shortly after OnSignIn or OnReconnect. From now on, events can be sent to the client.
  virtual void OnArrive(Player&) {}
  // Not called when the server ends.
  virtual void OnLeave(Player&) {}

  // Not called for messages that were refused. If this throws, the message is refused after all.
  virtual void AfterMessage(Player&, const Zendrik::Shared::UserMessage&) {}
  // Called before the client is sent the player's ReadOnly(), to bring values up to date that change with the time.
  virtual void BeforePush(Player&) {}

 protected:
  explicit Feature(UserRoom& room) : Room(room) {}

  // Makes the server answer a kind of message by this function, instead of by a rule in MessageRules.cpp. To refuse the
  // message, the function returns an error, such as Replies::Error(). If the message has a time, the sender's clock has
  // already been set to it.
  template <class Self, class TMessage>
  void OnMessage(Reply (Self::*rule)(Player& sender, const TMessage& message)) {
    Room.AddRule(typeid(TMessage), [this, rule](Player& sender, const Zendrik::Shared::UserMessage& message) {
      return (static_cast<Self*>(this)->*rule)(sender, static_cast<const TMessage&>(message));
    });
  }
  // If the function throws, the action is refused after all.
  template <class Self>
  void AfterAction(std::string action, void (Self::*hook)(Player& player)) {
    Room.AddActionHook(std::move(action), std::bind_front(hook, static_cast<Self*>(this)));
  }
  // Makes the web service answer a call such as "POST /shop/orders" by this function. If the call ends in "/", the
  // function also gets all paths below it. A status of 400 or more refuses the request, so its changes are taken back.
  template <class Self>
  void Route(std::string call, HttpAnswer (Self::*route)(const HttpRequest& request)) {
    Room.AddRoute(std::move(call), std::bind_front(route, static_cast<Self*>(this)));
  }

  UserRoom& Room;
};

using FeatureMaker = std::unique_ptr<Feature> (*)(UserRoom& room);
// The keys are the names of the features' classes. The server calls the features in this order.
std::map<std::string, FeatureMaker>& FeatureMakers();

// Makes the server use the feature T. Write "const Joins<T> services;" in the feature's file.
template <class T>
struct Joins {
  Joins() {
    FeatureMakers()[typeid(T).name()] = [](UserRoom& room) -> std::unique_ptr<Feature> {
      return std::make_unique<T>(room);
    };
  }
};

}  // namespace LocalServer
