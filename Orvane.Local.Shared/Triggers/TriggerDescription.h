#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

struct TriggerDescription;
using TriggerPointer = std::shared_ptr<const TriggerDescription>;

// A trigger says when something happens by itself. For example, a quest is completed when its trigger fires:
// {"have_amount": ["buildings_upgraded", 5]}.
struct TriggerDescription {
  virtual ~TriggerDescription() = default;
  // The returned object contains a part of the player's state, to which the caller has to add it.
  virtual std::unique_ptr<TriggerData> Build(IUser& user) const = 0;

  static const TriggerPointer& Never();
  static const TriggerPointer& Instant();
  static void DeclareVariants(Variants<TriggerPointer> variants);
};

}  // namespace Zendrik::Shared
