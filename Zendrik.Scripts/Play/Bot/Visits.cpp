#include "Zendrik.Scripts/Play/Bot/Visits.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "Engine/Storage/Flushing.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Heists/HeistDescription.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Messages/PurchaseMessages.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;
using namespace Shared;

// These actions are made as soon as they are possible. "claim_" stands for all actions whose ids begin like this.
constexpr std::array FreeActions{
    "go_on_to_",  "finish_",       "open_base",       "open_inventory",   "start_tournament_lesson",
    "claim_",     "give_",         "note_visit",      "forget_visit",     "complete_",
    "start_afk_", "afk_skip_time", "afk_reset_skip_", "builder_npc_all_", "base_npc_stranger",
    "raided",     "heisted",       "reset_heisted",   "refresh_shop_",    "auto_trade_lunch_box_"};

// How long a roll and a raid take a player, in milliseconds.
constexpr std::int64_t RollMs = 8'000, RaidMs = 30'000;

bool BeginsWithOneOf(std::string_view id, const auto& beginnings) {
  return std::ranges::any_of(beginnings, [&](std::string_view beginning) { return id.starts_with(beginning); });
}

bool IsUpgrade(std::string_view id) {
  const bool isOfBase = id.starts_with("base_") || id.starts_with("weapon_");
  const bool isStep = isOfBase && id.find("_step_") != id.npos;
  return isStep || id.starts_with("upgrade_") || id.starts_with("go_to_base_");
}

// The report of a visit says from which sources the player has got supply and energy. The first entry with which the
// action's id begins is taken, so "grab_boss" stands before "grab_".
std::string SourceOf(const std::string& action) {
  constexpr std::pair<std::string_view, const char*> Sources[]{{"make_step", "road"},
                                                               {"grab_boss", "bosses"},
                                                               {"grab_", "cards"},
                                                               {"pick_", "cards"},
                                                               {"accept_", "cards"},
                                                               {"claim_afk", "mine"},
                                                               {"afk_skip", "mine"},
                                                               {"claim_daily", "daily"},
                                                               {"claim_weekly", "daily"},
                                                               {"claim_quest", "quests"},
                                                               {"raid", "raids"},
                                                               {"heist_", "heists"},
                                                               {"pvp", "duels"},
                                                               {"grant_", "free offers"},
                                                               {"claim_finds", "finds"},
                                                               {"finish_", "lessons"},
                                                               {"claim_equipment", "upgrades"},
                                                               {"complete_tourn", "tournament"},
                                                               {"complete_", "album"},
                                                               {"claim_", "album"},
                                                               {"go_on_", "lessons"}};
  for (const auto& [beginning, source] : Sources) {
    if (action.starts_with(beginning)) return source;
  }
  return IsUpgrade(action) ? "upgrades" : "others";
}

// The date of the first visit is always the same, because the live events depend on it.
Framework::SetNow ClockOfFirstVisit() {
  Framework::SetNow clock;
  clock.Set(1'800'000'000'000);
  return clock;
}

}  // namespace

std::string VisitReport::Heading() {
  return fmt::format("{:>5} {:>5} {:>6} {:>6} {:>7} {:>6} {:>6} {:>5} {:>6} {:>5} {:>8} {:>7} {:>6}", "day", "rolls",
                     "at bet", "energy", "supply", "bought", "left", "power", "place", "base", "zombies", "bosses",
                     "quests");
}

std::string VisitReport::ToString() const {
  const auto won = [](const Fights& fights) { return fmt::format("{}/{}", fights.Won, fights.Fought); };
  return fmt::format("{:>5.1f} {:>5} {:>6} {:>6} {:>7} {:>6} {:>6} {:>5} {:>6} {:>5} {:>8} {:>7} {:>6}", Day, Rolls,
                     RollsAtBet, Energy, Supply, UpgradesBought, UpgradesLeft, Power,
                     fmt::format("{}.{}", Location, Stage), Base, won(Zombies), won(Bosses), Quests);
}

SimulatedPlayer::SimulatedPlayer(const std::filesystem::path& folder, SimulatedPlayerOptions options)
    : _options(std::move(options)),
      _now(ClockOfFirstVisit()),
      _services(folder, {.Seed = _options.Seed, .Now = &_now, .StartAt = _options.StartAt}),
      _player(_services, "regular"),
      _moves(_options.Seed, LocalGame::RandomMoves::Bets::Lowest),
      _receipts(_player.Events.ProductPurchased.Handler.Listen(Framework::On<&SimulatedPlayer::OnReceipt>(this))),
      _start(_services.Room.Now()) {
  for (const ActionDescription& action : _player.Metadata().Actions) {
    if (IsUpgrade(action.Id())) _upgrades.push_back(&action);
    if (BeginsWithOneOf(action.Id(), FreeActions)) _freeActions.push_back(&action);
  }
  _visit.UpgradesLeft = static_cast<int>(_upgrades.size());
  Engine::FilesWaitForDisk = false;  // which makes the visits much faster
}

SimulatedPlayer::~SimulatedPlayer() {
  Engine::FilesWaitForDisk = true;
}

std::int64_t SimulatedPlayer::Counter(std::string_view id) {
  return User().GetCounter(id).Amount();
}

// What the action has cost doesn't count.
void SimulatedPlayer::NoteGain(const std::string& source, std::int64_t supplyBefore, std::int64_t energyBefore) {
  VisitReport::Gain& gain = _visit.Gains[source];
  gain.Supply += std::max<std::int64_t>(Counter("supply") - supplyBefore, 0);
  gain.Energy += std::max<std::int64_t>(Counter("energy") - energyBefore, 0);
}

// The player stays in the game meanwhile.
void SimulatedPlayer::Pass(std::int64_t time) {
  _now.Set(_services.Room.Now() + time);
  _services.Serve();
  User().Time().CurrentTime.SetValue(_services.Room.Now());
}

void SimulatedPlayer::StayAway(std::chrono::milliseconds time) {
  _player.Leave();
  _now.Set(_services.Room.Now() + time.count());
  _player.SignIn();
}

// The player can take what they have bought once their state has the receipt.
void SimulatedPlayer::OnReceipt(const ProductPurchasedEventData& event) {
  User().GetProduct(*event.ProductId.Value()).SetReceipt(event.Receipt);
}

// Makes the action in the client and on the server. The player visits the game every day, and `_visit` reports what the
// actions of this visit have given, and how the fights have ended.
bool SimulatedPlayer::TryMake(const ActionDescription& action) {
  const std::int64_t supplyBefore = Counter("supply"), energyBefore = Counter("energy");
  const IMakeResult made = action.Make(User());
  if (made.IsLeft()) return false;  // the action isn't possible now
  const auto answer = _player.Send(ActionMakeRequest(_player.Metadata().Actions.Enum(), action, _services.Room.Now()));
  if (answer.IsLeft()) throw Framework::Error(fmt::format("The server refuses \"{}\".", action.Id()));

  NoteGain(SourceOf(action.Id()), supplyBefore, energyBefore);
  ForEach<NpcCombatReward::Result>(*made.AsRight().AwardResult, [&](const NpcCombatReward::Result& fight) {
    VisitReport::Fights& fights = fight.NPCs.front().IsBoss ? _visit.Bosses : _visit.Zombies;
    ++fights.Fought;
    const bool hasWon = fight.CombatResult.AlliesSurvived();
    if (hasWon) ++fights.Won;
  });
  return true;
}

// The simulated player visits the game every day.
VisitReport SimulatedPlayer::Visit() {
  // Only the number of upgrades that can still be bought is kept, because it counts down from visit to visit.
  const int upgradesLeft = _visit.UpgradesLeft;
  constexpr double msPerDay = 86'400'000;
  _visit = {};
  _visit.Day = static_cast<double>(_services.Room.Now() - _start) / msPerDay;
  _visit.UpgradesLeft = upgradesLeft;

  while (PlayMove()) continue;

  _visit.Energy = Counter("energy");
  _visit.Supply = Counter("supply");
  _visit.Power = User().GetStat("power").GetAmount();
  // A path is a location. CurrentPath() is the road there, and GetCurrentPath() how far the player has come.
  _visit.Location = User().CurrentPath().Path().Index() + 1;
  _visit.Stage = User().GetCurrentPath().Stage.Value();
  _visit.Base = static_cast<int>(Counter("total_builder_amount"));
  return _visit;
}

// Returns false if the visit is over, because the player has no energy left or has rolled often enough.
bool SimulatedPlayer::PlayMove() {
  TakeWhatIsFree();
  Buy();
  if (PlayAttack()) return true;
  GoToNewestLocation();
  ChooseBet();

  // A move is, for example, a roll or one step of a walk. A walk is finished even after the last roll of the visit.
  const ActionDescription* const move = _moves.Choose(User());
  if (!move) return false;
  const bool isRoll = move == &_player.Metadata().Actions.Get("dice_roll");
  if (isRoll && _visit.Rolls == _options.Rolls) return false;
  if (!TryMake(*move)) throw Framework::Error(fmt::format("\"{}\" can't be made.", move->Id()));

  if (isRoll) {
    ++_visit.Rolls;
    if (Counter("roll_rate") == _options.Bet) ++_visit.RollsAtBet;  // the player could pay the bet that they want
    Pass(RollMs);
  }
  return true;
}

void SimulatedPlayer::TakeWhatIsFree() {
  for (const ActionDescription* action : _freeActions) {
    const bool isMade = TryMake(*action);
    if (isMade && action->Id().starts_with("claim_quest_")) ++_visit.Quests;
  }
  TakeFreeOffers();
  TradeCards();
}

void SimulatedPlayer::TakeFreeOffers() {
  for (const OfferDescription& offer : _player.Metadata().Offers) {
    const bool isFreeNow =
        offer.StoreProduct == "free" && offer.Requirement->IsMet(User()) && offer.PurchaseRequirement->IsMet(User());
    if (!isFreeNow) continue;

    // The server first has to allow the purchase.
    const StoreInfo& store = StoreInfo::Enum().GooglePlay;
    const auto answer =
        _player.Send(IntentFreeProductPurchaseRequest(_player.Metadata(), offer, store, _services.Room.Now()));
    if (answer.IsRight()) TryMake(_player.Metadata().Products.Get(offer.Product).ApplyAction);
  }
}

// The player trades duplicate cards for a lunch box with a prize. They save for the last and most expensive one.
void SimulatedPlayer::TradeCards() {
  for (const CollectionsExchangerDescription& exchanger : _player.Metadata().CollectionsExchangers) {
    const int box = static_cast<int>(exchanger.Grades.size()) - 1;
    const auto duplicates = exchanger.GetDuplicates(User());
    if (!exchanger.Check(User(), box, duplicates)) continue;

    // Client and server each have their own copy of the player's state.
    const std::int64_t supplyBefore = Counter("supply"), energyBefore = Counter("energy");
    _player.Send(CollectionExchangeRequest(_player.Metadata(), exchanger, box, duplicates));
    exchanger.Exchange(User(), box, duplicates);
    NoteGain("album", supplyBefore, energyBefore);
  }
}

// Buys all that the player can pay. The report of the visits then shows for how many days there is something to buy.
void SimulatedPlayer::Buy() {
  for (const char* repair : {"building_repair_1", "building_repair_2", "building_repair_3", "building_repair_4"})
    TryMake(repair);
  for (const ActionDescription* upgrade : _upgrades) {
    if (!TryMake(*upgrade)) continue;
    ++_visit.UpgradesBought;
    --_visit.UpgradesLeft;
  }
}

void SimulatedPlayer::GoToNewestLocation() {
  // The locations are listed in the order in which they open.
  const PathDescription* newest = nullptr;
  for (const PathDescription& path : _player.Metadata().Paths) {
    const bool canGoThere = _player.Metadata().Actions.Get(path.StartAction).Check(User()).IsRight();
    if (canGoThere) newest = &path;
  }
  const bool isFurtherOn = newest && newest->Index() > User().CurrentPath().Path().Index();
  if (isFurtherOn) TryMake(newest->StartAction);
}

void SimulatedPlayer::ChooseBet() {
  for (const int bet : {10, 5, 3, 2, 1}) {
    if (bet > _options.Bet || Counter("energy") < bet) continue;
    const bool isSet = Counter("rate") == bet || TryMake(fmt::format("set_rate_{}", bet));
    if (isSet) return;  // otherwise this bet isn't open yet
  }
}

bool SimulatedPlayer::PlayAttack() {
  if (Counter("raid_availability_points") > 0) {
    Raid();
    return true;
  }
  if (Counter("heist_availability_points") > 0) {
    Heist();
    return true;
  }
  const bool isDuelWaiting = User().PvpData().PvpAwaiting.Value() >= 0;  // -1 if there is none
  if (isDuelWaiting) Duel();
  return isDuelWaiting;
}

void SimulatedPlayer::Heist() {
  Pass(RaidMs);
  if (!TryMake(User().HeistData().Description.Value()->ActionId)) throw Framework::Error("A heist can't end.");
  User().HeistData().Clear();
}

// In a raid, the player attacks one chest, and the action "raid" then gives them the prize.
void SimulatedPlayer::Raid() {
  const RaidDescription& rules = _player.Metadata().Raids.Get("default");
  _player.Send(RaidDataRequest(_player.Metadata(), rules, /*playerId=*/0));  // 0: the server chooses whom

  for (const auto& [number, chest] : User().ReadOnly().Raid.ChestsRaided.Chests) {
    if (chest.IsCompletelyBroken()) continue;
    _player.Send(OutgoingRaidRequest(number));
    break;
  }
  Pass(RaidMs);
  if (!TryMake("raid")) throw Framework::Error("A raid can't end.");
}

// Whoever attacks while the other greets shoots first, and so can beat somebody who is a little stronger.
void SimulatedPlayer::Duel() {
  _player.Send(ReadyForPvpRequest());  // the server then begins the meeting
  const PvpDecisions& decisions = PvpDecisionDescription::Enum();
  const std::int64_t power = User().GetStat("power").GetAmount();

  // The action "pvp" ends the meeting, but only when both players have decided. So it is tried every second.
  bool hasDecided = false;
  for (int secondsWaited = 0; !TryMake("pvp"); ++secondsWaited) {
    constexpr int mostSeconds = 60;
    if (secondsWaited == mostSeconds) throw Framework::Error("A duel doesn't end.");
    Pass(1000);
    if (hasDecided) continue;

    // The server refuses a decision until the meeting has begun.
    const std::int64_t opponentPower = User().ReadOnly().PvpCombat.Opponent.UserInfo.PowerScore.Value();
    const bool isStronger = opponentPower > power * 11 / 10;
    hasDecided = _player.Send(PvpDecisionRequest(isStronger ? decisions.Greet : decisions.Attack)).IsRight();
  }
}

}  // namespace Zendrik::Game
