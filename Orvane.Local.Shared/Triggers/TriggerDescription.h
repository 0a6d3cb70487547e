#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

struct TriggerDescription;
using TriggerPointer = std::shared_ptr<const TriggerDescription>;

// Says when something happens for a player: when a quest starts or ends, when a milestone is reached.
struct TriggerDescription {
  virtual ~TriggerDescription() = default;
  // The record that follows the condition for this player, to be made a child of its owner's.
  virtual std::unique_ptr<TriggerData> Build(IUser& user) const = 0;

  static const TriggerPointer& Never();
  static const TriggerPointer& Instant();
  static void DeclareVariants(Variants<TriggerPointer> variants);
};

}  // namespace Zendrik::Shared
