#pragma once

#include <string_view>
#include <vector>

// The sounds of buttons and tweens. JSON files name such a sound by a category and a name, such as "bottom_panel" and
// "daily_open".
namespace Zendrik::Game::AudioUiConst {

// Returns the key of the sound, or that of an ordinary click if the name is unknown.
std::string_view GetSoundId(std::string_view category, std::string_view name);

// Returns all categories.
std::vector<std::string_view> GetSoundGroups();
bool ContainsSoundGroup(std::string_view category);
// Returns the category's names.
std::vector<std::string_view> GetSoundGroupKeys(std::string_view category);

}  // namespace Zendrik::Game::AudioUiConst
