#pragma once

#include "Orvane.Framework/Replication/Data.h"
#include "Orvane.Framework/Replication/RecordLayout.h"

namespace Framework::Replication {

// A record: a struct derived from it whose members are its children. Each enters the record as it is made, so the order
// of the members is their order in the binary forms. Leaves and collections take the record and their key themselves;
// records, and nodes with constructors of their own, enter as a Child:
//
//   Child<WeaponData> Weapon{*this, "weapon", user};
class CompositeData : public IData {
 public:
  ~CompositeData() override;

  void WriteBinary(BinaryWriteStream& stream) const override;
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const IValue& value) override;
  void Observe(DataObserver& observer) override;

  // Calls use(key, child) for each, in their order.
  template <class Use>
  void ForEachChild(Use use) {
    for (const RecordLayout::Place& child : _layout->Places) use(child.Key, At(child));
  }

 protected:
  CompositeData() = default;
  // Adds a child that is no member. It lives as long as the record is used, and so does the key.
  template <class T>
  T& Add(const char* key, T& child) {
    AddElsewhere(key, child);
    return child;
  }

 private:
  friend IData;
  RecordLayout::Place Locate(const char* key, const IData& child) const {
    return {key, reinterpret_cast<std::intptr_t>(&child) - reinterpret_cast<std::intptr_t>(this)};
  }
  IData& At(const RecordLayout::Place& child) const {
    return *reinterpret_cast<IData*>(reinterpret_cast<std::intptr_t>(this) + child.Offset);
  }
  void AddElsewhere(const char* key, const IData& child);

  const RecordLayout* _layout = &RecordLayout::Empty();
};

inline void IData::Enter(CompositeData& record, const char* key) {
  if (const RecordLayout* shared =
          record._layout->IsShared ? record._layout->With(record.Locate(key, *this)) : nullptr) {
    record._layout = shared;
  } else {
    record.AddElsewhere(key, *this);
  }
}

template <class T>
class Child : public T {
 public:
  template <class... Args>
  Child(CompositeData& record, const char* key, Args&&... args) : T(std::forward<Args>(args)...) {
    this->Enter(record, key);
  }
};

}  // namespace Framework::Replication
