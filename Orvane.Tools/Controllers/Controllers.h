#pragma once

#include <memory>
#include <vector>

namespace Tools {

// Behaviour that is switched on and off as a whole. What it does while it is active may end it: an operation that leads
// to the destruction of its own controller does nothing afterwards.
class IController {
 public:
  virtual ~IController() = default;
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;
};

using Controllers = std::vector<std::unique_ptr<IController>>;

// MakeControllers(std::make_unique<ClickController>(view), std::make_unique<SoundController>(view))
template <class... T>
Controllers MakeControllers(std::unique_ptr<T>... controllers) {
  Controllers made;
  made.reserve(sizeof...(T));
  (made.push_back(std::move(controllers)), ...);
  return made;
}

// Controllers that are switched together, always in the order in which they came.
class ControllersCollection final : public IController {
 public:
  // Takes controllers into an empty collection; they are not activated yet.
  void Create(Controllers controllers);
  void Activate() override;
  void Deactivate() override;
  // Drops the controllers without deactivating them. Not possible while they are being activated.
  void Clear();

 private:
  Controllers _controllers;
  bool _isActivating = false;
};

// A controller that consists of others, made anew for each activation.
class ControllersGroupController : public IController {
 public:
  void Activate() override;
  void Deactivate() override;

 protected:
  virtual Controllers CreateControllers() = 0;

 private:
  ControllersCollection _controllers;
};

}  // namespace Tools
