/*
 * Checks an action and carries it out: requirement and price first, then the payment, then the
 * reward. Make builds on Check and returns its result together with what was done, so a refusal
 * carries its reasons.
 */
#include "Orvane.Local.Shared/Actions/ActionDescription.h"

#include "Orvane.Local.Shared/Descriptions/Nesting.h"

namespace Zendrik::Shared {

const MakeLeft& ICheckResult::AsLeft() const {
  if (IsRight()) throw Framework::InvalidCastError();
  return _checks;
}

const MakeRight& IMakeResult::AsRight() const {
  if (IsLeft()) throw Framework::InvalidCastError();
  return _made;
}

MakeRight& IMakeResult::AsRight() {
  // Casting const away is allowed because this overload runs only on an object that isn't const.
  return const_cast<MakeRight&>(std::as_const(*this).AsRight());
}

ICheckResult ActionDescription::Check(IUser& user) const {
  MakeLeft checks;
  checks.CheckRequirement = Requirement->Check(user);
  checks.CheckPrice = Price->Check(user);
  return ICheckResult(std::move(checks));
}

IMakeResult ActionDescription::Make(IUser& user) const {
  const Nesting nesting(*this);  // throws an error if the configuration lets actions make each other in a circle

  ICheckResult check = Check(user);
  MakeRight made;  // stays empty if the action is refused
  if (check.IsRight()) {
    OnCheckedBeforeMake.Raise(*this, user);
    made.PayResult = Price->Pay(user);
    // The reward comes after the payment, so amounts that it reads from counters already lack the
    // price.
    made.AwardResult = Reward->Award(user);
    OnMade.Raise(*this, user);
  }
  return {std::move(check), std::move(made)};
}

void ActionDescription::CollectInfluences(IUser& user, Influences& influences) const {
  Requirement->CollectInfluences(user, influences);
  Price->CollectInfluences(user, influences);
  Reward->CollectInfluences(user, influences);
}

void ActionDescription::DeclareFields(Fields<ActionDescription> fields) {
  // The defaults let a configuration leave out any field: an action with none of them is allowed,
  // costs nothing and gives nothing.
  fields("requirement", &ActionDescription::Requirement, Requirement::True());
  fields("price", &ActionDescription::Price, Price::Free());
  fields("reward", &ActionDescription::Reward, Reward::Empty());
}

}  // namespace Zendrik::Shared
