#include "Orvane.Local.Shared/Serialization/ConfigurationIds.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"

namespace Zendrik::Shared::Serialization {
namespace {

using namespace Framework;

// The collection that a text's field names an entry of, or "" where it is no id; "kind.field" goes before "field".
// Whatever ends in "action" is one.
constexpr std::pair<std::string_view, std::string_view> Targets[]{
    {"album", "collection_albums"},
    {"albums", "collection_albums"},
    {"airdrop_rewards", "airdrop_rewards"},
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
    {"grab", "actions"},
    {"heist.counter", "heists"},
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
    {"pvp_opponents", "pvp_opponents"},
    {"pvp_stats", "stats"},
    {"quest", "quests"},
    {"quest_tiers.value", "quests"},
    {"quests", "quests"},
    {"quests_schedule", "schedules"},
    {"random", "randoms"},
    {"reward_actions", "actions"},
    {"schedule", "schedules"},
    {"set_current_builder.building", "builders"},
    {"start_tile", "tile"},
    {"stash_id", "stashes"},
    {"stat", "stats"},
    {"stat_map", "stat_maps"},
    {"stat_storages", "actions"},
    {"stats", "stats"},
    {"store_product", "store_products"},
    {"story_line", "story_line"},
    {"story_line_step", "story_line_steps"},
    {"template", "path_templates"},
    {"tile", "tile"},
    {"tile_id", "tile"},
    {"tiles", "tile"},
    {"timer", "counters"},
    {"tournament", "tournaments"},
    {"write_offing_counters", "counters"},

    // Names within a record, numbers of looks, and words.
    {"Counters", ""},
    {"collection_id", ""},
    {"combat_reward_id", ""},
    {"default_product", ""},
    {"description", ""},
    {"frequency_blackboard_key", ""},
    {"icon", ""},
    {"id", ""},
    {"index.counter", ""},
    {"idle_view_description", ""},
    {"name", ""},
    {"path_area", ""},
    {"statistic", ""},
    {"sub_tile_id", ""},
    {"text", ""},
    {"title", ""},
    {"value", ""},
    {"view_description", ""},
    {"weather_id", ""},
};

class IdFollower {
 public:
  explicit IdFollower(const Metadata& metadata) {
    const auto forEachCollection = [&](auto take) {
      for (const Field& field : FieldsOf<Metadata>()) {
        static_cast<const MapType&>(*field.Type).ForEach(field.In(&metadata), [&](const void* id, const void* entry) {
          take(std::string(field.Name), *static_cast<const std::string*>(id), *field.Type, entry);
        });
      }
    };
    forEachCollection(
        [&](const std::string& collection, const std::string& id, auto&, auto*) { _ids[collection].insert(id); });
    forEachCollection(
        [&](const std::string& collection, const std::string& id, const FieldType& type, const void* entry) {
          _entry = {collection, id};
          Follow(static_cast<const MapType&>(type).Value, entry, "", collection, "");
        });
  }

  struct Problem {
    std::pair<std::string, std::string> Entry;  // its collection and id
    std::string Text;
  };
  std::vector<Problem> Problems;

 private:
  void Follow(const FieldType& type, const void* value, std::string_view kind, std::string_view field,
              const std::string& place) {
    switch (type.Kind) {
      case FieldKind::Text:
        return Check(*static_cast<const std::string*>(value), kind, field, place);
      case FieldKind::Record:
        return FollowFields(static_cast<const RecordType&>(type).Fields(), value, field, place);
      case FieldKind::Object: {
        const auto& object = static_cast<const ObjectType&>(type);
        const std::type_info* held = nullptr;
        const void* const record = object.Get(value, held);
        const Variant* const variant = record ? object.Variants().Find(*held) : nullptr;
        if (!variant) return;
        const bool isFamily = object.Variants().IsFamily;
        return FollowFields(variant->Fields(), record, isFamily ? variant->Name() : field,
                            isFamily ? fmt::format("{}/{}", place, variant->Name()) : place);
      }
      case FieldKind::List: {
        const auto& list = static_cast<const ListType&>(type);
        const auto* element = static_cast<const std::byte*>(list.First(value));
        for (std::size_t i = 0; i < list.Count(value); ++i, element += list.Element.Size)
          Follow(list.Element, element, kind, field, fmt::format("{}/{}", place, i));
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
        return;
    }
  }

  void FollowFields(const FieldList& fields, const void* record, std::string_view kind, const std::string& place) {
    for (const Field& field : fields)
      Follow(*field.Type, field.In(record), kind, field.Name, fmt::format("{}/{}", place, field.Name));
  }

  void Check(const std::string& id, std::string_view kind, std::string_view field, const std::string& place) {
    if (id.empty()) return;
    const std::optional<std::string_view> collection = CollectionOf(kind, field);
    if (!collection) {
      Problems.push_back({_entry, fmt::format("{}: {} doesn't say what \"{}\" names", place, __FILE_NAME__, field)});
    } else if (!collection->empty() && !_ids[std::string(*collection)].contains(id)) {
      Problems.push_back({_entry, fmt::format("{}: \"{}\" is none of \"{}\"", place, id, *collection)});
    }
  }

  static std::optional<std::string_view> CollectionOf(std::string_view kind, std::string_view field) {
    for (const std::string& name : {fmt::format("{}.{}", kind, field), std::string(field)}) {
      const auto target = std::ranges::find(Targets, name, &std::pair<std::string_view, std::string_view>::first);
      if (target != std::end(Targets)) return target->second;
    }
    return field.ends_with("action") ? std::optional("actions") : std::nullopt;
  }

  std::map<std::string, std::set<std::string>, std::less<>> _ids;
  std::pair<std::string, std::string> _entry;
};

// The source that an entry comes from. All of them may use each other's pieces.
std::string SourceOf(const std::pair<std::string, std::string>& entry,
                     const std::vector<ConfigurationSource>& sources) {
  for (const ConfigurationSource& source : sources) {
    std::vector<ConfigurationSource> others = sources;
    for (ConfigurationSource& other : others) {
      const auto json = ParseJson(other.Json);
      if (other.Name != source.Name)
        other.Json = json.contains("define") ? R"({"define": )" + json["define"].dump() + "}" : "{}";
    }
    const auto whole = ParseJson(JoinSources(others));
    if (whole.contains(entry.first) && whole[entry.first].contains(entry.second)) return source.Name;
  }
  return "?";
}

}  // namespace

void CheckIds(const std::vector<ConfigurationSource>& sources, std::span<const std::uint8_t> compiled) {
  BinaryReadStream stream(compiled);
  Metadata metadata;
  if (!TryDeserialize(stream, metadata)) throw FormatError("The configuration can't be read");
  std::vector<std::string> lines;
  for (const auto& [entry, text] : IdFollower(metadata).Problems)
    lines.push_back(fmt::format("{}: {}/{}{}", SourceOf(entry, sources), entry.first, entry.second, text));
  if (!lines.empty()) throw FormatError(fmt::format("{}", fmt::join(lines, "\n")));
}

}  // namespace Zendrik::Shared::Serialization
