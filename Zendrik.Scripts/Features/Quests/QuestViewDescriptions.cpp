#include "Zendrik.Scripts/Features/Quests/QuestViewDescriptions.h"

#include <regex>

namespace Zendrik::Game {
namespace {

const Engine::Register<DailyQuestsViewDescription> classes;

}  // namespace

const QuestView* QuestViews::TryGetView(std::string_view id) const {
  static const std::regex week("_week_\\d+"), variant("_variant_\\d+");
  return ViewCollection::TryGetView(std::regex_replace(std::regex_replace(std::string(id), week, ""), variant, ""));
}

}  // namespace Zendrik::Game
