#pragma once

#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"

namespace Engine {
class Animation;
}

// What the road's screen and its popup both show of a stage.
namespace Zendrik::Game {

struct TrophyRoadQuestBannerView;

inline constexpr const char* TrophyRoadViewId = "trophy_road_0";

// The power that completes the quest; none for one that goes by something else.
std::optional<std::int64_t> TrophyTarget(Shared::IUser& user, const Shared::QuestDescription& quest);

std::string TrophyBannerTitle(const TrophyRoadQuestBannerView& banner);
// With the amount that the quest gives.
std::string TrophyBannerDescription(const TrophyRoadQuestBannerView& banner, Shared::IUser& user,
                                    const Shared::QuestDescription& quest);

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

// A slot for each counter of a reward. They go with it, also those that are still being made.
class TrophyCounterRewards {
 public:
  TrophyCounterRewards(MultipleUIPresenterFactory& factory, Shared::IUser& user) : _factory(factory), _user(user) {}

  // In place of those before.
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
