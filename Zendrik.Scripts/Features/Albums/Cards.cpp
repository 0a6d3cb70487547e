/*
 * Supplies what the card screens share: queries about a player's cards, texts for rarities, and
 * small views for a card face, a counter and a row of buttons. The helper functions keep no state
 * of their own: MarkAsViewedIfRequired clears the flags in the user's data that GetNewCardsCount
 * reads. A card face is filled in two steps: SetCard sets the rarity and hides the face, then Load
 * fetches the name and picture and shows it. SetCollectedCount doesn't depend on which card is
 * set.
 */
#include "Zendrik.Scripts/Features/Albums/Cards.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

namespace {

const Engine::Register<CollectionItemCardInformationUIView, CardCounterView, ButtonPanelUIView> classes;

// A card can be flagged as new while the player has no copy of it. It doesn't count then, and
// MarkAsViewedIfRequired leaves its flag set.
bool IsUnseen(const Shared::CollectionItemData& card) {
  return card.IsNew.Value() && card.Collected.Value() > 0;
}

}  // namespace

std::vector<std::string> CollectionHelper::GetCollectionItemsCollected(const Shared::CollectionDescription& collection,
                                                                       Shared::IUser& user) {
  // Filters a copy, so the description keeps its full list. The remaining ids stay in the
  // collection's order.
  std::vector<std::string> ids = collection.Items;
  std::erase_if(ids, [&](const std::string& id) { return user.GetCollectionItem(id).Collected.Value() == 0; });
  return ids;
}

int CollectionHelper::GetCollectionItemsCollectedCount(const Shared::CollectionDescription& collection,
                                                       Shared::IUser& user) {
  return static_cast<int>(GetCollectionItemsCollected(collection, user).size());
}

int CollectionHelper::GetNewCardsCount(const Shared::CollectionDescription& collection, Shared::IUser& user) {
  // The flags themselves stay as they are; only the count becomes 0.
  if (user.GetCollection(collection.Id()).RewardClaimed.Value()) return 0;
  return static_cast<int>(std::ranges::count_if(
      collection.Items, [&](const std::string& id) { return IsUnseen(user.GetCollectionItem(id)); }));
}

void CollectionHelper::MarkAsViewedIfRequired(const Shared::CollectionDescription& collection, Shared::IUser& user,
                                              CommandManagerModel& commands) {
  using Request = Shared::MarkCollectionItemsAsViewedRequest;
  std::vector<std::string> viewed;
  for (const std::string& id : collection.Items) {
    Shared::CollectionItemData& card = user.GetCollectionItem(id);
    if (!IsUnseen(card)) continue;
    // Cleared here without waiting for the server, so a second call finds nothing to send.
    card.IsNew.SetValue(false);
    viewed.push_back(id);

    // A request holds at most MaxItems ids. If that were 2, five unseen cards would go out as 2, 2
    // and 1.
    if (viewed.size() == Request::MaxItems) {
      commands.Send<Request>(viewed);
      viewed.clear();
    }
  }
  // Sends the rest. The list is empty if no card was unseen, or if the last batch was exactly
  // full.
  if (!viewed.empty()) commands.Send<Request>(viewed);
}

std::string RarityLocalization::TermOf(CollectionItemRarity rarity) {
  // The keys are in the order of CollectionItemRarity. The last two rarities are for cards that can't be traded, and
  // have the same names as "epic" and "legendary".
  constexpr std::array<const char*, Shared::RarityCount> LocalByRarity{
      "card_rarity_common",    "card_rarity_uncommon", "card_rarity_rare",     "card_rarity_epic",
      "card_rarity_legendary", "card_rarity_epic",     "card_rarity_legendary"};
  // at() throws if the value lies outside the table, instead of reading past its end.
  return LocalByRarity.at(static_cast<std::size_t>(rarity));
}

std::string RarityLocalization::GetLocalization(CollectionItemRarity rarity) {
  return Translate(TermOf(rarity));
}

void CollectionItemCardInformationUIView::SetCard(const Shared::CollectionItemDescription& card) {
  // Only the address is kept, and Load compares it later, so the description must outlive the
  // loading.
  _card = &card;
  _name.clear();  // Load sets the new name
  _rarity->SetState(static_cast<int>(card.Rarity));
  if (_rarityLabel) _rarityLabel->SetText(RarityLocalization::GetLocalization(card.Rarity));
  Owner().SetActive(false);  // until Load has loaded the picture
  Forget(Load(&card));
}

Framework::Awaiter<> CollectionItemCardInformationUIView::Load(const Shared::CollectionItemDescription* card) {
  const auto look =
      co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionItemViewDescription>(card->Id());
  Engine::Sprite* const icon = co_await _sprites.LoadAssetAsync(look->Icon);

  // SetCard may have been called again while this card was being loaded.
  const bool isOutdated = card != _card;
  // After SetCard(A) and SetCard(B), the load of A ends here, even if it finishes last, and can't
  // overwrite B.
  if (IsDestroyed() || isOutdated) co_return;

  _name = Translate(look->Name);
  if (_title) _title->SetText(_name);
  _icon->SetSprite(icon);
  _sky->SetColor(look->Sky);
  _ground->SetColor(look->Ground);
  // Comes last, so the face doesn't appear half filled.
  Owner().SetActive(true);
}

void CollectionItemCardInformationUIView::SetCollectedCount(int count) const {
  // Without a copy this is -1, so the panel's test has to be "> 0" and not "!= 0".
  const int duplicates = count - 1;
  _collectedState->SetState(count > 0);  // without a copy, only a silhouette is shown
  _doubleCounterPanel->SetActive(duplicates > 0);
  _doubleCounter->SetText(fmt::format("+{}", duplicates));
}

void CollectionItemCardInformationUIView::DeclareFields(Framework::Fields<CollectionItemCardInformationUIView> fields) {
  using Self = CollectionItemCardInformationUIView;
  fields("Rarity", &Self::_rarity);
  fields("CollectedState", &Self::_collectedState);
  fields("Title", &Self::_title);
  fields("RarityLabel", &Self::_rarityLabel);
  fields("Icon", &Self::_icon);
  fields("Sky", &Self::_sky);
  fields("Ground", &Self::_ground);
  fields("DoubleCounterPanel", &Self::_doubleCounterPanel);
  fields("DoubleCounter", &Self::_doubleCounter);
}

void CardCounterView::SetProgress(int count, int maxCount) const {
  // Without the casts, 3 of 6 would give 0 instead of 0.5. A maximum of 0 gives an empty bar, not
  // a division by zero. The share isn't limited to 1: 7 of 5 gives 1.4.
  const float share = maxCount > 0 ? static_cast<float>(count) / static_cast<float>(maxCount) : 0;
  ProgressBar->SetFillAmount(share);
  CounterText->SetText(fmt::format("{0}/{1}", count, maxCount));
}

void CardCounterView::DeclareFields(Framework::Fields<CardCounterView> fields) {
  Members<&CardCounterView::ProgressBar, &CardCounterView::CounterText>()(fields);
}

void ButtonPanelUIView::DeclareFields(Framework::Fields<ButtonPanelUIView> fields) {
  using Self = ButtonPanelUIView;
  Members<&Self::CloseButton, &Self::PreviousButton, &Self::NextButton>()(fields);
}

}  // namespace Zendrik::Game
