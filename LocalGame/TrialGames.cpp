#include "LocalGame/TrialGames.h"

#include <fmt/format.h>

#include <algorithm>
#include <exception>
#include <random>

#include "LocalGame/NewPlayer.h"
#include "LocalGame/RandomMoves.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Gifts/GiftRewardDescription.h"
#include "Orvane.Local.Shared/Notifications/NotificationDescriptions.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Randoms/RandomDescription.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared;
using Framework::InvalidOperationError;

class TrialGame {
 public:
  explicit TrialGame(const Metadata& metadata) : _metadata(metadata) {}

  // Throws an error if something goes wrong.
  void Play(std::string_view startPoint) {
    constexpr std::int64_t startTime = 1'798'761'600'000;  // the first day of 2027
    _entry = "paths/" + _metadata.Paths.Enum()[0].Id();
    SetUpNewPlayer(_user, /*seed=*/1, startTime, startPoint);
    _user.ActivateAll();

    constexpr int moves = 5000;
    for (int move = 0; move < moves; ++move) {
      if (move % 1000 == 0) {
        CheckWhatScreensRead();
        CheckTargetsOfQuests();
      }
      const ActionDescription* const next = _moves.Choose(_user);
      const bool isMade = next && Make(*next);
      if (isMade && next->Id() == "dice_roll") AfterRoll();
      if (!isMade || OneIn(20)) Rest(next);
    }
    _user.DeactivateAll();
  }

  // What went wrong, such as "actions/dice_roll".
  std::string Entry() const {
    // A step fails because of the tile to which it leads.
    return _entry == "actions/make_step" ? "tile/" + _user.GetCurrentTile().Id() : _entry;
  }

 private:
  bool OneIn(std::size_t count) { return _random() % count == 0; }
  void PassTime(std::int64_t time) { _user.Time().CurrentTime.SetValue(_user.Time().Now() + time); }

  // Returns false if the player may not do this now.
  bool Make(const ActionDescription& action) {
    _entry = "actions/" + action.Id();
    if (action.Make(_user).IsLeft()) return false;
    PassTime(1000);
    return true;
  }

  void AfterRoll() {
    _restsSinceRoll = 0;
    const std::int64_t steps = _user.GetCounter("step").Amount();
    if (steps < 1 || steps > 6) throw InvalidOperationError(fmt::format("no side of the dice shows {}", steps));
  }

  // Hours or days pass, and the player does what is possible besides the moves on the board: builds, buys, and collects
  // prizes. `next` is the move that they have made or couldn't make, or null if they couldn't roll.
  void Rest(const ActionDescription* next) {
    constexpr int mostRests = 200;
    if (++_restsSinceRoll > mostRests) {
      _entry = "tile/" + _user.GetCurrentTile().Id();
      throw InvalidOperationError(
          fmt::format("nobody gets on from here: \"{}\" stays refused", next ? next->Id() : "dice_roll"));
    }

    _user.GetCounter("energy").SetAmount(1000);
    _user.GetCounter("supply").SetAmount(1'000'000);
    ActAsServer();
    for (const ActionDescription& action : _metadata.Actions) {
      if (OneIn(2)) Make(action);
    }
    for (const OfferDescription& offer : _metadata.Offers) {
      _entry = "offers/" + offer.Id();
      if (!OneIn(4) || !offer.Requirement->IsMet(_user) || !offer.PurchaseRequirement->IsMet(_user)) continue;
      _metadata.Actions.Get(_metadata.Products.Get(offer.Product).ApplyAction).Reward->Award(_user);
    }
    _entry = "time";
    PassTime(OneIn(10) ? 20 * DayMs : DayMs / 5);
    CheckThatTimeAlonePaysNothing();
    CheckThatTheClientRests();
  }

  // Ends a raid and an encounter, without which the player couldn't roll again, and a round of each tournament.
  void ActAsServer() {
    ReadOnlyData& server = _user.ReadOnly();
    server.Tournaments.Events.Clear();
    for (const TournamentDescription& tournament : _metadata.Tournaments) {
      LongData& nextRound = server.Tournaments.ServerIndex;
      TournamentData& round = server.Tournaments.Events.Add(nextRound.Value());
      round.Description.SetValue(&tournament);
      round.PlaceNumber.SetValue(static_cast<int>(_random() % 20));
      round.IsFinished.SetValue(true);
      nextRound.SetValue(nextRound.Value() + 1);
    }

    for (const RaidDescription& raid : _metadata.Raids) server.Raid.Description.SetValue(&raid);
    server.Raid.Result.SetValue(OneIn(2));

    const std::int64_t number = server.PvpCombatResults.ServerIndex.Value();
    if (_user.PvpData().PvpAwaiting.Value() != number) return;
    PvpCombatResultData& result = server.PvpCombatResults.Events.Add(number);
    for (UserPvpResultData* side : {&result.FirstUserData, &result.SecondUserData}) {
      side->UserInfo.Stats.Add().SetData("power", _user.GetStat("power").GetAmount());
      side->CharacterData.SetPveData(_user);
      const PvpDecisions& decisions = PvpDecisionDescription::Enum();
      side->Decision.SetValue(OneIn(2) ? &decisions.Attack : &decisions.Greet);
    }
    result.SecondUserData.UserInfo.UserInfo.PublicId.SetValue(1);  // the player's own is 0
    server.PvpCombatResults.ServerIndex.SetValue(number + 1);
  }

  // The client makes these actions by itself as soon as it may. If they stay allowed, it does so for ever.
  void CheckThatTheClientRests() {
    std::vector<std::string> actions{"afk_characters_supply_send", "afk_reset_skip_counter",
                                     "afk_stash_reward",           "fb_connected",
                                     "refresh_shop_banners",       "reset_heisted"};
    for (const GiftRewardDescription& gift : _metadata.GiftRewards) {
      actions.push_back(gift.CancelAction);
      actions.push_back(gift.StartAction);
    }

    constexpr int mostRounds = 20;
    for (int round = 0; round < mostRounds; ++round) {
      std::string made;
      for (const std::string& id : actions) {
        if (_metadata.Actions.Get(id).Make(_user).IsRight()) made = id;
      }
      if (made.empty()) return;
      _entry = "actions/" + made;
    }
    throw InvalidOperationError("the client would make it again and again, for ever");
  }

  // The client sets the clock in every frame. What still pays when nothing has happened would do so for ever.
  void CheckThatTimeAlonePaysNothing() {
    Framework::Bytes before;
    for (int frame = 0; frame < 5; ++frame) {
      Framework::Bytes now = StoreState();
      if (now == before) return;
      before = std::move(now);
      PassTime(0);
    }
    for (const auto& [description, quest] : _user.Quests()) {
      if (quest.Is(QuestStateDescription::Enum().Active) && quest.RewardTrigger->Check())
        _entry = "quests/" + description.Id();
    }
    throw InvalidOperationError("pays in every frame");
  }

  // Throws an error if a value is too large for the player's state.
  Framework::Bytes StoreState() {
    Framework::BinaryWriteStream stream;
    _user.ForEachChild([&](const char* key, const Framework::Replication::IData& part) {
      _entry = key;
      part.WriteBinary(stream);
    });
    return stream.ToArray();
  }

  // Screens read these whenever they like. If that drew a random number, the client's next roll would differ from the
  // server's.
  void CheckWhatScreensRead() {
    const auto check = [&](const char* collection, const auto& entries, auto read) {
      for (const auto& entry : entries) {
        _entry = fmt::format("{}/{}", collection, entry.Id());
        const std::vector<std::int64_t> seeds = Seeds();
        read(entry);
        if (seeds != Seeds()) throw InvalidOperationError("must not depend on chance");
      }
    };
    check("actions", _metadata.Actions, [&](auto& action) { action.Check(_user); });
    check("counters", _metadata.Counters, [&](auto& counter) { _user.GetCounter(counter.Id()).Amount(); });
    check("stats", _metadata.Stats, [&](auto& stat) { _user.GetStat(stat.Id()).GetAmount(); });
    check("quests", _metadata.Quests, [&](auto& quest) { _user.GetQuest(quest.Id()).CompleteTrigger->Check(); });
    check("offers", _metadata.Offers, [&](auto& offer) {
      const StoreProductDescription& goods = _metadata.StoreProducts.Get(offer.StoreProduct);
      const bool costsMoney = goods.StoreProducts.begin() != goods.StoreProducts.end();
      if (costsMoney && goods.ReferencePrice <= 0) throw InvalidOperationError("has no price");
      return offer.Requirement->IsMet(_user) && offer.PurchaseRequirement->IsMet(_user);
    });
    check("tile", _metadata.Tiles, [&](auto& tile) {
      // So many tiles has the board's piece for a fork, and so long are the forks that players already have ahead.
      constexpr int chunkLength = 7;
      const ForkTileDescription* const fork = tile.AsFork();
      if (fork && fork->ChunkLength != chunkLength)
        throw InvalidOperationError(fmt::format("its chunk_length must be {}", chunkLength));
    });
    check("local_notifications", _metadata.LocalNotifications, [&](auto& notification) {
      return notification.Requirement->IsMet(_user) && notification.Delay->GetLong(_user) > 0;
    });
  }

  // A quest counts no further than the target that it had in an empty state, for more can't be stored.
  void CheckTargetsOfQuests() {
    for (const auto& [description, quest] : _user.Quests()) {
      const auto* const trigger = dynamic_cast<const IncreaseAmountTriggerData*>(quest.CompleteTrigger.get());
      if (!trigger) continue;
      const Amount& target = *trigger->Trigger.AmountToMatch;
      _entry = "quests/" + description.Id();
      const std::int64_t highestCount = std::max<std::int64_t>(target.GetLong(_emptyUser), 1);
      if (!target.IsDouble(_user) && target.GetLong(_user) > highestCount)
        throw InvalidOperationError(fmt::format("nobody can complete it, for it only counts to {}", highestCount));
    }
  }

  std::vector<std::int64_t> Seeds() {
    std::vector<std::int64_t> seeds;
    for (const auto& [description, random] : _user.Randoms()) seeds.push_back(random.Seed());
    return seeds;
  }

  const Metadata& _metadata;
  UserClientData _user{_metadata}, _emptyUser{_metadata};
  std::string _entry;  // what is being used
  RandomMoves _moves{1};
  std::mt19937 _random{1};
  int _restsSinceRoll = 0;
};

}  // namespace

void PlayTrialGames(const std::vector<Serialization::ConfigurationSource>& sources,
                    std::span<const std::uint8_t> compiled) {
  Metadata metadata;
  Framework::BinaryReadStream stream(compiled);
  if (!Serialization::TryDeserialize(stream, metadata)) throw Framework::FormatError("The configuration can't be read");

  for (const char* startPoint : {"", "everything"}) {
    TrialGame game(metadata);
    try {
      game.Play(startPoint);
    } catch (const std::exception& error) {
      ReportProblems({{game.Entry(), fmt::format(": {}", error.what())}}, sources);
    }
  }
}

}  // namespace Zendrik::LocalGame
