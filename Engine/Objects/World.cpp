#include "Engine/Objects/World.h"

#include <algorithm>

#include "Engine/Log/Log.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

World* current = nullptr;

std::vector<Component*> ComponentsOf(std::span<Object* const> trees) {
  std::vector<Component*> components;
  for (Object* tree : trees) {
    tree->ForTree([&](Object& object) {
      for (const auto& component : object.Components()) components.push_back(component.get());
    });
  }
  return components;
}

// For an object, the function is also called for everything inside it.
template <class Call>
void ForEntities(Entity& entity, const Call& call) {
  auto* const object = dynamic_cast<Object*>(&entity);
  if (!object) return call(entity);
  object->ForTree([&](Object& each) {
    call(each);
    for (const auto& component : each.Components()) call(*component);
  });
}

template <class T>
std::unique_ptr<T> TakeOut(std::vector<std::unique_ptr<T>>& owners, const T& owned) {
  const auto found = std::ranges::find(owners, &owned, &std::unique_ptr<T>::get);
  if (found == owners.end()) return nullptr;
  std::unique_ptr<T> taken = std::move(*found);
  owners.erase(found);
  return taken;
}

// `hook` is a function such as OnEnabled.
template <class Hook>
void Call(Component& component, const Hook& hook) {
  Guard([&] { hook(component); }, &component);
}

}  // namespace

Object& Scene::Add(std::unique_ptr<Object> tree) {
  Object& added = *tree;
  std::vector<std::unique_ptr<Object>> trees;
  trees.push_back(std::move(tree));
  Add(std::move(trees));
  return added;
}

void Scene::Add(std::vector<std::unique_ptr<Object>> trees) {
  std::vector<Object*> added;
  for (auto& tree : trees) {
    added.push_back(tree.get());
    _roots.push_back(std::move(tree));
  }
  _world.BeginWork(added, *this);
}

World::World() : _activeScene(&OpenScene("")), _previous(current) {
  current = this;
}

World::~World() {
  Close();
  if (current == this) current = _previous;
}

void World::Close() {
  for (const auto& scene : _scenes) scene->MarkDestroyed();  // what is added to them from now on is destroyed too
  Remove(AllRoots());
  EndFrame();

  // EndFrame has freed everything that was destroyed, except for what coroutines still use. Abandon ends these
  // coroutines.
  for (const auto& entity : _destroyed) {
    ForEntities(*entity, [](Entity& each) {
      if (each.HasCoroutines()) each.Coroutines().Abandon();
    });
  }
}

World& World::Current() {
  if (!current) throw Framework::InvalidOperationError("There is no world.");
  return *current;
}

Scene& World::OpenScene(std::string name) {
  _scenes.emplace_back(new Scene(*this, std::move(name)));
  return *_scenes.back();
}

void World::CloseScene(Scene& scene) {
  if (scene.IsDestroyed()) return;
  if (&scene == &FirstScene()) throw Framework::InvalidOperationError("The first scene stays open.");
  if (_activeScene == &scene) _activeScene = &FirstScene();  // new objects need a scene that is open
  scene.MarkDestroyed();
  std::vector<Object*> roots;
  for (const auto& root : scene._roots) roots.push_back(root.get());
  Remove(roots);
  _destroyed.push_back(TakeOut(_scenes, scene));
}

std::vector<Object*> World::AllRoots() const {
  std::vector<Object*> roots;
  for (const auto& scene : _scenes) {
    for (const auto& root : scene->_roots) roots.push_back(root.get());
  }
  return roots;
}

// `hook` is Update or LateUpdate.
template <class Hook>
void World::Run(Pass& pass, const Hook& hook) {
  // Closes the gaps that removed components have left. Places count from 1, because 0 means "not in this list".
  const auto index = &pass - _passes;  // 0 for Update, and 1 for LateUpdate
  if (pass.HasGaps) {
    std::erase(pass.Components, nullptr);
    for (std::uint32_t i = 0; i < pass.Components.size(); ++i) pass.Components[i]->_places[index] = i + 1;
    pass.HasGaps = false;
  }

  // Update and LateUpdate may add and remove components. New components wait for the next frame, so the components are
  // counted before the loop. A component for which Destroy was called is left out, because its references to other
  // parts of its object are already empty.
  const std::size_t count = pass.Components.size();
  for (std::size_t i = 0; i < count; ++i) {
    Component* const component = pass.Components[i];
    if (component && !component->IsDestroyed()) Call(*component, hook);
  }
}

void World::BeginUpdates(Component& component) {
  const bool hasHook[] = {component._class->HasUpdate(), component._class->HasLateUpdate()};
  for (std::size_t i = 0; i < std::size(_passes); ++i) {
    const bool hasBegun = component._places[i] != 0;
    if (!hasHook[i] || hasBegun) continue;
    _passes[i].Components.push_back(&component);
    // Places are counted from 1, because 0 means that the component isn't in the list.
    component._places[i] = static_cast<std::uint32_t>(_passes[i].Components.size());
  }
}

// Run may just be going through one of these lists, and closes the gap later. A place is counted from 1, and 0 means
// that the component isn't in the list.
void World::EndUpdates(Component& component) {
  for (std::size_t i = 0; i < std::size(_passes); ++i) {
    if (component._places[i] == 0) continue;
    _passes[i].Components[component._places[i] - 1] = nullptr;
    _passes[i].HasGaps = true;
    component._places[i] = 0;
  }
}

// Components get Update and LateUpdate only after OnStarted.
void World::StartNew() {
  std::vector<Ref<Component>> starting;
  starting.swap(_toStart);  // those that become active meanwhile have to wait for the next call
  for (const Ref<Component>& reference : starting) {
    Component* const component = reference.Get();
    if (!component || !component->_isActive || component->_isStarted) continue;
    component->_isStarted = true;
    Call(*component, [](Component& c) { c.OnStarted(); });
    if (component->_isActive) BeginUpdates(*component);  // OnStarted may have switched it off
  }
}

void World::Update() {
  StartNew();
  Run(_passes[0], [](Component& component) { component.Update(); });
}

void World::LateUpdate() {
  StartNew();
  Run(_passes[1], [](Component& component) { component.LateUpdate(); });
}

void World::EndFrame() {
  // Whatever is destroyed may destroy something else in OnDestroyed, so this goes on until nothing is left.
  while (!_objectsToDestroy.empty() || !_componentsToDestroy.empty()) {
    for (Component* component : std::exchange(_componentsToDestroy, {})) DestroyNow(*component);
    for (Object* object : std::exchange(_objectsToDestroy, {})) DestroyNow(*object);
  }
  FreeDestroyed();
}

// Keeps what coroutines still use. A component that a coroutine uses needs its object, so that object is kept too.
void World::FreeDestroyed() {
  std::vector<std::unique_ptr<Entity>> destroyed = std::exchange(_destroyed, {});
  std::vector<const Entity*> neededObjects;
  for (const auto& entity : destroyed) {
    const auto* const component = dynamic_cast<const Component*>(entity.get());
    if (component && component->HasCoroutines()) neededObjects.push_back(&component->Owner());
  }
  for (auto& entity : destroyed) {
    bool isUsed = false;
    ForEntities(*entity, [&](const Entity& each) {
      isUsed |= each.HasCoroutines() || std::ranges::find(neededObjects, &each) != neededObjects.end();
    });
    if (isUsed) _destroyed.push_back(std::move(entity));  // tried again at the end of the next frame
  }
}

template <class Hook>
void World::CallAll(const Hook& hook) {
  for (Component* component : ComponentsOf(AllRoots())) {
    if (component->_isCreated) Call(*component, hook);
  }
}

void World::Pause(bool isPaused) {
  CallAll([=](Component& component) { component.OnPaused(isPaused); });
}

void World::Quit() {
  CallAll([](Component& component) { component.OnQuit(); });
}

// Called for objects that have got into a scene. If an object comes from another place in a scene, its components work
// already, and are only told if they have become active or inactive.
void World::BeginWork(std::span<Object* const> trees, Scene& scene) {
  bool isEnding = scene.IsDestroyed();
  for (Object* tree : trees) {
    isEnding |= tree->_parent && tree->_parent->_isEnding;  // several trees at once are roots, and have no parent
    tree->ForTree([&](Object& object) {
      object._scene = &scene;
      object._isActiveInScene = object.ShouldBeActive();
    });
  }
  if (isEnding) return Remove(trees);  // their parent or their scene is being destroyed
  BeginWork(ComponentsOf(trees));
}

// First finds out which objects inside the tree have become active or inactive, and then calls OnEnabled or OnDisabled
// for their components.
void World::RefreshTree(Object& tree) {
  std::vector<Component*> concerned;
  const auto refresh = [&](Object& object, const auto& self) -> void {
    if (object.ShouldBeActive() == object._isActiveInScene) return;  // so nothing changes for its children either
    object._isActiveInScene = !object._isActiveInScene;
    for (const auto& component : object._components) concerned.push_back(component.get());
    for (const auto& child : object._children) self(*child, self);
  };
  refresh(tree, refresh);
  for (Component* component : concerned) Refresh(*component);
}

void World::BeginWork(std::span<Component* const> components) {
  for (Component* component : components) {
    if (component->_isCreated || component->IsDestroyed()) continue;
    component->_isCreated = true;
    Call(*component, [](Component& c) { c.OnCreated(); });
  }
  for (Component* component : components) Refresh(*component);  // calls OnEnabled if it is active
}

void World::Refresh(Component& component) {
  // Coroutines end when their object is switched off. If only the component is switched off, they go on.
  if (!component._owner->_isActiveInScene) component.StopAllRoutines();
  const bool isActive = component._isCreated && component._isEnabled && component._owner->_isActiveInScene;
  if (isActive == component._isActive) return;
  if (isActive && component.IsDestroyed()) return;  // it never becomes active again
  component._isActive = isActive;

  if (!isActive) {
    EndUpdates(component);
    Call(component, [](Component& c) { c.OnDisabled(); });
    return;
  }
  if (component._isStarted) {
    BeginUpdates(component);
  } else {
    _toStart.push_back(&component);  // StartNew begins its updates
  }
  Call(component, [](Component& c) { c.OnEnabled(); });
}

// All objects stay in their places until OnDisabled and OnDestroyed were called for all components, so that these can
// still use each other. If a component adds an object meanwhile, the new object is destroyed at once.
void World::Remove(std::span<Object* const> trees) {
  for (Object* tree : trees) {
    MarkTreeDestroyed(*tree);
    tree->ForTree([](Object& object) {
      object._isEnding = true;  // what is added to the object from now on is destroyed at once
      object._isActiveInScene = false;
    });
  }
  for (Component* component : ComponentsOf(trees)) Refresh(*component);  // calls OnDisabled
  for (Component* component : ComponentsOf(trees)) End(*component);      // calls OnDestroyed
  for (Object* tree : trees) {
    if (!tree->_scene) continue;            // one of these calls has already destroyed it
    _destroyed.push_back(tree->TakeOut());  // freed at the end of the frame
    tree->ForTree([](Object& object) { object._scene = nullptr; });
  }
}

// Refresh calls OnDisabled, and End calls OnDestroyed.
void World::Remove(Component& component) {
  component.MarkDestroyed();
  component._isEnabled = false;
  Refresh(component);
  End(component);
  if (auto taken = TakeOut(component._owner->_components, component)) _destroyed.push_back(std::move(taken));
}

void World::End(Component& component) {
  component.StopAllRoutines();
  if (!component._isCreated) return;
  component._isCreated = false;
  Call(component, [](Component& c) { c.OnDestroyed(); });
}

// Empties all references to the object, and to everything inside it.
void World::MarkTreeDestroyed(Object& tree) {
  tree.ForTree([](Object& object) {
    object.MarkDestroyed();
    for (const auto& component : object._components) component->MarkDestroyed();
  });
}

void World::TakeFromTemplate(Object& object) {
  object.TakeOut();
}
void World::TakeFromTemplate(Component& component) {
  TakeOut(component._owner->_components, component);
}

void Destroy(Object& object) {
  if (object.IsDestroyed()) return;
  if (!object.Scene()) return DestroyNow(object);  // it is in a template
  World::MarkTreeDestroyed(object);
  object.Scene()->InWorld()._objectsToDestroy.push_back(&object);
}

void Destroy(Component& component) {
  if (component.IsDestroyed()) return;
  if (!component.Owner().Scene()) return DestroyNow(component);  // it is in a template
  component.MarkDestroyed();
  component.Owner().Scene()->InWorld()._componentsToDestroy.push_back(&component);
}

// In a template, the object is only removed, because its components have never begun to work.
void DestroyNow(Object& object) {
  if (object.Scene()) {
    Object* const tree = &object;
    object.Scene()->InWorld().Remove({&tree, 1});
  } else if (!object.IsDestroyed()) {  // a template lies in no scene
    World::TakeFromTemplate(object);
  }
}

void DestroyNow(Component& component) {
  if (component.Owner().Scene()) {
    component.Owner().Scene()->InWorld().Remove(component);
  } else if (!component.IsDestroyed()) {  // a template lies in no scene
    World::TakeFromTemplate(component);
  }
}

}  // namespace Engine
