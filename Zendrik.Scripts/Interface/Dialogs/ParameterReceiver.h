#pragma once

#include <map>
#include <string>
#include <string_view>

#include "Engine/Interface/Rectangle.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"

// Carries values of a bound model into a component that knows nothing of it, by name:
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
  // A name that it does not have, or that is of another type, is logged. An absent reference is passed over.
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
  // A parameter has been set since the last reset.
  bool IsInitialized() const { return _isInitialized; }

 protected:
  // From the constructor; throws for a name that is taken.
  void AddParameter(std::string name, IInjectorParameter& parameter);
  // Their values stay.
  void ResetParameters();
  virtual void OnParameterSet() {}

 private:
  IInjectorParameter* FindParameter(std::string_view name, const std::type_info& type) const;

  std::map<std::string, IInjectorParameter*, std::less<>> _parameters;
  bool _isInitialized = false;
};

// Without "ParameterName" it is the member's, without "Receiver" the one on its object.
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

// Outlines a rectangle of the screen, follows it, and is seen only while that is shown: the parameters "Target",
// "Shift" and "Margin".
class TutorialFrame : public ParameterReceiver {
 public:
  TutorialFrame();

  void Update() override { Fit(); }
  void OnDisabled() override { ResetParameters(); }

 private:
  void OnParameterSet() override { Fit(); }
  void Fit();

  Parameter<Engine::Ref<Engine::Rectangle>> _target;
  Parameter<Engine::Vector2> _shift, _margin;
};

}  // namespace Zendrik::Game
