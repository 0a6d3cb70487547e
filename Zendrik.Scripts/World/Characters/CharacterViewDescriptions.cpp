/*
 * Supplies the empty body part for a gender, and checks the lengths of the style lists in
 * OnLoaded. A wrong length is logged as an error, and the list itself stays unchanged.
 */
#include "Zendrik.Scripts/World/Characters/CharacterViewDescriptions.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CharacterBodyPartResourcesAsset, CharacterStyleViewDescription, SkinViewDescription,
                       BackpackSkinViewDescription>
    classes;

}  // namespace

CharacterBodyPartResourcesAsset* CharacterStyleViewDescription::EmptyPartAsset(GenderType gender) const {
  switch (gender) {
    case GenderType::Male:
      return MaleEmptyPartAsset.Get();
    case GenderType::Female:
      return FemaleEmptyPartAsset.Get();
  }
  // Reached if `gender` holds a number other than Male or Female, which C++ allows after a cast
  // from an integer.
  throw Framework::ArgumentRangeError(fmt::format("gender: {}", static_cast<int>(gender)));
}

// By the rules of the game, a player can choose from 8 beards, 12 haircuts and so on.
void CharacterStyleViewDescription::OnLoaded() {
  const auto expect = [this](std::size_t expected, std::size_t count, std::string_view list, std::string_view setting) {
    if (count == expected) return;
    // A setting such as BeardsCount holds the index of the last beard: 7 for 8 beards.
    const auto lastIndex = static_cast<std::ptrdiff_t>(count) - 1;
    // For 10 beards this reports 9. An empty list gives -1, because the size is made signed before
    // 1 is subtracted.
    Engine::Logger::LogError(fmt::format("{0} count is not valid. Update {1} to value {2}", list, setting, lastIndex),
                             this);
  };
  expect(8, BeardStyleData.size(), "BeardStyleData", "CustomizationDescription.BeardsCount");
  // Both genders share HairstylesCount, so a new haircut for one needs a counterpart in the other
  // list.
  expect(12, MaleHairStyleData.size(), "MaleHairStyleData", "CustomizationDescription.HairstylesCount");
  expect(12, FemaleHairStyleData.size(), "FemaleHairStyleData", "CustomizationDescription.HairstylesCount");
  expect(3, SkinColors.size(), "SkinColors", "CustomizationDescription.SkinColorsCount");
  expect(6, HaircutColors.size(), "HaircutColors", "CustomizationDescription.HairColorsCount");
}

}  // namespace Zendrik::Game
