#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

namespace Zendrik::Shared {

// The player has picked a chest in a raid.
struct OutgoingRaidRequest : UserMessage {
  ReferenceData<RaidChestDescription> ChestNumber{*this, "chest_number", RaidChestDescription::Enum()};

  OutgoingRaidRequest() = default;
  explicit OutgoingRaidRequest(const RaidChestDescription& chestNumber) { ChestNumber.SetValue(&chestNumber); }

  std::string_view Type() const override { return "outgoing_raid_request"; }
};

// Begins a raid on the base of the player PlayerId. If this is 0, the server chooses one.
struct RaidDataRequest : UserMessage {
  ReferenceData<RaidDescription> Raid;
  PublicId PlayerId{*this, "player_id"};

  explicit RaidDataRequest(const Metadata& metadata);
  RaidDataRequest(const Metadata& metadata, const RaidDescription& raid, std::int64_t playerId);

  std::string_view Type() const override { return "raid_data_request"; }
};

// Asks for the player who is robbed in a heist. If PlayerId is 0, the server chooses one.
struct SetHeistUserDataRequest : UserMessage {
  PublicId PlayerId{*this, "player_id"};

  std::string_view Type() const override { return "set_heist_user_data_request"; }
};

}  // namespace Zendrik::Shared
