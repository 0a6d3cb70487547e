#pragma once

namespace Zendrik::Game {

class IOpenStoreService {
 public:
  // Does nothing while the store is locked.
  virtual void OpenStore() = 0;

 protected:
  ~IOpenStoreService() = default;
};

}  // namespace Zendrik::Game
