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

// Returns whether the player can choose this person as a target: a friend, or somebody who has attacked the player.
bool CanChoose(const ReadOnlyData& player, std::int64_t id) {
  for (const RevengePlayerStateData& entry : player.RevengePlayers) {
    if (entry.UserInfo.PublicId.Value() == id) return true;
  }
  return player.UserFriends.Friends.ContainsKey(id);
}

}  // namespace

// Chooses whom the attacker attacks, and writes them to the card, which still holds the last target. With the id 0,
// this is another player or a rival. Otherwise it is the person with this id, if the attacker can choose them.
bool TryChooseTarget(UserRoom& room, Player& attacker, std::int64_t id, const Requirement& canBeAttacked,
                     std::mt19937_64& luck, UserInfoData& card) {
  const ReadOnlyData& attackersState = attacker.State().ReadOnly();
  if (id != 0) return CanChoose(attackersState, id) && room.TryWriteCard(id, card);

  // Perhaps the target is another player.
  const std::int64_t lastId = card.PublicId.Value();
  const auto drawn = std::next(room.Everybody().begin(), luck() % room.Everybody().size());
  Player* const player = room.Find(*drawn);
  const bool isAllowed =
      player && player != &attacker && player->PublicId() != lastId && canBeAttacked.IsMet(player->State());
  if (isAllowed && room.TryWriteCard(player->PublicId(), card)) {
    const bool hasName = !card.Name.Value().value_or("").empty();
    if (hasName) return true;
  }

  // Otherwise it is a rival whom the attacker couldn't choose by themselves, if there is one.
  const std::int64_t power = PowerOf(attacker.State());
  const auto isStranger = [&](const Rival& rival) { return !CanChoose(attackersState, rival.PublicId); };
  const Rival* const stranger = FindRivalNear(power, luck, isStranger, lastId);
  const Rival& rival = stranger ? *stranger : RivalNear(power, luck, lastId);
  rival.WriteCard(card);
  return true;
}

// Returns the base of a player or rival, and how far it is built. For a rival this is random, but always the same.
BuildingGroup BaseOf(UserRoom& room, std::int64_t id) {
  // List how bases can look: each of them with its first group of buildings, with its second, and so on.
  std::vector<BuildingGroup> all;
  for (const BuilderDescription& builder : room.Metadata().Builders) {
    const bool isBase = builder.Id().starts_with("BUILDER_BASE_");
    if (!isBase) continue;
    const int groups = room.Metadata().Buildings.Get(builder.Buildings.back()).Group;
    for (int group = 1; group <= groups; ++group) all.push_back({&builder, group});
  }

  Player* const owner = room.Find(id);
  const bool isRival = !owner;
  if (isRival) return all[room.Luck("base", id)() % all.size()];
  const auto base = TryGetBuildingDataForDamage(owner->State());
  const bool hasBuiltSomething = base && base->Builder;
  return hasBuiltSomething ? *base : all.front();
}

BuildingGroup BaseNumber(const Metadata& metadata, std::int64_t index) {
  return {&metadata.Builders.Get("BUILDER_BASE_" + std::to_string(index + 1)), 1};
}

// Chooses a rival who lives in this base, and writes them to the card. If none does, takes any rival of about the
// attacker's power.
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

// Returns the times at which rivals have attacked a player: the first at "next", and another after each delay until
// now. After a long time, these are only the last two.
std::vector<std::int64_t> DueAttacks(std::int64_t next, std::int64_t now, std::int64_t delay) {
  if (next == 0) return {};
  const std::int64_t dueAttacks = 1 + (now - next) / std::max<std::int64_t>(delay, 1);
  const std::int64_t forgottenAttacks = std::max<std::int64_t>(dueAttacks - MaxAttacksAtOnce, 0);

  std::vector<std::int64_t> times;
  for (std::int64_t i = forgottenAttacks; i < dueAttacks; ++i) times.push_back(next + i * delay);
  return times;
}

// Lets the victim take revenge on the attacker.
void AddRevenge(Player& victim, const UserInfoData& attacker, std::int64_t attackedAt, std::int64_t now) {
  RemoveRevenge(victim, attacker.PublicId.Value(), now);  // or the same attacker would be listed twice
  RevengePlayersSharedData& entries = victim.State().ReadOnly().RevengePlayers;
  if (entries.Count() >= MaxRevenges) entries.RemoveAt(0);
  RevengePlayerStateData& entry = entries.Add();
  entry.UserInfo.Set(attacker);
  entry.UpdatedTs.SetValue(attackedAt);
  entry.ExpiredTs.SetValue(now + RevengeMs);
}

// Removes this person, and all whose time is over, from the list of those on whom the player can take revenge.
void RemoveRevenge(Player& player, std::int64_t id, std::int64_t now) {
  RevengePlayersSharedData& entries = player.State().ReadOnly().RevengePlayers;
  for (int i = entries.Count() - 1; i >= 0; --i) {
    const bool isOver = entries[i].ExpiredTs.Value() <= now;
    if (entries[i].UserInfo.PublicId.Value() == id || isOver) entries.RemoveAt(i);
  }
}

}  // namespace LocalServer
