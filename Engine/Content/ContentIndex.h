#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Knows the file of each asset. Nobody has to keep a list: the address of an asset is the name of its file without the
// extension, and its labels are the names of the folders around it.
//
//   Content/Hud/Icons/coin.json   has the address "coin" and the labels "Hud" and "Icons"
//
// A file that ends with ".set.json" is a set. It contains many small assets, each with an address of its own. The name
// of the set is one more label for them:
//
//   Content/Interface/Kit.set.json   { "Label": { "Text": {} }, "PopIn": { "Clip": { ... } } }
//
// So a file can be moved without changing its address. Two assets with the same address are a mistake, which is logged.
// The one whose path comes first is used. Files and folders whose names begin with a dot are ignored.
namespace Engine {

class ContentIndex {
 public:
  struct Entry {
    std::filesystem::path Path;
    // Set only for an asset in a set: its name, and where its text begins and ends in the file, in bytes.
    std::string Member;
    std::size_t Begin = 0, End = 0;
  };

  explicit ContentIndex(const std::filesystem::path& folder);

  bool IsEmpty() const { return _entries.empty(); }
  // Returns where the asset lies, or null if there is none with this address. Capitals matter.
  const Entry* Find(std::string_view address) const;
  const std::map<std::string, Entry, std::less<>>& Entries() const { return _entries; }
  // Returns the addresses of all assets with this label, in the order of their files.
  std::vector<std::string> Labelled(std::string_view label) const;
  // The addresses of the files that lie in this folder of the content, and not further down: "Screens" gives those in
  // Content/Screens. Sets are left out.
  std::vector<std::string> FilesIn(std::string_view folder) const;

 private:
  void Add(const std::string& address, Entry entry, const std::filesystem::path& labels);

  const std::filesystem::path _folder;
  std::map<std::string, Entry, std::less<>> _entries;
  std::multimap<std::string, std::string, std::less<>> _labels;  // from a label to the addresses that have it
};

}  // namespace Engine
