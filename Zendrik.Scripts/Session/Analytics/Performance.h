#pragma once

#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Orvane.Tools/Reactive/Trigger.h"

// Measures how smoothly the game runs. Once a minute, its frame rate is reported to the analytics, but only on the
// board and in the bases that AnalyticsConfig lists.
namespace Zendrik::Game {

// Keeps the frame rates of the latest frames, as many as `storeFpsCount` says. At the beginning, all of them are 0.
class FpsStatisticModel {
 public:
  explicit FpsStatisticModel(std::size_t storeFpsCount) : _lastFps(storeFpsCount) {}

  void AddFps(float fps);
  float GetAverageFps() const;
  // Returns the frame rate that `level` percent of the frames don't exceed.
  float GetPercentile(double level) const;

 private:
  std::vector<float> _lastFps;
  std::size_t _currentIndex = 0;
};

// Says in which bases the frame rate is measured.
struct AnalyticsConfig : Engine::DataAsset {
  std::vector<std::string> PerfomanceTestBuilders;  // their ids

  bool IsTestBuilder(const std::string& builderId) const;

  static void DeclareFields(Framework::Fields<AnalyticsConfig> fields);
};

// When the player closes the base, the frame rate is reported before the slow frames on the way to the board.
struct BuilderCloseButton {
  Tools::Trigger OnClickCloseTrigger;
};

}  // namespace Zendrik::Game
