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

  // Completes when the icon has been loaded.
  Awaiter<Engine::Sprite*> SetContext(const EquipmentView& equipmentView);

  static void DeclareFields(Framework::Fields<ImageWithTooltip> fields);
};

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

// This panel is a part of the popup that congratulates the player on reaching a power goal.
class TrophyRewardPanelUIPresenter : public UIViewPresenter<TrophyRewardPanelUIView> {
 public:
  TrophyRewardPanelUIPresenter(MultipleUIPresenterFactory& factory, Shared::IUser& user)
      : _user(user), _rewards(factory, user) {}

  // Completes when the pictures have been loaded.
  Awaiter<> Setup(const Shared::QuestDescription& quest, const TrophyRoadViewDescription& road);
  // The animation is only for a reward that is a single counter.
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
