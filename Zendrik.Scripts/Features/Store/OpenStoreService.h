#pragma once

namespace Zendrik::Game {

// Opens the store's screen.
class IOpenStoreService {
 public:
  // Opens the store. Does nothing while it is locked.
  virtual void OpenStore() = 0;

 protected:
  ~IOpenStoreService() = default;
};

}  // namespace Zendrik::Game
