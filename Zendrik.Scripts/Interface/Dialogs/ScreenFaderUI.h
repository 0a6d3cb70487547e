#pragma once

#include <vector>

#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

namespace DataBinding {
class AlphaAnimation;
}

namespace Zendrik::Game {

// Covers the screen (In) and uncovers it (Out) between the modes of the game; the template "ScreenFader".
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

  // Stops any other where it stands. A type without a tween plays nothing and does not complete.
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
