#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

// The multiplier that the player bets on a roll, which the counter "rate" holds.
namespace Zendrik::Game {

// One level. It is available while the requirement of its action is met.
struct RollBetInfoConfiguration : Engine::DataAsset {
  std::int64_t Value = 1;
  std::string Action;  // sets the rate to it

  const Shared::ActionDescription& GetAction(const Shared::Metadata& metadata) const;
  // "×5"
  std::string Text() const;
  static std::string_view GetRateSymbol() { return "×"; }

  using Self = RollBetInfoConfiguration;
  static constexpr Framework::Members<&Self::Value, &Self::Action> DeclareFields;
};

// At least one, by rising value. A service of the root scope.
struct RollBetInfoConfigurations : Engine::DataAsset {
  std::vector<Engine::Ref<RollBetInfoConfiguration>> Levels;

  static constexpr Framework::Members<&RollBetInfoConfigurations::Levels> DeclareFields;
};

// A service of the session.
class RollBetService {
 public:
  RollBetService(const RollBetInfoConfigurations& bets, Shared::IUser& user) : _levels(bets.Levels), _user(user) {}

  // Sets the next level that can be set, going round.
  void ChangeRateByClick(int lastRateIndex);
  // -1 where no level has that value.
  int FindRateIndex(std::int64_t rateValue) const;
  // Sets the highest level that can be set.
  void DropRate();
  // Nothing happens to a bet that is available.
  void LowerToAvailableRate();
  // The highest level up to that value which is available with all below it; null for none.
  const RollBetInfoConfiguration* TryFindAvailableNearestRate(std::int64_t currentRateValue) const;
  // The highest available level, or else the first.
  const RollBetInfoConfiguration& GetPossibleMaxRate() const;
  // Null outside the list.
  const RollBetInfoConfiguration* GetBetConfiguration(int index) const;

 private:
  bool IsAvailable(const RollBetInfoConfiguration& level) const;
  bool TrySet(const RollBetInfoConfiguration& level);

  const std::vector<Engine::Ref<RollBetInfoConfiguration>>& _levels;
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
