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

// If a text in quotes or a comment begins at this position, returns the position of its last character, such as the
// closing quote. Otherwise returns the same position.
std::size_t EndOfToken(std::string_view text, std::size_t at) {
  // This check saves time, because the function is called for every character of large files.
  if (text[at] != '"' && text[at] != '/') return at;

  const std::string_view rest = text.substr(at);
  if (rest.starts_with('"')) {
    ++at;
    while (at < text.size() && text[at] != '"') {
      const bool isEscape = text[at] == '\\';  // the next character belongs to the text, even if it is a quote
      at += isEscape ? 2 : 1;
    }
  } else if (rest.starts_with("//")) {
    at = text.find('\n', at);
  } else if (rest.starts_with("/*")) {
    at = std::min(text.find("*/", at + 2), text.size()) + 1;  // the "/" at its end
  }
  return std::min(at, text.size());  // it may have no end
}

// Finds the assets in a set, a file with many assets: their names, and where their texts begin and end. This is done
// for all sets whenever the game starts. Parsing them as JSON would take too long, so an asset is parsed only when it
// is loaded.
std::vector<ContentIndex::Entry> MembersOfSet(const fs::path& path) {
  const std::string text = ReadWholeFile(path);
  std::vector<ContentIndex::Entry> members;
  bool isInMember = false;     // true from the name of an asset to the comma or brace after it
  bool isBeforeColon = false;  // true from this name to the colon after it
  int depth = 0;               // how many braces and brackets are open; the names are within one
  for (std::size_t at = 0; at < text.size(); ++at) {
    const char character = text[at];
    const std::size_t begin = at;
    at = EndOfToken(text, at);  // commas and braces inside a text or a comment don't count

    if (depth == 1 && !isInMember && character == '"') {  // the name of an asset begins
      members.push_back(
          {.Path = path, .Member = text.substr(begin + 1, at - begin - 1), .Begin = at, .End = text.size()});
      isInMember = isBeforeColon = true;
    } else if (depth == 1 && isInMember && isBeforeColon && character == ':') {
      members.back().Begin = at + 1;  // the content of the asset begins after the colon
      isBeforeColon = false;
    } else if (depth == 1 && isInMember && (character == ',' || character == '}')) {
      members.back().End = at;
      isInMember = false;
    }
    if (character == '{' || character == '[') ++depth;
    if (character == '}' || character == ']') --depth;
  }
  const bool isWellFormed = depth == 0 && !members.empty();
  if (isWellFormed) return members;

  // There is a mistake in the file. The JSON parser is slower, but can say where the mistake is.
  std::string problem = "expected names and their content in braces";
  try {
    Framework::ParseJson(text);
  } catch (const Framework::FormatError& error) {
    problem = error.what();
  }
  Log::Error(fmt::format("{}: {}", path.string(), problem));
  return members;
}

std::vector<fs::path> ListContent(const fs::path& folder) {
  std::vector<fs::path> files;
  fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied);
  for (; entry != fs::recursive_directory_iterator(); ++entry) {
    // Some folders have data that isn't loaded as assets, such as the configuration of the rules. Such a folder
    // contains a file called ".no-assets", and is left out.
    std::error_code error;
    const bool hasNoAssets = entry->is_directory(error) && fs::exists(entry->path() / ".no-assets", error);
    const bool isHidden = entry->path().filename().native().front() == '.';
    if (hasNoAssets || isHidden) {
      entry.disable_recursion_pending();  // also leaves out everything inside the folder
    } else if (entry->is_regular_file(error)) {
      files.push_back(entry->path().lexically_relative(folder));
    } else if (error) {
      Log::Error(fmt::format("{}: {}", entry->path().string(), error.message()));
    }
  }
  std::ranges::sort(files);  // each machine lists a folder in another order
  return files;
}

}  // namespace

ContentIndex::ContentIndex(const fs::path& folder) : _folder(folder) {
  if (!fs::is_directory(folder)) {
    Log::Error(fmt::format("There is no content: \"{}\" is not a folder.", folder.string()));
    return;
  }

  for (const fs::path& file : ListContent(folder)) {
    const bool isSet = file.native().ends_with(".set.json");
    if (!isSet) {
      Add(file.stem().string(), {.Path = folder / file, .Member = {}}, file.parent_path());
      continue;
    }
    // If there is an error in one set, Guard logs it, and the other sets are still used.
    Guard([&] {
      const fs::path nameOfSet = file.stem().stem();  // "Kit" for "Kit.set.json"
      for (const Entry& member : MembersOfSet(folder / file)) {
        Add(member.Member, member, file.parent_path() / nameOfSet);
      }
    });
  }
}

// `labels` is a path such as "Hud/Icons", which gives the asset the labels "Hud" and "Icons".
void ContentIndex::Add(const std::string& address, Entry entry, const fs::path& labels) {
  if (const Entry* known = Find(address)) {
    const std::string member = entry.Member.empty() ? "" : "/" + entry.Member;
    return Log::Error(fmt::format("{}{} has the same address as {} and can't be loaded.", entry.Path.string(), member,
                                  known->Path.string()));
  }
  _entries.emplace(address, std::move(entry));
  for (auto label = labels.begin(); label != labels.end(); ++label) {
    const bool isFirst =
        std::find(labels.begin(), label, *label) == label;  // a folder can contain one of the same name
    if (isFirst) _labels.emplace(label->string(), address);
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
    const bool isWholeFile = entry.Member.empty();          // and not an asset of a set
    const bool isJson = entry.Path.extension() == ".json";  // and not a copy that an editor has left there
    if (isWholeFile && isJson && entry.Path.parent_path() == wanted) addresses.push_back(address);
  }
  return addresses;
}

}  // namespace Engine
