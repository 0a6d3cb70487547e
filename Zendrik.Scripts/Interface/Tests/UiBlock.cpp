/*
 * Checks which parts of a small board a finger can reach while UiBlockController blocks the
 * interface, how excluded elements are found by their id, and that an exclusion ends with its
 * block.
 */
#include "Engine/Objects/World.h"
#include "Engine/Tests/ContentTest.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"

namespace Zendrik::Game {
namespace {

struct UiBlockTest : Engine::ContentTest {
  UiBlockTest()
      : ContentTest({{"Board.json", R"({ "Canvas": {}, "UiBlockRaycaster": {}, "children": {
          "Dice": { "Rectangle": "top 200x200", "UIElementReferenceMono": "dice", "children": { "Roll": { "Button": {} } } },
          "Shop": { "Rectangle": "200x200", "Button": {}, "UIElementReferenceMono": "dice" },
          "Skip": { "Rectangle": "bottom 200x200", "Button": {}, "ClicksInterceptor": {} } } })"}}) {}
};

TEST_F(UiBlockTest, LeavesOnlyTheExcludedElementsToTheFinger) {
  // Both ids are requested before the board exists, so the requests have to wait. After the 201
  // frames below, the one for an unknown id has ended with null.
  const auto dice = UIElementReferencesProvider::GetUiReferenceById("dice");
  const auto never = UIElementReferencesProvider::GetUiReferenceById("never");
  const auto opening = Application->Assets().Instantiate("Board", nullptr);
  for (int i = 0; i < 201; ++i) Step();
  Engine::Object& board = *opening.GetResult();
  EXPECT_EQ(dice.GetResult()->Name(), "Dice") << "the first of an id keeps it";
  EXPECT_FALSE(never.GetResult());

  const auto reachable = [&] {
    std::string names;
    for (const auto& child : board.Children()) {
      const Engine::Rect area = child->Rectangle()->ScreenArea();
      // Whatever is hit at the centre of a child adds its name, so Dice counts as Roll, the button
      // inside it.
      if (const Engine::Object* hit = Engine::EventSystem::HitAt((area.Min + area.Max) / 2)) names += hit->Name();
    }
    return names;
  };
  UiBlockController& lock = UiBlockController::Instance();
  EXPECT_EQ(reachable(), "RollShopSkip");
  lock.BlockUi();
  EXPECT_EQ(reachable(), "Skip");
  lock.AddExclusionObject("dice");
  EXPECT_EQ(reachable(), "RollSkip");
  // Shop has the same id but never held it, so its end leaves the exclusion of Dice in place.
  DestroyNow(*board.FindChild("Shop"));
  EXPECT_EQ(reachable(), "RollSkip");
  lock.UnlockUi();
  lock.BlockUi();
  EXPECT_EQ(reachable(), "");
  lock.UnlockUi();
  EXPECT_THAT(Logged, testing::IsEmpty());
}

}  // namespace
}  // namespace Zendrik::Game
