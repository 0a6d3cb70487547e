#include "Zendrik.Scripts/Features/Settings/GraphicsWindow.h"

namespace Zendrik::Game {
namespace {

const Services<GraphicSettingsViewModel> services;

}  // namespace

void GraphicSettingsViewModel::Fill() {
  Offer(QualityTier::UltraHigh, Model().Ultra, Model().IsUltra);
  Offer(QualityTier::High, Model().High, Model().IsHigh);
  Offer(QualityTier::Medium, Model().Medium, Model().IsMedium);
  Offer(QualityTier::Low, Model().Low, Model().IsLow);
  Offer(QualityTier::UltraLow, Model().Lowest, Model().IsLowest);
}

// `choose` is raised by the button of this quality, and `isCurrent` marks the button as chosen.
void GraphicSettingsViewModel::Offer(QualityTier tier, const VoidCommandAsset& choose,
                                     BooleanReactivePropertyAsset& isCurrent) {
  Follow(_quality.Profile(),
         [tier, &isCurrent](const DeviceQualityProfile* profile) { isCurrent.SetValue(profile->QualityTier == tier); });
  OnCommand(choose, [this, tier, &isCurrent] {
    if (!isCurrent) _quality.SetQuality(tier);
  });
}

}  // namespace Zendrik::Game
