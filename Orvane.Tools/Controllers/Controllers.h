#pragma once

#include <memory>
#include <vector>

namespace Tools {

// Something that a part of the game does while it is switched on, such as showing a dialog. Activate switches it on,
// and Deactivate off.
//
// What a controller does may lead to its own destruction: closing the dialog may end the part of the game that shows
// it. So a controller does nothing more after such a call.
class IController {
 public:
  virtual ~IController() = default;
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;
};

using Controllers = std::vector<std::unique_ptr<IController>>;

template <class... T>
Controllers MakeControllers(std::unique_ptr<T>... controllers) {
  Controllers made;
  made.reserve(sizeof...(T));
  (made.push_back(std::move(controllers)), ...);
  return made;
}

// Activates and deactivates several controllers together, always in the order of the list.
class ControllersCollection final : public IController {
 public:
  // Takes the controllers, but doesn't activate them yet. The collection must be empty.
  void Create(Controllers controllers);
  void Activate() override;
  void Deactivate() override;
  // Destroys the controllers without deactivating them. Throws an error while they are being activated.
  void Clear();

 private:
  Controllers _controllers;
  bool _isActivating = false;
};

// Makes new controllers each time it is activated.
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
