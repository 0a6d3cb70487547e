#include "Zendrik.Scripts/Features/Base/Progress/WeaponStrip.h"

#include <fmt/format.h>

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game {
namespace {

const Register<WeaponIconUIComponent, WeaponStepsUIComponent, BuilderProgressWeaponUIComponent> classes;

Engine::Animation& AnimationOf(const Engine::Component& component) {
  return *component.Owner().Find<Engine::Animation>();
}

void PlayClip(const Engine::Component& animated, std::string_view clip, bool immediately = false) {
  if (immediately) {
    DataBinding::AnimationExtension::SetLastFrame(AnimationOf(animated), clip);
  } else {
    DataBinding::AnimationExtension::PlayFromStart(AnimationOf(animated), clip);
  }
}

template <class T>
T& AddCopy(const Ref<T>& source, Engine::Object& parent) {
  return *parent.AddChild(source->Owner().Clone()).template Find<T>();
}

}  // namespace

void WeaponIconUIComponent::SetWeapon(const Shared::BuildingData& weapon) {
  const std::string& id = weapon.Description.Id();
  if (id == _weaponId) return;
  _weaponId = id;
  const bool isImproved = id.find(BuildingsConsts::Upgrade) != std::string::npos;
  Upgrade->SetActive(isImproved);
  Framework::Forget(LoadIcon(id));
}

Framework::Awaiter<> WeaponIconUIComponent::LoadIcon(std::string weaponId) {
  Engine::Sprite* const icon = co_await WeaponViewDescription::LoadIconWeaponAsync(weaponId);
  if (!IsDestroyed() && weaponId == _weaponId) Icon->SetSprite(icon);
}

void WeaponIconUIComponent::DeclareFields(Framework::Fields<WeaponIconUIComponent> fields) {
  Members<&WeaponIconUIComponent::Icon, &WeaponIconUIComponent::Upgrade>()(fields);
}

void WeaponIconUIComponent::DeclareMethods(Engine::Methods<WeaponIconUIComponent> methods) {
  methods("NextItemShowAnimationEvent", &WeaponIconUIComponent::NextItemShowAnimationEvent);
  methods("NextItemHideAnimationEvent", &WeaponIconUIComponent::NextItemHideAnimationEvent);
}

// Shows how much of the base has to be built for a weapon, such as "40%". If the weapon has been made, a tick takes the
// place of this number.
void WeaponStepsUIComponent::SetStep(const WeaponStep& step, bool isFirst) const {
  Percent->SetText(fmt::format("{}%", step.Percent));

  // Show the number, as at the beginning of the clip. If the weapon has been made, this clip then shows how the tick
  // appears. On the first weapon, the tick appears a moment earlier.
  const char* const clip = isFirst ? "FirstItemComplete" : "Complete";
  DataBinding::AnimationExtension::Reset(AnimationOf(*this), clip);
  const bool canPlay = IsActiveInScene();
  const bool isMade = step.Weapon->IsFinalGrade();
  if (isMade) PlayClip(*this, clip, /*immediately=*/!canPlay);
}

void WeaponStepsUIComponent::DeclareFields(Framework::Fields<WeaponStepsUIComponent> fields) {
  fields("Percent", &WeaponStepsUIComponent::Percent);
}

void BuilderProgressWeaponUIComponent::DeclareFields(Framework::Fields<BuilderProgressWeaponUIComponent> fields) {
  using Self = BuilderProgressWeaponUIComponent;
  Members<&Self::WeaponWidget, &Self::WidgetIcon, &Self::WeaponIconTemplate, &Self::WidgetStep,
          &Self::WeaponStepsTemplate, &Self::WeaponIconRoot, &Self::WeaponStepsRoot>()(fields);
}

void BuilderProgressWeaponUIComponent::DeclareMethods(Engine::Methods<BuilderProgressWeaponUIComponent> methods) {
  using Self = BuilderProgressWeaponUIComponent;
  methods("ItemsShowAnimationEvent", &Self::ItemsShowAnimationEvent);
  methods("ItemsHideAnimationEvent", &Self::ItemsHideAnimationEvent);
  methods("HideStepsFinishedAnimationEvent", &Self::HideStepsFinishedAnimationEvent);
}

// Until the player opens the panel, a button in its place (WeaponWidget) shows only the next weapon.
BuilderProgressWeaponView::BuilderProgressWeaponView(BuilderProgressWeaponUIComponent& component,
                                                     std::vector<WeaponStep> steps)
    : _component(component), _steps(std::move(steps)) {
  for (const WeaponStep& step : _steps) AddWeapon(step);

  // The panel's clips raise these events. While it opens, the icons of the weapons appear.
  Listen(component.OnItemsShow, [this] { ShowItems(/*immediately=*/false); });

  // The panel closes in two steps. First, the clip "HideSteps" hides the percentages. At its end, it raises this event:
  // "Hide" now hides the rest, and the button comes back.
  Listen(component.OnHideStepsFinished, [this] {
    PlayInTurn(_panelAnimations, *_component, "Hide");
    PlayInTurn(_widgetAnimations, *_component->WeaponWidget, "Show");
  });

  // "Hide" raises this event at its beginning. The first icon disappears, and the others follow it (see AddWeapon).
  Listen(component.OnItemsHide, [this] { PlayClip(*_icons.front(), "Hide"); });

  // At first, the panel is closed. With `immediately`, PlayClip only shows the last frame of a clip.
  PlayClip(component, "HideSteps", /*immediately=*/true);
  PlayClip(component, "Hide", /*immediately=*/true);
  PlayClip(*component.WeaponWidget, "Show", /*immediately=*/true);
}

// Adds a weapon to the panel: its icon, and a label that says how much of the base has to be built for it.
void BuilderProgressWeaponView::AddWeapon(const WeaponStep& step) {
  // UpdateSteps writes the text of the label.
  _percentLabels.push_back(AddCopy(_component->WeaponStepsTemplate, *_component->WeaponStepsRoot));

  const Ref<WeaponIconUIComponent> icon = AddCopy(_component->WeaponIconTemplate, *_component->WeaponIconRoot);
  icon->SetWeapon(*step.Weapon);
  PlayClip(*icon, "Hide", /*immediately=*/true);

  // The icons appear one after the other, from the last to the first, and disappear from the first to the last. The
  // clip of each icon raises these events when the next icon has to follow.
  if (!_icons.empty()) {
    const Ref<WeaponIconUIComponent> previous = _icons.back();
    Listen(icon->OnNextItemShow, [previous] { PlayClip(*previous, "Show"); });
    Listen(previous->OnNextItemHide, [icon] { PlayClip(*icon, "Hide"); });
  }
  _icons.push_back(icon);
}

BuilderProgressWeaponView::~BuilderProgressWeaponView() {
  for (std::size_t i = 0; i < _icons.size(); ++i) {
    if (_icons[i]) Destroy(_icons[i]->Owner());
    if (_percentLabels[i]) Destroy(_percentLabels[i]->Owner());
  }
}

const WeaponStep& BuilderProgressWeaponView::NextStep() const {
  for (const WeaponStep& step : _steps) {
    if (!step.Weapon->IsFinalGrade()) return step;
  }
  return _steps.back();
}

// Each weapon has a label such as "40%": so much of the base has to be built for it. When the player has made the
// weapon, a tick replaces this number.
void BuilderProgressWeaponView::UpdateSteps() {
  // On the first weapon (`isFirst`), the tick appears a moment earlier.
  for (std::size_t i = 0; i < _steps.size(); ++i) _percentLabels[i]->SetStep(_steps[i], /*isFirst=*/i == 0);

  const WeaponStep& next = NextStep();
  _component->WidgetIcon->SetWeapon(*next.Weapon);  // while the panel is closed, a button shows only the next weapon
  _component->WidgetStep->SetStep(next, /*isFirst=*/false);
}

// The panel replaces the button that shows only the next weapon.
void BuilderProgressWeaponView::Open(bool immediately) {
  const bool isMoving = !_panelAnimations.IsComplete() || !_widgetAnimations.IsComplete();
  const bool needsPanel = _steps.size() >= 2;
  if (!needsPanel || isMoving || _isOpen) return;
  _isOpen = true;
  PlayInTurn(_widgetAnimations, *_component->WeaponWidget, "Hide", immediately);
  PlayInTurn(_panelAnimations, *_component, "Show", immediately);
  if (immediately) ShowItems(/*immediately=*/true);  // otherwise, an event of the panel's clip "Show" calls this
}

// When the clip "HideSteps" has ended, the panel disappears, and the button comes back.
void BuilderProgressWeaponView::Close() {
  if (!_widgetAnimations.IsComplete() || !_isOpen) return;
  _isOpen = false;
  PlayInTurn(_panelAnimations, *_component, "HideSteps");
}

void BuilderProgressWeaponView::ShowItems(bool immediately) {
  if (immediately) {
    for (const auto& icon : _icons) PlayClip(*icon, "Show", /*immediately=*/true);
  } else {
    // The last icon appears first. An event in its clip then lets the icon before it appear, and so on (see AddWeapon).
    PlayClip(*_icons.back(), "Show");
  }
  PlayInTurn(_panelAnimations, *_component, "ShowSteps", immediately);  // shows the percentages
}

// A sequence plays its clips one after the other. But if `immediately` is true, this only shows the clip's last frame,
// without waiting for its turn.
void BuilderProgressWeaponView::PlayInTurn(SequenceScenario& sequence, const Engine::Component& animated,
                                           std::string clip, bool immediately) {
  if (immediately) {
    PlayClip(animated, clip, /*immediately=*/true);
  } else {
    sequence.Enqueue<PlayAnimationScenario>(Ref(AnimationOf(animated)), std::move(clip), /*needWait=*/true);
  }
}

void BuilderProgressWeaponView::Tick() {
  _panelAnimations.EvaluateTick();
  _widgetAnimations.EvaluateTick();
}

}  // namespace Zendrik::Game
