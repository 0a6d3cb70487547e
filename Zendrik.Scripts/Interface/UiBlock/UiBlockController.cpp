#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Log/Logger.h"
#include "Engine/Physics/PhysicsRaycaster.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"

namespace Zendrik::Game {
namespace {

// While a lesson's lock is active, nothing in the world reacts to the finger.
struct UiBlockPhysicsRaycaster : Engine::PhysicsRaycaster {
  void Raycast(Engine::Vector2 screenPosition, std::vector<Engine::PointerHit>& hits) override {
    if (UiBlockController::Instance().Allows(Owner())) PhysicsRaycaster::Raycast(screenPosition, hits);
  }
};

const Engine::Register<UiBlockRaycaster, UiBlockPhysicsRaycaster, ClicksInterceptor> classes;

}  // namespace

UiBlockController& UiBlockController::Instance() {
  static UiBlockController instance;
  return instance;
}

void UiBlockController::BlockUi() {
  if (_isActive) return;
  _isActive = true;
  Engine::Logger::Log("Block UI start");
}

void UiBlockController::UnlockUi() {
  if (!_isActive) return;
  _isActive = false;
  _exclusions.clear();
  Engine::Logger::Log("Block UI stop");
}

// The element with this id reacts to the finger in spite of the lock.
void UiBlockController::AddExclusionObject(const std::string& id) {
  if (std::ranges::find(_exclusions, id) != _exclusions.end()) {
    return Engine::Logger::LogWarning("Trying to add to Block UI exclusion '" + id + "', but it had been added early!");
  }
  Engine::Logger::Log("Added to Block UI exclusion '" + id + "'");
  _exclusions.push_back(id);
}

void UiBlockController::RemoveExclusionObject(const std::string& id) {
  if (std::erase(_exclusions, id)) Engine::Logger::Log("Removed from Block UI '" + id + "'");
}

std::string UiBlockController::GetID() const {
  std::string ids;
  for (const std::string& id : _exclusions) ids += " " + id;
  return ids;
}

bool UiBlockController::Allows(const Engine::Object& object) const {
  const bool isLocked = _isActive && !IsSuspended;  // the lock is suspended while popups come up by themselves
  if (!isLocked) return true;

  // A lesson has locked the screen, except for the elements with these ids.
  return std::ranges::any_of(_exclusions, [&](const std::string& id) {
    const Engine::Rectangle* const element = UIElementReferencesProvider::TryGetUiReferenceById(id);
    return element && object.IsInside(element->Owner());
  });
}

void ClicksInterceptor::DeclareFields(Framework::Fields<ClicksInterceptor> fields) {
  Framework::Members<&ClicksInterceptor::_predefinedReferenceId, &ClicksInterceptor::_rectTransform>()(fields);
}

// Contrary to its name, a ClicksInterceptor lets clicks through, even while a lesson locks the interface.
void ClicksInterceptor::OnEnabled() {
  if (!_rectTransform) _rectTransform = Engine::Rectangle::Of(Owner());

  // The lock knows objects by their ids, so make one up if the JSON file gives none: "Close[1234]".
  _referenceId = _predefinedReferenceId;
  if (_referenceId.empty()) _referenceId = fmt::format("{}[{}]", Name(), InstanceId());
  UIElementReferencesProvider::TryAddUIReference(_referenceId, *_rectTransform);
  UiBlockController::Instance().AddExclusionObject(_referenceId);
}

void ClicksInterceptor::OnDisabled() {
  UIElementReferencesProvider::RemoveUIReference(_referenceId);
  UiBlockController::Instance().RemoveExclusionObject(std::exchange(_referenceId, {}));
}

}  // namespace Zendrik::Game
