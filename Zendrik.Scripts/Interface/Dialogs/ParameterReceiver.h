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

struct IInjectorParameter {
  const std::type_info& Type;
  bool IsInitialized = false;
};

template <class T>
struct Parameter : IInjectorParameter {
  Parameter() : IInjectorParameter{typeid(T)} {}

  T Value{};
};

class ParameterReceiver : public Engine::Component {
 public:
  // Logs an error if there is no parameter with this name and type.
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
  // Call this in the constructor.
  void AddParameter(std::string name, IInjectorParameter& parameter);
  void ResetParameters();
  virtual void OnParameterSet() {}

 private:
  IInjectorParameter* FindParameter(std::string_view name, const std::type_info& type) const;

  std::map<std::string, IInjectorParameter*, std::less<>> _parameters;
  bool _isInitialized = false;
};

// If the JSON file names neither the parameter nor the receiver, the parameter has the same name as the member, and the
// receiver is on the same object.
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

// The frame that lessons draw around a button or another part of the interface.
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
