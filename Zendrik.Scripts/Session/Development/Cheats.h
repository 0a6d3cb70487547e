/*
 * Declares values that the game and developer tools can share, and the page names of the panel.
 * DebugInfo and CheatsExecutionService have no logic of their own: whoever holds a reference reads
 * and writes their fields directly. RequestsController, for example, raises RequestsSubscribed in
 * its constructor and lowers it in Dispose, so the count is right only if each controller is
 * disposed exactly once.
 */
#pragma once

#include <string_view>

#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"

// Values for a panel on which developers can watch and change the game while they play. The game itself has no such
// panel.
namespace Zendrik::Game {

struct DebugInfo {
  int RequestsSubscribed = 0;  // how many RequestsControllers there are: 1 while a session runs
};

// TutorialSkipCompleted starts as false, so a new service reports no finished skip until somebody
// sets it.
struct CheatsExecutionService {
  Tools::Trigger SkipTutorial;
  Tools::Property<bool> TutorialSkipCompleted{false};
};

// The pages of the panel.
struct CheatCategories {
  // The views point to string literals, which exist as long as the program runs, so they can be
  // kept without copying the text.
  static constexpr std::string_view StoryLines = "StoryLines";
  static constexpr std::string_view Products = "Products";
  static constexpr std::string_view Pvp = "Pvp";
  static constexpr std::string_view Raid = "Raid";
  static constexpr std::string_view Heists = "Heists";
  static constexpr std::string_view Administration = "Administration";
  static constexpr std::string_view Counters = "Counters";
  static constexpr std::string_view Buildings = "Buildings";
  static constexpr std::string_view Equipment = "Equipment";
  static constexpr std::string_view Weapons = "Weapons";
  static constexpr std::string_view Path = "Path";
  static constexpr std::string_view GlobalMap = "GlobalMap";
  static constexpr std::string_view Scenes = "Scenes";
  static constexpr std::string_view Collections = "Collections";
  static constexpr std::string_view AfkReward = "AfkReward";
  // Some texts contain a space that the constant's name lacks, so a text can't be derived from the
  // name.
  static constexpr std::string_view CharacterStyle = "Character Style";
  static constexpr std::string_view Mail = "Mail";
  static constexpr std::string_view Friends = "Friends";
  static constexpr std::string_view Events = "Events";
  static constexpr std::string_view Windows = "Windows";
  static constexpr std::string_view UIDebug = "UI Debug";
  static constexpr std::string_view DailyQuests = "Daily Quests";
  static constexpr std::string_view OverrideAccount = "Override Account";
  static constexpr std::string_view Temporary = "Temporary";
  static constexpr std::string_view DailyRewards = "Daily Rewards";
  static constexpr std::string_view Actions = "Actions";
  static constexpr std::string_view GRPC = "GRPC";
  static constexpr std::string_view Offers = "Offers";
  static constexpr std::string_view PveEvents = "Pve Events";
  static constexpr std::string_view CardChance = "CardChance";
  static constexpr std::string_view Tournaments = "Tournaments";
  static constexpr std::string_view UserStatistics = "User Statistics";
  static constexpr std::string_view Vibrations = "Vibrations";
};

}  // namespace Zendrik::Game
