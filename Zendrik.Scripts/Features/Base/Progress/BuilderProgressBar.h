#pragma once

#include <list>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace Zendrik::Game {

struct BuilderProgressUIView : UIView {
  Ref<Engine::Image> Fill;
  Ref<Engine::Text> Percents;  // may be left out

  static void DeclareFields(Framework::Fields<BuilderProgressUIView> fields);
};

// The share of a builder's upgrades that have been made, as a bar.
class BuilderProgressUIPresenter : public UIViewPresenter<BuilderProgressUIView> {
 public:
  explicit BuilderProgressUIPresenter(Shared::IUser& user) : _user(user) {}

  void UpdateBuilder(const Shared::BuilderDescription& builder);

 private:
  void UpdateView(const Shared::BuilderDescription& builder);
  void OnDispose() override;

  Shared::IUser& _user;
  std::list<Shared::SharedDataObserver> _buildingObservers;
};

}  // namespace Zendrik::Game
