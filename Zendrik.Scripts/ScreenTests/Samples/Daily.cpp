/*
 * Makes the line of one daily quest from the player's own quest and saved data, with a look
 * written by hand.
 */
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Quests/DailyQuestsScreen.h"
#include "Zendrik.Scripts/Features/Quests/QuestViewDescriptions.h"
#include "Zendrik.Scripts/Features/Quests/QuestsSaveData.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {

namespace {

const Sample<DailyQuestViewModel> questLine({.Make = [](Stage& stage) {
  // Static because the line is handed its address and lives on after this call has returned.
  static const QuestView look{"quest_chance", "quest_chance", {"🃏"}};
  Shared::IUser& user = stage.Session().Resolve<Shared::IUser>();
  return new DailyQuestViewModel(stage.Parent(), user, user.GetQuest("quest_chance_variant_3"),
                                 stage.Session().Resolve<QuestsSaveData>(), &look);
}});

}  // namespace

}  // namespace Zendrik::Game
