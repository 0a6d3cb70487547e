#pragma once

#include <cstdint>
#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Influences.h"

// An amount is a number in the configuration that may depend on the player. It is a constant such as 5, a counter such
// as "supply", or is worked out from others: {"mul": ["supply", 2]}.
//
// Evaluating an amount may draw a random number, or let a counter such as energy recover. So client and server must
// evaluate the same amounts, equally often and in the same order. C++ leaves open which operand or argument is
// evaluated first: give each evaluation a statement of its own.
namespace Zendrik::Shared {

struct Amount;

// In code, amounts can be written as formulas, in which a text is the id of a counter:
//
//   AmountPointer doubled = AmountPointer("supply") * 2;
struct AmountPointer : std::shared_ptr<const Amount> {
  using shared_ptr::shared_ptr;
  AmountPointer(int value) : AmountPointer(std::int64_t{value}) {}
  AmountPointer(std::int64_t value);
  // If the value is within 0.00001 of a whole number, the amount becomes that whole number.
  AmountPointer(double value);
  AmountPointer(const char* counter);
};

// If both operands are constants, the result is a constant too: AmountPointer(2) * 3 gives 6.
AmountPointer operator+(const AmountPointer& first, const AmountPointer& second);
AmountPointer operator-(const AmountPointer& first, const AmountPointer& second);
AmountPointer operator*(const AmountPointer& first, const AmountPointer& second);

struct Amount : IDependentData {
  // If the amount may have a fraction, GetDouble returns all of it, and GetLong cuts the fraction off.
  virtual bool IsDouble(IUser& user) const = 0;
  virtual std::int64_t GetLong(IUser& user) const = 0;
  virtual double GetDouble(IUser& user) const = 0;
  // Whether evaluating the amount draws from the player's random numbers. No screen may do that.
  virtual bool IsDrawn() const;
  // Lets code search an amount for parts of a certain kind (Composites.h).
  virtual void ForEachChild(FunctionRef<void(const Amount&)>) const {}

  static bool IsPrimitive(const Amount* amount);  // whether it is a constant
  static void DeclareVariants(Variants<AmountPointer> variants);
};

struct WholeAmount : Amount {
  bool IsDouble(IUser&) const override { return false; }
  double GetDouble(IUser& user) const override { return static_cast<double>(GetLong(user)); }
};

}  // namespace Zendrik::Shared
