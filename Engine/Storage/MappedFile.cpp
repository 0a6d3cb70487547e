#include "Engine/Storage/MappedFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

namespace Engine {

// Opens a file, so that its bytes can be read as if they were in memory.
MappedFile::MappedFile(const std::filesystem::path& path) {
  const auto fail = [&](int error) { throw std::system_error(error, std::generic_category(), path.string()); };
  const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) fail(errno);

  // Asks for the size of the open file, and not by its name, because another file may have got this name by now.
  struct stat status{};
  const bool hasStatus = ::fstat(file, &status) == 0;
  const auto size = static_cast<std::size_t>(status.st_size);

  // An empty file can't be mapped, and has no bytes anyway.
  void* first = nullptr;
  if (size > 0) first = ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0);
  const int error = errno;
  ::close(file);  // the bytes can still be read
  if (!hasStatus || first == MAP_FAILED) fail(error);
  _first = {static_cast<const std::uint8_t*>(first), Unmap{size}};
}

void MappedFile::Unmap::operator()(const std::uint8_t* first) const {
  ::munmap(const_cast<std::uint8_t*>(first), Size);
}

}  // namespace Engine
