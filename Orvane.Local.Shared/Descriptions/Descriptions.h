#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Memory/NodeMemory.h"
#include "Orvane.Framework/Replication/Enum.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

// A description is one entry of the configuration, such as the counter "energy" or the action "dice_roll". Entries of
// the same kind form a collection. Metadata has all collections.
//
// A kind of entry is a struct that lists the fields which the configuration can set:
//
//   struct SkinDescription : Description {
//     using Description::Description;
//
//     std::string EquipAction;  // an id: metadata.Actions.Get(skin.EquipAction)
//     AmountPointer Cost;
//
//     static void DeclareFields(Fields<SkinDescription> fields);
//   };
//
// If the entries of a collection can have different classes, the base class lists these, with their names in the
// configuration. {"energy": {"recovery": {...}}} then makes a RecoveryCounterDescription with the id "energy":
//
//   void CounterDescription::DeclareVariants(Variants<DescriptionEntry<CounterDescription>> variants) {
//     variants.Add<RecoveryCounterDescription>("recovery");
//     variants.Add<CounterDescription>("default");
//   }
namespace Zendrik::Shared {

using Framework::Fields;
using Framework::FunctionRef;
using Framework::OrderedMap;
using Framework::Singleton;
using Framework::Variants;
using Framework::Replication::Enum;

struct Description : Framework::Replication::EnumItem {
  Description(std::string id, Framework::Replication::EnumRegistry& registry) : EnumItem(std::move(id), registry) {}

  // Places the description in memory next to the objects that it owns. This makes loading and reading faster.
  static void* operator new(std::size_t size) { return Framework::AllocateNode(size); }
  static void operator delete(void* description, std::size_t size) { Framework::FreeNode(description, size); }
};

[[noreturn]] void ThrowMissing(const std::type_info& type, std::string_view id);

// A collection keeps the order in which the configuration lists its descriptions.
template <class T>
class Descriptions {
 public:
  const Enum<T>& Enum() const { return _registry; }
  int Count() const { return _registry.Count(); }
  auto begin() const { return _registry.begin(); }
  auto end() const { return _registry.end(); }

  const T* TryGet(std::string_view id) const { return _registry.TryFromId(id); }
  bool Contains(std::string_view id) const { return _registry.EnumRegistry::TryFromId(id) != nullptr; }
  const T& Get(std::string_view id) const {
    if (const T* description = _registry.TryFromId(id)) return *description;
    ThrowMissing(typeid(T), id);
  }

  // Appends a new description of the class Kind, whose other fields the caller fills in.
  template <class Kind>
  Kind& Add(std::string id) {
    auto* description = new Kind(std::move(id), _registry);
    _owned.push_back(std::unique_ptr<const Description>(description));
    return *description;
  }

 private:
  Framework::Replication::Enum<T> _registry;
  std::vector<std::unique_ptr<const Description>> _owned;
};

// Stands for a description while the configuration is read or written. When it is written, Held points to the
// description. When it is read, the description doesn't exist yet: it will be created in Collection, with this Id.
template <class T>
struct DescriptionEntry {
  using element_type = T;
  const T* get() const { return Held; }

  Descriptions<T>* Collection = nullptr;
  std::string Id;
  const T* Held = nullptr;
};

}  // namespace Zendrik::Shared

namespace Framework {

// Creates a description of the class Kind while the configuration is read.
template <class T, class Kind>
struct Maker<Zendrik::Shared::DescriptionEntry<T>, Kind> {
  static void* Make(void* holder) {
    auto& entry = *static_cast<Zendrik::Shared::DescriptionEntry<T>*>(holder);
    return &entry.Collection->template Add<Kind>(std::move(entry.Id));
  }
};

template <class T>
struct FieldTypeOf<Zendrik::Shared::Descriptions<T>> {
  using Collection = Zendrik::Shared::Descriptions<T>;
  using Entry = Zendrik::Shared::DescriptionEntry<T>;

  static constexpr ObjectType EntryType{
      {FieldKind::Object, sizeof(Entry)}, &VariantsOf<Entry, T>, &ObjectFieldType<Entry>::Get, [](void*) {}};
  // The functions that read and write fields (Fields.h) treat a collection as a map from ids to descriptions.
  static constexpr MapType Type{
      {FieldKind::Map, sizeof(Collection)},
      FieldTypeOf<std::string>::Type,
      EntryType,
      // Count:
      [](const void* map) { return static_cast<std::size_t>(static_cast<const Collection*>(map)->Enum().Count()); },
      // ForEach:
      [](const void* map, FunctionRef<void(const void*, const void*)> call) {
        for (const T& description : static_cast<const Collection*>(map)->Enum()) {
          const Entry entry{nullptr, {}, &description};
          call(&description.Id(), &entry);
        }
      },
      // Clear does nothing, because descriptions can't be removed from their collection:
      [](void*) {},
      // Insert adds a new description. fillKey reads its id. fillValue creates it, by Maker::Make, and reads its
      // fields.
      [](void* map, FunctionRef<bool(void*)> fillKey, FunctionRef<bool(void*)> fillValue) {
        Entry entry{static_cast<Collection*>(map), {}, nullptr};
        return fillKey(&entry.Id) && fillValue(&entry);
      }};
};

}  // namespace Framework
