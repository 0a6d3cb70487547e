#include <nlohmann/json.hpp>
#include <unordered_set>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

namespace Framework {
namespace {

using Json = nlohmann::ordered_json;

// Refuses what the parser lets pass: repeated keys, of which it keeps the last, and more levels than readers can go
// down.
class StrictReader final : public Json::json_sax_t {
 public:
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
    throw FormatError(std::string(what.substr(what.find(']') + 2)));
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

  std::vector<Level> _around;  // the objects and lists around the current place
};

}  // namespace

Json ParseJson(std::string_view text) {
  StrictReader strict;
  Json::sax_parse(text, &strict, Json::input_format_t::json, true, true);
  return Json::parse(text, nullptr, true, true);
}

}  // namespace Framework
