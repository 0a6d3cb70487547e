#pragma once

#include "Orvane.Framework/Replication/Data.h"
#include "Orvane.Framework/Replication/RecordLayout.h"

namespace Framework::Replication {

// A record: a node of the data tree that has a fixed set of children, each under a key. A record's class derives from
// CompositeData, and its members are the children:
//
//   struct TowerData : CompositeData {
//     IntData Level{*this, "level", 1, 100};
//     ListData<IntData> Floors{*this, "floors", 8};
//     Child<WeaponData> Weapon{*this, "weapon"};
//   };
//
// The members enter the record one after the other as they are constructed, so their order is also the order of the
// values in an image. Leaves, lists and dictionaries enter the record by themselves if they get the record and a key.
// Other classes, such as WeaponData, need a Child for this.
class CompositeData : public IData {
 public:
  ~CompositeData() override;

  void WriteBinary(BinaryWriteStream& stream) const override;
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const IValue& value) override;
  void Observe(DataObserver& observer) override;

  template <class Use>
  void ForEachChild(Use use) {
    for (const RecordLayout::Place& child : _layout->Places) use(child.Key, At(child));
  }

 protected:
  CompositeData() = default;
  // Adds a child that is not a member of the record, such as one on the heap. The caller keeps the child and the text
  // of the key alive as long as the record is used.
  template <class T>
  T& Add(const char* key, T& child) {
    AddElsewhere(key, child);
    return child;
  }

 private:
  friend IData;
  // Children are stored as their distance from the record in memory, so that all records of a class can share one
  // layout. Locate measures that distance, and At finds the child again.
  RecordLayout::Place Locate(const char* key, const IData& child) const {
    return {key, reinterpret_cast<std::intptr_t>(&child) - reinterpret_cast<std::intptr_t>(this)};
  }
  IData& At(const RecordLayout::Place& child) const {
    return *reinterpret_cast<IData*>(reinterpret_cast<std::intptr_t>(this) + child.Offset);
  }
  void AddElsewhere(const char* key, const IData& child);
  bool TryReadChangedChildren(BinaryReadStream& stream);

  const RecordLayout* _layout = &RecordLayout::Empty();
};

inline void IData::Enter(CompositeData& record, const char* key) {
  const RecordLayout* shared = nullptr;
  if (record._layout->IsShared) shared = record._layout->With(record.Locate(key, *this));
  if (shared) {
    record._layout = shared;
  } else {
    record.AddElsewhere(key, *this);
  }
}

// Adds an object of the class T to a record, as a child with a key. Leaves, lists and dictionaries don't need this,
// because their constructors do it. The arguments after the key go to T's constructor:
//
//   Child<WeaponData> Weapon{*this, "weapon", user};  // has made a WeaponData(user)
template <class T>
class Child : public T {
 public:
  template <class... Args>
  Child(CompositeData& record, const char* key, Args&&... args) : T(std::forward<Args>(args)...) {
    this->Enter(record, key);
  }
};

}  // namespace Framework::Replication
