#pragma once

#include <array>
#include <string_view>

namespace Zendrik::Shared {

namespace ChanceCardsHelper {

// All chance cards: first 16 without a question, then 11 with one, then 6 with several picks. The configuration refers
// to a card by its position in this list, counted from 0, so the order must not change.
inline constexpr std::array<std::string_view, 33> ALL_CARDS = {
    "chance_card_stash",
    "chance_card_tent",
    "chance_card_skirmish",
    "chance_card_luck",
    "chance_card_bike",
    "chance_card_corpse",
    "chance_card_break",
    "chance_card_dessert",
    "chance_card_water",
    "chance_card_convoy",
    "chance_card_bbq",
    "chance_card_footprints",
    "chance_card_guest",
    "chance_card_hole",
    "chance_card_injury",
    "chance_card_overload",
    "chance_card_moral_choice_abandoned_car",
    "chance_card_moral_choice_trees",
    "chance_card_moral_choice_ light",  // the blank belongs to the id, for the server has it too
    "chance_card_moral_choice_abandoned_base",
    "chance_card_moral_choice_backpack",
    "chance_card_moral_choice_truck",
    "chance_card_moral_choice_corpse",
    "chance_card_moral_choice_cache",
    "chance_card_moral_choice_disappeared",
    "chance_card_moral_choice_signal",
    "chance_card_moral_choice_death",
    "cumulative_choice_chance_card_camp",
    "cumulative_choice_chance_card_convoy",
    "cumulative_choice_chance_card_roadblock",
    "cumulative_choice_chance_card_trailer",
    "cumulative_choice_chance_card_gas_station",
    "cumulative_choice_chance_card_dugout",
};

}  // namespace ChanceCardsHelper

}  // namespace Zendrik::Shared
