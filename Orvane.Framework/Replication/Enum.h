#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A registry is a list of items that each have an id and an index. The game has one for each fixed set of the rules,
// such as the ranks in a clan, and one for each kind of thing in the configuration, such as the buildings:
//
//   struct ClanRank : EnumItem {
//     ClanRank(std::string id, Enum<ClanRank>& registry) : EnumItem(std::move(id), registry) {}
//   };
//
//   Enum<ClanRank> ranks;
//   ClanRank leader("leader", ranks), member("member", ranks);  // have entered the registry with the indexes 0 and 1
//   ranks["member"].Index();                                    // 1
//
// Data that is sent names an item by its index, and stored data by its id. So client and server must make the same
// items in the same order.
namespace Framework::Replication {

class EnumRegistry;

// An item of a registry.
class EnumItem {
 public:
  EnumItem(const EnumItem&) = delete;
  EnumItem& operator=(const EnumItem&) = delete;
  virtual ~EnumItem() = default;

  const std::string& Id() const { return _id; }
  int Index() const { return _index; }  // the position in the registry

 protected:
  // Adds the new item to the end of the registry. Throws a DuplicateKeyError if the registry has the id already.
  EnumItem(std::string id, EnumRegistry& registry);

 private:
  std::string _id;
  int _index;
};

// The part of Enum<T> that is the same for all types of items. It doesn't own the items: whoever has made them keeps
// them as long as the registry is used.
class EnumRegistry {
 public:
  EnumRegistry() = default;
  EnumRegistry(const EnumRegistry&) = delete;
  EnumRegistry& operator=(const EnumRegistry&) = delete;

  int Count() const { return static_cast<int>(_items.size()); }
  // For an index or id that was received or read from a file. Both return null if the registry doesn't have it.
  const EnumItem* TryFromIndex(int index) const {
    return index >= 0 && index < Count() ? _items[static_cast<std::size_t>(index)] : nullptr;
  }
  const EnumItem* TryFromId(std::string_view id) const;

 protected:
  // These throw an IndexError or a KeyNotFoundError if the registry doesn't have the item.
  const EnumItem& At(int index) const;
  const EnumItem& At(std::string_view id) const;

  std::vector<const EnumItem*> _items;

 private:
  friend EnumItem;
  void Add(const EnumItem& item);

  // An entry of the hash table that finds an item by its id.
  struct Slot {
    std::uint32_t Hash = 0;
    int Index = -1;  // the item's index, or -1 if the slot is free
  };
  std::size_t PlaceOf(std::string_view id, std::uint32_t hash) const;
  void Grow();

  // The hash table. At least half of its slots are free, which makes it fast: all ids of the configuration enter such
  // tables while the player waits for the game to start.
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
    Iterator& operator++() {
      ++_position;
      return *this;
    }
    Iterator operator++(int) { return Iterator(_position++); }
    bool operator==(const Iterator&) const = default;

   private:
    const EnumItem* const* _position = nullptr;
  };

  // If there is no such item, operator[] throws an IndexError or a KeyNotFoundError, and the others return null.
  const T& operator[](int index) const { return static_cast<const T&>(At(index)); }
  const T& operator[](std::string_view id) const { return static_cast<const T&>(At(id)); }
  const T* TryFromIndex(int index) const { return static_cast<const T*>(EnumRegistry::TryFromIndex(index)); }
  const T* TryFromId(std::string_view id) const { return static_cast<const T*>(EnumRegistry::TryFromId(id)); }

  // In the order of the indexes.
  Iterator begin() const { return Iterator(_items.data()); }
  Iterator end() const { return Iterator(_items.data() + _items.size()); }
};

}  // namespace Framework::Replication
