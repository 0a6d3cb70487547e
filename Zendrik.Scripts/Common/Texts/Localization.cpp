#include "Zendrik.Scripts/Common/Texts/Localization.h"

#include <algorithm>

#include "Engine/Application/Device.h"
#include "Engine/Text/Localization.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"

namespace Zendrik::Game {
namespace {

constexpr std::string_view LanguageKey = "language";

// Durations are written even where there is no table of terms.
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
  const auto* found = std::ranges::find(Texts, term, [](const auto& entry) { return entry.Term; });
  if (found != std::end(Texts) && !Engine::Localization::HasTerm(term)) return std::string(found->Text);
  return Engine::Localization::Translate(term);
}

void ChooseLanguage(std::string_view code) {
  if (!Engine::Localization::SetLanguage(code)) return;
  PlayerPrefsWrapper preferences;
  preferences.SetString(LanguageKey, code);
  preferences.Save();
}

void RestoreLanguage() {
  if (Engine::Localization::SetLanguage(PlayerPrefsWrapper().GetString(LanguageKey))) return;
  Engine::Localization::SetLanguage(Engine::DeviceInfo::Current().Language);
}

}  // namespace Zendrik::Game
