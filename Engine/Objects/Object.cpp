#include "Engine/Objects/Object.h"

#include <algorithm>

#include "Engine/Interface/Rectangle.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/World.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/FieldType.h"

namespace Engine {
namespace {

template <class T>
std::size_t IndexOf(const std::vector<std::unique_ptr<T>>& owners, const T& owned) {
  return static_cast<std::size_t>(std::ranges::find(owners, &owned, &std::unique_ptr<T>::get) - owners.begin());
}

}  // namespace

Object::~Object() = default;

std::vector<std::unique_ptr<Object>>& Object::Siblings() const {
  if (_parent) return _parent->_children;
  if (_scene) return _scene->_roots;
  throw Framework::InvalidOperationError("The template \"" + _name + "\" has no place in a scene.");
}

void Object::SetActive(bool isActive) {
  if (_isActive == isActive) return;
  _isActive = isActive;
  if (_scene) _scene->InWorld().RefreshTree(*this);
}

bool Object::IsInside(const Object& ancestor) const {
  const Object* object = this;
  while (object && object != &ancestor) object = object->_parent;
  return object != nullptr;
}

std::unique_ptr<Object> Object::TakeOut() {
  auto& siblings = Siblings();
  const auto place = siblings.begin() + static_cast<std::ptrdiff_t>(SiblingIndex());
  std::unique_ptr<Object> self = std::move(*place);
  siblings.erase(place);
  _parent = nullptr;
  return self;
}

void Object::SetParent(Object* parent, Keep keep) {
  if (parent == _parent || IsDestroyed()) return;
  if (parent && parent->IsInside(*this)) {
    throw Framework::InvalidOperationError("\"" + _name + "\" can't be put inside itself.");
  }
  // Components work in a scene, but never in a template. So an object can't move from a scene into a template. An
  // object in a template can't lose its parent, because there is no scene that could own it.
  const bool leavesSceneForTemplate = parent && _scene && !parent->_scene;
  const bool hasNoOwner = !parent && !_scene;
  if (leavesSceneForTemplate || hasNoOwner) {
    throw Framework::InvalidOperationError("\"" + _name +
                                           "\" can't leave its scene for a template, nor be one's root.");
  }

  if (keep == Keep::WorldPlacement) KeepPlaceUnder(parent);
  const Vector3 positionInParent = _local.Position;
  if (parent) {
    parent->AddChild(TakeOut());
  } else {
    MoveTo(*_scene);
  }
  // KeepPlaceUnder has found the right position in the new parent. But an object of the interface was moved again when
  // it got there, because its rectangle is placed anew in each parent.
  if (keep == Keep::WorldPlacement && _rectangle) SetLocalPosition(positionInParent);
}

void Object::MoveTo(Engine::Scene& scene) {
  if (IsDestroyed() || scene.IsDestroyed()) return;
  scene.Add(TakeOut());
  TellRearranged();
}

void Object::TellMoved() {
  _rectangle->MarkChanged();
}

// A component may add others to this object in OnRearranged, so the loop uses an index.
void Object::TellRearranged() {
  for (std::size_t i = 0; i < _components.size(); ++i) {
    Component& component = *_components[i];
    if (component._isCreated) Guard([&] { component.OnRearranged(); }, &component);
  }
}

std::size_t Object::SiblingIndex() const {
  return IndexOf(Siblings(), *this);
}

void Object::SetSiblingIndex(std::size_t index) {
  auto& siblings = Siblings();
  const std::size_t from = SiblingIndex();
  const std::size_t to = std::min(index, siblings.size() - 1);
  if (from == to) return;

  // The objects in between move by one place to fill the gap.
  const auto at = [&](std::size_t i) { return siblings.begin() + static_cast<std::ptrdiff_t>(i); };
  if (from < to) std::rotate(at(from), at(from + 1), at(to + 1));
  if (to < from) std::rotate(at(to), at(from), at(from + 1));
  TellRearranged();
}

Object& Object::AddChild(std::unique_ptr<Object> tree) {
  Object& child = *tree;
  child._parent = this;
  _children.push_back(std::move(tree));
  if (_scene) {
    child.TellRearranged();
    Object* const added = &child;
    _scene->InWorld().BeginWork({&added, 1}, *_scene);  // calls OnCreated and OnEnabled of the new components
  } else if (_isEnding) {
    // This object was destroyed already, and only its memory still exists.
    World::MarkTreeDestroyed(child);
  }
  return child;
}

Object* Object::FindChild(std::string_view path) const {
  // "Panel/Title" is the child "Title" of the child "Panel".
  const std::size_t slash = path.find('/');
  const auto found = std::ranges::find(_children, path.substr(0, slash), &Object::Name);
  if (found == _children.end()) return nullptr;
  return slash == path.npos ? found->get() : (*found)->FindChild(path.substr(slash + 1));
}

void Component::DeclareCommonFields(Framework::Fields<Component> fields) {
  fields("enabled", &Component::_isEnabled);
}

const std::string& Component::Name() const {
  return _owner->Name();
}

void Component::SetEnabled(bool isEnabled) {
  _isEnabled = isEnabled;
  if (_owner->_scene) _owner->_scene->InWorld().Refresh(*this);
}

// Takes a coroutine that has just been started, and keeps it until it ends or is stopped.
Routine Component::StartRoutine(Framework::Awaiter<> started) {
  if (!_routines) _routines = std::make_unique<Framework::Tasks>();
  const Framework::Awaiter<> routine = _routines->Own(std::move(started));

  // If the routine has ended with an error, GetResult throws this error, and Guard logs it.
  const auto logError = [self = Ref<Component>(this), routine] { Guard([&] { routine.GetResult(); }, self.Get()); };
  if (routine.IsCompleted()) {
    logError();
  } else {
    routine.OnCompleted(logError);
  }

  // The routine has already run until its first co_await. It is stopped there if the object is inactive, or if this
  // component has come to its end. All older routines were stopped before that.
  //
  // After Destroy, a component still works until OnDestroyed is called at the end of the frame. Only then is _isCreated
  // false, as it was before OnCreated.
  const bool hasEnded = IsDestroyed() && !_isCreated;
  if (!_owner->_isActiveInScene || hasEnded) StopAllRoutines();
  return Routine(routine);
}

Component& Object::Add(const Class& componentClass) {
  auto component = componentClass.MakeComponent();
  if (!component) {
    throw Framework::ArgumentError(componentClass.FullName() + " is not a component class that can be made.");
  }
  return Add(componentClass, std::move(component));
}

Component& Object::Add(const Class& componentClass, std::unique_ptr<Component> component) {
  Component& added = *component;
  added._owner = this;
  added._class = &componentClass;
  _components.push_back(std::move(component));
  if (_isEnding) added.MarkDestroyed();  // the object is being destroyed, so the component is too
  if (_scene) {
    Component* const one = &added;
    _scene->InWorld().BeginWork({&one, 1});  // calls OnCreated and, if it is active, OnEnabled
  }
  return added;
}

// Calls the function for each component of this type, first for those of this object. The search ends as soon as the
// function returns false, and then Visit returns false too.
bool Object::Visit(const std::type_info& type, Range range, Search search,
                   Framework::FunctionRef<bool(void*)> call) const {
  // Leaves out what was destroyed. But if this object was destroyed itself, its components may need each other in their
  // OnDestroyed, so they are found.
  const auto isHidden = [this](const Entity& entity) { return entity.IsDestroyed() && !IsDestroyed(); };

  for (std::size_t i = 0; i < _components.size(); ++i) {
    Component& component = *_components[i];
    if (isHidden(component)) continue;
    void* const found = component._class->Cast(dynamic_cast<void*>(&component), type);
    if (found && !call(found)) return false;
  }

  if (range == Range::Here) return true;
  if (range == Range::Parents) return !_parent || _parent->Visit(type, range, search, call);
  for (const auto& child : _children) {
    const bool isSkipped = search == Search::Active && !child->_isActive;
    if (isSkipped || isHidden(*child)) continue;
    if (!child->Visit(type, range, search, call)) return false;
  }
  return true;
}

Matrix Object::ToWorld() const {
  const Matrix local(_local);
  return _parent ? _parent->ToWorld() * local : local;
}

Rotation Object::Rotation() const {
  return _parent ? _parent->Rotation() * _local.Rotation : _local.Rotation;
}

void Object::SetPosition(const Vector3& position) {
  SetLocalPosition(_parent ? _parent->ToWorld().Inverse().Point(position) : position);
}

void Object::SetRotation(const Engine::Rotation& rotation) {
  SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}

// Changes the local placement, so that the object will stay where it is in the world when it gets this parent.
void Object::KeepPlaceUnder(const Object* parent) {
  const Matrix world = ToWorld();
  const Matrix inParent = parent ? parent->ToWorld().Inverse() * world : world;
  _local.Position = inParent.Origin;
  _local.Rotation = parent ? parent->Rotation().Inverse() * Rotation() : Rotation();

  // If one of the parents is stretched in one direction, the object may look slanted. No rotation and scale give the
  // same look under the new parent, so the object only keeps its size along each of its axes.
  const Engine::Rotation back = _local.Rotation.Inverse();
  _local.Scale = {(back * inParent.X).X, (back * inParent.Y).Y, (back * inParent.Z).Z};
}

}  // namespace Engine
