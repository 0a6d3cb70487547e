// ServerGrowth: one player's action at an empty server, over the same with 1,000 players stored and 50 connected.
// Each action is a second after the last, so four ticks come with it.
#include <benchmark/benchmark.h>

#include <deque>

#include "Engine/Tests/TemporaryFolder.h"
#include "LocalServer/Companion.h"

namespace {

using namespace LocalServer;

// The order of the fields counts: the players go first, then the services they were made with, and
// last the clock and the folder that the services were given.
struct Server {
  Server(int stored, int connected) {
    Now.Set(1'800'000'000'000);
    const ServicesOptions options{.Seed = 1, .Now = &Now, .StartAt = "everything"};
    Services.emplace(Folder, options);
    for (int i = 0; i < stored; ++i) {
      Now.Set(Services->Room.Now() + 1000);
      Companion(*Services, std::to_string(i)).Leave();
    }
    // Ends the services that took in the stored players and starts new ones on the same folder and
    // clock.
    Services.emplace(Folder, options);
    // These names start at 0 again, so at the crowded server the 50 are among the 1,000 stored
    // before. A deque doesn't move its elements as it grows.
    for (int i = 0; i < connected; ++i) Players.emplace_back(*Services, std::to_string(i));
  }

  Engine::TemporaryFolder Folder;
  Framework::SetNow Now;
  std::optional<LocalServices> Services;
  std::deque<Companion> Players;
};

void Act(benchmark::State& state, Server& server) {
  Companion& player = server.Players.front();
  const auto& actions = player.Metadata().Actions;
  bool isRaised = false;
  for (auto _ : state) {
    for (int tick = 0; tick < 1000 / UserRoom::TickMs; ++tick) {
      server.Now.Set(server.Services->Room.Now() + UserRoom::TickMs);
      server.Services->Serve();
    }
    // Alternates between the two, beginning with set_rate_2, so within a run no action repeats the
    // one before it.
    const auto& bet = actions.Get((isRaised = !isRaised) ? "set_rate_2" : "set_rate_1");
    if (player.Send(Zendrik::Shared::ActionMakeRequest(actions.Enum(), bet, server.Services->Room.Now())).IsLeft()) {
      return state.SkipWithError("the action was refused");
    }
  }
}

void Crowded(benchmark::State& state) {
  // Kept between calls of the benchmark, so the 1,000 players are set up once and outside the
  // timed loop.
  static Server server(1000, 50);
  Act(state, server);
}

void Empty(benchmark::State& state) {
  static Server server(0, 1);
  Act(state, server);
}

BENCHMARK(Crowded)->Name("ServerGrowth/ours")->UseRealTime();
BENCHMARK(Empty)->Name("ServerGrowth/other")->UseRealTime();

}  // namespace
