#pragma once

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A player's counter of any kind, as a whole number.
struct ICounterData : IData {
  static std::unique_ptr<ICounterData> CreateData(IUser& user, const CounterDescription& description);

  const CounterDescription& Description;

  // Reading a counter that changes with time brings it up to date, which is a change of the state.
  virtual std::int64_t Amount() = 0;
  // Within the limits of the description; a minimum above the maximum throws an ArgumentError.
  virtual void SetAmount(std::int64_t value) = 0;
  // Reads, then sets.
  void Add(std::int64_t amount) { SetAmount(Amount() + amount); }
  // Whether it is a DoubleCounterData.
  virtual bool IsDouble() const { return false; }
  virtual double DoubleAmount() { return static_cast<double>(Amount()); }
  virtual std::string ToString();

  void WriteBinary(Framework::BinaryWriteStream& stream) const override { Stored().WriteBinary(stream); }
  Framework::IValue WriteValue() const override;
  bool TryReadBinary(Framework::BinaryReadStream& stream, BinaryForm form) override {
    return Stored().TryReadBinary(stream, form);
  }
  bool TryReadValue(const Framework::IValue& value) override { return Stored().TryReadValue(value); }
  void Observe(DataObserver& observer) override { Stored().Observe(observer); }

 protected:
  ICounterData(IUser& user, const CounterDescription& description) : Description(description), _user(user) {}
  void StoreClamped(LongData& leaf, std::int64_t value);

  IUser& _user;

 private:
  // The leaf or record that the counter is in the state.
  virtual IData& Stored() const = 0;
};

struct LongCounterData final : ICounterData {
  LongCounterData(IUser& user, const CounterDescription& description);

  std::int64_t Amount() override { return _amount.Value(); }
  void SetAmount(std::int64_t value) override { StoreClamped(_amount, value); }

 private:
  IData& Stored() const override { return _amount; }
  mutable LongData _amount;
};

// Set by 1, cleared by any other number.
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
  // Unlike SetDoubleAmount, this ignores the limits.
  void SetAmount(std::int64_t value) override;
  bool IsDouble() const override { return true; }
  double DoubleAmount() override { return _amount.Value(); }
  void SetDoubleAmount(double value);
  std::string ToString() override;

 private:
  IData& Stored() const override { return _amount; }
  mutable DoubleData _amount;
};

// Changes with the player's time. Nothing ticks it: it catches up by whole periods when it is read.
struct CompositeCounterData : ICounterData {
  // When the running period began.
  LongData& Ts() const { return _record.Ts; }

 protected:
  CompositeCounterData(IUser& user, const CounterDescription& description);
  // Moves Ts on by the whole periods that have passed, and tells how many.
  std::int64_t PassPeriods(std::int64_t period);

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
  // Starts the period anew.
  void SetAmount(std::int64_t value) override;
};

}  // namespace Zendrik::Shared
