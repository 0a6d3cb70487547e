#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The two uses of spare cards.
namespace Zendrik::Shared {

// Turns duplicates into its reward, one by one.
struct CollectionItemConverterDescription : Description {
  using Description::Description;

  RewardPointer ConvertItemReward;

  // Null when the card has no duplicate.
  AwardResult Convert(IUser& user, std::string_view itemId) const;
  std::vector<AwardResult> ConvertAll(IUser& user, std::string_view itemId) const;

  static void DeclareFields(Fields<CollectionItemConverterDescription> fields);
};

struct CollectionsExchangerGrade {
  std::int32_t Points = 0;  // what it costs
  RewardPointer Reward;
  RequirementPointer Requirement;

  static void DeclareFields(Fields<CollectionsExchangerGrade> fields);
};

// Trades duplicates of the player's choice for the reward of one of its grades.
struct CollectionsExchangerDescription : Description, IDependentData {
  using Description::Description;
  // Ids of cards, one for each copy.
  using Duplicates = std::vector<std::string>;

  std::vector<std::string> Collections;  // whose cards it takes
  std::vector<CollectionsExchangerGrade> Grades;
  std::string ExchangePointCounter;  // if any: points that are spent before any card

  // After an exchange, with the index of its grade.
  mutable Framework::Event<const CollectionsExchangerDescription&, int, const Duplicates&, const IAwardResult&>
      OnExchange;

  // All that the player could give.
  Duplicates GetDuplicates(IUser& user) const;
  int GetExchangePoints(IUser& user) const;
  // What the cards are worth, together with the counter's points.
  int GetDuplicatePoints(IUser& user, const Duplicates& duplicates) const;
  bool Check(IUser& user, int gradeIndex, const Duplicates& duplicates) const;
  // Takes cards from the front of the list until the grade is paid; there is no change. Null when Check refuses.
  AwardResult Exchange(IUser& user, int gradeIndex, const Duplicates& duplicates) const;
  void CollectInfluences(IUser& user, Influences& influences) const override;

  static void DeclareFields(Fields<CollectionsExchangerDescription> fields);

 private:
  bool Accepts(IUser& user, const std::string& itemId) const;
};

}  // namespace Zendrik::Shared
