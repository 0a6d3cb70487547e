#pragma once

#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Log/Log.h"

// Words by their terms. Each feature has a table for each language somewhere in the content, Gifts.en.terms:
//
//   # a remark
//   gift_title = A gift!
//   gift_timer = Next in {[TIME]}\nCome back
//
// What a language lacks is taken from English. A term that no table has is logged as an error, once, and stands for
// itself.
namespace Engine {

struct Language {
  std::string Code;  // "en"
  std::string Name;  // its own text for the term "language_en", or the code
};

// Knows the values of some of the marks "{[NAME]}".
struct IParameterSource {
  virtual std::optional<std::string> ParameterValue(std::string_view name) const = 0;
};

class Localization {
 public:
  struct Parameter {
    std::string_view Name, Value;
  };

  // The tables are read when the first is needed. The application does this; the language is English again.
  static void UseFolder(const std::filesystem::path& content);

  static bool HasTerm(std::string_view term);
  // Empty for an empty term. Marks take the given parameters, else those of the global sources, else they stay:
  // Translate("gift_timer", {{"TIME", left}}).
  static std::string Translate(std::string_view term, std::initializer_list<Parameter> parameters = {});
  static std::string Translate(std::string_view term, const IParameterSource& parameters);
  // A source leaves before it goes.
  static void AddGlobalSource(const IParameterSource& source);
  static void RemoveGlobalSource(const IParameterSource& source);

  // English first, then by code.
  static std::span<const Language> Languages();
  static const Language& CurrentLanguage();
  // By code or name; false when there is no such language.
  static bool SetLanguage(std::string_view language);
  static Signal<>& LanguageChanged();
};

}  // namespace Engine
