#include "Engine/Text/Localization.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <set>

#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

using TermTable = std::map<std::string, std::string, std::less<>>;

std::string_view WithoutBlanks(std::string_view text) {
  const std::size_t first = text.find_first_not_of(" \t\r");
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

void ReadTerms(const std::filesystem::path& file, TermTable& table) {
  const std::string content = Framework::DecodeUtf8(ReadWholeFile(file));
  int number = 0;
  for (std::size_t start = 0, end; start < content.size(); start = end + 1) {
    end = std::min(content.find('\n', start), content.size());
    const std::string_view line = WithoutBlanks(std::string_view(content).substr(start, end - start));
    ++number;
    if (line.empty() || line.front() == '#') continue;
    const std::size_t equals = line.find('=');
    if (equals == line.npos || equals == 0) {
      Log::Error(fmt::format("{}:{}: expected \"term = text\"", file.string(), number));
      continue;
    }
    const std::string_view term = WithoutBlanks(line.substr(0, equals));
    std::string text(WithoutBlanks(line.substr(equals + 1)));
    for (std::size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
    // Two features may need the same words, but not different ones for one term.
    if (table.emplace(term, text).first->second != text) {
      Log::Error(fmt::format("{}:{}: the term \"{}\" has another text already", file.string(), number, term));
    }
  }
}

struct TermTables {
  std::filesystem::path Folder;
  std::vector<Language> Languages;  // none until they have been read
  std::vector<TermTable> Tables;
  std::size_t Current = 0;
  std::set<std::string, std::less<>> Reported;

  void Read() {
    std::vector<std::filesystem::path> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Folder, error)) {
      if (entry.path().native().ends_with(".terms")) files.push_back(entry.path());
    }
    std::ranges::sort(files);
    std::map<std::string, TermTable> byCode{{"en", {}}};
    Languages.push_back({"en", "English"});
    Tables.emplace_back();
    for (const auto& file : files) {
      const std::string code = file.stem().extension().string();
      Guard([&] { ReadTerms(file, byCode[code.empty() ? "en" : code.substr(1)]); });
    }
    for (auto& [code, table] : byCode) {
      if (code == "en") {
        Tables.front() = std::move(table);
      } else {
        const auto name = table.find("language_" + code);
        Languages.push_back({code, name == table.end() ? code : name->second});
        Tables.push_back(std::move(table));
      }
    }
  }

  const std::string* Find(std::string_view term) const {
    for (const std::size_t language : {Current, std::size_t{0}}) {
      if (const auto found = Tables[language].find(term); found != Tables[language].end()) return &found->second;
    }
    return nullptr;
  }
} termTables;

TermTables& Terms() {
  if (termTables.Languages.empty()) termTables.Read();
  return termTables;
}

std::vector<const IParameterSource*> globalSources;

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

std::string Localization::Translate(std::string_view term, const IParameterSource& parameters) {
  if (term.empty()) return {};
  const std::string* const found = Terms().Find(term);
  if (!found) {
    if (termTables.Reported.emplace(term).second)
      Log::Error(fmt::format("There is no text for the term \"{}\".", term));
    return std::string(term);
  }
  // A value is never searched for marks: it may be a player's name.
  std::string text;
  std::string_view rest = *found;
  for (std::size_t open, close;
       (open = rest.find("{[")) != rest.npos && (close = rest.find("]}", open)) != rest.npos;) {
    const std::string_view name = rest.substr(open + 2, close - open - 2);
    std::optional<std::string> value = parameters.ParameterValue(name);
    for (std::size_t i = 0; !value && i < globalSources.size(); ++i) value = globalSources[i]->ParameterValue(name);
    text.append(rest.substr(0, value ? open : close + 2)).append(value.value_or(""));
    rest.remove_prefix(close + 2);
  }
  return text.append(rest);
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

bool Localization::SetLanguage(std::string_view language) {
  const std::vector<Language>& all = Terms().Languages;
  const auto found =
      std::ranges::find_if(all, [&](const Language& each) { return each.Code == language || each.Name == language; });
  if (found == all.end()) return false;
  const auto index = static_cast<std::size_t>(found - all.begin());
  if (std::exchange(termTables.Current, index) != index) LanguageChanged().Raise();
  return true;
}

Signal<>& Localization::LanguageChanged() {
  static Signal<> changed;
  return changed;
}

}  // namespace Engine
