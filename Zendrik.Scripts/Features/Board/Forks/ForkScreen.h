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

// The card on the fork screen for one of the ways.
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

// The screen on which the player chooses one of two ways at a fork. It closes only when a way has been chosen.
class ForkScreenUIPresenter : public SingletonUIPresenter<ForkScreenUIView>, public IAvailableForPopupView {
 public:
  ForkScreenUIPresenter(Shared::IUser& user, PathSceneProvider& scene) : _user(user), _scene(scene) {}

  Framework::Event<> OnSelectPathEvent;

 private:
  // With true, the back key goes to this screen, and not to one behind it.
  bool HideOnBackButton() const override { return true; }
  void HandleBackButton() override;
  void Subscribe() override;
  void Unsubscribe() override { _vibration.Cancel(); }
  void OnSetView() override;
  void OnDispose() override;
  void FillCard(const ForkVariantUIView& card, const Shared::ForkTileDescription::ForkVariant& way);
  void Choose(const Shared::ForkTileDescription::ForkVariant& way);

  Shared::IUser& _user;
  PathSceneProvider& _scene;
  std::optional<Shared::SharedDataObserver> _direction;
  Framework::CancellationSource _vibration;
};

}  // namespace Zendrik::Game
