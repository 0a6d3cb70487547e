#include "Zendrik.Scripts/Features/Quests/QuestViewDescriptions.h"

#include <regex>

namespace Zendrik::Game {
namespace {

const Engine::Register<DailyQuestsViewDescription> classes;

}  // namespace

const QuestView* QuestViews::TryGetView(std::string_view id) const {
  // Remove the parts that only tell the variants apart.
  static const std::regex week("_week_\\d+"), variant("_variant_\\d+");
  const std::string withoutWeek = std::regex_replace(std::string(id), week, "");
  return ViewCollection::TryGetView(std::regex_replace(withoutWeek, variant, ""));
}

}  // namespace Zendrik::Game
