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

// A label that is put together from a tree of formats, terms and numbers, and follows its leaves and the language:
//
//   "FormattedText": { "Root": { "FormatText": { "Format": "{0} / {1}",
//                                                "Params": [{ "LongAmount": {} }, { "Localized": "max" }] } } }
//
// A view names a leaf by the way to it, "Energy": ["#Label", [0]], and writes _energy.Get().SetValue(12).
namespace Zendrik::Game {

class ITextParameter {
 public:
  virtual ~ITextParameter() = default;

  // The text may have changed.
  Framework::Event<> Changed;

  // The format is what stands behind the colon of its place: "N0" groups the digits, "F1" has one decimal.
  virtual std::string ToText(std::string_view format = {}) const = 0;
  virtual void Init() {}
  // Throws where it has no such child.
  virtual ITextParameter* Child(int index) const;

  static constexpr Framework::Members<> DeclareFields{};
  static void DeclareVariants(Framework::Variants<std::unique_ptr<ITextParameter>> variants);
};

class NumberParameter : public ITextParameter {
 protected:
  static std::string Format(double value, std::string plain, std::string_view format);
};

template <class T>
class AmountParameter : public NumberParameter {
 public:
  T Value() const { return _value; }
  void SetValue(T value) {
    if (std::exchange(_value, value) != value) Changed.Raise();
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

// Leaves its text as it was authored until it is activated.
class FormattedText : public Engine::Component {
 public:
  void TryActivate();
  // Activates it. Throws for a way that leads nowhere.
  ITextParameter& At(const std::vector<int>& way);

  static void DeclareFields(Framework::Fields<FormattedText> fields);

 private:
  void Redraw();

  std::unique_ptr<ITextParameter> _root;
  Engine::Ref<Engine::Text> _text;  // its object's where none is named
  Framework::Subscription _changes;
  bool _isActivated = false;
};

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
