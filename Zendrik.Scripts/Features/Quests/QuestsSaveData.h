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

// Which quests the player has seen on their screen. Every real change writes the file; ids are never forgotten.
class QuestsSaveData : public ClientSaveData<QuestsSaveItems> {
 public:
  std::string_view FileName() const override;

  bool IsSeen(const std::string& questId) const;
  void SetSeen(const std::string& questId, bool isSeen);
  void ClearSeen();
};

}  // namespace Zendrik::Game
