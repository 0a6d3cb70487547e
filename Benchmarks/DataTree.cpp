#include <benchmark/benchmark.h>

#include <array>
#include <functional>
#include <random>
#include <set>
#include <string>

#include "DataTree.pb.h"
#include "Orvane.Framework/Replication/DictionaryData.h"
#include "Orvane.Framework/Replication/ListData.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"

// A tree like a player's state, of 50,000 numbers, texts and dictionary entries, written whole, read into a live tree
// and patched at one leaf in a hundred; against Protocol Buffers with messages of the same shape and content.
namespace {

using namespace Framework;
using namespace Framework::Replication;

struct Place : EnumItem {
  Place(std::string id, Enum<Place>& registry) : EnumItem(std::move(id), registry) {}
};
struct Places : Enum<Place> {
  explicit Places(int count) {
    for (int i = 0; i < count; ++i) _places.push_back(std::make_unique<Place>("place_" + std::to_string(i), *this));
  }

 private:
  std::vector<std::unique_ptr<Place>> _places;
};
const Places workers(60);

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
  ReferenceData<Place> Worker{*this, "worker", workers};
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

  const IData& Leaf(int index) const {
    const IData* leaves[] = {&IsOpen, &IsSeen,    &IsDamaged, &Grade,  &Progress, &State,     &Visits,
                             &Stored, &Collected, &Worker,    &Amount, &Spent,    &StartedTs, &FinishedTs,
                             &Seed,   &Speed,     &Bonus,     &Owner,  &Title,    &Skin};
    return *leaves[index];
  }
};

template <class T>
struct Ten : CompositeData {
  Child<T> A{*this, "a"}, B{*this, "b"}, C{*this, "c"}, D{*this, "d"}, E{*this, "e"};
  Child<T> F{*this, "f"}, G{*this, "g"}, H{*this, "h"}, I{*this, "i"}, J{*this, "j"};

  T& operator[](int index) {
    T* all[] = {&A, &B, &C, &D, &E, &F, &G, &H, &I, &J};
    return *all[index];
  }
};
using Street = Ten<Building>;
using District = Ten<Street>;
using City = Ten<District>;

struct Tile : CompositeData {
  IntData Kind{*this, "kind", 0, 60};
  BoolData IsOpen{*this, "is_open"};
  LongData Reward{*this, "reward", 0, MaxLong};
};
struct Player : CompositeData {
  Child<City> OldCity{*this, "old_city"};
  Child<City> NewCity{*this, "new_city"};
  DictionaryData<std::string, LongData> Timers{
      *this, "timers", MaxInt, {64}, [](auto) { return LongData(0, MaxLong); }};
  DictionaryData<std::int32_t, Tile> Tiles{*this, "tiles", MaxInt, {0, MaxInt}};

  // The buildings of both cities have numbers from 0 to 1999.
  Building& BuildingAt(int number) {
    City& city = number < 1000 ? OldCity : NewCity;
    return city[number / 100 % 10][number / 10 % 10][number % 10];
  }
};
google::protobuf::Message& Part(google::protobuf::Message& message, int index) {
  return *message.GetReflection()->MutableMessage(&message, message.GetDescriptor()->field(index));
}
other::Building& BuildingAt(other::Player& player, int number) {
  google::protobuf::Message& city = Part(player, number / 1000);
  return static_cast<other::Building&>(Part(Part(Part(city, number / 100 % 10), number / 10 % 10), number % 10));
}

// The same random content for both.
class Content {
 public:
  explicit Content(unsigned seed) : _random(seed) {}

  static std::string Timer(int number) { return "timer_" + std::to_string(7919 * number); }
  static std::int32_t Tile(int number) { return 3 * number; }

  void Fill(Player& player, other::Player& message) {
    for (int i = 0; i < 2000; ++i) Fill(player.BuildingAt(i), BuildingAt(message, i));
    for (int i = 0; i < 4000; ++i) {
      const std::int64_t due = Time();
      player.Timers.Add(Timer(i)).SetValue(due);
      (*message.mutable_timers())[Timer(i)] = due;
    }
    for (int i = 0; i < 2000; ++i) {
      ::Tile& tile = player.Tiles.Add(Tile(i));
      other::Tile& same = (*message.mutable_tiles())[Tile(i)];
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
    const int worker = static_cast<int>(Number(1, 59));
    building.Worker.SetValue(&workers[worker]);
    same.set_worker(worker);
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

  // 500 leaves get the values of another player. The leaves have numbers: 40,000 in buildings, then 4,000 timers, then
  // 6,000 in tiles.
  void MakeDeltas() {
    Player next;
    other::Player nextMessage, changes;
    Content(2).Fill(next, nextMessage);
    std::mt19937 random(3);
    std::set<int> leaves;
    while (leaves.size() < 500) leaves.insert(static_cast<int>(random() % 50000));

    BinaryWriteStream stream;
    // Marks a record with so many leaves, the first of which is given.
    const auto mark = [&](int first, int count) {
      const auto changed = leaves.lower_bound(first);
      const bool isChanged = changed != leaves.end() && *changed < first + count;
      stream.WriteBool(isChanged);
      return isChanged;
    };
    const std::function<void(int, int)> write = [&](int first, int count) {
      if (!mark(first, count)) return;
      if (count > 20) {
        const int parts = count > 20000 ? 2 : 10;
        for (int i = 0; i < parts; ++i) write(first + i * (count / parts), count / parts);
        return;
      }
      for (int leaf = 0; leaf < 20; ++leaf) {
        if (!mark(first + leaf, 1)) continue;
        next.BuildingAt(first / 20).Leaf(leaf).WriteBinary(stream);
        other::Building only = BuildingAt(nextMessage, first / 20);
        for (int i = 0; i < 20; ++i) {
          if (i != leaf) only.GetReflection()->ClearField(&only, only.GetDescriptor()->field(i));
        }
        BuildingAt(changes, first / 20).MergeFrom(only);
      }
    };
    write(0, 20000);
    write(20000, 20000);
    std::vector<std::string> timers;
    std::vector<int> tiles;
    for (int i = 0; i < 4000; ++i) {
      if (leaves.contains(40000 + i)) timers.push_back(Content::Timer(i));
    }
    for (int i = 0; i < 2000; ++i) {
      const auto changed = leaves.lower_bound(44000 + 3 * i);
      if (changed != leaves.end() && *changed < 44000 + 3 * i + 3) tiles.push_back(i);
    }
    stream.WriteBool(true);
    stream.WriteInt(0, 0, MaxInt);  // removed
    stream.WriteInt(static_cast<int>(timers.size()), 0, MaxInt);
    for (const std::string& timer : timers) {
      stream.WriteString(timer, 64);
      next.Timers[timer].WriteBinary(stream);
      (*changes.mutable_timers())[timer] = nextMessage.timers().at(timer);
    }
    stream.WriteBool(true);
    stream.WriteInt(0, 0, MaxInt);
    stream.WriteInt(static_cast<int>(tiles.size()), 0, MaxInt);
    for (const int tile : tiles) {
      stream.WriteInt(Content::Tile(tile), 0, MaxInt);
      const ::Tile& value = next.Tiles[Content::Tile(tile)];
      const IData* fields[] = {&value.Kind, &value.IsOpen, &value.Reward};
      for (int i = 0; i < 3; ++i) {
        if (mark(44000 + 3 * tile + i, 1)) fields[i]->WriteBinary(stream);
      }
      // An entry of a map is replaced as a whole.
      (*changes.mutable_tiles())[Content::Tile(tile)] = nextMessage.tiles().at(Content::Tile(tile));
    }
    Delta = stream.ToArray();
    MessageDelta = changes.SerializeAsString();
  }
};

Data& Shared() {
  static Data data;
  return data;
}

void WriteOurs(benchmark::State& state) {
  BinaryWriteStream stream;
  for (auto _ : state) {
    stream.Reset();
    Shared().Live.WriteBinary(stream);
    benchmark::DoNotOptimize(stream.ToArray());
  }
  state.counters["bytes"] = static_cast<double>(Shared().Image.size());
}
void WriteOther(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Shared().Message.SerializeAsString());
  state.counters["bytes"] = static_cast<double>(Shared().MessageImage.size());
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
    if (!Shared().Message.ParseFromString(Shared().MessageImage)) state.SkipWithError("unreadable");
  }
}
BENCHMARK(ReadOurs)->Name("DataTreeRead/ours");
BENCHMARK(ReadOther)->Name("DataTreeRead/other");

void DeltaOurs(benchmark::State& state) {
  for (auto _ : state) {
    BinaryReadStream stream(Shared().Delta);
    if (!Shared().Live.ReadDelta(stream)) state.SkipWithError("unreadable");
  }
  state.counters["bytes"] = static_cast<double>(Shared().Delta.size());
}
void DeltaOther(benchmark::State& state) {
  for (auto _ : state) {
    if (!Shared().Message.MergeFromString(Shared().MessageDelta)) state.SkipWithError("unreadable");
  }
  state.counters["bytes"] = static_cast<double>(Shared().MessageDelta.size());
}
BENCHMARK(DeltaOurs)->Name("DataTreeDelta/ours");
BENCHMARK(DeltaOther)->Name("DataTreeDelta/other");

}  // namespace

// Changing one observed leaf costs the same among 50,000 ("ours") as among 50 ("other").
namespace {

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
  const Watcher watcher(leaves);
  LongData& leaf = leaves[count / 2];
  for (auto _ : state) leaf.SetValue(leaf.Value() + 1);
  if (watcher.Changes < state.iterations()) state.SkipWithError("changes were missed");
}
BENCHMARK_CAPTURE(ChangeOneOf, many, 50000)->Name("ObservedLeafChange/ours");
BENCHMARK_CAPTURE(ChangeOneOf, few, 50)->Name("ObservedLeafChange/other");

}  // namespace
