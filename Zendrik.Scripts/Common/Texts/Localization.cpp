#include "Zendrik.Scripts/Common/Texts/Localization.h"

#include <algorithm>

namespace Zendrik::Game {
namespace {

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
  return std::string(found == std::end(Texts) ? term : found->Text);
}

}  // namespace Zendrik::Game
