/*
 * Looks up texts in the engine's current language and carries the player's choice of language from
 * one run to the next through the preferences. Time units have built-in texts to fall back on.
 */
#include "Zendrik.Scripts/Common/Texts/Localization.h"

#include <algorithm>

#include "Engine/Application/Device.h"
#include "Engine/Text/Localization.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"

namespace Zendrik::Game {
namespace {

constexpr std::string_view LanguageKey = "language";

// Used if the language's files (Content/**/*.terms) have no text for such a key.
constexpr struct {
  std::string_view Term, Text;
} Texts[] = {
    {"time_days", "{0}d"},
    {"time_hours", "{1}h"},
    {"time_minutes", "{2}m"},
    {"time_seconds", "{3}s"},
};

}  // namespace

std::string Translate(std::string_view term) {
  const auto* const builtIn = std::ranges::find(Texts, term, [](const auto& entry) { return entry.Term; });
  const bool isBuiltIn = builtIn != std::end(Texts);
  // A text from the language's files wins over the built-in one.
  if (isBuiltIn && !Engine::Localization::HasTerm(term)) return std::string(builtIn->Text);
  return Engine::Localization::Translate(term);
}

void ChooseLanguage(std::string_view code) {
  const bool isKnown = Engine::Localization::SetLanguage(code);
  // Leaves before anything is stored, so an unknown code can't replace an earlier choice.
  if (!isKnown) return;
  PlayerPrefsWrapper preferences;
  preferences.SetString(LanguageKey, code);
  preferences.Save();
}

void RestoreLanguage() {
  // The device's language isn't stored, so without a choice the next run asks the device again.
  const bool wasChosen = Engine::Localization::SetLanguage(PlayerPrefsWrapper().GetString(LanguageKey));
  if (!wasChosen) Engine::Localization::SetLanguage(Engine::DeviceInfo::Current().Language);
}

}  // namespace Zendrik::Game
