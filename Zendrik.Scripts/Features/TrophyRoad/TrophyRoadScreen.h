#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Engine {
class ScrollView;
}

// The screen with the player's power goals. When it opens, it is scrolled to the last goal that the player has reached.
// Goals that only bring counters, such as energy, are no longer listed once they are reached.
namespace Zendrik::Game {

class AnalyticsModel;
class ITrophyRoadItemPresenter;
class MultipleUIPresenterFactory;
enum class TrophyQuestViewType;
struct TrophyRoadViewDescription;
struct TrophyTipsPopUpUIPresenter;

struct TrophyRoadScreenUIView : UIView {
  // A goal loads its icon when it is at most this far outside the visible part of the list.
  float SnapLoadOffset = 0;
  Ref<Engine::Text> TrophyCounter;
  Ref<Engine::Button> InfoButton, CloseButton;
  Ref<Engine::ScrollView> ScrollRect;

  static void DeclareFields(Framework::Fields<TrophyRoadScreenUIView> fields);
};

class TrophyRoadScreenUIPresenter : public BlurSingletonUIPresenter<TrophyRoadScreenUIView> {
 public:
  TrophyRoadScreenUIPresenter(BlurController& blur, Shared::IUser& user, MultipleUIPresenterFactory& factory,
                              TrophyTipsPopUpUIPresenter& tips, AnalyticsModel& analytics);
  ~TrophyRoadScreenUIPresenter() override;

 private:
  void Subscribe() override;
  void Unsubscribe() override;
  Awaiter<> Initialize();
  Awaiter<std::unique_ptr<ITrophyRoadItemPresenter>> CreatePresenter(TrophyQuestViewType type);
  void Snap(const Engine::Rectangle& item);
  void UpdateVisible();

  Shared::IUser& _user;
  MultipleUIPresenterFactory& _factory;
  TrophyTipsPopUpUIPresenter& _tips;
  AnalyticsModel& _analytics;
  Ref<TrophyRoadViewDescription> _road;
  std::vector<std::unique_ptr<ITrophyRoadItemPresenter>> _createdPresenters;
};

}  // namespace Zendrik::Game
