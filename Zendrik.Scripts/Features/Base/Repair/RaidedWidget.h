#pragma once

#include "Zendrik.Scripts/Interface/Components/FollowingComponent.h"
#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

namespace Zendrik::Game {

// The face of whoever has raided a chest, over that chest. Its clips are "Show" and "Hide".
class RaidedWidgetView : public UIView {
 public:
  Ref<Engine::Image> Avatar;

  void ShowOver(Ref<Engine::Object> chest, const Engine::Vector3& offset, const std::string& avatarId);
  void Hide(bool useAnimation, Completion completion = {}) override;

  void LateUpdate() override { _following.Reposition(); }
  static void DeclareFields(Framework::Fields<RaidedWidgetView> fields);

 private:
  FollowingComponent _following;
};

}  // namespace Zendrik::Game
