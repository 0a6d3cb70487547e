#include "Zendrik.Scripts/Features/Albums/Exchange/DuplicatesPopup.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Interface/ValueWidget.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"
#include "Zendrik.Scripts/Features/Albums/Exchange/LunchBox.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {

// The view of a card in the window.
struct DestructionCardUIView : UIView {
  Ref<CollectionItemCardInformationUIView> Face;
  Ref<Engine::Text> DoubleCardValue;
  Ref<DataBinding::StateElementBase> StatePlusMinus;  // 1 shows the buttons "+" and "-"
  Ref<DataBinding::StateElementBase> CardColorState;  // 1 if the chosen cards suffice for the lunch box
  Ref<Engine::Button> ButtonCard, ButtonPlus, ButtonMinus;

  using Self = DestructionCardUIView;
  static constexpr MembersAfter<UIView, &Self::Face, &Self::DoubleCardValue, &Self::StatePlusMinus,
                                &Self::CardColorState, &Self::ButtonCard, &Self::ButtonPlus, &Self::ButtonMinus>
      DeclareFields{};
};

struct DestructionCardPopUpUIView : UIView {
  Ref<Engine::Button> Close, ExchangeButton;
  Ref<DestructionCardUIView> DestructionCardPrototype;  // the cards are copies of it, and have the same parent
  Ref<CardCounterView> ExchangeValue;
  Ref<Engine::Image> ExchangeRewardImage;
  Ref<Engine::Toggle> AutoSelectToggle;
  Ref<TooltipInstancer> RewardTooltip;

  using Self = DestructionCardPopUpUIView;
  static constexpr MembersAfter<UIView, &Self::Close, &Self::ExchangeButton, &Self::DestructionCardPrototype,
                                &Self::ExchangeValue, &Self::ExchangeRewardImage, &Self::AutoSelectToggle,
                                &Self::RewardTooltip>
      DeclareFields{};
};

namespace {

using DuplicatesPopup = DestructionCardPopUpUIPresenter;

const Register<DestructionCardUIView, DestructionCardPopUpUIView> classes;
const Services<DestructionCardUIPresenter, DuplicatesPopup> services;

}  // namespace

int DestructionSelectedCardData::Points() const {
  return CollectionItemData->Description.ExchangePoints * Count;
}

bool DestructionSelectedCardData::IsMax() const {
  return Count >= CollectionItemData->DuplicatesCount();
}

std::vector<std::size_t> GetPathToExchange(std::span<const DestructionSelectedCardData> cards, int target) {
  if (target < 1) return {};
  const auto least = static_cast<std::size_t>(target), most = 2 * least;
  const auto worthOf = [&](std::size_t card) {
    return static_cast<std::size_t>(cards[card].CollectionItemData->Description.ExchangePoints);
  };
  // For each sum, the card with which it was first reached.
  std::vector<std::optional<std::size_t>> reachedBy(most + 1);
  for (std::size_t card = 0; card < cards.size(); ++card) {
    const std::size_t worth = worthOf(card);
    for (int copy = 0; worth > 0 && copy < cards[card].CollectionItemData->DuplicatesCount(); ++copy) {
      for (std::size_t sum = most; sum >= worth; --sum) {
        if (!reachedBy[sum] && (sum == worth || reachedBy[sum - worth])) reachedBy[sum] = card;
      }
    }
  }

  std::size_t sum = least;
  while (sum <= most && !reachedBy[sum]) ++sum;
  std::vector<std::size_t> path;
  for (; sum > 0 && sum <= most; sum -= worthOf(path.front())) path.insert(path.begin(), *reachedBy[sum]);
  return path;
}

Awaiter<> ShowExchangerGrade(Shared::IUser& user, int gradeIndex, AssetManagement::AssetLoader<Engine::Sprite>& loader,
                             Ref<Engine::Image> icon, Ref<TooltipInstancer> tooltip) {
  const auto grade = static_cast<std::size_t>(gradeIndex);
  tooltip->GetActiveData<RewardTooltipData>()->Initialize(
      *user.Metadata().CollectionsExchangers.Get(ExchangerId).Grades.at(grade).Reward);
  tooltip->SetTooltipActiveStatus(true);
  const auto look =
      co_await ViewDescriptionManager::RequireViewDescription<ExchangerViewDescription>(std::string(ExchangerId));
  Engine::Sprite* const sprite = co_await loader.LoadAssetAsync(look->ExchangerGrades.at(grade).Icon);
  if (icon) icon->SetSprite(sprite);
}

void DestructionCardUIPresenter::Initialize(DestructionSelectedCardData& card, std::function<void()> onHighlight,
                                            std::function<void()> onChange) {
  _selectedCardData = &card;
  const DestructionCardUIView& view = *View();
  const Shared::CollectionItemDescription& description = card.CollectionItemData->Description;
  view.Owner().SetName(description.Id());
  view.Owner().SetSiblingIndex(SIZE_MAX);
  view.Face->SetCard(description);
  view.Face->SetCollectedCount(1);
  SetHighlighted(false);
  OnClick(view.ButtonCard, std::move(onHighlight));
  OnClick(view.ButtonPlus, [&card, onChange] {
    if (!card.IsMax()) ++card.Count;
    onChange();
  });
  OnClick(view.ButtonMinus, [&card, onChange] {
    if (card.Count > 0) --card.Count;
    onChange();
  });
}

void DestructionCardUIPresenter::Refresh(bool isMaxPointsAdded) const {
  const DestructionSelectedCardData& card = *_selectedCardData;
  const DestructionCardUIView& view = *View();
  view.DoubleCardValue->SetText(fmt::format("{0}/{1}", card.Count, card.CollectionItemData->DuplicatesCount()));
  view.ButtonPlus->SetInteractable(!card.IsMax() && !isMaxPointsAdded);
  view.ButtonMinus->SetInteractable(card.Count > 0);
  view.CardColorState->SetState(isMaxPointsAdded);
}

void DestructionCardUIPresenter::SetHighlighted(bool isHighlighted) const {
  View()->StatePlusMinus->SetState(isHighlighted);
}

void DuplicatesPopup::OnSetView() {
  UIView& card = *View()->DestructionCardPrototype;
  _destructionCards.emplace(_scope, card, *card.Owner().Parent());
}

void DuplicatesPopup::Subscribe() {
  const DestructionCardPopUpUIView& view = *View();
  OnClick(view.Close, [this] { HideView(false); });
  OnClick(view.ExchangeButton, [this] { ExchangeSelectedCards(); });
  view.AutoSelectToggle->SetValueWithoutNotify(false);
  Keep(view.AutoSelectToggle->Changed.Listen(On<&DuplicatesPopup::OnAutoSelect>(this)));
  StartTask(ShowExchangerGrade(_user, _gradeIndex, _assetLoader, view.ExchangeRewardImage, view.RewardTooltip));

  std::vector<std::string> ids = _user.Metadata().CollectionsExchangers.Get(ExchangerId).GetDuplicates(_user);
  ids.erase(std::ranges::unique(ids).begin(), ids.end());
  _selectedCardData.clear();
  for (const std::string& id : ids) _selectedCardData.push_back({&_user.GetCollectionItem(id)});
  std::ranges::stable_sort(_selectedCardData, {},
                           [](const auto& card) { return card.CollectionItemData->Description.ExchangePoints; });
  for (const std::string& id : ids) {
    DestructionCardUIPresenter& entry = _destructionCards->GetOrCreate();
    entry.Initialize(
        *std::ranges::find(_selectedCardData, &_user.GetCollectionItem(id),
                           &DestructionSelectedCardData::CollectionItemData),
        [this, &entry] { Highlight(&entry); },
        [this] {
          // The choice is the player's own from here on.
          View()->AutoSelectToggle->SetValueWithoutNotify(false);
          UpdateSelectedCardsPoints();
        });
  }
  UpdateSelectedCardsPoints();
}

void DuplicatesPopup::Highlight(const DestructionCardUIPresenter* card) const {
  for (const DestructionCardUIPresenter* entry : _destructionCards->UnreleasedPresenters())
    entry->SetHighlighted(entry == card);
}

void DuplicatesPopup::OnAutoSelect(bool isOn) {
  Highlight(nullptr);
  for (DestructionSelectedCardData& card : _selectedCardData) card.Count = 0;
  if (isOn) {
    for (const std::size_t card : GetPathToExchange(_selectedCardData, GradePoints() - BankedPoints()))
      ++_selectedCardData[card].Count;
  }
  UpdateSelectedCardsPoints();
}

void DuplicatesPopup::UpdateSelectedCardsPoints() const {
  int addedPoints = BankedPoints();
  for (const DestructionSelectedCardData& card : _selectedCardData) addedPoints += card.Points();
  const bool isEnough = addedPoints >= GradePoints();
  View()->ExchangeValue->SetProgress(addedPoints, GradePoints());
  View()->ExchangeButton->SetInteractable(isEnough);
  for (const DestructionCardUIPresenter* entry : _destructionCards->UnreleasedPresenters()) entry->Refresh(isEnough);
}

void DuplicatesPopup::ExchangeSelectedCards() {
  std::vector<std::string> ids;
  for (const DestructionSelectedCardData& card : _selectedCardData) {
    ids.insert(ids.end(), static_cast<std::size_t>(card.Count), card.CollectionItemData->Description.Id());
  }
  HideView(false);
  _lunchBoxViewModel.ShowExchange(_gradeIndex, _user.Metadata().CollectionsExchangers.Get(ExchangerId), std::move(ids));
}

int DuplicatesPopup::GradePoints() const {
  return _user.Metadata()
      .CollectionsExchangers.Get(ExchangerId)
      .Grades.at(static_cast<std::size_t>(_gradeIndex))
      .Points;
}

int DuplicatesPopup::BankedPoints() const {
  return static_cast<int>(_user.GetCounter(ExchangePointsId).Amount());
}

}  // namespace Zendrik::Game
