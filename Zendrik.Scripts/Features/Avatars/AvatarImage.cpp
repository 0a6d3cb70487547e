#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"

#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarsService.h"

namespace Zendrik::Game {
namespace {

// Remembers which picture an image has to show.
class AvatarImage : public Engine::Component {
 public:
  Awaiter<> Show(Engine::Image& image, std::string id, bool useRandomAsFallback) {
    const bool isShown = id == _id && image.Sprite();
    if (isShown) co_return;
    _id = id;
    image.SetSprite(nullptr);
    AvatarsService* const avatars = AvatarsService::Current();
    if (!avatars) co_return;

    // While the picture was loading, the image may have been destroyed, or may have to show another picture now.
    const LoadedAvatar loaded = co_await avatars->Load(id, useRandomAsFallback);
    if (!image.IsDestroyed() && id == _id && loaded.IsRight()) image.SetSprite(loaded.AsRight());
  }

 private:
  std::string _id;  // the picture that was asked for last
};

// For an image of a bound view, whose model has the id of the picture.
struct AvatarIDToImageSpriteViewBehaviour : DataBinding::WidgetBehaviour<std::string, Engine::Image> {
  bool UseRandomAsFallback = false;

  void UpdateValue(const std::string& id) override { ShowAvatar(Widget(), id, UseRandomAsFallback); }

  using Self = AvatarIDToImageSpriteViewBehaviour;
  static constexpr Framework::MembersAfter<WithWidget, &Self::UseRandomAsFallback> DeclareFields{};
};

const Engine::Register<AvatarImage, AvatarIDToImageSpriteViewBehaviour> classes;

}  // namespace

void ShowAvatar(Engine::Image& image, const std::string& avatarId, bool useRandomAsFallback) {
  AvatarImage* shown = image.Owner().Find<AvatarImage>();
  if (!shown) shown = &image.Owner().Add<AvatarImage>();
  Forget(shown->Show(image, avatarId, useRandomAsFallback));
}

void PreloadAvatar(const std::string& avatarId) {
  AvatarsService* const avatars = AvatarsService::Current();
  if (avatars) avatars->Preload(avatarId);
}

}  // namespace Zendrik::Game
