#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Game {

class GameStateMachineModel;
class Pool;
class RecyclerVerticalScroll;
struct CollectionWindowUIView;

// The list of the collections whose cards lie in the chests on the board. When such a collection is complete, the
// player gets its reward, and the collection begins again.
class CollectionWindowUIPresenter : public BlurSingletonUIPresenter<CollectionWindowUIView> {
 public:
  CollectionWindowUIPresenter(BlurController& blur, Shared::IUser& user, GameStateMachineModel& states);
  ~CollectionWindowUIPresenter() override;

 private:
  void Subscribe() override;
  void Unsubscribe() override;
  Awaiter<> InitializeUI();

  Shared::IUser& _user;
  GameStateMachineModel& _states;
  std::unique_ptr<Pool> _panelsPool;
  std::unique_ptr<RecyclerVerticalScroll> _recyclerVerticalScroll;
};

}  // namespace Zendrik::Game
