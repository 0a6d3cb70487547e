#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Where each asset lies. There is no catalogue to keep: the address of an asset is the name of its file without the
// extension, and the folders it lies in are its labels.
//
//   Content/Hud/Icons/coin.json   has the address "coin" and the labels "Hud" and "Icons"
//
// A set holds many small things, each with an address of its own; the set's name is one more label:
//
//   Content/Interface/Kit.set.json   { "Label": { "Text": {} }, "PopIn": { "Clip": { ... } } }
//
// Moving a file therefore changes no address; two files of one name are an error, which is logged, and the first by
// path is used. Files and folders that begin with a dot are passed over.
namespace Engine {

class ContentIndex {
 public:
  struct Entry {
    std::filesystem::path Path;
    // For a member of a set: its name, and where its text lies in the file.
    std::string Member;
    std::size_t Begin = 0, End = 0;
  };

  explicit ContentIndex(const std::filesystem::path& folder);

  bool IsEmpty() const { return _entries.empty(); }
  // Null where there is none. Case counts.
  const Entry* Find(std::string_view address) const;
  const std::map<std::string, Entry, std::less<>>& Entries() const { return _entries; }
  // The addresses below every folder of that name, in order.
  std::vector<std::string> Labelled(std::string_view label) const;
  // The addresses of the files that lie in this folder of the content, and not further down: "Screens" gives those in
  // Content/Screens. Sets are left out.
  std::vector<std::string> FilesIn(std::string_view folder) const;

 private:
  void Add(const std::string& address, Entry entry, const std::filesystem::path& labels);

  const std::filesystem::path _folder;
  std::map<std::string, Entry, std::less<>> _entries;
  std::multimap<std::string, std::string, std::less<>> _labels;
};

}  // namespace Engine
