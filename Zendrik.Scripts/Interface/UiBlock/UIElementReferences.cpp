#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"

#include <fmt/format.h>

#include <map>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UIElementReferenceMono> classes;

constexpr double AwaitElementSeconds = 2;

std::map<std::string, Engine::Ref<Engine::Rectangle>, std::less<>> elements;

// Returns the names of the object and of all its parents: "Layers/GameLayer/BoardPanel/Roll".
std::string PathOf(const Engine::Object& object) {
  return object.Parent() ? PathOf(*object.Parent()) + "/" + object.Name() : object.Name();
}

}  // namespace

Engine::Rectangle* UIElementReferencesProvider::TryGetUiReferenceById(std::string_view id) {
  const auto found = elements.find(id);
  return id.empty() || found == elements.end() ? nullptr : found->second.Get();
}

// Returns the element of the interface that has this id, such as a button. If there is none yet, waits for it, but two
// seconds at most (AwaitElementSeconds), and then returns null. Looks for the element once in each frame, first in the
// next one.
Framework::Awaiter<Engine::Ref<Engine::Rectangle>> UIElementReferencesProvider::GetUiReferenceById(std::string id) {
  const double start = Engine::Time::UnscaledNow();
  do {
    co_await Engine::NextFrame();
  } while (!TryGetUiReferenceById(id) && Engine::Time::UnscaledNow() - start < AwaitElementSeconds);
  co_return TryGetUiReferenceById(id);
}

// Registers an element of the interface under an id, by which the tutorial finds it. If another element already has the
// id, logs a warning and returns false.
bool UIElementReferencesProvider::AddUIReference(const std::string& id, Engine::Rectangle& element) {
  if (TryAddUIReference(id, element)) return true;
  Engine::Logger::LogWarning(fmt::format(
      "Trying add UI reference with id {} already exists.\nExisting reference path: {}\nNew reference path: {}", id,
      PathOf(elements[id]->Owner()), PathOf(element.Owner())));
  return false;
}

// Registers an element of the interface under an id, by which the tutorial finds it. Returns false if another element
// already has the id.
bool UIElementReferencesProvider::TryAddUIReference(const std::string& id, Engine::Rectangle& element) {
  Engine::Ref<Engine::Rectangle>& holder = elements[id];
  if (holder) return false;
  holder = element;
  return true;
}

void UIElementReferencesProvider::RemoveUIReference(const std::string& id) {
  elements.erase(id);
}

void UIElementReferencesProvider::Clear() {
  elements.clear();
}

void UIElementReferenceMono::DeclareFields(Framework::Fields<UIElementReferenceMono> fields) {
  Framework::Members<&UIElementReferenceMono::ReferenceId, &UIElementReferenceMono::_rectTransform>()(fields);
}

void UIElementReferenceMono::OnCreated() {
  if (!_rectTransform) _rectTransform = Engine::Rectangle::Of(Owner());
  _isAdded = UIElementReferencesProvider::TryAddUIReference(ReferenceId, *_rectTransform);
}

// Removes the element from the register in which the tutorial finds it by its id.
void UIElementReferenceMono::OnDestroyed() {
  // In the same frame, another element may have got the id, for example because the screen was made again. Then the new
  // element keeps it.
  const Engine::Rectangle* const holder = UIElementReferencesProvider::TryGetUiReferenceById(ReferenceId);
  const bool hasSuccessor = holder && _rectTransform != holder;
  if (_isAdded && !hasSuccessor) UIElementReferencesProvider::RemoveUIReference(ReferenceId);
}

}  // namespace Zendrik::Game
