#pragma once

#include "LocalGame/Lists.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Orvane.Local.Shared/Chat/ChatText.h"
#include "Orvane.Local.Shared/Names/NicknameValidator.h"
#include "Orvane.Local.Shared/Names/ProfanityValidator.h"

namespace LocalServer {

// Has the same list of bad words as the client.
inline const Zendrik::Shared::ProfanityValidator& Profanity() {
  static struct : Zendrik::Shared::ProfanityRulesProvider {
    Framework::Awaiter<> Load() override { return Framework::ToAsync(); }
    std::span<const std::string> Rules() const override { return Zendrik::LocalGame::ProfanityRules(); }
  } rules;
  static const Zendrik::Shared::ProfanityValidator validator(rules);
  return validator;
}

// Returns the text as other players read it: in one line, and with stars in place of bad words. Returns an empty text
// if there is nothing to read in it, or if it has control characters, which could garble the chat.
inline std::string LineForOthers(const std::string& typed) {
  if (!Framework::IsValidUtf8(typed)) return {};
  const std::string line = Zendrik::Shared::NicknameValidator::TrimSpaces(typed);
  if (!Zendrik::Shared::ChatText::IsReadable(line)) return {};
  return Profanity().Process(line, /*replace=*/true).value_or(line);
}

}  // namespace LocalServer
