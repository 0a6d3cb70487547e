#pragma once

// Raids and heists that the player suffers. Soon after the server has reported an attack, but only while the player is
// here, the game changes the player's state: a successful raid damages one of the player's chests, and a heist takes
// away what was stolen. Then the player sees a notice about the attack.

#include <deque>

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Localize.h"
#include "Zendrik.Scripts/Interface/ValueViews/CounterIcons.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

namespace DataBinding {
class StateElementBase;
}
namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

struct IMenuPanel;

// One notice about a raid or a heist that the player has suffered.
struct RaidHeistWidgetData {
  bool IsHeist = false;
  bool IsSuccess = false;  // whether the attacker has succeeded
  std::string AvatarId, Nickname;
  std::int64_t Time = 0;
  std::string LootCounterId = {};
  std::int64_t LootAmount = 0;
};

// Where a notice about an attack appears: on the board (Default) or in the base (Builder).
enum class RaidHeistSourceType { Default, Builder };

// Each time the widget opens, it shows the oldest notice about an attack and removes it from Queue.
class RaidHeistWidgetViewModel : public WidgetViewModel<> {
 public:
  RaidHeistWidgetViewModel(Shared::IUser& user, IUIFeedbackContext& feedback, IMenuPanel& menu)
      : _user(user), _feedback(feedback), _menu(menu) {}

  std::deque<RaidHeistWidgetData> Queue;
  Framework::Event<> Enqueued;  // raised after each new notice
  float AutoCloseSeconds = 0;   // how long the player can read a notice
  RaidHeistSourceType SourceType = RaidHeistSourceType::Default;

  void Enqueue(RaidHeistWidgetData notice);
  std::string TimeOf(const RaidHeistWidgetData& notice) const;
  // False while a window or the menu covers the notice, or while the game is minimised.
  bool IsInSight() const;

 private:
  Shared::IUser& _user;
  IUIFeedbackContext& _feedback;
  IMenuPanel& _menu;
};

// The panel that says who has raided or robbed the player. Its `Animation` has the clips "Show" and "Hide".
struct RaidHeistWidgetUIComponent : ViewComponent {
  Ref<Engine::Image> Avatar;
  Ref<Engine::Text> Nickname, Timestamp, LootAmount;
  Ref<Engine::Localize> Deed;
  Ref<Engine::Object> Harm, Loot;  // `Harm` is shown if the attacker has succeeded, `Loot` if something was stolen
  Ref<CounterImage> LootIcon;
  Ref<DataBinding::StateElementBase> SourceType;
  Ref<Engine::Animation> Animation;

  using Self = RaidHeistWidgetUIComponent;
  static constexpr Members<&Self::Avatar, &Self::Nickname, &Self::Timestamp, &Self::LootAmount, &Self::Deed,
                           &Self::Harm, &Self::Loot, &Self::LootIcon, &Self::SourceType, &Self::Animation>
      DeclareFields{};
};

class RaidHeistWidgetView : public ActivationView<RaidHeistWidgetViewModel, RaidHeistWidgetUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _run.Stop(); }
  void Activate() override;
  void Deactivate() override;
  Awaiter<> ShowAndHide();
  void Fill(const RaidHeistWidgetData& notice) const;
  Awaiter<> Hide();
  Awaiter<float> PlayClip(const char* name) const;

  Framework::Tasks _run;
};

struct RaidHeistWidgetViewFactory
    : ViewFactory<RaidHeistWidgetUIComponent, RaidHeistWidgetViewModel, RaidHeistWidgetView> {};

}  // namespace Zendrik::Game
