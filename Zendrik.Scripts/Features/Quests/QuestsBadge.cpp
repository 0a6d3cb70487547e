#include "Orvane.Local.Shared/Quests/DailyQuestsData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Features/Quests/DailyQuestsScreen.h"
#include "Zendrik.Scripts/Features/Quests/QuestsSaveData.h"

namespace Zendrik::Game {

// The badge on the quests' button counts the quests that are marked as unseen. A player may get the same quest again on
// another day, and the badge has to count it again then. So this controller marks the quests as unseen again.
class DailyQuestsNotifyController : public IStartable, public IDisposable {
 public:
  DailyQuestsNotifyController(Shared::IUser& user, QuestsSaveData& saved) : _user(user), _saved(saved) {}

  // The badge on the quests' button counts the active quests that are marked as unseen. The same quest may come again
  // on another day, and the badge has to count it again then. So a quest is marked as unseen when the player has
  // claimed it (OnComplete), and the others when new quests come.
  void Start() override {
    _changes.Listen(_user.GetDailyQuests(DailyQuestsId).OnNewQuestsSelected, [this] { _saved.ClearSeen(); });
    for (const auto& [description, quest] : _user.Quests()) {
      _changes.Listen(quest.OnComplete, [this](Shared::QuestData& claimed, const auto&) { MarkAsUnseen(claimed); });

      // At each start of the game, the badge counts the active quests again.
      const bool isActive = quest.Is(Shared::QuestStateDescription::Enum().Active);
      if (isActive) MarkAsUnseen(quest);
    }
  }
  void Dispose() override { _changes.ClearBindings(); }

 private:
  void MarkAsUnseen(const Shared::QuestData& quest) { _saved.SetSeen(quest.Description.Id(), /*isSeen=*/false); }

  Shared::IUser& _user;
  QuestsSaveData& _saved;
  Bindings _changes;
};

// The badge on the button that leads to the quests. If the player can claim a quest, the badge shows a mark. Otherwise,
// the badge shows how many quests are active and unseen.
class DailyNotifyPresenter : public NotifyUIPresenter {
 public:
  DailyNotifyPresenter(Shared::IUser& user, IUIFeedbackContext& feedback, QuestsSaveData& saved,
                       DailyQuestsScreenViewModel& screen)
      : NotifyUIPresenter(&BottomPanelUIView::DailyUINotifyView, user, feedback),
        _questsSaveData(saved),
        _dailyQuests(user.GetDailyQuests(DailyQuestsId)) {
    Watch(_dailyQuests);  // the badge is updated after each change
    for (const auto& [description, quest] : user.Quests()) Watch(quest.StateReferenceData);

    // The screen marks the quests that the player has seen.
    UntilDisposed().Listen(screen.OnShowedStatusChanged, [this](bool, BindingViewModel&) { SetDirty(); });
  }

 private:
  State UpdateNotifyState() override {
    if (!_dailyQuests.Description.Requirement->IsMet(UserData)) return {};  // the player has no quests yet
    const Shared::QuestStates& states = Shared::QuestStateDescription::Enum();
    int unseen = 0;
    for (const auto& listed : _dailyQuests.Quests) {
      if (!listed.Value()) continue;  // there may be fewer quests than places for them
      const Shared::QuestData& quest = UserData.Quests()[*listed.Value()];
      const bool canBeClaimed = quest.Is(states.Complete);
      if (canBeClaimed) return {1, NotifyStateTypes::Alarm};  // a mark instead of a number
      const bool isUnseen = quest.Is(states.Active) && !_questsSaveData.IsSeen(quest.Description.Id());
      if (isUnseen) ++unseen;
    }
    return {unseen};
  }

  QuestsSaveData& _questsSaveData;
  Shared::DailyQuestsData& _dailyQuests;
};

class QuestsMenuTarget : public MenuTarget {
 public:
  explicit QuestsMenuTarget(DailyQuestsScreenViewModel& screen) : MenuTarget("Quests", screen), _screen(screen) {}

  void Open() override { _screen.Show(); }

 private:
  DailyQuestsScreenViewModel& _screen;
};

namespace {

const Services<DailyQuestsNotifyController, DailyNotifyPresenter, QuestsMenuTarget> services;

}  // namespace

}  // namespace Zendrik::Game
