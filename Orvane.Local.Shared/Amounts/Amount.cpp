#include "Orvane.Local.Shared/Amounts/Amount.h"

#include <cmath>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"

namespace Zendrik::Shared {

namespace {

double ConstantAsDouble(const Amount& constant) {
  const auto* whole = dynamic_cast<const LongPrimitiveAmount*>(&constant);
  return whole ? static_cast<double>(whole->Value) : static_cast<const DoublePrimitiveAmount&>(constant).Value;
}

// If both amounts are constants, the result is worked out at once, and is a constant too.
template <class Operator>
AmountPointer CombineAmounts(const AmountPointer& first, const AmountPointer& second) {
  auto operation = std::make_shared<Operator>();
  operation->First = first;
  operation->Second = second;
  const bool areConstants = Amount::IsPrimitive(first.get()) && Amount::IsPrimitive(second.get());
  if (!areConstants) return operation;

  // Doubles can't hold all whole numbers exactly.
  const auto* const firstWhole = dynamic_cast<const LongPrimitiveAmount*>(first.get());
  const auto* const secondWhole = dynamic_cast<const LongPrimitiveAmount*>(second.get());
  if (firstWhole && secondWhole) return operation->Execute(firstWhole->Value, secondWhole->Value);
  return operation->Execute(ConstantAsDouble(*first), ConstantAsDouble(*second));
}

}  // namespace

AmountPointer::AmountPointer(std::int64_t value) : shared_ptr(std::make_shared<LongPrimitiveAmount>(value)) {}

// Makes a constant. Whole numbers get a type of their own, because doubles can't hold all of them exactly.
AmountPointer::AmountPointer(double value) {
  constexpr double tolerance = 0.00001;
  const double nearestWhole = std::nearbyint(value);
  const bool hasFraction = std::abs(value - nearestWhole) > tolerance;
  if (hasFraction) {
    *this = std::make_shared<DoublePrimitiveAmount>(value);
  } else {
    *this = Framework::ToInteger(nearestWhole);  // calls the constructor for whole numbers
  }
}

AmountPointer::AmountPointer(const char* counter) : shared_ptr(std::make_shared<CounterAmount>(counter)) {}

AmountPointer operator+(const AmountPointer& first, const AmountPointer& second) {
  return CombineAmounts<AddAmount>(first, second);
}

AmountPointer operator-(const AmountPointer& first, const AmountPointer& second) {
  return CombineAmounts<SubAmount>(first, second);
}

AmountPointer operator*(const AmountPointer& first, const AmountPointer& second) {
  return CombineAmounts<MulAmount>(first, second);
}

bool Amount::IsDrawn() const {
  bool isDrawn = false;
  ForEachChild([&](const Amount& child) { isDrawn |= child.IsDrawn(); });
  return isDrawn;
}

bool Amount::IsPrimitive(const Amount* amount) {
  return dynamic_cast<const LongPrimitiveAmount*>(amount) || dynamic_cast<const DoublePrimitiveAmount*>(amount);
}

}  // namespace Zendrik::Shared
