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

std::size_t PointsPerCopy(const DestructionSelectedCardData& card) {
  return static_cast<std::size_t>(card.CollectionItemData->Description.ExchangePoints);
}

// For each sum of points, from 0 on: duplicates that are together worth this sum, as the indexes of their cards. If the
// player has a duplicate of card 0 for 2 points, and one of card 1 for 3 points:
//
//   choices[2] = {0}
//   choices[3] = {1}
//   choices[4] = nullopt   the player can't make 4 points
//   choices[5] = {0, 1}
using Choices = std::vector<std::optional<std::vector<std::size_t>>>;

// `choices[sum]` lists duplicates that are worth `sum` points together. Adds the sums that one more duplicate makes
// possible. `card` is the index of its card, and `points` is what it is worth: at least 1.
void AddDuplicate(Choices& choices, std::size_t card, std::size_t points) {
  // Begin with the greatest sum. Otherwise, the same duplicate would be used several times: one for 3 points would
  // first make the sum 3 possible, and then also 6.
  for (std::size_t sum = choices.size() - 1; sum >= points; --sum) {
    const bool isPossibleAlready = choices[sum].has_value();
    if (isPossibleAlready) continue;

    // For example, if the player can already make 2 points, a duplicate for 3 points makes the sum 5 possible.
    const std::optional<std::vector<std::size_t>>& others = choices[sum - points];
    if (!others) continue;
    choices[sum] = others;
    choices[sum]->push_back(card);
  }
}

// Returns which sums of points the player can make with their duplicates, up to `greatestSum`.
Choices FindChoices(std::span<const DestructionSelectedCardData> cards, std::size_t greatestSum) {
  Choices choices(greatestSum + 1);
  choices[0].emplace();  // the sum 0 needs no duplicates
  for (std::size_t card = 0; card < cards.size(); ++card) {
    const std::size_t points = PointsPerCopy(cards[card]);
    if (points == 0) continue;  // the card is worth nothing
    const int copies = cards[card].CollectionItemData->DuplicatesCount();
    for (int copy = 0; copy < copies; ++copy) AddDuplicate(choices, card, points);
  }
  return choices;
}

}  // namespace

int DestructionSelectedCardData::Points() const {
  return CollectionItemData->Description.ExchangePoints * Count;
}

bool DestructionSelectedCardData::IsMax() const {
  return Count >= CollectionItemData->DuplicatesCount();
}

// Despite its name, this chooses duplicates that are worth `target` points, or as few more as possible. Returns the
// indexes of their cards.
std::vector<std::size_t> GetPathToExchange(std::span<const DestructionSelectedCardData> cards, int target) {
  if (target < 1) return {};
  const auto leastSum = static_cast<std::size_t>(target);
  const std::size_t greatestSum = 2 * leastSum;  // a limit: if the player would have to give more, nothing is chosen
  const Choices choices = FindChoices(cards, greatestSum);
  for (std::size_t sum = leastSum; sum <= greatestSum; ++sum) {
    if (choices[sum]) return *choices[sum];
  }
  return {};
}

// Shows a lunch box: its picture in `icon`, and what it contains in `tooltip`. The player can trade duplicates of cards
// for lunch boxes. In the code, the trade is an "exchanger", and each of its grades is a kind of lunch box.
Awaiter<> ShowExchangerGrade(Shared::IUser& user, int gradeIndex, AssetManagement::AssetLoader<Engine::Sprite>& loader,
                             Ref<Engine::Image> icon, Ref<TooltipInstancer> tooltip) {
  const auto grade = static_cast<std::size_t>(gradeIndex);
  const auto& exchanger = user.Metadata().CollectionsExchangers.Get(ExchangerId);
  tooltip->GetActiveData<RewardTooltipData>()->Initialize(*exchanger.Grades.at(grade).Reward);
  tooltip->SetTooltipActiveStatus(true);  // from now on, a tap opens it

  const auto look = co_await ViewDescriptionManager::GetViewDescription<ExchangerViewDescription>(ExchangerId);
  Engine::Sprite* const sprite = co_await loader.LoadAssetAsync(look->ExchangerGrades.at(grade).Icon);
  if (icon) icon->SetSprite(sprite);  // the screen may have been destroyed meanwhile
}

void DestructionCardUIPresenter::Initialize(DestructionSelectedCardData& card, std::function<void()> onHighlight,
                                            std::function<void()> onChange) {
  _selectedCardData = &card;
  const DestructionCardUIView& view = *View();
  const Shared::CollectionItemDescription& description = card.CollectionItemData->Description;
  constexpr std::size_t lastPlace = SIZE_MAX;
  view.Owner().SetName(description.Id());
  view.Owner().SetSiblingIndex(lastPlace);  // the view may have been used before, and have another place in the list
  view.Face->SetCard(description);
  view.Face->SetCollectedCount(1);  // so the card has no badge with the number of duplicates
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

// Shows how many duplicates of this card the player gives for a lunch box. If the chosen cards are already worth enough
// points (`isMaxPointsAdded`), they can't add any more.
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

// Prepares the pool from which the cards in the window come.
void DuplicatesPopup::OnSetView() {
  UIView& card = *View()->DestructionCardPrototype;
  _destructionCards.emplace(_scope, card, *card.Owner().Parent());
}

void DuplicatesPopup::Subscribe() {
  const DestructionCardPopUpUIView& view = *View();
  OnClick(view.Close, [this] { HideView(/*useAnimation=*/false); });
  OnClick(view.ExchangeButton, [this] { ExchangeSelectedCards(); });
  view.AutoSelectToggle->SetValueWithoutNotify(false);
  Keep(view.AutoSelectToggle->Changed.Listen(On<&DuplicatesPopup::OnAutoSelect>(this)));

  // `_gradeIndex` says which lunch box the player gets for their duplicates.
  StartTask(ShowExchangerGrade(_user, _gradeIndex, _assetLoader, view.ExchangeRewardImage, view.RewardTooltip));
  CreateCards();
  UpdateSelectedCardsPoints();
}

// Despite its name, _selectedCardData lists all cards of which the player has duplicates. Its field Count says how many
// duplicates of a card are chosen.
void DuplicatesPopup::CreateCards() {
  // GetDuplicates returns the id of a card several times if there are several copies: A, A, A, B. Keep each id once.
  std::vector<std::string> ids = _user.Metadata().CollectionsExchangers.Get(ExchangerId).GetDuplicates(_user);
  ids.erase(std::ranges::unique(ids).begin(), ids.end());

  // The automatic choice prefers the first cards in _selectedCardData. So the cheapest ones come first there.
  _selectedCardData.clear();
  for (const std::string& id : ids) _selectedCardData.push_back({&_user.GetCollectionItem(id)});
  std::ranges::stable_sort(_selectedCardData, {},
                           [](const auto& card) { return card.CollectionItemData->Description.ExchangePoints; });

  // In the window, the cards have another order: that of the album, as in `ids`.
  for (const std::string& id : ids) {
    const Shared::CollectionItemData* const item = &_user.GetCollectionItem(id);
    AddCard(*std::ranges::find(_selectedCardData, item, &DestructionSelectedCardData::CollectionItemData));
  }
}

void DuplicatesPopup::AddCard(DestructionSelectedCardData& card) {
  DestructionCardUIPresenter& entry = _destructionCards->GetOrCreate();
  const auto onHighlight = [this, &entry] { Highlight(&entry); };
  const auto onChange = [this] {
    // The player has changed the choice, so it is no longer the automatic one.
    View()->AutoSelectToggle->SetValueWithoutNotify(false);
    UpdateSelectedCardsPoints();
  };
  entry.Initialize(card, onHighlight, onChange);
}

// Shows the buttons "+" and "-" only on this card. Pass null to hide them everywhere.
void DuplicatesPopup::Highlight(const DestructionCardUIPresenter* card) const {
  for (const DestructionCardUIPresenter* entry : _destructionCards->UnreleasedPresenters()) {
    entry->SetHighlighted(entry == card);
  }
}

void DuplicatesPopup::OnAutoSelect(bool isOn) {
  Highlight(nullptr);  // hides the buttons "+" and "-" on the card that the player has tapped
  for (DestructionSelectedCardData& card : _selectedCardData) card.Count = 0;
  if (isOn) {
    // The lunch box costs GradePoints(), and the player still has BankedPoints() from earlier trades. Choose duplicates
    // for the rest. If several copies of a card are needed, its index comes several times.
    const int missingPoints = GradePoints() - BankedPoints();
    for (const std::size_t card : GetPathToExchange(_selectedCardData, missingPoints)) ++_selectedCardData[card].Count;
  }
  UpdateSelectedCardsPoints();
}

void DuplicatesPopup::UpdateSelectedCardsPoints() const {
  int points = BankedPoints();  // from earlier trades
  for (const DestructionSelectedCardData& card : _selectedCardData) points += card.Points();
  const bool isEnough = points >= GradePoints();  // the price of the lunch box

  View()->ExchangeValue->SetProgress(points, GradePoints());
  View()->ExchangeButton->SetInteractable(isEnough);

  // If the points suffice, the player can't add any more cards.
  for (const DestructionCardUIPresenter* entry : _destructionCards->UnreleasedPresenters()) entry->Refresh(isEnough);
}

// The player gives the chosen duplicates, and gets a lunch box, which contains energy and packs of cards. ShowExchange
// makes this trade, and shows how the lunch box is opened.
void DuplicatesPopup::ExchangeSelectedCards() {
  std::vector<std::string> ids;  // such as A, A, B for two copies of A
  for (const DestructionSelectedCardData& card : _selectedCardData) {
    ids.insert(ids.end(), static_cast<std::size_t>(card.Count), card.CollectionItemData->Description.Id());
  }
  HideView(/*useAnimation=*/false);
  _lunchBoxViewModel.ShowExchange(_gradeIndex, _user.Metadata().CollectionsExchangers.Get(ExchangerId), std::move(ids));
}

// Returns how many points the lunch box costs.
int DuplicatesPopup::GradePoints() const {
  return _user.Metadata()
      .CollectionsExchangers.Get(ExchangerId)
      .Grades.at(static_cast<std::size_t>(_gradeIndex))
      .Points;
}

// Returns how many points the player has left from earlier trades.
int DuplicatesPopup::BankedPoints() const {
  return static_cast<int>(_user.GetCounter(ExchangePointsId).Amount());
}

}  // namespace Zendrik::Game
