/*
 * Builds one random player twice, as a live tree and as a Protocol Buffers message, and times
 * writing, reading and patching on both sides. Content sets the values of the two in step; Data
 * keeps them with their serialized images and deltas, and is made once, at the first call of
 * Shared. The reading and patching loops work on these same objects over and over. The last part
 * attaches an observer to a list and times changes of a single leaf.
 */
#include <benchmark/benchmark.h>

#include <array>
#include <random>
#include <set>
#include <string>

#include "DataTree.pb.h"
#include "Orvane.Framework/Replication/DictionaryData.h"
#include "Orvane.Framework/Replication/ListData.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Framework/Replication/ReferenceMapData.h"

// A tree like a player's state, of 50,000 numbers, texts and dictionary entries, written whole, read into a live tree
// and patched at one leaf in a hundred; against Protocol Buffers with the same content. What the player has is keyed by
// the configuration, so it is in maps there, whose entries are patched as a whole.
namespace {

using namespace Framework;
using namespace Framework::Replication;

struct Item : EnumItem {
  Item(std::string id, Enum<Item>& registry) : EnumItem(std::move(id), registry) {}
};
// Hands itself to each Item as the registry while filling. The vector may grow, but the items stay
// at their addresses, which the servants of buildings point to.
struct Items : Enum<Item> {
  explicit Items(int count) {
    for (int i = 0; i < count; ++i) _items.push_back(std::make_unique<Item>("item_" + std::to_string(i), *this));
  }

 private:
  std::vector<std::unique_ptr<Item>> _items;
};
// Constructed at startup, before the Data that refers to them is made at the first call of Shared,
// and so destroyed after it.
const Items buildings(2000), servants(60);

struct Building : CompositeData {
  BoolData IsOpen{*this, "is_open"};
  BoolData IsSeen{*this, "is_seen"};
  BoolData IsDamaged{*this, "is_damaged"};
  IntData Grade{*this, "grade", 0, 100};
  IntData Progress{*this, "progress", 0, 1000};
  ByteData State{*this, "state", 0, 7};
  IntData Visits{*this, "visits", 0, MaxInt};
  IntData Stored{*this, "stored", 0, MaxInt};
  IntData Collected{*this, "collected", 0, MaxInt};
  ReferenceData<Item> Servant{*this, "servant", servants};
  LongData Amount{*this, "amount", MinLong, MaxLong};
  LongData Spent{*this, "spent", 0, MaxLong};
  LongData StartedTs{*this, "started_ts", 0, 253402300799999};
  LongData FinishedTs{*this, "finished_ts", 0, 253402300799999};
  LongData Seed{*this, "seed", MinLong, MaxLong};
  DoubleData Speed{*this, "speed", 1.0};
  DoubleData Bonus{*this, "bonus"};
  StringData Owner{*this, "owner", 64};
  StringData Title{*this, "title", 64};
  StringData Skin{*this, "skin", 64};

  // The same order as the declarations above, which writeRecord depends on. The position here is
  // also the number of the leaf within its building: leaf 69 is 20 x 3 + 9, the Servant of
  // building 3.
  std::array<const IData*, 20> Fields() const {
    return {&IsOpen, &IsSeen, &IsDamaged, &Grade,      &Progress, &State, &Visits, &Stored, &Collected, &Servant,
            &Amount, &Spent,  &StartedTs, &FinishedTs, &Seed,     &Speed, &Bonus,  &Owner,  &Title,     &Skin};
  }
};

struct Tile : CompositeData {
  IntData Kind{*this, "kind", 0, 60};
  BoolData IsOpen{*this, "is_open"};
  LongData Reward{*this, "reward", 0, MaxLong};

  std::array<const IData*, 3> Fields() const { return {&Kind, &IsOpen, &Reward}; }
};
struct Player : CompositeData {
  ReferenceMapData<Item, Building> Buildings{*this, "buildings", buildings};
  // The key limits, 64 here and 0 to MaxInt for the tiles, are repeated where MakeDeltas writes
  // the keys. The two places have to agree, or ReadDelta would misread the stream.
  DictionaryData<std::string, LongData> Timers{
      *this, "timers", MaxInt, {64}, [](auto) { return LongData(0, MaxLong); }};
  DictionaryData<std::int32_t, Tile> Tiles{*this, "tiles", MaxInt, {0, MaxInt}};
};

// The same random content for both.
class Content {
 public:
  explicit Content(unsigned seed) : _random(seed) {}

  // Gives a different name for each number, so no key is added twice: timer_0, timer_7919,
  // timer_15838.
  static std::string TimerName(int number) { return "timer_" + std::to_string(7919 * number); }
  static std::int32_t TileIndex(int number) { return 3 * number; }

  // Makes 2,000 x 20 + 4,000 + 2,000 x 3 = 50,000 leaves. A random value is drawn once and then
  // given to both sides.
  void Fill(Player& player, other::Player& message) {
    for (int i = 0; i < 2000; ++i) Fill(player.Buildings[buildings[i]], (*message.mutable_buildings())[i]);
    for (int i = 0; i < 4000; ++i) {
      const std::int64_t due = Time();
      player.Timers.Add(TimerName(i)).SetValue(due);
      (*message.mutable_timers())[TimerName(i)] = due;
    }
    for (int i = 0; i < 2000; ++i) {
      Tile& tile = player.Tiles.Add(TileIndex(i));
      other::Tile& same = (*message.mutable_tiles())[TileIndex(i)];
      Set(tile.Kind, Number(1, 60), same, &other::Tile::set_kind);
      Set(tile.IsOpen, true, same, &other::Tile::set_is_open);
      Set(tile.Reward, Number(1, 100000), same, &other::Tile::set_reward);
    }
  }

 private:
  void Fill(Building& building, other::Building& same) {
    using other::Building;
    Set(building.IsOpen, true, same, &Building::set_is_open);
    Set(building.IsSeen, true, same, &Building::set_is_seen);
    Set(building.IsDamaged, Number(0, 1) == 1, same, &Building::set_is_damaged);
    Set(building.Grade, Number(1, 100), same, &Building::set_grade);
    Set(building.Progress, Number(1, 1000), same, &Building::set_progress);
    Set(building.State, Number(1, 7), same, &Building::set_state);
    Set(building.Visits, Number(1, 5000), same, &Building::set_visits);
    Set(building.Stored, Number(1, 10000000), same, &Building::set_stored);
    Set(building.Collected, Number(1, 1000000000), same, &Building::set_collected);
    // An index into the 60 servants, from 1 to 59. The tree gets a pointer to the item, the
    // message the bare index.
    const int servant = static_cast<int>(Number(1, 59));
    building.Servant.SetValue(&servants[servant]);
    same.set_servant(servant);
    Set(building.Amount, Number(1, 1000000000000), same, &Building::set_amount);
    Set(building.Spent, Number(1, 1000000000000), same, &Building::set_spent);
    Set(building.StartedTs, Time(), same, &Building::set_started_ts);
    Set(building.FinishedTs, Time(), same, &Building::set_finished_ts);
    Set(building.Seed, static_cast<std::int64_t>(_random()), same, &Building::set_seed);
    Set(building.Speed, 0.25 * static_cast<double>(Number(1, 100)), same, &Building::set_speed);
    Set(building.Bonus, 0.1 * static_cast<double>(Number(1, 100)), same, &Building::set_bonus);
    SetText(building.Owner, "Player " + std::to_string(Number(1, 100000)), *same.mutable_owner());
    SetText(building.Title, "building_of_great_wealth_" + std::to_string(Number(1, 60)), *same.mutable_title());
    if (Number(0, 1) == 1) SetText(building.Skin, "skin_" + std::to_string(Number(1, 60)), *same.mutable_skin());
  }

  // Casts to the type of the leaf, then passes on what the leaf reads back, so both sides hold the
  // same value even if the cast changed it.
  template <class Leaf, class T, class Message, class F>
  static void Set(Leaf& leaf, T value, Message& message, F set) {
    leaf.SetValue(static_cast<decltype(leaf.Value())>(value));
    (message.*set)(leaf.Value());
  }
  static void SetText(StringData& leaf, const std::string& value, std::string& same) {
    leaf.SetValue(value);
    same = value;
  }
  std::int64_t Number(std::int64_t least, std::int64_t greatest) {
    return std::uniform_int_distribution(least, greatest)(_random);
  }
  // Start and finish are separate draws, so a building may finish before it starts; the data is
  // meant for its size, not its sense.
  std::int64_t Time() { return 1766731200000 + Number(0, 1000000000); }

  std::mt19937_64 _random;
};

struct Data {
  Player Live;
  other::Player Message;
  Bytes Image;
  std::string MessageImage;
  Bytes Delta;
  std::string MessageDelta;

  Data() {
    Content(1).Fill(Live, Message);
    BinaryWriteStream stream;
    Live.WriteBinary(stream);
    Image = stream.ToArray();
    MessageImage = Message.SerializeAsString();
    MakeDeltas();
  }

  // 500 leaves get the values of another player.
  void MakeDeltas() {
    Player next;
    other::Player nextMessage, changes;
    Content(2).Fill(next, nextMessage);
    std::set<int> leaves;  // 40,000 in buildings, then 4,000 timers, then 6,000 in tiles
    std::mt19937 random(3);
    while (leaves.size() < 500) leaves.insert(static_cast<int>(random() % 50000));
    // Asks whether a leaf from first up to, but not including, first + count was picked. With 41
    // and 130 picked, (40, 20) finds 41 and answers yes; (60, 20) finds 130, which is not below
    // 80, and answers no.
    const auto isAnyChanged = [&](int first, int count) {
      const auto changed = leaves.lower_bound(first);
      return changed != leaves.end() && *changed < first + count;
    };

    BinaryWriteStream stream;
    // Writes a flag for each field, and the value after a flag that is true. If leaf 41 alone
    // changed in building 2, first is 40 and the stream gets false, true, the value of IsSeen and
    // 18 times false.
    const auto writeRecord = [&](int first, std::span<const IData* const> fields) {
      for (std::size_t i = 0; i < fields.size(); ++i) {
        const bool isChanged = leaves.contains(first + static_cast<int>(i));
        stream.WriteBool(isChanged);
        if (isChanged) fields[i]->WriteBinary(stream);
      }
    };
    // A dictionary without removed keys.
    const auto writeDictionary = [&](int first, int count, int size, auto writeEntry) {
      std::vector<int> entries;
      for (int i = 0; i < count; ++i) {
        if (isAnyChanged(first + i * size, size)) entries.push_back(i);
      }
      // Marks the dictionary itself as changed, as the first flag below does for the buildings.
      stream.WriteBool(true);
      stream.WriteInt(0, 0, MaxInt);
      stream.WriteInt(static_cast<int>(entries.size()), 0, MaxInt);
      for (const int entry : entries) writeEntry(entry);
    };

    // The parts follow in the order in which Player declares them: buildings, timers, tiles.
    stream.WriteBool(true);
    for (int i = 0; i < 2000; ++i) {
      // Each of the 2,000 buildings gets a flag, changed or not, so no keys are written for them.
      stream.WriteBool(isAnyChanged(20 * i, 20));
      if (!isAnyChanged(20 * i, 20)) continue;
      writeRecord(20 * i, next.Buildings[buildings[i]].Fields());
      (*changes.mutable_buildings())[i] = nextMessage.buildings().at(i);
    }
    // A timer is a single leaf, so its value follows the key without a flag.
    writeDictionary(40000, 4000, 1, [&](int i) {
      const std::string name = Content::TimerName(i);
      stream.WriteString(name, 64);
      next.Timers[name].WriteBinary(stream);
      (*changes.mutable_timers())[name] = nextMessage.timers().at(name);
    });
    // Tile 5 has the key 15 and the leaves 44,015 to 44,017.
    writeDictionary(44000, 2000, 3, [&](int i) {
      const std::int32_t index = Content::TileIndex(i);
      stream.WriteInt(index, 0, MaxInt);
      writeRecord(44000 + 3 * i, next.Tiles[index].Fields());
      (*changes.mutable_tiles())[index] = nextMessage.tiles().at(index);
    });
    Delta = stream.ToArray();
    MessageDelta = changes.SerializeAsString();
  }
};

// The read and delta benchmarks write into this one instance, so a benchmark finds what those
// before it have left.
Data& Shared() {
  static Data data;
  return data;
}

void WriteOurs(benchmark::State& state) {
  BinaryWriteStream stream;
  for (auto _ : state) {
    stream.Reset();
    Shared().Live.WriteBinary(stream);
    // The copy into an array is timed as well, since SerializeAsString also returns a new string.
    benchmark::DoNotOptimize(stream.ToArray());
  }
  state.SetLabel(std::to_string(Shared().Image.size()) + " bytes");
}
void WriteOther(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Shared().Message.SerializeAsString());
  state.SetLabel(std::to_string(Shared().MessageImage.size()) + " bytes");
}
BENCHMARK(WriteOurs)->Name("DataTreeWrite/ours");
BENCHMARK(WriteOther)->Name("DataTreeWrite/other");

void ReadOurs(benchmark::State& state) {
  for (auto _ : state) {
    BinaryReadStream stream(Shared().Image);
    if (!Shared().Live.ReadImage(stream)) state.SkipWithError("unreadable");
  }
}
void ReadOther(benchmark::State& state) {
  for (auto _ : state) {
    // ParseFromString clears the message before reading, so the iterations do not add up.
    if (!Shared().Message.ParseFromString(Shared().MessageImage)) state.SkipWithError("unreadable");
  }
}
BENCHMARK(ReadOurs)->Name("DataTreeRead/ours");
BENCHMARK(ReadOther)->Name("DataTreeRead/other");

void DeltaOurs(benchmark::State& state) {
  for (auto _ : state) {
    BinaryReadStream stream(Shared().Delta);
    // The delta holds new values, not differences, so it can be applied over and over; from the
    // second iteration on it finds them in place.
    if (!Shared().Live.ReadDelta(stream)) state.SkipWithError("unreadable");
  }
  state.SetLabel(std::to_string(Shared().Delta.size()) + " bytes");
}
void DeltaOther(benchmark::State& state) {
  for (auto _ : state) {
    // Merging keeps the entries that the delta does not name; parsing would drop them.
    if (!Shared().Message.MergeFromString(Shared().MessageDelta)) state.SkipWithError("unreadable");
  }
  state.SetLabel(std::to_string(Shared().MessageDelta.size()) + " bytes");
}
BENCHMARK(DeltaOurs)->Name("DataTreeDelta/ours");
BENCHMARK(DeltaOther)->Name("DataTreeDelta/other");

}  // namespace

// Changing one observed leaf costs the same among 50,000 ("ours") as among 50 ("other").
namespace {

// The subscription holds the address of this Watcher, so it has to stay where it was made.
struct Watcher {
  DataObserver Observer;
  int Changes = 0;

  explicit Watcher(IData& data) : Observer(data) {
    Observer.Changed.Subscribe(On<&Watcher::OnChanged>(this));
    Observer.Activate();
  }
  void OnChanged(DataObserver&) {
    ++Changes;
    Observer.CompleteChanges();
  }
};

void ChangeOneOf(benchmark::State& state, int count) {
  ListData<LongData> leaves(MaxInt, [] { return LongData(0, MaxLong); });
  for (int i = 0; i < count; ++i) leaves.Add();
  // Made after the leaves were added, so the adding is not among the counted changes.
  const Watcher watcher(leaves);
  LongData& leaf = leaves[count / 2];
  for (auto _ : state) leaf.SetValue(leaf.Value() + 1);
  // More notices than writes are accepted, fewer are not. Each write adds 1, so it does change the
  // value.
  if (watcher.Changes < state.iterations()) state.SkipWithError("changes were missed");
}
BENCHMARK_CAPTURE(ChangeOneOf, many, 50000)->Name("ObservedLeafChange/ours");
BENCHMARK_CAPTURE(ChangeOneOf, few, 50)->Name("ObservedLeafChange/other");

}  // namespace
