#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "Orvane.Framework/Replication/DictionaryData.h"
#include "Orvane.Framework/Replication/ListData.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Framework/Replication/ReferenceMapData.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework::Replication {
namespace {

using testing::ElementsAre;

struct Metal : EnumItem {
  Metal(std::string id, Enum<Metal>& registry) : EnumItem(std::move(id), registry) {}
};
struct Metals : Enum<Metal> {
  const Metal Tin{"tin", *this}, Iron{"iron", *this}, Zinc{"zinc", *this}, Gold{"gold", *this}, Lead{"lead", *this};
};
const Metals metals;

struct Slot : CompositeData {
  ByteData Kind{*this, "kind", 0, 3};
  BoolData IsFull{*this, "is_full"};
};

struct Profile : CompositeData {
  IntData Level{*this, "level", 0, 100};
  StringData Name{*this, "name", 8};
  ListData<BoolData> Flags{*this, "flags", 3};
};

struct Store : CompositeData {
  ReferenceData<Metal> Best{*this, "best", metals};
  DictionaryData<std::int32_t, ShortData> Trends{*this, "trends", 5, {0, 9}, [](int) { return ShortData(-1, 1); }};
  ReferenceMapData<Metal, BoolData> Known{*this, "known", metals, [](const Metal&) { return BoolData(); }};
  ListData<Slot> Slots{*this, "slots", 3};
};

Bytes Image(const IData& data) {
  BinaryWriteStream stream;
  data.WriteBinary(stream);
  return stream.ToArray();
}

bool ReadImage(IData& data, const Bytes& bytes) {
  BinaryReadStream stream(bytes);
  return data.ReadImage(stream);
}

bool ReadDelta(IData& data, const Bytes& bytes) {
  BinaryReadStream stream(bytes);
  return data.ReadDelta(stream);
}

TEST(DataTree, WritesAndReadsImages) {
  Profile profile;
  profile.Level.SetValue(42);
  profile.Name.SetValue("hi");
  profile.Flags.Add().SetValue(true);
  profile.Flags.Add();
  const Bytes profileImage = {0xAA, 0x82, 0x01, 0, 0, 0, 0, 0, 'h', 'i'};
  EXPECT_EQ(Image(profile), profileImage);

  Store store;
  store.Best.SetValue(&metals.Gold);
  store.Trends.Add(9).SetValue(-1);
  store.Trends.Add(2).SetValue(1);
  store.Known[metals.Tin].SetValue(true);
  store.Known[metals.Lead].SetValue(true);
  const Bytes storeImage = {0xA7, 0x44, 0x8C, 0x00};
  EXPECT_EQ(Image(store), storeImage);
  EXPECT_EQ(store.WriteValue().ToString(), R"({"best":"gold","trends":{9:-1,2:1},"known":{"tin":True,"lead":True}})");

  Profile profileCopy;
  Store storeCopy;
  EXPECT_TRUE(ReadImage(profileCopy, profileImage));
  EXPECT_TRUE(ReadImage(storeCopy, storeImage));
  EXPECT_EQ(Image(profileCopy), profileImage);
  EXPECT_EQ(Image(storeCopy), storeImage);
}

TEST(DataTree, AppliesDeltas) {
  Store store;
  store.Trends.Add(9).SetValue(-1);
  store.Trends.Add(2).SetValue(1);
  // Trends: 9 goes, 4 comes with 0. Known: the third is set.
  EXPECT_TRUE(ReadDelta(store, {0x26, 0x43, 0x65, 0x00}));
  EXPECT_EQ(store.WriteValue().ToString(), R"({"trends":{4:null,2:1},"known":{"zinc":True}})");
}

}  // namespace
}  // namespace Framework::Replication
