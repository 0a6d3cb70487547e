#pragma once

#include <string_view>
#include <vector>

// Buttons and tweens name their sounds by a category and a name within it: "bottom_panel" and "daily_open".
namespace Zendrik::Game::AudioUiConst {

// The sound's key. What is unknown is the main click; an unknown category is warned of.
std::string_view GetSoundId(std::string_view category, std::string_view name);

std::vector<std::string_view> GetSoundGroups();
bool ContainsSoundGroup(std::string_view category);
// Empty for what is no category.
std::vector<std::string_view> GetSoundGroupKeys(std::string_view category);

}  // namespace Zendrik::Game::AudioUiConst
