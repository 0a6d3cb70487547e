// Reading a 20 MB configuration into objects, against inflating its compressed file.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <memory>
#include <random>

#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"
#include "Orvane.Local.Shared/Serialization/BinarySerializer.h"

namespace {

using namespace Framework;
using Zendrik::Shared::Description;
using Zendrik::Shared::Descriptions;

struct Amount {
  virtual ~Amount() = default;
  static void DeclareVariants(Variants<std::shared_ptr<const Amount>> variants);
};
using AmountPointer = std::shared_ptr<const Amount>;

struct CounterAmount : Amount {
  std::string Counter;
  static void DeclareFields(Fields<CounterAmount> fields) { fields("counter", &CounterAmount::Counter); }
};
struct LongAmount : Amount {
  std::int64_t Value = 0;
  static void DeclareFields(Fields<LongAmount> fields) { fields("value", &LongAmount::Value, 0); }
};
struct DoubleAmount : Amount {
  double Value = 0;
  static void DeclareFields(Fields<DoubleAmount> fields) { fields("value", &DoubleAmount::Value, 0); }
};
// Gives the sum and the product one field list. It has no variant name of its own.
struct BinaryAmount : Amount {
  AmountPointer First;
  AmountPointer Second;
  static void DeclareFields(Fields<BinaryAmount> fields) {
    fields("first", &BinaryAmount::First);
    fields("second", &BinaryAmount::Second);
  }
};
struct AddAmount : BinaryAmount {};
struct MulAmount : BinaryAmount {};
struct RangeAmount : Amount {
  std::string Random;
  AmountPointer Min;
  AmountPointer Max;
  static void DeclareFields(Fields<RangeAmount> fields) {
    fields("random", &RangeAmount::Random);
    fields("min", &RangeAmount::Min);
    fields("max", &RangeAmount::Max);
  }
};
void Amount::DeclareVariants(Variants<AmountPointer> variants) {
  variants.Add<CounterAmount>("counter");
  variants.Add<AddAmount>("add");
  variants.Add<MulAmount>("mul");
  variants.Add<LongAmount>("long");
  variants.Add<DoubleAmount>("double");
  variants.Add<RangeAmount>("range");
}

struct Requirement {
  virtual ~Requirement() = default;
  static void DeclareVariants(Variants<std::shared_ptr<const Requirement>> variants);
};
using RequirementPointer = std::shared_ptr<const Requirement>;

// Has no fields, so one instance is enough; MakeRequirement hands out that instance instead of
// allocating.
struct TrueRequirement : Singleton<TrueRequirement, Requirement> {};
struct AmountRequirement : Requirement {
  std::int32_t Comparison = 0;
  AmountPointer First;
  AmountPointer Second;
  static void DeclareFields(Fields<AmountRequirement> fields) {
    fields("comparison", &AmountRequirement::Comparison, 0);
    fields("first", &AmountRequirement::First);
    fields("second", &AmountRequirement::Second);
  }
};
struct AndRequirement : Requirement {
  std::vector<RequirementPointer> Requirements;
  static void DeclareFields(Fields<AndRequirement> fields) { fields("requirements", &AndRequirement::Requirements); }
};
void Requirement::DeclareVariants(Variants<RequirementPointer> variants) {
  variants.Add<TrueRequirement>("true");
  variants.Add<AmountRequirement>("amount");
  variants.Add<AndRequirement>("and");
}

struct Reward {
  virtual ~Reward() = default;
  static void DeclareVariants(Variants<std::shared_ptr<const Reward>> variants);
};
using RewardPointer = std::shared_ptr<const Reward>;

struct CounterReward : Reward {
  std::string Counter;
  AmountPointer Value;
  static void DeclareFields(Fields<CounterReward> fields) {
    fields("counter", &CounterReward::Counter);
    fields("amount", &CounterReward::Value);
  }
};
struct CompositeReward : Reward {
  std::vector<RewardPointer> Rewards;
  static void DeclareFields(Fields<CompositeReward> fields) { fields("rewards", &CompositeReward::Rewards); }
};
// Held by value in WeightReward, so it needs no variants. MakeReward fills it with a braced list,
// which depends on the order of these members.
struct RewardEntry {
  std::int32_t Weight = 0;
  RewardPointer Value;
  RequirementPointer Condition;
  static void DeclareFields(Fields<RewardEntry> fields) {
    fields("weight", &RewardEntry::Weight, 0);
    fields("value", &RewardEntry::Value);
    fields("requirement", &RewardEntry::Condition);
  }
};
struct WeightReward : Reward {
  std::string Random;
  std::vector<RewardEntry> Rewards;
  static void DeclareFields(Fields<WeightReward> fields) {
    fields("random", &WeightReward::Random);
    fields("rewards", &WeightReward::Rewards);
  }
};
void Reward::DeclareVariants(Variants<RewardPointer> variants) {
  variants.Add<CompositeReward>("composite");
  variants.Add<CounterReward>("counter");
  variants.Add<WeightReward>("weight");
}

struct Price {
  std::string Counter;
  AmountPointer Value;
  static void DeclareFields(Fields<Price> fields) {
    fields("counter", &Price::Counter);
    fields("amount", &Price::Value);
  }
};

struct Action : Description {
  using Description::Description;
  std::vector<Price> Prices;
  RequirementPointer Condition;
  RewardPointer Result;
  std::string View;
  bool Silent = false;
  static void DeclareFields(Fields<Action> fields) {
    fields("prices", &Action::Prices);
    fields("requirement", &Action::Condition);
    fields("reward", &Action::Result);
    fields("view", &Action::View, "");
    fields("silent", &Action::Silent, false);
  }
};
struct Quest : Description {
  using Description::Description;
  RequirementPointer Condition;
  RewardPointer Result;
  std::string ClaimAction;
  std::string SkipAction;
  std::int64_t Duration = 0;
  bool Claimable = false;
  std::vector<std::int32_t> Steps;
  static void DeclareFields(Fields<Quest> fields) {
    fields("requirement", &Quest::Condition);
    fields("reward", &Quest::Result);
    fields("claim_action", &Quest::ClaimAction, "");
    fields("skip_action", &Quest::SkipAction, "");
    fields("duration", &Quest::Duration, 0);
    fields("claimable", &Quest::Claimable, false);
    fields("steps", &Quest::Steps);
  }
};
struct Configuration {
  Descriptions<Action> Actions;
  Descriptions<Quest> Quests;
  static void DeclareFields(Fields<Configuration> fields) {
    fields("actions", &Configuration::Actions);
    fields("quests", &Configuration::Quests);
  }
};

// Writes what a game designer would: nested rewards, round numbers, ids from a common vocabulary, and series of ten
// (levels, grades) that differ in their numbers only.
class Author {
 public:
  // "energy", "tavern_album", "winter_chest_12"
  std::string Id() {
    // Id picks with a literal 12, which has to stay the number of words here.
    static constexpr std::string_view Words[] = {"energy", "wood",  "dice",   "album", "builder", "season",
                                                 "pirate", "chest", "winter", "boss",  "tavern",  "harbour"};
    std::string id(Words[Pick(12)]);
    // 0 gives one word, 1 two words, 2 two words and a number from 0 to 39. That makes 12 + 144 +
    // 5,760 = 5,916 possible ids, far fewer than the entries of the configuration, so ids repeat
    // and Fill adds a suffix.
    const int kind = Pick(3);
    if (kind > 0) id.append("_").append(Words[Pick(12)]);
    if (kind > 1) id.append("_").append(std::to_string(Pick(40)));
    return id;
  }
  // At depths 0 to 2 ten outcomes are drawn: four long, one double, two counter, and one each of
  // range, add and mul. From depth 3 on, Pick(6) leaves four long, one double and one counter.
  // Those have no children, so the recursion ends.
  AmountPointer MakeAmount(int depth = 0) {
    const int kind = Pick(depth < 3 ? 10 : 6);
    // From 5 to 2,000 in steps of 5. The value comes from Vary, so it differs within a series
    // while the shape of the tree does not.
    if (kind < 4) return Make<LongAmount>([&](auto& made) { made.Value = 5 * (1 + Vary(400)); });
    if (kind < 5) return Make<DoubleAmount>([&](auto& made) { made.Value = 0.05 * Vary(60); });
    if (kind < 7) return Make<CounterAmount>([&](auto& made) { made.Counter = Id(); });
    if (kind < 8) {
      return Make<RangeAmount>([&](auto& made) {
        made.Random = Id();
        made.Min = MakeAmount(3);
        made.Max = MakeAmount(3);
      });
    }
    // One filler for both operators. At depth 2 it makes the operands at depth 3, so they are
    // leaves.
    const auto fill = [&](auto& made) {
      made.First = MakeAmount(depth + 1);
      made.Second = MakeAmount(depth + 1);
    };
    if (kind < 9) return Make<AddAmount>(fill);
    return Make<MulAmount>(fill);
  }
  // At depths 0 and 1, four outcomes in ten are true, four are comparisons and two are
  // conjunctions. At depth 2, Pick(8) rules out the conjunction, so the nesting ends there.
  RequirementPointer MakeRequirement(int depth = 0) {
    const int kind = Pick(depth < 2 ? 10 : 8);
    if (kind < 4) return TrueRequirement::Instance();
    if (kind < 8) {
      return Make<AmountRequirement>([&](auto& made) {
        made.Comparison = Pick(5);
        made.First = MakeAmount(2);
        made.Second = MakeAmount(3);
      });
    }
    return Make<AndRequirement>([&](auto& made) {
      for (int i = 2 + Pick(2); i > 0; --i) made.Requirements.push_back(MakeRequirement(depth + 1));
    });
  }
  // Six in ten are counters, two composites and two weighted lists. At depth 3, Pick(6) can give
  // just the counter, which ends the recursion.
  RewardPointer MakeReward(int depth = 0) {
    const int kind = Pick(depth < 3 ? 10 : 6);
    if (kind < 6) {
      return Make<CounterReward>([&](auto& made) {
        made.Counter = Id();
        made.Value = MakeAmount(1);
      });
    }
    if (kind < 8) {
      return Make<CompositeReward>([&](auto& made) {
        for (int i = 2 + Pick(3); i > 0; --i) made.Rewards.push_back(MakeReward(depth + 1));
      });
    }
    return Make<WeightReward>([&](auto& made) {
      made.Random = Id();
      for (int i = 2 + Pick(5); i > 0; --i) {
        // The braces evaluate left to right, so the draws from _series have a fixed order. The
        // weight, 10 to 100, uses Pick and therefore stays the same within a series. Depth 2 keeps
        // conjunctions out of the requirement.
        made.Rewards.push_back({10 * (1 + Pick(10)), MakeReward(depth + 1), MakeRequirement(2)});
      }
    });
  }
  void Fill(Configuration& configuration, int count) {
    for (int i = 0; i < count; ++i) {
      // Entries 0 to 9 start from seed 0, 10 to 19 from seed 1, and so on, so the ten of a series
      // repeat the same Pick draws: the same ids, kinds and list lengths. _numbers is not
      // reseeded, so their values go on changing. Swapping a Vary for a Pick, or the reverse,
      // changes what a series shares.
      _series.seed(static_cast<unsigned>(i / 10));
      // Within a series Id returns the same text here, so the index keeps the entries apart:
      // energy_10, energy_11.
      auto& action = configuration.Actions.Add<Action>(fmt::format("{}_{}", Id(), i));
      for (int j = Pick(3); j > 0; --j) action.Prices.push_back({Id(), MakeAmount(2)});
      action.Condition = MakeRequirement();
      action.Result = MakeReward();
      if (Pick(2)) action.View = Id();
      auto& quest = configuration.Quests.Add<Quest>(fmt::format("{}_{}", Id(), i));
      quest.Condition = MakeRequirement();
      quest.Result = MakeReward();
      quest.ClaimAction = Id();
      // Multiples of 60,000, at most 1,439 x 60,000 = 86,340,000, which still fits an int.
      quest.Duration = 60000 * Vary(1440);
      // The number of steps, 0 to 5, belongs to the series; their values, 0 to 99, do not.
      for (int j = Pick(6); j > 0; --j) quest.Steps.push_back(Vary(100));
    }
  }

 private:
  // Draws what shapes the tree. The unsigned remainder cannot be negative; count has to be above
  // 0.
  int Pick(int count) { return static_cast<int>(_series() % static_cast<unsigned>(count)); }
  // Draws from a generator of its own, so a call does not shift the Pick draws that follow.
  int Vary(int count) { return static_cast<int>(_numbers() % static_cast<unsigned>(count)); }
  template <class T, class Fill>
  static std::shared_ptr<const T> Make(Fill fill) {
    auto made = std::make_shared<T>();
    fill(*made);
    return made;
  }

  std::mt19937 _series;
  // Starts from the default seed, so each run of the program writes the same body.
  std::mt19937 _numbers;
};

// Built at the first call, which the benchmarks make before their timed loops. The 23,000 rounds
// of Fill give 46,000 descriptions.
const Bytes& Body() {
  static const Bytes body = [] {
    static Configuration configuration;
    Author().Fill(configuration, 23000);
    BinaryWriteStream stream;
    Zendrik::Shared::Serialization::Serialize(stream, configuration);
    return stream.ToArray();
  }();
  return body;
}

const Bytes& Compressed() {
  static const Bytes compressed = CompressGZip(Body());
  return compressed;
}

void Read(benchmark::State& state) {
  const Bytes& body = Body();
  for (auto _ : state) {
    BinaryReadStream stream(body);
    auto configuration = std::make_unique<Configuration>();
    if (!Zendrik::Shared::Serialization::TryDeserialize(stream, *configuration)) state.SkipWithError("not read");
    // Destroying the objects is not part of reading, so the clock stands still for it.
    state.PauseTiming();
    configuration.reset();
    state.ResumeTiming();
  }
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * body.size()));
}

void Inflate(benchmark::State& state) {
  const Bytes& compressed = Compressed();
  Bytes content(Body().size());
  for (auto _ : state) {
    if (GZipSource(compressed).Read(content) != content.size()) state.SkipWithError("not inflated");
  }
  // Counts inflated bytes, not compressed ones, so the rate can be compared with that of Read.
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * content.size()));
  state.counters["compressed"] = static_cast<double>(compressed.size());
}

// A first read also waits for the system to hand out fresh pages, four times as many as the body has. So each of these
// runs is a process of its own, which is given its input as a file and prints the seconds that it took.
void InFreshProcess(benchmark::State& state, const char* work, const Bytes& input) {
  // A file in memory, without a path on disk; the child reaches it through /proc.
  const int file = memfd_create("configuration", 0);
  const bool isWritten = write(file, input.data(), input.size()) == std::ssize(input);
  // Runs this same executable again, as in "/proc/4242/exe read 20000000", with the file as its
  // standard input. The process id is spelled out because /proc/self would mean the shell that
  // popen starts. Opening the path anew gives each child a file position of its own.
  const std::string command =
      fmt::format("/proc/{0}/exe {1} {2} </proc/{0}/fd/{3}", getpid(), work, Body().size(), file);
  for (auto _ : state) {
    FILE* child = popen(command.c_str(), "r");
    double seconds = 0;
    const bool isRead = child && std::fscanf(child, "%lf", &seconds) == 1;
    // pclose waits for the child and returns its exit status. It stands before the check of
    // isRead, so a child that was started is waited for even if it printed nothing.
    if (!child || pclose(child) != 0 || !isRead || !isWritten) return state.SkipWithError("the fresh process failed");
    // The child's own measurement, without the start of the process or the loading of its input.
    // It counts because of UseManualTime.
    state.SetIterationTime(seconds);
  }
  close(file);
}

int RunFresh(std::string_view work, std::size_t bodySize) {
  // Seeking to the end tells the size, so the input has to be a seekable file and not a pipe.
  // pread takes its offset as an argument, so the moved position does not matter.
  Bytes input(static_cast<std::size_t>(lseek(STDIN_FILENO, 0, SEEK_END)));
  if (pread(STDIN_FILENO, input.data(), input.size(), 0) != std::ssize(input)) return 1;
  const auto start = std::chrono::steady_clock::now();
  bool isDone = false;
  if (work == "read") {
    BinaryReadStream stream(input);
    // Not freed, so the measured time holds no destruction.
    isDone = Zendrik::Shared::Serialization::TryDeserialize(stream, *new Configuration);
  } else {
    // The new array is left uninitialized, so its pages are first written by the inflating itself,
    // within the measured time. The size has to be passed in, as the input here is the compressed
    // file.
    isDone = GZipSource(input).Read({new std::uint8_t[bodySize], bodySize}) == bodySize;
  }
  fmt::print("{}\n", std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  return isDone ? 0 : 1;
}

void ReadCold(benchmark::State& state) {
  InFreshProcess(state, "read", Body());
}

void InflateCold(benchmark::State& state) {
  InFreshProcess(state, "inflate", Compressed());
}

BENCHMARK(Read)->Name("ReadConfiguration/ours")->Unit(benchmark::kMillisecond);
BENCHMARK(Inflate)->Name("ReadConfiguration/other")->Unit(benchmark::kMillisecond);
BENCHMARK(ReadCold)->Name("ColdConfiguration/ours")->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(InflateCold)->Name("ColdConfiguration/other")->Unit(benchmark::kMillisecond)->UseManualTime();

}  // namespace

int main(int count, char** texts) {
  // Google Benchmark's options begin with a dash, so two of them do not match, while "read
  // 20000000" does. Returning here leaves the child with the default malloc settings.
  if (count == 3 && texts[1][0] != '-') return RunFresh(texts[1], std::stoul(texts[2]));
  // Between the runs in this process, memory stays with it.
  mallopt(M_MMAP_THRESHOLD, 1 << 30);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  benchmark::Initialize(&count, texts);
  benchmark::RunSpecifiedBenchmarks();
}
