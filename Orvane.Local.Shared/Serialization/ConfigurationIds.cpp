#include "Orvane.Local.Shared/Serialization/ConfigurationIds.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"

namespace Zendrik::Shared::Serialization {
namespace {

using namespace Framework;

// Says to which collection the ids in each text field of the configuration belong. The first text is the name of the
// field, and the second one is the collection. For example, "album" is the id of an entry in "collection_albums".
//
// If fields with the same name mean different things, the kind of object is added: "heist.counter" is the field
// "counter" of a reward "heist". Fields whose name ends with "action" are missing here. They are always ids of actions.
constexpr std::pair<std::string_view, std::string_view> Targets[]{
    {"airdrop_rewards", "airdrop_rewards"},
    {"album", "collection_albums"},
    {"albums", "collection_albums"},
    {"any_event_active.events", "events"},
    {"banners", "offers"},
    {"basket", "collection_items_baskets"},
    {"biome", "biomes"},
    {"blackboard", "blackboards"},
    {"boss_id", "bosses"},
    {"bosses", "bosses"},
    {"builder", "builders"},
    {"builder_id", "builders"},
    {"building", "buildings"},
    {"buildings", "buildings"},
    {"chance_id", "chance_cards"},
    {"change_counter_id", "counters"},
    {"channel_id", "notification_channels"},
    {"collection", "collections"},
    {"collection_item", "collection_items"},
    {"collection_items_pack", "collection_items_packs"},
    {"collections", "collections"},
    {"combat_id", "pvp_combats"},
    {"converter", "collection_items_converters"},
    {"counter", "counters"},
    {"counter_id", "counters"},
    {"counters.id", "counters"},
    {"direction", "counters"},
    {"equip_skin_action_id", "actions"},
    {"equipment", "equipment"},
    {"equipment_collection_index.collection_id", "equipment"},
    {"equipment_grade.building", "equipment"},
    {"equipment_types", "equipment"},
    {"event", "events"},
    {"event_id", "events"},
    {"exchange_points_counter", "counters"},
    {"fake_random", "randoms"},
    {"first_time_purchase_product", "products"},
    {"free_tiles", "tile"},
    {"get_range_counter_id", "counters"},
    {"grab", "actions"},
    {"heist.counter", "heists"},
    {"heist_opponent_index.index", "heist_opponents"},
    {"item", "collection_items"},
    {"items", "collection_items"},
    {"milestones", "quests"},
    {"milestones_schedule", "schedules"},
    {"notification_requirement", "actions"},
    {"offer", "offers"},
    {"offer_collection", "offer_collections"},
    {"offer_ids", "offers"},
    {"offers", "offers"},
    {"path_id", "paths"},
    {"points_counter", "counters"},
    {"product", "products"},
    {"progress_counter", "counters"},
    {"pvp_counters", "counters"},
    {"pvp_opponent_index.index", "pvp_opponents"},
    {"pvp_opponents", "pvp_opponents"},
    {"pvp_stats", "stats"},
    {"quest", "quests"},
    {"quest_tiers.value", "quests"},
    {"quests", "quests"},
    {"quests_schedule", "schedules"},
    {"raid_opponent_index.index", "raid_opponents"},
    {"random", "randoms"},
    {"reward_actions", "actions"},
    {"schedule", "schedules"},
    {"set_current_builder.building", "builders"},
    {"start_tile", "tile"},
    {"stashId", "stashes"},
    {"stash_id", "stashes"},
    {"stat", "stats"},
    {"stat_map", "stat_maps"},
    {"stat_storages", "actions"},
    {"stats", "stats"},
    {"store_product", "store_products"},
    {"store_product_id", "resource_ranges"},
    {"story_line", "story_line"},
    {"story_line_step", "story_line_steps"},
    {"sync_stash_counters.counters", "counters"},
    {"template", "path_templates"},
    {"tile", "tile"},
    {"tile_id", "tile"},
    {"tiles", "tile"},
    {"timer", "counters"},
    {"tournament", "tournaments"},
    {"un_equip_skin_action_id", "actions"},
    {"write_offing_counters", "counters"},

    // The texts in these fields aren't checked. Most aren't ids of entries in the configuration. But "collection_id"
    // names a set of clothes or, for the weapon, a building, and "sub_tile_id" a tile or "none".
    {"Counters", ""},
    {"blackboard.counter", ""},
    {"blackboard_counter.counter", ""},
    {"blackboard_set.counter", ""},
    {"collection_id", ""},
    {"combat_reward_id", ""},
    {"counter_name", ""},
    {"currency", ""},
    {"default_product", ""},
    {"description", ""},
    {"frequency_blackboard_key", ""},
    {"icon", ""},
    {"id", ""},
    {"idle_view_description", ""},
    {"index.counter", ""},
    {"name", ""},
    {"path_area", ""},
    {"path_group", ""},
    {"skin_id", ""},
    {"state", ""},
    {"statistic", ""},
    {"sub_tile_id", ""},
    {"text", ""},
    {"timer_id", ""},
    {"title", ""},
    {"value", ""},
    {"view_description", ""},
    {"weather_id", ""},
};

// The client and the local server look these up. Without one of them, nobody could enter the game or use one of its
// features. What the rules themselves look up isn't listed.
constexpr std::pair<std::string_view, std::string_view> NeededIds[]{
    {"actions", "afk_characters_supply_send"},
    {"actions", "afk_reset_skip_counter"},
    {"actions", "afk_skip_time"},
    {"actions", "afk_stash_reward"},
    {"actions", "auto_trade_lunch_box_point_by_collect"},
    {"actions", "auto_trade_lunch_box_point_by_time"},
    {"actions", "builder_npc_all_rewards"},
    {"actions", "building_repair_1"},
    {"actions", "building_repair_2"},
    {"actions", "building_repair_3"},
    {"actions", "building_repair_4"},
    {"actions", "call_off_heist"},
    {"actions", "call_off_pvp"},
    {"actions", "call_off_raid"},
    {"actions", "change_gender"},
    {"actions", "claim_afk_reward"},
    {"actions", "claim_daily_reward"},
    {"actions", "claim_equipment_collection_reward"},
    {"actions", "dice_roll"},
    {"actions", "empty"},
    {"actions", "equip_prison_set"},
    {"actions", "fb_connected"},
    {"actions", "friend_gift"},
    {"actions", "give_firts_afk_reward"},
    {"actions", "heisted"},
    {"actions", "inventory_badge"},
    {"actions", "make_step"},
    {"actions", "menu_badge"},
    {"actions", "open_base"},
    {"actions", "open_inventory"},
    {"actions", "path_decision_left"},
    {"actions", "path_decision_right"},
    {"actions", "pvp"},
    {"actions", "quests_badge"},
    {"actions", "raid"},
    {"actions", "raided"},
    {"actions", "refresh_shop_banners"},
    {"actions", "reset_heisted"},
    {"actions", "return_tutorial_tile_weights"},
    {"actions", "set_builder_seen_reward"},
    {"actions", "set_default_dice_roll"},
    {"actions", "shelter_badge"},
    {"actions", "start_afk_mining"},
    {"builders", "BUILDER_BASE_1"},
    {"builders", "equips_0"},
    {"collections_exchangers", "collections_exchanger_0"},
    {"counters", "afk_reset_offset_tick"},
    {"counters", "afk_rewards_level"},
    {"counters", "albums_open"},
    {"counters", "auto_mining_timer"},
    {"counters", "auto_movement_speed_multiplier"},
    {"counters", "auto_roll_enabled"},
    {"counters", "base_open"},
    {"counters", "bike_fake_point"},
    {"counters", "bought_pay_skip_amount"},
    {"counters", "builder_repair_price_percentage"},
    {"counters", "builder_reward_activation_points"},
    {"counters", "builder_reward_complete_points"},
    {"counters", "buildings_upgraded"},
    {"counters", "chat_open"},
    {"counters", "clans"},
    {"counters", "collections_exchange_points"},
    {"counters", "current_mining_amount"},
    {"counters", "daily_quests_points"},
    {"counters", "daily_reward"},
    {"counters", "daily_reward_week_index"},
    {"counters", "dog_fake_point"},
    {"counters", "double_tap_to_skip_enabled"},
    {"counters", "energy"},
    {"counters", "energy_max"},
    {"counters", "fb_connected_ts"},
    {"counters", "first_customization_complete"},
    {"counters", "flashdrive_genesis_fake_point"},
    {"counters", "friends_open"},
    {"counters", "heist_availability_points"},
    {"counters", "heisted_applied_count"},
    {"counters", "heists_ended"},
    {"counters", "heists_open"},
    {"counters", "inventory_open"},
    {"counters", "last_processed_mining_amount"},
    {"counters", "map_open"},
    {"counters", "max_afk_mining_amount"},
    {"counters", "menu_open"},
    {"counters", "mine"},
    {"counters", "mine_max"},
    {"counters", "movement_speed_multiplier"},
    {"counters", "path_area_seed"},
    {"counters", "quests_open"},
    {"counters", "radio_fake_point"},
    {"counters", "raid_availability_points"},
    {"counters", "raided_applied_count"},
    {"counters", "rate"},
    {"counters", "rolls_made"},
    {"counters", "store_open"},
    {"counters", "total_builder_amount"},
    {"counters", "trophy_road_open"},
    {"counters", "weekly_reward"},
    {"daily_quests", "daily_quests_0"},
    {"equipment", "equipment_backpack"},
    {"equipment", "equipment_boots"},
    {"equipment", "equipment_hat"},
    {"equipment", "equipment_legs"},
    {"equipment", "equipment_torso"},
    {"equipment", "equipment_weapon"},
    {"events", "mini_event_high_roller"},
    {"events", "mini_event_raiders_lead"},
    {"heists", "large"},
    {"heists", "mega"},
    {"invitation_rewards", "deep_link"},
    {"offers", "store_gift"},
    {"raids", "default"},
    {"stashes", "afk_stash"},
    {"stashes", "supply_stash"},
    {"stats", "max_supply_sfk"},
    {"stores", "default"},
    {"story_line", "tutorial"},
    {"trophy_roads", "trophy_road_0"},
};

// Goes through all fields of the configuration, and reports a problem for each text that should be an id but isn't.
class IdFollower {
 public:
  explicit IdFollower(const Metadata& metadata) {
    // The fields of Metadata are the collections, such as "actions", and each has its entries under their ids.
    const auto forEachEntry = [&](auto take) {
      for (const Field& collection : FieldsOf<Metadata>()) {
        const auto& type = static_cast<const MapType&>(*collection.Type);
        type.ForEach(collection.In(&metadata), [&](const void* id, const void* entry) {
          take(std::string(collection.Name), *static_cast<const std::string*>(id), type.Value, entry);
        });
      }
    };

    // An entry may refer to a later one. So all ids are collected first.
    forEachEntry([&](const std::string& collection, const std::string& id, const FieldType&, const void*) {
      _ids[collection].insert(id);
    });
    for (const auto& [collection, id] : NeededIds) {
      if (!_ids[std::string(collection)].contains(id))
        Problems.push_back({std::string(collection), fmt::format(": the client needs \"{}\"", id)});
    }
    // Follow goes through all fields in the entry, and reports each id that doesn't exist. It begins with the entry
    // itself, which isn't a part of any other object. So there is no `kind` of such an object, and no `place` in it.
    forEachEntry([&](const std::string& collection, const std::string& id, const FieldType& type, const void* entry) {
      _entry = fmt::format("{}/{}", collection, id);
      Follow(type, entry, /*kind=*/"", /*field=*/collection, /*place=*/"");
    });
  }

  std::vector<ConfigurationProblem> Problems;  // each text begins with the place within the entry

 private:
  // Checks whether all ids in this value exist. `kind` is the kind of object that it belongs to, such as "heist", and
  // `field` is the name of its field there. `place` is the way from the entry to the value, such as
  // "/reward/heist/counter".
  void Follow(const FieldType& type, const void* value, std::string_view kind, std::string_view field,
              const std::string& place) {
    switch (type.Kind) {
      case FieldKind::Text:
        return Check(*static_cast<const std::string*>(value), kind, field, place);
      case FieldKind::Record:
        // A record has no kind, so the name of the field that holds it takes its place.
        return FollowFields(static_cast<const RecordType&>(type).Fields(), value, /*kind=*/field, place);
      case FieldKind::Object:
        return FollowObject(static_cast<const ObjectType&>(type), value, field, place);
      case FieldKind::List: {
        const auto& list = static_cast<const ListType&>(type);
        const auto* const first = static_cast<const std::byte*>(list.First(value));
        for (std::size_t i = 0; i < list.Count(value); ++i) {
          Follow(list.Element, first + i * list.Element.Size, kind, field, fmt::format("{}/{}", place, i));
        }
        return;
      }
      case FieldKind::Map: {
        const auto& map = static_cast<const MapType&>(type);
        return map.ForEach(value, [&](const void* key, const void* held) {
          Follow(map.Key, key, kind, field, place);
          Follow(map.Value, held, kind, field, place);
        });
      }
      default:
        return;  // numbers and the like can't be ids
    }
  }

  // Checks the ids in the fields of an object. What a field means depends on the kind of object: "counter" is usually
  // the id of a counter, but in the reward "heist", it is that of a heist. `field` is the field that holds the object.
  void FollowObject(const ObjectType& type, const void* smartPointer, std::string_view field,
                    const std::string& place) {
    const std::type_info* objectClass = nullptr;
    const void* const object = type.Get(smartPointer, objectClass);
    const Variant* const variant = object ? type.Variants().Find(*objectClass) : nullptr;
    if (!variant) return;

    // A reward, for example, may be of one of many kinds, which form a family. Each kind has a name, such as "heist".
    // Other objects have none, so the name of the field that holds them takes its place.
    if (type.Variants().IsFamily) {
      FollowFields(variant->Fields(), object, variant->Name(), fmt::format("{}/{}", place, variant->Name()));
    } else {
      FollowFields(variant->Fields(), object, field, place);
    }
  }

  void FollowFields(const FieldList& fields, const void* record, std::string_view kind, const std::string& place) {
    for (const Field& field : fields) {
      Follow(*field.Type, field.In(record), kind, field.Name, fmt::format("{}/{}", place, field.Name));
    }
  }

  // Reports a problem if there is no such id. It stands in the field `field` of an object, whose kind is "heist", say.
  void Check(const std::string& id, std::string_view kind, std::string_view field, const std::string& place) {
    if (id.empty()) return;
    const std::optional<std::string_view> collection = CollectionOf(kind, field);
    if (!collection) {
      // The list `Targets` has no entry for this field.
      Problems.push_back({_entry, fmt::format("{}: {} doesn't say what \"{}\" names", place, __FILE_NAME__, field)});
      return;
    }

    const bool isId = !collection->empty();  // the name is empty for fields that hold other texts
    if (isId && !_ids[std::string(*collection)].contains(id)) {
      Problems.push_back({_entry, fmt::format("{}: \"{}\" is none of \"{}\"", place, id, *collection)});
    }
  }

  // Returns the collection to which the ids in this field belong, such as "actions". This is an empty text if the field
  // has no ids, and nothing if the field is unknown.
  static std::optional<std::string_view> CollectionOf(std::string_view kind, std::string_view field) {
    const std::string fieldOfKind = fmt::format("{}.{}", kind, field);  // this is more exact, so it comes first
    for (const std::string& name : {fieldOfKind, std::string(field)}) {
      const auto target = std::ranges::find(Targets, name, &std::pair<std::string_view, std::string_view>::first);
      if (target != std::end(Targets)) return target->second;
    }
    if (field.ends_with("action")) return "actions";
    return std::nullopt;
  }

  std::map<std::string, std::set<std::string, std::less<>>, std::less<>> _ids;  // the ids in each collection
  std::string _entry;  // which is being checked, such as "actions/dice_roll"
};

}  // namespace

// Throws an error with one line for each misspelt id in the configuration. A line says where the id stands:
// "Store.json: actions/buy_gems/reward/counter/counter: "gmes" is none of "counters"".
void CheckIds(const std::vector<ConfigurationSource>& sources, std::span<const std::uint8_t> compiled) {
  BinaryReadStream stream(compiled);
  Metadata metadata;
  if (!TryDeserialize(stream, metadata)) throw FormatError("The configuration can't be read");

  ReportProblems(IdFollower(metadata).Problems, sources);
}

}  // namespace Zendrik::Shared::Serialization
