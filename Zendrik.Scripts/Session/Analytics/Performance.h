#pragma once

#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Orvane.Tools/Reactive/Trigger.h"

// The frame rate is reported once a minute on the board, and in the bases that are picked for it.
namespace Zendrik::Game {

// The rates of the latest frames. Until there have been so many, the missing ones count as 0.
class FpsStatisticModel {
 public:
  explicit FpsStatisticModel(std::size_t storeFpsCount) : _lastFps(storeFpsCount) {}

  void AddFps(float fps);
  float GetAverageFps() const;
  // From 0 to 100.
  float GetPercentile(double level) const;

 private:
  std::vector<float> _lastFps;
  std::size_t _currentIndex = 0;
};

struct AnalyticsConfig : Engine::DataAsset {
  std::vector<std::string> PerfomanceTestBuilders;  // the ids of the bases

  bool IsTestBuilder(const std::string& builderId) const;

  static void DeclareFields(Framework::Fields<AnalyticsConfig> fields);
};

// Called when the player leaves the base: its frame rate is reported before the leaving spoils the figures.
struct BuilderCloseButton {
  Tools::Trigger OnClickCloseTrigger;
};

}  // namespace Zendrik::Game
