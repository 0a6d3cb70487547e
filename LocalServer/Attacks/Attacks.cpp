#include "LocalServer/Attacks/Attacks.h"

#include "LocalServer/Rivals/Rivals.h"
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

// Returns whether the player can pick this person as a target in the game. The game offers the player's friends, and
// those on whom the player can take revenge.
bool CanPick(const ReadOnlyData& player, std::int64_t id) {
  for (const RevengePlayerStateData& entry : player.RevengePlayers) {
    if (entry.UserInfo.PublicId.Value() == id) return true;
  }
  return player.UserFriends.Friends.ContainsKey(id);
}

// Draws one of all players as the attacker's next target. Returns null if the player who was drawn can't be the target.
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

// Returns a rival (a made-up player) of about the attacker's power. Avoids the attacker's friends, and those on whom
// the attacker can take revenge: they are only attacked if the attacker picks them in the game.
const Rival& DrawRival(const Player& attacker, std::int64_t lastTargetId, std::mt19937_64& luck) {
  const std::int64_t power = PowerOf(attacker.State());
  const auto isStranger = [&](const Rival& rival) { return !CanPick(attacker.State().ReadOnly(), rival.PublicId); };
  const Rival* const stranger = FindRivalNear(power, luck, isStranger, lastTargetId);
  return stranger ? *stranger : RivalNear(power, luck, lastTargetId);
}

// Returns all stages of all bases. A base is built stage by stage, and each stage adds a group of buildings. So the
// list has each base with only its first group of buildings, with its first two groups, and so on.
std::vector<BuildingGroup> AllStagesOfBases(const Metadata& metadata) {
  std::vector<BuildingGroup> stages;
  for (const BuilderDescription& builder : metadata.Builders) {
    const bool isBase = builder.Id().starts_with("BUILDER_BASE_");
    if (!isBase) continue;
    // A base lists its buildings stage by stage, so its last building belongs to its last stage.
    const int lastStage = metadata.Buildings.Get(builder.Buildings.back()).Group;
    for (int stage = 1; stage <= lastStage; ++stage) stages.push_back({&builder, stage});
  }
  return stages;
}

// Chooses by chance in which base a rival (a made-up player) lives, and up to which stage it is built. For the same
// rival, the result is always the same.
BuildingGroup DrawBaseOf(const UserRoom& room, std::int64_t rivalId) {
  const std::vector<BuildingGroup> stages = AllStagesOfBases(room.Metadata());
  const auto drawn = room.Luck("base", rivalId)();
  return stages[drawn % stages.size()];
}

}  // namespace

// Returns the id of the person whom the attacker attacks next. `pickedId` is the person whom the attacker has picked in
// the game, or 0 if the server has to draw somebody. Returns nothing if the attacker can't pick this person.
std::optional<std::int64_t> TryChooseTarget(UserRoom& room, const Player& attacker, std::int64_t pickedId,
                                            const Requirement& canBeAttacked, std::int64_t lastTargetId,
                                            std::mt19937_64& luck) {
  const bool hasPicked = pickedId != 0;
  if (hasPicked) {
    const bool isAllowed = CanPick(attacker.State().ReadOnly(), pickedId);
    return isAllowed ? std::optional(pickedId) : std::nullopt;
  }

  // If the player who is drawn can't be attacked, draw a rival instead: a made-up player.
  const Player* const player = TryDrawPlayer(room, attacker, lastTargetId, canBeAttacked, luck);
  if (player) return player->PublicId();
  return DrawRival(attacker, lastTargetId, luck).PublicId;
}

// Returns the base of a player or a rival (a made-up player), as attackers see it. A BuildingGroup names the base
// (Builder), and the last stage that stands there (Group).
BuildingGroup BaseOf(UserRoom& room, std::int64_t id) {
  Player* const owner = room.Find(id);
  const bool isRival = !owner;
  if (isRival) return DrawBaseOf(room, id);

  // Attackers see a player's base up to the stage whose buildings the next raid damages. This is usually the stage that
  // the player has finished last.
  const std::optional<BuildingGroup> stage = TryGetBuildingDataForDamage(owner->State());
  const bool isStageKnown = stage && stage->Builder;  // Builder is the base to which the stage belongs
  if (isStageKnown) return *stage;
  // If the player has finished no stage yet, attackers see the first base, as if its first stage were finished.
  return AllStagesOfBases(room.Metadata()).front();
}

// Returns the base with this number, of which only the first stage stands. The number 0 gives "BUILDER_BASE_1".
BuildingGroup FirstStageOf(const Metadata& metadata, std::int64_t baseNumber) {
  return {.Builder = &metadata.Builders.Get("BUILDER_BASE_" + std::to_string(baseNumber + 1)), .Group = 1};
}

// Returns the id of the rival (a made-up player) whom the attacker finds in this base. This is a rival who lives there,
// has about the attacker's power, and wasn't the attacker's last target. If none is found, a rival from another base
// takes their place.
std::int64_t DrawOwner(UserRoom& room, const Player& attacker, const BuildingGroup& base, std::int64_t lastTargetId,
                       std::mt19937_64& luck) {
  const std::int64_t power = PowerOf(attacker.State());
  const auto livesThere = [&](const Rival& rival) { return BaseOf(room, rival.PublicId).Builder == base.Builder; };
  const Rival* const owner = FindRivalNear(power, luck, livesThere, lastTargetId);
  return owner ? owner->PublicId : RivalNear(power, luck, lastTargetId).PublicId;
}

// Returns all buildings that stand in this base. A base is built stage by stage, and `base.Group` is the last stage
// that stands there.
std::vector<const BuildingDescription*> BuildingsOf(const Metadata& metadata, const BuildingGroup& base) {
  std::vector<const BuildingDescription*> buildings;
  for (const std::string& id : base.Builder->Buildings) {
    const BuildingDescription& building = metadata.Buildings.Get(id);
    if (building.Group <= base.Group) buildings.push_back(&building);
  }
  return buildings;
}

// Rivals (made-up players) attack a player again and again. The first attack was due at the time `first`, and the
// others follow it at intervals of `delay`. Returns the times of the last two attacks until now. Earlier ones are left
// out, so that a player who was away for long doesn't find too many. For example, if `first` was 12:00, the delay is
// two hours, and it is 17:00 now, this returns 14:00 and 16:00.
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

// Lets the victim take revenge on the attacker for the next three days: the game lists the attacker as somebody whom
// the victim can attack. If the list is full, the oldest entry goes.
void AddRevenge(Player& victim, const UserInfoData& attacker, std::int64_t attackedAt, std::int64_t now) {
  RemoveRevenge(victim, attacker.PublicId.Value(), now);  // or the same attacker would be listed twice
  RevengePlayersSharedData& entries = victim.State().ReadOnly().RevengePlayers;
  if (entries.Count() >= MaxRevenges) entries.RemoveAt(0);
  RevengePlayerStateData& entry = entries.Add();
  entry.UserInfo.Set(attacker);
  entry.UpdatedTs.SetValue(attackedAt);
  entry.ExpiredTs.SetValue(now + RevengeMs);
}

// Removes this person from the list of those on whom the player can take revenge. Also removes everybody whose three
// days for a revenge are over.
void RemoveRevenge(Player& player, std::int64_t id, std::int64_t now) {
  RevengePlayersSharedData& entries = player.State().ReadOnly().RevengePlayers;
  for (int i = entries.Count() - 1; i >= 0; --i) {  // from the end, because removing one moves those behind it
    const bool isOver = entries[i].ExpiredTs.Value() <= now;
    if (entries[i].UserInfo.PublicId.Value() == id || isOver) entries.RemoveAt(i);
  }
}

}  // namespace LocalServer
