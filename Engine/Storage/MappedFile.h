#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>

namespace Engine {

// The bytes of a file where they lie: only what is looked at gets read from the disk. What replaces or removes the file
// meanwhile changes nothing here. Errors of the system are thrown as std::system_error.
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
