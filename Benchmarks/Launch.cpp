// The client's second launch, in a window that the processor draws: "Launch" is a second over the time from the start
// of the program until the board is uncovered. Run from the project's root.
#include <fcntl.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <csignal>
#include <string>
#include <vector>

#include "Engine/Tests/TemporaryFolder.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace {

// Runs for as long as it is kept, and is heard on one of its outputs.
class Program {
 public:
  // The words are taken by value because the spawn call wants pointers to mutable characters, and
  // these have to stay valid until it returns.
  Program(std::vector<std::string> words, int output) {
    int ends[2];
    // Both ends close themselves when a program is started. The copy that dup2 makes doesn't
    // inherit the flag, so the new program keeps just its output.
    if (pipe2(ends, O_CLOEXEC) != 0) throw Framework::Error("There is no pipe.");
    _heard = fdopen(ends[0], "r");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], output);
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    const int error = posix_spawnp(&_process, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    // While this process held a writing end too, reading would not come to an end after the
    // program has closed its own.
    close(ends[1]);
    if (error != 0) throw Framework::Error(words[0] + " does not start.");
  }
  // The order matters: after the signal the rest of the output is read up to its end, so that a
  // program still writing can't block on a full pipe, and then waitpid collects the process so
  // that no zombie stays.
  ~Program() {
    kill(_process, SIGTERM);
    while (fgetc(_heard) != EOF) continue;
    fclose(_heard);
    waitpid(_process, nullptr, 0);
  }
  Program(const Program&) = delete;
  Program& operator=(const Program&) = delete;

  // Reads letter by letter, drops lines that begin otherwise, and returns the match without its
  // line break. An empty beginning accepts the first line. Output that ends before a match throws,
  // even if its unfinished last line would have fitted.
  std::string WaitForLine(std::string_view beginning) {
    std::string line;
    for (int letter; (letter = fgetc(_heard)) != EOF;) {
      if (letter != '\n') {
        line += static_cast<char>(letter);
      } else if (line.starts_with(beginning)) {
        return line;
      } else {
        line.clear();
      }
    }
    throw Framework::Error(fmt::format("It ended without a line \"{}\".", beginning));
  }

 private:
  pid_t _process = 0;
  FILE* _heard = nullptr;
};

void Measure() {
  using Clock = std::chrono::steady_clock;
  const Engine::TemporaryFolder folder;
  // With -displayfd the X server picks a free display and writes its number to that descriptor
  // once it is ready, so a reply of "1" gives ":1". The variable has to be set before a client
  // starts, for the client inherits it.
  Program screen({"Xvfb", "-displayfd", "1", "-screen", "0", "1280x1200x24"}, STDOUT_FILENO);
  setenv("DISPLAY", (":" + screen.WaitForLine("")).c_str(), true);
  const auto launch = [&] {
    const Clock::time_point start = Clock::now();
    Program client({CLIENT, "--data", folder.string(), "--start-at", "board", "--guest"}, STDERR_FILENO);
    client.WaitForLine("Uncovered");
    // The time is taken before the client's destructor runs, so shutting it down doesn't count.
    return std::chrono::duration<double>(Clock::now() - start).count();
  };
  // This launch runs on a new folder and is reported apart; the nine after it share the folder
  // that it leaves behind.
  fmt::print(stderr, "The first launch takes {:.2f} s.\n", launch());
  std::array<double, 9> seconds;
  std::ranges::generate(seconds, launch);
  std::ranges::sort(seconds);
  fmt::print(stderr, "The second takes {:.2f} s, from {:.2f} to {:.2f}.\n", seconds[4], seconds.front(),
             seconds.back());
  // Index 4 of nine sorted times is the median. If it is 0.5 s, this prints 2.00, so more is
  // better.
  fmt::print("ratio Launch {:.2f}\n", 1 / seconds[4]);
}

}  // namespace

int main() {
  try {
    Measure();
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
