/*
 * Checks the behaviour of IValue: conversion between scalars and texts, lookup in lists, maps and
 * dictionaries, printing, listing by places, and lifetime. Tables of cases carry most of it, with
 * a loop that applies the same checks to each row. Many conversions come in two forms, and both
 * are tested: TryAs reports a failure by its result, As by throwing an error.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <optional>

#include "Orvane.Framework/Values/Places.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework {
namespace {

// Three items, an odd number on purpose: read as pairs, the last one is left over.
const IValue Chain = ListValue({StringValue("level"), IntValue(7), StringValue("odd")});

TEST(Value, ConvertsBetweenScalarsAndTexts) {
  // The results expected for one value. nullopt means that the conversion has to fail.
  struct Case {
    IValue Value;
    std::optional<bool> Bool;
    std::optional<std::uint8_t> Byte;
    std::optional<std::int16_t> Short;
    std::optional<std::int32_t> Int;
    std::optional<std::int64_t> Long;
    std::optional<double> Double;
    std::optional<std::string> String;
  };
  // The smallest double above zero. As a truth value it counts as false, while 1e-300 counts as
  // true.
  constexpr double tiny = std::numeric_limits<double>::denorm_min();
  const auto none = std::nullopt;
  // Numbers are cut to the size of the target: 300 as a byte is 300 - 256 = 44, and -3.7 loses its
  // fraction and becomes 256 - 3 = 253. Texts aren't cut, so "+300" is no byte at all.
  // "9223372036854775808" is one more than the largest 64-bit integer, so it can be read only as a
  // double.
  const Case cases[] = {
      {BoolValue(true), true, 1, 1, 1, 1, 1.0, "True"},
      {ByteValue(200), true, 200, 200, 200, 200, 200.0, "200"},
      {IntValue(-1), true, 255, -1, -1, -1, -1.0, "-1"},
      {IntValue(300), true, 44, 300, 300, 300, 300.0, "300"},
      {LongValue(0x1'0000'0000), true, 0, 0, 0, 0x1'0000'0000, 4294967296.0, "4294967296"},
      {FloatValue(0.1f), true, 0, 0, 0, 0, 0.1f, "0.1"},
      {DoubleValue(-3.7), true, 253, -3, -3, -3, -3.7, "-3.7"},
      {DoubleValue(tiny), false, 0, 0, 0, 0, tiny, "5e-324"},
      {DoubleValue(1e-300), true, 0, 0, 0, 0, 1e-300, "1e-300"},
      {StringValue(" 42 "), none, 42, 42, 42, 42, 42.0, " 42 "},
      {StringValue("+300"), none, none, 300, 300, 300, 300.0, "+300"},
      {StringValue("4x"), none, none, none, none, none, none, "4x"},
      {StringValue("+-4"), none, none, none, none, none, none, "+-4"},
      {StringValue(""), none, none, none, none, none, none, ""},
      {StringValue("inf"), none, none, none, none, none, none, "inf"},
      {StringValue("1,000.5e1"), none, none, none, none, none, 10005.0, "1,000.5e1"},
      {StringValue("1.5,0"), none, none, none, none, none, none, "1.5,0"},
      {StringValue("9223372036854775808"), none, none, none, none, none, 0x1p63, "9223372036854775808"},
      {StringValue(" TRUE "), true, none, none, none, none, none, " TRUE "},
      {ByteArrayValue(Bytes{'o', 'k', 0xFF}), none, none, none, none, none, none, "ok\uFFFD"},
      {NullValue(), none, none, none, none, none, none, none},
      {ListValue({}), none, none, none, none, none, none, none},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.Value.ToString());
    // Takes pointers to the two methods, so that one check serves all the types; T follows from
    // the expected value.
    const auto check = [&c]<class T>(std::optional<T> expected, bool (IValue::*tryAs)(T&) const,
                                     T (IValue::*as)() const) {
      T value{};
      EXPECT_EQ((c.Value.*tryAs)(value), expected.has_value());
      // After a failure `value` has to be the default of its type, such as 0 or an empty text.
      EXPECT_EQ(value, expected.value_or(T{}));
      if (expected) {
        EXPECT_EQ((c.Value.*as)(), *expected);
      } else {
        EXPECT_THROW((c.Value.*as)(), Error);
      }
    };
    check(c.Bool, &IValue::TryAsBool, &IValue::AsBool);
    check(c.Byte, &IValue::TryAsByte, &IValue::AsByte);
    check(c.Short, &IValue::TryAsShort, &IValue::AsShort);
    check(c.Int, &IValue::TryAsInt, &IValue::AsInt);
    check(c.Long, &IValue::TryAsLong, &IValue::AsLong);
    check(c.Double, &IValue::TryAsDouble, &IValue::AsDouble);
    check(c.String, &IValue::TryAsString, &IValue::AsString);
  }
  // The kind of error tells the causes apart: a text that is no number, a number too large for the
  // type, and a value that can't be converted at all.
  EXPECT_THROW(StringValue("4x").AsInt(), FormatError);
  EXPECT_THROW(StringValue("300").AsByte(), OverflowError);
  EXPECT_THROW(NullValue().AsInt(), InvalidCastError);
  // NaN counts as false, although it isn't equal to zero.
  EXPECT_FALSE(DoubleValue(std::nan("")).AsBool());
  EXPECT_EQ(StringValue("ok").AsByteArray(), (Bytes{'o', 'k'}));
  EXPECT_THROW(IntValue(5).AsByteArray(), InvalidCastError);
}

TEST(Value, FindsNodesAndPairs) {
  const IValue map =
      MapValue({{StringValue("a"), IntValue(1)}, {ByteValue(1), IntValue(2)}, {DoubleValue(0.0), NullValue()}});
  EXPECT_EQ(map["a"].AsInt(), 1);
  EXPECT_THROW(map["b"], KeyNotFoundError);
  EXPECT_EQ(map.TryGetNode(ByteValue(1)).AsInt(), 2);
  // The type is part of a key: the map has the byte 1, but not the integer 1. Only the two zeros
  // of a double are the same key.
  EXPECT_FALSE(map.Contains(IntValue(1)));
  EXPECT_TRUE(map.Contains(DoubleValue(-0.0)));
  // A missing node is a null value, which can be asked for nodes in turn, so a chain of lookups
  // needs no checks in between.
  EXPECT_TRUE(map.TryGetNode("b").TryGetNode("c").TryGetNode(IntValue(1)).IsNull());

  const IValue dictionary = DictionaryValue({{"5", map}, {"x", StringValue("y")}});
  // The keys of a dictionary are texts, so the integer 5 finds "5", unlike in a map.
  EXPECT_EQ(dictionary.TryGetNode(IntValue(5)).TryGetNode("a").AsInt(), 1);
  EXPECT_EQ(dictionary.Count(), 2u);
  EXPECT_THROW(dictionary.AsList(), InvalidCastError);
  EXPECT_THROW(Chain.Contains("level"), InvalidCastError);
  EXPECT_THROW(DictionaryValue({{"a", map}, {"a", map}}), DuplicateKeyError);

  // A list is read as a map two by two; the last item of this one has no partner.
  std::string seen;
  // The pairs are formed during the loop, so the first one has already been seen when the leftover
  // item throws.
  EXPECT_THROW(
      {
        for (const auto& [key, value] : Chain.TryAsMap()) seen += key.AsString() + value.AsString();
      },
      IndexError);
  EXPECT_EQ(seen, "level7");
  const IValue number = IntValue(5);
  // TryAsMap gives an empty range for something that is no map, where AsMap throws.
  for (const auto& pair : number.TryAsMap()) ADD_FAILURE() << pair.Key.ToString();
  EXPECT_THROW(number.AsMap(), InvalidCastError);
}

TEST(Value, LargeMapsFindTheirKeysAndKeepTheirOrder) {
  std::vector<std::pair<IValue, IValue>> pairs;
  // Odd numbers are keys as integers, even ones as texts such as "key 0", so both kinds share one
  // large map.
  for (int i = 0; i < 1000; ++i)
    pairs.emplace_back(i % 2 ? IntValue(i) : StringValue("key " + std::to_string(i)), IntValue(i));
  const IValue map = MapValue(pairs);
  int next = 0;
  for (const auto& [key, value] : map.AsMap()) {
    EXPECT_EQ(value.AsInt(), next++);
    // Compares addresses: the lookup has to return the stored value itself, not an equal one
    // elsewhere.
    EXPECT_EQ(&map.TryGetNode(key), &value);
  }
  EXPECT_EQ(next, 1000);
  EXPECT_FALSE(map.Contains("key 1"));
  // Repeats "key 500". One duplicate among a thousand pairs is enough for the map to be refused.
  pairs.push_back(pairs[500]);
  EXPECT_THROW(MapValue(pairs), DuplicateKeyError);
}

TEST(Value, Prints) {
  // The output only resembles JSON: quotes within a text aren't escaped, a key can be a number,
  // and byte arrays stand in double angle brackets. Dictionaries keep the order in which they were
  // given, here "b" before "a".
  const std::pair<IValue, std::string> cases[] = {
      {NullValue(), "null"},
      {BoolValue(false), "False"},
      {LongValue(-5), "-5"},
      {FloatValue(0.5f), "0.5"},
      {StringValue("say \"hi\""), "\"say \"hi\"\""},
      {ByteArrayValue(Bytes{1, 200}), "<<1,200>>"},
      {ByteArrayValue({}), "<<>>"},
      {ListValue({}), "[]"},
      {ListValue({IntValue(1), ListValue({NullValue()})}), "[1,[null]]"},
      {MapValue({{StringValue("n"), IntValue(5)}, {IntValue(2), StringValue("")}}), R"({"n":5,2:""})"},
      {DictionaryValue({{"b", IntValue(1)}, {"a", MapValue({})}}), R"({"b":1,"a":{}})"},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(value.ToString(), text);
}

TEST(Value, IsListedByPlaces) {
  const IValue state =
      DictionaryValue({{"counters", MapValue({{StringValue("supply"), DictionaryValue({{"amount", LongValue(5)}})},
                                              {StringValue("supply_max"), IntValue(9)}})},
                       {"steps", ListValue({IntValue(3), DictionaryValue({{"tile", StringValue("a lake")}})})}});
  // A place is matched by whole steps from the root. "counters/supply" leaves out
  // "counters/supply_max", though the text begins alike, and "supply" alone finds nothing. A slash
  // at the end makes no difference.
  const std::pair<const char*, const char*> cases[] = {
      {"", "counters/supply/amount 5\ncounters/supply_max 9\nsteps/0 3\nsteps/1/tile \"a lake\"\n"},
      {"counters/supply", "counters/supply/amount 5\n"},
      {"steps/1/", "steps/1/tile \"a lake\"\n"},
      {"supply", ""},
  };
  for (const auto& [place, lines] : cases) EXPECT_EQ(ListPlaces(state, place), lines) << place;
}

TEST(Value, PartOfAValueOutlivesTheWhole) {
  IValue part;
  {
    const IValue whole = DictionaryValue({{"list", ListValue({StringValue("a text of its own")})}});
    // `whole` is destroyed at the end of this block, so the part has to keep its text alive by
    // itself.
    part = whole["list"].AsList()[0];
  }
  EXPECT_EQ(part, StringValue("a text of its own"));
  EXPECT_NE(part, StringValue("another one"));
  // Equality includes the type, as it does for the keys of a map.
  EXPECT_NE(ByteValue(1), IntValue(1));
}

}  // namespace
}  // namespace Framework
