#include "Zendrik.Scripts/Session/Development/DebugMessageLog.h"

#include <algorithm>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Camera.h"

namespace Zendrik::Game {

const Engine::Register<DebugMessageLogWorld, DebugMessageLogCanvas> classes;

DebugData ObjectDebugData(const LogParams& params) {
  return {params, std::identity(), [object = params.ObjectLinked] { return object->Rotation(); }};
}

DebugData LookToCameraDebugData(const LogParams& params, Engine::Camera& camera) {
  return {params, std::identity(), [camera = Engine::Ref(camera)] { return camera->Owner().Rotation(); }};
}

DebugData RotationFixedDebugData(const LogParams& params, const Engine::Rotation& rotation) {
  return {params, std::identity(), [rotation] { return rotation; }};
}

// The label lies flat on the screen, where the camera sees its object.
DebugData CanvasDebugData(const LogParams& params, Engine::Camera& camera, Engine::Rectangle& canvas) {
  // The viewport goes from 0 to 1, while the canvas has its zero point in the middle.
  const auto onCanvas = [camera = Engine::Ref(camera), canvas = Engine::Ref(canvas)](const Engine::Vector3& point) {
    const Engine::Vector3 seen = camera->WorldToViewportPoint(point);
    const Engine::Vector2 size = canvas->Size();
    return Engine::Vector3{(seen.X - 0.5f) * size.X, (seen.Y - 0.5f) * size.Y, 0};
  };
  return {params, onCanvas, [] { return Engine::Rotation(); }};  // the label isn't turned
}

void BaseDebugMessageLog::Setup(std::string_view text, std::optional<float> textSize,
                                std::optional<Engine::Alignment> alignment) {
  SetText(text);
  if (textSize) Text->SetSize(*textSize);
  if (alignment) Text->SetAlign(*alignment);
}

void DebugMessageLogCanvas::UpdatePosition(const Engine::Vector3& position) {
  Owner().Find<Engine::Rectangle>()->SetPosition({position.X, position.Y});
}

DebugMessageLogManager::Label DebugMessageLogManager::Rent(DebugData data) {
  return _debugObjectLogs.emplace_back(_pool.Rent<BaseDebugMessageLog>(/*activate=*/true), std::move(data)).Rented;
}

void DebugMessageLogManager::Refresh(bool areLabelsOn) {
  if (areLabelsOn) std::erase_if(_debugObjectLogs, TryReturnToPool);  // those that were done at the last call
  for (Entry& entry : _debugObjectLogs) Place(entry, areLabelsOn);
}

// Moves a single label to its object, or removes it if it is no longer needed. While developers have switched off all
// labels (`areLabelsOn` is false), it is only hidden.
void DebugMessageLogManager::Refresh(bool areLabelsOn, const Label& label) {
  const auto entry =
      std::ranges::find_if(_debugObjectLogs, [&](const Entry& each) { return each.Rented.Instance == label.Instance; });
  if (entry == _debugObjectLogs.end()) return;
  Place(*entry, areLabelsOn);  // also finds out whether the label is still needed
  if (areLabelsOn && TryReturnToPool(*entry)) _debugObjectLogs.erase(entry);
}

bool DebugMessageLogManager::TryReturnToPool(const Entry& entry) {
  if (entry.IsDone) entry.Rented.Return();
  return entry.IsDone;
}

namespace {

bool IsNoLongerNeeded(const LogParams& params) {
  const bool isObjectDestroyed = !params.ObjectLinked;
  return isObjectDestroyed || (params.CanDispose && params.CanDispose());
}

bool IsLabelVisible(const LogParams& params) {
  return params.ObjectLinked->IsActiveInScene() || (params.CanVisible && params.CanVisible());
}

}  // namespace

// Developers can attach a label, such as a number, to an object of the scene.
void DebugMessageLogManager::Place(Entry& entry, bool areLabelsOn) {
  const Label& label = entry.Rented;
  if (!areLabelsOn) {  // all labels are switched off
    label.Instance->SetActive(false);
    return;
  }
  if (IsNoLongerNeeded(entry.Data.Params)) {
    entry.IsDone = true;  // TryReturnToPool then removes the label
    return;
  }

  const bool isVisible = IsLabelVisible(entry.Data.Params);  // usually false while the object is hidden
  label.Instance->SetActive(isVisible);
  if (!isVisible) return;
  label.Component->UpdatePosition(entry.Data.GetPosition());
  label.Component->UpdateRotation(entry.Data.GetRotation());
}

}  // namespace Zendrik::Game
