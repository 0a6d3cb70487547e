#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Prices/Price.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// An action was refused. One of the checks failed, or both.
struct MakeLeft {
  RequirementResult CheckRequirement;
  PriceResult CheckPrice;
};

// An action was made.
struct MakeRight {
  Shared::PayResult PayResult;
  Shared::AwardResult AwardResult;
};

// Right: the action may be made, or has been made and paid out. Left: it was refused, and nothing has changed. Asking
// for the wrong side throws an InvalidCastError.
class ICheckResult {
 public:
  explicit ICheckResult(MakeLeft checks) : _checks(std::move(checks)) {}

  bool IsLeft() const { return _checks.CheckRequirement.IsLeft() || _checks.CheckPrice.IsLeft(); }
  bool IsRight() const { return !IsLeft(); }
  const MakeLeft& AsLeft() const;

 private:
  MakeLeft _checks;
};

class IMakeResult : public ICheckResult {
 public:
  IMakeResult(ICheckResult check, MakeRight made) : ICheckResult(std::move(check)), _made(std::move(made)) {}

  const MakeRight& AsRight() const;
  MakeRight& AsRight();

 private:
  MakeRight _made;
};

// Something that players do. The client makes it at once, and the server again.
struct ActionDescription : Description, IDependentData {
  using Description::Description;

  RequirementPointer Requirement;
  PricePointer Price;
  RewardPointer Reward;

  // The checks have passed, and nothing has changed yet: the moment to tell the server.
  mutable Framework::Event<const ActionDescription&, IUser&> OnCheckedBeforeMake;
  mutable Framework::Event<const ActionDescription&, IUser&> OnMade;

  // The price is checked even when the requirement has failed.
  ICheckResult Check(IUser& user) const;
  // Checks, pays, awards. An error on the way leaves what was changed until then.
  IMakeResult Make(IUser& user) const;
  void CollectInfluences(IUser& user, Influences& influences) const override;

  static void DeclareFields(Fields<ActionDescription> fields);
};

}  // namespace Zendrik::Shared
