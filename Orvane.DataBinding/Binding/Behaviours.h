#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"
#include "Orvane.DataBinding/Models/Commands.h"
#include "Orvane.DataBinding/Models/Properties.h"

// The widget's end of a binding: a component that names a member of the model.
//
//   "BooleanToButtonViewBehaviour": "CanClaim"
//   "BooleanToButtonViewBehaviour": { "Member": "IsBusy", "Invert": true, "Widget": "#Claim" }
//
// Without "Member" it takes the member that is called as its object is, without "Widget" the widget on its object.
namespace DataBinding {

class BindingBehaviour : public Engine::Component {
 public:
  std::string Member;
  bool IsUsual = false;  // added by a brain for one binding

  const std::string& MemberName() const { return Member.empty() ? Name() : Member; }
  void Disconnect();

  static void DeclareFields(Framework::Fields<BindingBehaviour> fields);

 protected:
  // The member that it is connected to, for as long as the model is there.
  void* Connected() const { return _member.Target(); }

  Engine::AnyRef _member;
  Framework::Subscription _follows;
};

// Shows the values of a property, and writes back what the player edits.
template <class T>
class ViewBehaviour : public BindingBehaviour {
 public:
  // What an empty property takes at the binding; with nothing it stays empty, and the widget as it was authored.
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

// Raises a command.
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

// The object itself, its rectangle, which it gets when it has none, or its component of the class; null without one.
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
// The one that the reference names, or else the one on the component's object. Throws when there is none.
template <class T>
T& WidgetOf(const Engine::Component& component, Ref<T>& named) {
  if (!named) named = PartOf<T>(component.Owner());
  if (!named) ThrowWithoutWidget(component, typeid(T));
  return *named;
}

// A behaviour that works on one widget.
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

// Hands a part of the view to the model, where the part's object is not called as the member is.
template <class T>
class HolderBehaviour : public WidgetBehaviour<Ref<T>, T> {
 public:
  std::optional<Ref<T>> StartValue() override { return Ref<T>(this->Widget()); }
  void UpdateValue(const Ref<T>& value) override { this->_widget = value; }
};

// The same for several parts: "Widgets": ["#First", "#Second"].
template <class T>
class ListHolderBehaviour : public ViewBehaviour<std::vector<Ref<T>>> {
 public:
  std::vector<Ref<T>> Widgets;

  std::optional<std::vector<Ref<T>>> StartValue() override { return Widgets; }
  void UpdateValue(const std::vector<Ref<T>>& value) override { Widgets = value; }

  static constexpr Framework::MembersAfter<BindingBehaviour, &ListHolderBehaviour::Widgets> DeclareFields{};
};

}  // namespace DataBinding
