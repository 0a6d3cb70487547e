#pragma once

#include "Engine/Animation/Animator.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Renderer.h"
#include "Orvane.DataBinding/Graphics/RepeatedImage.h"
#include "Orvane.DataBinding/States/StateElement.h"

// All elements (StateElement.h). Each element changes one thing that can look different in each state of an object. For
// each state, the JSON file gives a snapshot: the values in this state, under the names of the fields below:
//
//   "StateImage": { "States": [{ "Name": "Locked", "Sprite": "🔒", "Color": "Grey" }, { "Enable": false }] }
//
// If a snapshot gives only its first field, the name of this field may be left out:
//
//   "StateImage": ["🔒", "🎁"]        "StateRectTransform": ["top 200x80", "top 400x80"]
namespace DataBinding {

// The snapshot's own fields come first, so that the texts in ["🔒", "🎁"] are read as sprites, not as names of states.
template <class Base, auto... Own>
struct OwnFirst {
  template <class T>
  void operator()(Framework::Fields<T> fields) const {
    Framework::Members<Own...>()(fields);
    Base::DeclareFields(fields);
  }
};

struct StateBehaviourInfo : StateInfo {
  bool Enable = true;

  void Apply(Engine::Component& target) const { target.SetEnabled(Enable); }
  void Take(const Engine::Component& target) { Enable = target.IsEnabled(); }
  static constexpr OwnFirst<StateInfo, &StateBehaviourInfo::Enable> DeclareFields{};
};

// Objects

struct StateGameObjectInfo : StateInfo {
  bool Active = true;

  void Apply(Engine::Object& target) const { target.SetActive(Active); }
  void Take(const Engine::Object& target) { Active = target.IsActive(); }
  static constexpr OwnFirst<StateInfo, &StateGameObjectInfo::Active> DeclareFields{};
};
class StateGameObject : public StateElement<Engine::Object, StateGameObjectInfo> {};

struct StateLayerInfo : StateInfo {
  std::string Layer = "Default";
  bool Recursive = false;

  void Apply(Engine::Object& target) const;
  void Take(Engine::Object& target);
  static constexpr OwnFirst<StateInfo, &StateLayerInfo::Layer, &StateLayerInfo::Recursive> DeclareFields{};
};
class StateLayer : public StateElement<Engine::Object, StateLayerInfo> {};

struct StateTransformInfo : StateInfo {
  Engine::Vector3 LocalPosition, LocalScale{1, 1, 1};
  Engine::Rotation LocalRotation;

  void Apply(Engine::Object& target) const { target.SetLocal({LocalPosition, LocalRotation, LocalScale}); }
  void Take(const Engine::Object& target);
  using Self = StateTransformInfo;
  static constexpr OwnFirst<StateInfo, &Self::LocalPosition, &Self::LocalRotation, &Self::LocalScale> DeclareFields{};
};
class StateTransform : public StateElement<Engine::Object, StateTransformInfo> {};

struct StateRectTransformInfo : StateInfo {
  Engine::Anchoring Place;
  Engine::Rotation LocalRotation;
  Engine::Vector3 LocalScale{1, 1, 1};

  void Apply(Engine::Rectangle& target) const;
  void Take(const Engine::Rectangle& target);
  using Self = StateRectTransformInfo;
  static constexpr OwnFirst<StateInfo, &Self::Place, &Self::LocalRotation, &Self::LocalScale> DeclareFields{};
};
class StateRectTransform : public StateElement<Engine::Rectangle, StateRectTransformInfo> {
 public:
  using StateElement::SetState;
  // If the object stands in a layout, the layout then arranges its objects again.
  void SetState(std::string_view stateName) override;
};

// Switches one component on and off: the one that the JSON file names, or the first one on the same object.
class StateComponent : public StateElement<Engine::Component, StateBehaviourInfo> {};

// Other elements

struct StateIndexInfo : StateInfo {
  int State = 0;

  void Apply(StateElementBase& target) const { target.SetState(State); }
  void Take(const StateElementBase& target) { State = target.State(); }
  static constexpr OwnFirst<StateInfo, &StateIndexInfo::State> DeclareFields{};
};
class StateIndex : public StateElement<StateElementBase, StateIndexInfo> {};

struct StateNameInfo : StateInfo {
  std::string StateName;

  void Apply(StateElementBase& target) const { target.SetState(StateName); }
  void Take(const StateElementBase& target) { StateName = target.StateName(); }
  static constexpr OwnFirst<StateInfo, &StateNameInfo::StateName> DeclareFields{};
};
class StateName : public StateElement<StateElementBase, StateNameInfo> {};

// Movements

struct StateAnimationInfo : StateInfo {
  std::string ClipName;

  void Apply(Engine::Animation& target) const { target.Play(ClipName); }
  void Take(Engine::Animation& target) { ClipName = target.State() ? target.State()->Name : ""; }
  static constexpr OwnFirst<StateInfo, &StateAnimationInfo::ClipName> DeclareFields{};
};
class StateAnimation : public StateElement<Engine::Animation, StateAnimationInfo> {
 public:
  float GetDuration(int index);  // in seconds; 0 if there is no animation

  // If the JSON file lets the Animation play as soon as it is enabled, plays the clip of the present state.
  void OnEnabled() override;
};

// Sets a parameter of the animator, or a trigger. Parameters are numbers: 0 and 1 stand for false and true.
struct StateAnimatorInfo : StateInfo {
  std::string Parameter;
  float Value = 1;
  bool IsTrigger = false;

  void Apply(Engine::Animator& target) const {
    IsTrigger ? target.SetTrigger(Parameter) : target.SetFloat(Parameter, Value);
  }
  void Take(const Engine::Animator& target) { Value = target.GetFloat(Parameter); }
  using Self = StateAnimatorInfo;
  static constexpr OwnFirst<StateInfo, &Self::Parameter, &Self::Value, &Self::IsTrigger> DeclareFields{};
};
class StateAnimator : public StateElement<Engine::Animator, StateAnimatorInfo> {
 public:
  bool PlayOnAwake = false;

  // Switches the new target to the first state.
  void SetNewTarget(Engine::Animator* animator);

  void OnCreated() override;
  static constexpr Framework::MembersAfter<StateElement, &StateAnimator::PlayOnAwake> DeclareFields{};
};

// Graphics

struct StateGraphicInfoColor : StateInfo {
  Engine::Color Color;

  void Apply(Engine::Graphic& target) const { target.SetColor(Color); }
  void Take(const Engine::Graphic& target) { Color = target.Color(); }
  static constexpr OwnFirst<StateInfo, &StateGraphicInfoColor::Color> DeclareFields{};
};
class StateGraphicColor : public StateElement<Engine::Graphic, StateGraphicInfoColor> {};

struct StateGraphicInfoProperty : StateInfo {
  float CurrentValue = 0;
  std::string ShaderPropertyName;

  void Apply(Engine::Graphic& target) const;
  void Take(const Engine::Graphic& target);
  using Self = StateGraphicInfoProperty;
  static constexpr OwnFirst<StateInfo, &Self::CurrentValue, &Self::ShaderPropertyName> DeclareFields{};
};
class StateGraphicProperty : public StateElement<Engine::Graphic, StateGraphicInfoProperty> {};

struct StateMaskableGraphicInfo : StateBehaviourInfo {
  bool Maskable = true;

  void Apply(Engine::Graphic& target) const;
  void Take(const Engine::Graphic& target);
  static constexpr OwnFirst<StateBehaviourInfo, &StateMaskableGraphicInfo::Maskable> DeclareFields{};
};
class StateMaskableGraphic : public StateElement<Engine::Graphic, StateMaskableGraphicInfo> {};

struct StateCustomTextColorInfo : StateBehaviourInfo {
  Engine::Color Color;

  void Apply(Engine::Graphic& target) const;
  void Take(const Engine::Graphic& target);
  static constexpr OwnFirst<StateBehaviourInfo, &StateCustomTextColorInfo::Color> DeclareFields{};
};
class StateCustomTextColor : public StateElement<Engine::Text, StateCustomTextColorInfo> {};

struct StateGraphicInfo : StateCustomTextColorInfo {
  Ref<Engine::Material> Material;
  bool RaycastTarget = true;

  void Apply(Engine::Graphic& target) const;
  void Take(const Engine::Graphic& target);
  using Self = StateGraphicInfo;
  static constexpr Framework::MembersAfter<StateCustomTextColorInfo, &Self::Material, &Self::RaycastTarget>
      DeclareFields{};
};
class StateCustomText : public StateElement<Engine::Text, StateGraphicInfo> {};

struct StateTextMeshInfo : StateGraphicInfo {
  bool UseGradient = false;
  Engine::CornerColors Gradient;

  void Apply(Engine::Text& target) const;
  void Take(const Engine::Text& target);
  using Self = StateTextMeshInfo;
  static constexpr Framework::MembersAfter<StateGraphicInfo, &Self::UseGradient, &Self::Gradient> DeclareFields{};
};
class StateTextMesh : public StateElement<Engine::Text, StateTextMeshInfo> {};

struct StateCustomTextFontInfo : StateCustomTextColorInfo {
  float FontSize = 44;
  Engine::Alignment Alignment = Engine::Alignment::Center;
  bool Bold = false, Italic = false, LowerCase = false, UpperCase = false, Strikethrough = false;

  void Apply(Engine::Text& target) const;
  // Reads everything from the text except its style: bold, italic and so on stay as the JSON file gives them.
  void Take(const Engine::Text& target);
  using Self = StateCustomTextFontInfo;
  static constexpr OwnFirst<StateCustomTextColorInfo, &Self::FontSize, &Self::Alignment, &Self::Bold, &Self::Italic,
                            &Self::LowerCase, &Self::UpperCase, &Self::Strikethrough>
      DeclareFields{};
};
class StateCustomTextFont : public StateElement<Engine::Text, StateCustomTextFontInfo> {};

struct StateImageInfo : StateGraphicInfo {
  Ref<Engine::Sprite> Sprite;
  bool PreserveAspect = false, FillCenter = true;

  void Apply(Engine::Image& target) const;
  void Take(const Engine::Image& target);
  using Self = StateImageInfo;
  static constexpr OwnFirst<StateGraphicInfo, &Self::Sprite, &Self::PreserveAspect, &Self::FillCenter> DeclareFields{};
};
class StateImage : public StateElement<Engine::Image, StateImageInfo> {};

struct StateTypedImageInfo : StateImageInfo {
  Engine::ImageType Type = Engine::ImageType::Simple;

  void Apply(Engine::Image& target) const;
  void Take(const Engine::Image& target);
  static constexpr Framework::MembersAfter<StateImageInfo, &StateTypedImageInfo::Type> DeclareFields{};
};
class StateTypedImage : public StateElement<Engine::Image, StateTypedImageInfo> {};

struct StateRepeatedImageInfo : StateBehaviourInfo {
  Engine::IntVector2 Repeats{1, 1};
  Ref<Engine::Sprite> Sprite;
  Engine::Vector2 SpriteSize;
  bool ChangeRepeats = true, ChangeSprite = false, ChangeSpriteSize = false;  // which of the fields above are applied

  void Apply(RepeatedImage& target) const;
  void Take(const RepeatedImage& target);
  using Self = StateRepeatedImageInfo;
  static constexpr OwnFirst<StateBehaviourInfo, &Self::Repeats, &Self::Sprite, &Self::SpriteSize, &Self::ChangeRepeats,
                            &Self::ChangeSprite, &Self::ChangeSpriteSize>
      DeclareFields{};
};
class StateRepeatedImage : public StateElement<RepeatedImage, StateRepeatedImageInfo> {};

// Changes the colour of anything that a renderer draws, not only of sprites.
struct StateSpriteRendererInfo : StateBehaviourInfo {
  Engine::Color Color;

  void Apply(Engine::Renderer& target) const;
  void Take(const Engine::Renderer& target);
  static constexpr OwnFirst<StateBehaviourInfo, &StateSpriteRendererInfo::Color> DeclareFields{};
};
class StateSpriteRenderer : public StateElement<Engine::Renderer, StateSpriteRendererInfo> {};

// Widgets

struct StateButtonInfo : StateBehaviourInfo {
  bool Interactable = true;

  void Apply(Engine::Button& target) const;
  void Take(const Engine::Button& target);
  static constexpr OwnFirst<StateBehaviourInfo, &StateButtonInfo::Interactable> DeclareFields{};
};
class StateButton : public StateElement<Engine::Button, StateButtonInfo> {};

struct StateCanvasGroupInfo : StateInfo {
  float Alpha = 1;
  bool Interactable = true, BlocksRaycasts = true, IgnoreParentGroups = false;

  void Apply(Engine::CanvasGroup& target) const;
  void Take(const Engine::CanvasGroup& target);
  using Self = StateCanvasGroupInfo;
  static constexpr OwnFirst<StateInfo, &Self::Alpha, &Self::Interactable, &Self::BlocksRaycasts,
                            &Self::IgnoreParentGroups>
      DeclareFields{};
};
class StateCanvasGroup : public StateElement<Engine::CanvasGroup, StateCanvasGroupInfo> {};

struct StateLayoutElementInfo : StateBehaviourInfo, Engine::SizeWishes {
  void Apply(Engine::LayoutElement& target) const;
  void Take(const Engine::LayoutElement& target);
  static constexpr OwnFirst<StateBehaviourInfo, &SizeWishes::PreferredWidth, &SizeWishes::PreferredHeight,
                            &SizeWishes::MinWidth, &SizeWishes::MinHeight, &SizeWishes::FlexibleWidth,
                            &SizeWishes::FlexibleHeight>
      DeclareFields{};
};
class StateLayoutElement : public StateElement<Engine::LayoutElement, StateLayoutElementInfo> {};

}  // namespace DataBinding
