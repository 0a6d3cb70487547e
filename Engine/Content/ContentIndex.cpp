#include "Engine/Content/ContentIndex.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Log/Log.h"

namespace Engine {

namespace fs = std::filesystem;

ContentIndex::ContentIndex(const fs::path& folder) {
  if (!fs::is_directory(folder)) {
    Log::Error(fmt::format("There is no content: \"{}\" is no folder.", folder.string()));
    return;
  }
  std::vector<fs::path> files;
  fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied);
  for (; entry != fs::recursive_directory_iterator(); ++entry) {
    std::error_code error;
    if (entry->path().filename().native().front() == '.') {
      entry.disable_recursion_pending();
    } else if (entry->is_regular_file(error)) {
      files.push_back(entry->path().lexically_relative(folder));
    } else if (error) {
      Log::Error(fmt::format("{}: {}", entry->path().string(), error.message()));
    }
  }
  std::ranges::sort(files);  // the order of a folder's entries differs between machines

  for (const fs::path& file : files) {
    const std::string address = file.stem().string();
    const auto [known, isNew] = _files.emplace(address, folder / file);
    if (!isNew) {
      Log::Error(fmt::format("{} has the same address as {} and can't be loaded.", (folder / file).string(),
                             known->second.string()));
      continue;
    }
    for (const fs::path& label : file.parent_path()) _labels.emplace(label.string(), address);
  }
}

const fs::path* ContentIndex::Find(std::string_view address) const {
  const auto found = _files.find(address);
  return found == _files.end() ? nullptr : &found->second;
}

std::vector<std::string> ContentIndex::Labelled(std::string_view label) const {
  std::vector<std::string> addresses;
  const auto [first, last] = _labels.equal_range(label);
  for (auto i = first; i != last; ++i) addresses.push_back(i->second);
  return addresses;
}

}  // namespace Engine
