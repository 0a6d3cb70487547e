#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

struct IFrequencyProvider;
using FrequencyPointer = std::shared_ptr<const IFrequencyProvider>;

// How many tiles lie between two of one rule.
struct IFrequencyProvider {
  virtual ~IFrequencyProvider() = default;
  virtual std::int64_t GetValue(IUser& user) const = 0;
  // After the rule has laid a tile.
  virtual void UpdateValue(IUser&) const {}

  static void DeclareVariants(Variants<FrequencyPointer> variants);
};

struct ConstFrequency : IFrequencyProvider {
  std::int64_t Value = 0;

  std::int64_t GetValue(IUser&) const override { return Value; }
  static void DeclareFields(Fields<ConstFrequency> fields);
};

// From Min to below Max. It stays what it is until the stream's seed changes, so give it a stream of its own.
struct RandomFrequency : IFrequencyProvider {
  std::int64_t Min = 0;
  std::int64_t Max = 0;
  std::string Random;

  std::int64_t GetValue(IUser& user) const override;
  void UpdateValue(IUser& user) const override;
  static void DeclareFields(Fields<RandomFrequency> fields);
};

}  // namespace Zendrik::Shared
