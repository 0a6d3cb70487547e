#include "Engine/Text/Localization.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

using TermTable = std::map<std::string, std::string, std::less<>>;

std::string_view WithoutBlanks(std::string_view text) {
  constexpr std::string_view blanks = " \t\r";
  const std::size_t first = text.find_first_not_of(blanks);
  if (first == text.npos) return {};  // there is nothing but blanks
  const std::size_t last = text.find_last_not_of(blanks);
  return text.substr(first, last - first + 1);
}

// In a table, a new line within a text is written as a backslash and an "n".
std::string WithNewLines(std::string_view text) {
  std::string result(text);
  std::size_t found = result.find("\\n");
  while (found != result.npos) {
    result.replace(found, 2, "\n");
    found = result.find("\\n", found);
  }
  return result;
}

// Reads a line of a table: "gift_title = A gift!" adds the text "A gift!" for the term "gift_title". Returns what is
// wrong with the line, or an empty text if nothing is.
std::string AddTerm(std::string_view line, TermTable& table) {
  const std::size_t equals = line.find('=');
  if (equals == line.npos || equals == 0) return "expected \"term = text\"";
  const std::string_view term = WithoutBlanks(line.substr(0, equals));
  const std::string text = WithNewLines(WithoutBlanks(line.substr(equals + 1)));

  // Several files may have the same term, but only with the same text. If the texts differ, the first one is used, and
  // an error is returned.
  const auto [entry, isNew] = table.emplace(term, text);
  const bool hasOtherText = !isNew && entry->second != text;
  return hasOtherText ? fmt::format("the term \"{}\" has another text already", term) : "";
}

// In files such as Gifts.en.terms, remarks begin with "#".
void ReadTerms(const std::filesystem::path& file, TermTable& table) {
  std::istringstream lines(Framework::DecodeUtf8(ReadWholeFile(file)));
  std::string line;
  for (int number = 1; std::getline(lines, line); ++number) {
    const std::string_view content = WithoutBlanks(line);
    if (content.empty() || content.starts_with('#')) continue;
    const std::string error = AddTerm(content, table);
    if (!error.empty()) Log::Error(fmt::format("{}:{}: {}", file.string(), number, error));
  }
}

struct TermTables {
  std::filesystem::path Folder;
  std::vector<Language> Languages;  // empty until the tables have been read
  std::vector<TermTable> Tables;    // one for each language, in the same order
  std::size_t Current = 0;
  std::set<std::string, std::less<>> Reported;  // the terms whose absence has been logged

  // English comes first, then the others, sorted by their codes.
  void Read() {
    // Reading the files may log an error. If the game shows this error on the screen, it already asks for texts at that
    // moment.
    Languages.push_back({"en", "English"});
    Tables.emplace_back();

    std::map<std::string, TermTable> tablesByCode = ReadFiles();
    Tables.front() = std::move(tablesByCode["en"]);
    tablesByCode.erase("en");
    for (auto& [code, table] : tablesByCode) {
      // The tables contain the name of their own language: "language_de = Deutsch".
      const auto name = table.find("language_" + code);
      Languages.push_back({code, name == table.end() ? code : name->second});
      Tables.push_back(std::move(table));
    }
  }

  // The files name the code of their language: Gifts.de.terms is German, and Gifts.terms is English.
  std::map<std::string, TermTable> ReadFiles() const {
    std::map<std::string, TermTable> tablesByCode;
    for (const std::filesystem::path& file : FindFiles()) {
      const std::string ending = file.stem().extension().string();  // ".de", with its dot
      const std::string code = ending.empty() ? "en" : ending.substr(1);
      // If a file can't be read, Guard logs the error, and the other files are still read.
      Guard([&] { ReadTerms(file, tablesByCode[code]); });
    }
    return tablesByCode;
  }

  std::vector<std::filesystem::path> FindFiles() const {
    std::vector<std::filesystem::path> files;
    std::error_code error;  // without this, a missing folder would throw; it just has no files
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Folder, error)) {
      if (entry.path().native().ends_with(".terms")) files.push_back(entry.path());
    }
    std::ranges::sort(files);  // so that the order is the same on every system
    return files;
  }

  const std::string* Find(std::string_view term) const {
    constexpr std::size_t english = 0;
    for (const std::size_t language : {Current, english}) {
      const TermTable& table = Tables[language];
      const auto found = table.find(term);
      if (found != table.end()) return &found->second;
    }
    return nullptr;
  }
} termTables;

TermTables& Terms() {
  if (termTables.Languages.empty()) termTables.Read();
  return termTables;
}

std::vector<const IParameterSource*> globalSources;

std::optional<std::string> FindParameter(std::string_view name, const IParameterSource& parameters) {
  if (std::optional<std::string> value = parameters.ParameterValue(name)) return value;
  for (const IParameterSource* source : globalSources) {
    if (std::optional<std::string> value = source->ParameterValue(name)) return value;
  }
  return std::nullopt;
}

// Puts values in the place of a text's placeholders: "Hi {[NAME]}!" gives "Hi Ann!". Unknown placeholders stay.
//
// Only the text is searched for placeholders, not the values: a player may call themselves "{[TIME]}".
std::string ReplacePlaceholders(std::string_view text, const IParameterSource& parameters) {
  std::string result;
  std::string_view rest = text;
  while (true) {
    const std::size_t open = rest.find("{[");
    const std::size_t close = rest.find("]}", open);
    if (open == rest.npos || close == rest.npos) return result.append(rest);

    const std::string_view before = rest.substr(0, open);
    const std::string_view placeholder = rest.substr(open, close + 2 - open);     // "{[NAME]}"
    const std::string_view name = placeholder.substr(2, placeholder.size() - 4);  // "NAME"
    result.append(before);
    result.append(FindParameter(name, parameters).value_or(std::string(placeholder)));
    rest.remove_prefix(close + 2);
  }
}

// The parameters that a caller of Translate has listed: {{"TIME", left}, {"NAME", name}}.
struct ListedParameters : IParameterSource {
  std::initializer_list<Localization::Parameter> List;

  std::optional<std::string> ParameterValue(std::string_view name) const override {
    const auto* found = std::ranges::find(List, name, &Localization::Parameter::Name);
    return found == List.end() ? std::nullopt : std::optional<std::string>(found->Value);
  }
};

}  // namespace

void Localization::UseFolder(const std::filesystem::path& content) {
  termTables = {};
  termTables.Folder = content;
}

bool Localization::HasTerm(std::string_view term) {
  return Terms().Find(term) != nullptr;
}

std::string Localization::Translate(std::string_view term, std::initializer_list<Parameter> parameters) {
  ListedParameters listed;
  listed.List = parameters;
  return Translate(term, listed);
}

// If there is no text, the term itself is returned: on the screen, it shows where the text is missing.
std::string Localization::Translate(std::string_view term, const IParameterSource& parameters) {
  if (term.empty()) return {};
  if (const std::string* const text = Terms().Find(term)) return ReplacePlaceholders(*text, parameters);

  // A label may ask for its text in every frame, but one entry in the log is enough.
  const bool isFirstTime = termTables.Reported.emplace(term).second;
  if (isFirstTime) Log::Error(fmt::format("There is no text for the term \"{}\".", term));
  return std::string(term);
}

void Localization::AddGlobalSource(const IParameterSource& source) {
  globalSources.push_back(&source);
}

void Localization::RemoveGlobalSource(const IParameterSource& source) {
  std::erase(globalSources, &source);
}

std::span<const Language> Localization::Languages() {
  return Terms().Languages;
}

const Language& Localization::CurrentLanguage() {
  return Terms().Languages[termTables.Current];
}

bool Localization::SetLanguage(std::string_view codeOrName) {
  const std::vector<Language>& languages = Terms().Languages;
  const auto found = std::ranges::find_if(
      languages, [&](const Language& language) { return language.Code == codeOrName || language.Name == codeOrName; });
  if (found == languages.end()) return false;

  const auto index = static_cast<std::size_t>(found - languages.begin());
  const bool isChange = index != termTables.Current;
  termTables.Current = index;
  if (isChange) LanguageChanged().Raise();  // all labels then show their texts in the new language
  return true;
}

Signal<>& Localization::LanguageChanged() {
  static Signal<> changed;
  return changed;
}

}  // namespace Engine
