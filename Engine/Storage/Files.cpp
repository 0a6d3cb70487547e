#include "Engine/Storage/Files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <system_error>

#include "Engine/Log/Log.h"
#include "Engine/Storage/Flushing.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;

// Throws the error that the system has just reported, for this file.
[[noreturn]] void Fail(const fs::path& path) {
  throw std::system_error(errno, std::generic_category(), path.string());
}

// An open file or folder. The destructor closes it.
class Descriptor {
 public:
  Descriptor(const fs::path& path, int flags)
      : _path(path), _descriptor(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {
    if (_descriptor < 0) Fail(path);
  }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  ~Descriptor() { ::close(_descriptor); }

  // Writes all of the content to the file.
  void Write(std::string_view content) const {
    // The system may write only a part of it, or stop because of a signal. So this goes on until nothing is left.
    while (!content.empty()) {
      const ssize_t written = ::write(_descriptor, content.data(), content.size());
      if (written < 0 && errno != EINTR) Fail(_path);
      if (written > 0) content.remove_prefix(static_cast<std::size_t>(written));
    }
  }
  // Waits until what was written is really on the disk.
  void Flush() const {
    if (FilesWaitForDisk && ::fsync(_descriptor) != 0) Fail(_path);
  }
  // Some file systems, such as the shared folders of virtual machines, can flush files, but no folders.
  void FlushIfPossible() const {
    if (FilesWaitForDisk && ::fsync(_descriptor) != 0 && errno != EINVAL) Fail(_path);
  }

 private:
  const fs::path& _path;
  int _descriptor;
};

}  // namespace

std::string ReadWholeFile(const fs::path& path) {
  std::string content(fs::file_size(path), '\0');
  std::ifstream file(path, std::ios::binary);
  if (!file.read(content.data(), static_cast<std::streamsize>(content.size()))) Fail(path);
  return content;
}

// Returns the path of a file in the folder. Throws for names that could lead out of the folder.
fs::path Files::Path(std::string_view name) const {
  constexpr std::string_view forbidden("/\\\0", 3);
  if (name.empty() || name.front() == '.' || name.find_first_of(forbidden) != name.npos) {
    throw Framework::ArgumentError(fmt::format("\"{}\" is not a file name.", name));
  }
  return _folder / name;
}

bool Files::Has(std::string_view name) const {
  return fs::is_regular_file(Path(name));
}

std::optional<std::string> Files::Read(std::string_view name) const {
  const fs::path path = Path(name);
  if (!fs::is_regular_file(path)) return std::nullopt;
  return ReadWholeFile(path);
}

// Even if the program or the machine stops in the middle, the file has its old content or the new one.
void Files::Write(std::string_view name, std::string_view content) const {
  const fs::path path = Path(name);
  const fs::path newFile = _folder / fmt::format(".{}.new", name);
  fs::create_directories(_folder);

  // The new content first goes to another file. Once all of it is on the disk, this file takes the place of the old one
  // in a single step.
  {
    const Descriptor file(newFile, O_WRONLY | O_CREAT | O_TRUNC);
    file.Write(content);
    file.Flush();
  }
  fs::rename(newFile, path);

  // The folder has changed too, and must also reach the disk.
  Descriptor(_folder, O_RDONLY | O_DIRECTORY).FlushIfPossible();
}

void Files::Remove(std::string_view name) const {
  fs::remove(Path(name));
}

void Files::RemoveAll() const {
  fs::remove_all(_folder);
}

// Renames a damaged file to NAME.damaged, so that it isn't lost, and logs the reason.
void Files::PutAside(std::string_view name, std::string_view reason) const {
  const std::string damaged = fmt::format("{}.damaged", name);

  // A file that has this name already gets a free number: NAME.damaged.1, NAME.damaged.2 and so on.
  std::string freeName = damaged;
  for (int number = 1; fs::exists(Path(freeName)); ++number) freeName = fmt::format("{}.{}", damaged, number);
  if (freeName != damaged) {
    fs::rename(Path(damaged), Path(freeName));
    Log::Message(fmt::format("{} is now {}", Path(damaged).string(), freeName));
  }

  fs::rename(Path(name), Path(damaged));
  Log::Error(fmt::format("{} was put aside as {}: {}", Path(name).string(), damaged, reason));
}

}  // namespace Engine
