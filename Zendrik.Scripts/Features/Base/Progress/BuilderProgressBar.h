#pragma once

#include <list>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace Zendrik::Game {

struct BuilderProgressUIView : UIView {
  Ref<Engine::Image> Fill;
  Ref<Engine::Text> Percents;  // may be null

  static void DeclareFields(Framework::Fields<BuilderProgressUIView> fields);
};

// A bar that shows how many of a base's upgrades the player has made.
class BuilderProgressUIPresenter : public UIViewPresenter<BuilderProgressUIView> {
 public:
  explicit BuilderProgressUIPresenter(Shared::IUser& user) : _user(user) {}

  // Shows the progress of this base, and keeps it up to date.
  void UpdateBuilder(const Shared::BuilderDescription& builder);

 private:
  void UpdateView(const Shared::BuilderDescription& builder);
  void OnDispose() override;

  Shared::IUser& _user;
  std::list<Shared::SharedDataObserver> _buildingObservers;
};

}  // namespace Zendrik::Game
