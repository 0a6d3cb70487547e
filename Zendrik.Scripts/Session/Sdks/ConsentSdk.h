#pragma once

#include <optional>
#include <string>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// Asks the player what the game may do with their data. This follows the TCF, a framework by which applications ask for
// consent. The answers are stored on the device under the names that the TCF defines, such as "IABTCF_gdprApplies".
class IConsentSdk {
 public:
  using Failure = std::optional<std::string>;  // what went wrong; empty if nothing did

  virtual ~IConsentSdk() = default;

  virtual Framework::Awaiter<Failure> UpdateConsentInformation() = 0;
  virtual Framework::Awaiter<Failure> ShowConsentFormIfRequired() = 0;
  // Lets the player change their answers, and waits until they have closed the form.
  virtual Framework::Awaiter<Failure> ShowPrivacyOptionsForm() = 0;
  // Throws an error if the answers can't be read.
  virtual std::optional<std::string> StoredValue(const std::string& key) = 0;
};

}  // namespace Zendrik::Game
