/*
 * Checks the assets, runs one frame, and fails on anything logged from the application's start to
 * its end.
 */
#include <gmock/gmock.h>

#include "Engine/Application/Application.h"
#include "Engine/Tests/TemporaryFolder.h"

namespace Zendrik::Game {
namespace {

// Reads all that is authored, in the project's folder.
TEST(Content, HasNoMistakes) {
  std::vector<std::string> mistakes;
  const Framework::Listener log(Engine::Log::Written(),
                                [&](const Engine::LogEntry& entry) { mistakes.push_back(entry.Text); });
  const Engine::TemporaryFolder data;
  {
    // This block closes the application before the expectation, so that what it logs while closing
    // counts too.
    Engine::Application application({data, "Content"});
    application.Assets().CheckAll();
    application.Frames().Run(1);
  }
  EXPECT_THAT(mistakes, testing::IsEmpty());
}

}  // namespace
}  // namespace Zendrik::Game
