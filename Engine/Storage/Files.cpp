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

[[noreturn]] void Fail(const fs::path& path) {
  throw std::system_error(errno, std::generic_category(), path.string());
}

class Descriptor {
 public:
  Descriptor(const fs::path& path, int flags)
      : _path(path), _descriptor(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {
    if (_descriptor < 0) Fail(path);
  }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  ~Descriptor() { ::close(_descriptor); }

  void Write(std::string_view content) const {
    while (!content.empty()) {
      const ssize_t written = ::write(_descriptor, content.data(), content.size());
      if (written < 0 && errno != EINTR) Fail(_path);
      if (written > 0) content.remove_prefix(static_cast<std::size_t>(written));
    }
  }
  // Returns once the disk has it.
  void Flush() const {
    if (FilesWaitForDisk && ::fsync(_descriptor) != 0) Fail(_path);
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

fs::path Files::Path(std::string_view name) const {
  if (name.empty() || name.front() == '.' || name.find_first_of(std::string_view("/\\\0", 3)) != name.npos) {
    throw Framework::ArgumentError(fmt::format("\"{}\" is no file name.", name));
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

void Files::Write(std::string_view name, std::string_view content) const {
  const fs::path path = Path(name);
  const fs::path aside = _folder / fmt::format(".{}.new", name);
  fs::create_directories(_folder);
  {
    const Descriptor file(aside, O_WRONLY | O_CREAT | O_TRUNC);
    file.Write(content);
    file.Flush();
  }
  fs::rename(aside, path);
  Descriptor(_folder, O_RDONLY | O_DIRECTORY).Flush();
}

void Files::Remove(std::string_view name) const {
  fs::remove(Path(name));
}

void Files::RemoveAll() const {
  fs::remove_all(_folder);
}

void Files::PutAside(std::string_view name, std::string_view reason) const {
  const std::string kept = fmt::format("{}.damaged", name);
  std::string earlier = kept;
  for (int number = 1; fs::exists(Path(earlier)); ++number) earlier = fmt::format("{}.{}", kept, number);
  if (earlier != kept) {
    fs::rename(Path(kept), Path(earlier));
    Log::Message(fmt::format("{} is now {}", Path(kept).string(), earlier));
  }
  fs::rename(Path(name), Path(kept));
  Log::Error(fmt::format("{} was put aside as {}: {}", Path(name).string(), kept, reason));
}

}  // namespace Engine
