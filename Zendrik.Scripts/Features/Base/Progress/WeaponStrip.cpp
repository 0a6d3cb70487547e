#include "Zendrik.Scripts/Features/Base/Progress/WeaponStrip.h"

#include <fmt/format.h>

#include <algorithm>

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
  immediately ? DataBinding::AnimationExtension::SetLastFrame(AnimationOf(animated), clip)
              : void(DataBinding::AnimationExtension::PlayFromStart(AnimationOf(animated), clip));
}

template <class T>
T& AddCopy(const Ref<T>& source, Engine::Object& parent) {
  return *parent.AddChild(source->Owner().Clone()).template Find<T>();
}

}  // namespace

void WeaponIconUIComponent::SetWeapon(const Shared::BuildingData& weapon) {
  const std::string& id = weapon.Description.Id();
  if (std::exchange(_weaponId, id) == id) return;
  Upgrade->SetActive(id.find(BuildingsConsts::Upgrade) != std::string::npos);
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

void WeaponStepsUIComponent::SetStep(const WeaponStep& step, bool isFirst) const {
  const char* const clip = isFirst ? "FirstItemComplete" : "Complete";
  Percent->SetText(fmt::format("{}%", step.Percent));
  DataBinding::AnimationExtension::Reset(AnimationOf(*this), clip);
  if (step.Weapon->IsFinalGrade()) PlayClip(*this, clip, !IsActiveInScene());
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

BuilderProgressWeaponView::BuilderProgressWeaponView(BuilderProgressWeaponUIComponent& component,
                                                     std::vector<WeaponStep> steps)
    : _component(component), _steps(std::move(steps)) {
  for (const WeaponStep& step : _steps) {
    _markers.push_back(AddCopy(component.WeaponStepsTemplate, *component.WeaponStepsRoot));
    const Ref<WeaponIconUIComponent> icon = AddCopy(component.WeaponIconTemplate, *component.WeaponIconRoot);
    icon->SetWeapon(*step.Weapon);
    PlayClip(*icon, "Hide", true);
    // They come from the last to the first, and go the other way round.
    if (!_icons.empty()) {
      Listen(icon->OnNextItemShow, [before = _icons.back()] { PlayClip(*before, "Show"); });
      Listen(_icons.back()->OnNextItemHide, [icon] { PlayClip(*icon, "Hide"); });
    }
    _icons.push_back(icon);
  }
  Listen(component.OnItemsShow, [this] { ShowItems(false); });
  Listen(component.OnItemsHide, [this] { PlayClip(*_icons.front(), "Hide"); });
  Listen(component.OnHideStepsFinished, [this] {
    Play(_panelAnimations, *_component, "Hide");
    Play(_widgetAnimations, *_component->WeaponWidget, "Show");
  });
  PlayClip(component, "HideSteps", true);
  PlayClip(component, "Hide", true);
  PlayClip(*component.WeaponWidget, "Show", true);
}

BuilderProgressWeaponView::~BuilderProgressWeaponView() {
  for (std::size_t i = 0; i < _icons.size(); ++i) {
    if (_icons[i]) Destroy(_icons[i]->Owner());
    if (_markers[i]) Destroy(_markers[i]->Owner());
  }
}

void BuilderProgressWeaponView::UpdateSteps() {
  for (std::size_t i = 0; i < _steps.size(); ++i) _markers[i]->SetStep(_steps[i], i == 0);
  const WeaponStep& next = *std::find_if(_steps.begin(), _steps.end() - 1,
                                         [](const WeaponStep& step) { return !step.Weapon->IsFinalGrade(); });
  _component->WidgetIcon->SetWeapon(*next.Weapon);
  _component->WidgetStep->SetStep(next, false);
}

void BuilderProgressWeaponView::Open(bool immediately) {
  if (_steps.size() < 2 || !_panelAnimations.IsComplete() || !_widgetAnimations.IsComplete()) return;
  if (std::exchange(_isOpen, true)) return;
  Play(_widgetAnimations, *_component->WeaponWidget, "Hide", immediately);
  Play(_panelAnimations, *_component, "Show", immediately);
  if (immediately) ShowItems(true);
}

void BuilderProgressWeaponView::Close() {
  if (_widgetAnimations.IsComplete() && std::exchange(_isOpen, false)) Play(_panelAnimations, *_component, "HideSteps");
}

void BuilderProgressWeaponView::ShowItems(bool immediately) {
  for (const auto& icon : _icons) {
    if (immediately || icon == _icons.back()) PlayClip(*icon, "Show", immediately);
  }
  Play(_panelAnimations, *_component, "ShowSteps", immediately);
}

void BuilderProgressWeaponView::Play(SequenceScenario& sequence, const Engine::Component& animated, std::string clip,
                                     bool immediately) {
  immediately ? PlayClip(animated, clip, true)
              : sequence.Enqueue<PlayAnimationScenario>(Ref(AnimationOf(animated)), std::move(clip), true);
}

void BuilderProgressWeaponView::Tick() {
  _panelAnimations.EvaluateTick();
  _widgetAnimations.EvaluateTick();
}

}  // namespace Zendrik::Game
