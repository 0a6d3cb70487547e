#pragma once

#include <optional>
#include <vector>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"

namespace Engine {
class Animation;
class Button;
}  // namespace Engine
namespace DataBinding {
class StateGroup;
}

namespace Zendrik::Game {

struct PathSceneProvider;

// The card of one way. The states of its groups are the grades.
struct ForkVariantUIView : Engine::Component {
  Ref<Engine::Button> Button;
  Ref<DataBinding::StateGroup> Difficulty, Loot;

  static void DeclareFields(Framework::Fields<ForkVariantUIView> fields);
};

struct ForkScreenUIView : UIView {
  std::vector<Ref<ForkVariantUIView>> Variants;  // from left to right
  Ref<Engine::Animation> ShowAnimation;

  static constexpr MembersAfter<UIView, &ForkScreenUIView::Variants, &ForkScreenUIView::ShowAnimation> DeclareFields{};
};

// Asks the way at the fork that the player stands on. Nothing but a choice closes it, wherever that is made.
class ForkScreenUIPresenter : public SingletonUIPresenter<ForkScreenUIView>, public IAvailableForPopupView {
 public:
  ForkScreenUIPresenter(Shared::IUser& user, PathSceneProvider& scene) : _user(user), _scene(scene) {}

  // After it has made the action of the chosen way, and hidden itself.
  Framework::Event<> OnSelectPathEvent;

 private:
  // Whoever presses the back key is shown the cards once more.
  bool HideOnBackButton() const override { return true; }
  void HandleBackButton() override;
  void Subscribe() override;
  void Unsubscribe() override { _vibration.Cancel(); }
  void OnSetView() override;
  void OnDispose() override;
  void Choose(const Shared::ForkTileDescription::ForkVariant& way);

  Shared::IUser& _user;
  PathSceneProvider& _scene;
  std::optional<Shared::SharedDataObserver> _direction;
  Framework::CancellationSource _vibration;
};

}  // namespace Zendrik::Game
