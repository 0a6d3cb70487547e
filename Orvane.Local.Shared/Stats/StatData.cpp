#include "Orvane.Local.Shared/Stats/StatData.h"

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Observers/Observer.h"

namespace Zendrik::Shared {

StatData::StatData(IUser& user, const StatDescription& description) : Description(description), _user(user) {}

StatData::~StatData() = default;

std::int64_t StatData::GetAmount() {
  if (_dirty) {
    const Nesting nesting(Description);
    _amount = Description.Formula->GetLong(_user);
    _dirty = false;
  }
  return _amount;
}

void StatData::MarkDirty() {
  _dirty = true;
  OnDirty.Raise(*this);
  Changed.Raise();
}

void StatData::Activate() {
  // It may have been read before the state was loaded.
  _dirty = true;
  _observer = std::make_unique<Observer>();
  _observer->AddDependedData(_user, *Description.Formula);
  _observer->OnUpdated.Subscribe(Framework::On<&StatData::MarkDirty>(this));
  _observer->Activate();
}

void StatData::Deactivate() {
  _observer = nullptr;
}

Framework::IValue StatData::WriteValue() const {
  return Framework::NullValue();
}

}  // namespace Zendrik::Shared
