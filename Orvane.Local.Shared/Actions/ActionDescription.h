#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Prices/Price.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Why an action was refused: at least one of these two checks has failed.
struct MakeLeft {
  RequirementResult CheckRequirement;
  PriceResult CheckPrice;
};

// What an action has done.
struct MakeRight {
  Shared::PayResult PayResult;
  Shared::AwardResult AwardResult;
};

// Whether the player may make an action: IsRight means yes. Otherwise, AsLeft says why.
class ICheckResult {
 public:
  explicit ICheckResult(MakeLeft checks) : _checks(std::move(checks)) {}

  bool IsLeft() const { return _checks.CheckRequirement.IsLeft() || _checks.CheckPrice.IsLeft(); }
  bool IsRight() const { return !IsLeft(); }
  const MakeLeft& AsLeft() const;

 private:
  MakeLeft _checks;
};

// IsRight means that the action was carried out, and AsRight says what it has done. IsLeft means that the action was
// refused, and nothing has changed.
class IMakeResult : public ICheckResult {
 public:
  IMakeResult(ICheckResult check, MakeRight made) : ICheckResult(std::move(check)), _made(std::move(made)) {}

  const MakeRight& AsRight() const;
  MakeRight& AsRight();

 private:
  MakeRight _made;
};

// Something that a player does, such as "dice_roll". The client carries it out at once, and the server later.
struct ActionDescription : Description, IDependentData {
  using Description::Description;

  RequirementPointer Requirement;
  PricePointer Price;
  RewardPointer Reward;

  // Raised when the checks have passed, before anything changes. The client then queues the action for the server.
  mutable Framework::Event<const ActionDescription&, IUser&> OnCheckedBeforeMake;
  mutable Framework::Event<const ActionDescription&, IUser&> OnMade;

  // The price is checked even if the requirement isn't met.
  ICheckResult Check(IUser& user) const;
  // Checks the action and, if it is allowed, takes the price and gives the reward. If an error is thrown in the middle
  // of this, what has changed by then stays changed.
  IMakeResult Make(IUser& user) const;
  void CollectInfluences(IUser& user, Influences& influences) const override;

  static void DeclareFields(Fields<ActionDescription> fields);
};

}  // namespace Zendrik::Shared
