#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <unordered_set>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

namespace Framework {
namespace {

using Json = nlohmann::ordered_json;

// Where a bracket is missing, the parser notices only at the end. This finds the line before which that must be by the
// indentation: what stands in brackets stands further in than the line that opens them. 0 where that tells nothing.
int LineAfterMismatch(std::string_view text) {
  std::vector<std::size_t> opened;  // how far in the lines of the open brackets stand
  bool hasBegun = false;
  int number = 0, found = 0;
  std::size_t least = 0;  // how far in the lines stand that don't fit since
  for (std::size_t begin = 0, end; begin < text.size(); begin = end + 1) {
    end = std::min(text.find('\n', begin), text.size());
    const std::string_view line = text.substr(begin, end - begin);
    ++number;
    std::size_t at = line.find_first_not_of(" \t\r");
    if (at == line.npos || line.substr(at).starts_with("//")) continue;

    std::size_t indentation = at;
    if (std::exchange(hasBegun, true)) {
      if (opened.empty()) return number;
      const bool closes = line[at] == '}' || line[at] == ']';
      if (indentation < opened.back() + (closes ? 0 : 1)) {
        least = found > 0 ? std::min(least, indentation) : indentation;
        if (found == 0) found = number;
      } else if (!closes && indentation < least) {
        // Those were only laid out otherwise, for what is around them fits.
        found = 0;
      }
      // What is aligned with the text of the line above belongs to that.
      if (indentation > opened.back() + 2) indentation = opened.back();
    }
    for (; at < line.size() && !line.substr(at).starts_with("//"); ++at) {
      if (line[at] == '"') {
        for (++at; at < line.size() && line[at] != '"'; ++at) at += line[at] == '\\';
      } else if (line[at] == '{' || line[at] == '[') {
        opened.push_back(indentation);
      } else if (line[at] == '}' || line[at] == ']') {
        if (opened.empty()) return number;
        opened.pop_back();
      }
    }
  }
  return opened.empty() ? 0 : found;
}

// Refuses what the parser lets pass: repeated keys, of which it keeps the last, and more levels than readers can go
// down.
class StrictReader final : public Json::json_sax_t {
 public:
  explicit StrictReader(std::string_view text) : _text(text) {}

  bool start_object(std::size_t) override { return Open(); }
  bool start_array(std::size_t) override { return Open(); }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }
  bool key(std::string& name) override {
    Level& level = _around.back();
    const auto [key, isNew] = level.Keys.insert(name);
    level.Last = *key;
    if (isNew) return true;
    std::string place;
    for (const Level& each : _around) place.append(each.Last.empty() ? "" : "/").append(each.Last);
    throw FormatError(place + ": the key stands here twice");
  }

  bool null() override { return true; }
  bool boolean(bool) override { return true; }
  bool number_integer(std::int64_t) override { return true; }
  bool number_unsigned(std::uint64_t) override { return true; }
  bool number_float(double, const std::string&) override { return true; }
  bool string(std::string&) override { return true; }
  bool binary(Json::binary_t&) override { return true; }
  bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& error) override {
    const std::string_view what = error.what();  // begins with the library's number of the error, in brackets
    const int line = LineAfterMismatch(_text);
    throw FormatError(fmt::format("{}{}", what.substr(what.find(']') + 2),
                                  line > 0 ? fmt::format("; the brackets before line {} don't match", line) : ""));
  }

 private:
  struct Level {
    std::unordered_set<std::string> Keys;
    std::string_view Last;
  };

  bool Open() {
    constexpr std::size_t maxDepth = 500;
    if (_around.size() == maxDepth) throw FormatError("the text is nested too deeply");
    _around.emplace_back();
    return true;
  }
  bool Close() {
    _around.pop_back();
    return true;
  }

  const std::string_view _text;
  std::vector<Level> _around;  // the objects and lists around the current place
};

}  // namespace

Json ParseJson(std::string_view text) {
  StrictReader strict(text);
  Json::sax_parse(text, &strict, Json::input_format_t::json, true, true);
  return Json::parse(text, nullptr, true, true);
}

}  // namespace Framework
