/*
 * Turns a field type into matching JSON, with all choices drawn from one seeded generator, so the
 * order of calls matters for the result. Of calls itself for the parts of a type. For an object,
 * PickKind chooses the kind, whose fields are then made one level deeper, and that depth is what
 * finally ends the tree.
 */
#pragma once

#include <nlohmann/json.hpp>

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Tools/Random/Random.h"

namespace Zendrik::Shared {

// Makes up JSON for anything that has a list of fields, in the long form that JsonFieldWriter writes. Numbers are
// small, and every text is one of the ids.
class Samples {
 public:
  using Json = nlohmann::ordered_json;

  Samples(std::int64_t seed, std::vector<std::string> ids) : _random(seed), _ids(std::move(ids)) {}

  Json Of(const Framework::FieldType& type, int depth = 0) {
    using enum Framework::FieldKind;
    // Comes before the switch, so a type with names gets 0 or 1 whatever its Kind is.
    if (type.ToName) return _random.Next(2);
    switch (type.Kind) {
      case Bool:
        return _random.Next(2) == 1;
      case Byte:
        return _random.Next(4);
      case Short:
      case Int:
      case Long:
      case Date:
        // One in twelve is -1, the others are 0 to 4.
        return _random.Next(12) == 0 ? -1 : _random.Next(5);
      case Float:
      case Double:
        // Quarters from 0 to 1.75 are exact in binary, so they survive being read and written.
        return _random.Next(8) * 0.25;
      case Text:
      case OptionalText:
        return Tools::GetRandom(_random, _ids);
      case Item: {
        const auto& item = static_cast<const Framework::ItemType&>(type);
        return item.Id(item.FromIndex(_random.Next(item.Count())));
      }
      case Record:
        return Of(static_cast<const Framework::RecordType&>(type).Fields(), depth);
      case Object: {
        const auto& family = static_cast<const Framework::ObjectType&>(type).Variants();
        return Of(family, PickKind(family, depth), depth);
      }
      case List: {
        Json list = Json::array();
        for (int count = _random.Next(8) == 0 ? 0 : 1 + _random.Next(2); count > 0; --count) {
          list.push_back(Of(static_cast<const Framework::ListType&>(type).Element, depth));
        }
        return list;
      }
      case Map: {
        const auto& map = static_cast<const Framework::MapType&>(type);
        Json entries = Json::object();
        for (const std::string& id : _ids) {
          // JSON keys are texts, so a number such as 3 becomes "3". Equal keys overwrite each
          // other, which can leave fewer entries than ids.
          const Json key = map.Key.Kind == Text ? Json(id) : Of(map.Key);
          entries[key.is_string() ? key.get<std::string>() : key.dump()] = Of(map.Value, depth);
        }
        return entries;
      }
      case Custom:
        break;
    }
    throw Framework::NotSupportedError();
  }

  Json Of(const Framework::VariantList& family, const Framework::Variant& kind, int depth = 0) {
    Json fields = Of(kind.Fields(), depth + 1);
    return family.IsFamily ? Json::object({{std::string(kind.Name()), std::move(fields)}}) : fields;
  }

 private:
  Json Of(const Framework::FieldList& fields, int depth) {
    Json record = Json::object();
    for (const Framework::Field& field : fields) {
      // Some members are stored twice.
      const Framework::Field& first = *std::ranges::find(fields, field.Offset, &Framework::Field::Offset);
      // Fields with the same offset share one member, which can hold just one value. Two different
      // ones could not both come back when written.
      Json value = &first == &field ? Of(*field.Type, depth) : record[first.Name];
      record[field.Name] = std::move(value);
    }
    return record;
  }

  // Constants more often than others, and deep down only kinds that end the tree.
  const Framework::Variant& PickKind(const Framework::VariantList& family, int depth) {
    // A family with a "long" kind gets it two times out of three.
    const Framework::Variant* constant = family.Find("long");
    if (constant && _random.Next(3) > 0) return *constant;
    for (int tries = 0;; ++tries) {
      const Framework::Variant& kind = Tools::GetRandom(_random, family.Items);
      // Relies on the order of FieldKind, where the kinds up to Item have no parts. A kind without
      // fields is a leaf too.
      const bool isLeaf = std::ranges::all_of(
          kind.Fields(), [](const Framework::Field& field) { return field.Type->Kind <= Framework::FieldKind::Item; });
      // Below depth 3 any kind will do. From there on it draws until it finds a leaf, but takes
      // the 51st draw regardless, so a family without leaves can't hang it.
      if (depth < 3 || isLeaf || tries == 50) return kind;
    }
  }

  Tools::Random _random;
  std::vector<std::string> _ids;
};

}  // namespace Zendrik::Shared
