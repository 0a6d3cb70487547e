#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"

#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarsService.h"

namespace Zendrik::Game {
namespace {

// Remembers whose picture the image of its object is to show.
class AvatarImage : public Engine::Component {
 public:
  Awaiter<> Show(Engine::Image& image, std::string id, bool useRandomAsFallback) {
    if (id == _id && image.Sprite()) co_return;
    _id = id;
    image.SetSprite(nullptr);
    AvatarsService* const avatars = AvatarsService::Current();
    if (!avatars) co_return;
    const LoadedAvatar loaded = co_await avatars->Load(id, useRandomAsFallback);
    if (!image.IsDestroyed() && id == _id && loaded.IsRight()) image.SetSprite(loaded.AsRight());
  }

 private:
  std::string _id;
};

struct AvatarIDToImageSpriteViewBehaviour : DataBinding::WidgetBehaviour<std::string, Engine::Image> {
  bool UseRandomAsFallback = false;

  void UpdateValue(const std::string& id) override { ShowAvatar(Widget(), id, UseRandomAsFallback); }

  using Self = AvatarIDToImageSpriteViewBehaviour;
  static constexpr Framework::MembersAfter<WithWidget, &Self::UseRandomAsFallback> DeclareFields{};
};

const Engine::Register<AvatarImage, AvatarIDToImageSpriteViewBehaviour> classes;

}  // namespace

void ShowAvatar(Engine::Image& image, const std::string& avatarId, bool useRandomAsFallback) {
  auto* const shown = image.Owner().Find<AvatarImage>();
  Forget((shown ? *shown : image.Owner().Add<AvatarImage>()).Show(image, avatarId, useRandomAsFallback));
}

void PreloadAvatar(const std::string& avatarId) {
  if (AvatarsService* const avatars = AvatarsService::Current()) avatars->Preload(avatarId);
}

}  // namespace Zendrik::Game
