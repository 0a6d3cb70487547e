#pragma once

#include <array>
#include <string_view>

// Ids that the client's code uses directly. The configuration may lack some bases, some looks of the character, and the
// offers for the mine. It must have all others.
namespace Zendrik::Shared::Consts {

namespace Actions {

// The actions of the buttons on the customization screen, in the order of the buttons.
inline constexpr std::array<std::string_view, 3> CHANGE_SKIN_COLOR = {
    "change_skin_color_white", "change_skin_color_grey", "change_skin_color_brown"};
inline constexpr std::array<std::string_view, 6> CHANGE_HAIR_COLOR = {
    "change_hair_color_dark",        "change_hair_color_blonde", "change_hair_color_dark_blond",
    "change_hair_color_light_brown", "change_hair_color_red",    "change_hair_color_grey"};
inline constexpr std::array<std::string_view, 8> CHANGE_BEARD_STYLE = {
    "shave_beard",          "change_beard_style_1", "change_beard_style_2", "change_beard_style_3",
    "change_beard_style_4", "change_beard_style_5", "change_beard_style_6", "change_beard_style_7"};
inline constexpr std::array<std::string_view, 12> CHANGE_HAIR_STYLE = {
    "change_hair_style_0", "change_hair_style_1", "change_hair_style_2",  "change_hair_style_3",
    "change_hair_style_4", "change_hair_style_5", "change_hair_style_6",  "change_hair_style_7",
    "change_hair_style_8", "change_hair_style_9", "change_hair_style_10", "change_hair_style_11"};
inline constexpr std::string_view CHANGE_GENDER = "change_gender";

inline constexpr std::string_view RETURN_TUTORIAL_TILE_WEIGHTS = "return_tutorial_tile_weights";

// Chests are numbered from 0 to 3. A lower number counts as 0, and a higher one as 3.
std::string_view GetRepairAction(int chestNumber);

}  // namespace Actions

namespace Builders {

// Bases that the configuration doesn't have yet are ruins on the map.
inline constexpr std::array<std::string_view, 20> BUILDERS = {
    "BUILDER_BASE_1",  "BUILDER_BASE_2",  "BUILDER_BASE_3",  "BUILDER_BASE_4",  "BUILDER_BASE_5",
    "BUILDER_BASE_6",  "BUILDER_BASE_7",  "BUILDER_BASE_8",  "BUILDER_BASE_9",  "BUILDER_BASE_10",
    "BUILDER_BASE_11", "BUILDER_BASE_12", "BUILDER_BASE_13", "BUILDER_BASE_14", "BUILDER_BASE_15",
    "BUILDER_BASE_16", "BUILDER_BASE_17", "BUILDER_BASE_18", "BUILDER_BASE_19", "BUILDER_BASE_20"};

}  // namespace Builders

namespace ItemTypesCustomize {

// The pieces of equipment that the character wears as clothes: all except the weapon.
inline constexpr std::array<std::string_view, 5> CustomizeItemTypes = {
    "equipment_hat", "equipment_torso", "equipment_legs", "equipment_boots", "equipment_backpack"};

}  // namespace ItemTypesCustomize

namespace Offers {

// Offers of what the mine digs in several hours. The client shows the first one whose requirement is met.
inline constexpr std::array<std::string_view, 3> AFK_SKIP_OFFERS = {"afk_skip_offer_0", "afk_skip_offer_1",
                                                                    "afk_skip_offer_2"};

}  // namespace Offers

}  // namespace Zendrik::Shared::Consts
