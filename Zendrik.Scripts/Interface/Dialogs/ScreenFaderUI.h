#pragma once

#include <vector>

#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

namespace DataBinding {
class AlphaAnimation;
}

namespace Zendrik::Game {

// Covers the whole screen while something behind it changes, for example when the player is revived. Each FadeType has
// an animation: those that end with In cover the screen, and those that end with Out uncover it.
class ScreenFaderUI : public UIView {
 public:
  enum class FadeType {
    RaidIn,
    RaidOut,
    PvpIn,
    PvpOut,
    RaidSwitchBaseIn,
    RaidSwitchBaseOut,
    PvpGreetEndIn,
    PvpGreetEndOut,
    PvpCombatEndIn,
    PvpCombatEndOut,
    RaidEndIn,
    RaidEndOut,
    DeathIn,
    DeathOut,
    BuilderFixIn,
    BuilderFixOut,
  };

  // FadeComplete isn't raised if there is no animation for this type, or if Fade is called again before its end.
  void Fade(FadeType type);
  Engine::Signal<> FadeComplete;

  static void DeclareFields(Framework::Fields<ScreenFaderUI> fields);

 private:
  struct FadeData {
    ScreenFaderUI::FadeType FadeType = FadeType::RaidIn;
    Ref<DataBinding::AlphaAnimation> Animation;

    static constexpr Members<&FadeData::FadeType, &FadeData::Animation> DeclareFields{};
  };

  void Complete() { FadeComplete.Raise(); }

  std::vector<FadeData> _fadeData;
  Subscription _completion;
};

}  // namespace Zendrik::Game
