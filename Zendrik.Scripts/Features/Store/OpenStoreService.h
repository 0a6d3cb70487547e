#pragma once

namespace Zendrik::Game {

// A service of the session.
class IOpenStoreService {
 public:
  // Nothing happens while the store is locked.
  virtual void OpenStore() = 0;

 protected:
  ~IOpenStoreService() = default;
};

}  // namespace Zendrik::Game
