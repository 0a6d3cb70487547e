#pragma once

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Tools/Collections/Collections.h"
#include "Orvane.Tools/Controllers/Controllers.h"
#include "Orvane.Tools/Reactive/Property.h"

// Controllers whose children follow a model.
namespace Tools {

// Controllers by key, switched in the order of their places: a new one takes the place that was freed last.
template <class K>
class DictionaryControllersCollection {
 public:
  // Activates the controller.
  void Add(K key, std::unique_ptr<IController> controller) { Create(std::move(key), std::move(controller)).Activate(); }
  // Takes the controller without activating it.
  IController& Create(K key, std::unique_ptr<IController> controller) {
    if (Find(key) != _controllers.end()) throw Framework::DuplicateKeyError();
    if (_freed.empty()) return *_controllers.emplace_back(std::move(key), std::move(controller)).second;
    auto& place = _controllers[_freed.back()];
    _freed.pop_back();
    place = {std::move(key), std::move(controller)};
    return *place.second;
  }
  // Deactivates the controller and drops it.
  void Remove(const K& key) {
    const auto found = Find(key);
    if (found == _controllers.end()) throw Framework::KeyNotFoundError();
    found->second->Deactivate();
    const std::unique_ptr<IController> dropped = Take(key);
  }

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
  // Drops the controllers without deactivating them.
  void Clear() {
    _freed.clear();
    const auto dropped = std::exchange(_controllers, {});
  }

 private:
  auto Find(const K& key) {
    return std::ranges::find_if(_controllers, [&key](const auto& entry) { return entry.second && entry.first == key; });
  }
  std::unique_ptr<IController> Take(const K& key) {
    const auto found = Find(key);
    if (found == _controllers.end()) return nullptr;
    _freed.push_back(found - _controllers.begin());
    return std::move(found->second);
  }

  std::vector<std::pair<K, std::unique_ptr<IController>>> _controllers;  // a freed place has none
  std::vector<std::size_t> _freed;
};

// One controller for each element of a collection.
template <class T>
class DictionaryGroupController : public IController {
 public:
  explicit DictionaryGroupController(const ICollectionUnitModels<T>& models) : _models(models) {}

  void Activate() override {
    _added = _models.Added.OnCall.Listen(Framework::On<&DictionaryGroupController::OnAdded>(this));
    _removed = _models.Removed.OnCall.Listen(Framework::On<&DictionaryGroupController::OnRemoved>(this));
    for (std::size_t i = 0; i < _models.Count(); ++i) {
      const T model = _models[i];
      _controllers.Create(model, CreateController(model, false));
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
  // isNew: the element came while the group was active.
  virtual std::unique_ptr<IController> CreateController(const T& model, bool isNew) = 0;

 private:
  void OnAdded(const T& model) { _controllers.Add(model, CreateController(model, true)); }
  void OnRemoved(const T& model) { _controllers.Remove(model); }

  const ICollectionUnitModels<T>& _models;
  DictionaryControllersCollection<T> _controllers;
  Framework::Subscription _added;
  Framework::Subscription _removed;
};

// One controller while a property holds an expected value, made anew on each change.
template <class T>
class FieldController : public IController {
 public:
  explicit FieldController(const Property<T>& property) : _property(property) {}

  void Activate() override {
    _changed = _property.Changed.Listen(Framework::On<&FieldController::OnChanged>(this));
    Start(_property.Value());
  }
  void Deactivate() override {
    _changed = {};  // first, for the child may change the property on its way out
    Stop();
  }

 protected:
  virtual std::unique_ptr<IController> CreateController(const T& value) = 0;
  virtual bool IsExpectedValue(const T& value) const = 0;

 private:
  void OnChanged(const T&, const T& value) {
    Stop();
    if (!_controller) Start(value);  // unless the child changed the property on its way out
  }
  void Start(const T& value) {
    if (!IsExpectedValue(value)) return;
    // Held to the end of the call, for the child may change the property and so be replaced.
    const std::shared_ptr<IController> controller = _controller = CreateController(value);
    controller->Activate();
  }
  void Stop() {
    if (const std::shared_ptr<IController> controller = std::move(_controller)) controller->Deactivate();
  }

  const Property<T>& _property;
  std::shared_ptr<IController> _controller;
  Framework::Subscription _changed;
};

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
