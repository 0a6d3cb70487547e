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

// Returns the look of a part that shows nothing, such as the back without a backpack.
CharacterBodyPartResourcesAsset* CharacterStyleViewDescription::EmptyPartAsset(GenderType gender) const {
  switch (gender) {
    case GenderType::Male:
      return MaleEmptyPartAsset.Get();
    case GenderType::Female:
      return FemaleEmptyPartAsset.Get();
  }
  throw Framework::ArgumentRangeError(fmt::format("gender: {}", static_cast<int>(gender)));
}

// Called when this record has been loaded. Logs an error for each list that has more or fewer entries than the rules
// let the player choose from. The player's choice is stored as an index, which can be 0 to 7 for the 8 beards, for
// example.
void CharacterStyleViewDescription::OnLoaded() {
  const auto expect = [this](std::size_t expected, std::size_t count, std::string_view list, std::string_view rule) {
    if (count == expected) return;
    // The error names the limit of the rules that doesn't fit (`rule`), and the highest index that this list has.
    const auto highestIndex = static_cast<std::ptrdiff_t>(count) - 1;
    Engine::Logger::LogError(fmt::format("{0} count is not valid. Update {1} to value {2}", list, rule, highestIndex),
                             this);
  };
  expect(8, BeardStyleData.size(), "BeardStyleData", "CustomizationDescription.BeardsCount");
  expect(12, MaleHairStyleData.size(), "MaleHairStyleData", "CustomizationDescription.HairstylesCount");
  expect(12, FemaleHairStyleData.size(), "FemaleHairStyleData", "CustomizationDescription.HairstylesCount");
  expect(3, SkinColors.size(), "SkinColors", "CustomizationDescription.SkinColorsCount");
  expect(6, HaircutColors.size(), "HaircutColors", "CustomizationDescription.HairColorsCount");
}

}  // namespace Zendrik::Game
