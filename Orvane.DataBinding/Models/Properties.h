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

// The values of a screen. Every set tells the listeners, in order and inside the call, changed or not; who begins to
// listen hears only later sets. A listener may come or leave while it is being told.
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
    _set.Raise(value);
  }
  [[nodiscard]] Framework::Subscription Listen(Framework::Handler<const T&> handler) const {
    return _set.Listen(handler);
  }

  // An empty property takes what its widget has. Numbers and flags are never empty, texts and lists until they are set.
  bool IsEmpty() const {
    if constexpr (std::is_base_of_v<Engine::AnyRef, T> || requires { _value.has_value(); }) {
      return !_value;
    } else if constexpr (requires { Engine::AnyRef(_value.front()); }) {
      return !_wasSet || (!_value.empty() && !_value.front());  // those of a view that has gone
    } else {
      return !_wasSet && requires { _value.empty(); };
    }
  }
  // As it was at first; nobody is told.
  void Reset() {
    _value = T();
    _wasSet = false;
  }

 private:
  T _value = T();
  bool _wasSet = false;
  mutable Framework::Event<const T&> _set;
};

// A part of the view, or an asset: ReferenceProperty<TooltipInstancer>.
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
