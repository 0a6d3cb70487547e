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

// Returns all bases that a rival (a made-up player) can have, finished or not. A base is built in groups of buildings,
// one group after the other. So the list has each base with only its first group, with its first two groups, and so on.
std::vector<BuildingGroup> AllStagesOfBases(const Metadata& metadata) {
  std::vector<BuildingGroup> stages;
  for (const BuilderDescription& builder : metadata.Builders) {
    const bool isBase = builder.Id().starts_with("BUILDER_BASE_");
    if (!isBase) continue;
    // The groups are numbered from 1, and the buildings are listed in their order. So the last building is in the last
    // group.
    const std::string& lastBuilding = builder.Buildings.back();
    const int lastGroup = metadata.Buildings.Get(lastBuilding).Group;
    for (int group = 1; group <= lastGroup; ++group) stages.push_back({&builder, group});
  }
  return stages;
}

}  // namespace

// Chooses whom the attacker attacks next, and writes that person's id, name, avatar and power to `card`. `id` is the
// person whom the attacker has picked as the target, or 0 if the server shall choose. Returns false if the attacker
// can't pick this person.
bool TryChooseTarget(UserRoom& room, Player& attacker, std::int64_t id, const Requirement& canBeAttacked,
                     std::mt19937_64& luck, UserInfoData& card) {
  const bool hasPicked = id != 0;
  if (hasPicked) return CanPick(attacker.State().ReadOnly(), id) && room.TryWriteCard(id, card);

  // If the player who is drawn can't be attacked, take a rival: a made-up person, whom the server plays.
  const std::int64_t lastTargetId = card.PublicId.Value();  // the card still holds the last target
  const Player* const target = TryDrawPlayer(room, attacker, lastTargetId, canBeAttacked, luck);
  if (target) return room.TryWriteCard(target->PublicId(), card);
  DrawRival(attacker, lastTargetId, luck).WriteCard(card);
  return true;
}

// Returns the base of a player, or of a rival (a made-up player), and the last group of buildings that stands there.
BuildingGroup BaseOf(UserRoom& room, std::int64_t id) {
  const std::vector<BuildingGroup> all = AllStagesOfBases(room.Metadata());
  Player* const owner = room.Find(id);
  const bool isRival = !owner;
  if (isRival) {
    const auto drawn = room.Luck("base", id)();  // the same number for this rival each time
    return all[drawn % all.size()];
  }

  // A player's base is shown up to the group of buildings that the next raid damages. This is usually the group that
  // the player has finished last.
  const std::optional<BuildingGroup> damagedNext = TryGetBuildingDataForDamage(owner->State());
  const bool isKnown = damagedNext && damagedNext->Builder;  // false if no group is finished yet
  return isKnown ? *damagedNext : all.front();
}

// Returns the base with this number, of which only the first group of buildings stands. The number 0 gives
// "BUILDER_BASE_1".
BuildingGroup BaseNumber(const Metadata& metadata, std::int64_t index) {
  return {&metadata.Builders.Get("BUILDER_BASE_" + std::to_string(index + 1)), 1};
}

// Chooses a rival (a made-up player) who has this base, and writes the rival's id, name, avatar and power to `card`.
// Prefers rivals of about the attacker's power. If no rival has this base, chooses any. Before the call, `card` holds
// the attacker's last target, who isn't chosen again.
void ChooseOwner(UserRoom& room, const Player& attacker, const BuildingGroup& base, std::mt19937_64& luck,
                 UserInfoData& card) {
  const std::int64_t power = PowerOf(attacker.State());
  const std::int64_t lastId = card.PublicId.Value();
  const auto livesThere = [&](const Rival& rival) { return BaseOf(room, rival.PublicId).Builder == base.Builder; };
  const Rival* const owner = FindRivalNear(power, luck, livesThere, lastId);
  const Rival& rival = owner ? *owner : RivalNear(power, luck, lastId);
  rival.WriteCard(card);
}

// Returns the buildings of a base up to the given group. A base is built group by group.
std::vector<const BuildingDescription*> BuildingsOf(const Metadata& metadata, const BuildingGroup& base) {
  std::vector<const BuildingDescription*> buildings;
  for (const std::string& id : base.Builder->Buildings) {
    const BuildingDescription& building = metadata.Buildings.Get(id);
    if (building.Group <= base.Group) buildings.push_back(&building);
  }
  return buildings;
}

// Rivals (made-up players) attack a player again and again: the first time at the time `next`, and then each time after
// the delay. Returns the times of the attacks until now, but only the last two, because a player who was away for long
// would find too many. If `next` is 12:00, the delay is two hours, and it is 17:00 now, it returns 14:00 and 16:00.
std::vector<std::int64_t> DueAttacks(std::int64_t next, std::int64_t now, std::int64_t delay) {
  const bool wasPlanned = next != 0;
  if (!wasPlanned) return {};

  const std::int64_t delaysSinceFirst = (now - next) / std::max<std::int64_t>(delay, 1);
  const std::int64_t dueAttacks = 1 + delaysSinceFirst;
  const std::int64_t forgottenAttacks = std::max<std::int64_t>(dueAttacks - MaxAttacksAtOnce, 0);
  std::vector<std::int64_t> times;
  for (std::int64_t i = forgottenAttacks; i < dueAttacks; ++i) times.push_back(next + i * delay);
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
