#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <unordered_set>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

namespace Framework {
namespace {

using Json = nlohmann::ordered_json;

bool IsClosing(char character) {
  return character == '}' || character == ']';
}

// Finds the line before which a bracket is missing. The parser notices that only at the end of the text. But the lines
// within brackets usually stand further right than the line that opens them, so the indentation tells more:
//
//   {
//     "a": {
//       "b": 1
//     "c": 2     // stands too far left for a line within "a", so the missing bracket belongs above it
//   }
class BracketChecker {
 public:
  // Checks the next line of a JSON text. Returns false if this line or one above it closes a bracket too many.
  bool TakeLine(std::string_view line, int number) {
    const std::size_t indentation = line.find_first_not_of(" \t\r");
    if (indentation == line.npos) return true;  // an empty line
    const std::string_view content = line.substr(indentation);
    if (content.starts_with("//")) return true;

    const bool isFirst = !_hasBegun;  // then no bracket is open yet
    _hasBegun = true;
    if (isFirst) return NoteBrackets(content, indentation);

    // The whole text stands within one pair of brackets. If the text goes on after them, they were closed too early.
    const bool hasEnded = _openBrackets.empty();
    if (hasEnded) return false;
    // If the line stands too far left, a bracket is probably missing above it. This is noted, and reported in the end.
    UpdateSuspect(content, indentation, number);

    // For each bracket that the line opens, NoteBrackets notes how far right the line stands, because the lines within
    // the bracket should stand further right. A line that only continues the one above counts as part of that one.
    const bool isContinued = indentation > _openBrackets.back() + 2;
    return NoteBrackets(content, isContinued ? _openBrackets.back() : indentation);
  }

  // Call this after the last line. Returns 0 if no bracket is missing, or if the indentation doesn't tell where.
  int LineAfterMissingBracket() const { return _openBrackets.empty() ? 0 : _suspect; }

 private:
  // A line within brackets should stand further right than the line that opens them, whose indentation comes last in
  // _openBrackets. If it doesn't, a closing bracket is probably missing above it. `_suspect` is the number of the first
  // such line, and `_leastIndentation` says how far right the leftmost of them stands.
  void UpdateSuspect(std::string_view content, std::size_t indentation, int number) {
    const bool isClosing = IsClosing(content.front());
    const std::size_t minimum = isClosing ? _openBrackets.back() : _openBrackets.back() + 1;
    if (indentation < minimum) {
      const bool isFirstSuspect = _suspect == 0;
      _leastIndentation = isFirstSuspect ? indentation : std::min(_leastIndentation, indentation);
      if (isFirstSuspect) _suspect = number;
    } else if (!isClosing && indentation < _leastIndentation) {
      // A missing bracket would still count as open. Then this line would be suspected too, because it stands even
      // further left. But it is correct. So no bracket is missing, and the indentation is only unusual:
      //
      //   {
      //       "a": [
      //       1, 2      // suspected, because it stands no further right than "a"
      //       ],
      //     "b": 3      // stands even further left, and is correct
      //   }
      _suspect = 0;
    }
  }

  // Notes which brackets the line opens and closes, except for those within texts and comments. For an open bracket, it
  // notes how far right the line stands, because UpdateSuspect compares the lines that follow with this. Returns
  // false if the line closes a bracket that was never opened.
  bool NoteBrackets(std::string_view content, std::size_t indentation) {
    for (std::size_t at = 0; at < content.size(); ++at) {
      if (content.substr(at).starts_with("//")) break;
      const char character = content[at];
      if (character == '"') {
        at = EndOfText(content, at);
      } else if (character == '{' || character == '[') {
        _openBrackets.push_back(indentation);
      } else if (IsClosing(character)) {
        if (_openBrackets.empty()) return false;
        _openBrackets.pop_back();
      }
    }
    return true;
  }

  static std::size_t EndOfText(std::string_view line, std::size_t begin) {
    std::size_t at = begin + 1;
    while (at < line.size() && line[at] != '"') {
      const bool isEscaped = line[at] == '\\';  // then the next character can't end the text
      at += isEscaped ? 2 : 1;
    }
    return at;
  }

  // For each bracket that is open, the indentation of the line that has opened it. The innermost bracket comes last.
  std::vector<std::size_t> _openBrackets;
  bool _hasBegun = false;
  int _suspect = 0;                   // the number of the first line that stands too far left, or 0 if there is none
  std::size_t _leastIndentation = 0;  // of all lines that have stood too far left since then
};

// The bracket that doesn't match is in the returned line or above it. Returns 0 if the text doesn't tell where it is.
int LineAfterMismatch(std::string_view text) {
  BracketChecker checker;
  int number = 0;
  while (!text.empty()) {
    const std::size_t end = std::min(text.find('\n'), text.size());
    ++number;
    if (!checker.TakeLine(text.substr(0, end), number)) return number;
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return checker.LineAfterMissingBracket();  // no bracket was closed too often, but one may never be closed
}

// The parser would accept a key that stands twice in an object, and keep only the last value. And it would accept so
// many lists within each other that the code which reads them would run out of stack.
class StrictReader final : public Json::json_sax_t {
 public:
  explicit StrictReader(std::string_view text) : _text(text) {}

  bool start_object(std::size_t) override { return Open(); }
  bool start_array(std::size_t) override { return Open(); }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }
  bool key(std::string& name) override {
    Level& level = _levels.back();
    const auto [key, isNew] = level.Keys.insert(name);
    level.LastKey = *key;
    if (!isNew) throw FormatError(Place() + ": the key stands here twice");
    return true;
  }

  // All values are accepted.
  bool null() override { return true; }
  bool boolean(bool) override { return true; }
  bool number_integer(std::int64_t) override { return true; }
  bool number_unsigned(std::uint64_t) override { return true; }
  bool number_float(double, const std::string&) override { return true; }
  bool string(std::string&) override { return true; }
  bool binary(Json::binary_t&) override { return true; }
  bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& error) override {
    std::string message = error.what();
    message.erase(0, message.find(']') + 2);  // the library's number for this kind of error, in brackets
    const int line = LineAfterMismatch(_text);
    if (line > 0) message += fmt::format("; the brackets before line {} don't match", line);
    throw FormatError(message);
  }

 private:
  // A JSON object or list that has begun but not ended yet.
  struct Level {
    std::unordered_set<std::string> Keys;
    std::string_view LastKey;  // empty in a list
  };

  bool Open() {
    constexpr std::size_t maxDepth = 500;
    if (_levels.size() == maxDepth) throw FormatError("the text is nested too deeply");
    _levels.emplace_back();
    return true;
  }
  bool Close() {
    _levels.pop_back();
    return true;
  }

  // For instance "/counters/energy".
  std::string Place() const {
    std::string place;
    for (const Level& level : _levels) {
      if (!level.LastKey.empty()) place.append("/").append(level.LastKey);
    }
    return place;
  }

  const std::string_view _text;
  std::vector<Level> _levels;  // the outermost one comes first
};

}  // namespace

Json ParseJson(std::string_view text) {
  StrictReader strict(text);  // throws for mistakes that Json::parse accepts
  Json::sax_parse(text, &strict, Json::input_format_t::json, /*strict=*/true, /*ignore_comments=*/true);
  return Json::parse(text, nullptr, /*allow_exceptions=*/true, /*ignore_comments=*/true);
}

}  // namespace Framework
