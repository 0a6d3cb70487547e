#pragma once

#include <functional>
#include <vector>

#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgress.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

// The weapons that a base leads to. Closed, a widget shows the next one; open, a panel shows them all. Each component
// plays the clips of its own object.
namespace Zendrik::Game {

// "Show" and "Hide", which say when the icon beside it is to follow.
class WeaponIconUIComponent : public ViewComponent {
 public:
  Ref<Engine::Image> Icon;
  Ref<Engine::Object> Upgrade;  // marks the better make of a weapon

  Engine::Signal<> OnNextItemShow, OnNextItemHide;

  void SetWeapon(const Shared::BuildingData& weapon);
  static void DeclareFields(Framework::Fields<WeaponIconUIComponent> fields);
  static void DeclareMethods(Engine::Methods<WeaponIconUIComponent> methods);

 private:
  Framework::Awaiter<> LoadIcon(std::string weaponId);
  void NextItemShowAnimationEvent() { OnNextItemShow.Raise(); }
  void NextItemHideAnimationEvent() { OnNextItemHide.Raise(); }

  std::string _weaponId;
};

// At how many percent a weapon comes. "Complete" ticks it off, or "FirstItemComplete" the first of a row.
struct WeaponStepsUIComponent : ViewComponent {
  Ref<Engine::Text> Percent;

  void SetStep(const WeaponStep& step, bool isFirst) const;
  static void DeclareFields(Framework::Fields<WeaponStepsUIComponent> fields);
};

// "Show", "Hide", "ShowSteps" and "HideSteps".
class BuilderProgressWeaponUIComponent : public ViewComponent {
 public:
  // The widget is an icon with a step, on a button.
  Ref<Engine::Button> WeaponWidget;
  Ref<WeaponIconUIComponent> WidgetIcon, WeaponIconTemplate;
  Ref<WeaponStepsUIComponent> WidgetStep, WeaponStepsTemplate;
  Ref<Engine::Object> WeaponIconRoot, WeaponStepsRoot;

  Engine::Signal<> OnItemsShow, OnItemsHide, OnHideStepsFinished;

  static void DeclareFields(Framework::Fields<BuilderProgressWeaponUIComponent> fields);
  static void DeclareMethods(Engine::Methods<BuilderProgressWeaponUIComponent> methods);

 private:
  void ItemsShowAnimationEvent() { OnItemsShow.Raise(); }
  void ItemsHideAnimationEvent() { OnItemsHide.Raise(); }
  void HideStepsFinishedAnimationEvent() { OnHideStepsFinished.Raise(); }
};

class BuilderProgressWeaponView : Bindings {
 public:
  // Closed. There is at least one step.
  BuilderProgressWeaponView(BuilderProgressWeaponUIComponent& component, std::vector<WeaponStep> steps);
  ~BuilderProgressWeaponView();

  // Ticks off the weapons that are finished.
  void UpdateSteps();
  // There is nothing to open for a single weapon. Neither does anything while the widget comes or goes.
  void Open(bool immediately);
  void Close();
  void Tick();

 private:
  void ShowItems(bool immediately);
  void Play(SequenceScenario& sequence, const Engine::Component& animated, std::string clip, bool immediately = false);

  Ref<BuilderProgressWeaponUIComponent> _component;
  const std::vector<WeaponStep> _steps;
  std::vector<Ref<WeaponIconUIComponent>> _icons;
  std::vector<Ref<WeaponStepsUIComponent>> _markers;
  SequenceScenario _panelAnimations, _widgetAnimations;
  bool _isOpen = false;
};

}  // namespace Zendrik::Game
