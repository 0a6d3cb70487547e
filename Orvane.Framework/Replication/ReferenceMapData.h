#pragma once

#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Replication/CompositeData.h"
#include "Orvane.Framework/Replication/Enum.h"
#include "Orvane.Framework/Replication/Factory.h"
#include "Orvane.Framework/Replication/PositionIterator.h"

namespace Framework::Replication {

// A reference map: a record that has one child for each item of a registry (Enum.h), such as data for each building of
// the configuration:
//
//   ReferenceMapData<BuildingDescription, BuildingData> Buildings{*this, "buildings", metadata.GetBuildings()};
//
//   user.Buildings[description].Grade.SetValue(2);
//   for (const auto& [description, building] : user.Buildings) ...
//
// The children never come or go. Items that enter the registry after the map was made have none.
template <class TKey, class TValue>
class ReferenceMapData : public CompositeData {
 public:
  struct Pair {
    const TKey& Key;
    TValue& Value;
  };

  explicit ReferenceMapData(const Enum<TKey>& registry, const Factory<TValue, const TKey&>& build = {})
      : _registry(registry) {
    _children.reserve(static_cast<std::size_t>(registry.Count()));
    for (const TKey& item : registry) Add(item.Id().c_str(), *_children.emplace_back(build(item)));
  }
  ReferenceMapData(CompositeData& record, const char* key, const Enum<TKey>& registry,
                   const Factory<TValue, const TKey&>& build = {})
      : ReferenceMapData(registry, build) {
    Enter(record, key);
  }

  int Count() const { return static_cast<int>(_children.size()); }
  TValue& operator[](const TKey& item) const {
    if (TValue* child = TryGetValue(item)) return *child;
    throw IndexError();
  }
  TValue* TryGetValue(const TKey& item) const { return item.Index() < Count() ? &At(item.Index()) : nullptr; }

  PositionIterator<const ReferenceMapData> begin() const { return PositionIterator(*this); }
  std::default_sentinel_t end() const { return {}; }
  Pair Entry(int position) const { return {_registry[position], At(position)}; }
  int SkipTo(int position) const { return position < Count() ? position : -1; }

 private:
  TValue& At(int index) const { return static_cast<TValue&>(*_children[static_cast<std::size_t>(index)]); }

  const Enum<TKey>& _registry;
  std::vector<std::unique_ptr<IData>> _children;
};

}  // namespace Framework::Replication
