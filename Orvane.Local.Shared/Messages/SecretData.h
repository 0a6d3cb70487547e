#pragma once

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A text that is sent but never printed, for the log goes to the crash reporter: a token, or what players write to each
// other. A message that has one isn't saved either, for a saved message is printed into its file.
struct SecretData : StringData {
  using StringData::StringData;

  Framework::IValue WriteValue() const override {
    return Value() ? Framework::StringValue("***") : Framework::NullValue();
  }
};

}  // namespace Zendrik::Shared
