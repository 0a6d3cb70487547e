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

constexpr std::int64_t RevengeMs = 3 * 24 * 3'600'000;
constexpr int MostRevenges = 20, MostAttacksAtOnce = 2;

bool Knows(const ReadOnlyData& player, std::int64_t id) {
  for (const RevengePlayerStateData& entry : player.RevengePlayers) {
    if (entry.UserInfo.PublicId.Value() == id) return true;
  }
  return player.UserFriends.Friends.ContainsKey(id);
}

}  // namespace

bool TryChooseTarget(UserRoom& room, Player& attacker, std::int64_t id, const Requirement& canBeAttacked,
                     std::mt19937_64& luck, UserInfoData& card) {
  if (id != 0) return Knows(attacker.State().ReadOnly(), id) && room.TryWriteCard(id, card);

  const std::int64_t lastId = card.PublicId.Value();
  Player* const other = room.Find(*std::next(room.Everybody().begin(), luck() % room.Everybody().size()));
  if (other && other != &attacker && other->PublicId() != lastId && canBeAttacked.IsMet(other->State()) &&
      room.TryWriteCard(other->PublicId(), card) && !card.Name.Value().value_or("").empty()) {
    return true;
  }
  // Whoever the player knows can be chosen by name.
  const std::int64_t power = PowerOf(attacker.State());
  const auto isStranger = [&](const Rival& rival) { return !Knows(attacker.State().ReadOnly(), rival.PublicId); };
  const Rival* const stranger = FindRivalNear(power, luck, isStranger, lastId);
  (stranger ? *stranger : RivalNear(power, luck, lastId)).WriteCard(card);
  return true;
}

BuildingGroup BaseOf(UserRoom& room, std::int64_t id) {
  std::vector<BuildingGroup> all;
  for (const BuilderDescription& builder : room.Metadata().Builders) {
    if (!builder.Id().starts_with("BUILDER_BASE_")) continue;
    const int groups = room.Metadata().Buildings.Get(builder.Buildings.back()).Group;
    for (int group = 1; group <= groups; ++group) all.push_back({&builder, group});
  }
  Player* const owner = room.Find(id);
  if (!owner) return all[room.Luck("base", id)() % all.size()];
  const auto base = TryGetBuildingDataForDamage(owner->State());
  return base && base->Builder ? *base : all.front();
}

BuildingGroup BaseNumber(const Metadata& metadata, std::int64_t index) {
  return {&metadata.Builders.Get("BUILDER_BASE_" + std::to_string(index + 1)), 1};
}

void ChooseOwner(UserRoom& room, const Player& attacker, const BuildingGroup& base, std::mt19937_64& luck,
                 UserInfoData& card) {
  const std::int64_t power = PowerOf(attacker.State()), lastId = card.PublicId.Value();
  const auto livesThere = [&](const Rival& rival) { return BaseOf(room, rival.PublicId).Builder == base.Builder; };
  const Rival* const owner = FindRivalNear(power, luck, livesThere, lastId);
  (owner ? *owner : RivalNear(power, luck, lastId)).WriteCard(card);
}

std::vector<const BuildingDescription*> BuildingsOf(const Metadata& metadata, const BuildingGroup& base) {
  std::vector<const BuildingDescription*> buildings;
  for (const std::string& id : base.Builder->Buildings) {
    const BuildingDescription& building = metadata.Buildings.Get(id);
    if (building.Group <= base.Group) buildings.push_back(&building);
  }
  return buildings;
}

std::vector<std::int64_t> DueAttacks(std::int64_t next, std::int64_t now, std::int64_t delay) {
  std::vector<std::int64_t> times;
  const std::int64_t due = next == 0 ? 0 : 1 + (now - next) / std::max<std::int64_t>(delay, 1);
  for (auto i = std::max<std::int64_t>(due - MostAttacksAtOnce, 0); i < due; ++i) times.push_back(next + i * delay);
  return times;
}

void AddRevenge(Player& victim, const UserInfoData& attacker, std::int64_t attacked, std::int64_t now) {
  RemoveRevenge(victim, attacker.PublicId.Value(), now);
  RevengePlayersSharedData& entries = victim.State().ReadOnly().RevengePlayers;
  if (entries.Count() >= MostRevenges) entries.RemoveAt(0);
  RevengePlayerStateData& entry = entries.Add();
  entry.UserInfo.Set(attacker);
  entry.UpdatedTs.SetValue(attacked);
  entry.ExpiredTs.SetValue(now + RevengeMs);
}

void RemoveRevenge(Player& player, std::int64_t id, std::int64_t now) {
  RevengePlayersSharedData& entries = player.State().ReadOnly().RevengePlayers;
  for (int i = entries.Count(); i-- > 0;) {
    if (entries[i].UserInfo.PublicId.Value() == id || entries[i].ExpiredTs.Value() <= now) entries.RemoveAt(i);
  }
}

}  // namespace LocalServer
