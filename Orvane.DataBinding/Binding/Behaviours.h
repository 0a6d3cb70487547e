#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"
#include "Orvane.DataBinding/Models/Commands.h"
#include "Orvane.DataBinding/Models/Properties.h"

// A behaviour is a component that joins one widget to one member of the screen's model (Models/ModelAsset.h). This one
// lets the button "Claim" be pressed only while the model's CanClaim is true:
//
//   "Claim": { "Button": {}, "BooleanToButtonViewBehaviour": "CanClaim" }
//
// A behaviour can also stand on another object than its widget. This one lets the same button be pressed only while
// IsBusy is false:
//
//   "BooleanToButtonViewBehaviour": { "Member": "IsBusy", "Invert": true, "Widget": "#Claim" }
//
// "Member" may be left out if the object has the member's name. Most members need no behaviour in the JSON file,
// because UIBindingBrain adds the usual one.
namespace DataBinding {

class BindingBehaviour : public Engine::Component {
 public:
  std::string Member;
  bool IsUsual = false;  // true if a UIBindingBrain added it, and will remove it again

  const std::string& MemberName() const { return Member.empty() ? Name() : Member; }
  // Separates the widget from the model: neither of them changes the other any more.
  void Disconnect();

  static void DeclareFields(Framework::Fields<BindingBehaviour> fields);

 protected:
  // The property or command to which this behaviour is connected, or null once the model is destroyed.
  void* Connected() const { return _member.Target(); }

  Engine::AnyRef _member;
  Framework::Subscription _follows;
};

// For properties. Shows each value that the property gets, and can write back what the player has changed.
template <class T>
class ViewBehaviour : public BindingBehaviour {
 public:
  // If the model hasn't given the property a value yet, it gets this one, such as the colour of the image.
  virtual std::optional<T> StartValue() { return std::nullopt; }
  virtual void UpdateValue(const T& value) = 0;

  void Connect(ReactivePropertyAsset<T>& property, const Engine::Entity& model) {
    if (!property.IsEmpty()) {
      UpdateValue(property.Value());
    } else if (std::optional<T> start = StartValue()) {
      property.SetValue(std::move(*start));
    }
    _member = {&property, model};
    _follows = property.Listen(Framework::On<&ViewBehaviour::OnNext>(this));
  }

 protected:
  void NotifyObservers(const T& value) {
    if (void* property = Connected()) static_cast<ReactivePropertyAsset<T>*>(property)->SetValue(value);
  }

 private:
  void OnNext(const T& value) {
    if (!IsDestroyed()) UpdateValue(value);
  }
};

// For commands. For example, a button's behaviour raises one when the player presses the button.
template <class... T>
class CallbackBehaviour : public BindingBehaviour {
 public:
  void Connect(CommandAsset<T...>& command, const Engine::Entity& model) { _member = {&command, model}; }

 protected:
  void NotifyObservers(const T&... value) {
    if (void* command = Connected(); command && !IsDestroyed()) {
      static_cast<CommandAsset<T...>*>(command)->OnNext(value...);
    }
  }
};
using VoidCallbackBehaviour = CallbackBehaviour<>;

// An object that has no rectangle gets one.
Engine::Rectangle& RectangleOf(Engine::Object& object);
template <class T>
T* PartOf(Engine::Object& object) {
  if constexpr (std::is_same_v<T, Engine::Object>) {
    return &object;
  } else if constexpr (std::is_same_v<T, Engine::Rectangle>) {
    return &RectangleOf(object);
  } else {
    return object.Find<T>();
  }
}

[[noreturn]] void ThrowWithoutWidget(const Engine::Entity& behaviour, const std::type_info& widget);
// If the JSON file has named no widget, the one on the component's own object is taken.
template <class T>
T& WidgetOf(const Engine::Component& component, Ref<T>& named) {
  if (!named) named = PartOf<T>(component.Owner());
  if (!named) ThrowWithoutWidget(component, typeid(T));
  return *named;
}

// Adds the field "Widget" to a behaviour: the widget on its own object, unless the JSON file names another.
template <class Base, class W>
class WithWidget : public Base {
 public:
  W& Widget() { return WidgetOf(*this, _widget); }

  static void DeclareFields(Framework::Fields<WithWidget> fields) {
    Base::DeclareFields(fields);
    fields("Widget", &WithWidget::_widget);
  }

 protected:
  Ref<W> _widget;
};
template <class T, class W>
using WidgetBehaviour = WithWidget<ViewBehaviour<T>, W>;

// Lets code use a part of the view, such as a scroll view: a property of the model then refers to this part. A JSON
// file needs this behaviour only if the part's object and the property have different names.
template <class T>
class HolderBehaviour : public WidgetBehaviour<Ref<T>, T> {
 public:
  std::optional<Ref<T>> StartValue() override { return Ref<T>(this->Widget()); }
  void UpdateValue(const Ref<T>& value) override { this->_widget = value; }
};

// The same for several parts of the view, which the JSON file names: "Widgets": ["#First", "#Second"].
template <class T>
class ListHolderBehaviour : public ViewBehaviour<std::vector<Ref<T>>> {
 public:
  std::vector<Ref<T>> Widgets;

  std::optional<std::vector<Ref<T>>> StartValue() override { return Widgets; }
  void UpdateValue(const std::vector<Ref<T>>& value) override { Widgets = value; }

  static constexpr Framework::MembersAfter<BindingBehaviour, &ListHolderBehaviour::Widgets> DeclareFields{};
};

}  // namespace DataBinding
