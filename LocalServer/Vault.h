#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "Engine/Storage/Files.h"

namespace LocalServer {

// The server's files. Each ends in a line with its checksum and has a spare, NAME.copy, which takes the place of one
// that is damaged or missing.
class Vault {
 public:
  using Contents = std::map<std::string, std::string>;  // by name

  // Takes up a write that a kill has cut short.
  explicit Vault(const Engine::Files& files);

  // What Read would give, for whoever only looks while a server may be at work: it mends nothing.
  static std::optional<std::string> Peek(const Engine::Files& files, const std::string& name);

  bool Has(const std::string& name) const;
  // Of all files that end like this.
  std::set<std::string> Names(std::string_view ending) const;
  // Nothing where there is no such file, or no good one. What is damaged is put aside.
  std::optional<std::string> Read(const std::string& name) const;
  // All of them or, where it throws, none.
  void Write(Contents contents);
  // For one that is whole and of no use.
  void PutAside(const std::string& name, std::string_view reason) const;

 private:
  void WriteOne(const std::string& name, const std::string& content) const;
  void FinishWrite();

  const Engine::Files& _files;
  Contents _unfinished;  // what the journal holds
};

}  // namespace LocalServer
