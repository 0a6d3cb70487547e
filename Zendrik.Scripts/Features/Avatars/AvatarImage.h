#pragma once

#include <string>

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// Shows a player's picture. The image is empty until the picture has been loaded. If it can't be loaded, the image
// stays empty, or shows one of the game's own avatars if `useRandomAsFallback` is true. If ShowAvatar is called again
// for the same image, only the last call counts.
//
// The template "AvatarFrame" has an image for this, "Avatar". In a bound view, name the member of the model that has
// the id of the picture:
//   "parts": { "Avatar": { "name": "Picture", "AvatarIDToImageSpriteViewBehaviour": "AvatarId" } }
void ShowAvatar(Engine::Image& image, const std::string& avatarId, bool useRandomAsFallback = false);

// Begins to load a picture, so that it is there when a screen shows it later.
void PreloadAvatar(const std::string& avatarId);

}  // namespace Zendrik::Game
