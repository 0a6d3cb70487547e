// A raid ends only when the raider has found the chest and the way out.

#include <ranges>

#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Roofs.h"
#include "Zendrik.Scripts/Features/Base/Scene/Tests/BaseSceneTest.h"
#include "Zendrik.Scripts/Features/Raids/RaidStage.h"

namespace Zendrik::Game {
namespace {

struct RaidStages : BaseSceneTest {
  // A building counts as celebrated while particles from its "Confetti" are still alive. Only the
  // roof of its first room is looked at, and at(0) throws if a building has no rooms.
  bool IsCelebrated() const {
    return std::ranges::any_of(Root->BuilderObject->Buildings, [](const auto& building) {
      const Engine::Object& feast = building->BuildingRooms.at(0)->RoomRoofObject->Owner();
      return !feast.FindChild("Confetti")->Find<Engine::ParticleSystem>()->Particles.empty();
    });
  }
  // How far the raider slides over the ground in so many frames, on whichever foot moves less.
  float Slide(const RaidCharacterProviderMono& raider, int frames) {
    float way = 0;
    for (; frames > 0; --frames) {
      // Both positions are copied before the frame runs, because afterwards the transforms hold
      // only the new ones.
      const Vector3 left = raider.LeftFootTransform->Position(), right = raider.RightFootTransform->Position();
      Player.Frames(1);
      // The foot that swings forward moves far in any case, so the minimum picks the planted one.
      // If the left foot moves 0.01 and the right 0.3, the frame adds 0.01. Choosing anew in each
      // frame lets the feet swap roles.
      way += std::min(Distance(left, raider.LeftFootTransform->Position()),
                      Distance(right, raider.RightFootTransform->Position()));
    }
    return way;
  }
};

TEST_F(RaidStages, TheRaiderGetsInAndOutOfEveryBuilding) {
  int raids = 0;
  for (const auto& [base, group] : {std::pair(1, 1), {1, 2}, {1, 3}, {2, 1}, {2, 2}, {3, 1}, {3, 2}}) {
    SCOPED_TRACE(testing::Message() << base << "/" << group);
    Open(base);
    Shared::RaidData raid(User().Metadata());
    raid.BuildingGroup.SetValue(group);
    // In whatever order they arrive.
    const auto& ids = User().Metadata().Builders.Get("BUILDER_BASE_" + std::to_string(base)).Buildings;
    for (const std::string& id : std::views::reverse(ids)) {
      const Shared::BuildingDescription& building = User().Metadata().Buildings.Get(id);
      // A raid on group 2 also contains the buildings of group 1, each at its highest grade.
      if (building.Group <= group) raid.Buildings.Add(building).SetValue(building.MaxGradeIndex());
    }
    RaidStage stage(*Root, raid, Get<CameraObject>(), Get<AudioManager>());
    Pass(2.5);
    // A raider who isn't ready ends the whole test here, not just this raid.
    ASSERT_TRUE(stage.Raider().IsCharacterRaidReady);
    EXPECT_FALSE(IsCelebrated()) << "what stands was not finished just now";

    // The index uses the count before it is raised below: the first raid takes chest 0 and makes
    // it a trap, the second takes chest 1 and makes it a success, and the fifth is back at chest
    // 0.
    RaidChestInformation& chest = *stage.Chests().at(raids % 4);
    chest.SetSuccess(++raids % 2 == 0);
    std::string events;
    // Declared after the string, so it is destroyed first.
    Bindings heard;
    heard.Listen(chest.BuilderChestObject->ChestOpened, [&](BuilderChestInteriorPartMono& opened) {
      events += "opened ";
      EXPECT_LT(Engine::Distance(stage.Raider().CharacterMotionRoot->Position(), opened.ChestTransform->Position()),
                1.5);
    });
    heard.Listen(stage.Raider().AlertShowEvent, [&] { events += "alert "; });
    heard.Listen(stage.Raider().ShowRewardEvent, [&] { events += "reward "; });
    heard.Listen(stage.Raider().ExitRaidEvent, [&] { events += "exit"; });
    // The listeners have to be in place before this call, which sets the raider going.
    stage.ChestSelected(chest);
    EXPECT_LT(Slide(stage.Raider(), 5), 0.11) << "while it sets out";
    // Stops early once the raider has left, and gives up after ten rounds. The comparison below
    // then also catches an event that is missing, repeated or out of order.
    for (int second = 0; second < 10 && !events.ends_with("exit"); ++second) Pass(1);
    EXPECT_EQ(events, "opened alert reward exit");

    const Engine::Object& soot = *chest.BuilderChestObject->ChestExplosionObject;
    EXPECT_EQ(soot.IsActive(), raids % 2 == 1) << "only a trap explodes";
    // This tells something new only after a trap, since otherwise the soot was inactive already.
    chest.BuilderChestObject->StartPartAnimation(false, true);
    EXPECT_FALSE(soot.IsActive()) << "it was repaired";
  }
}

}  // namespace
}  // namespace Zendrik::Game
