#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "Engine/Objects/Object.h"

// The world contains all open scenes with their objects, and calls the components in every frame.
namespace Engine {

// An open scene. Its roots are the objects that have no parent.
class Scene final : public Entity {
 public:
  const std::string& Name() const override { return _name; }
  World& InWorld() const { return _world; }

  const std::vector<std::unique_ptr<Object>>& Roots() const { return _roots; }
  Object& Add(std::string name) { return Add(std::make_unique<Object>(std::move(name))); }
  Object& Add(std::unique_ptr<Object> tree);
  // Adds several objects with everything inside them. Their components begin to work only when all objects are in the
  // scene, so they can find each other. If the scene is just being closed, the new objects are destroyed with it.
  void Add(std::vector<std::unique_ptr<Object>> trees);

  // Return the first component of this type in the scene, or null. Find looks only at objects that have no parent, and
  // FindInChildren also at everything inside them.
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

  // Calls `find` for one root after the other, and returns the first result that isn't null.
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

  // Returns the first component of this type in any scene, or null. Also finds those on inactive objects.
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

  // The components whose Update is called in each frame, or those whose LateUpdate is called. They are in the order in
  // which they became active. When a component is removed, its place in the list becomes null for now, because Run may
  // just be going through the list.
  struct Pass {
    std::vector<Component*> Components;
    bool HasGaps = false;
  };
  // Calls the function, such as Update, for each component in the list.
  template <class Hook>
  void Run(Pass& pass, const Hook& hook);
  // Join adds a component to the lists of those whose Update and LateUpdate are called, if it has these functions.
  // Leave removes it from these lists.
  void Join(Component& component);
  void Leave(Component& component);
  // Calls OnStarted for the components that have become active for the first time.
  void StartNew();

  // Returns the objects of all scenes that have no parent.
  std::vector<Object*> AllRoots() const;
  // Calls the function for all components in all scenes.
  template <class Hook>
  void CallAll(const Hook& hook);

  // Let new objects or components begin to work: call OnCreated and, for those that are active, OnEnabled.
  void Settle(std::span<Object* const> trees, Scene& scene);
  void Settle(std::span<Component* const> components);
  // Call OnEnabled or OnDisabled if an object or component has become active or inactive.
  void RefreshTree(Object& tree);
  void Refresh(Component& component);
  // Destroy objects or a component: call OnDisabled and OnDestroyed, and take them out of the scene.
  void Remove(std::span<Object* const> trees);
  void Remove(Component& component);
  // Stops the routines of a component. Also calls OnDestroyed, if OnCreated was called before.
  void End(Component& component);
  // Frees the memory of what was destroyed, except for what coroutines still use.
  void FreeDestroyed();
  // Empties all references to the object, and to everything inside it.
  static void MarkTreeDestroyed(Object& tree);
  // Remove an object or a component from a template, which is in no scene. None of their functions has ever been
  // called, so none is called now.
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
// Destroy an object or a component at once. Use these functions only if the next lines of code rely on it.
void DestroyNow(Object& object);
void DestroyNow(Component& component);

}  // namespace Engine
