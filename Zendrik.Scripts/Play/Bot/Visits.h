#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "LocalGame/RandomMoves.h"
#include "LocalServer/Companion.h"

// Somebody who comes back for weeks, for judging how long the game lasts. At each visit they roll so many times, at the
// highest bet that their energy pays, take all that is free, answer raids and other survivors, and buy whatever they
// can. They play by the client's rules and against the local server, but without frames, so that a month takes seconds:
//
//   Regular player(folder, {.Seed = 3});
//   for (int day = 0; day < 30; ++day) {
//     fmt::print("{}\n", player.Visit().ToString());
//     player.StayAway(std::chrono::hours(24));
//   }
namespace Zendrik::Game {

struct VisitReport {
  struct Fights {
    int Fought = 0, Won = 0;
  };
  struct Gain {
    std::int64_t Supply = 0, Energy = 0;
  };

  double Day = 0;                                  // since the first visit
  int Rolls = 0, RollsAtBet = 0;                   // the latter at the bet that the player wants
  std::int64_t Energy = 0, Supply = 0, Power = 0;  // at the end
  int Bought = 0, Left = 0;                        // upgrades, and those that are still to be bought
  int Location = 0, Stage = 0, Base = 0;           // reached, from 1
  Fights Zombies, Bosses;
  int Quests = 0;                     // of the day, claimed
  std::map<std::string, Gain> Gains;  // by their source

  static std::string Heading();
  std::string ToString() const;
};

struct RegularOptions {
  std::uint64_t Seed = 1;
  int Rolls = 30;
  int Bet = 10;
  std::string StartAt = {};
};

class Regular {
 public:
  Regular(const std::filesystem::path& folder, RegularOptions options);
  ~Regular();

  VisitReport Visit();
  void StayAway(std::chrono::milliseconds time);

 private:
  Shared::UserClientData& User() { return _player.User(); }
  std::int64_t Counter(std::string_view id);
  bool TryMake(const Shared::ActionDescription& action);
  bool TryMake(std::string_view id) { return TryMake(_player.Metadata().Actions.Get(id)); }
  void NoteGain(const std::string& source, std::int64_t supplyBefore, std::int64_t energyBefore);
  void Pass(std::int64_t time);
  void OnReceipt(const Shared::ProductPurchasedEventData& event);

  void TakeWhatIsFree();
  void TradeCards();
  void Buy();
  void GoToNewestPlace();
  void ChooseBet();
  bool AnswerOthers();
  void Raid();
  void Duel();

  const RegularOptions _options;
  Framework::SetNow _now;
  LocalServer::LocalServices _services;
  LocalServer::Companion _player;
  LocalGame::RandomMoves _moves;
  std::vector<const Shared::ActionDescription*> _chores, _upgrades;
  Framework::Subscription _receipts;
  const std::int64_t _start;
  VisitReport _visit;
};

}  // namespace Zendrik::Game
