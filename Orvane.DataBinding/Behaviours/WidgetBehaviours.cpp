// A behaviour joins a widget to a member of a screen's model (Orvane.DataBinding/Binding/Behaviours.h). These are the
// behaviours for the engine's widgets. UIBindingBrain adds most of them by itself, and JSON files name the others:
//
//   "Close": { "Button": {}, "BooleanToGameObjectActivityViewBehaviour": "CanClose" }

#include <algorithm>
#include <cmath>

#include "Engine/Interface/Image.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Text.h"
#include "Engine/Interface/ValueWidget.h"
#include "Orvane.DataBinding/Behaviours/NumberFormat.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace DataBinding {
namespace {

using Engine::Dropdown;
using Engine::Image;
using Engine::InputField;
using Engine::Slider;
using Engine::Text;
using Framework::On;

// Texts

struct StringToTextViewBehaviour : WidgetBehaviour<std::string, Text> {
  void UpdateValue(const std::string& value) override { Widget().SetText(value); }
};

// `Format` may surround the number with words: "{0:N0} pts" gives "1,250 pts".
template <class T>
struct NumberToText : WidgetBehaviour<T, Text> {
  std::string Format;

  void UpdateValue(const T& value) override {
    using Wide = std::conditional_t<std::is_integral_v<T>, std::int64_t, T>;
    this->Widget().SetText(FormatText(Format, Wide{value}));
  }
  static constexpr MembersAfter<WidgetBehaviour<T, Text>, &NumberToText::Format> DeclareFields{};
};
struct Int32ToTextViewBehaviour : NumberToText<std::int32_t> {};
struct Int64ToTextViewBehaviour : NumberToText<std::int64_t> {};
struct SingleToTextViewBehaviour : NumberToText<float> {};
struct DoubleToTextViewBehaviour : NumberToText<double> {};

// Pictures

struct SpriteToImageViewBehaviour : WidgetBehaviour<Ref<Engine::Sprite>, Image> {
  void UpdateValue(const Ref<Engine::Sprite>& value) override { Widget().SetSprite(value); }
};

struct TextureToRawImageViewBehaviour : WidgetBehaviour<Ref<Engine::Texture>, Engine::RawImage> {
  void UpdateValue(const Ref<Engine::Texture>& value) override { Widget().SetTexture(value); }
};
struct Texture2DToRawImageViewBehaviour : TextureToRawImageViewBehaviour {};

// An Image only shows sprites, so this behaviour makes a sprite from the texture.
class Texture2DToImageViewBehaviour : public WidgetBehaviour<Ref<Engine::Texture>, Image> {
  void UpdateValue(const Ref<Engine::Texture>& value) override {
    _sprite = value ? Engine::Sprite::Of(*value) : nullptr;
    Widget().SetSprite(_sprite.get());
  }

  std::unique_ptr<Engine::Sprite> _sprite;
};

struct SingleToImageFillAmountBehaviour : WidgetBehaviour<float, Image> {
  float MaxValue = 1;  // fills the whole image

  void UpdateValue(const float& value) override { Widget().SetFillAmount(value / MaxValue); }
  static constexpr MembersAfter<WithWidget, &SingleToImageFillAmountBehaviour::MaxValue> DeclareFields{};
};

struct ColorToGraphicViewBehaviour : WidgetBehaviour<std::optional<Engine::Color>, Engine::Graphic> {
  std::optional<std::optional<Engine::Color>> StartValue() override { return Widget().Color(); }
  void UpdateValue(const std::optional<Engine::Color>& value) override { Widget().SetColor(value.value()); }
};

// Switches and states

struct BooleanToGameObjectActivityViewBehaviour : WidgetBehaviour<bool, Engine::Object> {
  bool Invert = false;

  void UpdateValue(const bool& value) override { Widget().SetActive(value != Invert); }
  static constexpr MembersAfter<WithWidget, &BooleanToGameObjectActivityViewBehaviour::Invert> DeclareFields{};
};

struct BooleanToButtonViewBehaviour : WidgetBehaviour<bool, Engine::Selectable> {
  bool Invert = false;

  void UpdateValue(const bool& value) override { Widget().SetInteractable(value != Invert); }
  static constexpr MembersAfter<WithWidget, &BooleanToButtonViewBehaviour::Invert> DeclareFields{};
};

// An object may have several components, so the JSON file names the component's class:
//
//   "BooleanToEnableBehaviourViewBehaviour": { "Member": "IsLit", "Class": "Image" }
struct BooleanToEnableBehaviourViewBehaviour : WidgetBehaviour<bool, Engine::Object> {
  std::string Class;

  void UpdateValue(const bool& value) override {
    const Engine::Class* const wanted = Engine::Class::Find(Class);  // which of the object's components to switch
    for (const auto& component : Widget().Components()) {
      const bool isWanted = wanted && component->RuntimeClass().IsDerivedFrom(wanted->Type());
      if (isWanted) return component->SetEnabled(value);
    }
    ThrowWithoutWidget(*this, wanted ? wanted->Type() : typeid(Engine::Component));
  }
  static constexpr MembersAfter<WithWidget, &BooleanToEnableBehaviourViewBehaviour::Class> DeclareFields{};
};

struct EnumToStateGroupViewBehaviour : WidgetBehaviour<EnumValue, StateElementBase> {
  void UpdateValue(const EnumValue& value) override { Widget().SetState(value.Number()); }
};

// For widgets that the player can change, such as an input field. The property then gets the new value.

template <class T, class W>
class TwoWay : public WidgetBehaviour<T, W> {
 public:
  void OnDisabled() override { _changed = {}; }

 protected:
  void Report(const T& value) { this->NotifyObservers(value); }

  Framework::Subscription _changed;
};

struct Int32ToStateViewBehaviour : TwoWay<int, StateElementBase> {
  void OnEnabled() override { _changed = Widget().StateChanged.Listen(On<&Int32ToStateViewBehaviour::Report>(this)); }
  void UpdateValue(const int& value) override { Widget().SetState(value); }
};
struct Int32ToStateGroupStateViewBehaviour : Int32ToStateViewBehaviour {};
struct Int32ToStateGraphicColorViewBehaviour : Int32ToStateViewBehaviour {};

struct IntToStateGroupBehaviour : WidgetBehaviour<int, StateElementBase> {
  void UpdateValue(const int& value) override { Widget().SetState(value); }
};

template <class T, class W>
struct ValueBehaviour : TwoWay<T, W> {
  void OnEnabled() override { this->_changed = this->Widget().Changed.Listen(On<&ValueBehaviour::Report>(this)); }
  void UpdateValue(const T& value) override { this->Widget().SetValue(value); }
};
struct SingleToSliderValueViewBehaviour : ValueBehaviour<float, Slider> {};
struct Int32ToDropdownViewBehaviour : ValueBehaviour<int, Dropdown> {};

// The dropdown has one option for each member of the enumeration, in the same order.
class EnumToDropdownViewBehaviour : public TwoWay<EnumValue, Dropdown> {
 public:
  void OnEnabled() override { _changed = Widget().Changed.Listen(On<&EnumToDropdownViewBehaviour::Choose>(this)); }
  void UpdateValue(const EnumValue& value) override {
    // The property's first value tells which enumeration the dropdown is for.
    if (_enumValues.empty()) {
      if (!value) throw Framework::NullArgumentError("The enumeration is unknown.");
      _enumValues = value.Members();
    }

    const auto found = std::ranges::find(_enumValues, value);
    constexpr int noOption = -1;
    Widget().SetValue(found == _enumValues.end() ? noOption : static_cast<int>(found - _enumValues.begin()));
  }

 private:
  void Choose(int index) {
    if (_enumValues.empty()) {
      return Engine::Log::Warning("[EnumToDropdownViewBehaviour] Invoke skipped. Enum type is unknown.");
    }
    if (index < 0 || std::cmp_greater_equal(index, _enumValues.size())) throw Framework::IndexError();
    Report(_enumValues[static_cast<std::size_t>(index)]);
  }

  std::vector<EnumValue> _enumValues;
};

class StringToInputFieldTextViewBehaviour : public TwoWay<std::string, InputField>, Engine::IInputValidator {
 public:
  void OnEnabled() override {
    _changed = Widget().Changed.Listen(On<&StringToInputFieldTextViewBehaviour::Report>(this));
    _ended = Widget().EditEnded.Listen(On<&StringToInputFieldTextViewBehaviour::Report>(this));
    Widget().AddValidator(*this);
  }
  void OnDisabled() override {
    _changed = {};
    _ended = {};
    if (_widget) _widget->RemoveValidator(*this);
  }
  void UpdateValue(const std::string& value) override {
    // When the player types, the property gets the new text, and this function is then called with it. The widget shows
    // this text already, so it mustn't be set again.
    if (Widget().Value() != value) Widget().SetText(value);
  }

 private:
  char32_t Validate(std::string_view, std::size_t, char32_t added) override {
    return Widget().Font().HasCharacter(added) ? added : U'*';
  }

  Framework::Subscription _ended;
};

// The following behaviours let a member of the model refer to a part of the view.

struct UIBindingBrainViewBehaviour : HolderBehaviour<UIBindingBrain> {};
struct RectTransformViewBehaviour : HolderBehaviour<Engine::Rectangle> {};

struct RectTransformToScrollRectContentViewBehaviour : WidgetBehaviour<Ref<Engine::Rectangle>, Engine::ScrollView> {
  std::optional<Ref<Engine::Rectangle>> StartValue() override { return Widget().Content(); }
  void UpdateValue(const Ref<Engine::Rectangle>& value) override { Widget().SetContent(value.Get()); }
};

// The behaviours from here on raise a command of the model when the player uses the widget, such as a button.

// The command gets the value of the widget's event, such as where the player has moved the slider.
template <class W, auto Event, class... T>
class EventCallback : public WithWidget<CallbackBehaviour<T...>, W> {
 public:
  void OnCreated() override { _heard = (this->Widget().*Event).Listen(On<&EventCallback::Raise>(this)); }

 private:
  void Raise(const T&... value) { this->NotifyObservers(value...); }

  Framework::Subscription _heard;
};
struct ButtonCallbackBehaviour : EventCallback<Engine::Button, &Engine::Button::Clicked> {};
struct InputFieldChangeCallbackBehaviour : EventCallback<InputField, &InputField::Changed, std::string> {};
struct InputFieldEndEditCallbackBehaviour : EventCallback<InputField, &InputField::EditEnded, std::string> {};
struct SliderValueChangeCallbackBehaviour : EventCallback<Slider, &Slider::Changed, float> {};

// Raises a command with the present text when the player taps an input field or leaves it.
template <auto Event>
class FocusCallback : public WithWidget<CallbackBehaviour<std::string>, InputField> {
 public:
  void OnCreated() override { _heard = (Widget().*Event).Listen(On<&FocusCallback::Raise>(this)); }

 private:
  void Raise() { NotifyObservers(Widget().Value()); }

  Framework::Subscription _heard;
};
struct InputFieldSelectCallbackBehaviour : FocusCallback<&InputField::Selected> {};
struct InputFieldDeselectCallbackBehaviour : FocusCallback<&InputField::Deselected> {};

class WholeSliderValueChangeCallbackBehaviour : public WithWidget<CallbackBehaviour<int>, Slider> {
 public:
  void OnCreated() override {
    _heard = Widget().Changed.Listen(On<&WholeSliderValueChangeCallbackBehaviour::HandleValueChange>(this));
  }

 private:
  void HandleValueChange(float value) {
    const double nearest = std::nearbyint(double{value});  // 2.5 gives 2, and 3.5 gives 4
    NotifyObservers(Framework::ToInteger<int>(nearest));
  }

  Framework::Subscription _heard;
};

const Engine::Register<
    StringToTextViewBehaviour, Int32ToTextViewBehaviour, Int64ToTextViewBehaviour, SingleToTextViewBehaviour,
    DoubleToTextViewBehaviour, SpriteToImageViewBehaviour, TextureToRawImageViewBehaviour,
    Texture2DToRawImageViewBehaviour, Texture2DToImageViewBehaviour, SingleToImageFillAmountBehaviour,
    ColorToGraphicViewBehaviour, BooleanToGameObjectActivityViewBehaviour, BooleanToButtonViewBehaviour,
    BooleanToEnableBehaviourViewBehaviour, EnumToStateGroupViewBehaviour, Int32ToStateViewBehaviour,
    Int32ToStateGroupStateViewBehaviour, Int32ToStateGraphicColorViewBehaviour, IntToStateGroupBehaviour,
    SingleToSliderValueViewBehaviour, Int32ToDropdownViewBehaviour, EnumToDropdownViewBehaviour,
    StringToInputFieldTextViewBehaviour, UIBindingBrainViewBehaviour, RectTransformViewBehaviour,
    RectTransformToScrollRectContentViewBehaviour, ButtonCallbackBehaviour, InputFieldChangeCallbackBehaviour,
    InputFieldEndEditCallbackBehaviour, SliderValueChangeCallbackBehaviour, InputFieldSelectCallbackBehaviour,
    InputFieldDeselectCallbackBehaviour, WholeSliderValueChangeCallbackBehaviour>
    classes;

// Each of `Behaviours` needs another widget, so the first one that fits is taken: a text of the model is shown by the
// object's InputField or, if it has none, by its Text.
template <class... Behaviours>
BindingBehaviour* AddFirstFitting(Engine::Object& object) {
  BindingBehaviour* added = nullptr;
  // The argument is null: it only says which behaviour to add.
  const auto addIfFitting = [&]<class Behaviour>(Behaviour*) {
    using Widget = std::remove_reference_t<decltype(std::declval<Behaviour>().Widget())>;
    if (PartOf<Widget>(object)) added = &object.Add<Behaviour>();
    return added != nullptr;
  };
  (addIfFitting(static_cast<Behaviours*>(nullptr)) || ...);  // "||" stops at the first one that fits
  return added;
}

}  // namespace

// Adds the behaviour that joins a model's member of this type to a widget on the object: a string to its text.
BindingBehaviour* AddUsualBehaviour(const std::type_info& member, Engine::Object& object) {
  // For each type of member, the behaviours of which the first fitting one is added.
  static const struct {
    const std::type_info& Member;
    BindingBehaviour* (*Add)(Engine::Object&);
  } usual[] = {
      {typeid(StringReactivePropertyAsset),
       &AddFirstFitting<StringToInputFieldTextViewBehaviour, StringToTextViewBehaviour>},
      {typeid(BooleanReactivePropertyAsset), &AddFirstFitting<BooleanToGameObjectActivityViewBehaviour>},
      {typeid(VoidCommandAsset), &AddFirstFitting<ButtonCallbackBehaviour>},
      {typeid(SpriteReactivePropertyAsset), &AddFirstFitting<SpriteToImageViewBehaviour>},
      {typeid(TextureReactivePropertyAsset),
       &AddFirstFitting<TextureToRawImageViewBehaviour, Texture2DToImageViewBehaviour>},
      {typeid(EnumReactivePropertyAsset), &AddFirstFitting<EnumToStateGroupViewBehaviour, EnumToDropdownViewBehaviour>},
      {typeid(Int32ReactivePropertyAsset),
       &AddFirstFitting<IntToStateGroupBehaviour, Int32ToDropdownViewBehaviour, Int32ToTextViewBehaviour>},
      {typeid(Int64ReactivePropertyAsset), &AddFirstFitting<Int64ToTextViewBehaviour>},
      {typeid(DoubleReactivePropertyAsset), &AddFirstFitting<DoubleToTextViewBehaviour>},
      {typeid(SingleReactivePropertyAsset),
       &AddFirstFitting<SingleToSliderValueViewBehaviour, SingleToImageFillAmountBehaviour, SingleToTextViewBehaviour>},
      {typeid(ColorReactivePropertyAsset), &AddFirstFitting<ColorToGraphicViewBehaviour>},
      {typeid(StringCommandAsset), &AddFirstFitting<InputFieldEndEditCallbackBehaviour>},
      {typeid(SingleCommandAsset), &AddFirstFitting<SliderValueChangeCallbackBehaviour>},
      {typeid(Int32CommandAsset), &AddFirstFitting<WholeSliderValueChangeCallbackBehaviour>}};
  for (const auto& each : usual) {
    if (each.Member == member) return each.Add(object);
  }
  return nullptr;
}

}  // namespace DataBinding
