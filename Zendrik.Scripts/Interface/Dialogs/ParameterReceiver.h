#pragma once

#include <map>
#include <string>
#include <string_view>

#include "Engine/Interface/Rectangle.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"

// Passes values from a screen's model to a component that doesn't know the model. The component is a ParameterReceiver,
// whose parameters have names. An injector sets one parameter whenever a certain member of the model changes. Here, the
// member FrameShift sets the parameter "Shift":
//
//   "Vector2ParameterInjector": { "Member": "FrameShift", "ParameterName": "Shift", "Receiver": "#Frame" }
namespace Zendrik::Game {

// A parameter of a ParameterReceiver. Type is the class of its value, and IsInitialized is true once a value was set.
struct IInjectorParameter {
  const std::type_info& Type;
  bool IsInitialized = false;
};

template <class T>
struct Parameter : IInjectorParameter {
  Parameter() : IInjectorParameter{typeid(T)} {}

  T Value{};
};

// The base of components that get their parameters from a screen's model. Each parameter has a name, such as the
// "Margin" of a TutorialFrame.
class ParameterReceiver : public Engine::Component {
 public:
  // Sets a parameter. Logs an error if there is none with this name and type. Ignores an empty reference.
  template <class T>
  void SetParameter(std::string_view name, const T& value) {
    auto* const parameter = static_cast<Parameter<T>*>(FindParameter(name, typeid(T)));
    if (!parameter) return;
    if constexpr (std::is_base_of_v<Engine::AnyRef, T>) {
      if (!value) return;
    }
    parameter->Value = value;
    parameter->IsInitialized = _isInitialized = true;
    OnParameterSet();
  }
  // Returns true if a parameter was set since the last ResetParameters.
  bool IsInitialized() const { return _isInitialized; }

 protected:
  // Adds a parameter with this name, such as "Margin". Call this in the constructor. Throws an ArgumentError if there
  // already is one with this name.
  void AddParameter(std::string name, IInjectorParameter& parameter);
  // From now on, IsInitialized returns false, until a parameter is set again.
  void ResetParameters();
  // Called whenever a parameter was set.
  virtual void OnParameterSet() {}

 private:
  IInjectorParameter* FindParameter(std::string_view name, const std::type_info& type) const;

  std::map<std::string, IInjectorParameter*, std::less<>> _parameters;
  bool _isInitialized = false;
};

// The base of injectors. An injector copies a member of a screen's model to a parameter of a ParameterReceiver,
// whenever the member changes. The JSON file can name the parameter and the receiver. If it doesn't, the parameter has
// the same name as the member, and the receiver is the one on the same object.
template <class T>
class GenericParameterInjectorViewBehaviour : public DataBinding::ViewBehaviour<T> {
 public:
  void UpdateValue(const T& value) override {
    DataBinding::WidgetOf(*this, _receiver)
        .SetParameter(_parameterName.empty() ? this->MemberName() : _parameterName, value);
  }

  static void DeclareFields(Framework::Fields<GenericParameterInjectorViewBehaviour> fields) {
    DataBinding::BindingBehaviour::DeclareFields(fields);
    fields("ParameterName", &GenericParameterInjectorViewBehaviour::_parameterName);
    fields("Receiver", &GenericParameterInjectorViewBehaviour::_receiver);
  }

 private:
  std::string _parameterName;
  Engine::Ref<ParameterReceiver> _receiver;
};

// The frame that the tutorial draws around a button. It follows the button, and is hidden while the button is hidden.
// Its parameters are the button ("Target"), how much larger the frame is ("Margin"), and how far it is moved aside
// ("Shift").
class TutorialFrame : public ParameterReceiver {
 public:
  TutorialFrame();

  void Update() override { Fit(); }
  void OnDisabled() override { ResetParameters(); }

 private:
  void OnParameterSet() override { Fit(); }
  void Fit();
  void PutAround(const Engine::Rectangle& target);

  Parameter<Engine::Ref<Engine::Rectangle>> _target;
  Parameter<Engine::Vector2> _shift, _margin;
};

}  // namespace Zendrik::Game
