/*
 * Holds the names of animator parameters as constants, so that a misspelt name in code that uses
 * them stops the build instead of reaching an animator as a wrong string.
 */
#pragma once

#include <string_view>

// For the animators of the character and of enemies.
namespace Zendrik::Game::AnimatorParameters {

// The compiler checks the constant's name but not its text, so a change to the text alone still
// builds. The views point to literals, which live as long as the program.
inline constexpr std::string_view Move = "Move";
inline constexpr std::string_view Attack = "Attack";
inline constexpr std::string_view AttackIndex = "AttackIndex";
inline constexpr std::string_view LeftHandWeightIK = "LeftHandWeightIK";
inline constexpr std::string_view ActionIndex = "ActionIndex";
inline constexpr std::string_view ActionTrigger = "ActionTrigger";
inline constexpr std::string_view PreparingAttack = "PreparingAttack";
inline constexpr std::string_view DirectionHit = "DirectionHit";
inline constexpr std::string_view HitReaction = "HitReaction";
inline constexpr std::string_view ArmIK = "ArmIK";
inline constexpr std::string_view HitSpeed = "HitSpeed";
inline constexpr std::string_view MoveBlend = "MoveBlend";
inline constexpr std::string_view RandomAttackIndex = "RandomAttackIndex";
inline constexpr std::string_view SpecialAppearance = "SpecialAppearance";

}  // namespace Zendrik::Game::AnimatorParameters
