#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

struct IFrequencyProvider;
using FrequencyPointer = std::shared_ptr<const IFrequencyProvider>;

// Says how often a rule may choose a tile. For example, 7 means every seventh tile.
struct IFrequencyProvider {
  virtual ~IFrequencyProvider() = default;
  virtual std::int64_t GetValue(IUser& user) const = 0;
  // Called after the rule has chosen a tile, so that the next value can be another one.
  virtual void UpdateValue(IUser&) const {}

  static void DeclareVariants(Variants<FrequencyPointer> variants);
};

struct ConstFrequency : IFrequencyProvider {
  std::int64_t Value = 0;

  std::int64_t GetValue(IUser&) const override { return Value; }
  static void DeclareFields(Fields<ConstFrequency> fields);
};

// A random number from Min to Max - 1. It stays the same until UpdateValue changes the seed of the random stream. So
// nothing else should use this stream.
struct RandomFrequency : IFrequencyProvider {
  std::int64_t Min = 0;
  std::int64_t Max = 0;
  std::string Random;

  std::int64_t GetValue(IUser& user) const override;
  void UpdateValue(IUser& user) const override;
  static void DeclareFields(Fields<RandomFrequency> fields);
};

}  // namespace Zendrik::Shared
