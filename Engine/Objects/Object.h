#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Classes/Class.h"
#include "Engine/Geometry/Placement.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Fields/FunctionRef.h"

// An object of a scene. It has a name, a place, components that make it do something, and children, which move with it.
//
//   Object& row = list.AddChild("Item_0");
//   row.Add<Text>().SetText("3 of 5");
//   auto* icon = row.FindInChildren<Image>();
//
// An object that isn't in a scene, and has no parent in one, is a template. Its fields can be read and set, but its
// components do nothing. Usually, it is copied into a scene:
//
//   Object& row = list.AddChild(rowTemplate->Clone());
//
// The Find functions accept the class of a component, a base of it, or an interface.
namespace Engine {

class Rectangle;
class Scene;
class World;

// What SetParent keeps. With LocalPlacement, the object has the same place relative to its new parent as to the old
// one. With WorldPlacement, it stays where it is in the world.
enum class Keep { LocalPlacement, WorldPlacement };
// Says whether a search also looks at inactive children.
enum class Search { Active, All };

class Object final : public Entity {
 public:
  explicit Object(std::string name = {}) : _name(std::move(name)) {}
  ~Object() override;

  const std::string& Name() const override { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  // Cameras and rays can leave out the objects of some layers: see Layers.h.
  int Layer() const { return _layer; }
  void SetLayer(int layer) { _layer = layer; }

  bool IsActive() const { return _isActive; }
  void SetActive(bool isActive);
  // True if the object is in a scene, and it and all its parents are switched on.
  bool IsActiveInScene() const { return _isActiveInScene; }

  Engine::Scene* Scene() const { return _scene; }  // null for a template, which is in no scene
  Object* Parent() const { return _parent; }
  const std::vector<std::unique_ptr<Object>>& Children() const { return _children; }
  // Without a parent, the object becomes one of the scene's own objects. Does nothing if the object was destroyed.
  void SetParent(Object* parent, Keep keep = Keep::LocalPlacement);
  // The object has no parent there. If it is moved to the world's first scene, it still exists when its old scene is
  // closed.
  void MoveTo(Engine::Scene& scene);
  bool IsInside(const Object& ancestor) const;  // also true for the object itself
  std::size_t SiblingIndex() const;             // among the children of its parent; 0 for the first one
  // If the index is too large, the object becomes the last one.
  void SetSiblingIndex(std::size_t index);

  Object& AddChild(std::string name) { return AddChild(std::make_unique<Object>(std::move(name))); }
  // The child's place is now relative to this parent. If the parent is in a scene, the child's components begin to
  // work. If the parent is just being destroyed, the child is destroyed too.
  Object& AddChild(std::unique_ptr<Object> tree);
  // Copies the object with everything inside it. The copy isn't in any scene yet. It gets the values of all fields that
  // content can set; everything else is as in a new object. A reference to something inside the original becomes one to
  // the same thing inside the copy.
  std::unique_ptr<Object> Clone() const;

  template <class Call>
  void ForTree(const Call& call) {
    call(*this);
    for (const auto& child : _children) child->ForTree(call);
  }
  // "Panel/Title" finds a child of a child.
  Object* FindChild(std::string_view path) const;

  // The function without a T is for a class that is known only at run time. It throws an ArgumentError if this isn't a
  // component class, or if its components can't be made.
  template <class T>
  T& Add() {
    return static_cast<T&>(Add(Class::Of<T>(), std::make_unique<T>()));
  }
  Component& Add(const Class& componentClass);
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

  // All of these functions also look at this object itself, and its components come first. After them, FindInParents
  // goes on with the nearest parent, and FindInChildren with the first child and everything inside it.
  //
  // Destroyed components aren't found. But while a whole object is being destroyed, its components can still find each
  // other, for example in OnDestroyed.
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

  const Placement& Local() const { return _local; }  // relative to the parent
  void SetLocal(const Placement& local) { Move(_local, local); }
  void SetLocalPosition(const Vector3& position) { Move(_local.Position, position); }
  void SetLocalRotation(const Engine::Rotation& rotation) { Move(_local.Rotation, rotation); }
  void SetLocalScale(const Vector3& scale) { Move(_local.Scale, scale); }

  // Says where an object of the interface is. This is null for a thing of the world, and always in a template: use Find
  // there.
  Engine::Rectangle* Rectangle() const { return _rectangle; }

  // In the world, not relative to the parent.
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
  // `part` is the position, the rotation or the scale.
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
  bool _isEnding = false;  // true when it is being destroyed, from the last calls to its components on
};

}  // namespace Engine
