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
constexpr std::size_t MostAway = 32;  // of those who are loaded

struct WorldSeed {
  static constexpr const char* RecordName = "seed";
  std::int64_t Value = 0;
  static constexpr Members<&WorldSeed::Value> DeclareFields;
};

struct ServerClock {
  static constexpr const char* RecordName = "clock";
  std::int64_t Ahead = 0;  // of the machine's
  std::int64_t Noted = 0;  // what it showed not long ago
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
  if (_surroundings.Seed || _seed != 0) return;
  std::random_device device;
  _seed = std::uint64_t{device()} << 31 ^ device();
  Change([this] { Record<WorldSeed>().Value = static_cast<std::int64_t>(_seed); });
}

std::int64_t UserRoom::Now() const {
  return static_cast<std::int64_t>(_surroundings.Now.Get()) + Peek<ServerClock>().Ahead;
}

// The machine's date may have been set back since the last run. One that has caught up is right again.
void UserRoom::SetClock() {
  const auto [ahead, noted] = Peek<ServerClock>();
  if (ahead != 0 && Now() - ahead >= noted) Change([this] { Record<ServerClock>().Ahead = 0; });
  GoOnFrom(noted);
}

void UserRoom::NoteTime() {
  constexpr std::int64_t noteEvery = 20'000;
  // A clock that the server was given may be set back at any time.
  GoOnFrom(Peek<ServerClock>().Noted);
  if (Now() < _nextNote) return;
  _nextNote = Now() + noteEvery;
  Change([this] { Record<ServerClock>().Noted = Now(); });
}

void UserRoom::GoOnFrom(std::int64_t time) {
  const std::int64_t back = time - Now();
  if (back > 0) Change([&] { Record<ServerClock>().Ahead += back; });
}

std::mt19937_64 UserRoom::Luck(std::string_view purpose, std::int64_t first, std::int64_t second) const {
  const std::string key = fmt::format("{} {} {} {}", _seed, purpose, first, second);
  std::seed_seq seeds(key.begin(), key.end());
  return std::mt19937_64(seeds);
}

Player& UserRoom::PlayerOf(const std::string& uid) {
  const auto [entry, isNew] = _players.try_emplace(uid, *this, uid);
  if (isNew) _everybody.insert(PublicIdOf(uid));
  entry->second._lastLookUp = ++_lookUps;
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
  const std::string call = request.Method + " " + request.Path;
  const auto route = std::ranges::find_if(_routes, [&](const auto& each) {
    return each.first.ends_with('/') ? call.starts_with(each.first) : call == each.first;
  });
  if (route == _routes.end()) return std::nullopt;
  SettleOutsideChanges();
  HttpAnswer answer{500, ""};
  const bool hasHappened = Try(route->first, [&] { return (answer = route->second(request)).Status < 400; });
  Commit();
  return hasHappened || answer.Status >= 400 ? answer : HttpAnswer{500, ""};
}

void UserRoom::SetOnline(Player& player, bool isOnline) {
  if (std::exchange(player._isOnline, isOnline) == isOnline) return;
  const auto place = std::ranges::lower_bound(_online, player.PublicId(), {}, &Player::PublicId);
  isOnline ? _online.insert(place, &player) : _online.erase(place);
}

// The latest stay, for whoever starts the game asks for a player several times before they are online.
void UserRoom::UnloadThoseAway() {
  if (_players.size() <= _online.size() + MostAway) return;
  std::vector<std::map<std::string, Player>::iterator> away;
  for (auto player = _players.begin(); player != _players.end(); ++player) {
    if (!player->second.IsOnline() && !player->second._isTouched) away.push_back(player);
  }
  std::ranges::sort(away, std::greater(), [](const auto& player) { return player->second._lastLookUp; });
  for (std::size_t i = MostAway / 2; i < away.size(); ++i) _players.erase(away[i]);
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

void UserRoom::Notify(void (Feature::*hook)(Player&), Player& player) {
  for (const auto& feature : _features) {
    Try(player.Uid(), [&] {
      (*feature.*hook)(player);
      return true;
    });
  }
}

void UserRoom::Tick(Player& player) {
  player._nextTick = NeverTs;
  for (const auto& feature : _features) {
    std::int64_t next = 0;
    Try(player.Uid(), [&] {
      next = feature->OnPlayerTick(player);
      return true;
    });
    // A change has set it to 0 meanwhile.
    player._nextTick = std::min(player._nextTick, next);
  }
}

void UserRoom::Serve() {
  SettleOutsideChanges();
  for (Player* player : std::exchange(_arriving, {})) Notify(&Feature::OnArrive, *player);
  if (const std::int64_t tick = Now() / TickMs; std::exchange(_lastTick, tick) != tick) {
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
  bool hasHappened = false;
  Engine::Guard([&] {
    const bool isSettled = Try("A change", [&] {
      change();
      return true;
    });
    Commit();
    hasHappened = isSettled;
  });
  return hasHappened;
}

bool UserRoom::Try(std::string_view what, FunctionRef<bool()> work) {
  try {
    if (work()) {
      Settle();
      return true;
    }
  } catch (const std::exception& error) {
    Engine::Log::Error(fmt::format("{} failed at the server: {}", what, error.what()));
  }
  for (Player* player : std::exchange(_touched, {})) player->Revert();
  if (std::exchange(_isWorldTouched, false)) _world.Reset(_settledWorld);
  return false;
}

void UserRoom::Settle() {
  if (_touched.empty() && !_isWorldTouched) return;
  // A hook may touch further players.
  for (std::size_t i = 0; i < _touched.size(); ++i) {
    if (!_touched[i]->NeedsImage()) continue;
    for (const auto& feature : _features) feature->BeforeImage(*_touched[i]);
  }
  std::vector<Player::Snapshot> snapshots;
  for (Player* player : _touched) snapshots.push_back(player->TakeSnapshot());
  if (_isWorldTouched && _world.Write() != _settledWorld) {
    _settledWorld = _world.Write();
    _isWorldUnstored = true;
  }
  for (std::size_t i = 0; i < _touched.size(); ++i)
    _settled[_touched[i]] |= _touched[i]->Settle(std::move(snapshots[i]));
  _touched.clear();
  _isWorldTouched = false;
}

void UserRoom::Commit() {
  const std::map<Player*, bool> players = std::exchange(_settled, {});
  const bool withWorld = std::exchange(_isWorldUnstored, false);
  try {
    Vault::Contents files;
    for (const auto& [player, hasChanged] : players) {
      if (hasChanged) files[PlayerFileOf(player->Uid())] = player->File();
    }
    if (withWorld) files[WorldFile] = nlohmann::json(_settledWorld).dump(1);
    if (!files.empty()) _surroundings.Vault.Write(std::move(files));
  } catch (const std::exception&) {
    for (const auto& [player, hasChanged] : players) player->OnNotStored();
    _world.Reset(_settledWorld = _storedWorld);
    throw;
  }
  if (withWorld) _storedWorld = _settledWorld;
  for (const auto& [player, hasChanged] : players) {
    if (hasChanged) player->OnStored();
    player->SendPushes();
  }
}

}  // namespace LocalServer
