#pragma once

#include <string>

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// The image is empty until the picture has been loaded. If it can't be loaded, `useRandomAsFallback` shows one of the
// game's own avatars instead. If ShowAvatar is called again for the same image, only the last call counts.
//
// The template "AvatarFrame" has an image for this, "Avatar". In a bound view, name the member of the model that has
// the id of the picture:
//   "parts": { "Avatar": { "name": "Picture", "AvatarIDToImageSpriteViewBehaviour": "AvatarId" } }
void ShowAvatar(Engine::Image& image, const std::string& avatarId, bool useRandomAsFallback = false);

void PreloadAvatar(const std::string& avatarId);

}  // namespace Zendrik::Game
