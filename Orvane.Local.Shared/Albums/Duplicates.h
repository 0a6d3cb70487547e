#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The two ways to get something for duplicates. A converter turns each duplicate into the same small reward. An
// exchanger takes several at once, and gives something greater for them.
namespace Zendrik::Shared {

// For example, the converter of epic cards gives 8 points for each duplicate.
struct CollectionItemConverterDescription : Description {
  using Description::Description;

  RewardPointer ConvertItemReward;

  // Converts one duplicate of the card. Returns null if the player has none.
  AwardResult Convert(IUser& user, std::string_view itemId) const;
  std::vector<AwardResult> ConvertAll(IUser& user, std::string_view itemId) const;

  static void DeclareFields(Fields<CollectionItemConverterDescription> fields);
};

// One of the prizes for which duplicates can be traded.
struct CollectionsExchangerGrade {
  std::int32_t Points = 0;  // the price of this grade; each duplicate is worth its ExchangePoints
  RewardPointer Reward;
  RequirementPointer Requirement;

  static void DeclareFields(Fields<CollectionsExchangerGrade> fields);
};

// Trades duplicates for a box with prizes, the "lunch box". There are several grades of boxes: the more a box costs,
// the more it contains. The player chooses the grade and the duplicates.
struct CollectionsExchangerDescription : Description, IDependentData {
  using Description::Description;
  // The ids of the cards that the player gives away. Three copies of a card are three entries.
  using Duplicates = std::vector<std::string>;

  std::vector<std::string> Collections;  // only cards of these collections are accepted
  std::vector<CollectionsExchangerGrade> Grades;
  // The id of a counter, or empty. A trade first spends the points in it, and pays only the rest with cards.
  std::string ExchangePointCounter;

  // Raised after an exchange, with the index of its grade. The client then tells the server.
  mutable Framework::Event<const CollectionsExchangerDescription&, int, const Duplicates&, const IAwardResult&>
      OnExchange;

  Duplicates GetDuplicates(IUser& user) const;
  // The points that the player has already, before trading any card.
  int GetExchangePoints(IUser& user) const;
  // The points that the player has already, and those that these cards are worth.
  int GetDuplicatePoints(IUser& user, const Duplicates& duplicates) const;
  bool Check(IUser& user, int gradeIndex, const Duplicates& duplicates) const;
  // The player pays with the points that they have already, and then with cards from the front of the list. If the last
  // card is worth more than needed, the rest is lost. Returns null if Check refuses the trade.
  AwardResult Exchange(IUser& user, int gradeIndex, const Duplicates& duplicates) const;
  void CollectInfluences(IUser& user, Influences& influences) const override;

  static void DeclareFields(Fields<CollectionsExchangerDescription> fields);

 private:
  bool Accepts(IUser& user, const std::string& itemId) const;
};

}  // namespace Zendrik::Shared
