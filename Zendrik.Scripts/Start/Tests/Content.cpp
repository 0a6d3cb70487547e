#include <gmock/gmock.h>
#include <unistd.h>

#include <fstream>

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
    Engine::Application application({data, "Content"});
    for (const auto& file : std::filesystem::recursive_directory_iterator("Content")) {
      if (file.path().extension() != ".json") continue;
      const std::string address = file.path().stem();
      char first = 0;
      std::ifstream(file.path()) >> first;
      if (first == '[') {
        application.Assets().OpenScene(address, Engine::Assets::Activation::Later);
      } else {
        application.Assets().Load<Engine::Entity>(address);
      }
    }
    application.Frames().Run(1);
  }
  EXPECT_THAT(mistakes, testing::IsEmpty());
}

}  // namespace
}  // namespace Zendrik::Game
