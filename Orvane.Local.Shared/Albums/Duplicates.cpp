/*
 * Turns spare copies of cards into rewards in two ways. A converter pays its reward for one
 * duplicate at a time; an exchanger takes a list of duplicates, adds the points in an optional
 * counter, and gives the reward of the chosen grade. Exchange relies on Check for every refusal,
 * and only then spends points, removes cards, gives the reward and raises OnExchange, in that
 * order. Both ways count with DuplicatesCount, which leaves out the copy that the player keeps.
 */
#include "Orvane.Local.Shared/Albums/Duplicates.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

// Returns what is still to be paid. For a price of 10, a counter at 3 drops to 0 and 7 remain due;
// a counter at 12 drops to 2 and nothing remains.
std::int64_t PayWithPoints(ICounterData& counter, std::int64_t due) {
  const std::int64_t available = counter.Amount();
  const std::int64_t spent = std::min(available, due);
  counter.SetAmount(available - spent);
  return due - spent;
}

// If the last card is worth more than needed, the player gets nothing back.
void PayWithDuplicates(IUser& user, const std::vector<std::string>& duplicates, std::int64_t due) {
  for (const std::string& id : duplicates) {
    // Tested before each card, so cards beyond the price stay with the player. With 7 due and
    // ropes worth 4, two ropes go (7, 3, -1) and a third is kept.
    if (due <= 0) return;
    CollectionItemData& card = user.GetCollectionItem(id);
    card.AddCopies(-1);
    due -= card.Description.ExchangePoints;
  }
}

}  // namespace

AwardResult CollectionItemConverterDescription::Convert(IUser& user, std::string_view itemId) const {
  CollectionItemData& card = user.GetCollectionItem(itemId);
  if (card.DuplicatesCount() == 0) return nullptr;

  const Nesting nesting(*this);  // throws an error if the reward converts duplicates again, and so on in a circle
  AwardResult result = ConvertItemReward->Award(user);
  // Comes after the award, so if the nesting check or the reward throws, this line is not reached
  // and the player keeps the card.
  card.AddCopies(-1);
  return result;
}

std::vector<AwardResult> CollectionItemConverterDescription::ConvertAll(IUser& user, std::string_view itemId) const {
  std::vector<AwardResult> results;
  // Counted once before the loop, so duplicates that the rewards themselves add wait for another
  // call. If they become fewer meanwhile, Convert returns null and nothing is added to the list.
  const int duplicates = user.GetCollectionItem(itemId).DuplicatesCount();
  for (int i = 0; i < duplicates; ++i) {
    AwardResult result = Convert(user, itemId);
    if (result) results.push_back(std::move(result));
  }
  return results;
}

void CollectionItemConverterDescription::DeclareFields(Fields<CollectionItemConverterDescription> fields) {
  fields("reward", &CollectionItemConverterDescription::ConvertItemReward);
}

// All three fields may be left out: such a grade costs nothing, gives the empty reward and is open
// to everybody.
void CollectionsExchangerGrade::DeclareFields(Fields<CollectionsExchangerGrade> fields) {
  fields("points", &CollectionsExchangerGrade::Points, 0);
  fields("reward", &CollectionsExchangerGrade::Reward, Reward::Empty());
  fields("requirement", &CollectionsExchangerGrade::Requirement, Requirement::True());
}

auto CollectionsExchangerDescription::GetDuplicates(IUser& user) const -> Duplicates {
  Duplicates duplicates;
  for (const std::string& collection : Collections) {
    for (const std::string& card : user.GetCollection(collection).Description.Items) {
      const auto count = static_cast<std::size_t>(user.GetCollectionItem(card).DuplicatesCount());
      // Adds the id count times, so four ropes give three entries and a single lamp gives none.
      duplicates.insert(duplicates.end(), count, card);
    }
  }
  return duplicates;
}

int CollectionsExchangerDescription::GetExchangePoints(IUser& user) const {
  if (ExchangePointCounter.empty()) return 0;
  return static_cast<int>(user.GetCounter(ExchangePointCounter).Amount());
}

int CollectionsExchangerDescription::GetDuplicatePoints(IUser& user, const Duplicates& duplicates) const {
  int points = GetExchangePoints(user);
  for (const std::string& card : duplicates) points += user.GetCollectionItem(card).Description.ExchangePoints;
  return points;
}

// Looks only at the lists of cards; whether a collection's own requirement is met plays no part.
bool CollectionsExchangerDescription::Accepts(IUser& user, const std::string& itemId) const {
  return std::ranges::any_of(Collections, [&](const std::string& collection) {
    return std::ranges::count(user.GetCollection(collection).Description.Items, itemId) > 0;
  });
}

// Returns whether the player can trade these duplicates for the prize of this grade.
bool CollectionsExchangerDescription::Check(IUser& user, int gradeIndex, const Duplicates& duplicates) const {
  // Must come before Grades is indexed. std::ssize is signed, so the comparison with an int index
  // works as expected.
  if (gradeIndex < 0 || gradeIndex >= std::ssize(Grades)) return false;
  const CollectionsExchangerGrade& grade = Grades[static_cast<std::size_t>(gradeIndex)];
  if (!grade.Requirement->IsMet(user)) return false;

  // A card stands in the list once for each copy.
  std::unordered_map<std::string_view, int> copiesInList;
  for (const std::string& card : duplicates) {
    ++copiesInList[card];
    // The count grows along the list, so the entry that goes beyond the spare copies is the one
    // refused. With four ropes, three entries pass and the fourth fails, which protects the last
    // copy.
    const bool hasAsMany = copiesInList[card] <= user.GetCollectionItem(card).DuplicatesCount();
    if (!hasAsMany || !Accepts(user, card)) return false;
  }
  return GetDuplicatePoints(user, duplicates) >= grade.Points;
}

// A null means that nothing has changed, because Check runs before any payment. Paying comes
// before the reward, so points that the reward adds to the same counter are not spent on this
// trade. Listeners are called last and see the finished state.
AwardResult CollectionsExchangerDescription::Exchange(IUser& user, int gradeIndex, const Duplicates& duplicates) const {
  if (!Check(user, gradeIndex, duplicates)) return nullptr;
  const CollectionsExchangerGrade& grade = Grades[static_cast<std::size_t>(gradeIndex)];

  std::int64_t due = grade.Points;
  if (!ExchangePointCounter.empty()) due = PayWithPoints(user.GetCounter(ExchangePointCounter), due);
  PayWithDuplicates(user, duplicates, due);

  AwardResult result = grade.Reward->Award(user);
  OnExchange.Raise(*this, gradeIndex, duplicates, *result);
  return result;
}

void CollectionsExchangerDescription::CollectInfluences(IUser& user, Influences& influences) const {
  for (const std::string& collection : Collections) user.GetCollection(collection).CollectInfluences(user, influences);
  // The counter matters as much as the cards, since its points alone can pay for a grade.
  if (!ExchangePointCounter.empty()) influences.push_back(&user.GetCounter(ExchangePointCounter));
}

void CollectionsExchangerDescription::DeclareFields(Fields<CollectionsExchangerDescription> fields) {
  fields("collections", &CollectionsExchangerDescription::Collections);
  fields("grades", &CollectionsExchangerDescription::Grades);
  fields("exchange_points_counter", &CollectionsExchangerDescription::ExchangePointCounter, "");
}

}  // namespace Zendrik::Shared
