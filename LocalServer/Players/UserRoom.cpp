#include "LocalServer/Players/UserRoom.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "Engine/Log/Log.h"
#include "LocalServer/AccountService.h"
#include "LocalServer/Feature.h"
#include "LocalServer/Players/PlayerFile.h"
#include "LocalServer/Rivals/Rivals.h"
#include "LocalServer/Vault.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Time/TimeData.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;

constexpr const char* WorldFile = "World.json";
constexpr std::size_t MaxLoadedOffline = 32;  // players who stay loaded although they are offline

// The seed of Luck.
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

UserRoom::UserRoom(Surroundings surroundings) : _surroundings(surroundings) {
  for (const std::string& uid : Accounts().Uids()) {
    if (_surroundings.Vault.Has(PlayerFileOf(uid))) _everybody.insert(PublicIdOf(uid));
  }
  LoadWorld();
  for (const auto& [name, make] : FeatureMakers()) _features.push_back(make(*this));
  for (const auto& feature : _features) Change([&] { feature->OnStart(); });
}

UserRoom::~UserRoom() = default;

void UserRoom::LoadWorld() {
  _storedWorld = _settledWorld = nlohmann::json::parse(_surroundings.Vault.Read(WorldFile).value_or("{}"));
  _world.Reset(_settledWorld);
  SetClock();

  _seed = _surroundings.Seed.value_or(Peek<WorldSeed>().Value);
  const bool hasSeed = _surroundings.Seed || _seed != 0;
  if (hasSeed) return;

  // Store a random seed for this world, so that Luck gives the same numbers after a restart.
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
  const auto [ahead, noted] = Peek<ServerClock>();
  const std::int64_t machineTime = Now() - ahead;
  const bool isMachineRight = machineTime >= noted;
  if (ahead != 0 && isMachineRight) Change([this] { Record<ServerClock>().Ahead = 0; });
  GoOnFrom(noted);
}

// Stores the time every 20 seconds, so that the next start of the server can go on from it.
void UserRoom::NoteTime() {
  constexpr std::int64_t interval = 20'000;
  GoOnFrom(Peek<ServerClock>().Noted);  // the machine's date may have been set back since the last call
  if (Now() < _nextNote) return;
  _nextNote = Now() + interval;
  Change([this] { Record<ServerClock>().Noted = Now(); });
}

// Sets the server's clock to the time, unless the clock is already past it.
void UserRoom::GoOnFrom(std::int64_t time) {
  const std::int64_t missing = time - Now();
  if (missing > 0) Change([&] { Record<ServerClock>().Ahead += missing; });
}

std::mt19937_64 UserRoom::Luck(std::string_view purpose, std::int64_t first, std::int64_t second) const {
  const std::string key = fmt::format("{} {} {} {}", _seed, purpose, first, second);
  std::seed_seq seeds(key.begin(), key.end());
  return std::mt19937_64(seeds);
}

Player& UserRoom::PlayerOf(const std::string& uid) {
  const auto [entry, isNewlyLoaded] = _players.try_emplace(uid, *this, uid);
  if (isNewlyLoaded) _everybody.insert(PublicIdOf(uid));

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

bool UserRoom::TryWriteCard(std::int64_t publicId, UserInfoData& card) {
  if (const Rival* const rival = FindRival(publicId)) {
    rival->WriteCard(card);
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

std::optional<HttpAnswer> UserRoom::Handle(const HttpRequest& request) {
  // A route that ends in "/" takes all paths that begin like it.
  const std::string call = request.Method + " " + request.Path;
  const auto found = std::ranges::find_if(_routes, [&](const auto& route) {
    return route.first.ends_with('/') ? call.starts_with(route.first) : call == route.first;
  });
  if (found == _routes.end()) return std::nullopt;

  // A status of 400 or more refuses the request, so all that the route has changed is taken back.
  constexpr int firstErrorStatus = 400;
  SettleOutsideChanges();
  HttpAnswer answer{500, ""};
  const bool hasSucceeded = Try(found->first, [&] {
    answer = found->second(request);
    return answer.Status < firstErrorStatus;
  });
  Commit();

  // The route may have answered with a success whose changes could not be settled.
  const bool isRefused = answer.Status >= firstErrorStatus;
  return hasSucceeded || isRefused ? answer : HttpAnswer{500, ""};
}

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

// If too many offline players are loaded, unloads those whom nobody has asked for recently. The others may be about to
// come online, because a client that starts asks for its player several times before the player is online.
void UserRoom::UnloadThoseAway() {
  if (_players.size() <= _online.size() + MaxLoadedOffline) return;

  std::vector<std::map<std::string, Player>::iterator> offline;
  for (auto player = _players.begin(); player != _players.end(); ++player) {
    const bool hasUnsettledChanges = player->second._isTouched;
    if (!player->second.IsOnline() && !hasUnsettledChanges) offline.push_back(player);
  }
  std::ranges::sort(offline, std::greater(), [](const auto& player) { return player->second._lastLookUp; });
  for (std::size_t i = MaxLoadedOffline / 2; i < offline.size(); ++i) _players.erase(offline[i]);
}

void UserRoom::OnDisconnected(const std::string& uid) {
  const auto found = _players.find(uid);
  if (found == _players.end() || !found->second.IsOnline()) return;

  Player& player = found->second;
  SetOnline(player, false);
  std::erase(_arriving, &player);
  SettleOutsideChanges();
  Notify(&Feature::OnLeave, player);
  Engine::Guard([this] { Commit(); });
}

// Calls the hook of each feature, such as Feature::OnLeave. A feature that fails doesn't keep the others from being
// called.
void UserRoom::Notify(void (Feature::*hook)(Player&), Player& player) {
  for (const auto& feature : _features) {
    Try(player.Uid(), [&] {
      (*feature.*hook)(player);
      return true;
    });
  }
}

// Calls each feature's OnPlayerTick, and notes the earliest time at which one of them wants to be called again.
void UserRoom::Tick(Player& player) {
  player._nextTick = NeverTs;
  for (const auto& feature : _features) {
    std::int64_t next = 0;
    Try(player.Uid(), [&] {
      next = feature->OnPlayerTick(player);
      return true;
    });
    // If a feature has changed the player, Touch has set _nextTick to 0, which stays.
    player._nextTick = std::min(player._nextTick, next);
  }
}

void UserRoom::Serve() {
  SettleOutsideChanges();
  for (Player* const player : std::exchange(_arriving, {})) {
    // The player's line may have been cut when the restart was announced or called off.
    if (_announcedRestart) Change([&] { player->Tell(Events().RestartTsChanged, *_announcedRestart); });
    Notify(&Feature::OnArrive, *player);
  }

  const std::int64_t tick = Now() / TickMs;
  const bool isTickDue = tick != _lastTick;
  _lastTick = tick;
  if (isTickDue) {
    NoteTime();
    for (const auto& feature : _features) {
      Try("A tick", [&] {
        feature->OnTick();
        return true;
      });
    }
    for (Player* player : _online) {
      if (Now() >= player->_nextTick) Tick(*player);
    }
  }

  Engine::Guard([this] { Commit(); });
  UnloadThoseAway();
}

bool UserRoom::Change(const std::function<void()>& change) {
  SettleOutsideChanges();
  bool isStored = false;
  Engine::Guard([&] {
    const bool isSettled = Try("A change", [&] {
      change();
      return true;
    });
    Commit();  // if this throws, Guard logs the error, and isStored stays false
    isStored = isSettled;
  });
  return isStored;
}

// Does the work, and accepts its changes if it returns true. If it returns false or throws, takes its changes back and
// returns false. The log names the work by the first argument.
bool UserRoom::Try(std::string_view what, FunctionRef<bool()> work) {
  try {
    if (work()) {
      Settle();
      return true;
    }
  } catch (const std::exception& error) {
    Engine::Log::Error(fmt::format("{} failed at the server: {}", what, error.what()));
  }

  // The work has failed, so take back what it has changed.
  for (Player* const player : std::exchange(_touched, {})) player->Revert();
  if (_isWorldTouched) _world.Reset(_settledWorld);
  _isWorldTouched = false;
  return false;
}

// Accepts all changes since the last Settle: the next failure in Try goes back to this point. Throws, and accepts
// nothing, if a player's state can't be encoded.
void UserRoom::Settle() {
  if (_touched.empty() && !_isWorldTouched) return;

  // This loop goes by index because BeforeImage may change further players, who are then added to _touched.
  for (std::size_t i = 0; i < _touched.size(); ++i) {
    if (!_touched[i]->NeedsImage()) continue;
    for (const auto& feature : _features) feature->BeforeImage(*_touched[i]);
  }

  // TakeSnapshot can throw, so take all snapshots before the first one is used.
  std::vector<Player::Snapshot> snapshots;
  for (Player* const player : _touched) snapshots.push_back(player->TakeSnapshot());
  if (_isWorldTouched && _world.Write() != _settledWorld) {
    _settledWorld = _world.Write();
    _isWorldUnstored = true;
  }
  for (std::size_t i = 0; i < _touched.size(); ++i) {
    const bool hasFileChanged = _touched[i]->Settle(std::move(snapshots[i]));
    _settled[_touched[i]] |= hasFileChanged;
  }
  _touched.clear();
  _isWorldTouched = false;
}

// Stores everything that Settle has accepted since the last Commit, and then tells the clients. If the disk can't be
// written, takes everything back and throws.
void UserRoom::Commit() {
  const std::map<Player*, bool> players = std::exchange(_settled, {});
  const bool withWorld = std::exchange(_isWorldUnstored, false);

  // All files are written in one step, so that a crash can't leave some of them old and some new.
  try {
    Vault::Contents files;
    for (const auto& [player, hasChanged] : players) {
      if (hasChanged) files[PlayerFileOf(player->Uid())] = player->File();
    }
    if (withWorld) files[WorldFile] = nlohmann::json(_settledWorld).dump(1);
    if (!files.empty()) _surroundings.Vault.Write(std::move(files));
  } catch (const std::exception&) {
    for (const auto& [player, hasChanged] : players) player->OnNotStored();
    _settledWorld = _storedWorld;
    _world.Reset(_settledWorld);
    throw;
  }

  if (withWorld) _storedWorld = _settledWorld;
  for (const auto& [player, hasChanged] : players) {
    if (hasChanged) player->OnStored();
    player->SendPushes();
  }
}

}  // namespace LocalServer
