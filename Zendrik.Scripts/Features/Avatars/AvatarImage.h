#pragma once

#include <string>

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// Shows a player's picture. The image is empty while that loads, and a later call wins over an earlier one. For what
// can't be loaded it stays empty, or shows a random local avatar.
//
// The template "AvatarFrame" has such an image, "Avatar". In a bound view that object names the member with the id:
//   "parts": { "Avatar": { "name": "Picture", "AvatarIDToImageSpriteViewBehaviour": "AvatarId" } }
void ShowAvatar(Engine::Image& image, const std::string& avatarId, bool useRandomAsFallback = false);

// While something else loads, so that the picture is there with its screen.
void PreloadAvatar(const std::string& avatarId);

}  // namespace Zendrik::Game
