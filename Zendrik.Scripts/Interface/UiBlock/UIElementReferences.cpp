/*
 * Keeps one registry, shared by the whole program, that maps ids to elements of the interface. A
 * UIElementReferenceMono enters its element when it is created and takes it out when it is
 * destroyed; other code looks the element up by id, at once or by waiting a short time for it. The
 * first element to claim an id keeps it until the entry is removed or its reference is empty.
 */
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"

#include <fmt/format.h>

#include <map>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UIElementReferenceMono> classes;

constexpr double AwaitElementSeconds = 2;

// std::less<> lets find take a string_view without making a std::string from it.
std::map<std::string, Engine::Ref<Engine::Rectangle>, std::less<>> elements;

// An example is "Layers/GameLayer/BoardPanel/Roll".
std::string PathOf(const Engine::Object& object) {
  return object.Parent() ? PathOf(*object.Parent()) + "/" + object.Name() : object.Name();
}

}  // namespace

Engine::Rectangle* UIElementReferencesProvider::TryGetUiReferenceById(std::string_view id) {
  const auto found = elements.find(id);
  return id.empty() || found == elements.end() ? nullptr : found->second.Get();
}

// The id is taken by value because the coroutine still needs it after the caller's string may be
// gone.
Framework::Awaiter<Engine::Ref<Engine::Rectangle>> UIElementReferencesProvider::GetUiReferenceById(std::string id) {
  const double start = Engine::Time::UnscaledNow();
  // The first look comes after a frame, so even an element that is already registered is returned
  // only then. Unscaled time keeps the limit the same when the game is slowed down or paused.
  do {
    co_await Engine::NextFrame();
  } while (!TryGetUiReferenceById(id) && Engine::Time::UnscaledNow() - start < AwaitElementSeconds);
  co_return TryGetUiReferenceById(id);
}

// By its id, a lesson finds the element, such as a button, and points at it.
bool UIElementReferencesProvider::AddUIReference(const std::string& id, Engine::Rectangle& element) {
  if (TryAddUIReference(id, element)) return true;
  // TryAddUIReference fails only if the id has a holder, so elements[id] can be dereferenced here.
  Engine::Logger::LogWarning(fmt::format(
      "Trying add UI reference with id {} already exists.\nExisting reference path: {}\nNew reference path: {}", id,
      PathOf(elements[id]->Owner()), PathOf(element.Owner())));
  return false;
}

bool UIElementReferencesProvider::TryAddUIReference(const std::string& id, Engine::Rectangle& element) {
  // For a new id, this makes an empty entry, which is filled below. An entry whose reference is
  // empty is reused in the same way.
  Engine::Ref<Engine::Rectangle>& holder = elements[id];
  if (holder) return false;
  holder = element;
  return true;
}

// Erases the entry whoever holds it, so a caller that may have lost the id has to compare the
// holder first, as OnDestroyed does.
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
  // Remember whether the id was won: a component that came second must not remove the first one's
  // entry.
  _isAdded = UIElementReferencesProvider::TryAddUIReference(ReferenceId, *_rectTransform);
}

void UIElementReferenceMono::OnDestroyed() {
  // In the same frame, another element may have got the id, for example because the screen was made again.
  const Engine::Rectangle* const holder = UIElementReferencesProvider::TryGetUiReferenceById(ReferenceId);
  // If the lookup gives null, there is no successor, and an entry left with an empty reference is
  // erased too.
  const bool hasSuccessor = holder && _rectTransform != holder;
  if (_isAdded && !hasSuccessor) UIElementReferencesProvider::RemoveUIReference(ReferenceId);
}

}  // namespace Zendrik::Game
