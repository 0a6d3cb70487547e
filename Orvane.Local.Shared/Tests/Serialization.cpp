#include <gmock/gmock.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/Records.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"
#include "Orvane.Local.Shared/Serialization/BinarySerializer.h"

namespace Zendrik::Shared::Serialization {
namespace {

using namespace Framework;
using Descriptions::Description;
using Descriptions::DescriptionEntry;
using Replication::Enum;

struct Amount {
  virtual ~Amount() = default;
  static void DeclareVariants(Variants<std::shared_ptr<const Amount>> variants);
};
using AmountPointer = std::shared_ptr<const Amount>;

struct LongAmount : Amount {
  std::int64_t Value = 0;
  static void DeclareFields(Fields<LongAmount> fields) { fields("value", &LongAmount::Value, 0); }
};
struct AddAmount : Amount {
  AmountPointer First;
  AmountPointer Second;
  static void DeclareFields(Fields<AddAmount> fields) {
    fields("first", &AddAmount::First);
    fields("second", &AddAmount::Second);
  }
};
void Amount::DeclareVariants(Variants<AmountPointer> variants) {
  variants.Add<AddAmount>("add");
  variants.Add<LongAmount>("long");
}

struct Counter : Description {
  using Description::Description;
  AmountPointer Limit;
  static void DeclareFields(Fields<Counter> fields) { fields("limit", &Counter::Limit); }
  static void DeclareVariants(Variants<DescriptionEntry<Counter>> variants);
};
struct RecoveryCounter : Counter {
  using Counter::Counter;
  std::int32_t RecoveryMs = 0;
  static void DeclareFields(Fields<RecoveryCounter> fields) {
    Counter::DeclareFields(fields);
    fields("recovery_ms", &RecoveryCounter::RecoveryMs, 1000);
  }
};
void Counter::DeclareVariants(Variants<DescriptionEntry<Counter>> variants) {
  variants.Add<RecoveryCounter>("recovery");
  variants.Add<Counter>("default");
}

struct Configuration {
  Descriptions::Descriptions<Counter> Counters;
  static void DeclareFields(Fields<Configuration> fields) { fields("counters", &Configuration::Counters); }
};

TEST(Serialization, X) {
  Configuration c;
  auto amount = std::make_shared<LongAmount>();
  amount->Value = 5;
  c.Counters.Add<RecoveryCounter>("energy").Limit = amount;
  c.Counters.Add<Counter>("coins").Limit = amount;
  BinaryWriteStream out;
  Serialize(out, c);
  const Bytes bytes = out.ToArray();
  BinaryReadStream in(bytes);
  Configuration d;
  EXPECT_TRUE(TryDeserialize(in, d));
  EXPECT_EQ(Print(d), "");
}

}  // namespace
}  // namespace Zendrik::Shared::Serialization
