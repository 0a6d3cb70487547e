#include "Engine/Storage/MappedFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

namespace Engine {

MappedFile::MappedFile(const std::filesystem::path& path) {
  const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  struct stat status{};  // of the file that is open, for another may have taken its name
  void* first = file < 0 || ::fstat(file, &status) != 0 ? MAP_FAILED : nullptr;
  const auto size = static_cast<std::size_t>(status.st_size);
  if (size > 0) first = ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0);
  const int error = errno;
  if (file >= 0) ::close(file);
  if (first == MAP_FAILED) throw std::system_error(error, std::generic_category(), path.string());
  _first = {static_cast<const std::uint8_t*>(first), Unmap{size}};
}

void MappedFile::Unmap::operator()(const std::uint8_t* first) const {
  ::munmap(const_cast<std::uint8_t*>(first), Size);
}

}  // namespace Engine
