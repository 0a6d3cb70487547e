/*
 * Declares the window in which the player chooses the graphics quality, and the model that its
 * template is bound to. The model pairs a command with a flag for each of the five tiers, and the
 * view model connects these pairs to the shared quality setting.
 */
#pragma once

#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Features/Settings/SettingsWindow.h"

namespace Zendrik::Game {

struct GraphicSettingsModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsUltra, IsHigh, IsMedium, IsLow, IsLowest;
  VoidCommandAsset Ultra, High, Medium, Low, Lowest, Close;

  using Self = GraphicSettingsModel;
  static constexpr Members<&Self::IsActive, &Self::IsUltra, &Self::IsHigh, &Self::IsMedium, &Self::IsLow,
                           &Self::IsLowest, &Self::Ultra, &Self::High, &Self::Medium, &Self::Low, &Self::Lowest,
                           &Self::Close>
      DeclareFields;
};

class GraphicSettingsViewModel : public SettingsWindow<GraphicSettingsModel> {
 public:
  GraphicSettingsViewModel(UICommander& commander, DeviceQualitySettingModel& quality)
      : SettingsWindow(commander), _quality(quality) {}

 private:
  void Fill() override;
  // `isCurrent` is kept by reference in the callbacks, so it must be a field of the model and not
  // a local variable.
  void ConnectButton(QualityTier tier, const VoidCommandAsset& choose, BooleanReactivePropertyAsset& isCurrent);

  DeviceQualitySettingModel& _quality;
};

}  // namespace Zendrik::Game
