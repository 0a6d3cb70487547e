#include "Zendrik.Scripts/Interface/Values/FormattedText.h"

#include <charconv>
#include <cmath>

#include "Engine/Interface/Text.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"

namespace Zendrik::Game {
namespace {

// A pattern whose places "{0}", "{1:N0}" are filled by its children. Without children it is shown as it stands.
class PatternText : public ITextParameter {
 public:
  std::vector<std::unique_ptr<ITextParameter>> Params;

  std::string ToText(std::string_view) const override {
    const std::string pattern = Pattern();
    if (Params.empty()) return pattern;
    std::string text;
    for (std::size_t at = 0; at < pattern.size(); ++at) {
      const char letter = pattern[at];
      const bool isDoubled = (letter == '{' || letter == '}') && pattern[at + 1] == letter;
      if (letter != '{' || isDoubled) {
        text += letter;
        at += isDoubled;
        continue;
      }
      const std::size_t end = pattern.find('}', at);
      int index = 0;
      const auto [rest, error] = std::from_chars(&pattern[at + 1], pattern.data() + pattern.size(), index);
      if (end == pattern.npos || error != std::errc()) throw Framework::FormatError("No sound format: " + pattern);
      const ITextParameter* const child = Child(index);
      if (child) text += child->ToText(*rest == ':' ? std::string_view(rest + 1, &pattern[end]) : "");
      at = end;
    }
    return text;
  }

  void Init() override {
    for (const auto& child : Params) {
      if (!child) continue;
      child->Init();
      Pass(child->Changed);
    }
    Pass(Engine::Localization::LanguageChanged());  // numbers change with it too
  }

  ITextParameter* Child(int index) const override {
    if (index < 0 || index >= std::ssize(Params)) throw Framework::ArgumentRangeError("index");
    return Params[index].get();
  }

 protected:
  virtual std::string Pattern() const = 0;

 private:
  void Pass(auto& event) { _passed.push_back(event.Listen(Framework::On<&PatternText::OnChanged>(this))); }
  void OnChanged() { Changed.Raise(); }

  std::vector<Framework::Subscription> _passed;
};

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
  if (format == "N0")
    return TextHelper::LocalizeNumber(TextHelper::GroupDigits(Framework::ToInteger<std::int64_t>(std::round(value))));
  if (format.size() == 2 && format[0] == 'F' && std::isdigit(format[1])) {
    return TextHelper::LocalizeNumber(fmt::format("{:.{}f}", value, format[1] - '0'));
  }
  return plain;
}

void FormattedText::DeclareFields(Framework::Fields<FormattedText> fields) {
  Framework::Members<&FormattedText::_root, &FormattedText::_text>()(fields);
}

void FormattedText::TryActivate() {
  if (!_root || std::exchange(_isActivated, true)) return;
  if (!_text) _text = Owner().Find<Engine::Text>();
  _root->Init();
  _changes = _root->Changed.Listen(Framework::On<&FormattedText::Redraw>(this));
  Redraw();
}

ITextParameter& FormattedText::At(const std::vector<int>& way) {
  TryActivate();
  ITextParameter* node = _root.get();
  for (const int index : way) node = node ? node->Child(index) : nullptr;
  if (!node) throw Framework::InvalidCastError();
  return *node;
}

void FormattedText::Redraw() {
  _text->SetText(_root->ToText());
}

}  // namespace Zendrik::Game
