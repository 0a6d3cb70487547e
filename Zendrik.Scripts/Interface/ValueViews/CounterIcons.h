#pragma once

#include <string>

#include "Engine/Objects/Component.h"

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// Shows the icon of a counter in the image of its object: "CounterImage": "supply". A bound view has the behaviour
// CounterIDToImageSpriteViewBehaviour for that, which names the member that holds the id.
class CounterImage : public Engine::Component {
 public:
  const std::string& CounterId() const { return _counterId; }
  // An empty id leaves the sprite as it is.
  void SetCounterId(std::string counterId);

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<CounterImage> fields);

 private:
  Framework::Awaiter<> LoadIcon();

  std::string _counterId;
  Engine::Ref<Engine::Image> _icon;
};

}  // namespace Zendrik::Game
