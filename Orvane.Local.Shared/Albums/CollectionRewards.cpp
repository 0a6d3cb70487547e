/*
 * Carries out the rewards that change a player's cards: giving fixed or random ones, taking them
 * away, turning duplicates into other rewards, and setting or clearing the claim on a collection's
 * prize. DeclareFields binds the configuration's names to ids and amounts; Award then looks up the
 * player's data by those ids, changes it at once and returns a Result for the caller. Several
 * Results hold references or pointers to descriptions, so the descriptions must outlive them.
 * Conversion is left to the converter named by each card.
 */
#include "Orvane.Local.Shared/Albums/CollectionRewards.h"

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

namespace {

// The converter is chosen by the card, so cards of one album can give different things. The lookup
// also happens for a card without duplicates, because it is the converter that counts them.
const CollectionItemConverterDescription& ConverterOf(IUser& user, std::string_view card) {
  return user.Metadata().CollectionItemsConverters.Get(user.GetCollectionItem(card).Description.Converter);
}

// Writes zero directly, so the last copy goes too, however many there were. Claims are not touched
// here; a caller that wants them cleared does it itself.
void TakeAllCards(IUser& user, const CollectionDescription& collection) {
  for (const std::string& card : collection.Items) user.GetCollectionItem(card).Collected.SetValue(0);
}

// Requirements are tested at the moment of the call. A card listed in two open collections gets
// two entries, and each entry can be drawn on its own. The pointers lead to the player's live
// data, so a draw can change the card through them.
std::vector<CollectionItemData*> GetAvailableCards(IUser& user, const std::vector<std::string>& collections) {
  std::vector<CollectionItemData*> cards;
  for (const std::string& id : collections) {
    const CollectionDescription& collection = user.GetCollection(id).Description;
    if (!collection.Requirement->IsMet(user)) continue;
    for (const std::string& card : collection.Items) cards.push_back(&user.GetCollectionItem(card));
  }
  return cards;
}

}  // namespace

// Sets the flag and gives nothing itself, so claiming a second time changes nothing more.
AwardResult CollectionClaimReward::Award(IUser& user) const {
  CollectionData& collection = user.GetCollection(Collection);
  collection.RewardClaimed.SetValue(true);
  return std::make_unique<Result>(collection.Description);
}

void CollectionClaimReward::DeclareFields(Fields<CollectionClaimReward> fields) {
  fields("collection", &CollectionClaimReward::Collection);
}

AwardResult CollectionItemReward::Award(IUser& user) const {
  CollectionItemData& card = user.GetCollectionItem(CollectionItem);
  const auto copies = static_cast<std::int32_t>(Amount->GetLong(user));
  card.AddCopies(copies);
  return std::make_unique<Result>(card.Description, copies);
}

void CollectionItemReward::DeclareFields(Fields<CollectionItemReward> fields) {
  fields("collection_item", &CollectionItemReward::CollectionItem);
  fields("amount", &CollectionItemReward::Amount);
}

// Draws without putting back: a chosen entry leaves the candidates, so the loop ends when count is
// reached or the entries run out, whichever comes first. A count of zero or less gives an empty
// Result.
AwardResult CollectionItemsReward::Award(IUser& user) const {
  RandomData& random = user.GetRandom(Random);
  const std::int64_t count = Amount->GetLong(user);
  std::vector<CollectionItemData*> candidates = GetAvailableCards(user, Collections);
  const auto weightOf = [](const CollectionItemData* card) { return card->Description.DrawWeight(); };

  std::vector<Drawn> drawn;
  while (std::ssize(drawn) < count) {
    // The result points at an entry inside candidates, so subtracting data() from it gives the
    // index to erase.
    const auto* const chosen = random.RandomByWeight(candidates, weightOf);
    if (!chosen) break;  // there are no more cards

    // Must be read before the erase, which moves the later entries down; chosen would then point
    // at the next card or past the end.
    CollectionItemData& card = **chosen;
    candidates.erase(candidates.begin() + (chosen - candidates.data()));  // so that the next card is another one
    const std::int64_t copies = Multiplier->GetLong(user);
    card.AddCopies(static_cast<std::int32_t>(copies));
    drawn.push_back({.Item = &card.Description, .Copies = copies});
  }
  return std::make_unique<Result>(std::move(drawn));
}

void CollectionItemsReward::CollectInfluences(IUser& user, Influences& influences) const {
  Amount->CollectInfluences(user, influences);
}

void CollectionItemsReward::DeclareFields(Fields<CollectionItemsReward> fields) {
  fields("random", &CollectionItemsReward::Random);
  fields("collections", &CollectionItemsReward::Collections);
  fields("amount", &CollectionItemsReward::Amount);
  fields("multiplier", &CollectionItemsReward::Multiplier);
}

AwardResult DiscardCollectionItemsReward::Award(IUser& user) const {
  const CollectionDescription& collection = user.GetCollection(Collection).Description;
  // Cut to 32 bits but held in 64, so that negating it below can't overflow, even for the lowest
  // 32-bit value.
  const std::int64_t copies = static_cast<std::int32_t>(Amount->GetLong(user));
  for (const std::string& card : collection.Items) user.GetCollectionItem(card).AddCopies(-copies);
  return std::make_unique<Result>(collection);
}

void DiscardCollectionItemsReward::DeclareFields(Fields<DiscardCollectionItemsReward> fields) {
  fields("collection", &DiscardCollectionItemsReward::Collection);
  fields("amount", &DiscardCollectionItemsReward::Amount);
}

// Joins the results of all cards into one flat list. A card in two collections is visited twice,
// and the second visit finds only what the first left: of three ropes, the first visit converts
// two and the second none.
AwardResult ConvertAlbumDuplicatesReward::Award(IUser& user) const {
  auto result = std::make_unique<Result>();
  for (const std::string& collection : user.Metadata().CollectionAlbums.Get(Album).Collections) {
    for (const std::string& card : user.GetCollection(collection).Description.Items) {
      std::vector<AwardResult> converted = ConverterOf(user, card).ConvertAll(user, card);
      std::ranges::move(converted, std::back_inserter(result->Results));
    }
  }
  return result;
}

void ConvertAlbumDuplicatesReward::DeclareFields(Fields<ConvertAlbumDuplicatesReward> fields) {
  fields("album", &ConvertAlbumDuplicatesReward::Album);
}

AwardResult ConvertCollectionItemDuplicateReward::Award(IUser& user) const {
  AwardResult converted = ConverterOf(user, Item).Convert(user, Item);
  // A null means that there was no duplicate and nothing was taken. The empty reward fills the
  // place, so that the nested result still has an inner one.
  if (!converted) return std::make_unique<Result>(/*success=*/false, Reward::Empty()->Award(user));
  return std::make_unique<Result>(/*success=*/true, std::move(converted));
}

void ConvertCollectionItemDuplicateReward::DeclareFields(Fields<ConvertCollectionItemDuplicateReward> fields) {
  fields("item", &ConvertCollectionItemDuplicateReward::Item);
}

// A card shared by two collections is set to zero twice, which does no more than once.
AwardResult ResetAlbumReward::Award(IUser& user) const {
  const CollectionAlbumDescription& album = user.Metadata().CollectionAlbums.Get(Album);
  for (const std::string& id : album.Collections) {
    CollectionData& collection = user.GetCollection(id);
    collection.RewardClaimed.SetValue(false);
    TakeAllCards(user, collection.Description);
  }
  return std::make_unique<Result>(album);
}

void ResetAlbumReward::DeclareFields(Fields<ResetAlbumReward> fields) {
  fields("album", &ResetAlbumReward::Album);
}

AwardResult ResetCollectionReward::Award(IUser& user) const {
  const CollectionDescription& collection = user.GetCollection(Collection).Description;
  TakeAllCards(user, collection);
  return std::make_unique<Result>(collection);
}

void ResetCollectionReward::DeclareFields(Fields<ResetCollectionReward> fields) {
  fields("collection", &ResetCollectionReward::Collection);
}

}  // namespace Zendrik::Shared
