#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRewards.h"

namespace Zendrik::Game {

struct EquipmentView;
class TooltipInstancer;
struct TrophyRoadViewDescription;

// A piece of clothing from a set. A tap shows its name.
struct ImageWithTooltip : Engine::Component {
  Ref<Engine::Image> Image;
  Ref<TooltipInstancer> Tooltip;

  // Shows this piece of clothing. Completes when its icon has been loaded.
  Awaiter<Engine::Sprite*> SetContext(const EquipmentView& equipmentView);

  static void DeclareFields(Framework::Fields<ImageWithTooltip> fields);
};

// The panel that shows what the player gets for a power goal: a banner with a trophy or an item, several counters, or a
// set of clothes.
struct TrophyRewardPanelUIView : UIView {
  enum Face { TrophyBanner, ItemBanner, Counters, EquipmentSet };

  Ref<Engine::Text> DescriptionLabel, TitleLabel, LevelLabel;
  Ref<Engine::Object> RewardsLayoutGroup;
  Ref<DataBinding::StateElementBase> TypeRewards;  // the Face that is shown
  Ref<Engine::Image> IconImageRewardTrophy, IconImageRewardItem;
  std::vector<Ref<ImageWithTooltip>> EquipmentItems;
  std::string NewSetTerm;  // the title above a new set of clothes

  static void DeclareFields(Framework::Fields<TrophyRewardPanelUIView> fields);
};

// Shows the prize for a power goal, such as 500 power. This is a part of the popup that congratulates the player on
// reaching the goal.
class TrophyRewardPanelUIPresenter : public UIViewPresenter<TrophyRewardPanelUIView> {
 public:
  TrophyRewardPanelUIPresenter(MultipleUIPresenterFactory& factory, Shared::IUser& user)
      : _user(user), _rewards(factory, user) {}

  // Fills the panel. Completes when the pictures have been loaded.
  Awaiter<> Setup(const Shared::QuestDescription& quest, const TrophyRoadViewDescription& road);
  // Lets the reward appear with an animation if it is a single counter. Otherwise, this does nothing.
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
