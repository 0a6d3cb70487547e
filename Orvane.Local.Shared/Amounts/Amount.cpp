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

template <class Operator>
AmountPointer CombineAmounts(const AmountPointer& first, const AmountPointer& second) {
  auto node = std::make_shared<Operator>();
  node->First = first;
  node->Second = second;
  if (!Amount::IsPrimitive(first.get()) || !Amount::IsPrimitive(second.get())) return node;
  const auto* firstWhole = dynamic_cast<const LongPrimitiveAmount*>(first.get());
  const auto* secondWhole = dynamic_cast<const LongPrimitiveAmount*>(second.get());
  if (firstWhole && secondWhole) return node->Execute(firstWhole->Value, secondWhole->Value);
  return node->Execute(ConstantAsDouble(*first), ConstantAsDouble(*second));
}

}  // namespace

AmountPointer::AmountPointer(std::int64_t value) : shared_ptr(std::make_shared<LongPrimitiveAmount>(value)) {}

AmountPointer::AmountPointer(double value) {
  const double whole = std::nearbyint(value);
  if (std::abs(value - whole) > 0.00001) {
    *this = std::make_shared<DoublePrimitiveAmount>(value);
  } else {
    *this = Framework::ToInteger(whole);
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

bool Amount::IsPrimitive(const Amount* amount) {
  return dynamic_cast<const LongPrimitiveAmount*>(amount) || dynamic_cast<const DoublePrimitiveAmount*>(amount);
}

}  // namespace Zendrik::Shared
