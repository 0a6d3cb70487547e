#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Shared {

// Where the bad words come from.
class ProfanityRulesProvider {
 public:
  virtual ~ProfanityRulesProvider() = default;
  virtual Framework::Awaiter<> Load() = 0;
  // None before they are loaded.
  virtual std::span<const std::string> Rules() const = 0;
};

// Finds bad words in texts, in any letter case and within other words, too.
class ProfanityValidator {
 public:
  explicit ProfanityValidator(ProfanityRulesProvider& rulesProvider) : _rulesProvider(rulesProvider) {}

  Framework::Awaiter<> Load() { return _rulesProvider.Load(); }

  bool IsValid(std::string_view input) const { return !Process(input, false); }
  // Gives the first rule that the text breaks, if there is one; or, with "replace", the text with "****" for every bad
  // word.
  std::optional<std::string> Process(std::string_view input, bool replace) const;

 private:
  ProfanityRulesProvider& _rulesProvider;
};

}  // namespace Zendrik::Shared
