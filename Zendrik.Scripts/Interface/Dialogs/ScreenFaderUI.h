#pragma once

#include <vector>

#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

namespace DataBinding {
class AlphaAnimation;
}
namespace Engine {
class CanvasGroup;
class Image;
class Sprite;
}  // namespace Engine

namespace Zendrik::Game {

// Covers the screen (In) and uncovers it (Out) between the modes of the game; the template "ScreenFader". Where "Stays"
// is set, it covers the screen with the world as it stood there, and else with darkness.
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

  // Whether it waits for a picture of the world: not if something is covered already.
  bool WantsWorld(FadeType type) const;
  // Null for darkness.
  void SetWorld(Engine::Sprite* picture) const;
  void Uncover() const;

  static void DeclareFields(Framework::Fields<ScreenFaderUI> fields);

 private:
  struct FadeData {
    ScreenFaderUI::FadeType FadeType = FadeType::RaidIn;
    Ref<DataBinding::AlphaAnimation> Animation;
    bool Stays = false;

    static constexpr Members<&FadeData::FadeType, &FadeData::Animation, &FadeData::Stays> DeclareFields{};
  };

  void Complete() { FadeComplete.Raise(); }

  Ref<Engine::CanvasGroup> _cover;
  Ref<Engine::Object> _darkness;
  Ref<Engine::Image> _world;
  std::vector<FadeData> _fadeData;
  Subscription _completion;
};

}  // namespace Zendrik::Game
