/*
 * Pairs five body parts with the equipment ids they are dressed from; Mask, Haircut and Beard have
 * no pair, so a search must allow for a miss.
 */
#pragma once

#include <string_view>
#include <utility>

namespace Zendrik::Shared {

enum class BodyPartType { Head, Mask, Torso, Legs, Feet, Backpack, Haircut, Beard };

inline constexpr std::pair<BodyPartType, std::string_view> BodyPartMap[] = {
    {BodyPartType::Backpack, "equipment_backpack"}, {BodyPartType::Head, "equipment_hat"},
    {BodyPartType::Torso, "equipment_torso"},       {BodyPartType::Legs, "equipment_legs"},
    {BodyPartType::Feet, "equipment_boots"},
};

}  // namespace Zendrik::Shared
