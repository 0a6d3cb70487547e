#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "Engine/Objects/Object.h"

// The world contains all open scenes with their objects, and calls the components in every frame.
namespace Engine {

// A scene's roots are the objects that have no parent.
class Scene final : public Entity {
 public:
  const std::string& Name() const override { return _name; }
  World& InWorld() const { return _world; }

  const std::vector<std::unique_ptr<Object>>& Roots() const { return _roots; }
  Object& Add(std::string name) { return Add(std::make_unique<Object>(std::move(name))); }
  Object& Add(std::unique_ptr<Object> tree);
  // The components begin to work only when all objects are in the scene, so that they can find each other. If the scene
  // is just being closed, the new objects are destroyed with it.
  void Add(std::vector<std::unique_ptr<Object>> trees);

  // Find looks only at objects that have no parent, and FindInChildren also at everything inside them.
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

  // Returns the world, for code that has no object at hand. If there are several, this is the newest one.
  static World& Current();

  // The first scene is open from the start and never closes. If an object must still exist when its own scene closes,
  // it is moved there.
  Scene& FirstScene() const { return *_scenes.front(); }
  const std::vector<std::unique_ptr<Scene>>& Scenes() const { return _scenes; }
  Scene& OpenScene(std::string name);
  // Destroys the scene and its objects at once. Calling it twice does no harm.
  void CloseScene(Scene& scene);
  // New objects without a parent are put into this scene.
  Scene& ActiveScene() const { return *_activeScene; }
  void SetActiveScene(Scene& scene) {
    if (!scene.IsDestroyed()) _activeScene = &scene;
  }

  template <class T>
  T* Find() const {
    for (const auto& scene : _scenes) {
      if (T* found = scene->FindInChildren<T>(Search::All)) return found;
    }
    return nullptr;
  }

  // The frame loop calls Update, LateUpdate and EndFrame in every frame, in this order.
  void Update();
  void LateUpdate();
  // Destroys everything for which Destroy was called, and frees its memory.
  void EndFrame();
  // Call OnPaused, or OnQuit, for all components.
  void Pause(bool isPaused);
  void Quit();
  // Destroys all scenes and objects now, and not only in the destructor.
  void Close();

 private:
  friend class Component;
  friend class Object;
  friend class Scene;
  friend void Destroy(Object& object);
  friend void Destroy(Component& component);
  friend void DestroyNow(Object& object);
  friend void DestroyNow(Component& component);

  // The components whose Update is called in each frame, or those whose LateUpdate is called, in the order in which
  // they became active.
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
  World* _previous;                      // the world that was the current one before this
  Pass _passes[2];                       // for Update and for LateUpdate
  std::vector<Ref<Component>> _toStart;  // those whose OnStarted is due
  std::vector<Object*> _objectsToDestroy;
  std::vector<Component*> _componentsToDestroy;
  // Objects and components that were taken out of their scenes. They stay in memory until the end of the frame, because
  // one of their functions may be running.
  std::vector<std::unique_ptr<Entity>> _destroyed;
};

// Destroy an object with everything inside it, or a single component, at the end of the frame. References to it become
// empty at once. It stays in its place until the end of the frame, but its Update isn't called any more. Destroying it
// twice does no harm.
void Destroy(Object& object);
void Destroy(Component& component);
// Use these functions only if the next lines of code rely on it.
void DestroyNow(Object& object);
void DestroyNow(Component& component);

}  // namespace Engine
