#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "LocalGame/RandomMoves.h"
#include "LocalServer/Companion.h"

// A player who comes back every day for weeks. This shows how much there is to do in the game, and how fast players get
// through it. At each visit they roll a number of times, take everything that is free, do their raids and fights, and
// buy all upgrades that they can pay.
//
// They follow the same rules as the client, and use a local server. But nothing is drawn, so a month takes only
// seconds:
//
//   SimulatedPlayer player(folder, {.Seed = 3});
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

  double Day = 0;                                  // days since the first visit
  int Rolls = 0, RollsAtBet = 0;                   // all rolls, and those with the bet that the player wants
  std::int64_t Energy = 0, Supply = 0, Power = 0;  // what the player has at the end
  int UpgradesBought = 0;                          // at this visit
  int UpgradesLeft = 0;                            // how many can still be bought
  int Location = 0, Stage = 0, Base = 0;           // how far the player has come, counted from 1
  Fights Zombies, Bosses;
  int Quests = 0;                     // how many daily quests were completed
  std::map<std::string, Gain> Gains;  // what the player has got, by where it came from, such as "raids"

  // Returns the headings for the columns of ToString.
  static std::string Heading();
  std::string ToString() const;
};

struct SimulatedPlayerOptions {
  std::uint64_t Seed = 1;    // decides the player's luck, and what they do by chance
  int Rolls = 30;            // for each visit
  int Bet = 10;              // the bet that the player wants; it is lower while they have too little energy
  std::string StartAt = {};  // how much of the game they have already played: see LocalGame/NewPlayer.h
};

class SimulatedPlayer {
 public:
  SimulatedPlayer(const std::filesystem::path& folder, SimulatedPlayerOptions options);
  ~SimulatedPlayer();

  // Plays one visit.
  VisitReport Visit();
  // The game is closed meanwhile.
  void StayAway(std::chrono::milliseconds time);

 private:
  Shared::UserClientData& User() { return _player.User(); }
  std::int64_t Counter(std::string_view id);
  bool TryMake(const Shared::ActionDescription& action);
  bool TryMake(std::string_view id) { return TryMake(_player.Metadata().Actions.Get(id)); }
  void NoteGain(const std::string& source, std::int64_t supplyBefore, std::int64_t energyBefore);
  void Pass(std::int64_t time);
  void OnReceipt(const Shared::ProductPurchasedEventData& event);

  bool PlayMove();
  void TakeWhatIsFree();
  void TakeFreeOffers();
  void TradeCards();
  void Buy();
  void GoToNewestLocation();
  void ChooseBet();
  bool PlayAttack();
  void Raid();
  void Heist();
  void Duel();

  const SimulatedPlayerOptions _options;
  Framework::SetNow _now;
  LocalServer::LocalServices _services;
  LocalServer::Companion _player;
  LocalGame::RandomMoves _moves;
  std::vector<const Shared::ActionDescription*> _freeActions, _upgrades;
  Framework::Subscription _receipts;
  const std::int64_t _start;  // of the first visit
  VisitReport _visit;         // the present one
};

}  // namespace Zendrik::Game
