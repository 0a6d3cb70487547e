#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewCollection.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// The quests along the trophy road.
namespace Zendrik::Game {

enum class TrophyQuestViewType { Counter, Banner, EquipmentCollection };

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

enum class TypeRewards { Trophy, Item };

struct TrophyRoadQuestBannerView : TrophyRoadQuestView {
  std::string Name;
  std::vector<std::string> NameParams;
  std::string Description;
  std::vector<std::string> DescriptionParams;
  std::string CustomParameter;  // stands for the value of the reward in the texts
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
