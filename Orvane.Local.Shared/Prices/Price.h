#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Influences.h"
#include "Orvane.Local.Shared/Descriptions/Results.h"

// Prices say what an action costs. For example, {"counter": ["energy", 5]} takes 5 energy.
namespace Zendrik::Shared {

struct Price;
class StateObserver;
using PricePointer = std::shared_ptr<const Price>;

// Says why the player can't pay.
struct ICheckPriceLeft {
  virtual ~ICheckPriceLeft() = default;
};
using PriceResult = CheckResult<ICheckPriceLeft>;

// Says what the player has paid.
struct IPayResult;
using PayResult = std::unique_ptr<const IPayResult>;
struct IPayResult {
  virtual ~IPayResult() = default;
  // Lets code search a result for parts of a certain kind (Composites.h).
  virtual void ForEachChild(FunctionRef<void(const IPayResult&)>) const {}

  static void DeclareVariants(Variants<PayResult> variants);
};

struct Price : IDependentData {
  virtual PriceResult Check(IUser& user) const = 0;
  // Call Check first, because Pay doesn't check whether the player has enough.
  virtual PayResult Pay(IUser& user) const = 0;
  // The observer reports when the player becomes able or unable to pay. The caller has to activate it.
  virtual std::unique_ptr<StateObserver> Observe(IUser& user) const;
  // Lets code search a price for parts of a certain kind (Composites.h).
  virtual void ForEachChild(FunctionRef<void(const Price&)>) const {}

  static const PricePointer& Free();
  static void DeclareVariants(Variants<PricePointer> variants);
};

}  // namespace Zendrik::Shared
