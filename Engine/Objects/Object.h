#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Classes/Class.h"
#include "Engine/Geometry/Placement.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Fields/FunctionRef.h"

// An object of a scene: a name, a placement, components, and children in order.
//
//   Object& row = list.AddChild("Item_0");
//   row.Add<Text>().SetText("3 of 5");
//   auto* icon = row.FindInChildren<Image>();
//
// A tree that nobody has put into a scene is a template: its fields can be read and set, but none of its hooks run.
// Templates and live objects alike are copied:
//
//   Object& row = list.AddChild(rowTemplate->Clone());
//
// Searches take a component class or any interface of one.
namespace Engine {

class Rectangle;
class Scene;
class World;

enum class Keep { LocalPlacement, WorldPlacement };
enum class Search { Active, All };

class Object final : public Entity {
 public:
  explicit Object(std::string name = {}) : _name(std::move(name)) {}
  ~Object() override;

  const std::string& Name() const override { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  // See Layers.h.
  int Layer() const { return _layer; }
  void SetLayer(int layer) { _layer = layer; }

  // The object's own flag.
  bool IsActive() const { return _isActive; }
  void SetActive(bool isActive);
  // The flags of the object and of all its ancestors, in a scene.
  bool IsActiveInScene() const { return _isActiveInScene; }

  // Null in a template.
  Engine::Scene* Scene() const { return _scene; }
  Object* Parent() const { return _parent; }
  const std::vector<std::unique_ptr<Object>>& Children() const { return _children; }
  // Without a parent, the object becomes a root of its scene. What was destroyed in this frame stays where it is.
  void SetParent(Object* parent, Keep keep = Keep::LocalPlacement);
  // Makes it the last root of a scene. In the world's first scene it outlasts the one it came from.
  void MoveTo(Engine::Scene& scene);
  bool IsInside(const Object& ancestor) const;  // an object is inside itself
  std::size_t SiblingIndex() const;
  // Past the end means last.
  void SetSiblingIndex(std::size_t index);

  Object& AddChild(std::string name) { return AddChild(std::make_unique<Object>(std::move(name))); }
  // The tree comes to life with its new parent, or goes with one that is being destroyed. Placement is local to it.
  Object& AddChild(std::unique_ptr<Object> tree);
  // A tree like this one, not yet in any scene. Stored fields carry over, everything else starts anew; references to
  // what is in this tree point into the new one.
  std::unique_ptr<Object> Clone() const;

  // Calls for the object and everything below it, parents first.
  template <class Call>
  void ForTree(const Call& call) {
    call(*this);
    for (const auto& child : _children) child->ForTree(call);
  }
  // The first child that has the name; "Panel/Title" goes further down.
  Object* FindChild(std::string_view path) const;

  template <class T>
  T& Add() {
    return static_cast<T&>(Add(Class::Of<T>(), std::make_unique<T>()));
  }
  Component& Add(const Class& componentClass);
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

  // Components are found in their order on the object, objects depth first, and parents nearest first; both searches
  // begin with the object itself. What was destroyed is not found, save by those who are destroyed as well.
  template <class T>
  T* Find() const {
    return First<T>(Range::Here, Search::All);
  }
  template <class T>
  std::vector<T*> FindAll() const {
    return All<T>(Range::Here, Search::All);
  }
  template <class T>
  T* FindInParents() const {
    return First<T>(Range::Parents, Search::All);
  }
  template <class T>
  T* FindInChildren(Search search = Search::Active) const {
    return First<T>(Range::Children, search);
  }
  template <class T>
  std::vector<T*> FindAllInChildren(Search search = Search::Active) const {
    return All<T>(Range::Children, search);
  }

  const Placement& Local() const { return _local; }
  void SetLocal(const Placement& local) { Move(_local, local); }
  void SetLocalPosition(const Vector3& position) { Move(_local.Position, position); }
  void SetLocalRotation(const Engine::Rotation& rotation) { Move(_local.Rotation, rotation); }
  void SetLocalScale(const Vector3& scale) { Move(_local.Scale, scale); }

  // Its place in the interface, or null; a template has to be searched for it.
  Engine::Rectangle* Rectangle() const { return _rectangle; }

  Matrix ToWorld() const;
  Vector3 Position() const { return ToWorld().Origin; }
  void SetPosition(const Vector3& position);
  Engine::Rotation Rotation() const;
  void SetRotation(const Engine::Rotation& rotation);

 private:
  friend class Cloner;
  friend class Component;
  friend class Rectangle;
  friend class Scene;
  friend class World;

  enum class Range { Here, Parents, Children };
  // Hands out each component of the type, as that type, until the call returns false; then returns false itself.
  bool Visit(const std::type_info& type, Range range, Search search, Framework::FunctionRef<bool(void*)> call) const;
  template <class T>
  T* First(Range range, Search search) const {
    T* first = nullptr;
    Visit(typeid(T), range, search, [&](void* found) {
      first = static_cast<T*>(found);
      return false;
    });
    return first;
  }
  template <class T>
  std::vector<T*> All(Range range, Search search) const {
    std::vector<T*> all;
    Visit(typeid(T), range, search, [&](void* found) {
      all.push_back(static_cast<T*>(found));
      return true;
    });
    return all;
  }

  Component& Add(const Class& componentClass, std::unique_ptr<Component> component);
  std::vector<std::unique_ptr<Object>>& Siblings() const;
  std::unique_ptr<Object> TakeOut();
  template <class T>
  void Move(T& part, const T& to) {
    if (_rectangle && part != to) TellMoved();
    part = to;
  }
  void TellMoved();
  void TellRearranged();
  void KeepPlaceUnder(const Object* parent);
  bool ShouldBeActive() const { return _isActive && !_isEnding && (!_parent || _parent->_isActiveInScene); }

  std::string _name;
  Engine::Scene* _scene = nullptr;
  Object* _parent = nullptr;
  std::vector<std::unique_ptr<Object>> _children;
  std::vector<std::unique_ptr<Component>> _components;
  Engine::Rectangle* _rectangle = nullptr;
  Placement _local;
  int _layer = 0;
  bool _isActive = true;
  bool _isActiveInScene = false;
  bool _isEnding = false;  // being removed: its components get their last hooks
};

}  // namespace Engine
