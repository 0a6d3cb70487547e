#include "LocalServer/Attacks/Attacks.h"

#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Raids/RevengePlayersSharedData.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr std::int64_t RevengeMs = 3 * 24 * 3'600'000;  // how long a victim can take revenge
constexpr int MaxRevenges = 20;
constexpr int MaxAttacksAtOnce = 2;

// The game offers the player's friends as targets, and those on whom the player can take revenge.
bool CanPick(const ReadOnlyData& player, std::int64_t id) {
  for (const RevengePlayerStateData& entry : player.RevengePlayers) {
    if (entry.UserInfo.PublicId.Value() == id) return true;
  }
  return player.UserFriends.Friends.ContainsKey(id);
}

const Player* TryDrawPlayer(UserRoom& room, const Player& attacker, std::int64_t lastTargetId,
                            const Requirement& canBeAttacked, std::mt19937_64& luck) {
  const std::set<std::int64_t>& ids = room.Everybody();
  const auto drawn = std::next(ids.begin(), luck() % ids.size());
  const Player* const target = room.Find(*drawn);
  if (!target) return nullptr;

  const bool isAttacker = target == &attacker;
  const bool isLastTarget = target->PublicId() == lastTargetId;               // nobody is attacked twice in a row
  const bool hasName = !target->State().Name().Value().value_or("").empty();  // the attacker's client has to show it
  const bool isAllowed = !isAttacker && !isLastTarget && hasName && canBeAttacked.IsMet(target->State());
  return isAllowed ? target : nullptr;
}

// Never draws the last target again. Draws friends of the attacker, and those on whom they can take revenge, only if
// nobody else is found, because the attacker can pick these people in the game.
const MadeUpPlayer& DrawMadeUpPlayer(const Player& attacker, std::int64_t lastTargetId, std::mt19937_64& luck) {
  const std::int64_t power = PowerOf(attacker.State());
  const auto isStranger = [&](const MadeUpPlayer& person) {
    return !CanPick(attacker.State().ReadOnly(), person.PublicId);
  };
  const MadeUpPlayer* const stranger = FindMadeUpPlayerNear(power, luck, isStranger, lastTargetId);
  return stranger ? *stranger : MadeUpPlayerNear(power, luck, lastTargetId);
}

// A base is built stage by stage, and each stage adds a group of buildings. So the list has each base with only its
// first group of buildings, with its first two groups, and so on.
std::vector<BuildingGroup> AllStagesOfBases(const Metadata& metadata) {
  std::vector<BuildingGroup> stages;
  for (const BuilderDescription& builder : metadata.Builders) {
    const bool isBase = builder.Id().starts_with("BUILDER_BASE_");
    if (!isBase) continue;
    std::optional<int> lastStage;  // the buildings of a stage follow one another
    for (const std::string& building : builder.Buildings) {
      const int stage = metadata.Buildings.Get(building).Group;
      if (stage != lastStage) stages.push_back({&builder, stage});
      lastStage = stage;
    }
  }
  return stages;
}

// A made-up player always has the same base, because Luck depends only on its arguments.
BuildingGroup MakeUpBaseOf(const UserRoom& room, std::int64_t madeUpId) {
  const std::vector<BuildingGroup> stages = AllStagesOfBases(room.Metadata());
  const auto drawn = room.Luck("base", madeUpId)();
  return stages[drawn % stages.size()];
}

}  // namespace

std::optional<std::int64_t> TryChooseTarget(UserRoom& room, const Player& attacker, std::int64_t pickedId,
                                            const Requirement& canBeAttacked, std::int64_t lastTargetId,
                                            std::mt19937_64& luck) {
  const bool hasPicked = pickedId != 0;
  if (hasPicked) {
    const bool isAllowed = CanPick(attacker.State().ReadOnly(), pickedId);
    return isAllowed ? std::optional(pickedId) : std::nullopt;
  }

  const Player* const player = TryDrawPlayer(room, attacker, lastTargetId, canBeAttacked, luck);
  if (player) return player->PublicId();
  return DrawMadeUpPlayer(attacker, lastTargetId, luck).PublicId;
}

// A BuildingGroup names the base (Builder), and the last stage that stands there (Group).
BuildingGroup BaseOf(UserRoom& room, std::int64_t id) {
  Player* const owner = room.Find(id);
  const bool isMadeUp = !owner;
  if (isMadeUp) return MakeUpBaseOf(room, id);

  // Raids hit the stage that is damaged already or, if none is, the one that was finished last. Attackers see the base
  // up to this stage.
  const std::optional<BuildingGroup> nextToRaid = TryGetBuildingDataForDamage(owner->State());
  const bool isBaseKnown = nextToRaid && nextToRaid->Builder;  // without a Builder, the player's state would be faulty
  if (isBaseKnown) return *nextToRaid;
  // The player has finished no stage yet, so attackers see the first one.
  return AllStagesOfBases(room.Metadata()).front();
}

BuildingGroup FirstStageOf(const Metadata& metadata, std::int64_t baseNumber) {
  const BuilderDescription& builder = metadata.Builders.Get("BUILDER_BASE_" + std::to_string(baseNumber + 1));
  return {.Builder = &builder, .Group = metadata.Buildings.Get(builder.Buildings.at(0)).Group};
}

// The attacker is shown `base` in any case. This only picks a made-up player at random, who is said to live there.
std::int64_t DrawOwnerOf(UserRoom& room, const Player& attacker, const BuildingGroup& base, std::int64_t lastTargetId,
                         std::mt19937_64& luck) {
  const std::int64_t power = PowerOf(attacker.State());
  // Everybody builds the same bases, one after the other. `Builder` says which of them it is, so several made-up
  // players can have the same.
  const auto livesThere = [&](const MadeUpPlayer& person) {
    return BaseOf(room, person.PublicId).Builder == base.Builder;
  };
  const MadeUpPlayer* const owner = FindMadeUpPlayerNear(power, luck, livesThere, lastTargetId);
  // If no made-up player lives in such a base, somebody else counts as its owner.
  return owner ? owner->PublicId : MadeUpPlayerNear(power, luck, lastTargetId).PublicId;
}

// A base is built stage by stage, and `base.Group` is the last stage that stands there.
std::vector<const BuildingDescription*> BuildingsOf(const Metadata& metadata, const BuildingGroup& base) {
  std::vector<const BuildingDescription*> buildings;
  for (const std::string& id : base.Builder->Buildings) {
    const BuildingDescription& building = metadata.Buildings.Get(id);
    if (building.Group <= base.Group) buildings.push_back(&building);
  }
  return buildings;
}

// Called once the time `first` has come. Only the last two attacks are returned, so that a player who was away for long
// doesn't find too many.
std::vector<std::int64_t> DueAttacks(std::int64_t first, std::int64_t now, std::int64_t delay) {
  const bool wasPlanned = first != 0;
  if (!wasPlanned) return {};

  const std::int64_t attacksAfterFirst = (now - first) / std::max<std::int64_t>(delay, 1);
  const std::int64_t attacks = 1 + attacksAfterFirst;
  const std::int64_t leftOut = std::max<std::int64_t>(attacks - MaxAttacksAtOnce, 0);
  std::vector<std::int64_t> times;
  for (std::int64_t i = leftOut; i < attacks; ++i) times.push_back(first + i * delay);
  return times;
}

// The game lists the attacker as somebody whom the victim can attack.
void AddRevenge(Player& victim, const UserInfoData& attacker, std::int64_t attackedAt, std::int64_t now) {
  RemoveRevenge(victim, attacker.PublicId.Value(), now);  // or the same attacker would be listed twice
  RevengePlayersSharedData& entries = victim.State().ReadOnly().RevengePlayers;
  if (entries.Count() >= MaxRevenges) entries.RemoveAt(0);
  RevengePlayerStateData& entry = entries.Add();
  entry.UserInfo.Set(attacker);
  entry.UpdatedTs.SetValue(attackedAt);
  entry.ExpiredTs.SetValue(now + RevengeMs);
}

void RemoveRevenge(Player& player, std::int64_t id, std::int64_t now) {
  RevengePlayersSharedData& entries = player.State().ReadOnly().RevengePlayers;
  for (int i = entries.Count() - 1; i >= 0; --i) {  // from the end, because removing one moves those behind it
    const bool isOver = entries[i].ExpiredTs.Value() <= now;  // the player can only take revenge for three days
    if (entries[i].UserInfo.PublicId.Value() == id || isOver) entries.RemoveAt(i);
  }
}

}  // namespace LocalServer
