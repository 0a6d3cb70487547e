/*
 * Gives each quality tier a button that chooses it and a mark that shows whether it is the current
 * one.
 */
#include "Zendrik.Scripts/Features/Settings/GraphicsWindow.h"

namespace Zendrik::Game {
namespace {

const Services<GraphicSettingsViewModel> services;

}  // namespace

void GraphicSettingsViewModel::Fill() {
  ConnectButton(QualityTier::UltraHigh, Model().Ultra, Model().IsUltra);
  ConnectButton(QualityTier::High, Model().High, Model().IsHigh);
  ConnectButton(QualityTier::Medium, Model().Medium, Model().IsMedium);
  ConnectButton(QualityTier::Low, Model().Low, Model().IsLow);
  ConnectButton(QualityTier::UltraLow, Model().Lowest, Model().IsLowest);
}

// A tap on the button raises `choose`, and `isCurrent` marks the button as chosen.
void GraphicSettingsViewModel::ConnectButton(QualityTier tier, const VoidCommandAsset& choose,
                                             BooleanReactivePropertyAsset& isCurrent) {
  // The marks follow the profile and not the taps. When the profile changes to High, IsHigh
  // becomes true and the other four become false.
  Follow(_quality.Profile(),
         [tier, &isCurrent](const DeviceQualityProfile* profile) { isCurrent.SetValue(profile->QualityTier == tier); });
  OnCommand(choose, [this, tier, &isCurrent] {
    // A tap on the button that is already marked does nothing, so the quality isn't set again.
    if (!isCurrent) _quality.SetQuality(tier);
  });
}

}  // namespace Zendrik::Game
