#pragma once

#include <string>

#include "Engine/Objects/Component.h"

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// Shows the icon of a counter in the Image on its object: "CounterImage": "supply". If a member of a screen's model
// holds the counter's id, write "CounterIDToImageSpriteViewBehaviour": "CounterId" instead, with the name of this
// member.
class CounterImage : public Engine::Component {
 public:
  const std::string& CounterId() const { return _counterId; }
  // Shows the icon of another counter. If the id is empty, the icon stays.
  void SetCounterId(std::string counterId);

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<CounterImage> fields);

 private:
  Framework::Awaiter<> LoadIcon();

  std::string _counterId;
  Engine::Ref<Engine::Image> _icon;
};

}  // namespace Zendrik::Game
