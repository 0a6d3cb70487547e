#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

// The player's bet, such as ×5, multiplies what a roll costs and what it gives. The counter "rate" holds the present
// bet.
namespace Zendrik::Game {

// A bet is available while the requirement of its action is met.
struct RollBetInfoConfiguration : Engine::DataAsset {
  std::int64_t Value = 1;
  std::string Action;  // the id of the action that sets the counter "rate" to Value

  const Shared::ActionDescription& GetAction(const Shared::Metadata& metadata) const;
  std::string Text() const;  // such as "×5"
  static std::string_view GetRateSymbol() { return "×"; }

  using Self = RollBetInfoConfiguration;
  static constexpr Framework::Members<&Self::Value, &Self::Action> DeclareFields;
};

// All bets that the game offers, from the lowest to the highest. There is at least one.
struct RollBetInfoConfigurations : Engine::DataAsset {
  std::vector<Engine::Ref<RollBetInfoConfiguration>> Levels;

  static constexpr Framework::Members<&RollBetInfoConfigurations::Levels> DeclareFields;
};

class RollBetService {
 public:
  RollBetService(const RollBetInfoConfigurations& bets, Shared::IUser& user);

  // Sets the next available bet after the one with this index. After the highest bet comes the lowest.
  void ChangeRateByClick(int lastRateIndex);
  // Returns -1 if there is no such bet.
  int FindRateIndex(std::int64_t rateValue) const;
  // Sets the highest available bet. Call this when the player's bet has become too high.
  void DropRate();
  void LowerToAvailableRate();
  // Returns the highest available bet that isn't above this value, or null if there is none.
  const RollBetInfoConfiguration* TryFindAvailableNearestRate(std::int64_t currentRateValue) const;
  // Returns the highest available bet, or the lowest bet if none is available.
  const RollBetInfoConfiguration& GetPossibleMaxRate() const;
  const RollBetInfoConfiguration* GetBetConfiguration(int index) const;

 private:
  bool IsAvailable(const RollBetInfoConfiguration& level) const;
  bool TrySet(const RollBetInfoConfiguration& level);

  Shared::IUser& _user;
  std::vector<Engine::Ref<RollBetInfoConfiguration>> _levels;
};

}  // namespace Zendrik::Game
