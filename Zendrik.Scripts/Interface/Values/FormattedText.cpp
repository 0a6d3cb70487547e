#include "Zendrik.Scripts/Interface/Values/FormattedText.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "Engine/Interface/Text.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"

namespace Zendrik::Game {
namespace {

// A text with places for its parts.
class PatternText : public ITextParameter {
 public:
  std::vector<std::unique_ptr<ITextParameter>> Params;

  // Each place such as "{0}" or "{1:N0}" is replaced by the part with this index. Doubled braces give a single one:
  // "{{" gives "{".
  std::string ToText(std::string_view) const override {
    const std::string pattern = Pattern();
    if (Params.empty()) return pattern;  // nothing has to be replaced

    std::string text;
    std::size_t at = 0;
    while (at < pattern.size()) {
      const char letter = pattern[at];
      const bool isBrace = letter == '{' || letter == '}';
      const bool isDoubled = isBrace && pattern[at + 1] == letter;  // a std::string has a 0 after its last letter
      if (letter == '{' && !isDoubled) {
        at = AddPart(pattern, at, text);  // returns where the pattern goes on after "}"
      } else {
        text += letter;
        at += isDoubled ? 2 : 1;
      }
    }
    return text;
  }

  void Init() override {
    for (const auto& child : Params) {
      if (!child) continue;
      child->Init();
      RaiseChangedOn(child->Changed);
    }

    // The text depends on the language even if it has no words, because numbers are written differently.
    RaiseChangedOn(Engine::Localization::LanguageChanged());
  }

  ITextParameter* Child(int index) const override {
    if (index < 0 || index >= std::ssize(Params)) throw Framework::ArgumentRangeError("index");
    return Params[index].get();
  }

 protected:
  virtual std::string Pattern() const = 0;

 private:
  // At `start`, the pattern has a place for a part of the text, such as "{1:N0}": the part with the index 1, in the
  // format "N0". Returns where the pattern goes on after it.
  std::size_t AddPart(const std::string& pattern, std::size_t start, std::string& text) const {
    const std::size_t end = std::min(pattern.find('}', start), pattern.size());
    const bool isClosed = end < pattern.size();
    const std::string_view place(&pattern[start + 1], &pattern[end]);  // "1:N0"
    int index = 0;
    const auto [afterIndex, error] = std::from_chars(place.begin(), place.end(), index);
    const bool hasIndex = error == std::errc();
    if (!hasIndex || !isClosed) throw Framework::FormatError("No sound format: " + pattern);

    const std::string_view rest(afterIndex, place.end());  // ":N0"
    const std::string_view format = rest.starts_with(':') ? rest.substr(1) : "";
    const ITextParameter* const part = Child(index);
    if (part) text += part->ToText(format);
    return end + 1;
  }

  void RaiseChangedOn(auto& event) { _passed.push_back(event.Listen(Framework::On<&PatternText::OnChanged>(this))); }
  void OnChanged() { Changed.Raise(); }

  std::vector<Framework::Subscription> _passed;
};

// A text that is the same in all languages, such as "{0} / {1}".
struct FormatText : PatternText {
  std::string Format;

  std::string Pattern() const override { return Format; }
  static constexpr Framework::Members<&FormatText::Format, &FormatText::Params> DeclareFields{};
};

struct Localized : PatternText {
  std::string Term;

  std::string Pattern() const override { return Engine::Localization::Translate(Term); }
  static constexpr Framework::Members<&Localized::Term, &Localized::Params> DeclareFields{};
};

const Engine::Register<FormattedText, FormatText, Localized, LongAmount, DoubleAmount> classes;

}  // namespace

ITextParameter* ITextParameter::Child(int) const {
  throw Framework::InvalidCastError();
}

void ITextParameter::DeclareVariants(Framework::Variants<std::unique_ptr<ITextParameter>> variants) {
  Engine::AddRegistered(variants);
}

std::string NumberParameter::Format(double value, std::string plain, std::string_view format) {
  // "N0" is a whole number with groups of digits: "1,234".
  if (format == "N0") {
    const auto rounded = Framework::ToInteger<std::int64_t>(std::round(value));
    return TextHelper::LocalizeNumber(TextHelper::GroupDigits(rounded));
  }

  // "F2" is a number with two decimals: "1234.00".
  const bool hasDecimals = format.size() == 2 && format[0] == 'F' && std::isdigit(format[1]);
  if (hasDecimals) {
    const int decimals = format[1] - '0';
    return TextHelper::LocalizeNumber(fmt::format("{:.{}f}", value, decimals));
  }
  return plain;
}

void FormattedText::DeclareFields(Framework::Fields<FormattedText> fields) {
  Framework::Members<&FormattedText::_root, &FormattedText::_text>()(fields);
}

// The text is put together from several parts, such as "12 / max". `_root` has them.
void FormattedText::TryActivate() {
  if (!_root || _isActivated) return;  // the JSON file has given no parts, or they are already shown
  _isActivated = true;
  if (!_text) _text = Owner().Find<Engine::Text>();  // by default, the label on the same object
  _root->Init();
  _changes = _root->Changed.Listen(Framework::On<&FormattedText::Redraw>(this));
  Redraw();
}

// The parts of the text form a tree: {1, 0} is the first part of the second part.
ITextParameter& FormattedText::At(const std::vector<int>& indices) {
  TryActivate();  // from now on, the label shows these parts, and no longer the text from the JSON file
  ITextParameter* part = _root.get();
  for (const int index : indices) {
    if (part) part = part->Child(index);
  }
  if (!part) throw Framework::InvalidCastError();
  return *part;
}

void FormattedText::Redraw() {
  _text->SetText(_root->ToText());
}

}  // namespace Zendrik::Game
