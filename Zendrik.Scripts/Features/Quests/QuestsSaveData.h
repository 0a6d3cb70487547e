#pragma once

#include <string>

#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

inline constexpr std::string_view DailyQuestsId = "daily_quests_0";

struct DailyQuestSaveData {
  bool Seen = false;

  static constexpr Members<&DailyQuestSaveData::Seen> DeclareFields{};
};

struct QuestsSaveItems {
  OrderedMap<std::string, DailyQuestSaveData> DailyQuests;

  static constexpr Members<&QuestsSaveItems::DailyQuests> DeclareFields{};
};

// Remembers which quests the player has already seen, also after the game is closed. The badge on the quests' button
// counts the quests that they haven't seen. Each change is written to the file at once.
class QuestsSaveData : public ClientSaveData<QuestsSaveItems> {
 public:
  std::string_view FileName() const override;

  bool IsSeen(const std::string& questId) const;
  void SetSeen(const std::string& questId, bool isSeen);
  void ClearSeen();
};

}  // namespace Zendrik::Game
