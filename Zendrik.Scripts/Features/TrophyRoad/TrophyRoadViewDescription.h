#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewCollection.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// How the power goals look. The player reaches a power goal by getting a certain power, such as 500, and gets a prize
// for it. In the code, each goal is a quest, and the trophy road is the list of all of them.
namespace Zendrik::Game {

// Counter is an amount, such as 50 energy. Banner is anything that is shown with a picture, a title and a description.
enum class TrophyQuestViewType { Counter, Banner, EquipmentCollection };

// There is a derived class for each TrophyQuestViewType.
struct TrophyRoadQuestView {
  bool DoNotShowInTrophyRoadScreen = false;

  virtual ~TrophyRoadQuestView() = default;
  virtual TrophyQuestViewType Type() const = 0;

  static constexpr Members<&TrophyRoadQuestView::DoNotShowInTrophyRoadScreen> DeclareFields;
  static void DeclareVariants(Framework::Variants<std::unique_ptr<TrophyRoadQuestView>> variants);
};

struct TrophyRoadQuestCounterView : TrophyRoadQuestView {
  TrophyQuestViewType Type() const override { return TrophyQuestViewType::Counter; }
};

// For a trophy, the popup also tells its level.
enum class TypeRewards { Trophy, Item };

struct TrophyRoadQuestBannerView : TrophyRoadQuestView {
  // `Name` and `Description` are the keys of two texts. "{[0]}" in such a text stands for another text, whose key is
  // the first of NameParams or DescriptionParams, "{[1]}" for the second one, and so on.
  std::string Name;
  std::vector<std::string> NameParams;
  std::string Description;
  std::vector<std::string> DescriptionParams;
  std::string CustomParameter;  // replaces "{0}" in the description; if it is empty, the reward's amount does
  TypeRewards TypeReward = TypeRewards::Trophy;
  int Level = 0;
  SpriteReference Icon;

  TrophyQuestViewType Type() const override { return TrophyQuestViewType::Banner; }

  using Self = TrophyRoadQuestBannerView;
  static constexpr MembersAfter<TrophyRoadQuestView, &Self::Name, &Self::NameParams, &Self::Description,
                                &Self::DescriptionParams, &Self::CustomParameter, &Self::TypeReward, &Self::Level,
                                &Self::Icon>
      DeclareFields;
};

struct TrophyRoadQuestEquipmentCollectionView : TrophyRoadQuestView {
  std::string EquipmentCollectionId;

  TrophyQuestViewType Type() const override { return TrophyQuestViewType::EquipmentCollection; }

  using Self = TrophyRoadQuestEquipmentCollectionView;
  static constexpr MembersAfter<TrophyRoadQuestView, &Self::EquipmentCollectionId> DeclareFields;
};

struct TrophyRoadQuestViewWrapper {
  std::string QuestId;
  std::unique_ptr<TrophyRoadQuestView> View = std::make_unique<TrophyRoadQuestCounterView>();

  const std::string& Id() const { return QuestId; }

  static constexpr Members<&TrophyRoadQuestViewWrapper::QuestId, &TrophyRoadQuestViewWrapper::View> DeclareFields;
};

struct TrophyRoadViewDescription : ViewDescription {
  ViewCollection<TrophyRoadQuestViewWrapper> Quests;

  static constexpr Members<&TrophyRoadViewDescription::Quests> DeclareFields;
};

}  // namespace Zendrik::Game
