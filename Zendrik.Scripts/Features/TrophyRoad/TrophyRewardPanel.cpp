/*
 * Fills the panel that shows what the player gets for a power goal. Setup clears what an earlier
 * goal left behind, then picks one of three ways by the type of the goal's view: a banner, a set
 * of clothes, or counters if neither fits. Each way first sets the state of TypeRewards, and then
 * loads its pictures or creates its slots asynchronously, so the view can be gone when a load
 * ends. RunCounterAnimationIfNeed later relies on the slots that Setup has left in `_rewards`.
 */
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRewardPanel.h"

#include <fmt/format.h>

#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadViewDescription.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipmentViewDescriptions.h"

namespace Zendrik::Game {
namespace {
const Register<ImageWithTooltip, TrophyRewardPanelUIView> classes;
}  // namespace

Awaiter<Engine::Sprite*> ImageWithTooltip::SetContext(const EquipmentView& equipmentView) {
  Tooltip->GetActiveData<BigTextTooltipData>()->BigTextLocale = equipmentView.LocaleId;
  return equipmentView.SetupIcon(Image);
}

void ImageWithTooltip::DeclareFields(Framework::Fields<ImageWithTooltip> fields) {
  Members<&ImageWithTooltip::Image, &ImageWithTooltip::Tooltip>()(fields);
}

void TrophyRewardPanelUIView::DeclareFields(Framework::Fields<TrophyRewardPanelUIView> fields) {
  using Self = TrophyRewardPanelUIView;
  MembersAfter<UIView, &Self::DescriptionLabel, &Self::TitleLabel, &Self::LevelLabel, &Self::RewardsLayoutGroup,
               &Self::TypeRewards, &Self::IconImageRewardTrophy, &Self::IconImageRewardItem, &Self::EquipmentItems,
               &Self::NewSetTerm>()(fields);
}

// `quest` is a power goal. The trophy road (`road`) knows how each goal looks.
Awaiter<> TrophyRewardPanelUIPresenter::Setup(const Shared::QuestDescription& quest,
                                              const TrophyRoadViewDescription& road) {
  // Needed for banners and clothes too: they create no slots, so a single slot left from an
  // earlier goal would make RunCounterAnimationIfNeed play its animation.
  _rewards.Clear();
  // Each kind of reward shows the labels that it needs.
  for (const auto& label : {View()->TitleLabel, View()->LevelLabel, View()->DescriptionLabel}) {
    // ShowTrophyLabel only switches labels on. Without this loop, the level of a trophy would stay
    // visible when the next goal gives counters.
    label->Owner().SetActive(false);
  }

  // If the road has no entry for this goal, or the entry has no view, `look` is null. Both casts
  // below then give null too, and the goal is shown as counters.
  const TrophyRoadQuestViewWrapper* const entry = road.Quests.TryGetView(quest.Id());
  const TrophyRoadQuestView* const look = entry ? entry->View.get() : nullptr;
  if (const auto* const banner = dynamic_cast<const TrophyRoadQuestBannerView*>(look)) {
    return ShowBannerPanel(quest, *banner);
  }
  if (const auto* const set = dynamic_cast<const TrophyRoadQuestEquipmentCollectionView*>(look)) {
    return ShowEquipmentPanel(set->EquipmentCollectionId);
  }

  // The reward of any other goal consists of counters, such as 50 energy.
  View()->TypeRewards->SetState(TrophyRewardPanelUIView::Counters);
  return _rewards.Show(*quest.CompleteReward, *View()->RewardsLayoutGroup);
}

namespace {

void ShowTrophyLabel(Engine::Text& label, std::string text) {
  label.SetText(std::move(text));
  label.Owner().SetActive(true);
}

}  // namespace

Awaiter<> TrophyRewardPanelUIPresenter::ShowBannerPanel(const Shared::QuestDescription& quest,
                                                        const TrophyRoadQuestBannerView& banner) {
  const bool isTrophy = banner.TypeReward == TypeRewards::Trophy;
  ShowTrophyLabel(*View()->TitleLabel, TrophyBannerTitle(banner));
  ShowTrophyLabel(*View()->DescriptionLabel, TrophyBannerDescription(banner, _user, quest));
  if (isTrophy) ShowTrophyLabel(*View()->LevelLabel, fmt::format("{0} {1}", Translate("level_label"), banner.Level));

  View()->TypeRewards->SetState(isTrophy ? TrophyRewardPanelUIView::TrophyBanner : TrophyRewardPanelUIView::ItemBanner);
  // The image is chosen before the wait, so the code after it doesn't need View(), which can be
  // null by then.
  const Ref<Engine::Image> image = isTrophy ? View()->IconImageRewardTrophy : View()->IconImageRewardItem;
  Engine::Sprite* const icon = co_await _sprites.LoadAssetAsync(banner.Icon);
  if (image) image->SetSprite(icon);
}

Awaiter<> TrophyRewardPanelUIPresenter::ShowEquipmentPanel(std::string collectionId) {
  View()->TypeRewards->SetState(TrophyRewardPanelUIView::EquipmentSet);
  ShowTrophyLabel(*View()->TitleLabel, Translate(View()->NewSetTerm));
  const auto set = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<EquipmentCollectionViewDescription>(
      std::move(collectionId));
  if (!View()) co_return;  // the popup has been removed meanwhile

  ShowTrophyLabel(*View()->LevelLabel, Translate(set->Name));  // this label shows the level only for trophies
  // With four images and a set of three pieces, the image at index 3 is hidden. Pieces beyond the
  // number of images aren't shown.
  for (std::size_t i = 0; i < View()->EquipmentItems.size(); ++i) {
    ImageWithTooltip& slot = *View()->EquipmentItems[i];
    const bool hasPiece = i < set->Views.size();
    slot.Owner().SetActive(hasPiece);
    // The icon isn't awaited, so this method can complete before the icons have loaded.
    if (hasPiece) Forget(slot.SetContext(set->Views[i]));
  }
}

// Does nothing for banners and clothes, which have no slots, or for several counters. Slots are
// created one after another, so their number is final only when the task from Setup has completed.
void TrophyRewardPanelUIPresenter::RunCounterAnimationIfNeed() {
  const bool isSingleCounter = _rewards.Slots().size() == 1;
  if (!isSingleCounter) return;
  DataBinding::AnimationExtension::PlayFromStart(*_rewards.Slots().front()->View()->Animation, COUNTER_SHOW_ANIMATION);
}

}  // namespace Zendrik::Game
