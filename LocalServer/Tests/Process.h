#pragma once

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "Engine/Storage/Files.h"

namespace LocalServer {

inline void WaitUntil(const std::string& what, const std::function<bool()>& condition) {
  using namespace std::chrono_literals;
  for (const auto start = std::chrono::steady_clock::now(); !condition(); std::this_thread::sleep_for(2ms)) {
    if (std::chrono::steady_clock::now() - start > 90s) throw std::runtime_error("It never came about that " + what);
  }
}

// A copy of the test's process that runs the function, and writes its output into a file. It is killed with its owner.
// The test must have no other threads.
class Process {
 public:
  Process(std::filesystem::path output, const std::function<void()>& run) : _output(std::move(output)) {
    const int file = open(_output.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND, 0600);
    std::fflush(nullptr);
    _id = fork();
    if (_id < 0) throw std::runtime_error("no process");
    if (_id == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      for (const int stream : {STDOUT_FILENO, STDERR_FILENO}) dup2(file, stream);
      [&]() noexcept { run(); }();
      _exit(0);
    }
    close(file);
  }
  Process(const Process&) = delete;
  ~Process() { Kill(); }

  std::string Output() const { return Engine::ReadWholeFile(_output); }
  void Signal(int signal) const { kill(_id, signal); }
  // As waitpid gives it; nothing while it runs.
  std::optional<int> Status() {
    if (int status; !_status && waitpid(_id, &status, WNOHANG) == _id) _status = status;
    return _status;
  }
  // False when it had ended by itself.
  bool Kill() {
    if (Status()) return false;
    Signal(SIGKILL);
    waitpid(_id, &_status.emplace(), 0);
    return true;
  }

 private:
  const std::filesystem::path _output;
  pid_t _id;
  std::optional<int> _status;
};

// Becomes the program local-server, which the build has put beside the library.
inline void ExecuteServer(std::vector<std::string> arguments) {
  arguments.insert(arguments.begin(),
                   std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../LocalServer/local-server");
  std::vector<char*> texts;
  for (std::string& argument : arguments) texts.push_back(argument.data());
  texts.push_back(nullptr);
  execv(texts[0], texts.data());
  std::perror(texts[0]);
}

struct ServerProcess : Process {
  // Returns once it listens, or has ended.
  ServerProcess(const std::filesystem::path& output, const std::vector<std::string>& arguments)
      : Process(output, [&] { ExecuteServer(arguments); }) {
    WaitUntil("the server starts", [&] {
      const std::string text = Output();
      const std::size_t begin = text.find("http://"), end = text.find('\n', begin);
      if (end != std::string::npos) Url = text.substr(begin, end - begin);
      return !Url.empty() || Status();
    });
  }

  std::string Url;  // empty where it has not started
};

}  // namespace LocalServer
