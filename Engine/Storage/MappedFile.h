#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>

namespace Engine {

// Gives access to the bytes of a file as if they were in memory. The system reads only those parts from the disk that
// are used. If another file takes its name, or the file is removed, these bytes stay as they were. Errors of the system
// are thrown as std::system_error.
class MappedFile {
 public:
  explicit MappedFile(const std::filesystem::path& path);

  std::span<const std::uint8_t> Bytes() const { return {_first.get(), _first.get_deleter().Size}; }

 private:
  struct Unmap {
    std::size_t Size;
    void operator()(const std::uint8_t* first) const;
  };

  std::unique_ptr<const std::uint8_t[], Unmap> _first;
};

}  // namespace Engine
