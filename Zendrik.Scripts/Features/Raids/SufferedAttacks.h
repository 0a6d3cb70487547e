#pragma once

// Raids and heists on the player are applied a second after the server has reported them, and each is told by a notice
// on the board or in the base.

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

struct RaidHeistWidgetData {
  bool IsHeist = false;
  bool IsSuccess = false;  // of the attacker
  std::string AvatarId, Nickname;
  std::int64_t Time = 0;
  std::string LootCounterId = {};
  std::int64_t LootAmount = 0;
};

// Where it is told. Also the states of its place.
enum class RaidHeistSourceType { Default, Builder };

// Shows the oldest notice, which leaves the queue as it does.
class RaidHeistWidgetViewModel : public WidgetViewModel<> {
 public:
  RaidHeistWidgetViewModel(Shared::IUser& user, IUIFeedbackContext& feedback, IMenuPanel& menu)
      : _user(user), _feedback(feedback), _menu(menu) {}

  std::deque<RaidHeistWidgetData> Queue;
  Framework::Event<> Enqueued;
  float AutoCloseSeconds = 0;
  RaidHeistSourceType SourceType = RaidHeistSourceType::Default;

  void Enqueue(RaidHeistWidgetData notice);
  std::string TimeOf(const RaidHeistWidgetData& notice) const;
  // Not behind a window or the menu, nor in a game that is minimised.
  bool IsInSight() const;

 private:
  Shared::IUser& _user;
  IUIFeedbackContext& _feedback;
  IMenuPanel& _menu;
};

// Its animation has the clips "Show" and "Hide".
struct RaidHeistWidgetUIComponent : ViewComponent {
  Ref<Engine::Image> Avatar;
  Ref<Engine::Text> Nickname, Timestamp, LootAmount;
  Ref<Engine::Localize> Deed;
  Ref<Engine::Object> Harm, Loot;  // shown when the attacker has succeeded, and has taken something
  Ref<CounterImage> LootIcon;
  Ref<DataBinding::StateElementBase> SourceType;
  Ref<Engine::Animation> Animation;

  static void DeclareFields(Framework::Fields<RaidHeistWidgetUIComponent> fields);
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
  Awaiter<> Hide();

  Framework::Tasks _run;
};

struct RaidHeistWidgetViewFactory
    : ViewFactory<RaidHeistWidgetUIComponent, RaidHeistWidgetViewModel, RaidHeistWidgetView> {};

}  // namespace Zendrik::Game
