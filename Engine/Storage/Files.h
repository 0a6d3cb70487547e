#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// Whole files in one folder, which outlasts the run. A file is replaced in one step: after a crash it holds either what
// it held before or all of the new content.
//
// A name is a plain file name. One that could lead out of the folder throws an ArgumentError, as do the empty name and
// those that begin with a dot. Errors of the system are thrown as std::system_error.
namespace Engine {

// Throws where it can't be read.
std::string ReadWholeFile(const std::filesystem::path& path);

class Files {
 public:
  explicit Files(std::filesystem::path folder) : _folder(std::move(folder)) {}

  const std::filesystem::path& Folder() const { return _folder; }
  std::filesystem::path Path(std::string_view name) const;

  bool Has(std::string_view name) const;
  // Nothing where there is no such file.
  std::optional<std::string> Read(std::string_view name) const;
  // Makes the folder where it is missing.
  void Write(std::string_view name, std::string_view content) const;
  void Remove(std::string_view name) const;
  // Removes the folder with everything in it.
  void RemoveAll() const;

  // For a file that can't be understood: keeps it beside the others as NAME.damaged and logs the reason as an error.
  // What was kept so before becomes NAME.damaged.1 or, where there is one, takes the next free number.
  void PutAside(std::string_view name, std::string_view reason) const;

 private:
  std::filesystem::path _folder;
};

}  // namespace Engine
