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
// Moving a file therefore changes no address; two files of one name are an error, which is logged, and the first by
// path is used. Files and folders that begin with a dot are passed over.
namespace Engine {

class ContentIndex {
 public:
  explicit ContentIndex(const std::filesystem::path& folder);

  bool IsEmpty() const { return _files.empty(); }
  // Null where there is none. Case counts.
  const std::filesystem::path* Find(std::string_view address) const;
  // The addresses below every folder of that name, in order.
  std::vector<std::string> Labelled(std::string_view label) const;

 private:
  std::map<std::string, std::filesystem::path, std::less<>> _files;
  std::multimap<std::string, std::string, std::less<>> _labels;
};

}  // namespace Engine
