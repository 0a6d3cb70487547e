/*
 * Translates a category and a name into the key of a sound, by searching one constant table from
 * top to bottom. The other functions list or check what the table contains, so a new row is all
 * that a new sound needs here. All returned views point to string literals and stay valid for the
 * whole run.
 */
#include "Zendrik.Scripts/Common/Audio/AudioUiConst.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Log/Logger.h"

namespace Zendrik::Game::AudioUiConst {
namespace {

// Serves both the table and the fallback of GetSoundId, so a change here also changes what unknown
// names sound like.
constexpr std::string_view MainClick = "sound_click";

// JSON files use the category and the name, and code uses the key.
struct UiSound {
  std::string_view Category, Name, Key;
};

// Keep the rows of a category together, because GetSoundGroups compares a row only with the
// category it added last. A "shop" row below "pvp" would make it return "shop" twice. Several rows
// may share a key, but a category and name should occur once, since the first match wins.
constexpr UiSound UiSounds[] = {
    {"basics_buttons", "main", MainClick},
    {"basics_buttons", "close", "sound_close"},
    {"basics_buttons", "info", "sound_info"},
    {"basics_buttons", "tab", "sound_tab"},
    {"basics_buttons", "go", "sound_go"},
    {"basics_buttons", "map", MainClick},
    {"collections", "open", "sound_info"},
    {"collections", "main_click", MainClick},
    {"collections", "tab", "sound_tab"},
    {"collections", "open_window", "sound_info"},
    {"collections", "close_window", "sound_confirm"},
    {"collections", "card_swipe", "sound_swish"},
    {"collections", "card_open", "sound_card_open"},
    {"collections", "card_close", "sound_card_close"},
    {"shelter", "main_click", MainClick},
    {"shelter", "open", "sound_tab"},
    {"inventory", "open", "sound_open"},
    {"inventory", "main_click", MainClick},
    {"inventory", "craft_click", "sound_hammer"},
    {"inventory", "equip_click", "sound_equip"},
    {"inventory", "recycle_click", "sound_break"},
    {"inventory", "costume_click", "sound_costume"},
    {"inventory", "costume_tab_click", "sound_tick"},
    {"friends", "open", "sound_page"},
    {"friends", "main_click", MainClick},
    {"settings", "confirm", "sound_confirm"},
    {"settings", "tab", "sound_open"},
    {"shop", "tab", "sound_page"},
    {"shop", "buy", "sound_coin"},
    {"pvp", "choice", "sound_choice"},
    {"heist", "tile", "sound_pop"},
    {"bottom_panel", "inventory_open", "sound_bag_open"},
    {"bottom_panel", "inventory_close", "sound_bag_close"},
    {"bottom_panel", "builder_open", "sound_knock"},
    {"bottom_panel", "daily_open", "sound_chime"},
    {"bottom_panel", "friends_open", "sound_hello"},
    {"bottom_panel", "collection_open", "sound_popup"},
    {"bottom_panel", "card_collection_open", "sound_shuffle"},
};

}  // namespace

// Both parts must match exactly, including their case. "shop" with "sell" gives "sound_click"
// without a warning, while "Shop" with "buy" gives the same key and logs one.
std::string_view GetSoundId(std::string_view category, std::string_view name) {
  for (const UiSound& sound : UiSounds) {
    if (sound.Category == category && sound.Name == name) return sound.Key;
  }

  // An unknown name is allowed, and means an ordinary click. Only an unknown category is logged.
  if (!ContainsSoundGroup(category))
    Engine::Logger::LogWarning(fmt::format("Sound ui category {} don`t exist", category));
  return MainClick;
}

std::vector<std::string_view> GetSoundGroups() {
  std::vector<std::string_view> categories;
  for (const UiSound& sound : UiSounds) {
    // In the table, all sounds of a category follow each other.
    const bool isNew = categories.empty() || categories.back() != sound.Category;
    // The first row adds "basics_buttons", the next five are skipped, and then "collections" is
    // added.
    if (isNew) categories.push_back(sound.Category);
  }
  return categories;
}

bool ContainsSoundGroup(std::string_view category) {
  return std::ranges::count(UiSounds, category, &UiSound::Category) > 0;
}

// These are names, not keys: each must go through GetSoundId with the same category to get a key.
// For "shelter" the result is "main_click" and "open", and for an unknown category it is empty.
std::vector<std::string_view> GetSoundGroupKeys(std::string_view category) {
  std::vector<std::string_view> names;
  for (const UiSound& sound : UiSounds) {
    if (sound.Category == category) names.push_back(sound.Name);
  }
  return names;
}

}  // namespace Zendrik::Game::AudioUiConst
