#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "Engine/Objects/Object.h"

// Everything that is alive: the open scenes with their objects, and the passes that the frame loop makes over them.
namespace Engine {

// The root objects of one opened scene, in order.
class Scene final : public Entity {
 public:
  const std::string& Name() const override { return _name; }
  World& InWorld() const { return _world; }

  const std::vector<std::unique_ptr<Object>>& Roots() const { return _roots; }
  Object& Add(std::string name) { return Add(std::make_unique<Object>(std::move(name))); }
  Object& Add(std::unique_ptr<Object> tree);
  // The trees come to life together, once all of them are in the scene. In one that is being closed they go with it.
  void Add(std::vector<std::unique_ptr<Object>> trees);

  // The first hit over the roots in order, each searched alone or with its children.
  template <class T>
  T* Find() const {
    return FirstOf<T>([](const Object& root) { return root.Find<T>(); });
  }
  template <class T>
  T* FindInChildren(Search search = Search::Active) const {
    return FirstOf<T>([=](const Object& root) { return root.FindInChildren<T>(search); });
  }

 private:
  friend class Object;
  friend class World;

  Scene(World& world, std::string name) : _world(world), _name(std::move(name)) {}

  template <class T, class Find>
  T* FirstOf(const Find& find) const {
    for (const auto& root : _roots) {
      T* const found = root->IsDestroyed() ? nullptr : find(*root);
      if (found) return found;
    }
    return nullptr;
  }

  World& _world;
  std::string _name;
  std::vector<std::unique_ptr<Object>> _roots;
};

class World {
 public:
  World();
  ~World();
  World(const World&) = delete;
  World& operator=(const World&) = delete;

  // The world made last, for code that has no object at hand.
  static World& Current();

  // The first scene is there from the start and never closes; what is to outlast its own scene is moved there.
  Scene& FirstScene() const { return *_scenes.front(); }
  const std::vector<std::unique_ptr<Scene>>& Scenes() const { return _scenes; }
  Scene& OpenScene(std::string name);
  // Destroys the scene's objects now. Closing twice is harmless.
  void CloseScene(Scene& scene);
  // Where new objects without a parent go.
  Scene& ActiveScene() const { return *_activeScene; }
  void SetActiveScene(Scene& scene) {
    if (!scene.IsDestroyed()) _activeScene = &scene;
  }

  // A component of the class or interface in any scene, on an active object or not.
  template <class T>
  T* Find() const {
    for (const auto& scene : _scenes) {
      if (T* found = scene->FindInChildren<T>(Search::All)) return found;
    }
    return nullptr;
  }

  // One frame is these three, in this order.
  void Update();
  void LateUpdate();
  // Destroys what was given to Destroy, and frees what was destroyed.
  void EndFrame();
  void Pause(bool isPaused);
  void Quit();
  // Destroys everything for good, as the destructor does.
  void Close();

 private:
  friend class Component;
  friend class Object;
  friend class Scene;
  friend void Destroy(Object& object);
  friend void Destroy(Component& component);
  friend void DestroyNow(Object& object);
  friend void DestroyNow(Component& component);

  // The active components whose class has a hook of its own for the pass, in the order of their activation. One that
  // leaves leaves a gap, so that a running pass goes on undisturbed.
  struct Pass {
    std::vector<Component*> Components;
    bool HasGaps = false;
  };
  template <class Hook>
  void Run(Pass& pass, const Hook& hook);
  void Join(Component& component);
  void Leave(Component& component);
  void StartNew();

  std::vector<Object*> AllRoots() const;
  template <class Hook>
  void CallAll(const Hook& hook);

  void Settle(std::span<Object* const> trees, Scene& scene);
  void Settle(std::span<Component* const> components);
  void RefreshTree(Object& tree);
  void Refresh(Component& component);
  void Remove(std::span<Object* const> trees);
  void Remove(Component& component);
  void End(Component& component);
  void FreeDestroyed();
  static void MarkTreeDestroyed(Object& tree);
  static void TakeFromTemplate(Object& object);
  static void TakeFromTemplate(Component& component);

  std::vector<std::unique_ptr<Scene>> _scenes;
  Scene* _activeScene;
  World* _previous;
  Pass _passes[2];
  std::vector<Ref<Component>> _toStart;
  std::vector<Object*> _objectsToDestroy;
  std::vector<Component*> _componentsToDestroy;
  // Out of their places, but a hook of theirs may still be running.
  std::vector<std::unique_ptr<Entity>> _destroyed;
};

// Destroys an object with everything below it, or a single component, at the end of the frame. References read as
// absent from here on; until then it keeps its place, but is not updated. Destroying twice is harmless.
void Destroy(Object& object);
void Destroy(Component& component);
// The same within this call, for the few who go on with what is left.
void DestroyNow(Object& object);
void DestroyNow(Component& component);

}  // namespace Engine
