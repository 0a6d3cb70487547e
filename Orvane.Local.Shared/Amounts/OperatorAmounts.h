#pragma once

#include <algorithm>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

// The first operand of an amount is always evaluated before the second. Each may draw a random number, and client and
// server have to draw them in the same order.
namespace Zendrik::Shared {

struct LongPrimitiveAmount final : WholeAmount {
  explicit LongPrimitiveAmount(std::int64_t value = 0) : Value(value) {}

  std::int64_t Value;

  std::int64_t GetLong(IUser&) const override { return Value; }
  void CollectInfluences(IUser&, Influences&) const override {}
  static void DeclareFields(Fields<LongPrimitiveAmount> fields);
};

struct DoublePrimitiveAmount final : Amount {
  explicit DoublePrimitiveAmount(double value = 0) : Value(value) {}

  double Value;

  bool IsDouble(IUser&) const override { return true; }
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser&) const override { return Value; }
  void CollectInfluences(IUser&, Influences&) const override {}
  static void DeclareFields(Fields<DoublePrimitiveAmount> fields);
};

struct PairAmount : Amount {
  AmountPointer First;
  AmountPointer Second;

  virtual std::int64_t Execute(std::int64_t first, std::int64_t second) const = 0;

  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Amount&)> visit) const override;
  static void DeclareFields(Fields<PairAmount> fields);
};

// Calculates in whole numbers, unless one of the operands may have a fraction.
struct BinaryOperatorAmount : PairAmount {
  bool IsDouble(IUser& user) const override;
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser& user) const override;

  using PairAmount::Execute;
  virtual double Execute(double first, double second) const = 0;
};

struct AddAmount final : BinaryOperatorAmount {
  std::int64_t Execute(std::int64_t first, std::int64_t second) const override { return first + second; }
  double Execute(double first, double second) const override { return first + second; }
};

struct SubAmount final : BinaryOperatorAmount {
  std::int64_t Execute(std::int64_t first, std::int64_t second) const override { return first - second; }
  double Execute(double first, double second) const override { return first - second; }
};

struct MulAmount final : BinaryOperatorAmount {
  std::int64_t Execute(std::int64_t first, std::int64_t second) const override { return first * second; }
  double Execute(double first, double second) const override { return first * second; }
};

// A quotient keeps its fraction: {"div": [7, 2]} is 3.5 for GetDouble, and 3 for GetLong.
struct DivAmount final : BinaryOperatorAmount {
  bool IsDouble(IUser&) const override { return true; }
  std::int64_t Execute(std::int64_t first, std::int64_t second) const override;
  double Execute(double first, double second) const override { return first / second; }
};

struct RemainderAmount final : BinaryOperatorAmount {
  std::int64_t Execute(std::int64_t first, std::int64_t second) const override;
  double Execute(double first, double second) const override;
};

// The base class of MinAmount and MaxAmount. The fraction of each operand is cut off first.
struct WholePairAmount : PairAmount {
  bool IsDouble(IUser&) const override { return false; }
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser& user) const override { return static_cast<double>(GetLong(user)); }
};

struct MinAmount final : WholePairAmount {
  std::int64_t Execute(std::int64_t first, std::int64_t second) const override { return std::min(first, second); }
};

struct MaxAmount final : WholePairAmount {
  std::int64_t Execute(std::int64_t first, std::int64_t second) const override { return std::max(first, second); }
};

struct CeilingAmount final : Amount {
  AmountPointer Amount;

  bool IsDouble(IUser&) const override { return false; }
  std::int64_t GetLong(IUser& user) const override;
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override {
    Amount->CollectInfluences(user, influences);
  }
  void ForEachChild(FunctionRef<void(const Shared::Amount&)> visit) const override { visit(*Amount); }
  static void DeclareFields(Fields<CeilingAmount> fields);
};

// The base class of amounts that stand for one of several others. Each evaluation chooses again.
struct ChoosingAmount : Amount {
  virtual const Amount& GetAmount(IUser& user) const = 0;
  virtual bool IsChoiceDrawn() const = 0;  // whether GetAmount draws random numbers

  bool IsDouble(IUser& user) const override { return GetAmount(user).IsDouble(user); }
  std::int64_t GetLong(IUser& user) const override { return GetAmount(user).GetLong(user); }
  double GetDouble(IUser& user) const override { return GetAmount(user).GetDouble(user); }
  bool IsDrawn() const override { return IsChoiceDrawn() || Amount::IsDrawn(); }
};

// For example, the mine's level selects how much it yields.
struct SelectorAmount final : ChoosingAmount {
  AmountPointer Selector;
  std::vector<AmountPointer> Values;

  // Throws an ArgumentError if there is no value for the index.
  const Amount& GetAmount(IUser& user) const override;
  bool IsChoiceDrawn() const override { return Selector->IsDrawn(); }
  // Observers don't notice when one of the Values changes.
  void CollectInfluences(IUser& user, Influences& influences) const override {
    Selector->CollectInfluences(user, influences);
  }
  void ForEachChild(FunctionRef<void(const Amount&)> visit) const override;
  static void DeclareFields(Fields<SelectorAmount> fields);
};

struct RequirementAmount final : ChoosingAmount {
  RequirementPointer Requirement;
  AmountPointer TrueAmount;
  AmountPointer FalseAmount;

  const Amount& GetAmount(IUser& user) const override { return Requirement->IsMet(user) ? *TrueAmount : *FalseAmount; }
  bool IsChoiceDrawn() const override { return Requirement->IsDrawn(); }
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Amount&)> visit) const override;
  static void DeclareFields(Fields<RequirementAmount> fields);
};

}  // namespace Zendrik::Shared
