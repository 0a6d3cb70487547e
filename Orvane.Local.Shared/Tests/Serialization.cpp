/*
 * Tests the compact format of stored descriptions, from authored JSON to bytes and back to
 * objects. The small types declare their fields and variants once, and compiling, writing, reading
 * and printing follow those declarations, so their order is part of the format. Authored and
 * Compiled fix the bytes exactly. The later tests feed wrong, cut and damaged data and expect a
 * false or an error, without deep recursion or a huge allocation.
 */
#include <gmock/gmock.h>

#include <functional>
#include <random>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/Records.h"
#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"
#include "Orvane.Local.Shared/Serialization/BinarySerializer.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"

namespace Zendrik::Shared::Serialization {
namespace {

using namespace Framework;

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
struct NowAmount : Singleton<NowAmount, Amount> {};
// The order of these calls numbers the kinds: add is 0, long 1, now 2. The bytes hold the number
// and not the name, so a kind inserted ahead of others changes what existing bytes mean.
void Amount::DeclareVariants(Variants<AmountPointer> variants) {
  variants.Add<AddAmount>("add");
  variants.Add<LongAmount>("long");
  variants.Add<NowAmount>("now");
}

struct Counter : Description {
  using Description::Description;
  AmountPointer Limit;
  static void DeclareFields(Fields<Counter> fields) { fields("limit", &Counter::Limit, nullptr); }
  static void DeclareVariants(Variants<DescriptionEntry<Counter>> variants);
};
struct RecoveryCounter : Counter {
  using Counter::Counter;
  std::int32_t RecoveryMs = 0;
  static void DeclareFields(Fields<RecoveryCounter> fields) {
    // The fields of the base come first, so limit is stored before recovery_ms.
    Counter::DeclareFields(fields);
    fields("recovery_ms", &RecoveryCounter::RecoveryMs, 1000);
  }
};
void Counter::DeclareVariants(Variants<DescriptionEntry<Counter>> variants) {
  variants.Add<RecoveryCounter>("recovery");
  variants.Add<Counter>("default");
}

struct Configuration {
  Descriptions<Counter> Counters;
  static void DeclareFields(Fields<Configuration> fields) { fields("counters", &Configuration::Counters); }
};

// The compiler has to accept the comment inside the text. Energy omits recovery_ms, so its
// declared default, 1000, must turn up in Compiled.
constexpr std::string_view Authored = R"({
  "counters": {
    "energy": {"recovery": {"limit": {"long": {"value": 5}}}},  // recovers every second, as most do
    "coins": {"default": {"limit": {"add": {"first": {"long": {"value": 1}}, "second": {"long": {"value": 2}}}}}}
  }
})";

// Each line is one 64-bit slot, or the text that follows the slot with its length.
constexpr std::string_view Compiled(
    "\x02\0\0\0\x0D\0\0\0"  // two counters; a key (bit 0) of six bytes (the bits above it)
    "energy"
    "\0\0\0\0\x01\0\0\0"  // the first kind of counter; the second kind of amount
    "\x05\0\0\0\0\0\0\0"
    "\xE8\x03\0\0\x0B\0\0\0"  // 1000 milliseconds; a key of five bytes
    "coins"
    "\x01\0\0\0\0\0\0\0"    // the second kind of counter; the first kind of amount
    "\x01\0\0\0\x01\0\0\0"  // the second kind of amount; the low half of 1
    "\0\0\0\0\x01\0\0\0"    // and its high half; the second kind of amount
    "\x02\0\0\0\0\0\0\0",
    75);

// Copies by the length of the view and doesn't stop at a zero byte; Compiled has one as its second
// byte.
Bytes ToBytes(std::string_view text) {
  return {text.begin(), text.end()};
}

template <class T>
bool Read(const Bytes& bytes, T& element) {
  BinaryReadStream stream(bytes);
  return TryDeserialize(stream, element);
}

TEST(Serialization, CompilesAndReadsAConfiguration) {
  const Bytes bytes = ToBytes(Compiled);
  EXPECT_EQ(CompileJson<Configuration>(Authored), bytes);

  Configuration read;
  const Bytes file = CompressGZip(bytes);
  GZipSource source(file);
  BinaryReadStream stream(source);
  ASSERT_TRUE(TryDeserialize(stream, read));
  EXPECT_EQ(
      Print(read),
      "Configuration { counters = {energy: RecoveryCounter { limit = LongAmount { value = 5 }, recovery_ms = 1000 "
      "}, coins: Counter { limit = AddAmount { first = LongAmount { value = 1 }, second = LongAmount { value = 2 } "
      "} }} }");
  // Ids are numbered in the order in which they were authored: energy is 0, coins 1.
  EXPECT_EQ(read.Counters.Get("coins").Index(), 1);
  try {
    read.Counters.Get("dice");
    ADD_FAILURE();
  } catch (const ArgumentError& error) {
    EXPECT_STREQ(error.what(), "has not Counter with id 'dice'");
  }
}

TEST(Serialization, TellsWhereAuthoredTextIsWrong) {
  // Each line of an error starts with the path to the place. The first case expects three lines,
  // the record's own errors before the one inside recovery_ms, so the compiler must go on after an
  // error.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {R"({"counters": {"energy": {"recovery": {"recovery_ms": "soon", "limits": {}}}}})",
       "/counters/energy/recovery: unknown field \"limits\"\n"
       "/counters/energy/recovery: missing field \"limit\"\n"
       "/counters/energy/recovery/recovery_ms: expected a whole number of 32 bits, not \"soon\""},
      {R"({"counters": {"energy": {"recovery": {"limit": {"times": {}}}}}})",
       "/counters/energy/recovery/limit: \"times\" is not a kind of Amount"},
      {R"({"counters": {"energy": {"default": {"limit": "now"}}, "energy": {}}})",
       "/counters/energy: the key stands here twice"},
  };
  for (const auto& [json, expected] : cases) {
    try {
      CompileJson<Configuration>(json);
      ADD_FAILURE() << json;
    } catch (const FormatError& error) {
      EXPECT_EQ(error.what(), expected);
    }
  }
}

struct Chest : Replication::EnumItem {
  using Registry = Replication::Enum<Chest>;
  Chest(std::string id, Registry& registry) : EnumItem(std::move(id), registry) {}
  static const Registry& Enum() {
    // The registry is the base class and so is built before Items, whose constructors need it. The
    // one static object keeps the addresses of the items good for pointers such as
    // Everything::Item.
    struct Chests : Registry {
      Chest Items[8] = {{"a", *this}, {"b", *this}, {"c", *this}, {"d", *this},
                        {"e", *this}, {"f", *this}, {"g", *this}, {"h", *this}};
    };
    static const Chests chests;
    return chests;
  }
};

struct Everything {
  // Nearly all members start with something other than what the test reads, so that a field left
  // unread shows. None starts with a text because reading has to clear it.
  bool Flag = true;
  std::uint8_t Byte = 1;
  std::int16_t Short = 1;
  std::int32_t Int = 1;
  std::int64_t Long = 1;
  float Float = 1;
  double Double = 1;
  std::string Text = "constructed";
  std::optional<std::string> None = "constructed";
  std::optional<std::string> Empty;
  Date Time{std::chrono::milliseconds(1)};
  const Chest* Item = nullptr;
  std::vector<std::int32_t> Numbers;
  OrderedMap<const Chest*, std::string> Names;
  static void DeclareFields(Fields<Everything> fields) {
    fields("flag", &Everything::Flag, false);
    fields("byte", &Everything::Byte, 0);
    fields("short", &Everything::Short, 0);
    fields("int", &Everything::Int, 0);
    fields("long", &Everything::Long, 0);
    fields("float", &Everything::Float, 0);
    fields("double", &Everything::Double, 0);
    fields("text", &Everything::Text, "");
    fields("none", &Everything::None, {});
    fields("empty", &Everything::Empty, {});
    fields("time", &Everything::Time, {});
    fields("item", &Everything::Item, nullptr);
    fields("numbers", &Everything::Numbers);
    fields("names", &Everything::Names);
  }
};

TEST(Serialization, StoresEveryKindOfField) {
  BinaryWriteStream written;
  written.WriteBool(true);
  written.WriteByte(200);
  written.WriteShort(-2);
  written.WriteInt(-3);
  written.WriteLong(-4);
  written.WriteFloat(0.5F);
  written.WriteDouble(-0.25);
  // A plain text has a bit before it too. An empty one is stored as false alone, like the name of
  // "a" below.
  written.WriteBool(true), written.WriteString("é");
  written.WriteBool(false);
  // An optional text keeps the difference: true with an empty text is a value, and false is none.
  written.WriteBool(true), written.WriteString("");
  // Milliseconds from the start of 1970, here one day before it: 24 * 60 * 60 * 1000 = 86,400,000.
  written.WriteLong(-86'400'000);
  written.WriteBool(true), written.WriteInt(5, 0, 8);  // of eight items: four bits
  written.WriteInt(2), written.WriteInt(7), written.WriteInt(8);
  written.WriteInt(2);
  written.WriteBool(true), written.WriteInt(1, 0, 8), written.WriteBool(true), written.WriteString("old");
  written.WriteBool(true), written.WriteInt(0, 0, 8), written.WriteBool(false);
  const Bytes bytes = written.ToArray();

  Everything read;
  ASSERT_TRUE(Read(bytes, read));
  EXPECT_EQ(
      Print(read),
      "Everything { flag = True, byte = 200, short = -2, int = -3, long = -4, float = 0.5, double = -0.25, text = "
      "é, none = , empty = , time = -86400000, item = f, numbers = [7, 8], names = {b: old, a: } }");
  EXPECT_EQ(read.None, std::nullopt);
  EXPECT_EQ(read.Empty, "");

  BinaryWriteStream again;
  Serialize(again, read);
  EXPECT_EQ(again.ToArray(), bytes);
  EXPECT_EQ(CompileJson<Everything>(R"({
    "flag": true, "byte": 200, "short": -2, "int": -3, "long": -4, "float": 0.5, "double": -0.25, "text": "é",
    "none": null, "empty": "", "time": -86400000, "item": "f", "numbers": [7, 8], "names": {"b": "old", "a": ""}
  })"),
            bytes);
}

// Takes no bits at all, so the length of the data can't limit how many of them a count may claim;
// the reader has to refuse such a count in another way.
struct Nothing {
  static void DeclareFields(Fields<Nothing>) {}
};

TEST(Serialization, RefusesWhatCannotBe) {
  constexpr std::int32_t many = 0x7FFFFFFF;
  using Numbers = std::vector<std::int64_t>;
  using Map = OrderedMap<std::string, std::int32_t>;
  // Each reader owns a copy of its element, and mutable lets Read fill it. Case then hides the
  // type in a std::function, so that readers of unlike types fit in one array.
  const auto read = []<class T>(T element) {
    return [element](const Bytes& bytes) mutable { return Read(bytes, element); };
  };
  struct Case {
    std::string_view Name;
    std::function<void(BinaryWriteStream&)> Write;
    std::function<bool(const Bytes&)> Read;
    std::string_view Error;  // none: the read returns false
  };
  // Item 8 can be written, since the range 0 to 8 includes it, but the eight items end at 7.
  // Variants end at 2. The long 0 after a count of 1 begins with a false bit, which means a
  // missing key. The date is the first millisecond of the year 10000.
  const Case cases[] = {
      {"negative count", [](auto& s) { s.WriteInt(-1), s.WriteLong(1); }, read(Numbers()), ""},
      {"count beyond the data", [](auto& s) { s.WriteInt(many), s.WriteLong(1); }, read(Numbers()), ""},
      {"count of nothing", [](auto& s) { s.WriteInt(many); }, read(std::vector<Nothing>()), ""},
      {"negative map", [](auto& s) { s.WriteInt(-1); }, read(Map()), ""},
      {"map beyond the data", [](auto& s) { s.WriteInt(many); }, read(Map()), ""},
      {"key that is not there", [](auto& s) { s.WriteInt(1), s.WriteLong(0); }, read(Map()), "key"},
      {"item that is not there", [](auto& s) { s.WriteBool(true), s.WriteInt(8, 0, 8); },
       read(static_cast<const Chest*>(nullptr)), ""},
      {"variant too high", [](auto& s) { s.WriteInt(3); }, read(AmountPointer()), "must be less than 3 for Amount"},
      {"variant too low", [](auto& s) { s.WriteInt(-1); }, read(AmountPointer()), "must be less than 3 for Amount"},
      {"year 10000", [](auto& s) { s.WriteLong(253'402'300'800'000); }, read(Date()),
       "253402300800000 milliseconds are outside the years 1 to 9999"},
      {"endless nesting",
       [](auto& s) {
         // Each 0 is an add, whose first part is again an amount. That makes a million levels,
         // which the reader must refuse before the call stack runs out.
         for (int i = 0; i < 1'000'000; ++i) s.WriteInt(0);
       },
       read(AmountPointer()), ""},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.Name);
    BinaryWriteStream written;
    test.Write(written);
    try {
      EXPECT_FALSE(test.Read(written.ToArray()));
      // Reached when the read returns instead of throwing, so a case that names an error fails
      // here. One that names none but throws fails in the catch.
      EXPECT_EQ(test.Error, "");
    } catch (const ArgumentError& error) {
      EXPECT_EQ(error.what(), test.Error);
    }
  }
  EXPECT_THROW(CompileJson<Configuration>(R"({"counters": {"": {"default": {"limit": null}}}})"), FormatError);
}

TEST(Serialization, RefusesARepeatedIdAndKeepsTheLaterValueOfARepeatedKey) {
  BinaryWriteStream written;
  written.WriteInt(2);
  for (const int value : {1, 2}) written.WriteBool(true), written.WriteString("key"), written.WriteInt(value);
  OrderedMap<std::string, std::int32_t> map;
  ASSERT_TRUE(Read(written.ToArray(), map));
  EXPECT_EQ(map.Count(), 1u);
  EXPECT_EQ(*map.Find("key"), 2);

  written.Reset();
  written.WriteInt(2);
  for (const int kind : {1, 1}) {
    // Kind 1 is the default counter, and 2 is its limit, now, which has no fields. The two entries
    // are equal, yet the repeated id is an error, and it is thrown instead of returned as false.
    written.WriteBool(true), written.WriteString("energy"), written.WriteInt(kind), written.WriteInt(2);
  }
  Configuration configuration;
  EXPECT_THROW(Read(written.ToArray(), configuration), DuplicateKeyError);
}

TEST(Serialization, GivesUpOnWhatWouldFillTheMemory) {
  // A text that is not there takes one bit, and many bytes in a list.
  constexpr std::size_t count = (std::size_t{300} << 20) / sizeof(std::string);
  BinaryWriteStream written;
  written.WriteInt(static_cast<std::int32_t>(count));
  Bytes bytes = written.ToArray();
  // The added zeros are absent texts, eight to a byte, with 8 bytes to spare so that the data
  // doesn't run out first. With strings of 32 bytes, count is 9,830,400: about 1.2 MB of data asks
  // for 300 MB of memory.
  bytes.resize(bytes.size() + count / 8 + 8);
  std::vector<std::string> texts;
  EXPECT_FALSE(Read(bytes, texts));
  EXPECT_LT(texts.capacity(), count);
}

TEST(Serialization, FailsOnEveryCutAndSurvivesEveryDamage) {
  const Bytes bytes = ToBytes(Compiled);
  // The last bytes of Compiled are zeros, and a read without them must still fail and not fill
  // them in.
  for (std::size_t size = 0; size < bytes.size(); ++size) {
    const Bytes cut(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(size));
    Configuration fromMemory, fromFile;
    EXPECT_FALSE(Read(cut, fromMemory)) << size;
    const Bytes file = CompressGZip(cut);
    GZipSource source(file);
    BinaryReadStream stream(source);
    EXPECT_FALSE(TryDeserialize(stream, fromFile)) << size;
  }

  // The fixed seed repeats the same damage in every run. The right side of the assignment is
  // evaluated first, so the new byte is drawn before its position.
  std::mt19937 random(1);
  for (int i = 0; i < 20'000; ++i) {
    Bytes damaged = bytes;
    for (auto damages = 1 + random() % 4; damages > 0; --damages) {
      damaged[random() % damaged.size()] = static_cast<std::uint8_t>(random());
    }
    Configuration configuration;
    try {
      // Print walks through the whole object, so harm that got past the reader can show here. An
      // ArgumentError is a valid answer to damage; another kind of exception fails the test.
      if (Read(damaged, configuration)) Print(configuration);
    } catch (const ArgumentError&) {
    }
  }
}

}  // namespace
}  // namespace Zendrik::Shared::Serialization
