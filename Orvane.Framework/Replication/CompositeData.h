#pragma once

#include "Orvane.Framework/Replication/Data.h"

namespace Framework::Replication {

// A record: a struct derived from it whose members are its children. Each enters the record as it is made, so the order
// of the members is their order in the binary forms. Lists and other leaves take the record and their key themselves;
// records, and nodes with constructors of their own, enter as a Child:
//
//   Child<WeaponData> Weapon{*this, "weapon", user};
class CompositeData : public IData {
 public:
  void WriteBinary(BinaryWriteStream& stream) const override;
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const IValue& value) override;
  void Observe(DataObserver& observer) override;

 protected:
  CompositeData() = default;
  // Enters a child that lies elsewhere.
  template <class T>
  T& Add(const char* key, T& child) {
    Append(key, child);
    return child;
  }

 private:
  friend IData;
  void Append(const char* key, IData& child) {
    child._key = key;
    *_end = &child;
    _end = &child._next;
  }

  IData* _first = nullptr;
  IData** _end = &_first;
};

inline void IData::Enter(CompositeData& record, const char* key) {
  record.Append(key, *this);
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
