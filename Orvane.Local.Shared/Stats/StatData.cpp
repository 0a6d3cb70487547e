#include "Orvane.Local.Shared/Stats/StatData.h"

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Observers/Observer.h"

namespace Zendrik::Shared {

StatData::StatData(IUser& user, const StatDescription& description) : Description(description), _user(user) {}

StatData::~StatData() = default;

std::int64_t StatData::GetAmount() {
  if (_dirty) {
    const Nesting nesting(Description);  // throws an error if the formulas of stats refer to each other in a circle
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
  _dirty = true;  // somebody may have asked for the value before the player's stored state was read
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
