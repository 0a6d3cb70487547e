#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"
#include "Orvane.Local.Shared/Avatars/LocalAvatars.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarsService.h"

namespace Zendrik::Game {
namespace {

// Remembers whose picture the image of its object is to show.
class AvatarImage : public Engine::Component {
 public:
  Awaiter<> Show(Engine::Image& image, std::string id) {
    if (id == _id && image.Sprite()) co_return;
    _id = id;
    const int turn = ++_turn;
    const auto put = [&](const LoadedAvatar& loaded) {
      const bool isDue = turn == _turn && !image.IsDestroyed() && loaded.IsRight();
      if (isDue) image.SetSprite(loaded.AsRight());
      return isDue;
    };
    image.SetSprite(nullptr);
    for (double pause = FirstPauseSeconds; turn == _turn && !image.IsDestroyed(); pause *= 2) {
      AvatarsService* const avatars = AvatarsService::Current();
      if (!avatars || put(co_await avatars->Load(id))) co_return;
      if (!image.IsDestroyed() && !image.Sprite()) put(co_await avatars->Load(std::string(Shared::StandInAvatar(id))));
      if (id.empty()) co_return;
      co_await Engine::UnscaledSeconds(pause);
    }
  }

 private:
  static constexpr double FirstPauseSeconds = 5;

  std::string _id;
  int _turn = 0;
};

struct AvatarIDToImageSpriteViewBehaviour : DataBinding::WidgetBehaviour<std::string, Engine::Image> {
  void UpdateValue(const std::string& id) override { ShowAvatar(Widget(), id); }
};

const Engine::Register<AvatarImage, AvatarIDToImageSpriteViewBehaviour> classes;

}  // namespace

void ShowAvatar(Engine::Image& image, const std::string& avatarId) {
  auto* const shown = image.Owner().Find<AvatarImage>();
  Forget((shown ? *shown : image.Owner().Add<AvatarImage>()).Show(image, avatarId));
}

void PreloadAvatar(const std::string& avatarId) {
  if (AvatarsService* const avatars = AvatarsService::Current()) avatars->Preload(avatarId);
}

}  // namespace Zendrik::Game
