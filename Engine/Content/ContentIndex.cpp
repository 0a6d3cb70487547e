#include "Engine/Content/ContentIndex.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "Engine/Log/Log.h"
#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

namespace Engine {

namespace fs = std::filesystem;

namespace {

// Where the text or comment ends that begins at the position; the position itself for anything else.
std::size_t EndOfToken(std::string_view text, std::size_t at) {
  if (text[at] == '"') {
    for (++at; at < text.size() && text[at] != '"'; ++at) at += text[at] == '\\';
  } else if (text[at] == '/' && text.substr(at).starts_with("//")) {
    at = text.find('\n', at);
  } else if (text[at] == '/' && text.substr(at).starts_with("/*")) {
    at = std::min(text.find("*/", at + 2), text.size()) + 1;
  }
  return std::min(at, text.size());
}

// Every start looks into every set, so the members are only told apart here; each is parsed when it is loaded.
std::vector<ContentIndex::Entry> MembersOfSet(const fs::path& path) {
  const std::string text = ReadWholeFile(path);
  std::vector<ContentIndex::Entry> members;
  bool isInMember = false;
  int depth = 0;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const char c = text[at];
    const std::size_t begin = std::exchange(at, EndOfToken(text, at));
    if (depth == 1 && !isInMember && c == '"') {
      members.push_back({path, text.substr(begin + 1, at - begin - 1), at, text.size()});
      isInMember = true;
    } else if (depth == 1 && isInMember && c == ':' && text[members.back().Begin] == '"') {
      members.back().Begin = at + 1;
    } else if (depth == 1 && isInMember && (c == ',' || c == '}')) {
      members.back().End = at;
      isInMember = false;
    }
    depth += (c == '{' || c == '[') - (c == '}' || c == ']');
  }
  if (depth == 0 && !members.empty()) return members;
  std::string problem = "expected names and their content in braces";
  try {
    Framework::ParseJson(text);
  } catch (const Framework::FormatError& error) {
    problem = error.what();
  }
  Log::Error(fmt::format("{}: {}", path.string(), problem));
  return members;
}

}  // namespace

ContentIndex::ContentIndex(const fs::path& folder) : _folder(folder) {
  if (!fs::is_directory(folder)) {
    Log::Error(fmt::format("There is no content: \"{}\" is no folder.", folder.string()));
    return;
  }
  std::vector<fs::path> files;
  fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied);
  for (; entry != fs::recursive_directory_iterator(); ++entry) {
    std::error_code error;
    // A folder of data that is no assets, like the rules' configuration, says so with a file of this name.
    const bool isLeftOut = entry->is_directory(error) && fs::exists(entry->path() / ".no-assets", error);
    if (isLeftOut || entry->path().filename().native().front() == '.') {
      entry.disable_recursion_pending();
    } else if (entry->is_regular_file(error)) {
      files.push_back(entry->path().lexically_relative(folder));
    } else if (error) {
      Log::Error(fmt::format("{}: {}", entry->path().string(), error.message()));
    }
  }
  std::ranges::sort(files);  // the order of a folder's entries differs between machines

  for (const fs::path& file : files) {
    if (!file.native().ends_with(".set.json")) {
      Add(file.stem().string(), {folder / file, {}}, file.parent_path());
      continue;
    }
    Guard([&] {
      for (const Entry& member : MembersOfSet(folder / file)) {
        Add(member.Member, member, file.parent_path() / file.stem().stem());
      }
    });
  }
}

void ContentIndex::Add(const std::string& address, Entry entry, const fs::path& labels) {
  if (const Entry* known = Find(address)) {
    const std::string member = entry.Member.empty() ? "" : "/" + entry.Member;
    return Log::Error(fmt::format("{}{} has the same address as {} and can't be loaded.", entry.Path.string(), member,
                                  known->Path.string()));
  }
  _entries.emplace(address, std::move(entry));
  for (auto label = labels.begin(); label != labels.end(); ++label) {
    if (std::find(labels.begin(), label, *label) == label) _labels.emplace(label->string(), address);
  }
}

const ContentIndex::Entry* ContentIndex::Find(std::string_view address) const {
  const auto found = _entries.find(address);
  return found == _entries.end() ? nullptr : &found->second;
}

std::vector<std::string> ContentIndex::Labelled(std::string_view label) const {
  std::vector<std::string> addresses;
  const auto [first, last] = _labels.equal_range(label);
  for (auto i = first; i != last; ++i) addresses.push_back(i->second);
  return addresses;
}

std::vector<std::string> ContentIndex::FilesIn(std::string_view folder) const {
  const fs::path wanted = _folder / folder;
  std::vector<std::string> addresses;
  for (const auto& [address, entry] : _entries) {
    if (entry.Member.empty() && entry.Path.parent_path() == wanted) addresses.push_back(address);
  }
  return addresses;
}

}  // namespace Engine
