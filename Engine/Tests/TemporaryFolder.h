#pragma once

#include <stdlib.h>

#include <filesystem>
#include <string>

namespace Engine {

// A new folder of the test's own, which goes with everything in it.
struct TemporaryFolder : std::filesystem::path {
  TemporaryFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "zendrik-XXXXXX").string();
    if (!mkdtemp(name.data())) throw std::filesystem::filesystem_error("no temporary folder", {});
    assign(name);
  }
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;
  ~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(*this, ignored);
  }
};

}  // namespace Engine
