/*
 * Ties chance cards to the configuration: one requirement asks whether a card is active, and the
 * rewards deal or close it, choose an answer, make a pick and pay it out. Each finds the player's
 * ChanceCardData by id, lets that record do the work, and wraps the outcome in a result. A play
 * runs from dealing through choosing or picking to grabbing; grabbing leaves the card active, so
 * closing it takes a SetChanceCardActivityReward with State false.
 */
#include "Orvane.Local.Shared/ChanceCards/ChanceCardRewards.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardsHelper.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult ChanceCardActivityRequirement::Check(IUser& user) const {
  const ChanceCardData& card = user.GetChanceCard(ChanceId);
  if (card.IsActive.Value()) return {};
  return std::make_unique<CheckLeft>(card.Description);
}

void ChanceCardActivityRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetChanceCard(ChanceId));
}

void ChanceCardActivityRequirement::DeclareFields(Fields<ChanceCardActivityRequirement> fields) {
  fields("chance_id", &ChanceCardActivityRequirement::ChanceId);
}

AwardResult SetChanceCardActivityReward::Award(IUser& user) const {
  const std::int64_t index = ChanceIndex->GetLong(user);
  // The check comes before the cast and the lookup, so a bad number changes nothing. With 33
  // cards, 32 is the last valid index.
  if (index < 0 || index >= std::ssize(ChanceCardsHelper::ALL_CARDS)) {
    throw Framework::IndexError(fmt::format("There is no chance card number {}", index));
  }

  ChanceCardData& card = user.GetChanceCard(ChanceCardsHelper::ALL_CARDS[static_cast<std::size_t>(index)]);
  if (State) {
    card.Activate(user);
  } else {
    card.Deactivate();
  }
  return std::make_unique<Result>(card.Description, State);
}

void SetChanceCardActivityReward::DeclareFields(Fields<SetChanceCardActivityReward> fields) {
  fields("chance_id", &SetChanceCardActivityReward::ChanceIndex);
  fields("state", &SetChanceCardActivityReward::State, false);
}

AwardResult SelectChoiceCardReward::Award(IUser& user) const {
  // Select checks the option before it stores it, so an unknown option leaves the earlier answer
  // in place.
  user.GetChanceCard<ChoiceChanceCardData>(ChanceId).Select(Option);
  return std::make_unique<Result>(ChanceId, Option);
}

void SelectChoiceCardReward::DeclareFields(Fields<SelectChoiceCardReward> fields) {
  fields("chance_id", &SelectChoiceCardReward::ChanceId);
  fields("option", &SelectChoiceCardReward::Option, 0);
}

AwardResult CumulativeChoiceCardMakeSelectionReward::Award(IUser& user) const {
  auto& card = user.GetChanceCard<CumulativeChoiceChanceCardData>(ChanceId);
  const RewardPointer prize = card.MakeSelection(user);
  // Null means a losing pick: by now MakeSelection has already emptied the stash.
  if (!prize) return std::make_unique<FailureResult>(card.Description);
  return std::make_unique<SuccessResult>(card.Description, prize);
}

void CumulativeChoiceCardMakeSelectionReward::DeclareFields(Fields<CumulativeChoiceCardMakeSelectionReward> fields) {
  fields("chance_id", &CumulativeChoiceCardMakeSelectionReward::ChanceId);
}

void GrabChanceCardReward::Result::ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const {
  // Passes on the award inside the grab result, so that a visitor also reaches what the card paid
  // out.
  visit(*ChanceCardGrabAwardResult->AwardResult);
}

AwardResult GrabChanceCardReward::Award(IUser& user) const {
  ChanceCardData& card = user.GetChanceCard(ChanceId);
  // This must stay alive while GrabReward runs, because the card's reward is awarded in there.
  const Nesting nesting(card.Description);  // throws an error if the card's reward leads to the same card in a circle
  return std::make_unique<Result>(ChanceId, card.GrabReward(user));
}

void GrabChanceCardReward::DeclareFields(Fields<GrabChanceCardReward> fields) {
  fields("chance_id", &GrabChanceCardReward::ChanceId);
}

}  // namespace Zendrik::Shared
