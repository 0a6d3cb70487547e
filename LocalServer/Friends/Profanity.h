#pragma once

#include "LocalGame/Lists.h"
#include "Orvane.Local.Shared/Names/ProfanityValidator.h"

namespace LocalServer {

// With the same bad words as the client's.
inline const Zendrik::Shared::ProfanityValidator& Profanity() {
  static struct : Zendrik::Shared::ProfanityRulesProvider {
    Framework::Awaiter<> Load() override { return Framework::ToAsync(); }
    std::span<const std::string> Rules() const override { return Zendrik::LocalGame::ProfanityRules(); }
  } rules;
  static const Zendrik::Shared::ProfanityValidator validator(rules);
  return validator;
}

}  // namespace LocalServer
