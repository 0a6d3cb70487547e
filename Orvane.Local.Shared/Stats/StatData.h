#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"

namespace Zendrik::Shared {

class Observer;

// The value is only worked out when needed. Observers can watch it, but it isn't stored or sent.
struct StatData final : BasePrimitiveData {
  StatData(IUser& user, const StatDescription& description);
  ~StatData() override;

  const StatDescription& Description;
  // Raised when the value may have changed.
  Framework::Event<StatData&> OnDirty;

  std::int64_t GetAmount();
  void MarkDirty();
  // The stat notices changes only between Activate and Deactivate.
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
  bool _dirty = true;  // _amount is out of date
};

}  // namespace Zendrik::Shared
