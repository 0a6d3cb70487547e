/*
 * Holds the settings of the different kinds of tooltips and translates each requested panel type
 * into a call on TooltipView. Settings files fill the fields named in DeclareFields, and code adds
 * the rest, such as the rewards, before the tooltip opens. For rewards, Initialize collects the
 * parts, Prepare has the view load them, and CreatePanel then builds from what the view has
 * loaded. CreatePanel returns false for a panel type that its kind of data can't fill, and the
 * reward kinds pass such a type on to their base class first.
 */
#include "Zendrik.Scripts/Interface/Tooltips/TooltipData.h"

#include "Engine/Interface/Button.h"
#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipView.h"

namespace Zendrik::Game {
namespace {

// Constructing this object at start-up registers the kinds of data that DeclareVariants offers
// below. A settings file picks one by its class name, for example BigTextTooltipData, so renaming
// a class breaks the files that use it.
const Engine::Register<RewardSmallTooltipData, RewardDailyTooltipData, RewardBigTooltipData, ImagesTooltipData,
                       SmallTextTooltipData, BigTextTooltipData, InventoryItemTooltipData, CardPackTooltipData>
    classes;

}  // namespace

void BaseTooltipData::DeclareFields(Framework::Fields<BaseTooltipData> fields) {
  using Self = BaseTooltipData;
  // The settings files use these member names as their keys, for example ShowTime or InteractType.
  // Renaming a member therefore means changing the files too.
  Framework::Members<&Self::Entries, &Self::TooltipSide, &Self::TooltipTaleSide, &Self::Offset, &Self::OverrideSorting,
                     &Self::SortingOrder, &Self::Maskable, &Self::ShowOnInteract, &Self::IgnoreActiveStatusRequirement,
                     &Self::InteractType, &Self::ShowTime, &Self::ButtonToBlock, &Self::InteractThreshold,
                     &Self::HideCondition, &Self::HideOnDrag, &Self::DragMagnitudeThreshold, &Self::AutoShow,
                     &Self::Mode, &Self::ConnectedWindow, &Self::Index, &Self::AutoIncrementIndex,
                     &Self::AutoShowForIndices>()(fields);
}

void BaseTooltipData::DeclareVariants(Framework::Variants<std::unique_ptr<BaseTooltipData>> variants) {
  Engine::AddRegistered(variants);
}

void RewardTooltipData::DeclareFields(Framework::Fields<RewardTooltipData> fields) {
  using Self = RewardTooltipData;
  Framework::MembersAfter<BaseTooltipData, &Self::HeaderLocale, &Self::HeaderForCompositeReward>()(fields);
}

void RewardTooltipData::Initialize(const Shared::Reward& reward) {
  // The list is cleared first, so that without a session the tooltip has no rewards instead of
  // those from an earlier call.
  Rewards.clear();
  FillRewardCounters(reward);
}

// Rewards has the rewards that the tooltip shows one by one.
void RewardTooltipData::FillRewardCounters(const Shared::Reward& reward) {
  if (dynamic_cast<const Shared::EmptyReward*>(&reward)) {
    Engine::Logger::LogError("Try to initialize reward tooltip with empty reward");
  }
  const bool isInSession = GameManager::UserData != nullptr;  // otherwise, the player's state isn't there
  // Nested lists come out flat: a counter reward next to a list of two more gives three entries.
  // HeaderForCompositeReward depends on this count.
  if (isInSession) Rewards = Shared::GetDueParts(reward, *GameManager::UserData);
}

Framework::Awaiter<> RewardTooltipData::Prepare(TooltipView& view) const {
  // The view keeps what it loads here. CreateRewardsPanel and ShowsOnePack get no rewards passed
  // to them, so the loading has to be finished before CreatePanel is called.
  return view.LoadRewards(Rewards);
}

bool RewardTooltipData::CreatePanel(PanelType panel, TooltipView& view) const {
  if (panel == PanelType::Reward) {
    view.CreateRewardsPanel();
    return true;
  }
  if (panel != PanelType::Header) return false;  // this kind of data can't fill the panel

  // The panel of a single pack of cards has the name of the pack in it, so it needs no header above it.
  if (view.ShowsOnePack()) return true;
  // Three rewards with the locale "many" set give "many". One reward, an empty list or an empty
  // locale for several give HeaderLocale. Rewards that turned out to have no panel still count.
  const bool useHeaderForSeveral = Rewards.size() > 1 && !HeaderForCompositeReward.empty();
  view.CreateHeaderPanel(useHeaderForSeveral ? HeaderForCompositeReward : HeaderLocale);
  return true;
}

bool RewardDailyTooltipData::CreatePanel(PanelType panel, TooltipView& view) const {
  if (panel != PanelType::CheckCounter) return RewardTooltipData::CreatePanel(panel, view);
  // HasValue and TargetValue aren't among the declared fields. They come from code, and values of
  // 3 and 8 are shown as 3 / 8.
  view.CreateCheckCounterPanel(HasValue, TargetValue);
  return true;
}

void RewardBigTooltipData::DeclareFields(Framework::Fields<RewardBigTooltipData> fields) {
  // RewardDailyTooltipData declares no fields of its own here, so these follow directly after
  // those of RewardTooltipData.
  Framework::MembersAfter<RewardTooltipData, &RewardBigTooltipData::SmallTextLocale>()(fields);
}

void RewardBigTooltipData::Initialize(const Shared::Reward& reward, std::int64_t hasValue, std::int64_t targetValue,
                                      const std::string& smallTextLocale) {
  Initialize(reward);
  Update(hasValue, targetValue);
  // An empty argument keeps the text from the settings file, so callers can leave it out.
  if (!smallTextLocale.empty()) SmallTextLocale = smallTextLocale;
}

void RewardBigTooltipData::Initialize(Shared::IUser& user, const Shared::Reward& reward,
                                      const Shared::AmountTrigger& trigger, const std::string& smallTextLocale) {
  // Both amounts are read once, at this moment, so a later change of the counter needs another
  // call. They come from the given user, while the parts of the reward are worked out for
  // GameManager::UserData.
  Initialize(reward, trigger.AmountToCheck->GetLong(user), trigger.AmountToMatch->GetLong(user), smallTextLocale);
}

bool RewardBigTooltipData::CreatePanel(PanelType panel, TooltipView& view) const {
  // Other types go up the chain: the daily data takes CheckCounter, and RewardTooltipData takes
  // Reward and Header and refuses the rest.
  if (panel != PanelType::SmallText) return RewardDailyTooltipData::CreatePanel(panel, view);
  view.CreateSmallTextPanel(SmallTextLocale);
  return true;
}

void ImagesTooltipData::DeclareFields(Framework::Fields<ImagesTooltipData> fields) {
  Framework::MembersAfter<BaseTooltipData, &ImagesTooltipData::HeaderLocale, &ImagesTooltipData::Sprites>()(fields);
}

bool ImagesTooltipData::CreatePanel(PanelType panel, TooltipView& view) const {
  if (panel == PanelType::Header) {
    view.CreateHeaderPanel(HeaderLocale);
  } else if (panel == PanelType::Images) {
    view.CreateImagesPanel(Sprites);
  } else {
    return false;  // this kind of data can't fill the panel
  }
  return true;
}

void SmallTextTooltipData::DeclareFields(Framework::Fields<SmallTextTooltipData> fields) {
  using Self = SmallTextTooltipData;
  Framework::MembersAfter<BaseTooltipData, &Self::SmallTextLocale, &Self::ColoredSmallTextLocale>()(fields);
}

bool SmallTextTooltipData::CreatePanel(PanelType panel, TooltipView& view) const {
  if (panel == PanelType::SmallText) {
    view.CreateSmallTextPanel(SmallTextLocale);
  } else if (panel == PanelType::ColoredSmallText) {
    // TextColor isn't a declared field, so a settings file can choose the text but not its colour.
    view.CreateSmallTextPanel(ColoredSmallTextLocale, TextColor);
  } else {
    return false;  // this kind of data can't fill the panel
  }
  return true;
}

void BigTextTooltipData::DeclareFields(Framework::Fields<BigTextTooltipData> fields) {
  Framework::MembersAfter<BaseTooltipData, &BigTextTooltipData::BigTextLocale, &BigTextTooltipData::Keys>()(fields);
}

void BigTextTooltipData::SetBigTextByType(const std::string& type) {
  const std::string* const term = Keys.Find(type);
  // A type without an entry in Keys clears the text, so the one from an earlier type can't remain.
  BigTextLocale = term ? *term : "";
}

bool BigTextTooltipData::CreatePanel(PanelType panel, TooltipView& view) const {
  if (panel == PanelType::BigText) view.CreateBigTextPanel(BigTextLocale);
  return panel == PanelType::BigText;
}

void InventoryItemTooltipData::DeclareFields(Framework::Fields<InventoryItemTooltipData> fields) {
  using Self = InventoryItemTooltipData;
  Framework::MembersAfter<BaseTooltipData, &Self::EquipNameLocale, &Self::RarityLocale, &Self::SmallTextLocale,
                          &Self::LevelLocale>()(fields);
}

bool InventoryItemTooltipData::CreatePanel(PanelType panel, TooltipView& view) const {
  if (panel == PanelType::EquipHeader) {
    view.CreateHeaderEquipPanel(*this);
  } else if (panel == PanelType::SmallText) {
    view.CreateSmallTextPanel(SmallTextLocale);
  } else if (panel == PanelType::InventoryItemEquipStats) {
    view.CreateEquipStatsPanel(EquipStatsUIInfo);
  } else {
    return false;  // this kind of data can't fill the panel
  }
  return true;
}

bool CardPackTooltipData::CreatePanel(PanelType panel, TooltipView& view) const {
  if (panel == PanelType::CardPack) view.CreateCardPack(*this);
  return panel == PanelType::CardPack;
}

}  // namespace Zendrik::Game
