#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Influences.h"
#include "Orvane.Local.Shared/Descriptions/Results.h"

// What an action costs.
namespace Zendrik::Shared {

struct Price;
class StateObserver;
using PricePointer = std::shared_ptr<const Price>;

// Why a player can't pay.
struct ICheckPriceLeft {
  virtual ~ICheckPriceLeft() = default;
};
using PriceResult = CheckResult<ICheckPriceLeft>;

// What was taken.
struct IPayResult;
using PayResult = std::unique_ptr<const IPayResult>;
struct IPayResult {
  virtual ~IPayResult() = default;
  // For the searches of Composites.h.
  virtual void ForEachChild(FunctionRef<void(const IPayResult&)>) const {}

  static void DeclareVariants(Variants<PayResult> variants);
};

struct Price : IDependentData {
  virtual PriceResult Check(IUser& user) const = 0;
  // Takes the cost without checking again.
  virtual PayResult Pay(IUser& user) const = 0;
  // Follows whether the player can pay. Not yet active.
  virtual std::unique_ptr<StateObserver> Observe(IUser& user) const;
  // For the searches of Composites.h.
  virtual void ForEachChild(FunctionRef<void(const Price&)>) const {}

  static const PricePointer& Free();
  static void DeclareVariants(Variants<PricePointer> variants);
};

}  // namespace Zendrik::Shared
