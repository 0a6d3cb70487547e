#pragma once

#include <optional>
#include <string>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// Asks the player what may be done with their data, and stores the answers under the keys of the consent framework.
class IConsentSdk {
 public:
  using Failure = std::optional<std::string>;

  virtual ~IConsentSdk() = default;

  virtual Framework::Awaiter<Failure> UpdateConsentInformation() = 0;
  virtual Framework::Awaiter<Failure> ShowConsentFormIfRequired() = 0;
  // Lets the player change their answers. Over when the form is closed.
  virtual Framework::Awaiter<Failure> ShowPrivacyOptionsForm() = 0;
  // Nothing for a key that is not stored. Throws when the store can't be read.
  virtual std::optional<std::string> StoredValue(const std::string& key) = 0;
};

}  // namespace Zendrik::Game
