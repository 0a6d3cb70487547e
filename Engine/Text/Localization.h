#pragma once

#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Log/Log.h"

// Returns texts in the player's language. Each text is found by a key, which is called its term: "gift_title" in the
// example below. Each feature has a table for each language, anywhere in the content folder. This one is
// Gifts.en.terms:
//
//   # a remark
//   gift_title = A gift!
//   gift_timer = Next in {[TIME]}\nCome back
//
// If the player's language has no text for a term, the English text is used. If there is none either, an error is
// logged once, and the term itself is shown.
namespace Engine {

struct Language {
  std::string Code;  // "en"
  std::string Name;  // in the language itself: its text for the term "language_en", or the code if it has none
};

// Gives the values for placeholders such as "{[NAME]}" in a text, or std::nullopt for names that it doesn't know.
struct IParameterSource {
  virtual std::optional<std::string> ParameterValue(std::string_view name) const = 0;
};

class Localization {
 public:
  struct Parameter {
    std::string_view Name, Value;
  };

  // Sets the folder with the tables, and the language to English. The application calls this when it starts. The tables
  // are read when the first text is needed.
  static void UseFolder(const std::filesystem::path& content);

  static bool HasTerm(std::string_view term);
  // Returns the text of a term, with its placeholders replaced: Translate("gift_timer", {{"TIME", left}}) puts the
  // value of `left` in the place of {[TIME]}. If a placeholder isn't among the parameters, the global sources are asked
  // for it. If none of them knows it either, it stays in the text. An empty term gives an empty text.
  static std::string Translate(std::string_view term, std::initializer_list<Parameter> parameters = {});
  static std::string Translate(std::string_view term, const IParameterSource& parameters);
  // A global source has values for placeholders that may be in any text. Remove it before it is destroyed.
  static void AddGlobalSource(const IParameterSource& source);
  static void RemoveGlobalSource(const IParameterSource& source);

  // English comes first, and the others are sorted by their codes.
  static std::span<const Language> Languages();
  static const Language& CurrentLanguage();
  // Pass the code or the name of the language: "de" or "Deutsch". Returns false if there is no such language.
  static bool SetLanguage(std::string_view codeOrName);
  static Signal<>& LanguageChanged();
};

}  // namespace Engine
