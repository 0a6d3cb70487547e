#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Entity.h"
#include "Orvane.DataBinding/Models/EnumValue.h"
#include "Orvane.Framework/Events/Event.h"

namespace Engine {
class Animation;
class Animator;
class Canvas;
struct HorizontalLayout;
class Rectangle;
class ScrollView;
class Sprite;
class Texture;
}  // namespace Engine

// The properties of a model (ModelAsset.h): values that a screen shows.
//
//   Model().Amount.SetValue("250");                                     // the screen now shows 250
//   _volume = Model().Volume.Listen(On<&Settings::SetVolume>(this));    // called when the player moves the slider
//
// SetValue calls all listeners before it returns, even if the value is the same as before. A new listener isn't told
// the present value, only later ones. Listeners may be added or removed at any time, even while SetValue is calling
// them.
namespace DataBinding {

using Engine::Ref;
class UIBindingBrain;

template <class T>
class ReactivePropertyAsset {
 public:
  const T& Value() const { return _value; }
  operator const T&() const { return _value; }
  void SetValue(T value) {
    _value = value;
    _wasSet = true;
    // Each listener gets the value that was passed to this call of SetValue, even if one of the listeners sets the
    // property again meanwhile.
    _set.Raise(value);
  }
  [[nodiscard]] Framework::Subscription Listen(Framework::Handler<const T&> handler) const {
    return _set.Listen(handler);
  }

  // When the model is joined to a view, an empty property may get a value from its widget, and any other property
  // gives its value to the widget. A number or bool is never empty.
  bool IsEmpty() const {
    constexpr bool isReference = std::is_base_of_v<Engine::AnyRef, T>;
    constexpr bool isOptional = requires { _value.has_value(); };
    constexpr bool isListOfReferences = requires { Engine::AnyRef(_value.front()); };
    constexpr bool isTextOrList = requires { _value.empty(); };
    if constexpr (isReference || isOptional) {
      return !_value;
    } else if constexpr (isListOfReferences) {
      const bool isOfDestroyedView = !_value.empty() && !_value.front();
      return !_wasSet || isOfDestroyedView;
    } else {
      return isTextOrList && !_wasSet;
    }
  }
  // Listeners aren't told.
  void Reset() {
    _value = T();
    _wasSet = false;
  }

 private:
  T _value = T();
  bool _wasSet = false;
  mutable Framework::Event<const T&> _set;
};

// Properties that refer to parts of the view, or to assets, so that code can use them directly. For example, a
// ReferenceProperty<TooltipInstancer> lets code open the view's tooltip.
template <class T>
using ReferenceProperty = ReactivePropertyAsset<Ref<T>>;
template <class T>
using ReferencesProperty = ReactivePropertyAsset<std::vector<Ref<T>>>;

using BooleanReactivePropertyAsset = ReactivePropertyAsset<bool>;
using Int32ReactivePropertyAsset = ReactivePropertyAsset<std::int32_t>;
using Int64ReactivePropertyAsset = ReactivePropertyAsset<std::int64_t>;
using SingleReactivePropertyAsset = ReactivePropertyAsset<float>;
using DoubleReactivePropertyAsset = ReactivePropertyAsset<double>;
using EnumReactivePropertyAsset = ReactivePropertyAsset<EnumValue>;
using StringReactivePropertyAsset = ReactivePropertyAsset<std::string>;
using StringArrayReactivePropertyAsset = ReactivePropertyAsset<std::vector<std::string>>;
using TimeSpanReactivePropertyAsset = ReactivePropertyAsset<std::chrono::milliseconds>;
using ColorReactivePropertyAsset = ReactivePropertyAsset<std::optional<Engine::Color>>;
using Vector2ReactivePropertyAsset = ReactivePropertyAsset<Engine::Vector2>;
using Vector2IntReactivePropertyAsset = ReactivePropertyAsset<Engine::IntVector2>;
using Vector3ReactivePropertyAsset = ReactivePropertyAsset<Engine::Vector3>;
using SpriteReactivePropertyAsset = ReferenceProperty<Engine::Sprite>;
using TextureReactivePropertyAsset = ReferenceProperty<Engine::Texture>;
using Texture2DReactivePropertyAsset = TextureReactivePropertyAsset;
using RectTransformReactivePropertyAsset = ReferenceProperty<Engine::Rectangle>;
using RectTransformArrayReactivePropertyAsset = ReferencesProperty<Engine::Rectangle>;
using RectTransformGroupReactivePropertyAsset = RectTransformArrayReactivePropertyAsset;
using UIBindingBrainPropertyAsset = ReferenceProperty<UIBindingBrain>;
using UIBindingBrainArrayReactivePropertyAsset = ReferencesProperty<UIBindingBrain>;
using AnimationReactivePropertyAsset = ReferenceProperty<Engine::Animation>;
using AnimatorReactivePropertyAsset = ReferenceProperty<Engine::Animator>;
using CanvasReactivePropertyAsset = ReferenceProperty<Engine::Canvas>;
using HorizontalLayoutGroupReactivePropertyAsset = ReferenceProperty<Engine::HorizontalLayout>;
using ScrollRectReactivePropertyAsset = ReferenceProperty<Engine::ScrollView>;

}  // namespace DataBinding
