#pragma once

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Tools/Collections/Collections.h"
#include "Orvane.Tools/Controllers/Controllers.h"
#include "Orvane.Tools/Reactive/Property.h"

// Controllers that switch others on and off as a model changes: one for each element of a collection, or one while a
// property has a certain value.
namespace Tools {

// Controllers that are found by a key. Each one has a place in a list, and they are switched on and off in the order of
// this list. A removed controller leaves an empty place. The next new controller gets the place that became empty last.
template <class K>
class DictionaryControllersCollection {
 public:
  void Add(K key, std::unique_ptr<IController> controller) { Create(std::move(key), std::move(controller)).Activate(); }
  // Doesn't activate the controller.
  IController& Create(K key, std::unique_ptr<IController> controller) {
    if (Find(key) != _controllers.end()) throw Framework::DuplicateKeyError();
    const bool hasEmptyPlace = !_freed.empty();
    if (!hasEmptyPlace) return *_controllers.emplace_back(std::move(key), std::move(controller)).second;
    auto& place = _controllers[_freed.back()];
    _freed.pop_back();
    place = {std::move(key), std::move(controller)};
    return *place.second;
  }
  void Remove(const K& key) {
    const auto found = Find(key);
    if (found == _controllers.end()) throw Framework::KeyNotFoundError();
    found->second->Deactivate();
    const std::unique_ptr<IController> dropped = Take(key);  // searched again: Deactivate may have changed the places
  }

  // Activate and Deactivate go by the index, because a controller may add or remove others meanwhile.
  void Activate() {
    for (std::size_t i = 0; i < _controllers.size(); ++i) {
      if (_controllers[i].second) _controllers[i].second->Activate();
    }
  }
  void Deactivate() {
    for (std::size_t i = 0; i < _controllers.size(); ++i) {
      if (_controllers[i].second) _controllers[i].second->Deactivate();
    }
  }
  // Destroys all controllers without deactivating them.
  void Clear() {
    _freed.clear();
    const auto dropped = std::exchange(_controllers, {});
  }

 private:
  auto Find(const K& key) {
    return std::ranges::find_if(_controllers, [&key](const auto& entry) { return entry.second && entry.first == key; });
  }
  // The place of the controller in the list stays empty.
  std::unique_ptr<IController> Take(const K& key) {
    const auto found = Find(key);
    if (found == _controllers.end()) return nullptr;
    _freed.push_back(found - _controllers.begin());
    return std::move(found->second);
  }

  std::vector<std::pair<K, std::unique_ptr<IController>>> _controllers;  // null in an empty place
  std::vector<std::size_t> _freed;                                       // the empty places
};

// While this controller is active, it keeps one other controller active for each element of a collection.
template <class T>
class DictionaryGroupController : public IController {
 public:
  explicit DictionaryGroupController(const ICollectionUnitModels<T>& models) : _models(models) {}

  void Activate() override {
    _added = _models.Added.OnCall.Listen(Framework::On<&DictionaryGroupController::OnAdded>(this));
    _removed = _models.Removed.OnCall.Listen(Framework::On<&DictionaryGroupController::OnRemoved>(this));
    for (std::size_t i = 0; i < _models.Count(); ++i) {
      const T model = _models[i];
      _controllers.Create(model, CreateController(model, /*isNew=*/false));
    }
    _controllers.Activate();
  }
  void Deactivate() override {
    _added = {};
    _removed = {};
    _controllers.Deactivate();
    _controllers.Clear();
  }

 protected:
  // `isNew` is true if the element was added while this controller was active.
  virtual std::unique_ptr<IController> CreateController(const T& model, bool isNew) = 0;

 private:
  void OnAdded(const T& model) { _controllers.Add(model, CreateController(model, /*isNew=*/true)); }
  void OnRemoved(const T& model) { _controllers.Remove(model); }

  const ICollectionUnitModels<T>& _models;
  DictionaryControllersCollection<T> _controllers;
  Framework::Subscription _added;
  Framework::Subscription _removed;
};

// While this controller is active and a property has an expected value, it keeps another controller active for that
// value. If the property changes to another expected value, a new controller replaces it.
template <class T>
class FieldController : public IController {
 public:
  explicit FieldController(const Property<T>& property) : _property(property) {}

  void Activate() override {
    _changed = _property.Changed.Listen(Framework::On<&FieldController::OnChanged>(this));
    Start(_property.Value());
  }
  void Deactivate() override {
    _changed = {};  // first, for the controller may change the property when it is deactivated
    Stop();
  }

 protected:
  virtual std::unique_ptr<IController> CreateController(const T& value) = 0;
  virtual bool IsExpectedValue(const T& value) const = 0;

 private:
  void OnChanged(const T&, const T& value) {
    Stop();
    // Stop has deactivated the old controller, and this may have changed the property once more. Then OnChanged was
    // also called for that change, and has already started a new controller.
    if (!_controller) Start(value);
  }
  void Start(const T& value) {
    if (!IsExpectedValue(value)) return;
    _controller = CreateController(value);
    // Activate may change the property, and then another controller replaces this one. `controller` keeps this one in
    // memory until Activate is over.
    const std::shared_ptr<IController> controller = _controller;
    controller->Activate();
  }
  void Stop() {
    const std::shared_ptr<IController> controller = std::move(_controller);
    if (controller) controller->Deactivate();
  }

  const Property<T>& _property;
  std::shared_ptr<IController> _controller;
  Framework::Subscription _changed;
};

// A FieldController for one certain value.
template <class T>
class FieldValueController : public FieldController<T> {
 public:
  FieldValueController(const Property<T>& property, T value) : FieldController<T>(property), _value(std::move(value)) {}

 protected:
  bool IsExpectedValue(const T& value) const override { return AreEqual(value, _value); }

 private:
  T _value;
};

}  // namespace Tools
