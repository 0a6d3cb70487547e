#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Registries of named items: the fixed sets of the rules, and every kind of record in the configuration.
//
//   struct ClanRank : EnumItem {
//     ClanRank(std::string id, Enum<ClanRank>& registry) : EnumItem(std::move(id), registry) {}
//   };
//
// An item enters its registry when it is made and takes the next index. Data refers to items by that index or by id, so
// client and server make the same items in the same order.
namespace Framework::Replication {

class EnumRegistry;

class EnumItem {
 public:
  EnumItem(const EnumItem&) = delete;
  EnumItem& operator=(const EnumItem&) = delete;
  virtual ~EnumItem() = default;

  const std::string& Id() const { return _id; }
  // The position in the registry.
  int Index() const { return _index; }

 protected:
  // Throws DuplicateKeyError when the registry has the id already.
  EnumItem(std::string id, EnumRegistry& registry);

 private:
  std::string _id;
  int _index;
};

// What all registries share. The items belong to somebody else and live as long as the registry is used.
class EnumRegistry {
 public:
  EnumRegistry() = default;
  EnumRegistry(const EnumRegistry&) = delete;
  EnumRegistry& operator=(const EnumRegistry&) = delete;

  int Count() const { return static_cast<int>(_items.size()); }
  // The way for an index or id from outside: nullptr when the registry has no such item.
  const EnumItem* TryFromIndex(int index) const {
    return index >= 0 && index < Count() ? _items[static_cast<std::size_t>(index)] : nullptr;
  }
  const EnumItem* TryFromId(std::string_view id) const;

 protected:
  const EnumItem& At(int index) const;
  const EnumItem& At(std::string_view id) const;

  std::vector<const EnumItem*> _items;

 private:
  friend EnumItem;
  void Add(const EnumItem& item);

  // A hash table of the ids, never more than half full: a whole configuration enters it while the player waits.
  struct Slot {
    std::uint32_t Hash = 0;
    int Index = -1;
  };
  std::size_t PlaceOf(std::string_view id, std::uint32_t hash) const;

  std::vector<Slot> _ids;
};

template <class T>
class Enum : public EnumRegistry {
 public:
  class Iterator {
   public:
    using value_type = T;
    using difference_type = std::ptrdiff_t;

    Iterator() = default;
    explicit Iterator(const EnumItem* const* position) : _position(position) {}
    const T& operator*() const { return static_cast<const T&>(**_position); }
    const T* operator->() const { return &**this; }
    Iterator& operator++() { return ++_position, *this; }
    Iterator operator++(int) { return Iterator(_position++); }
    bool operator==(const Iterator&) const = default;

   private:
    const EnumItem* const* _position = nullptr;
  };

  // Without such an item these throw an IndexError or a KeyNotFoundError.
  const T& operator[](int index) const { return static_cast<const T&>(At(index)); }
  const T& operator[](std::string_view id) const { return static_cast<const T&>(At(id)); }
  const T* TryFromIndex(int index) const { return static_cast<const T*>(EnumRegistry::TryFromIndex(index)); }
  const T* TryFromId(std::string_view id) const { return static_cast<const T*>(EnumRegistry::TryFromId(id)); }

  // In the order of their indexes.
  Iterator begin() const { return Iterator(_items.data()); }
  Iterator end() const { return Iterator(_items.data() + _items.size()); }
};

}  // namespace Framework::Replication
