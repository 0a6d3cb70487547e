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

// The server's side of a feature. It joins by one line of its own file, anywhere below this folder:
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
//       Answer(&Waving::Wave);
//       AfterAction("wave_back", &Waving::OnWavedBack);
//       Route("POST /waves", &Waving::Count);
//     }
//
//    private:
//     Reply Wave(Player& sender, const WaveRequest& message) {
//       Player* const other = Room.Find(message.PlayerId.Value());
//       if (!other) return Replies::Error();
//       ++other->Record<Waves>().Received;
//       other->State().ReadOnly()...;                 // its image is pushed, for it has changed
//       other->Tell(Events().PvpEmote, 4);
//       return Framework::Right(Framework::LongValue(7));
//     }
//   };
//   const Joins<Waving> services;
//
// Every call of a feature is all or nothing. It may change any player, and any record of a player or of the world. When
// it ends, all of that is stored in one step, which no kill can split; then images are pushed, then events, then the
// reply goes out. Where it refuses or throws, or leaves a state that can't be written, nothing has happened. So:
//  - What matters lives in records, not in members, which are neither stored nor taken back.
//  - States and records are replaced when something is taken back, and a Player goes some time after they have left:
//    keep no reference to any beyond the call, but public ids.
//  - Of a state, write only what the server owns, and never move its clock or draw from its random streams. Room.Luck
//    is the server's own chance.
namespace LocalServer {

using Framework::Reply;

class Feature {
 public:
  virtual ~Feature() = default;

  // The server has started, perhaps after a kill.
  virtual void OnStart() {}
  // Four times a second by Room.Now(), and once after a jump of the clock.
  virtual void OnTick() {}
  // Then for each player who is online. Gives when to call it next, which any change of the player brings forward to
  // the next tick: NeverTs where it waits for the player alone, 0 where it watches others.
  virtual std::int64_t OnPlayerTick(Player&) { return Zendrik::Shared::NeverTs; }

  // After their saved commands and before their state is handed over: the place to catch up on the time away.
  virtual void OnSignIn(Player&) {}
  // The line was cut and is back; the client has kept its state, and gets an image.
  virtual void OnReconnect(Player&) {}
  // After the reply to either, so the client can be told events.
  virtual void OnArrive(Player&) {}
  // The connection has ended. Not called when the server does.
  virtual void OnLeave(Player&) {}

  // After each message that was not refused, and as a part of it.
  virtual void AfterMessage(Player&, const Zendrik::Shared::UserMessage&) {}
  // An image is about to be pushed: the last moment to write into it.
  virtual void BeforePush(Player&) {}

 protected:
  explicit Feature(UserRoom& room) : Room(room) {}

  // The rule for a kind of message, in place of any in MessageRules.cpp. A reply on the left refuses. Where the message
  // has a time, it has been checked, and the sender's clock stands at it.
  template <class Self, class TMessage>
  void Answer(Reply (Self::*rule)(Player& sender, const TMessage& message)) {
    Room.AddRule(typeid(TMessage), [this, rule](Player& sender, const Zendrik::Shared::UserMessage& message) {
      return (static_cast<Self*>(this)->*rule)(sender, static_cast<const TMessage&>(message));
    });
  }
  // After a player has made that action, and as a part of it.
  template <class Self>
  void AfterAction(std::string action, void (Self::*hook)(Player& player)) {
    Room.AddActionHook(std::move(action), std::bind_front(hook, static_cast<Self*>(this)));
  }
  // A call at the web service, as in "POST /shop/orders". One that ends in "/" takes all paths below it. A status of
  // 400 or more refuses.
  template <class Self>
  void Route(std::string call, HttpAnswer (Self::*route)(const HttpRequest& request)) {
    Room.AddRoute(std::move(call), std::bind_front(route, static_cast<Self*>(this)));
  }

  UserRoom& Room;
};

using FeatureMaker = std::unique_ptr<Feature> (*)(UserRoom& room);
// By the names of their classes, which is the order in which they are called.
std::map<std::string, FeatureMaker>& FeatureMakers();

template <class T>
struct Joins {
  Joins() {
    FeatureMakers()[typeid(T).name()] = [](UserRoom& room) -> std::unique_ptr<Feature> {
      return std::make_unique<T>(room);
    };
  }
};

}  // namespace LocalServer
