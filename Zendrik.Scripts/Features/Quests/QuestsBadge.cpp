#include "Orvane.Local.Shared/Quests/DailyQuestsData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Features/Quests/DailyQuestsScreen.h"
#include "Zendrik.Scripts/Features/Quests/QuestsSaveData.h"

namespace Zendrik::Game {

// A quest counts as unseen again when it has paid, and all do when new ones are drawn.
class DailyQuestsNotifyController : public IStartable, public IDisposable {
 public:
  DailyQuestsNotifyController(Shared::IUser& user, QuestsSaveData& saved) : _user(user), _saved(saved) {}

  void Start() override {
    _changes.Listen(_user.GetDailyQuests(DailyQuestsId).OnNewQuestsSelected, [this] { _saved.ClearSeen(); });
    for (const auto& [description, quest] : _user.Quests()) {
      _changes.Listen(quest.OnComplete,
                      [this](Shared::QuestData& paid, const auto&) { _saved.SetSeen(paid.Description.Id(), false); });
      // It may have been drawn as the player's state was read, when nobody listened.
      if (quest.Is(Shared::QuestStateDescription::Enum().Active)) _saved.SetSeen(quest.Description.Id(), false);
    }
  }
  void Dispose() override { _changes.ClearBindings(); }

 private:
  Shared::IUser& _user;
  QuestsSaveData& _saved;
  Bindings _changes;
};

// An alarm while a quest waits to be claimed; else the active ones that are unseen.
class DailyNotifyPresenter : public NotifyUIPresenter {
 public:
  DailyNotifyPresenter(Shared::IUser& user, IUIFeedbackContext& feedback, QuestsSaveData& saved,
                       DailyQuestsScreenViewModel& screen)
      : NotifyUIPresenter(&BottomPanelUIView::DailyUINotifyView, user, feedback),
        _questsSaveData(saved),
        _dailyQuests(user.GetDailyQuests(DailyQuestsId)) {
    Watch(_dailyQuests);
    for (const auto& [description, quest] : user.Quests()) Watch(quest.StateReferenceData);
    UntilDisposed().Listen(screen.OnShowedStatusChanged, [this](bool, BindingViewModel&) { SetDirty(); });
  }

 private:
  State UpdateNotifyState() override {
    if (!_dailyQuests.Description.Requirement->IsMet(UserData)) return {};
    const Shared::QuestStates& states = Shared::QuestStateDescription::Enum();
    int unseen = 0;
    for (const auto& listed : _dailyQuests.Quests) {
      if (!listed.Value()) continue;
      const Shared::QuestData& quest = UserData.Quests()[*listed.Value()];
      if (quest.Is(states.Complete)) return {1, NotifyStateTypes::Alarm};
      unseen += quest.Is(states.Active) && !_questsSaveData.IsSeen(quest.Description.Id());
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
