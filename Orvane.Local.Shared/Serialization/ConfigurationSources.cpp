#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"

#include <fmt/format.h>

#include <map>
#include <nlohmann/json.hpp>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

namespace Zendrik::Shared::Serialization {
namespace {

class SourceJoiner {
 public:
  using Json = nlohmann::ordered_json;

  // The signature is "name" or "name(first, second)".
  void Define(std::string_view signature, const Json& body) {
    constexpr std::string_view Separators = "(, )";
    std::vector<std::string> words;
    for (std::size_t end = 0, start; (start = signature.find_first_not_of(Separators, end)) != signature.npos;) {
      end = signature.find_first_of(Separators, start);
      words.emplace_back(signature.substr(start, end - start));
    }
    if (words.empty()) Fail("a piece has no name");
    const Piece piece{{words.begin() + 1, words.end()}, body};
    if (!_pieces.emplace("$" + words.front(), piece).second)
      Fail(fmt::format("\"{}\" is defined twice", words.front()));
  }

  void Add(const Json& file) {
    if (!file.is_object()) Fail("expected collections in braces");
    for (const auto& [key, value] : file.items()) {
      if (key == "define") continue;
      const Json content = Expand(value, {});
      if (key == "include") {
        for (const Json& included : content) Add(included);
        continue;
      }
      if (!content.is_object()) Fail(fmt::format("expected the entries of \"{}\" in braces", key));
      for (const auto& [id, entry] : content.items()) {
        if (id.ends_with('+')) {
          Extend(Whole[key][id.substr(0, id.size() - 1)], entry, id);
        } else if (!Whole[key].emplace(id, Json(entry)).second) {
          Fail(fmt::format("\"{}\" has \"{}\" already", key, id));
        }
      }
    }
  }

  Json Whole = Json::object();

 private:
  struct Piece {
    std::vector<std::string> Parameters;
    Json Body;
    bool IsInUse = false;
  };
  using Arguments = std::map<std::string, Json>;  // by "<name>"

  [[noreturn]] static void Fail(std::string problem) { throw Framework::FormatError(std::move(problem)); }

  static void Extend(Json& whole, const Json& more, const std::string& id) {
    if (whole.is_null()) {
      whole = more;
    } else if (whole.is_array() && more.is_array()) {
      whole.insert(whole.end(), more.begin(), more.end());
    } else if (whole.is_object() && more.is_object()) {
      for (const auto& [key, value] : more.items()) Extend(whole[key], value, id);
    } else {
      Fail(fmt::format("\"{}\" would replace {}", id, whole.dump()));
    }
  }

  Json Expand(const Json& json, const Arguments& arguments) {
    if (json.is_string()) {
      const auto& text = json.get_ref<const std::string&>();
      if (text.starts_with('$')) return Use(text, Json::array());
      const auto argument = arguments.find(text);
      return argument != arguments.end() ? argument->second : Json(Fill(text, arguments));
    }
    if (json.is_array()) {
      Json list = Json::array();
      for (const Json& element : json) list.push_back(Expand(element, arguments));
      return list;
    }
    if (!json.is_object()) return json;
    if (json.size() == 1 && json.begin().key().starts_with('$')) {
      return Use(Fill(json.begin().key(), arguments), Expand(json.front(), arguments));
    }
    Json object = Json::object();
    for (const auto& [key, value] : json.items()) object[Fill(key, arguments)] = Expand(value, arguments);
    return object;
  }

  static std::string Fill(std::string text, const Arguments& arguments) {
    for (const auto& [name, value] : arguments) {
      for (std::size_t place = 0; (place = text.find(name, place)) != text.npos;) {
        const std::string filling = value.is_string() ? value.get<std::string>() : value.dump();
        text.replace(place, name.size(), filling);
        place += filling.size();
      }
    }
    return text;
  }

  Json Use(const std::string& name, const Json& values) {
    const auto found = _pieces.find(name);
    if (found == _pieces.end()) Fail(fmt::format("\"{}\" is not defined", name));
    Piece& piece = found->second;
    if (!values.is_array() || values.size() != piece.Parameters.size()) {
      Fail(fmt::format("\"{}\" takes a list of {} arguments", name, piece.Parameters.size()));
    }
    if (piece.IsInUse) Fail(fmt::format("\"{}\" uses itself", name));

    Arguments arguments;
    for (std::size_t i = 0; i < values.size(); ++i) arguments["<" + piece.Parameters[i] + ">"] = values[i];
    piece.IsInUse = true;
    Json expanded = Expand(piece.Body, arguments);
    piece.IsInUse = false;
    return expanded;
  }

  std::map<std::string, Piece> _pieces;
};

}  // namespace

std::string JoinSources(const std::vector<ConfigurationSource>& sources) {
  const auto forEachFile = [&](auto take) {
    for (const ConfigurationSource& source : sources) {
      try {
        take(Framework::ParseJson(source.Json));
      } catch (const Framework::FormatError& error) {
        throw Framework::FormatError(fmt::format("{}: {}", source.Name, error.what()));
      }
    }
  };
  SourceJoiner joiner;
  forEachFile([&](const SourceJoiner::Json& file) {
    if (!file.contains("define")) return;
    for (const auto& [signature, body] : file["define"].items()) joiner.Define(signature, body);
  });
  forEachFile([&](const SourceJoiner::Json& file) { joiner.Add(file); });
  return joiner.Whole.dump();
}

}  // namespace Zendrik::Shared::Serialization
