#pragma once

#include <functional>
#include <map>
#include <memory>
#include <random>
#include <set>
#include <span>
#include <string>
#include <typeindex>

#include "LocalServer/HttpServer.h"
#include "LocalServer/Players/Player.h"
#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Framework/Time/Now.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"

namespace Zendrik::Shared {
struct UserInfoData;
}

namespace LocalServer {

class AccountService;
class Feature;
class Vault;

// Holds all players and features (LocalServer/Feature.h) of the game server, and answers the players' messages. Each
// message has a number and is run once, by the same rules as at the client.
//
// A call, such as one that handles a message, can change several players. All its changes are stored together or not at
// all, and the clients hear of them only after that:
//
//   1. A call consists of steps, such as a message, or the tick of one feature. Try runs a step. If the step fails, Try
//      takes back the changes of this step.
//   2. At the end of the call, Store writes all changes to the disk at once. If the disk can't be written, Store takes
//      back all changes of the call.
//   3. Only then does Store push the changes to the clients, and the call returns its reply.
class UserRoom {
 public:
  static constexpr std::int64_t TickMs = 250;
  static constexpr std::int64_t MaxTimeAhead = 60'000;  // how far a player's clock can be ahead of the server's

  struct Surroundings {
    LocalServer::Vault& Vault;
    const AccountService& Accounts;
    const Zendrik::Shared::Metadata& Metadata;
    const Framework::INow& Now;
    const std::string& StartAt;  // where in the game new players begin; empty for its beginning
    bool AllowsDeveloperMessages = false;
    std::optional<std::uint64_t> Seed = std::nullopt;  // for new players and for Luck; random if it is missing
    bool LogsMessages = false;
  };

  explicit UserRoom(Surroundings surroundings);
  ~UserRoom();

  // For features.

  // Returns the milliseconds since 1970 by the server's own clock. If somebody sets the machine's date back, this clock
  // goes back by 20 seconds at most. So features can compare Now() with times that they have stored.
  std::int64_t Now() const;
  const Zendrik::Shared::Metadata& Metadata() const { return _surroundings.Metadata; }
  const AccountService& Accounts() const { return _surroundings.Accounts; }
  // Returns a random generator. With the same arguments it always gives the same numbers, also after a restart of the
  // server: Luck("raid", id, raidsSoFar).
  std::mt19937_64 Luck(std::string_view purpose, std::int64_t first = 0, std::int64_t second = 0) const;

  // Returns the player with this public id, online or not. Returns null if there is none, and for made-up players.
  // Don't keep the pointer: players who are offline are unloaded some time after the call.
  Player* Find(std::int64_t publicId);
  // Returns the player who has got this token from the account service, or null.
  Player* FindByToken(const std::string& token);
  const std::vector<Player*>& Online() const { return _online; }  // sorted by public id
  // Returns the public ids of all who have ever played here. Calling Find for each of them loads all these players.
  const std::set<std::int64_t>& Everybody() const { return _everybody; }
  // Fills `info` with the name, avatar and power of a player, made-up or not. Returns false if nobody has this id.
  bool TryWriteUserInfo(std::int64_t publicId, Zendrik::Shared::UserInfoData& info);

  // Returns a feature's record about the world, for reading and changing.
  template <class T>
  T& Record() {
    _mayHaveChanged = true;
    return _world.Get<T>();
  }
  // Returns the record only for reading, which is cheaper.
  template <class T>
  const T& Peek() const {
    return _world.Peek<T>();
  }
  // Returns another feature. Don't call this in a feature's constructor, because the other one may not exist yet.
  template <class T>
  T& Get() const {
    for (const std::unique_ptr<Feature>& feature : _features) {
      if (T* const found = dynamic_cast<T*>(feature.get())) return *found;
    }
    throw Framework::KeyNotFoundError(typeid(T).name());
  }

  // The members from here on are for the server's other services, and for tests.

  // Tells a player's uid, and the bytes for their client.
  Framework::Event<const std::string&, const Framework::Bytes&> Pushed;

  // Runs a player's message, and returns the reply.
  Framework::Reply Handle(const std::string& uid, const std::string& type, Framework::BinaryReadStream& fields);
  // Returns nothing if no feature has a route for the request.
  std::optional<HttpAnswer> Handle(const HttpRequest& request);
  void OnDisconnected(const std::string& uid);
  // Calls the features' ticks if they are due, and stores all changes. Call this often.
  void Serve();
  // Stores what the function changes. If it throws, or if the disk can't be written, takes back the changes, and
  // returns false. Features must not call this: what they change is stored by itself.
  bool ChangeAndStore(const std::function<void()>& change);
  // Makes a new player if the account has none yet.
  Player& PlayerOf(const std::string& uid);
  // Tells the clients when the server will stop, also those that connect later. Pass 0 if it won't stop after all.
  void AnnounceRestart(std::int64_t time);

 private:
  friend class Feature;
  friend class Player;

  using Rule = std::function<Framework::Reply(Player&, const Zendrik::Shared::UserMessage&)>;
  using Route = std::function<HttpAnswer(const HttpRequest&)>;
  // Several messages of one player. Null stands for a message whose number can't be read.
  using Messages = std::span<const std::unique_ptr<Zendrik::Shared::UserMessage>>;
  // What the server still has to do for some messages after it has stored their changes.
  struct AfterStore {
    bool MarksAsOnline = false;  // whether the player has started the game or reconnected, and so is online now
    std::vector<std::string> LogLines;
  };

  void AddRule(std::type_index message, Rule rule);
  void AddActionHook(std::string action, std::function<void(Player&)> hook);
  void AddRoute(std::string call, Route route);
  HttpAnswer AnswerBy(const std::string& call, const Route& route, const HttpRequest& request);

  std::unique_ptr<Zendrik::Shared::UserMessage> Read(const std::string& type,
                                                     Framework::BinaryReadStream& fields) const;
  Framework::Reply AnswerBatch(const std::string& uid, Framework::BinaryReadStream& fields);
  void LogIfStartAtIsIgnored(const std::string& uid) const;
  void CatchUpWithClockOf(const Player& player);
  std::vector<Framework::Reply> Answer(const std::string& uid, Messages messages);
  Framework::Reply AnswerInTurn(Player& player, const Zendrik::Shared::UserMessage* message, AfterStore& afterStore);
  Framework::Reply AnswerNext(Player& player, const Zendrik::Shared::UserMessage& message, AfterStore& afterStore);
  Framework::Reply AnswerAgain(Player& player, const Zendrik::Shared::UserMessage& message, AfterStore& afterStore);
  Framework::Reply Greet(Player& player, const Zendrik::Shared::UserMessage& message);
  Framework::Reply Run(Player& player, const Zendrik::Shared::UserMessage& message);
  Framework::Reply Apply(Player& player, const Zendrik::Shared::UserMessage& message);
  void TellFeatures(Player& player, const Zendrik::Shared::UserMessage& message);
  bool TryApplyForDeveloper(Player& player, const Zendrik::Shared::UserMessage& message);
  Framework::Reply SignIn(Player& player);
  void MarkAsOnline(Player& player);
  void SetOnline(Player& player, bool isOnline);
  void UnloadThoseAway();
  void Notify(void (Feature::*hook)(Player&), Player& player);
  void WelcomeArrivals();
  void Tick();
  void Tick(Player& player);

  // Calls `step`, such as the tick of one feature. If it throws or returns false, takes back all that it has changed,
  // and returns false. Errors are logged under `name`.
  template <class Step>
  bool Try(std::string_view name, const Step& step) {
    if constexpr (std::is_void_v<std::invoke_result_t<Step>>) {
      return TryStep(name, [&] {
        step();
        return true;
      });
    } else {
      return TryStep(name, step);
    }
  }
  bool TryStep(std::string_view name, Framework::FunctionRef<bool()> step);
  void CommitStep();
  void RollBackStep();
  void Store();
  bool TryStore();
  void WriteFiles();
  void LoadWorld();
  void SetClock();
  void KeepClockFromGoingBack();
  void StoreTimeIfDue();
  void SetClockForward(std::int64_t time);

  const Surroundings _surroundings;
  std::uint64_t _seed = 0;
  std::set<std::int64_t> _everybody;
  std::map<std::string, Player> _players;  // those who are loaded, by uid
  std::int64_t _lookUps = 0;               // how often PlayerOf was called
  std::vector<Player*> _online;            // sorted by public id
  std::vector<Player*> _arriving;          // whose OnArrive is called in the next Serve

  Records _world;
  Records::Texts _storedWorld;   // the content of the world's file on the disk
  bool _mayHaveChanged = false;  // whether a player or _world may have changed since the last step
  bool _isAllStored = true;      // whether no step has changed anything since the last Store

  std::optional<std::int64_t> _announcedRestart;  // the time that AnnounceRestart was given last

  std::optional<std::int64_t> _lastTick;
  std::int64_t _nextNote = 0;  // when StoreTimeIfDue stores the time again

  std::map<std::type_index, Rule> _rules;
  std::multimap<std::string, std::function<void(Player&)>, std::less<>> _actionHooks;
  std::map<std::string, Route> _routes;
  std::vector<std::unique_ptr<Feature>> _features;
};

}  // namespace LocalServer
