#pragma once

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A text that travels, and is never printed. A message that has one is not saved either.
struct SecretData : StringData {
  using StringData::StringData;

  Framework::IValue WriteValue() const override {
    return Value() ? Framework::StringValue("***") : Framework::NullValue();
  }
};

}  // namespace Zendrik::Shared
