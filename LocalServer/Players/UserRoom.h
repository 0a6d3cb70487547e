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

// Where the game server takes its players' messages, and where the features (LocalServer/Feature.h) meet. Each number
// is run once, by the rules that the client has too.
class UserRoom {
 public:
  static constexpr std::int64_t TickMs = 250;
  static constexpr std::int64_t MaxTimeAhead = 60'000;  // of a player, against the server

  struct Surroundings {
    LocalServer::Vault& Vault;
    const AccountService& Accounts;
    const Zendrik::Shared::Metadata& Metadata;
    const Framework::INow& Now;
    const std::string& StartAt;  // of new players
    bool AllowsDeveloperMessages = false;
    std::optional<std::uint64_t> Seed = std::nullopt;  // of new players and of Luck; any where it is missing
    bool LogsMessages = false;
  };

  explicit UserRoom(Surroundings surroundings);
  ~UserRoom();

  // For features.

  // Milliseconds since 1970, by the server's own clock. It never goes back, whatever date anybody sets on the machine:
  // the stamps of players and of the world, their days and their rounds all lie behind it.
  std::int64_t Now() const;
  const Zendrik::Shared::Metadata& Metadata() const { return _surroundings.Metadata; }
  const AccountService& Accounts() const { return _surroundings.Accounts; }
  // The same numbers for the same arguments, whenever and however often it is asked: Luck("raid", id, raidsSoFar).
  std::mt19937_64 Luck(std::string_view purpose, std::int64_t first = 0, std::int64_t second = 0) const;

  // Online or not. Null for a rival, and for an id that nobody has. Who is away is unloaded some time after the call.
  Player* Find(std::int64_t publicId);
  // By the token of their sign-in at the account service; null for any other text.
  Player* FindByToken(const std::string& token);
  // By public id.
  const std::vector<Player*>& Online() const { return _online; }
  // The public ids of all who have ever played here. Finding each of them loads each.
  const std::set<std::int64_t>& Everybody() const { return _everybody; }
  // The card of a player or a rival, as it is now; false for an id that nobody has.
  bool TryWriteCard(std::int64_t publicId, Zendrik::Shared::UserInfoData& card);

  // A record of the world.
  template <class T>
  T& Record() {
    _isWorldTouched = true;
    return _world.Get<T>(true);
  }
  template <class T>
  const T& Peek() const {
    return _world.Get<T>(false);
  }
  // Another feature; not while they are being made.
  template <class T>
  T& Get() const {
    for (const std::unique_ptr<Feature>& feature : _features) {
      if (T* const found = dynamic_cast<T*>(feature.get())) return *found;
    }
    throw Framework::KeyNotFoundError(typeid(T).name());
  }

  // For the services around it, and for tests.

  // What is for a player's client; it is raised ahead of any reply that follows.
  Framework::Event<const std::string&, const Framework::Bytes&> Pushed;

  Framework::Reply Handle(const std::string& uid, const std::string& type, Framework::BinaryReadStream& fields);
  // Nothing for a request that is another's.
  std::optional<HttpAnswer> Handle(const HttpRequest& request);
  void OnDisconnected(const std::string& uid);
  // Stores what has been changed from outside, and does what is due.
  void Serve();
  // Runs it like a call of a feature, and tells whether it has happened. Not from inside one.
  bool Change(const std::function<void()>& change);
  // Loaded or made when first asked for.
  Player& PlayerOf(const std::string& uid);
  // Tells those who are here when the server will stop; 0 calls it off.
  void AnnounceRestart(std::int64_t time);

 private:
  friend class Feature;
  friend class Player;

  using Rule = std::function<Framework::Reply(Player&, const Zendrik::Shared::UserMessage&)>;
  using Route = std::function<HttpAnswer(const HttpRequest&)>;
  // Null stands for a message without a number.
  using Messages = std::span<const std::unique_ptr<Zendrik::Shared::UserMessage>>;

  void AddRule(std::type_index message, Rule rule);
  void AddActionHook(std::string action, std::function<void(Player&)> hook);
  void AddRoute(std::string call, Route route);

  std::unique_ptr<Zendrik::Shared::UserMessage> Read(const std::string& type,
                                                     Framework::BinaryReadStream& fields) const;
  Framework::Reply AnswerBatch(const std::string& uid, Framework::BinaryReadStream& fields);
  std::vector<Framework::Reply> Answer(const std::string& uid, Messages messages);
  Framework::Reply Greet(Player& player, const Zendrik::Shared::UserMessage& message);
  Framework::Reply Run(Player& player, const Zendrik::Shared::UserMessage& message);
  Framework::Reply Apply(Player& player, const Zendrik::Shared::UserMessage& message);
  Framework::Reply SignIn(Player& player);
  void SetOnline(Player& player, bool isOnline);
  void UnloadThoseAway();
  void Notify(void (Feature::*hook)(Player&), Player& player);
  void Tick(Player& player);

  // Settles what it has changed, or takes that back where it gives false or throws.
  bool Try(std::string_view what, Framework::FunctionRef<bool()> work);
  // Whatever is tried next would take back with itself what has been changed outside of any call.
  void SettleOutsideChanges() {
    Try("A change", [] { return true; });
  }
  void Settle();
  // Stores all that is settled and pushes it; where that fails it is taken back, and this throws.
  void Commit();
  void LoadWorld();
  void SetClock();
  void NoteTime();
  void GoOnFrom(std::int64_t time);

  const Surroundings _surroundings;
  std::uint64_t _seed = 0;
  std::set<std::int64_t> _everybody;
  std::vector<Player*> _touched, _online, _arriving;
  std::map<Player*, bool> _settled;        // and whether their file has changed
  std::map<std::string, Player> _players;  // who is loaded
  std::int64_t _lookUps = 0;
  mutable Records _world;
  Records::Texts _settledWorld, _storedWorld;
  bool _isWorldTouched = false, _isWorldUnstored = false;
  std::optional<std::int64_t> _lastTick;
  std::int64_t _nextNote = 0;

  std::map<std::type_index, Rule> _rules;
  std::multimap<std::string, std::function<void(Player&)>, std::less<>> _actionHooks;
  std::map<std::string, Route> _routes;
  std::vector<std::unique_ptr<Feature>> _features;
};

}  // namespace LocalServer
