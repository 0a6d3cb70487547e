#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "Engine/Storage/Files.h"

namespace LocalServer {

// The server's files. Each file ends in a line with its checksum, and has a copy, NAME.copy, which is used if the file
// is missing, damaged or can't be read. Several files can be written in one step, which a crash can't split.
class Vault {
 public:
  using Contents = std::map<std::string, std::string>;  // by file name

  // Finishes a write that was interrupted when the last server was killed.
  explicit Vault(const Engine::Files& files);

  // By these, other programs can look at the files while a server is running. Peek returns the same as Read, but
  // changes nothing on the disk.
  static std::optional<std::string> Peek(const Engine::Files& files, const std::string& name);
  static std::set<std::string> PeekNames(const Engine::Files& files, std::string_view ending);

  // Also true if only the copy is left. Either may be damaged.
  bool Has(const std::string& name) const;
  std::set<std::string> Names(std::string_view ending) const;
  // If there is neither a good file nor a good copy, returns nothing, or throws if the disk can't read the file.
  // Renames a damaged file to NAME.damaged.
  std::optional<std::string> Read(const std::string& name) const;
  // If this throws, none of the files has changed.
  void Write(Contents contents);
  // For a file that is intact, but that the caller can't understand. Renames it to NAME.damaged, and logs the reason.
  void PutAside(const std::string& name, std::string_view reason) const;

 private:
  std::optional<std::string> RestoreFromCopy(const std::string& name) const;
  void WriteJournal(const Contents& contents) const;
  void WriteFile(const std::string& name, const std::string& file) const;
  void WriteOne(const std::string& name, const std::string& content) const;
  void FinishWrite();

  const Engine::Files& _files;
  Contents _unfinished;  // files that the journal holds, because they couldn't be written yet
};

}  // namespace LocalServer
