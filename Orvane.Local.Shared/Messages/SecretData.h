#pragma once

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// This text appears as "***" in logs, because these also go to the crash reporter. It is a token, or what players write
// to each other. A message with such a text must not be saved either: its IsSaved returns false.
struct SecretData : StringData {
  using StringData::StringData;

  Framework::IValue WriteValue() const override {
    return Value() ? Framework::StringValue("***") : Framework::NullValue();
  }
};

}  // namespace Zendrik::Shared
