#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadItems.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Numbers/Normalization.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipmentViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Register<TrophyDoubleProgressorMono, TrophyRoadItemUIView> classes;
const Services<TrophyRoadCounterItemUIPresenter, TrophyRoadBannerItemUIPresenter,
               TrophyRoadEquipmentCollectionUIPresenter>
    services;

// The description of the clothes stays loaded until the client reloads.
Awaiter<Ref<EquipmentCollectionViewDescription>> LoadSetOf(const TrophyRoadQuestViewWrapper& entry) {
  return ViewDescriptionManager::GetViewDescriptionOrPlain<EquipmentCollectionViewDescription>(
      dynamic_cast<const TrophyRoadQuestEquipmentCollectionView&>(*entry.View).EquipmentCollectionId);
}

}  // namespace

void TrophyDoubleProgressorMono::SetFillAmount(Ref<Engine::Image> image) {
  if (image) FillAmounts.insert(FillAmounts.begin(), image);
}

void TrophyDoubleProgressorMono::SetValue(float share) {
  // With three images and half of the bar filled, `left` is 1.5: the first image is full, the second one half full, and
  // the third one empty.
  float left = share * static_cast<float>(FillAmounts.size());
  for (const auto& image : FillAmounts) {
    image->SetFillAmount(std::clamp(left, 0.0f, 1.0f));
    --left;
  }
}

void TrophyDoubleProgressorMono::DeclareFields(Framework::Fields<TrophyDoubleProgressorMono> fields) {
  fields("FillAmounts", &TrophyDoubleProgressorMono::FillAmounts);
}

void TrophyRoadItemUIView::DeclareFields(Framework::Fields<TrophyRoadItemUIView> fields) {
  using Self = TrophyRoadItemUIView;
  MembersAfter<UIView, &Self::Progressor, &Self::NextFillAmount, &Self::ConditionCounterValue,
               &Self::CompleteStateGroup, &Self::RewardContent, &Self::TitleText, &Self::DescriptionText,
               &Self::LevelText, &Self::ScreenImage, &Self::EquipmentItemViews>()(fields);
}

// Shows a power goal in the list of all goals. A progress bar leads to it from the previous goal, which needed the
// power `minAmount`. The bar consists of several images: the first one, `previousFill`, lies in the previous goal's
// item, and the others lie in this one.
void ITrophyRoadItemPresenter::Initialize(std::int64_t minAmount, Ref<Engine::Image> previousFill,
                                          const TrophyRoadQuestViewWrapper& entry) {
  const Shared::QuestDescription& quest = _user.Metadata().Quests.Get(entry.QuestId);
  const std::optional<std::int64_t> neededPower = TrophyTarget(_user, quest);
  if (neededPower) {  // otherwise, the goal isn't reached by power, and has no progress to show
    // SetFillAmount doesn't fill anything: it adds this image at the beginning of the bar.
    View()->Progressor->SetFillAmount(previousFill);
    ShowProgress(minAmount, *neededPower);
  }
  _entryWithoutIcons = &entry;  // LoadIcon loads the icons when the player scrolls near this goal
  StartTask(Fill(quest, entry));
}

// `minAmount` is the power that the previous goal needed.
void ITrophyRoadItemPresenter::ShowProgress(std::int64_t minAmount, std::int64_t neededPower) const {
  const std::int64_t power = _user.GetStat("power").GetAmount();
  const bool isReached = power >= neededPower;
  View()->ConditionCounterValue->SetText(NumberFormatter::AsLargeReward(neededPower));
  View()->Progressor->SetValue(Normalization::CalculateNormalizedProgress(power, minAmount, neededPower));
  View()->CompleteStateGroup->SetState(isReached ? 1 : 0);
}

void ITrophyRoadItemPresenter::LoadIcon() {
  const TrophyRoadQuestViewWrapper* const entry = std::exchange(_entryWithoutIcons, nullptr);
  if (entry) StartTask(LoadIcons(*entry));
}

Awaiter<> TrophyRoadCounterItemUIPresenter::Fill(const Shared::QuestDescription& quest,
                                                 const TrophyRoadQuestViewWrapper&) {
  return _rewards.Show(*quest.CompleteReward, *View()->RewardContent);
}

void TrophyRoadCounterItemUIPresenter::OnDispose() {
  _rewards.Clear();
  ITrophyRoadItemPresenter::OnDispose();
}

Awaiter<> TrophyRoadBannerItemUIPresenter::Fill(const Shared::QuestDescription& quest,
                                                const TrophyRoadQuestViewWrapper& entry) {
  const auto& banner = dynamic_cast<const TrophyRoadQuestBannerView&>(*entry.View);
  View()->TitleText->SetText(TrophyBannerTitle(banner));
  View()->DescriptionText->SetText(TrophyBannerDescription(banner, _user, quest));
  View()->LevelText->SetText(fmt::format(fmt::runtime(Translate("level_label_cut")), banner.Level));
  const bool hasLevel = banner.Level > 0;
  View()->LevelText->Owner().SetActive(hasLevel);
  co_return;
}

Awaiter<> TrophyRoadBannerItemUIPresenter::LoadIcons(const TrophyRoadQuestViewWrapper& entry) {
  Engine::Sprite* const icon =
      co_await _assetLoader.LoadAssetAsync(dynamic_cast<const TrophyRoadQuestBannerView&>(*entry.View).Icon);
  View()->ScreenImage->SetSprite(icon);
}

Awaiter<> TrophyRoadEquipmentCollectionUIPresenter::Fill(const Shared::QuestDescription&,
                                                         const TrophyRoadQuestViewWrapper& entry) {
  const auto set = co_await LoadSetOf(entry);
  View()->TitleText->SetText(Translate(set->Name));
}

Awaiter<> TrophyRoadEquipmentCollectionUIPresenter::LoadIcons(const TrophyRoadQuestViewWrapper& entry) {
  const auto set = co_await LoadSetOf(entry);
  const std::size_t pieceCount = std::min(set->Views.size(), View()->EquipmentItemViews.size());
  for (std::size_t i = 0; i < pieceCount; ++i) {
    Forget(set->Views[i].SetupIcon(View()->EquipmentItemViews[i]));
  }
}

}  // namespace Zendrik::Game
