/*
 * Copies the look of a state between a snapshot and its target: Apply writes the stored values to
 * the target, and Take reads them back into the snapshot. StateElement finds the target, picks the
 * snapshot by its index and calls the two functions of that snapshot's own type. They aren't
 * virtual, so a snapshot that extends another one first calls the same function of its base and
 * then handles its own fields. A few elements also act by themselves, for example when they are
 * created or enabled.
 */
#include "Orvane.DataBinding/States/StateKinds.h"

#include "Orvane.DataBinding/Graphics/UiExtension.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace DataBinding {
namespace {

const Engine::Register<StateGameObject, StateLayer, StateTransform, StateRectTransform, StateIndex, StateName,
                       StateAnimation, StateAnimator, StateGraphicColor, StateGraphicProperty, StateMaskableGraphic,
                       StateCustomTextColor, StateCustomText, StateTextMesh, StateCustomTextFont, StateImage,
                       StateTypedImage, StateRepeatedImage, StateSpriteRenderer, StateButton, StateCanvasGroup,
                       StateLayoutElement, StateComponent>
    classes;

}  // namespace

void StateLayerInfo::Apply(Engine::Object& target) const {
  const int layer = Engine::LayerNumber(Layer);
  if (Recursive) {
    SetLayerRecursive(target, layer);
  } else {
    target.SetLayer(layer);
  }
}

void StateLayerInfo::Take(Engine::Object& target) {
  // The snapshot stores the layer's name, and Apply looks up its number again.
  Layer = Engine::LayerName(target.Layer());
  // This replaces the value from the JSON file, so it also decides how far the next Apply reaches.
  Recursive = IsLayerRecursive(target, target.Layer());
}

void StateTransformInfo::Take(const Engine::Object& target) {
  LocalPosition = target.Local().Position;
  LocalRotation = target.Local().Rotation;
  LocalScale = target.Local().Scale;
}

void StateRectTransformInfo::Apply(Engine::Rectangle& target) const {
  target.SetPlace(Place);
  target.Owner().SetLocalRotation(LocalRotation);
  target.Owner().SetLocalScale(LocalScale);
}

void StateRectTransformInfo::Take(const Engine::Rectangle& target) {
  Place = target.Place();
  LocalRotation = target.Owner().Local().Rotation;
  LocalScale = target.Owner().Local().Scale;
}

// Only a switch by name arranges the layout again, and it does so even if no state has this name.
// A switch by number, such as the one that StateGroup::SetState(int) passes on, goes straight to
// the base.
void StateRectTransform::SetState(std::string_view stateName) {
  StateElement::SetState(stateName);
  if (const auto* group = Owner().FindInParents<Engine::LayoutGroup>()) Engine::Layout::RebuildNow(group->Rectangle());
}

// Unlike SetState, this doesn't clamp the index: with two snapshots, SetState(2) shows snapshot 1,
// but GetDuration(2) throws an IndexError. Without a target, the result is 0 for any index. A clip
// name that the target doesn't know gives a KeyNotFoundError.
float StateAnimation::GetDuration(int index) {
  if (!Target()) return 0;
  const Engine::ClipState* clip = Target()->State(States[Checked(index)].ClipName);
  if (!clip) throw Framework::KeyNotFoundError();
  return clip->Length();
}

void StateAnimation::OnEnabled() {
  // Applying the state doesn't record it, so StateChanged isn't raised each time the element is
  // enabled.
  if (Target() && Target()->PlaysAutomatically) ApplyStateToTarget(State());
}

// State() keeps its number, and StateChanged isn't raised: if the state was 2, it is still 2 after
// the new animator got snapshot 0. With a null animator, Target() searches the element's own
// object again.
void StateAnimator::SetNewTarget(Engine::Animator* animator) {
  SetTarget(animator);
  ApplyStateToTarget(0);
}

void StateAnimator::OnCreated() {
  if (PlayOnAwake) ApplyStateToTarget(State());
}

void StateGraphicInfoProperty::Apply(Engine::Graphic& target) const {
  if (target.Material()) target.Material()->SetFloat(ShaderPropertyName, CurrentValue);
}

void StateGraphicInfoProperty::Take(const Engine::Graphic& target) {
  if (target.Material()) CurrentValue = target.Material()->GetFloat(ShaderPropertyName);
}

void StateMaskableGraphicInfo::Apply(Engine::Graphic& target) const {
  StateBehaviourInfo::Apply(target);
  target.SetMaskable(Maskable);
}

void StateMaskableGraphicInfo::Take(const Engine::Graphic& target) {
  StateBehaviourInfo::Take(target);
  Maskable = target.IsMaskable();
}

// Takes any Graphic, not only a Text, because the snapshots of images build on it too.
void StateCustomTextColorInfo::Apply(Engine::Graphic& target) const {
  StateBehaviourInfo::Apply(target);
  target.SetColor(Color);
}

void StateCustomTextColorInfo::Take(const Engine::Graphic& target) {
  StateBehaviourInfo::Take(target);
  Color = target.Color();
}

void StateGraphicInfo::Apply(Engine::Graphic& target) const {
  StateCustomTextColorInfo::Apply(target);
  // An empty Material is passed on as well, not skipped.
  target.SetMaterial(Material.Get());
  target.RaycastTarget = RaycastTarget;
}

void StateGraphicInfo::Take(const Engine::Graphic& target) {
  StateCustomTextColorInfo::Take(target);
  Material = target.Material();
  RaycastTarget = target.RaycastTarget;
}

void StateTextMeshInfo::Apply(Engine::Text& target) const {
  StateGraphicInfo::Apply(target);
  target.SetUseGradient(UseGradient);
  target.SetGradient(Gradient);
}

void StateTextMeshInfo::Take(const Engine::Text& target) {
  StateGraphicInfo::Take(target);
  UseGradient = target.UseGradient();
  Gradient = target.Gradient();
}

void StateCustomTextFontInfo::Apply(Engine::Text& target) const {
  using Style = Engine::FontStyle;
  StateCustomTextColorInfo::Apply(target);
  target.SetSize(FontSize);
  // The sum below replaces the whole style. A flag that is false adds 0, so a style that the text
  // had before doesn't remain.
  target.SetAlign(Alignment);
  // The style is a sum: for a bold italic text, Style::Bold + Style::Italic.
  target.SetStyle(Bold * Style::Bold + Italic * Style::Italic + LowerCase * Style::LowerCase +
                  UpperCase * Style::UpperCase + Strikethrough * Style::Strikethrough);
}

void StateCustomTextFontInfo::Take(const Engine::Text& target) {
  StateCustomTextColorInfo::Take(target);
  FontSize = target.Size();
  Alignment = target.Align();
}

void StateImageInfo::Apply(Engine::Image& target) const {
  StateGraphicInfo::Apply(target);
  target.SetSprite(Sprite);
  target.SetPreserveAspect(PreserveAspect);
  target.SetFillCenter(FillCenter);
}

void StateImageInfo::Take(const Engine::Image& target) {
  StateGraphicInfo::Take(target);
  Sprite = target.Sprite();
  PreserveAspect = target.PreserveAspect();
  FillCenter = target.FillCenter();
}

void StateTypedImageInfo::Apply(Engine::Image& target) const {
  StateImageInfo::Apply(target);
  target.SetType(Type);
}

void StateTypedImageInfo::Take(const Engine::Image& target) {
  StateImageInfo::Take(target);
  Type = target.Type();
}

// By default only ChangeRepeats is set, so a snapshot that gives just its repeats leaves the
// sprite and its size alone. Enable is applied in any case.
void StateRepeatedImageInfo::Apply(RepeatedImage& target) const {
  StateBehaviourInfo::Apply(target);
  if (ChangeSprite) target.SetSprite(Sprite);
  if (ChangeSpriteSize) target.SetSpriteSize(SpriteSize);
  if (ChangeRepeats) target.SetRepeats(Repeats);
}

// Reads all three values whatever the flags say, and leaves the flags as they are. So a sprite
// that is taken here isn't applied until ChangeSprite is true.
void StateRepeatedImageInfo::Take(const RepeatedImage& target) {
  StateBehaviourInfo::Take(target);
  Sprite = target.Sprite();
  SpriteSize = target.SpriteSize();
  Repeats = target.Repeats();
}

void StateSpriteRendererInfo::Apply(Engine::Renderer& target) const {
  StateBehaviourInfo::Apply(target);
  target.Color = Color;
}

void StateSpriteRendererInfo::Take(const Engine::Renderer& target) {
  StateBehaviourInfo::Take(target);
  Color = target.Color;
}

void StateButtonInfo::Apply(Engine::Button& target) const {
  StateBehaviourInfo::Apply(target);
  target.SetInteractable(Interactable);
}

void StateButtonInfo::Take(const Engine::Button& target) {
  StateBehaviourInfo::Take(target);
  Interactable = target.IsInteractable();
}

void StateCanvasGroupInfo::Apply(Engine::CanvasGroup& target) const {
  target.Alpha = Alpha;
  target.Interactable = Interactable;
  target.BlocksRaycasts = BlocksRaycasts;
  target.IgnoreParentGroups = IgnoreParentGroups;
}

void StateCanvasGroupInfo::Take(const Engine::CanvasGroup& target) {
  Alpha = target.Alpha;
  Interactable = target.Interactable;
  BlocksRaycasts = target.BlocksRaycasts;
  IgnoreParentGroups = target.IgnoreParentGroups;
}

// IgnoreLayout isn't a part of the snapshot, so the element keeps its own.
void StateLayoutElementInfo::Apply(Engine::LayoutElement& target) const {
  StateBehaviourInfo::Apply(target);
  // Copies only the SizeWishes part of the snapshot, so that one value can be replaced before the
  // target gets them all in a single call.
  SizeWishes wishes = *this;
  wishes.IgnoreLayout = target.Wishes().IgnoreLayout;
  target.SetWishes(wishes);
}

void StateLayoutElementInfo::Take(const Engine::LayoutElement& target) {
  StateBehaviourInfo::Take(target);
  // The cast limits the assignment to the SizeWishes part, so Name and Enable stay. IgnoreLayout
  // is copied too, but Apply doesn't use it.
  static_cast<SizeWishes&>(*this) = target.Wishes();
}

}  // namespace DataBinding
