#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"

namespace Zendrik::Shared {

class Observer;

// A player's stat. It keeps its value until something that its formula reads changes, and tells of that like a leaf;
// nothing of it is written or read. While it is inactive it notices no changes.
struct StatData final : BasePrimitiveData {
  StatData(IUser& user, const StatDescription& description);
  ~StatData() override;

  const StatDescription& Description;
  Framework::Event<StatData&> OnDirty;

  std::int64_t GetAmount();
  void MarkDirty();
  void Activate();
  void Deactivate();

  void WriteBinary(Framework::BinaryWriteStream&) const override {}
  Framework::IValue WriteValue() const override;
  bool TryReadBinary(Framework::BinaryReadStream&, BinaryForm) override { return true; }
  bool TryReadValue(const Framework::IValue&) override { return true; }

 private:
  IUser& _user;
  std::unique_ptr<Observer> _observer;
  std::int64_t _amount = 0;
  bool _dirty = true;
};

}  // namespace Zendrik::Shared
