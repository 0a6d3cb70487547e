#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRewards.h"

namespace Zendrik::Game {

struct EquipmentView;
class TooltipInstancer;
struct TrophyRoadViewDescription;

// One piece of a set; a tap names it.
struct ImageWithTooltip : Engine::Component {
  Ref<Engine::Image> Image;
  Ref<TooltipInstancer> Tooltip;

  Awaiter<Engine::Sprite*> SetContext(const EquipmentView& equipmentView);

  static void DeclareFields(Framework::Fields<ImageWithTooltip> fields);
};

struct TrophyRewardPanelUIView : UIView {
  enum Face { TrophyBanner, ItemBanner, Counters, EquipmentSet };

  Ref<Engine::Text> DescriptionLabel, TitleLabel, LevelLabel;
  Ref<Engine::Object> RewardsLayoutGroup;
  Ref<DataBinding::StateElementBase> TypeRewards;  // by the face
  Ref<Engine::Image> IconImageRewardTrophy, IconImageRewardItem;
  std::vector<Ref<ImageWithTooltip>> EquipmentItems;
  std::string NewSetTerm;

  static void DeclareFields(Framework::Fields<TrophyRewardPanelUIView> fields);
};

// What a stage has given, inside the congratulation.
class TrophyRewardPanelUIPresenter : public UIViewPresenter<TrophyRewardPanelUIView> {
 public:
  TrophyRewardPanelUIPresenter(MultipleUIPresenterFactory& factory, Shared::IUser& user)
      : _user(user), _rewards(factory, user) {}

  Awaiter<> Setup(const Shared::QuestDescription& quest, const TrophyRoadViewDescription& road);
  // Where the reward is a single counter.
  void RunCounterAnimationIfNeed();

 private:
  static constexpr const char* COUNTER_SHOW_ANIMATION = "GetRewardsItemsUnique_SlotAppear";

  Awaiter<> ShowBannerPanel(const Shared::QuestDescription& quest, const TrophyRoadQuestBannerView& banner);
  Awaiter<> ShowEquipmentPanel(std::string collectionId);

  Shared::IUser& _user;
  TrophyCounterRewards _rewards;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

}  // namespace Zendrik::Game
