/*
 * Ties the names in the configuration to the members of Metadata, and constructs and destroys that
 * object. When a Descriptions collection is read through these fields, each entry's id is read
 * first, then the description is created inside the collection and its own fields are filled in.
 * Such a collection ignores a request to clear it, so reading another configuration into the same
 * object wouldn't replace the old entries: use a new Metadata for each. Other code then finds
 * entries by id, with Get where they must exist and TryGet where they may be missing.
 */
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardDescription.h"
#include "Orvane.Local.Shared/Combats/PowerConverterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Customization/SkinDescription.h"
#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Orvane.Local.Shared/Friends/InvitationRewardsDescription.h"
#include "Orvane.Local.Shared/Gifts/GiftRewardDescription.h"
#include "Orvane.Local.Shared/Heists/HeistDescription.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Notifications/NotificationDescriptions.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Stashes/StashTypeDescription.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"

namespace Zendrik::Shared {

// The version comes from the caller. It isn't one of the declared fields, so reading the
// configuration doesn't set it.
Metadata::Metadata(std::int32_t version) : Version(version) {}

// Defined after the includes above, so the collections are destroyed where the full description
// types are known.
Metadata::~Metadata() = default;

// The file is stored in this order, so a changed order makes old files unreadable.
void Metadata::DeclareFields(Fields<Metadata> fields) {
  fields("counters", &Metadata::Counters);
  // Other descriptions refer to actions by id, as skins do, and the id is looked up only when it
  // is used. A wrong id therefore shows up as an ArgumentError at that moment.
  fields("actions", &Metadata::Actions);
  fields("randoms", &Metadata::Randoms);
  // Some ids in Consts::Builders may be missing here, and Get would throw for them. Look those up
  // with TryGet or Contains.
  fields("builders", &Metadata::Builders);
  fields("buildings", &Metadata::Buildings);
  fields("equipment", &Metadata::Equipment);
  fields("equipment_collection", &Metadata::EquipmentCollection);
  fields("collection_albums", &Metadata::CollectionAlbums);
  fields("collections_exchangers", &Metadata::CollectionsExchangers);
  fields("collections", &Metadata::Collections);
  fields("collection_items", &Metadata::CollectionItems);
  fields("collection_items_baskets", &Metadata::CollectionItemsBaskets);
  fields("collection_items_packs", &Metadata::CollectionItemsPacks);
  fields("collection_items_converters", &Metadata::CollectionItemsConverters);
  fields("quests", &Metadata::Quests);
  fields("trophy_roads", &Metadata::TrophyRoads);
  fields("paths", &Metadata::Paths);
  fields("path_templates", &Metadata::PathTemplates);
  fields("blackboards", &Metadata::Blackboards);
  // The name is singular although the member holds many tiles. These strings are the
  // configuration's own names, so renaming a member must leave them as they are.
  fields("tile", &Metadata::Tiles);
  fields("resource_ranges", &Metadata::ResourceProductRanges);
  fields("products", &Metadata::Products);
  fields("pvp_combats", &Metadata::PvpCombats);
  fields("pvp_opponents", &Metadata::PvpOpponents);
  fields("raid_opponents", &Metadata::RaidOpponents);
  fields("heist_opponents", &Metadata::HeistOpponents);
  fields("fake_users", &Metadata::FakeUsers);
  fields("raids", &Metadata::Raids);
  fields("heists", &Metadata::Heists);
  fields("stashes", &Metadata::Stashes);
  // Skins and backpack skins are separate collections, each with its own ids. IsBackpack in the
  // rewards and requirements decides which one is searched, so an id from one isn't found in the
  // other.
  fields("skins", &Metadata::Skins);
  fields("backpack_skins", &Metadata::BackpackSkins);
  fields("events", &Metadata::Events);
  fields("tournaments", &Metadata::Tournaments);
  fields("store_products", &Metadata::StoreProducts);
  fields("offers", &Metadata::Offers);
  fields("stores", &Metadata::Stores);
  fields("offer_collections", &Metadata::OfferCollections);
  fields("schedules", &Metadata::Schedules);
  fields("daily_quests", &Metadata::DailyQuests);
  fields("story_line", &Metadata::StoryLines);
  fields("story_line_steps", &Metadata::StoryLineSteps);
  fields("notification_channels", &Metadata::NotificationChannels);
  fields("local_notifications", &Metadata::LocalNotifications);
  fields("invitation_rewards", &Metadata::InvitationRewards);
  fields("stat_maps", &Metadata::StatMapDescriptions);
  fields("stats", &Metadata::Stats);
  fields("chance_cards", &Metadata::ChanceCards);
  fields("power_converters", &Metadata::PowerConverters);
  fields("airdrop_rewards", &Metadata::AirdropRewards);
  fields("bosses", &Metadata::Bosses);
  fields("biomes", &Metadata::Biomes);
  fields("gift_rewards", &Metadata::GiftRewards);
}

}  // namespace Zendrik::Shared
