#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewCollection.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

struct QuestView {
  std::string QuestId;
  std::string Description;
  SpriteReference Icon;

  const std::string& Id() const { return QuestId; }

  static constexpr Members<&QuestView::QuestId, &QuestView::Description, &QuestView::Icon> DeclareFields;
};

struct QuestViews : ViewCollection<QuestView> {
  // Quests of a week or a variant look like the quest that they are made from: "kill_week_3_variant_1" like "kill".
  const QuestView* TryGetView(std::string_view id) const;
};

struct MilestoneView {
  std::string QuestId;
  int Index = 0;  // 0 to 5

  const std::string& Id() const { return QuestId; }

  static constexpr Members<&MilestoneView::QuestId, &MilestoneView::Index> DeclareFields;
};

struct DailyQuestsViewDescription : ViewDescription {
  Game::QuestViews QuestViews;
  ViewCollection<MilestoneView> MilestoneViews;

  using Self = DailyQuestsViewDescription;
  static constexpr Members<&Self::QuestViews, &Self::MilestoneViews> DeclareFields;
};

}  // namespace Zendrik::Game
