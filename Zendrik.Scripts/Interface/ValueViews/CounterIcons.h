#pragma once

#include <string>

#include "Engine/Objects/Component.h"

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// Shows the icon of a counter, such as energy or supplies, in the Image on the same object:
//
//   "CounterImage": "supply"
//
// To change from one counter to another, keep its id in a member of the screen's model. Here, this member is called
// CounterId:
//
//   "CounterIDToImageSpriteViewBehaviour": "CounterId"
class CounterImage : public Engine::Component {
 public:
  const std::string& CounterId() const { return _counterId; }
  // If the id is empty, the icon stays.
  void SetCounterId(std::string counterId);

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<CounterImage> fields);

 private:
  Framework::Awaiter<> LoadIcon();

  std::string _counterId;
  Engine::Ref<Engine::Image> _icon;
};

}  // namespace Zendrik::Game
