/*
 * Keeps one Seen flag per quest id in a map, and SetSeen is the one place here that changes and
 * saves it.
 */
#include "Zendrik.Scripts/Features/Quests/QuestsSaveData.h"

#include "Engine/Scopes/ServiceClass.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"

namespace Zendrik::Game {

namespace {

const Engine::Services<QuestsSaveData> services;

}  // namespace

std::string_view QuestsSaveData::FileName() const {
  return SaveExtension::QuestsFileName;
}

bool QuestsSaveData::IsSeen(const std::string& questId) const {
  const DailyQuestSaveData* const quest = SaveData.DailyQuests.Find(questId);
  return quest && quest->Seen;
}

void QuestsSaveData::SetSeen(const std::string& questId, bool isSeen) {
  // An id without an entry already counts as unseen, so setting it to false ends here, adding no
  // entry and writing no file.
  if (isSeen == IsSeen(questId)) return;
  SaveData.DailyQuests.Set(questId, {isSeen});
  Save();
}

void QuestsSaveData::ClearSeen() {
  for (const auto& [id, quest] : SaveData.DailyQuests) SetSeen(id, false);
}

}  // namespace Zendrik::Game
