// The whole client shows each finished base at 540 x 960. "Base" and its number is a thirtieth of a second over the
// time of the middle one of its frames. Run from the project's root.
#include <fmt/format.h>

#include "Engine.Devices/Drawing/GlDevice.h"
#include "Engine.Devices/Window/Display.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"

int main() {
  using Clock = std::chrono::steady_clock;
  const Engine::TemporaryFolder folder;
  Zendrik::Game::SteppedGame game(folder);
  game.StartAt = "board+base";
  Engine::GlDevice* device = nullptr;
  game.MakeDevices = [&] {
    const auto made =
        std::make_shared<Engine::Display>(Engine::Display::Kind::Unseen, "", Engine::IntVector2{540, 960});
    device = &made->Device();
    device->IsWatched = false;
    return made;
  };
  game.Start();

  // All but the last piece, with which the player would be taken to the next.
  for (int base = 0; const char* last : {"base_1_3_4", "base_2_2_4", "base_3_2_4"}) {
    Zendrik::Game::BuildUpTo(game, last);
    game.Player.Run("wait ShelterButton\nframes 10\nclick ShelterButton\nwait BuildingCard4\nframes 120");
    device->IsWatched = true;
    std::vector<std::chrono::duration<double>> times;
    for (int frame = 0; frame < 91; ++frame) {
      const Clock::time_point start = Clock::now();
      game.Player.Frames(1);
      glFinish();
      times.push_back(Clock::now() - start);
    }
    device->IsWatched = false;
    std::ranges::sort(times);
    fmt::print("ratio Base{} {:.2f}\n", ++base, 1 / (30 * times[times.size() / 2].count()));
  }
}
