#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// Reads and writes whole files in one folder, where they stay after the program has ended. If the program crashes while
// it writes a file, the file has either its old content or the new one, and never a part of it.
//
// The functions of Files take names of files in this folder. They throw an ArgumentError for a name with a slash or
// backslash, which could lead out of the folder, for an empty name, and for a name that begins with a dot. Errors of
// the system are thrown as std::system_error.
namespace Engine {

// Returns the content of a file. Throws if it can't be read.
std::string ReadWholeFile(const std::filesystem::path& path);

class Files {
 public:
  explicit Files(std::filesystem::path folder) : _folder(std::move(folder)) {}

  const std::filesystem::path& Folder() const { return _folder; }
  std::filesystem::path Path(std::string_view name) const;

  bool Has(std::string_view name) const;
  // Returns the content of the file, or nothing if there is no such file.
  std::optional<std::string> Read(std::string_view name) const;
  // Writes the file. Makes the folder first if it doesn't exist.
  void Write(std::string_view name, std::string_view content) const;
  void Remove(std::string_view name) const;
  // Removes the folder with everything in it.
  void RemoveAll() const;

  // Call this for a file that can't be understood, so that it isn't lost. The file is renamed to NAME.damaged, and the
  // reason is logged as an error. If there is a NAME.damaged already, that one is kept as NAME.damaged.1, or with the
  // next number that is free.
  void PutAside(std::string_view name, std::string_view reason) const;

 private:
  std::filesystem::path _folder;
};

}  // namespace Engine
