#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Events/Event.h"

namespace Engine {
class Text;
}

// A label whose text is put together from several parts, and changes with them and with the language. The parts form a
// tree of texts, translated words and numbers. This one shows "12 / max", with "max" translated:
//
//   "FormattedText": { "Root": { "FormatText": { "Format": "{0} / {1}",
//                                                "Params": [{ "LongAmount": {} }, { "Localized": "max" }] } } }
//
// Code changes the 12 by a ParameterReference. Here, the member Energy of another component refers to the first of the
// Params, which has the index 0:
//
//   "Energy": ["#Label", [0]]      Energy.Get().SetValue(12)
namespace Zendrik::Game {

// One of the parts from which a FormattedText, a label, puts its text together.
class ITextParameter {
 public:
  virtual ~ITextParameter() = default;

  Framework::Event<> Changed;

  // `format` only matters for numbers: "N0" gives "1,234", and "F1" gives "1234.0". It comes from the text around the
  // number, such as "{0:N0} coins".
  virtual std::string ToText(std::string_view format = {}) const = 0;
  // Called once, before the text is first shown.
  virtual void Init() {}
  // Some parts contain other parts, which are counted from 0.
  virtual ITextParameter* Child(int index) const;

  static constexpr Framework::Members<> DeclareFields{};
  static void DeclareVariants(Framework::Variants<std::unique_ptr<ITextParameter>> variants);
};

class NumberParameter : public ITextParameter {
 protected:
  // If the format is unknown or empty, returns `plain`.
  static std::string Format(double value, std::string plain, std::string_view format);
};

// A part of the text that is a number, such as the 12 in "12 / max".
template <class T>
class AmountParameter : public NumberParameter {
 public:
  T Value() const { return _value; }
  void SetValue(T value) {
    const T previous = std::exchange(_value, value);
    if (previous != value) Changed.Raise();
  }
  std::string ToText(std::string_view format) const override {
    return Format(static_cast<double>(_value), fmt::to_string(_value), format);
  }
  static void DeclareFields(Framework::Fields<AmountParameter> fields) { fields("Value", &AmountParameter::_value); }

 private:
  T _value{};
};
struct LongAmount : AmountParameter<std::int64_t> {};
struct DoubleAmount : AmountParameter<double> {};

// Until TryActivate or At is called, the label shows the text from the JSON file.
class FormattedText : public Engine::Component {
 public:
  void TryActivate();
  // `indices` lead through the tree of parts: {1, 0} is the first part of the second part.
  ITextParameter& At(const std::vector<int>& indices);

  static void DeclareFields(Framework::Fields<FormattedText> fields);

 private:
  void Redraw();

  std::unique_ptr<ITextParameter> _root;  // the whole text, which may contain other parts
  Engine::Ref<Engine::Text> _text;        // by default, the one on the same object
  Framework::Subscription _changes;
  bool _isActivated = false;
};

// Refers to a part of a label, so that code can change this part.
template <class TParameter>
struct ParameterReference {
  Engine::Ref<Game::FormattedText> FormattedText;
  std::vector<int> ParameterIndices;

  TParameter& Get() const {
    auto* const found = dynamic_cast<TParameter*>(&FormattedText->At(ParameterIndices));
    if (!found) throw Framework::InvalidCastError();
    return *found;
  }

  using Self = ParameterReference;
  static constexpr Framework::Members<&Self::FormattedText, &Self::ParameterIndices> DeclareFields{};
};

}  // namespace Zendrik::Game
