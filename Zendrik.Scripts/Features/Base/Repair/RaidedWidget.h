#pragma once

#include "Zendrik.Scripts/Interface/Components/FollowingComponent.h"
#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

namespace Zendrik::Game {

// The portrait of a raider, over the chest that they have raided. Its animation has the clips "Show" and "Hide".
class RaidedWidgetView : public UIView {
 public:
  Ref<Engine::Image> Avatar;

  // Shows the portrait over a chest, and keeps it there when the camera moves.
  void ShowOver(Ref<Engine::Object> chest, const Engine::Vector3& offset, const std::string& avatarId);
  void Hide(bool useAnimation, Completion completion = {}) override;

  void LateUpdate() override { _following.Reposition(); }
  static void DeclareFields(Framework::Fields<RaidedWidgetView> fields);

 private:
  FollowingComponent _following;
};

}  // namespace Zendrik::Game
