#pragma once

#include <functional>
#include <vector>

#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgress.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

// Shows the weapons that the player can make while building a base. Usually a button shows only the next weapon. A tap
// on this button opens a panel with all weapons.
namespace Zendrik::Game {

// The icon of one weapon. Its animation has the clips "Show" and "Hide". Events in these clips tell when the next icon
// has to appear or disappear.
class WeaponIconUIComponent : public ViewComponent {
 public:
  Ref<Engine::Image> Icon;
  Ref<Engine::Object> Upgrade;  // marks the improved version of a weapon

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

// Shows how much of the base has to be built for a weapon, such as "40%". The clip "Complete" marks a weapon as made.
// For the first weapon in the panel, the clip "FirstItemComplete" does this.
struct WeaponStepsUIComponent : ViewComponent {
  Ref<Engine::Text> Percent;

  void SetStep(const WeaponStep& step, bool isFirst) const;
  static void DeclareFields(Framework::Fields<WeaponStepsUIComponent> fields);
};

// The panel's animation has the clips "Show", "Hide", "ShowSteps" and "HideSteps".
class BuilderProgressWeaponUIComponent : public ViewComponent {
 public:
  // The button that shows the next weapon.
  Ref<Engine::Button> WeaponWidget;
  Ref<WeaponIconUIComponent> WidgetIcon, WeaponIconTemplate;
  Ref<WeaponStepsUIComponent> WidgetStep, WeaponStepsTemplate;
  // The panel's icons and percentages are copies of the templates, and are added to these objects.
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
  // The panel is closed at first. There must be at least one weapon.
  BuilderProgressWeaponView(BuilderProgressWeaponUIComponent& component, std::vector<WeaponStep> steps);
  ~BuilderProgressWeaponView();

  // Marks the weapons that have been made, and shows the next one on the button.
  void UpdateSteps();
  // Opens the panel. Does nothing if there is only one weapon, or while the button is appearing or disappearing.
  void Open(bool immediately);
  void Close();
  // Call this in every frame.
  void Tick();

 private:
  void AddWeapon(const WeaponStep& step);
  const WeaponStep& NextStep() const;
  void ShowItems(bool immediately);
  void PlayInTurn(SequenceScenario& sequence, const Engine::Component& animated, std::string clip,
                  bool immediately = false);

  Ref<BuilderProgressWeaponUIComponent> _component;
  const std::vector<WeaponStep> _steps;
  std::vector<Ref<WeaponIconUIComponent>> _icons;
  std::vector<Ref<WeaponStepsUIComponent>> _percentLabels;
  SequenceScenario _panelAnimations, _widgetAnimations;
  bool _isOpen = false;
};

}  // namespace Zendrik::Game
