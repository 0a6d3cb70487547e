#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Shared {

class ProfanityRulesProvider {
 public:
  virtual ~ProfanityRulesProvider() = default;
  virtual Framework::Awaiter<> Load() = 0;
  // Empty before the bad words are loaded.
  virtual std::span<const std::string> Rules() const = 0;
};

// Finds bad words in texts. Upper and lower case don't matter, and bad words are also found inside longer words.
class ProfanityValidator {
 public:
  explicit ProfanityValidator(ProfanityRulesProvider& rulesProvider) : _rulesProvider(rulesProvider) {}

  Framework::Awaiter<> Load() { return _rulesProvider.Load(); }

  bool IsValid(std::string_view input) const { return !Process(input, false); }
  // If replace is false, returns the first bad word of the list that is in the text, or nothing if there is none. If
  // replace is true, returns the text with "****" in place of each bad word.
  std::optional<std::string> Process(std::string_view input, bool replace) const;

 private:
  ProfanityRulesProvider& _rulesProvider;
};

}  // namespace Zendrik::Shared
