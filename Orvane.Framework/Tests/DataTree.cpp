/*
 * Checks how a tree of replicated data is written and read in three forms: a binary image of the
 * whole, a binary delta of what changed, and a value in the manner of JSON. The records declared
 * here put leaves, lists, dictionaries and maps together, and the helpers pass them through the
 * streams. Some tests compare exact bytes, so they fix the format; others fix the order of
 * reports, what handlers may do during a read, and how reading ends on damaged or hostile data.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <ctime>
#include <functional>
#include <map>
#include <random>
#include <set>
#include <thread>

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
  // Items register as they are constructed, so this order gives the indexes: Tin 0, Iron 1, Zinc
  // 2, Gold 3, Lead 4. The binary forms hold these indexes, and a new order would break the bytes
  // expected below.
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

// Children are written in the order of their declaration, so moving a member changes the bytes
// that the tests spell out.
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
  // Low bits come first. 0xAA holds Level in seven bits, 42, and a 1 for a name that is set. 0x82
  // holds the length of the name in six bits, 2, and the count of Flags in two, also 2. 0x01 holds
  // the flags, true and false. These 18 bits lie in a word of eight bytes, and the bytes of the
  // text follow that word.
  const Bytes profileImage = {0xAA, 0x82, 0x01, 0, 0, 0, 0, 0, 'h', 'i'};
  EXPECT_EQ(Image(profile), profileImage);

  Store store;
  store.Best.SetValue(&metals.Gold);
  store.Trends.Add(9).SetValue(-1);
  store.Trends.Add(2).SetValue(1);
  store.Known[metals.Tin].SetValue(true);
  store.Known[metals.Lead].SetValue(true);
  // Best takes four bits: a 1 for being set, and the index 3. Trends has its count, 2, in three
  // bits, then each key in four bits and each value in two, counted from the lower bound: 9 with 0
  // for -1, and 2 with 2 for 1. Known has no count, just one bit for each metal: 1, 0, 0, 0, 1.
  // Two zero bits for the empty Slots make 26 bits, so four bytes.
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

// A delta has one mark for each child of a record, followed by its content if the mark is 1. In
// the first delta Best has 0 and Trends has 1. Trends then gives the count of removed keys, 1, and
// the key 9, the count of written entries, 1, and the key 4 with its value. Known has 1, and
// inside it a mark for each metal, with the new value after the third.
TEST(DataTree, AppliesDeltas) {
  Store store;
  store.Trends.Add(9).SetValue(-1);
  store.Trends.Add(2).SetValue(1);
  store.Slots.Add();
  // Trends: 9 goes, 4 comes with 0. Known: the third is set.
  EXPECT_TRUE(ReadDelta(store, {0x26, 0x43, 0x65, 0x00}));
  // Key 4 took the place that 9 had left, so it stands before 2.
  EXPECT_EQ(store.WriteValue().ToString(), R"({"trends":{4:null,2:1},"known":{"zinc":True},"slots":[null]})");
  // Slots: the first gets its kind; there is a second, which is full.
  EXPECT_TRUE(ReadDelta(store, {0xE8, 0x19}));
  // In 0xE8 0x19 three marks are 0 and that of Slots is 1. The new count, 2, follows in two bits,
  // then the marks of each slot: 1 with the kind 3, and 0 for is_full; 0 for the kind, and 1 with
  // true.
  EXPECT_EQ(store.WriteValue().ToString(),
            R"({"trends":{4:null,2:1},"known":{"zinc":True},"slots":[{"kind":3},{"is_full":True}]})");
}

// The marks of a large record go over several words of the stream.
TEST(DataTree, AppliesDeltasOfLargeRecords) {
  struct Number : EnumItem {
    Number(int number, Enum<Number>& registry) : EnumItem(std::to_string(number), registry) {}
  };
  Enum<Number> numbers;
  std::vector<std::unique_ptr<Number>> items;
  // The registry refers to the items where they are, so each gets an address of its own that stays
  // when the vector grows.
  for (int i = 0; i < 200; ++i) items.push_back(std::make_unique<Number>(i, numbers));
  const std::set<int> changed = {0, 1, 62, 63, 64, 129, 199};

  BinaryWriteStream stream;
  for (int i = 0; i < 200; ++i) {
    stream.WriteBool(changed.contains(i));
    if (changed.contains(i)) stream.WriteInt(i, 0, 255);
  }
  // The default 255 is the index of no item, so an unchanged entry cannot pass for a changed one.
  // That matters most for item 0, whose new value is 0. The stream has 200 marks and seven values
  // of eight bits, 256 bits in all.
  ReferenceMapData<Number, IntData> map(numbers, [](const Number&) { return IntData(0, 255, 255); });
  EXPECT_TRUE(ReadDelta(map, stream.ToArray()));
  for (const auto& [item, value] : map) {
    EXPECT_EQ(value.Value(), changed.contains(item.Index()) ? item.Index() : 255) << item.Id();
  }
}

TEST(DataTree, ReadsValues) {
  Store store;
  // Reads a dictionary with a single key. Children whose key is missing go back to their defaults,
  // which is why "best" is gone once "trends" is read. A child that refuses its value keeps the
  // old one.
  const auto read = [&](const char* key, IValue value) {
    const bool isRead = store.ReadValue(DictionaryValue({{key, std::move(value)}}));
    return (isRead ? "" : "refused: ") + store.WriteValue().ToString();
  };
  const auto slot = [](int kind) { return DictionaryValue({{"kind", IntValue(kind)}}); };

  EXPECT_EQ(read("best", StringValue("gold")), R"({"best":"gold"})");
  EXPECT_EQ(read("best", StringValue("silver")), R"(refused: {"best":"gold"})");
  EXPECT_EQ(read("trends", MapValue({{IntValue(7), IntValue(1)}, {IntValue(3), NullValue()}})),
            R"({"trends":{7:1,3:null}})");
  // A dictionary can also come as a flat list in which keys and values alternate, so a list of odd
  // length is refused.
  EXPECT_EQ(read("trends", ListValue({IntValue(3), IntValue(-1)})), R"({"trends":{3:-1}})");
  EXPECT_EQ(read("trends", ListValue({IntValue(3)})), R"(refused: {"trends":{3:-1}})");
  EXPECT_EQ(read("trends", MapValue({{StringValue("x"), IntValue(1)}})), R"(refused: {"trends":{3:-1}})");
  EXPECT_EQ(read("slots", ListValue({slot(1), slot(2), slot(3)})), R"({"slots":[{"kind":1},{"kind":2},{"kind":3}]})");
  EXPECT_EQ(read("slots", StringValue("none")), R"(refused: {"slots":[{"kind":1},{"kind":2},{"kind":3}]})");
  EXPECT_EQ(read("slots", ListValue({NullValue(), slot(2)})), R"({"slots":[null,{"kind":2}]})");
  // An unknown key is no error, but all children are missing here, so the whole store is reset.
  EXPECT_EQ(read("unknown", IntValue(1)), "null");
}

// Or what was stored before a bound or a capacity became lower would keep all around it from being written.
TEST(DataTree, ReadsNothingFromValuesThatCannotBeWritten) {
  IntData level(0, 5);
  for (const auto& [stored, kept] : {std::pair(8, 5), {4, 4}, {-1, 0}}) {
    EXPECT_TRUE(level.ReadValue(IntValue(stored)));
    EXPECT_EQ(level.Value(), kept);
  }
  StringData name(4);
  // The limit counts UTF-16 units, and the emoji needs two. "Zoë😀" has 3 + 2 = 5, one too many,
  // and the emoji goes as a whole rather than being split. "Bo😀!" also has 5, and loses its last
  // sign.
  for (const auto& [stored, kept] : {std::pair("Zoë😀", "Zoë"), {"Bo😀!", "Bo😀"}}) {
    EXPECT_TRUE(name.ReadValue(StringValue(stored)));
    EXPECT_EQ(name.Value(), kept);
  }

  Store store;
  std::vector<std::pair<IValue, IValue>> trends;
  // Keys run from 0 to 9 and there is room for five. 12 and -1 are passed over without using up
  // room, so 9, 8, 7, 6 and 5 stay, and 4 comes too late.
  for (const int key : {12, 9, 8, 7, -1, 6, 5, 4}) trends.emplace_back(IntValue(key), IntValue(1));
  // The second time the store is already full, and reading the same again must neither fail nor
  // change anything.
  for (int times = 0; times < 2; ++times) {
    EXPECT_TRUE(store.ReadValue(
        DictionaryValue({{"trends", MapValue(trends)}, {"slots", ListValue(std::vector<IValue>(4, NullValue()))}})));
    EXPECT_EQ(store.WriteValue().ToString(), R"({"trends":{9:1,8:1,7:1,6:1,5:1},"slots":[null,null,null]})");
    EXPECT_NO_THROW(Image(store));
  }
}

// Records of a class share what is known of it, whatever thread they are made on.
TEST(DataTree, CanBeMadeOnSeveralThreads) {
  const auto build = [] {
    // An empty store takes 1 bit for Best, 3 for the count of Trends, 5 for Known and 2 for the
    // count of Slots: 11 bits, so two zero bytes.
    for (int i = 0; i < 1000; ++i) EXPECT_EQ(Image(Store()), Bytes(2)) << i;
  };
  std::thread other(build);
  build();
  other.join();
}

TEST(DataTree, RefusesToWriteWhatTheFormatCannotHold) {
  Profile profile;
  profile.Level.SetValue(101);
  EXPECT_THROW(Image(profile), ArgumentRangeError);
  // Setters take values out of range, and only writing refuses them. Each fault is put right
  // before the next is made, so that each throw has one cause.
  profile.Level.SetValue(100);
  profile.Name.SetValue("too long!");
  EXPECT_THROW(Image(profile), ArgumentRangeError);
  profile.Name.SetValue(std::nullopt);
  for (int i = 0; i < 4; ++i) profile.Flags.Add();
  EXPECT_THROW(Image(profile), ArgumentRangeError);
}

// Dictionaries are written in the order of their slots: the slot that was freed last is filled first.
TEST(DataTree, KeepsTheOrderOfDictionaries) {
  DictionaryData<std::string, BoolData> data(MaxInt, {8});
  const auto keys = [&] {
    std::string text;
    for (const auto& [key, value] : data) text += key;
    return text;
  };
  for (const char* key : {"a", "b", "c"}) data.Add(key);
  data.Remove("b");
  data.Add("d");
  EXPECT_EQ(keys(), "adc");
  data.Remove("a");
  data.Remove("c");
  data.Add("e");
  data.Add("f");
  // Removing a and then c frees the places 0 and 2 in that order. So e goes to 2, f goes to 0, and
  // d is still at 1.
  EXPECT_EQ(keys(), "fde");
  EXPECT_THROW(data.Add("d"), DuplicateKeyError);
  EXPECT_EQ(data.Count(), 3);
  data.Clear();
  for (int i = 0; i < 100; ++i) data.Add(std::to_string(i));
  // After Clear the places are filled from the start again: ten digits, then "10".
  EXPECT_EQ(keys().substr(0, 12), "012345678910");
  EXPECT_TRUE(data.ContainsKey("99"));
}

// What a tree reports while it is changed and read into.
class Log {
 public:
  // The handlers hold the address of this Log, so a copy or a moved Log would not receive their
  // text. Text is declared before the listeners, and so outlives them.
  explicit Log(Store& store)
      : _best(store.Best.Changed, [this] { Text += " best"; }),
        _trendAdded(store.Trends.Added, [this](int key, ShortData&) { Text += " +" + std::to_string(key); }),
        _trendRemoved(store.Trends.Removed, [this](int key) { Text += " -" + std::to_string(key); }),
        _trendsCleared(store.Trends.Cleared, [this] { Text += " -all"; }),
        _slotAdded(store.Slots.Added, [this](Slot&) { Text += " +slot"; }),
        _slotRemoved(store.Slots.Removed, [this](int index) { Text += " -slot" + std::to_string(index); }),
        _slotsCleared(store.Slots.Cleared, [this] { Text += " -slots"; }) {}

  std::string Take() { return std::exchange(Text, {}); }

  std::string Text;

 private:
  Listener<std::function<void()>> _best;
  Listener<std::function<void(int, ShortData&)>> _trendAdded;
  Listener<std::function<void(int)>> _trendRemoved;
  Listener<std::function<void()>> _trendsCleared;
  Listener<std::function<void(Slot&)>> _slotAdded;
  Listener<std::function<void(int)>> _slotRemoved;
  Listener<std::function<void()>> _slotsCleared;
};

TEST(DataTree, ReportsEveryChange) {
  Store empty, full, store;
  for (const int key : {1, 2}) full.Trends.Add(key);
  for (int i = 0; i < 3; ++i) full.Slots.Add();
  store.Trends.Add(5);
  Log log(store);

  EXPECT_TRUE(ReadImage(store, Image(full)));
  // New entries are added before those that the image lacks are removed, hence -5 after +1 and +2.
  EXPECT_EQ(log.Take(), " best +1 +2 -5 +slot +slot +slot");
  EXPECT_TRUE(ReadImage(store, Image(full)));
  // Best reports on each image, even with the same value, while collections report just what comes
  // or goes.
  EXPECT_EQ(log.Take(), " best");
  store.Slots.RemoveAt(0);
  EXPECT_THROW(store.Slots.RemoveAt(2), IndexError);
  EXPECT_TRUE(ReadImage(store, Image(empty)));
  // The list is shortened from its end, so the indexes reported are 1 and then 0. The failed
  // RemoveAt(2) reports nothing.
  EXPECT_EQ(log.Take(), " -slot0 best -1 -2 -slot1 -slot0");
  store.Trends.Clear();
  store.Slots.Clear();
  store.Trends.Add(4);
  store.Trends.Clear();
  EXPECT_FALSE(store.Trends.Remove(4));
  // Clear on an empty collection and Remove of a missing key are silent.
  EXPECT_EQ(log.Take(), " +4 -all");
}

// A handler may remove what is being read just then.
TEST(DataTree, LetsHandlersRemoveWhatIsRead) {
  Store source, store;
  for (int i = 0; i < 3; ++i) source.Slots.Add().Kind.SetValue(3);
  for (const int key : {1, 2, 3}) source.Trends.Add(key);

  const Listener clear(store.Slots.Added, [&](Slot&) { store.Slots.Clear(); });
  // Each of these listeners is still running when its handler destroys the trend it listens to, so
  // they are kept outside the store.
  std::vector<std::unique_ptr<Listener<std::function<void()>>>> removals;
  const Listener watch(store.Trends.Added, [&](int key, ShortData& trend) {
    removals.push_back(
        std::make_unique<Listener<std::function<void()>>>(trend.Changed, [&store, key] { store.Trends.Remove(key); }));
  });
  EXPECT_TRUE(ReadImage(store, Image(source)));
  EXPECT_EQ(store.Slots.Count(), 0);
  EXPECT_EQ(store.Trends.Count(), 0);

  // The image of the empty store makes the list drop its three slots one by one, and the first
  // report clears the rest under the reader's hands.
  const Listener clearRest(source.Slots.Removed, [&](int) { source.Slots.Clear(); });
  EXPECT_TRUE(ReadImage(source, Image(store)));
  EXPECT_EQ(source.Slots.Count(), 0);
}

struct World : CompositeData {
  Child<Profile> Owner{*this, "owner"};
  LongData Time{*this, "time", MinLong, MaxLong};
  DoubleData Speed{*this, "speed", 1.0};
  ByteArrayData Reward{*this, "reward", 100};
  DictionaryData<std::string, Store> Stores{*this, "stores", MaxInt, {16}};
  DictionaryData<Metal, ListData<Slot>> Mines{*this, "mines", 5, metals,
                                              [](const Metal&) { return ListData<Slot>(MaxInt); }};
  ListData<StringData> Names{*this, "names", MaxInt, [] { return StringData(64); }};
};

// The value as a text, with all maps in the order of their keys: equal for equal content.
std::string Content(const IValue& value) {
  if (std::span<const IValue> items; value.TryAsList(items)) {
    std::string text;
    for (const IValue& item : items) text += Content(item) + ",";
    return "[" + text + "]";
  }
  if (!value.IsDictionary()) return value.ToString();
  // Reading damaged data can leave entries in other places than in a new dictionary, so the order
  // of writing says nothing about equality here.
  std::map<std::string, std::string> entries;
  for (const auto& [key, item] : value.TryAsMap()) entries[key.ToString()] = Content(item);
  std::string text;
  for (const auto& [key, item] : entries) text += key + ":" + item + ",";
  return "{" + text + "}";
}

TEST(DataTree, OutlivesBrokenData) {
  World source;
  source.Owner.Name.SetValue("Ann");
  source.Time.SetValue(MinLong);
  source.Speed.SetValue(0.5);
  source.Reward.SetValue(Bytes{1, 2, 3});
  source.Stores.Add("north").Best.SetValue(&metals.Iron);
  source.Stores.Add("south").Slots.Add().Kind.SetValue(2);
  source.Mines.Add(metals.Gold).Add();
  source.Names.Add().SetValue("\u00e9t\u00e9");
  source.Names.Add();
  const Bytes image = Image(source);

  World live;
  // Changes the list while it is being read, and keeps it from growing over the rounds. The good
  // image has two names, so it does not trigger this.
  const Listener shrink(live.Names.Added, [&](StringData&) {
    if (live.Names.Count() > 50) live.Names.Clear();
  });
  // The fixed seed makes each run take the same rounds, so the round number in a failure is enough
  // to find it again.
  std::mt19937 random(1);
  for (int round = 0; round < 3000; ++round) {
    Bytes broken = image;
    // Three kinds of damage take turns: random bytes, up to 199 of them; the true image with one
    // bit flipped; and the true image cut short by at least one byte.
    if (round % 3 == 0) {
      broken.resize(random() % 200);
      for (std::uint8_t& byte : broken) byte = static_cast<std::uint8_t>(random());
    } else if (round % 3 == 1) {
      broken[random() % broken.size()] ^= static_cast<std::uint8_t>(1 << random() % 8);
    } else {
      broken.resize(random() % broken.size());
    }
    if (random() % 2 == 0) {
      ReadImage(live, broken);
    } else {
      ReadDelta(live, broken);
    }
    // Whether a broken read succeeds does not matter. What counts is that a good image still
    // brings the tree, in whatever state it was left, to the content of the source.
    if (round % 10 == 0) {
      ASSERT_TRUE(ReadImage(live, image)) << round;
      ASSERT_EQ(Content(live.WriteValue()), Content(source.WriteValue())) << round;
    }
  }
}

TEST(DataTree, KeepsALeafWhoseValueIsCut) {
  StringData name(8);
  name.SetValue("Ann");
  const Listener fail(name.Changed, [] { ADD_FAILURE(); });
  EXPECT_FALSE(ReadImage(name, {0x05}));  // it announces two bytes, but there are none
  EXPECT_EQ(name.Value(), "Ann");
}

// Counts of billions with nothing behind them add nothing.
TEST(DataTree, AddsNoMoreThanTheDataCanHold) {
  ListData<Slot> list(MaxInt);
  DictionaryData<std::int32_t, Slot> dictionary(MaxInt, {0, MaxInt});
  // The count takes 31 bits, all set, so it claims 2147483647 entries with 17 bits left. A slot
  // needs three bits, so a few would fit, but the count must be refused before the first is added.
  const Bytes huge = {0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF};
  EXPECT_FALSE(ReadImage(list, huge));
  EXPECT_FALSE(ReadImage(dictionary, huge));
  EXPECT_EQ(list.Count() + dictionary.Count(), 0);
}

// Whoever knows how a table is laid out can choose keys that all come to lie in one place, where each costs more than
// the one before.
TEST(DataTree, IsNotSlowedDownByChosenKeys) {
  // Times the reading of 20,000 keys that lie a given step apart. If they all met in one place,
  // each would be compared with those before it, some 200 million comparisons; the wide factor
  // below leaves room for ordinary noise.
  const auto read = [](std::uint64_t step) {
    BinaryWriteStream stream;
    stream.WriteInt(20'000, 0, MaxInt);
    for (std::uint64_t i = 0; i < 20'000; ++i) {
      // The product wraps at 64 bits. Both steps used are odd, so the keys stay distinct, and the
      // two runs do the same number of insertions.
      stream.WriteLong(static_cast<std::int64_t>(i * step), MinLong, MaxLong);
      stream.WriteBool(true);
    }
    const Bytes image = stream.ToArray();
    DictionaryData<std::int64_t, BoolData> data(MaxInt, {MinLong, MaxLong});
    const std::clock_t start = std::clock();  // its own work, however busy the machine is
    EXPECT_TRUE(ReadImage(data, image));
    return std::clock() - start;
  };
  // By the golden ratio, the multiplier that every book names, these are 0, 1, 2 ...
  EXPECT_LT(read(0xF1DE83E19937733D), 30 * read(1));
}

TEST(DataTree, ReadsAListOfRecordsWithoutChildren) {
  // Such a record takes no bits, so the stream holds nothing but the count, 7 in three bits. A
  // check of the count against the bits left must let this pass.
  struct Nothing : CompositeData {};
  ListData<Nothing> written(7), read(7);
  for (int i = 0; i < 7; ++i) written.Add();
  BinaryWriteStream stream;
  written.WriteBinary(stream);
  const Bytes bytes = stream.ToArray();
  BinaryReadStream image(bytes);
  ASSERT_TRUE(read.ReadImage(image));
  EXPECT_EQ(read.Count(), 7);
}

TEST(DataTree, SharesNoLayoutsWithoutEndForChildrenOnTheHeap) {
  int shared = 0;
  // With gives null for a layout it does not share. A thousand different offsets for one name must
  // not leave a thousand shared layouts behind.
  for (std::intptr_t offset = 0; offset < 1000; ++offset)
    shared += RecordLayout::Empty().With({"wanderer", offset}) != nullptr;
  EXPECT_LT(shared, 20);

  struct Owner : CompositeData {
    // On the heap the distance from the owner to the child can differ from one owner to the next,
    // so no fixed offset fits all 40.
    std::unique_ptr<Child<IntData>> Number = std::make_unique<Child<IntData>>(*this, "number", 0, 99);
  };
  const std::vector<Owner> owners(40);
  for (int number = 1; const Owner& owner : owners) {
    owner.Number->SetValue(number);
    // EXPECT_EQ evaluates its arguments once, so the increment here is the step of the loop.
    EXPECT_EQ(owner.WriteValue().TryGetNode("number").ToString(), std::to_string(number++));
  }
}

}  // namespace
}  // namespace Framework::Replication
