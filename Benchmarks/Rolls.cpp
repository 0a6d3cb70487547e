// A roll with all that follows from it (steps, fights, cards, new tiles) must cost the same for a veteran as for a new
// player, and whatever else the configuration holds. Run from the project's root.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "LocalGame/RandomMoves.h"
#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace {

using namespace Zendrik;
using namespace Zendrik::Shared;

constexpr int Batch = 1000;

class Roller {
 public:
  // Plays the given number of rolls before anyone measures, so a roller starts out with that much
  // behind it.
  Roller(const Metadata& configuration, int rollsBehind) : _user(configuration) {
    LocalGame::SetUpNewPlayer(_user, 1, 1'700'000'000'000);
    _user.ActivateAll();
    Roll(rollsBehind);
  }
  ~Roller() { _user.DeactivateAll(); }

  // Makes chosen moves until the given number of them were dice rolls. Other actions are carried
  // out as well but not counted, so the time of a roll includes what is done between rolls.
  void Roll(int rolls) {
    const ActionDescription* roll = &_user.Metadata().Actions.Get("dice_roll");
    while (rolls > 0) {
      const ActionDescription* action = _moves.Choose(_user);
      if (action) benchmark::DoNotOptimize(action->Make(_user).AsRight());
      // Compares addresses, so Choose has to return the configuration's own description and not a
      // copy.
      if (action == roll) --rolls;
      // The clock moves on by a second after an action. If there is nothing to do it skips a day
      // instead, and the loop tries again.
      _user.Time().CurrentTime.SetValue(_user.Time().Now() + (action ? 1000 : DayMs));
    }
  }

  // The board comes and goes, so one image says little.
  std::size_t LargestImageOfNextBatch() {
    // Writes the whole state after each of 1,000 rolls and keeps the greatest size. The player is
    // 1,000 rolls older afterwards.
    std::size_t largest = 0;
    for (int i = 0; i < Batch; ++i) {
      Roll(1);
      Framework::BinaryWriteStream stream;
      _user.WriteBinary(stream);
      largest = std::max(largest, stream.ToArray().size());
    }
    return largest;
  }

 private:
  UserClientData _user;
  LocalGame::RandomMoves _moves{1};
};

const Metadata& GameConfiguration() {
  static const auto configuration = LocalGame::LoadConfiguration();
  return *configuration;
}

// Adds 10,000 counters and as many actions to the real configuration. For i = 7 the texts are
// ,"more_7": "default" and an action add_more_7 whose reward names that counter. The comma goes
// before each item but the first, as JSON allows none at the end; doubled braces come out as
// single ones.
std::string LargeConfigurationJson() {
  std::string counters, actions;
  for (int i = 0; i < 10'000; ++i) {
    const char* comma = i ? "," : "";
    counters += fmt::format(R"({}"more_{}": "default")", comma, i);
    actions += fmt::format(R"({0}"add_more_{1}": {{"reward": {{"counter": ["more_{1}", 1]}}}})", comma, i);
  }
  std::vector<Serialization::ConfigurationSource> sources{
      {"more", fmt::format(R"({{"counters": {{{}}}, "actions": {{{}}}}})", counters, actions)}};
  // A directory is listed in no particular order. The set sorts the paths, so the sources are
  // joined in the same order each time.
  const std::set<std::filesystem::path> files(std::filesystem::directory_iterator("Content/Configuration"), {});
  for (const std::filesystem::path& file : files) {
    std::ifstream input(file);
    if (file.extension() == ".json") sources.push_back({file, std::string(std::istreambuf_iterator<char>(input), {})});
  }
  return Serialization::JoinSources(sources);
}

void SecondThousand(benchmark::State& state, const Metadata& configuration) {
  std::optional<Roller> roller;
  for (auto _ : state) {
    state.PauseTiming();
    // Replaces the player of the last round with one that has 1,000 rolls behind it. Both the old
    // one's end and the new one's start fall into the pause, so just rolls 1,001 to 2,000 are
    // timed.
    roller.emplace(configuration, Batch);
    state.ResumeTiming();
    roller->Roll(Batch);
  }
  state.SetItemsProcessed(state.iterations() * Batch);
}

void NewPlayer(benchmark::State& state) {
  SecondThousand(state, GameConfiguration());
}

void NewPlayerOfLargeConfiguration(benchmark::State& state) {
  // The library may call a benchmark several times to find its number of iterations; being static,
  // the configuration is built once.
  static const TestConfiguration configuration(LargeConfigurationJson());
  SecondThousand(state, configuration);
}

// One and the same player, who only grows older from run to run.
void Veteran(benchmark::State& state) {
  static Roller veteran(GameConfiguration(), 99 * Batch);
  // The order of these two matters: the veteran has 99,000 rolls behind it and gets 1,000 more
  // here, so timing starts at 100,000. The early size comes from rolls 1,001 to 2,000 of another
  // player.
  static const std::size_t lateSize = veteran.LargestImageOfNextBatch();
  static const std::size_t earlySize = Roller(GameConfiguration(), Batch).LargestImageOfNextBatch();
  // An early size of 50,000 bytes allows up to 100,000 later. Beyond that the benchmark reports an
  // error instead of a time.
  if (lateSize > 2 * earlySize) return state.SkipWithError("the state has more than doubled");

  for (auto _ : state) veteran.Roll(Batch);
  state.SetItemsProcessed(state.iterations() * Batch);
  state.counters["early_bytes"] = static_cast<double>(earlySize);
  state.counters["late_bytes"] = static_cast<double>(lateSize);
}

BENCHMARK(Veteran)->Name("RollGrowth/ours");
BENCHMARK(NewPlayer)->Name("RollGrowth/other");
BENCHMARK(NewPlayerOfLargeConfiguration)->Name("RollConfiguration/ours");
// The same function is registered under two names, so that either comparison has its own partner.
BENCHMARK(NewPlayer)->Name("RollConfiguration/other");

}  // namespace
