/*
 * Plays each file in tools/tours to its end as a test of its own. The names are gathered when the
 * suite is instantiated, sorted, and lead back to the .play files as the test's parameter.
 */
#include "Zendrik.Scripts/Play/Tour.h"

#include <gmock/gmock.h>

#include "Engine/Tests/TemporaryFolder.h"

namespace Zendrik::Game {
namespace {

std::vector<std::string> NamesOfTours() {
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator("tools/tours")) names.push_back(file.path().stem());
  std::ranges::sort(names);
  return names;
}

using EveryTour = testing::TestWithParam<std::string>;

TEST_P(EveryTour, GoesToItsEnd) {
  const Engine::TemporaryFolder folder;
  Tour tour("tools/tours/" + GetParam() + ".play", folder);
  // A picture takes a frame in which no time passes.
  tour.Play([](const std::filesystem::path&) { Engine::FrameLoop::Current().Step({}); });
}

INSTANTIATE_TEST_SUITE_P(, EveryTour, testing::ValuesIn(NamesOfTours()), [](const auto& tour) {
  std::string name = tour.param;
  // GoogleTest allows no dashes in test names.
  std::ranges::replace(name, '-', '_');
  return name;
});

}  // namespace
}  // namespace Zendrik::Game
