// The arithmetic behind walks and fights.

#include <gmock/gmock.h>

#include "Zendrik.Scripts/Features/Board/Fights/LandingCombatSettings.h"
#include "Zendrik.Scripts/Features/Board/Forks/ForkScreenConfiguration.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepCurves.h"

namespace Zendrik::Game {
namespace {

TEST(StepCurves, EachStepGetsItsShareOfTheTimeAndAnEqualShareOfTheWay) {
  StepAnimationParameters steps;
  steps.OneStep.Motion.Time = 7;
  steps.StartStep.Motion.Time = 2;
  steps.ContinueStep.Motion.Time = 0.5f;
  steps.StopStep.Motion.Time = 1;

  // The times add up to 2 + 0.5 + 0.5 + 1 = 4, which the factor 0.5 makes 2. On the unit time axis
  // the steps end at 0.5, 0.625, 0.75 and 1, a quarter of the way further at each.
  const StepAnimationCurve walk = BuildStepsAnimationCurve(steps, 4, AnimationType::Motion, 0.5f);
  EXPECT_FLOAT_EQ(walk.TotalTime, 2);
  // Within a step too, which shows that the slopes are scaled.
  const std::pair<float, float> places[] = {{0, 0},         {0.125f, 0.0625f},  {0.5f, 0.25f}, {0.625f, 0.5f},
                                            {0.75f, 0.75f}, {0.8125f, 0.8125f}, {1, 1}};
  for (const auto& [time, way] : places) EXPECT_NEAR(walk.Curve.At(time), way, 1e-5) << time;

  EXPECT_FLOAT_EQ(BuildStepsAnimationCurve(steps, 1, AnimationType::Motion, 2).TotalTime, 14);
  // The legs begin anew with each step.
  EXPECT_NEAR(BuildStepsAnimationCurve(steps, 4, AnimationType::MotionAnimation, 1).Curve.At(0.625f), 0.5f, 1e-5);
}

TEST(PathMovementHelper, TheCameraTurnsTowardsTheLastTileByHowFarThatLiesAside) {
  // The turn isn't in proportion: a tile 45 degrees aside gives half of that, one 90 degrees aside
  // gives all of it. The last lies 90 degrees aside too, but is too near to turn to.
  const std::pair<Engine::Vector3, float> cases[] = {
      {{0, 0, 9}, 0}, {{9, 0, 9}, 22.5f}, {{-9, 0, 0}, -90}, {{0.001f, 0, 0}, 0}};
  for (const auto& [tile, yaw] : cases) {
    const Engine::Vector3 facing =
        PathMovementHelper::GetCameraTargetRotation(tile, {}, {0, 0, 1}, 90) * PathMovementHelper::Forward;
    EXPECT_NEAR(std::atan2(facing.X, facing.Z) * 180 / M_PI, yaw, 0.01) << tile.X;
  }
}

TEST(LandingCombatSettings, ZombiesShareTheArcByTheirSizesAndTheFanEvenly) {
  const LandingCombatSettings settings;
  EXPECT_THAT(settings.StandAngles(std::array{3.0f}), testing::ElementsAre(0));
  // The figures fit an arc of 110 degrees: size 1 of 4 takes 27.5 and has its middle at -55 +
  // 13.75, size 3 takes 82.5 with its middle at -27.5 + 41.25.
  EXPECT_THAT(settings.StandAngles(std::array{1.0f, 3.0f}), testing::ElementsAre(-41.25f, 13.75f));
  EXPECT_EQ(settings.SpawnAngleOf(0, 2, false), -12.5f);
  EXPECT_THAT(settings.SpawnAngleOf(0, 2, true), testing::AllOf(testing::Ge(3), testing::Le(10)));
}

TEST(ForkScreenConfiguration, GradesByTheHighestThresholdBelowTheMean) {
  ForkScreenConfiguration grades;
  // Of the two entries for horde the first counts; the 0 would give grade 7 in the last case.
  grades.Weights.Difficulties = {{"horde", 30}, {"zombie", 10}, {"horde", 0}};
  grades.DifficultyRanges = {{0, 7}, {20, 9}, {10, 8}};
  // supply has no weight and counts as 0, so the third mean is 30 / 2 = 15, grade 8. zombie has a
  // mean of 10, which is not above the threshold 10, and stays at 7.
  const std::pair<std::vector<std::string>, int> cases[] = {
      {{}, 7}, {{"zombie"}, 7}, {{"horde", "supply"}, 8}, {{"horde"}, 9}};
  for (const auto& [tiles, grade] : cases) EXPECT_EQ(grades.GetPathDifficulty(tiles), grade) << tiles.size();
}

}  // namespace
}  // namespace Zendrik::Game
