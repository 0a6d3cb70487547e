#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <map>
#include <nlohmann/json.hpp>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

namespace Zendrik::Shared::Serialization {
namespace {

// Call Define with each piece of JSON that has a name, and then Add with each file. Whole then has all entries.
class SourceJoiner {
 public:
  using Json = nlohmann::ordered_json;

  // Gives a piece of JSON a name, so that the files can use it several times: "$gift" then stands for the piece "gift".
  // The signature is "gift", or "gift(counter, amount)" for a piece with parameters.
  void Define(std::string_view signature, const Json& body) {
    const std::vector<std::string> words = SplitSignature(signature);
    if (words.empty()) Fail("a piece has no name");
    const Piece piece{.Parameters = {words.begin() + 1, words.end()}, .Body = body};
    const bool isNew = _pieces.emplace("$" + words.front(), piece).second;
    if (!isNew) Fail(fmt::format("\"{}\" is defined twice", words.front()));
  }

  // A file has collections, such as "actions", with their entries. Under "include", it lists pieces of JSON that have
  // collections too, and are added like further files.
  void Add(const Json& file) {
    if (!file.is_object()) Fail("expected collections in braces");
    for (const auto& [key, value] : file.items()) {
      if (key == "define") continue;  // JoinSources has passed these to Define before
      // Puts in the pieces that the file uses by their names.
      const Json content = Expand(value, /*arguments=*/{});
      if (key == "include") {
        for (const Json& included : content) Add(included);
      } else {
        AddEntries(key, content);
      }
    }
  }

  Json Whole = Json::object();
  std::string File;                          // the name of the file that is being added
  std::map<std::string, std::string> Files;  // which file has added an entry, such as "actions/dice_roll"

 private:
  // A piece of JSON with a name, which the files can use several times.
  struct Piece {
    std::vector<std::string> Parameters;
    Json Body;
    bool IsInUse = false;  // is true while it is being expanded
  };
  using Arguments = std::map<std::string, Json>;  // the keys are the parameters in angle brackets: "<amount>"

  [[noreturn]] static void Fail(std::string problem) { throw Framework::FormatError(std::move(problem)); }

  // Returns {"gift", "counter", "amount"} for "gift(counter, amount)".
  static std::vector<std::string> SplitSignature(std::string_view signature) {
    constexpr std::string_view Separators = "(, )";
    std::vector<std::string> words;
    std::size_t start = signature.find_first_not_of(Separators);
    while (start != signature.npos) {
      const std::size_t end = signature.find_first_of(Separators, start);
      words.emplace_back(signature.substr(start, end - start));
      start = signature.find_first_not_of(Separators, end);
    }
    return words;
  }

  // An id with a "+" adds to an entry that another file may have.
  void AddEntries(const std::string& collection, const Json& entries) {
    if (!entries.is_object()) Fail(fmt::format("expected the entries of \"{}\" in braces", collection));
    for (const auto& [id, entry] : entries.items()) {
      const bool extends = id.ends_with('+');
      const std::string wholeId = extends ? id.substr(0, id.size() - 1) : id;
      Files.emplace(collection + "/" + wholeId, File);  // the first one stays
      if (extends) {
        Extend(Whole[collection][wholeId], entry, id);
      } else {
        const bool isNew = Whole[collection].emplace(id, Json(entry)).second;
        if (!isNew) Fail(fmt::format("\"{}\" has \"{}\" already", collection, id));
      }
    }
  }

  // `id` is for error messages.
  static void Extend(Json& whole, const Json& more, const std::string& id) {
    if (whole.is_null()) {
      whole = more;  // there is no such entry yet
    } else if (whole.is_array() && more.is_array()) {
      whole.insert(whole.end(), more.begin(), more.end());
    } else if (whole.is_object() && more.is_object()) {
      for (const auto& [key, value] : more.items()) Extend(whole[key], value, id);
    } else {
      Fail(fmt::format("\"{}\" would replace {}", id, whole.dump()));
    }
  }

  // Replaces each "$name" by the JSON that is defined under this name, and each "<parameter>" by its argument.
  Json Expand(const Json& json, const Arguments& arguments) {
    if (json.is_string()) return ExpandText(json.get_ref<const std::string&>(), arguments);
    if (json.is_array()) {
      Json list = Json::array();
      for (const Json& element : json) list.push_back(Expand(element, arguments));
      return list;
    }
    if (!json.is_object()) return json;

    // {"$gift": ["supply", 5]} stands for the JSON that is defined as "gift", with these two arguments.
    const bool isPiece = json.size() == 1 && json.begin().key().starts_with('$');
    if (isPiece) {
      const std::string name = Fill(json.begin().key(), arguments);
      return Use(name, Expand(json.front(), arguments));
    }

    Json object = Json::object();
    for (const auto& [key, value] : json.items()) object[Fill(key, arguments)] = Expand(value, arguments);
    return object;
  }

  // "$is_rich" stands for the JSON that is defined under this name, and "<amount>" for an argument, which may be any
  // JSON. In longer texts, such as "give_<counter>", the arguments are inserted as text.
  Json ExpandText(const std::string& text, const Arguments& arguments) {
    if (text.starts_with('$')) return Use(text, Json::array());
    const auto argument = arguments.find(text);
    if (argument != arguments.end()) return argument->second;
    return Fill(text, arguments);
  }

  // For example, "give_<counter>" becomes "give_supply".
  static std::string Fill(std::string text, const Arguments& arguments) {
    for (const auto& [parameter, value] : arguments) {
      std::size_t place = text.find(parameter);
      while (place != text.npos) {
        const std::string filling = value.is_string() ? value.get<std::string>() : value.dump();
        text.replace(place, parameter.size(), filling);
        // What was inserted is not searched again, for it may contain the same parameter.
        place = text.find(parameter, place + filling.size());
      }
    }
    return text;
  }

  // Returns the JSON that is defined under this name, with these values in place of its parameters.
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

  std::map<std::string, Piece> _pieces;  // the keys begin with "$"
};

SourceJoiner Join(const std::vector<ConfigurationSource>& sources) {
  SourceJoiner joiner;
  const auto forEachFile = [&](auto take) {
    for (const ConfigurationSource& source : sources) {
      try {
        joiner.File = source.Name;
        take(Framework::ParseJson(source.Json));
      } catch (const Framework::FormatError& error) {
        throw Framework::FormatError(fmt::format("{}: {}", source.Name, error.what()));
      }
    }
  };

  // A file may use what a later one defines. So all definitions are collected first.
  forEachFile([&](const SourceJoiner::Json& file) {
    if (!file.contains("define")) return;
    for (const auto& [signature, body] : file["define"].items()) joiner.Define(signature, body);
  });
  forEachFile([&](const SourceJoiner::Json& file) { joiner.Add(file); });
  return joiner;
}

}  // namespace

std::string JoinSources(const std::vector<ConfigurationSource>& sources) {
  return Join(sources).Whole.dump();
}

void ReportProblems(const std::vector<ConfigurationProblem>& problems,
                    const std::vector<ConfigurationSource>& sources) {
  if (problems.empty()) return;
  const std::map<std::string, std::string> files = Join(sources).Files;
  std::vector<std::string> lines;
  for (const auto& [entry, text] : problems) {
    const auto file = files.find(entry);
    lines.push_back(fmt::format("{}{}{}", file == files.end() ? "" : file->second + ": ", entry, text));
  }
  throw Framework::FormatError(fmt::format("{}", fmt::join(lines, "\n")));
}

}  // namespace Zendrik::Shared::Serialization
