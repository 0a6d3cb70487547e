#pragma once

#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"

namespace Engine {
class Animation;
}

// What is shown about a power goal in two places: on the screen with all goals, and in the popup when the player
// reaches one.
namespace Zendrik::Game {

struct TrophyRoadQuestBannerView;

// The trophy road is the list of all power goals, which are quests.
inline constexpr const char* TrophyRoadViewId = "trophy_road_0";

// Returns how much power the player needs for this goal, or nothing if the quest doesn't depend on power.
std::optional<std::int64_t> TrophyTarget(Shared::IUser& user, const Shared::QuestDescription& quest);

// The description says how much the player gets.
std::string TrophyBannerTitle(const TrophyRoadQuestBannerView& banner);
std::string TrophyBannerDescription(const TrophyRoadQuestBannerView& banner, Shared::IUser& user,
                                    const Shared::QuestDescription& quest);

// A counter that the player gets for a goal, such as 50 energy.
struct TrophyRoadCounterRewardUIView : UIView {
  Ref<Engine::Image> Image;
  Ref<Engine::Text> Value;
  Ref<Engine::Animation> Animation;

  static void DeclareFields(Framework::Fields<TrophyRoadCounterRewardUIView> fields);
};

class TrophyRoadCounterRewardUIPresenter : public MultipleUIPresenter<TrophyRoadCounterRewardUIView>,
                                           public IAvailableForPopupView {
 public:
  Awaiter<> Initialize(std::string counterId, std::int64_t value);
};

// Shows each counter of a reward in a slot of its own.
class TrophyCounterRewards {
 public:
  TrophyCounterRewards(MultipleUIPresenterFactory& factory, Shared::IUser& user) : _factory(factory), _user(user) {}

  // Completes when all slots are shown.
  Awaiter<> Show(const Shared::Reward& reward, Engine::Object& parent);
  void Clear();
  const std::vector<std::unique_ptr<TrophyRoadCounterRewardUIPresenter>>& Slots() const { return _slots; }

 private:
  Awaiter<> CreateSlots(const Shared::Reward& reward, Ref<Engine::Object> parent);

  MultipleUIPresenterFactory& _factory;
  Shared::IUser& _user;
  std::vector<std::unique_ptr<TrophyRoadCounterRewardUIPresenter>> _slots;
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
