#pragma once

#include <cstdint>
#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Influences.h"

// A number that the configuration works out for a player.
//
// Evaluating an amount can draw from a random stream and bring a counter up to date, so client and server must evaluate
// the same amounts equally often and in the same order. C++ leaves the order of operands and arguments open: write one
// evaluation to a statement.
namespace Zendrik::Shared {

struct Amount;

// Code can write amounts as they read: AmountPointer("supply") * 2 + 0.5. A text is the id of a counter.
struct AmountPointer : std::shared_ptr<const Amount> {
  using shared_ptr::shared_ptr;
  AmountPointer(int value) : AmountPointer(std::int64_t{value}) {}
  AmountPointer(std::int64_t value);
  // A whole number when it is within 0.00001 of one.
  AmountPointer(double value);
  AmountPointer(const char* counter);
};

// Of two constants these make a constant.
AmountPointer operator+(const AmountPointer& first, const AmountPointer& second);
AmountPointer operator-(const AmountPointer& first, const AmountPointer& second);
AmountPointer operator*(const AmountPointer& first, const AmountPointer& second);

struct Amount : IDependentData {
  virtual bool IsDouble(IUser& user) const = 0;
  virtual std::int64_t GetLong(IUser& user) const = 0;
  virtual double GetDouble(IUser& user) const = 0;
  // For the searches of Composites.h.
  virtual void ForEachChild(FunctionRef<void(const Amount&)>) const {}

  // Whether it is a constant.
  static bool IsPrimitive(const Amount* amount);
  static void DeclareVariants(Variants<AmountPointer> variants);
};

// The base of amounts that are always whole.
struct WholeAmount : Amount {
  bool IsDouble(IUser&) const override { return false; }
  double GetDouble(IUser& user) const override { return static_cast<double>(GetLong(user)); }
};

}  // namespace Zendrik::Shared
