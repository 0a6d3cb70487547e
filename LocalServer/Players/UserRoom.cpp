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

// Players are only loaded when somebody asks for them.
UserRoom::UserRoom(Surroundings surroundings) : _surroundings(surroundings) {
  // Somebody who has an account, but no player's file, hasn't played yet.
  for (const std::string& uid : Accounts().Uids()) {
    if (_surroundings.Vault.Has(PlayerFileOf(uid))) _everybody.insert(PublicIdOf(uid));
  }
  LoadWorld();  // what is stored about all players together, such as the tournaments
  for (const auto& [name, make] : FeatureMakers()) _features.push_back(make(*this));
  // A feature may change players here. If it fails, ChangeAndStore takes its changes back.
  for (const auto& feature : _features) ChangeAndStore([&] { feature->OnStart(); });
}

UserRoom::~UserRoom() = default;

// The world is what the server has stored about all players together, such as the tournaments and its clock.
void UserRoom::LoadWorld() {
  _storedWorld = nlohmann::json::parse(_surroundings.Vault.Read(WorldFile).value_or("{}"));
  _world.Load(_storedWorld);
  SetClock();

  // The server may have been started with a seed. Otherwise, an earlier run may have stored one.
  _seed = _surroundings.Seed.value_or(Peek<WorldSeed>().Value);
  const bool hasSeed = _surroundings.Seed || _seed != 0;  // 0 means that none was stored yet
  if (hasSeed) return;

  // Store a random seed, so that Luck gives the same numbers after a restart.
  std::random_device device;
  _seed = std::uint64_t{device()} << 31 ^ device();  // 63 bits, which fit into WorldSeed::Value
  ChangeAndStore([this] { Record<WorldSeed>().Value = static_cast<std::int64_t>(_seed); });
}

std::int64_t UserRoom::Now() const {
  return static_cast<std::int64_t>(_surroundings.Now.Get()) + Peek<ServerClock>().Ahead;
}

// If the machine's date was set back since the server last ran, its clock goes on from the time that was stored last.
void UserRoom::SetClock() {
  const auto machineTime = static_cast<std::int64_t>(_surroundings.Now.Get());
  const std::int64_t lastStoredTime = Peek<ServerClock>().Noted;
  const bool wasSetBack = machineTime < lastStoredTime;
  if (wasSetBack) {
    SetClockForward(lastStoredTime);
  } else if (Peek<ServerClock>().Ahead != 0) {
    ChangeAndStore([this] { Record<ServerClock>().Ahead = 0; });  // the server's clock shows the machine's time again
  }
}

// Features compare the clock with times that they have stored. So if somebody has just set the machine's date back, the
// clock returns to the last stored time, which is at most 20 seconds old.
void UserRoom::KeepClockFromGoingBack() {
  const std::int64_t lastStoredTime = Peek<ServerClock>().Noted;
  SetClockForward(lastStoredTime);
}

// After a restart, the clock can go on from this time, even if the machine's date was set back.
void UserRoom::StoreTimeIfDue() {
  if (Now() < _nextNote) return;
  constexpr std::int64_t interval = 20'000;
  _nextNote = Now() + interval;
  ChangeAndStore([this] { Record<ServerClock>().Noted = Now(); });
}

// `Ahead` is how far the server's clock is ahead of the machine's.
void UserRoom::SetClockForward(std::int64_t time) {
  const std::int64_t missing = time - Now();
  if (missing > 0) ChangeAndStore([&] { Record<ServerClock>().Ahead += missing; });
}

std::mt19937_64 UserRoom::Luck(std::string_view purpose, std::int64_t first, std::int64_t second) const {
  const std::string key = fmt::format("{} {} {} {}", _seed, purpose, first, second);
  std::seed_seq seeds(key.begin(), key.end());
  return std::mt19937_64(seeds);
}

Player& UserRoom::PlayerOf(const std::string& uid) {
  // If there is no entry yet, the constructor of Player loads the player, or makes a new one.
  const auto [entry, isNewlyLoaded] = _players.try_emplace(uid, *this, uid);
  if (isNewlyLoaded) _everybody.insert(PublicIdOf(uid));  // the list of all who have ever played

  // UnloadThoseAway keeps the players who were asked for last.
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

// `info` gets the name, avatar and power that other players see.
bool UserRoom::TryWriteUserInfo(std::int64_t publicId, UserInfoData& info) {
  if (const MadeUpPlayer* const person = FindMadeUpPlayer(publicId)) {
    person->WriteUserInfo(info);
    return true;
  }
  const Player* const player = Find(publicId);
  if (!player) return false;
  const IUser& user = player->State();
  info.PublicId.SetValue(publicId);
  info.Set(user.Name().Value(), user.Avatar().Value(), PowerOf(user));
  return true;
}

void UserRoom::AnnounceRestart(std::int64_t time) {
  _announcedRestart = time;
  ChangeAndStore([&] {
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

// A route is a function that a feature has registered for some web requests.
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

// If the route refuses the request, Try takes back what it has changed.
HttpAnswer UserRoom::AnswerBy(const std::string& call, const Route& route, const HttpRequest& request) {
  HttpAnswer answer{500, ""};  // stays if the function throws
  const auto isAccepted = [&] { return answer.Status < 400; };
  const bool areChangesKept = Try(call, [&] {
    answer = route(request);
    return isAccepted();
  });
  Store();  // the client may only get the answer when the disk has the changes

  // Try also takes back the changes if the player's client couldn't read one of the new values.
  if (isAccepted() && !areChangesKept) return {500, ""};
  return answer;
}

void UserRoom::SetOnline(Player& player, bool isOnline) {
  if (player._isOnline == isOnline) return;
  player._isOnline = isOnline;

  // _online is sorted by public id.
  const auto place = std::ranges::lower_bound(_online, player.PublicId(), {}, &Player::PublicId);
  if (isOnline) {
    _online.insert(place, &player);
  } else {
    _online.erase(place);
  }
}

// Players are also loaded while they are offline, for example when somebody raids them. Those who were asked for last
// stay loaded, because they may be about to come online.
void UserRoom::UnloadThoseAway() {
  if (_players.size() <= _online.size() + MaxLoadedOffline) return;

  std::vector<std::map<std::string, Player>::iterator> offline;
  for (auto player = _players.begin(); player != _players.end(); ++player) {
    const bool hasUnstoredChanges = player->second._mayHaveChanged;
    if (!player->second.IsOnline() && !hasUnstoredChanges) offline.push_back(player);
  }

  // Keep only half as many as are allowed, so that there is room for the next ones.
  std::ranges::sort(offline, std::greater(), [](const auto& player) { return player->second._lastLookUp; });
  for (std::size_t i = MaxLoadedOffline / 2; i < offline.size(); ++i) _players.erase(offline[i]);
}

void UserRoom::OnDisconnected(const std::string& uid) {
  const auto found = _players.find(uid);
  if (found == _players.end() || !found->second.IsOnline()) return;

  Player& player = found->second;
  SetOnline(player, false);
  std::erase(_arriving, &player);  // if they had only just connected, OnArrive is no longer called for them
  Notify(&Feature::OnLeave, player);
  TryStore();
}

// If one feature fails, the others are still called.
void UserRoom::Notify(void (Feature::*hook)(Player&), Player& player) {
  for (const auto& feature : _features) {
    Try(player.Uid(), [&] { (*feature.*hook)(player); });
  }
}

void UserRoom::Serve() {
  WelcomeArrivals();  // calls the features for the players who have just come online

  const std::int64_t tick = Now() / TickMs;
  const bool isTickDue = tick != _lastTick;
  _lastTick = tick;
  if (isTickDue) Tick();

  TryStore();
  UnloadThoseAway();
}

// By now, the replies to the sign-ins have been sent, so that the clients get the events after them.
void UserRoom::WelcomeArrivals() {
  for (Player* const player : std::exchange(_arriving, {})) {
    // The player may not have been connected when the restart was announced.
    if (_announcedRestart) player->Tell(Events().RestartTsChanged, *_announcedRestart);
    Notify(&Feature::OnArrive, *player);
  }
}

void UserRoom::Tick() {
  KeepClockFromGoingBack();  // somebody may have set the machine's date back
  StoreTimeIfDue();          // after a restart, the clock must not show an earlier time either
  for (const auto& feature : _features) {
    Try("A tick", [&] { feature->OnTick(); });
  }
  // _nextTick is when a feature wants to be called for the player again.
  for (Player* const player : _online) {
    if (player->_hasChangedSinceTick || Now() >= player->_nextTick) Tick(*player);
  }
}

void UserRoom::Tick(Player& player) {
  player._hasChangedSinceTick = false;  // true again if a feature changes the player below
  player._nextTick = NeverTs;
  for (const auto& feature : _features) {
    std::int64_t next = 0;  // when the feature wants to be called again; if it fails, at the next tick
    Try(player.Uid(), [&] { next = feature->OnPlayerTick(player); });
    player._nextTick = std::min(player._nextTick, next);
  }
}

bool UserRoom::ChangeAndStore(const std::function<void()>& change) {
  const bool hasSucceeded = Try("A change", change);
  const bool isStored = TryStore();
  return hasSucceeded && isStored;
}

// A step is a player's message, for instance, or the tick of one feature.
bool UserRoom::TryStep(std::string_view name, FunctionRef<bool()> step) {
  try {
    CommitStep();  // what was changed before is not taken back with this step
    if (step()) {
      CommitStep();
      return true;
    }
  } catch (const std::exception& error) {
    Engine::Log::Error(fmt::format("{} failed at the server: {}", name, error.what()));
  }
  RollBackStep();
  return false;
}

// Afterwards, RollBackStep only takes back what has changed since this call. Throws, and commits nothing, if a player
// has a value that their client couldn't read.
void UserRoom::CommitStep() {
  if (!_mayHaveChanged) return;
  for (const auto& [uid, player] : _players) player.CheckBounds();
  for (auto& [uid, player] : _players) player.CommitStep();
  _world.Commit();
  _mayHaveChanged = false;
  _isAllStored = false;
}

// Takes back all changes since the last CommitStep.
void UserRoom::RollBackStep() {
  for (auto& [uid, player] : _players) player.RollBackStep();
  _world.RollBack();
  _mayHaveChanged = false;
}

// Writes all changes since the last Store to the disk, and then sends them to the clients. If the disk can't be
// written, takes them back, and throws.
void UserRoom::Store() {
  try {
    CommitStep();              // WriteFiles only writes what was committed
    if (_isAllStored) return;  // CommitStep sets _isAllStored to false when something has changed

    // A push is what a client is sent without asking. Before it, let the features update values that change with the
    // time, such as the time that is left to decide. Notify also commits these changes.
    for (auto& [uid, player] : _players) {
      if (player.NeedsPush()) Notify(&Feature::BeforePush, player);
    }
    WriteFiles();
  } catch (const std::exception&) {
    // Go back to what is on the disk.
    for (auto& [uid, player] : _players) player.ReturnToFile();
    _world.Load(_storedWorld);
    _mayHaveChanged = false;
    _isAllStored = true;
    throw;
  }

  _isAllStored = true;
  for (auto& [uid, player] : _players) player.SendPushes();
}

// Logs the error if Store throws.
bool UserRoom::TryStore() {
  bool isStored = false;
  Engine::Guard([&] {
    Store();
    isStored = true;
  });
  return isStored;
}

// Writes all files in one step, so that a crash can't leave some old and some new.
void UserRoom::WriteFiles() {
  Vault::Contents files;
  for (const auto& [uid, player] : _players) {
    if (player._isFileOutdated) files[PlayerFileOf(uid)] = player.File();
  }
  const bool hasWorldChanged = _world.Committed() != _storedWorld;
  if (hasWorldChanged) files[WorldFile] = nlohmann::json(_world.Committed()).dump(1);
  if (files.empty()) return;
  _surroundings.Vault.Write(files);

  // Remember what the files hold now. If a later write fails, everything goes back to this state.
  for (auto& [uid, player] : _players) {
    if (player._isFileOutdated) player.RememberFile(std::move(files[PlayerFileOf(uid)]));
  }
  if (hasWorldChanged) _storedWorld = _world.Committed();
}

}  // namespace LocalServer
