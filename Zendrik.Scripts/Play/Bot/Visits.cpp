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

// What a player takes, or the client makes by itself, as soon as it is possible.
constexpr std::array Chores{
    "go_on_to_",  "finish_",       "open_base",       "open_inventory",   "start_tournament_lesson",
    "claim_",     "give_",         "note_visit",      "forget_visit",     "complete_",
    "start_afk_", "afk_skip_time", "afk_reset_skip_", "builder_npc_all_", "base_npc_stranger",
    "raided",     "heisted",       "reset_heisted",   "refresh_shop_",    "auto_trade_lunch_box_"};

constexpr std::int64_t RollMs = 8'000, RaidMs = 30'000;

bool BeginsWithOneOf(std::string_view id, const auto& beginnings) {
  return std::ranges::any_of(beginnings, [&](std::string_view beginning) { return id.starts_with(beginning); });
}

bool IsUpgrade(std::string_view id) {
  const bool builds = id.starts_with("base_") || id.starts_with("weapon_");
  return (builds && id.find("_step_") != id.npos) || id.starts_with("upgrade_") || id.starts_with("go_to_base_");
}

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

}  // namespace

std::string VisitReport::Heading() {
  return fmt::format("{:>5} {:>5} {:>6} {:>6} {:>7} {:>6} {:>6} {:>5} {:>6} {:>5} {:>8} {:>7} {:>6}", "day", "rolls",
                     "at bet", "energy", "supply", "bought", "left", "power", "place", "base", "zombies", "bosses",
                     "quests");
}

std::string VisitReport::ToString() const {
  const auto won = [](const Fights& fights) { return fmt::format("{}/{}", fights.Won, fights.Fought); };
  return fmt::format("{:>5.1f} {:>5} {:>6} {:>6} {:>7} {:>6} {:>6} {:>5} {:>6} {:>5} {:>8} {:>7} {:>6}", Day, Rolls,
                     RollsAtBet, Energy, Supply, Bought, Left, Power, fmt::format("{}.{}", Location, Stage), Base,
                     won(Zombies), won(Bosses), Quests);
}

Regular::Regular(const std::filesystem::path& folder, RegularOptions options)
    : _options(std::move(options)),
      _now([] {
        Framework::SetNow now;
        now.Set(1'800'000'000'000);
        return now;
      }()),
      _services(folder, {.Seed = _options.Seed, .Now = &_now, .StartAt = _options.StartAt}),
      _player(_services, "regular"),
      _moves(_options.Seed, LocalGame::RandomMoves::Bets::Lowest),
      _receipts(_player.Events.ProductPurchased.Handler.Listen(Framework::On<&Regular::OnReceipt>(this))),
      _start(_services.Room.Now()) {
  for (const ActionDescription& action : _player.Metadata().Actions) {
    if (IsUpgrade(action.Id())) _upgrades.push_back(&action);
    if (BeginsWithOneOf(action.Id(), Chores)) _chores.push_back(&action);
  }
  _visit.Left = static_cast<int>(_upgrades.size());
  Engine::FilesWaitForDisk = false;
}

Regular::~Regular() {
  Engine::FilesWaitForDisk = true;
}

std::int64_t Regular::Counter(std::string_view id) {
  return User().GetCounter(id).Amount();
}

void Regular::NoteGain(const std::string& source, std::int64_t supplyBefore, std::int64_t energyBefore) {
  VisitReport::Gain& gain = _visit.Gains[source];
  gain.Supply += std::max<std::int64_t>(Counter("supply") - supplyBefore, 0);
  gain.Energy += std::max<std::int64_t>(Counter("energy") - energyBefore, 0);
}

void Regular::Pass(std::int64_t time) {
  _now.Set(_services.Room.Now() + time);
  _services.Serve();
  User().Time().CurrentTime.SetValue(_services.Room.Now());
}

void Regular::StayAway(std::chrono::milliseconds time) {
  _player.Leave();
  _now.Set(_services.Room.Now() + time.count());
  _player.SignIn();
}

void Regular::OnReceipt(const ProductPurchasedEventData& event) {
  User().GetProduct(*event.ProductId.Value()).SetReceipt(event.Receipt);
}

bool Regular::TryMake(const ActionDescription& action) {
  const std::int64_t supply = Counter("supply"), energy = Counter("energy");
  const IMakeResult made = action.Make(User());
  if (made.IsLeft()) return false;
  if (_player.Send(ActionMakeRequest(_player.Metadata().Actions.Enum(), action, _services.Room.Now())).IsLeft())
    throw Framework::Error(fmt::format("The server refuses \"{}\".", action.Id()));

  NoteGain(SourceOf(action.Id()), supply, energy);
  ForEach<NpcCombatReward::Result>(*made.AsRight().AwardResult, [&](const NpcCombatReward::Result& fight) {
    VisitReport::Fights& fights = fight.NPCs.front().IsBoss ? _visit.Bosses : _visit.Zombies;
    ++fights.Fought;
    fights.Won += fight.CombatResult.AlliesSurvived();
  });
  return true;
}

VisitReport Regular::Visit() {
  const int left = _visit.Left;
  _visit = {};
  _visit.Day = static_cast<double>(_services.Room.Now() - _start) / 86'400'000;
  _visit.Left = left;
  const ActionDescription& roll = _player.Metadata().Actions.Get("dice_roll");
  while (true) {
    TakeWhatIsFree();
    Buy();
    if (AnswerOthers()) continue;
    GoToNewestPlace();
    ChooseBet();
    const ActionDescription* const move = _moves.Choose(User());
    if (!move || (move == &roll && _visit.Rolls == _options.Rolls)) break;
    if (!TryMake(*move)) throw Framework::Error(fmt::format("\"{}\" can't be made.", move->Id()));
    if (move != &roll) continue;
    ++_visit.Rolls;
    _visit.RollsAtBet += Counter("roll_rate") == _options.Bet;
    Pass(RollMs);
  }
  _visit.Energy = Counter("energy");
  _visit.Supply = Counter("supply");
  _visit.Power = User().GetStat("power").GetAmount();
  _visit.Location = User().CurrentPath().Path().Index() + 1;
  _visit.Stage = User().GetCurrentPath().Stage.Value();
  _visit.Base = static_cast<int>(Counter("total_builder_amount"));
  return _visit;
}

void Regular::TakeWhatIsFree() {
  for (const ActionDescription* chore : _chores) {
    if (TryMake(*chore) && chore->Id().starts_with("claim_quest_")) ++_visit.Quests;
  }
  for (const OfferDescription& offer : _player.Metadata().Offers) {
    if (offer.StoreProduct != "free" || !offer.Requirement->IsMet(User()) || !offer.PurchaseRequirement->IsMet(User()))
      continue;
    const StoreInfo& store = StoreInfo::Enum().GooglePlay;
    if (_player.Send(IntentFreeProductPurchaseRequest(_player.Metadata(), offer, store, _services.Room.Now()))
            .IsRight())
      TryMake(_player.Metadata().Products.Get(offer.Product).ApplyAction);
  }
  TradeCards();
}

// For the dearest box, for which one has to save.
void Regular::TradeCards() {
  for (const CollectionsExchangerDescription& exchanger : _player.Metadata().CollectionsExchangers) {
    const int dearest = static_cast<int>(exchanger.Grades.size()) - 1;
    const auto duplicates = exchanger.GetDuplicates(User());
    if (!exchanger.Check(User(), dearest, duplicates)) continue;
    const std::int64_t supply = Counter("supply"), energy = Counter("energy");
    _player.Send(CollectionExchangeRequest(_player.Metadata(), exchanger, dearest, duplicates));
    exchanger.Exchange(User(), dearest, duplicates);
    NoteGain("album", supply, energy);
  }
}

void Regular::Buy() {
  for (const char* repair : {"building_repair_1", "building_repair_2", "building_repair_3", "building_repair_4"})
    TryMake(repair);
  for (const ActionDescription* upgrade : _upgrades) {
    if (!TryMake(*upgrade)) continue;
    ++_visit.Bought;
    --_visit.Left;
  }
}

void Regular::GoToNewestPlace() {
  const PathDescription* newest = nullptr;
  for (const PathDescription& path : _player.Metadata().Paths) {
    if (_player.Metadata().Actions.Get(path.StartAction).Check(User()).IsRight()) newest = &path;
  }
  if (newest && newest->Index() > User().CurrentPath().Path().Index()) TryMake(newest->StartAction);
}

void Regular::ChooseBet() {
  for (const int rate : {10, 5, 3, 2, 1}) {
    if (rate > _options.Bet || Counter("energy") < rate) continue;
    if (Counter("rate") == rate || TryMake(fmt::format("set_rate_{}", rate))) return;
  }
}

bool Regular::AnswerOthers() {
  if (Counter("raid_availability_points") > 0) return Raid(), true;
  if (Counter("heist_availability_points") > 0) {
    Pass(RaidMs);
    if (!TryMake(User().HeistData().Description.Value()->ActionId)) throw Framework::Error("A heist can't end.");
    User().HeistData().Clear();
    return true;
  }
  if (User().PvpData().PvpAwaiting.Value() < 0) return false;
  Duel();
  return true;
}

void Regular::Raid() {
  const RaidDescription& rules = _player.Metadata().Raids.Get("default");
  _player.Send(RaidDataRequest(_player.Metadata(), rules, 0));
  for (const auto& [number, chest] : User().ReadOnly().Raid.ChestsRaided.Chests) {
    if (chest.IsCompletelyBroken()) continue;
    _player.Send(OutgoingRaidRequest(number));
    break;
  }
  Pass(RaidMs);
  if (!TryMake("raid")) throw Framework::Error("A raid can't end.");
}

// Whoever is clearly stronger wins even after the player's first shot.
void Regular::Duel() {
  _player.Send(ReadyForPvpRequest());
  const PvpDecisions& decisions = PvpDecisionDescription::Enum();
  const std::int64_t power = User().GetStat("power").GetAmount();
  bool hasDecided = false;
  for (int waited = 0; !TryMake("pvp"); ++waited) {
    if (waited == 60) throw Framework::Error("A duel doesn't end.");
    Pass(1000);
    if (hasDecided) continue;
    const std::int64_t rivals = User().ReadOnly().PvpCombat.Opponent.UserInfo.PowerScore.Value();
    hasDecided =
        _player.Send(PvpDecisionRequest(rivals > power * 11 / 10 ? decisions.Greet : decisions.Attack)).IsRight();
  }
}

}  // namespace Zendrik::Game
