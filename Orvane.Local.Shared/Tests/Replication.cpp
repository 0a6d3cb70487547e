/*
 * Checks how replicated data looks in its binary image, its open value and the text of that value.
 * The tests write data that they build and compare it with literals, and two of them read it back
 * into fresh objects. Bad input makes a read return false, while asking for a record of an unknown
 * kind throws.
 */
#include <gtest/gtest.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Replication/CompositeDataContainer.h"
#include "Orvane.Local.Shared/Replication/NullableBoolData.h"
#include "Orvane.Local.Shared/Replication/OrderedValue.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {
namespace {

using Framework::BinaryReadStream;
using Framework::BinaryWriteStream;
using Framework::Bytes;

bool ReadImage(IData& data, const Bytes& bytes) {
  BinaryReadStream stream(bytes);
  return data.ReadImage(stream);
}

struct World : CompositeData {
  DictionaryData<std::string, IntData> Words{*this, "words", 9, {9}, [](std::string_view) { return IntData(0, 9); }};
  ListData<DictionaryData<std::int32_t, IntData>> Numbers{
      *this, "numbers", 9,
      [] { return DictionaryData<std::int32_t, IntData>(9, {-9, 9}, [](std::int32_t) { return IntData(0, 9); }); }};
  Child<NullableBoolData> IsWon{*this, "is_won"};
  BoolData IsOver{*this, "is_over"};
};

TEST(OrderedValue, SortsDictionariesByTheirKeys) {
  World world;
  EXPECT_EQ(WriteOrderedValue(world).ToString(), "null");
  // Text keys are not sorted by their bytes, which would put "B" before "a": digits come first,
  // then letters with "b" before "B", and "b_2" stands before "b-2" and "b2".
  for (const char* word : {"b2", "B", "b_2", "b", "a", "\u00e4", "b-2", "10", "9"}) world.Words.Add(word).SetValue(1);
  world.Numbers.Add();
  auto& numbers = world.Numbers.Add();
  // The comparison gives 1 for key 2 and 0 for the others, whose keys stay with null. Integer keys
  // sort by value: -9, 2, 3.
  for (const int number : {3, -9, 2}) numbers.Add(number).SetValue(number == 2);
  // False differs from missing here, so is_won is printed while the untouched is_over is left out.
  world.IsWon.SetValue(false);
  EXPECT_EQ(WriteOrderedValue(world).ToString(),
            "{\"words\":{\"10\":1,\"9\":1,\"a\":1,\"b\":1,\"B\":1,\"b_2\":1,\"b-2\":1,\"b2\":1,\"\u00e4\":1},"
            "\"numbers\":[null,{-9:null,2:1,3:null}],\"is_won\":False}");
}

TEST(NullableBoolData, IsTrueFalseOrMissing) {
  NullableBoolData data;
  // The lowest bit tells whether there is a value and the next one holds it: 3 is true, 1 is
  // false, 0 is none.
  for (const auto& [value, image, text] :
       {std::tuple(std::optional(true), Bytes{3}, "True"), std::tuple(std::optional(false), Bytes{1}, "False"),
        std::tuple(std::optional<bool>(), Bytes{0}, "null")}) {
    data.SetValue(value);
    BinaryWriteStream stream;
    data.WriteBinary(stream);
    EXPECT_EQ(stream.ToArray(), image);
    const Framework::IValue open = data.WriteValue();
    EXPECT_EQ(open.ToString(), text);

    NullableBoolData fromImage, fromValue;
    EXPECT_TRUE(ReadImage(fromImage, image) && fromValue.ReadValue(open));
    EXPECT_EQ(fromImage.Value(), value);
    EXPECT_EQ(fromValue.Value(), value);
  }

  // A value is set and then a listener attached, because a failed read must neither change the
  // value nor raise Changed.
  data.SetValue(true);
  const Framework::Listener fail(data.Changed, [] { ADD_FAILURE(); });
  EXPECT_FALSE(ReadImage(data, {}));
  EXPECT_FALSE(data.ReadValue(Framework::ListValue({})));
  EXPECT_EQ(data.Value(), true);
}

struct ShapeData : CompositeData {
  IntData Size{*this, "size", 0, 7};
};
struct CircleData : ShapeData {};
struct SquareData : ShapeData {
  BoolData IsTilted{*this, "is_tilted"};
};
using ShapeContainer = CompositeDataContainer<ShapeData, CircleData, SquareData>;

TEST(CompositeDataContainer, HoldsARecordOfTheKindThatItIsSent) {
  ShapeContainer square;
  // Type is the position in the container's list, 0 for CircleData and 1 for SquareData, and
  // decides which record Data() gives.
  square.Type.SetValue(1);
  dynamic_cast<SquareData&>(square.Data()).IsTilted.SetValue(true);
  BinaryWriteStream stream;
  square.WriteBinary(stream);
  const Bytes image = {1, 0, 0, 0, 4};
  EXPECT_EQ(stream.ToArray(), image);

  ShapeContainer fromImage, fromValue;
  EXPECT_TRUE(ReadImage(fromImage, image) && fromValue.ReadValue(square.WriteValue()));
  EXPECT_EQ(fromImage.WriteValue().ToString(), R"({"type":1,"data":{"is_tilted":True}})");
  EXPECT_EQ(fromValue.WriteValue().ToString(), R"({"type":1,"data":{"is_tilted":True}})");

  // The record that is there stays.
  square.Type.SetValue(0);
  EXPECT_TRUE(dynamic_cast<SquareData*>(&square.Data()));

  ShapeContainer unknown;
  // Type 2 is one past the last record, so both reads refuse it. There is then no record, and
  // asking for it or writing it throws.
  EXPECT_FALSE(ReadImage(unknown, {2, 0, 0, 0, 4}));
  EXPECT_FALSE(unknown.ReadValue(Framework::DictionaryValue({{"type", Framework::IntValue(2)}})));
  EXPECT_THROW(unknown.Data(), Framework::IndexError);
  EXPECT_THROW(unknown.WriteValue(), Framework::IndexError);
}

}  // namespace
}  // namespace Zendrik::Shared
