// Behaviours that show a value of a screen's model in the view. A behaviour is a component that joins a widget, such as
// an image, to a member of the model (Orvane.DataBinding/Binding/Behaviours.h). JSON files can put these components on
// objects, and no other code uses them.

#include <algorithm>

#include "Engine/Animation/Animator.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/States/StateKinds.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Components/NativeSizeImage.h"
#include "Zendrik.Scripts/Interface/Components/RecalculateLayoutMono.h"
#include "Zendrik.Scripts/Interface/Presenters/UIView.h"
#include "Zendrik.Scripts/Interface/Progress/ProgressViews.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {
namespace {

using DataBinding::HolderBehaviour;
using DataBinding::ListHolderBehaviour;
using DataBinding::WidgetBehaviour;
using Engine::Ref;
using Framework::MembersAfter;

// The JSON file gives the object two looks (states).
template <class Element>
struct FlagToState : WidgetBehaviour<bool, Element> {
  // Swaps the two looks. With the default false, a true value selects state 1 and a false value
  // state 0.
  bool Reverse = false;

  // The comparison works as an exclusive or: true with Reverse false gives state 1, true with
  // Reverse true gives 0, and false with Reverse true gives 1. The call needs "this->" because the
  // base class depends on Element, so the compiler wouldn't look for Widget there otherwise.
  void UpdateValue(const bool& value) override { this->Widget().SetState(value != Reverse ? 1 : 0); }
  static constexpr MembersAfter<WidgetBehaviour<bool, Element>, &FlagToState::Reverse> DeclareFields{};
};
// This struct and the next two add no code. They only choose the Element, so that each choice is a
// class of its own that can be registered below.
struct BooleanToStateViewBehaviour : FlagToState<DataBinding::StateElementBase> {};
struct BooleanToStateGroupViewBehaviour : FlagToState<DataBinding::StateGroup> {};
struct BooleanToGameObjectStateViewBehaviour : FlagToState<DataBinding::StateGameObject> {};

// The enum's number is used directly as the number of the state, with no table or range check
// between them. So renumbering the enum changes which state is shown.
struct EnumToAnimatorStateBehaviour : WidgetBehaviour<DataBinding::EnumValue, DataBinding::StateAnimator> {
  void UpdateValue(const DataBinding::EnumValue& value) override { Widget().SetState(value.Number()); }
};

// The value is assigned without clamping. A bool converts to 1 for true and 0 for false, so the
// group switches between the two ends, while a float can also give the steps between.
template <class T>
struct ToAlpha : WidgetBehaviour<T, Engine::CanvasGroup> {
  void UpdateValue(const T& value) override { this->Widget().Alpha = value; }
};
struct BooleanToCanvasGroupAlphaBehaviour : ToAlpha<bool> {};
struct SingleToCanvasGroupAlphaBehaviour : ToAlpha<float> {};

template <class T>
struct ToFill : WidgetBehaviour<T, Engine::Image> {
  // The cast narrows a double to the float that the image gets, and changes nothing for a float.
  // The value isn't limited to a range here.
  void UpdateValue(const T& value) override { this->Widget().SetFillAmount(static_cast<float>(value)); }
};
struct DoubleToFillAmountViewBehaviour : ToFill<double> {};
struct SingleToImageFillViewBehaviour : ToFill<float> {};

using OptionalColor = std::optional<Engine::Color>;
// The model's colour is optional, but an update must contain one: value() throws
// std::bad_optional_access if it is empty.
struct ColorToImageViewBehaviour : WidgetBehaviour<OptionalColor, Engine::Image> {
  // The result is an optional inside an optional, and returning a plain colour fills both. It is a
  // default-constructed colour, not the one that the image has at the moment.
  std::optional<OptionalColor> StartValue() override { return Engine::Color(); }
  void UpdateValue(const OptionalColor& value) override { Widget().SetColor(value.value()); }
};
struct ColorToTextColorViewBehaviour : WidgetBehaviour<OptionalColor, Engine::Text> {
  // Unlike the image above, the label offers the colour that it already has.
  std::optional<OptionalColor> StartValue() override { return Widget().Color(); }
  void UpdateValue(const OptionalColor& value) override { Widget().SetColor(value.value()); }
};

struct SpriteToNativeSizeImageViewBehaviour : WidgetBehaviour<Ref<Engine::Sprite>, NativeSizeImage> {
  void UpdateValue(const Ref<Engine::Sprite>& value) override { Widget().SetSprite(value); }
};

struct BooleanToRaycastTargetViewBehaviour : WidgetBehaviour<bool, Engine::Graphic> {
  void UpdateValue(const bool& value) override { Widget().RaycastTarget = value; }
};

// The number is passed on unchecked, so the input field decides what zero or a negative number
// means.
struct IntToInputFieldCharLengthBehaviour : WidgetBehaviour<int, Engine::InputField> {
  void UpdateValue(const int& value) override { Widget().CharacterLimit = value; }
};

struct StringToAnimationViewBehaviour : WidgetBehaviour<std::string, Engine::Animation> {
  void UpdateValue(const std::string& value) override {
    // An empty name starts nothing, and it doesn't stop an animation that is already playing.
    if (!value.empty()) Widget().Play(value);
  }
};
// Adds nothing to its base, so it too just plays the animation that the value names.
struct AnimationEndHandlerViewBehaviour : StringToAnimationViewBehaviour {};

struct IntToSiblingIndex : WidgetBehaviour<int, Engine::Object> {
  // Added to the value of the model before the index is set. It may be negative.
  int Offset = 0;

  void UpdateValue(const int& value) override {
    // The sum is limited before the cast, because a negative int would become a huge std::size_t.
    // For example, value 0 with Offset -2 gives 0, and value 3 with Offset 2 gives 5. There is no
    // upper limit here.
    Widget().SetSiblingIndex(static_cast<std::size_t>(std::max(value + Offset, 0)));
  }
  static constexpr MembersAfter<WithWidget, &IntToSiblingIndex::Offset> DeclareFields{};
};
struct IntToParentChildIndexViewBehavior : IntToSiblingIndex {};

struct Vector2ToAnchoredPositionBehaviour : WidgetBehaviour<Engine::Vector2, Engine::Rectangle> {
  void UpdateValue(const Engine::Vector2& value) override { Widget().SetPosition(value); }
};
struct Vector2ToPositionBehaviour : WidgetBehaviour<Engine::Vector2, Engine::Object> {
  // The model has only X and Y, so each update sets Z to 0, whatever depth the object had before.
  void UpdateValue(const Engine::Vector2& value) override { Widget().SetPosition({value.X, value.Y, 0}); }
};

struct LayerViewBehaviour : WidgetBehaviour<std::string, Engine::Object> {
  // The model holds the layer's name, which is looked up again at each update.
  void UpdateValue(const std::string& value) override { Widget().SetLayer(Engine::LayerNumber(value)); }
};
struct UpdateLayerGameObjectViewBehaviour : LayerViewBehaviour {
  // Only the start value differs from the base. Later updates from the model are handled by
  // LayerViewBehaviour.
  std::optional<std::string> StartValue() override { return "UI"; }
};

// These behaviours give the model a reference to a component of the view, so that the screen's code can use it.
struct AnimationViewBehaviour : HolderBehaviour<Engine::Animation> {};
struct AnimatorViewBehaviour : HolderBehaviour<Engine::Animator> {};
struct CanvasViewBehaviour : HolderBehaviour<Engine::Canvas> {};
struct FlaggedButtonViewBehaviour : HolderBehaviour<FlaggedButton> {};
struct HorizontalLayoutGroupViewBehaviour : HolderBehaviour<Engine::HorizontalLayout> {};
struct ScrollRectViewBehaviour : HolderBehaviour<Engine::ScrollView> {};
struct RecalculateLayoutViewBehaviour : HolderBehaviour<RecalculateLayoutMono> {};
struct ViewAnimationViewBehaviour : HolderBehaviour<ViewAnimation> {};
struct StateRectTransformViewBehaviour : HolderBehaviour<DataBinding::StateRectTransform> {};
struct VibrationFeedbackBehaviour : HolderBehaviour<VibrationFeedbackComponent> {};
struct SmoothProgressViewBehaviour : HolderBehaviour<SmoothProgressUIView> {};
struct TooltipInstancerViewBehaviour : HolderBehaviour<TooltipInstancer> {};
struct UIViewInstanceViewBehaviour : HolderBehaviour<UIViewInstanceComponent> {};
// From here on, the behaviours hold a list of components of one type instead of a single one.
struct UIBindingBrainArrayBehaviour : ListHolderBehaviour<DataBinding::UIBindingBrain> {};
struct RectTransformGroupBehaviour : ListHolderBehaviour<Engine::Rectangle> {};
struct NativeImageViewBehaviour : ListHolderBehaviour<NativeSizeImage> {};

// The model can replace the rectangles by others, but the list keeps its length.
struct RectTransformArrayViewBehaviour : RectTransformGroupBehaviour {
  void UpdateValue(const std::vector<Ref<Engine::Rectangle>>& value) override {
    // Copies only as many references as both lists have. With five widgets and three values, the
    // first three are replaced and the last two stay. With three widgets and five values, the last
    // two values are ignored.
    std::copy_n(value.begin(), std::min(value.size(), Widgets.size()), Widgets.begin());
  }
};

// A new behaviour has to be added to this list as well. The templates FlagToState, ToAlpha and
// ToFill aren't in it, only the structs that choose their type.
const Engine::Register<
    BooleanToStateViewBehaviour, BooleanToStateGroupViewBehaviour, BooleanToGameObjectStateViewBehaviour,
    EnumToAnimatorStateBehaviour, BooleanToCanvasGroupAlphaBehaviour, SingleToCanvasGroupAlphaBehaviour,
    DoubleToFillAmountViewBehaviour, SingleToImageFillViewBehaviour, ColorToImageViewBehaviour,
    ColorToTextColorViewBehaviour, SpriteToNativeSizeImageViewBehaviour, BooleanToRaycastTargetViewBehaviour,
    IntToInputFieldCharLengthBehaviour, StringToAnimationViewBehaviour, AnimationEndHandlerViewBehaviour,
    IntToSiblingIndex, IntToParentChildIndexViewBehavior, Vector2ToAnchoredPositionBehaviour,
    Vector2ToPositionBehaviour, LayerViewBehaviour, UpdateLayerGameObjectViewBehaviour, AnimationViewBehaviour,
    AnimatorViewBehaviour, CanvasViewBehaviour, FlaggedButtonViewBehaviour, HorizontalLayoutGroupViewBehaviour,
    ScrollRectViewBehaviour, RecalculateLayoutViewBehaviour, ViewAnimationViewBehaviour,
    StateRectTransformViewBehaviour, SmoothProgressViewBehaviour, TooltipInstancerViewBehaviour,
    UIViewInstanceViewBehaviour, VibrationFeedbackBehaviour, UIBindingBrainArrayBehaviour, RectTransformGroupBehaviour,
    NativeImageViewBehaviour, RectTransformArrayViewBehaviour>
    classes;

}  // namespace
}  // namespace Zendrik::Game
