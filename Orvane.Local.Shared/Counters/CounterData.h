#pragma once

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// The value of one of the player's counters. Every kind of counter can be read and set as a whole number.
struct ICounterData : IData {
  // The type of the record depends on the kind of counter: for energy, it is a RecoveryCounterData.
  static std::unique_ptr<ICounterData> CreateData(IUser& user, const CounterDescription& description);

  const CounterDescription& Description;

  // A counter that changes with time, such as energy, is only brought up to date here: this stores what it has gained
  // since the last call. So even reading a counter can change the player's state.
  virtual std::int64_t Amount() = 0;
  // Stores the value, or the nearer limit if it isn't between MinValue and MaxValue. Throws an ArgumentError if
  // MinValue is above MaxValue.
  virtual void SetAmount(std::int64_t value) = 0;
  void Add(std::int64_t amount) { SetAmount(Amount() + amount); }  // may be negative
  // If the counter can have a fraction, this object is a DoubleCounterData.
  virtual bool IsDouble() const { return false; }
  virtual double DoubleAmount() { return static_cast<double>(Amount()); }
  virtual std::string ToString();

  void WriteBinary(Framework::BinaryWriteStream& stream) const override { Stored().WriteBinary(stream); }
  Framework::IValue WriteValue() const override;
  bool TryReadBinary(Framework::BinaryReadStream& stream, BinaryForm form) override {
    return Stored().TryReadBinary(stream, form);
  }
  // The counter keeps its amount if an update has changed its kind, such as energy that no longer recovers.
  bool TryReadValue(const Framework::IValue& value) override;
  void Observe(DataObserver& observer) override { Stored().Observe(observer); }

 protected:
  ICounterData(IUser& user, const CounterDescription& description) : Description(description), _user(user) {}
  // Keeps the value between MinValue and MaxValue.
  void StoreClamped(LongData& leaf, std::int64_t value);
  void CutToFixedLimits(LongData& leaf);

  IUser& _user;

 private:
  virtual IData& Stored() const = 0;  // the part of the player's state that holds the value
};

struct LongCounterData final : ICounterData {
  LongCounterData(IUser& user, const CounterDescription& description);

  std::int64_t Amount() override { return _amount.Value(); }
  void SetAmount(std::int64_t value) override { StoreClamped(_amount, value); }
  bool TryReadValue(const Framework::IValue& value) override;

 private:
  IData& Stored() const override { return _amount; }
  mutable LongData _amount;
};

// SetAmount(1) sets the value to 1, and any other number to 0.
struct BoolCounterData final : ICounterData {
  BoolCounterData(IUser& user, const CounterDescription& description);

  std::int64_t Amount() override { return _flag.Value(); }
  void SetAmount(std::int64_t value) override;
  std::string ToString() override { return _flag.Value() ? "True" : "False"; }

 private:
  IData& Stored() const override { return _flag; }
  mutable BoolData _flag;
};

struct DoubleCounterData final : ICounterData {
  DoubleCounterData(IUser& user, const CounterDescription& description);

  std::int64_t Amount() override;
  // Stores the value even if it isn't between MinValue and MaxValue. SetDoubleAmount keeps to these limits.
  void SetAmount(std::int64_t value) override;
  bool IsDouble() const override { return true; }
  double DoubleAmount() override { return _amount.Value(); }
  void SetDoubleAmount(double value);
  std::string ToString() override;

 private:
  IData& Stored() const override { return _amount; }
  mutable DoubleData _amount;
};

// The base class of counters that change with time, such as energy. They aren't updated regularly, but only when
// somebody reads them. The counter then gains or loses what is due for all periods that have passed since it was last
// read.
struct CompositeCounterData : ICounterData {
  // The time at which the current period began.
  LongData& Ts() const { return _record.Ts; }
  bool TryReadValue(const Framework::IValue& value) override;

 protected:
  CompositeCounterData(IUser& user, const CounterDescription& description);
  std::int64_t TakePassedPeriods(std::int64_t period);

  struct Record : CompositeData {
    explicit Record(std::int64_t start) : Amount(*this, "amount", MinLong, MaxLong, start) {}
    LongData Amount;
    LongData Ts{*this, "ts", 0, MaxLong};
  };
  mutable Record _record;

 private:
  IData& Stored() const override { return _record; }
};

struct RecoveryCounterData final : CompositeCounterData {
  RecoveryCounterData(IUser& user, const RecoveryCounterDescription& description)
      : CompositeCounterData(user, description), Description(description) {}

  const RecoveryCounterDescription& Description;

  std::int64_t MaxRecoveryAmount() const { return Description.MaxRecoveryAmount->GetLong(_user); }
  std::int64_t RecoveryMs() const { return Description.RecoveryMs->GetLong(_user); }
  std::int64_t RecoveryAmount() const { return Description.RecoveryAmount->GetLong(_user); }

  std::int64_t Amount() override;
  void SetAmount(std::int64_t value) override;
};

struct DecayCounterData final : CompositeCounterData {
  DecayCounterData(IUser& user, const DecayCounterDescription& description)
      : CompositeCounterData(user, description), Description(description) {}

  const DecayCounterDescription& Description;

  std::int64_t DecayMs() const { return Description.DecayMs->GetLong(_user); }
  std::int64_t DecayAmount() const { return Description.DecayAmount->GetLong(_user); }

  std::int64_t Amount() override;
  // Begins a new period, so that the next loss comes after a full DecayMs.
  void SetAmount(std::int64_t value) override;
};

}  // namespace Zendrik::Shared
