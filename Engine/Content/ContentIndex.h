#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Knows in which file each asset is. Nobody has to keep a list: the address of an asset is the name of its file without
// the extension. Its labels are the names of the folders around the file:
//
//   Content/Hud/Icons/coin.json   has the address "coin" and the labels "Hud" and "Icons"
//
// A file that ends with ".set.json" is a set. It contains many small assets, each with an address of its own. The name
// of the set is one more label for them:
//
//   Content/Interface/Kit.set.json   { "Label": { "Text": {} }, "PopIn": { "Clip": { ... } } }
//
// A file can be moved to another folder, because its address stays the same. If two assets have the same address, this
// is logged as a mistake, and the one whose path comes first is used. Files and folders whose names begin with a dot
// are ignored.
namespace Engine {

class ContentIndex {
 public:
  struct Entry {
    std::filesystem::path Path;
    // These are only set for an asset in a set, a file with many assets: the name of the asset, and where its text
    // begins and ends in the file, in bytes.
    std::string Member;
    std::size_t Begin = 0, End = 0;
  };

  explicit ContentIndex(const std::filesystem::path& folder);

  bool IsEmpty() const { return _entries.empty(); }
  // Returns null if there is no asset with this address. "Coin" and "coin" are different addresses.
  const Entry* Find(std::string_view address) const;
  const std::map<std::string, Entry, std::less<>>& Entries() const { return _entries; }
  std::vector<std::string> Labelled(std::string_view label) const;  // addresses, in the order of their files
  // "Screens" gives the files in Content/Screens, but not those in Content/Screens/Map. Files that end with ".set.json"
  // are left out.
  std::vector<std::string> FilesIn(std::string_view folder) const;

 private:
  void Add(const std::string& address, Entry entry, const std::filesystem::path& labels);

  const std::filesystem::path _folder;
  std::map<std::string, Entry, std::less<>> _entries;
  std::multimap<std::string, std::string, std::less<>> _labels;  // from a label to the addresses that have it
};

}  // namespace Engine
