#include "LocalServer/Players/UserRoom.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "Engine/Log/Log.h"
#include "LocalServer/AccountService.h"
#include "LocalServer/Feature.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "LocalServer/Players/PlayerFile.h"
#include "LocalServer/Vault.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Time/TimeData.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;

constexpr const char* WorldFile = "World.json";
constexpr std::size_t MaxLoadedOffline = 32;  // players who stay loaded although they are offline

// The seed from which Luck makes its random numbers.
struct WorldSeed {
  static constexpr const char* RecordName = "seed";
  std::int64_t Value = 0;
  static constexpr Members<&WorldSeed::Value> DeclareFields;
};

struct ServerClock {
  static constexpr const char* RecordName = "clock";
  std::int64_t Ahead = 0;  // milliseconds that the server's clock is ahead of the machine's
  std::int64_t Noted = 0;  // Now() when it was stored last
  static constexpr Members<&ServerClock::Ahead, &ServerClock::Noted> DeclareFields;
};

}  // namespace

std::map<std::string, FeatureMaker>& FeatureMakers() {
  static std::map<std::string, FeatureMaker> makers;
  return makers;
}

// Loads what the server has stored about all players together, and creates the features, such as friendships and
// tournaments. Single players are only loaded when somebody asks for them.
UserRoom::UserRoom(Surroundings surroundings) : _surroundings(surroundings) {
  // Find out who has ever played here. Somebody who has an account, but no player's file, hasn't played yet.
  for (const std::string& uid : Accounts().Uids()) {
    if (_surroundings.Vault.Has(PlayerFileOf(uid))) _everybody.insert(PublicIdOf(uid));
  }
  LoadWorld();
  for (const auto& [name, make] : FeatureMakers()) _features.push_back(make(*this));
  for (const auto& feature : _features) Change([&] { feature->OnStart(); });
}

UserRoom::~UserRoom() = default;

// Loads the world: what the server has stored about all players together, such as the tournaments, its clock, and the
// seed of its random numbers.
void UserRoom::LoadWorld() {
  _storedWorld = nlohmann::json::parse(_surroundings.Vault.Read(WorldFile).value_or("{}"));
  _world.Load(_storedWorld);
  SetClock();

  // Use the seed that the server was started with, if there is one. Otherwise, use the seed that an earlier run has
  // stored.
  _seed = _surroundings.Seed.value_or(Peek<WorldSeed>().Value);
  const bool hasSeed = _surroundings.Seed || _seed != 0;  // 0 means that none was stored yet
  if (hasSeed) return;

  // Store a random seed, so that Luck gives the same numbers after a restart.
  std::random_device device;
  _seed = std::uint64_t{device()} << 31 ^ device();  // 63 bits, which fit into WorldSeed::Value
  Change([this] { Record<WorldSeed>().Value = static_cast<std::int64_t>(_seed); });
}

std::int64_t UserRoom::Now() const {
  return static_cast<std::int64_t>(_surroundings.Now.Get()) + Peek<ServerClock>().Ahead;
}

// Sets the server's clock when the server starts. The clock shows the machine's time, unless the machine's date was set
// back since the server last ran. Then the clock goes on from the time that was stored last.
void UserRoom::SetClock() {
  const auto machineTime = static_cast<std::int64_t>(_surroundings.Now.Get());
  const std::int64_t lastStoredTime = Peek<ServerClock>().Noted;
  const bool wasSetBack = machineTime < lastStoredTime;
  // `Ahead` is how far the server's clock is ahead of the machine's.
  if (wasSetBack) {
    SetClockForward(lastStoredTime);
  } else if (Peek<ServerClock>().Ahead != 0) {
    Change([this] { Record<ServerClock>().Ahead = 0; });  // the server's clock shows the machine's time again
  }
}

// Called at each tick. If somebody has just set the machine's date back, the server's clock has gone back, too. This
// must not happen, because features compare the clock with times that they have stored. In this case, sets the clock to
// the last stored time, which is at most 20 seconds old.
void UserRoom::KeepClockFromGoingBack() {
  const std::int64_t lastStoredTime = Peek<ServerClock>().Noted;
  SetClockForward(lastStoredTime);
}

// Called at each tick. Stores the time every 20 seconds, so that the next start of the server can go on from it.
void UserRoom::StoreTimeIfDue() {
  if (Now() < _nextNote) return;
  constexpr std::int64_t interval = 20'000;
  _nextNote = Now() + interval;
  Change([this] { Record<ServerClock>().Noted = Now(); });
}

// Sets the server's clock to this time. Does nothing if the clock is already past it.
void UserRoom::SetClockForward(std::int64_t time) {
  const std::int64_t missing = time - Now();
  if (missing > 0) Change([&] { Record<ServerClock>().Ahead += missing; });
}

std::mt19937_64 UserRoom::Luck(std::string_view purpose, std::int64_t first, std::int64_t second) const {
  const std::string key = fmt::format("{} {} {} {}", _seed, purpose, first, second);
  std::seed_seq seeds(key.begin(), key.end());
  return std::mt19937_64(seeds);
}

// Returns the player of this account. If the player isn't loaded, loads them, or makes a new one.
Player& UserRoom::PlayerOf(const std::string& uid) {
  // If there is no entry with this uid, try_emplace adds one. The constructor of Player then loads the player, or makes
  // a new one.
  const auto [entry, isNewlyLoaded] = _players.try_emplace(uid, *this, uid);
  if (isNewlyLoaded) _everybody.insert(PublicIdOf(uid));  // the list of all who have ever played

  // Note the order in which players are asked for. UnloadThoseAway keeps the latest ones.
  ++_lookUps;
  entry->second._lastLookUp = _lookUps;
  return entry->second;
}

Player* UserRoom::Find(std::int64_t publicId) {
  return _everybody.contains(publicId) ? &PlayerOf(UidOf(publicId)) : nullptr;
}

Player* UserRoom::FindByToken(const std::string& token) {
  const std::string uid = Accounts().UidOfToken(token);
  return uid.empty() ? nullptr : Find(PublicIdOf(uid));
}

// Fills the card, which other players see, with the name, avatar and power of a player or of a made-up player. Returns
// false if nobody has this id.
bool UserRoom::TryWriteCard(std::int64_t publicId, UserInfoData& card) {
  if (const MadeUpPlayer* const person = FindMadeUpPlayer(publicId)) {
    person->WriteCard(card);
    return true;
  }
  const Player* const player = Find(publicId);
  if (!player) return false;
  const IUser& user = player->State();
  card.PublicId.SetValue(publicId);
  card.Set(user.Name().Value(), user.Avatar().Value(), PowerOf(user));
  return true;
}

void UserRoom::AnnounceRestart(std::int64_t time) {
  _announcedRestart = time;
  Change([&] {
    for (auto& [uid, player] : _players) player.Tell(Events().RestartTsChanged, time);
  });
}

void UserRoom::AddRule(std::type_index message, Rule rule) {
  if (!_rules.emplace(message, std::move(rule)).second) throw DuplicateKeyError(message.name());
}

void UserRoom::AddActionHook(std::string action, std::function<void(Player&)> hook) {
  _actionHooks.emplace(std::move(action), std::move(hook));
}

void UserRoom::AddRoute(std::string call, Route route) {
  if (!_routes.emplace(call, std::move(route)).second) throw DuplicateKeyError(call);
}

// Answers a web request by the function that a feature has registered for it, which is called a route. Returns nothing
// if no feature has one.
std::optional<HttpAnswer> UserRoom::Handle(const HttpRequest& request) {
  const std::string call = request.Method + " " + request.Path;
  for (const auto& [registered, route] : _routes) {
    // The route for "GET /UsersAvatars/" also answers "GET /UsersAvatars/bot_avatar_3".
    const bool takesAllBelow = registered.ends_with('/');
    const bool isMeant = takesAllBelow ? call.starts_with(registered) : call == registered;
    if (isMeant) return AnswerBy(registered, route, request);
  }
  return std::nullopt;
}

// Calls a feature's function for this request, and stores what it has changed. If the function refuses the request, Try
// takes back the changes.
HttpAnswer UserRoom::AnswerBy(const std::string& call, const Route& route, const HttpRequest& request) {
  HttpAnswer answer{500, ""};  // stays if the function throws
  const auto isAccepted = [&] { return answer.Status < 400; };
  const bool areChangesKept = Try(call, [&] {
    answer = route(request);
    return isAccepted();
  });
  Store();

  // The function may have accepted the request, but stored a value that the player's client can't read. Try has then
  // taken back all changes. So don't answer that the request has succeeded.
  if (isAccepted() && !areChangesKept) return {500, ""};
  return answer;
}

// Notes whether the player is online. The list _online has all players who are, sorted by public id.
void UserRoom::SetOnline(Player& player, bool isOnline) {
  if (player._isOnline == isOnline) return;
  player._isOnline = isOnline;

  const auto place = std::ranges::lower_bound(_online, player.PublicId(), {}, &Player::PublicId);
  if (isOnline) {
    _online.insert(place, &player);
  } else {
    _online.erase(place);
  }
}

// Removes players who are offline from memory if there are too many of them. Players are also loaded while they are
// offline, for example when somebody raids them. Those who were asked for last stay loaded, because they may be about
// to come online.
void UserRoom::UnloadThoseAway() {
  if (_players.size() <= _online.size() + MaxLoadedOffline) return;

  std::vector<std::map<std::string, Player>::iterator> offline;
  for (auto player = _players.begin(); player != _players.end(); ++player) {
    const bool hasUnstoredChanges = player->second._mayHaveChanged;
    if (!player->second.IsOnline() && !hasUnstoredChanges) offline.push_back(player);
  }

  // Keep the players who were asked for last, and unload the others. Keep only half as many as are allowed, so that
  // there is room for the next ones.
  std::ranges::sort(offline, std::greater(), [](const auto& player) { return player->second._lastLookUp; });
  for (std::size_t i = MaxLoadedOffline / 2; i < offline.size(); ++i) _players.erase(offline[i]);
}

// Called when a player's connection has ended. Tells the features, and stores what they change.
void UserRoom::OnDisconnected(const std::string& uid) {
  const auto found = _players.find(uid);
  if (found == _players.end() || !found->second.IsOnline()) return;

  Player& player = found->second;
  SetOnline(player, false);
  std::erase(_arriving, &player);  // if they had only just connected, OnArrive is no longer called for them
  Notify(&Feature::OnLeave, player);
  TryStore();
}

// Calls the function `hook`, such as Feature::OnLeave, of each feature. If one feature fails, the others are still
// called.
void UserRoom::Notify(void (Feature::*hook)(Player&), Player& player) {
  for (const auto& feature : _features) {
    Try(player.Uid(), [&] { (*feature.*hook)(player); });
  }
}

// Called again and again. Calls the features that have something to do at this time, and stores what they have changed.
void UserRoom::Serve() {
  WelcomeArrivals();  // calls the features for the players who have just come online

  const std::int64_t tick = Now() / TickMs;
  const bool isTickDue = tick != _lastTick;
  _lastTick = tick;
  if (isTickDue) Tick();

  TryStore();
  UnloadThoseAway();
}

// Lets the features greet the players who have come online since the last call. By now, these players' clients have got
// the replies to their sign-ins, so that events can be sent to them.
void UserRoom::WelcomeArrivals() {
  for (Player* const player : std::exchange(_arriving, {})) {
    // Tell the player when the server will restart. They may not have been connected when this was announced.
    if (_announcedRestart) player->Tell(Events().RestartTsChanged, *_announcedRestart);
    Notify(&Feature::OnArrive, *player);
  }
}

// Called four times a second. Lets each feature do what is due. Then calls the features' OnPlayerTick for the players
// who have changed, and for those for whom a feature has asked to be called by now.
void UserRoom::Tick() {
  KeepClockFromGoingBack();  // somebody may have set the machine's date back
  StoreTimeIfDue();          // after a restart, the clock must not show an earlier time either
  for (const auto& feature : _features) {
    Try("A tick", [&] { feature->OnTick(); });
  }
  for (Player* const player : _online) {
    if (player->_hasChangedSinceTick || Now() >= player->_nextTick) Tick(*player);
  }
}

// Calls OnPlayerTick of all features for this player, and notes when the first of them wants to be called again.
void UserRoom::Tick(Player& player) {
  player._hasChangedSinceTick = false;  // true again if a feature changes the player below
  player._nextTick = NeverTs;
  for (const auto& feature : _features) {
    // When the feature wants to be called again. If the feature fails, this stays 0, which means at the next tick.
    std::int64_t next = 0;
    Try(player.Uid(), [&] { next = feature->OnPlayerTick(player); });
    player._nextTick = std::min(player._nextTick, next);
  }
}

bool UserRoom::Change(const std::function<void()>& change) {
  const bool hasSucceeded = Try("A change", change);
  const bool isStored = TryStore();
  return hasSucceeded && isStored;
}

// Runs one step, such as a message of a player or the tick of one feature. If the step throws or returns false, takes
// back all that it has changed, and returns false.
bool UserRoom::TryStep(std::string_view name, FunctionRef<bool()> step) {
  try {
    KeepChanges();  // what was changed before is not taken back with this step
    if (step()) {
      KeepChanges();
      return true;
    }
  } catch (const std::exception& error) {
    Engine::Log::Error(fmt::format("{} failed at the server: {}", name, error.what()));
  }
  TakeBackChanges();
  return false;
}

// Keeps all that has changed so far: TakeBackChanges only takes back what changes after this. Called before and after
// each step, such as a player's message or the tick of one feature. Throws, and keeps nothing, if a player has a value
// that their client couldn't read.
void UserRoom::KeepChanges() {
  if (!_mayHaveChanged) return;
  for (const auto& [uid, player] : _players) player.CheckBounds();
  for (auto& [uid, player] : _players) player.Keep();
  _world.Keep();
  _mayHaveChanged = false;
  _isAllStored = false;
}

// Takes back all changes since the last KeepChanges.
void UserRoom::TakeBackChanges() {
  for (auto& [uid, player] : _players) player.Revert();
  _world.Revert();
  _mayHaveChanged = false;
}

// Stores everything that has changed, and then pushes it to the clients. If the disk can't be written, takes back all
// changes since the last Store, and throws.
void UserRoom::Store() {
  try {
    KeepChanges();
    if (_isAllStored) return;  // KeepChanges sets _isAllStored to false when something has changed

    // Some of the values that clients are sent change with the time, such as the time that is left to decide. Let the
    // features bring these values up to date. Notify keeps these changes, so they are written to the files, too.
    for (auto& [uid, player] : _players) {
      if (player.NeedsPush()) Notify(&Feature::BeforePush, player);
    }
    WriteFiles();
  } catch (const std::exception&) {
    // Go back to what is on the disk.
    for (auto& [uid, player] : _players) player.OnNotStored();
    _world.Load(_storedWorld);
    // So there is nothing to store until something changes again.
    _mayHaveChanged = false;
    _isAllStored = true;
    throw;
  }

  _isAllStored = true;
  for (auto& [uid, player] : _players) player.SendPushes();
}

// Does the same as Store, but logs the error and returns false instead of throwing.
bool UserRoom::TryStore() {
  bool isStored = false;
  Engine::Guard([&] {
    Store();
    isStored = true;
  });
  return isStored;
}

// Writes the files of all players who have changed, and the file with what they share (the world). All files are
// written in one step, so that a crash can't leave some old and some new.
void UserRoom::WriteFiles() {
  Vault::Contents files;
  for (const auto& [uid, player] : _players) {
    if (player._isFileOutdated) files[PlayerFileOf(uid)] = player.File();
  }
  const bool hasWorldChanged = _world.Kept() != _storedWorld;
  if (hasWorldChanged) files[WorldFile] = nlohmann::json(_world.Kept()).dump(1);
  if (files.empty()) return;
  _surroundings.Vault.Write(files);

  // Remember what the files hold now. If a later write fails, everything goes back to this state.
  for (auto& [uid, player] : _players) {
    if (player._isFileOutdated) player.OnStored(std::move(files[PlayerFileOf(uid)]));
  }
  if (hasWorldChanged) _storedWorld = _world.Kept();
}

}  // namespace LocalServer
