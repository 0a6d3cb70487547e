/*
 * Ties a raider's portrait to a chest: ShowOver sets the target to follow, and LateUpdate then
 * keeps repositioning the portrait.
 */
#include "Zendrik.Scripts/Features/Base/Repair/RaidedWidget.h"

#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"

namespace Zendrik::Game {

const Register<RaidedWidgetView> classes;

void RaidedWidgetView::ShowOver(Ref<Engine::Object> chest, const Engine::Vector3& offset, const std::string& avatarId) {
  _following.SetFollower(Engine::Rectangle::Of(Owner())).SetTarget(chest).SetOffset(offset);
  // The view appears without its own animation here, as the clip played below does that part.
  Show(/*useAnimation=*/false);
  ShowAvatar(*Avatar, avatarId);
  DataBinding::AnimationExtension::PlayFromStart(*Owner().Find<Engine::Animation>(), "Show");
}

void RaidedWidgetView::Hide(bool useAnimation, Completion completion) {
  if (!useAnimation) return UIView::Hide(/*useAnimation=*/false, std::move(completion));
  // This path skips UIView::Hide, and the completion runs without waiting for the clip to end, so
  // it can't count on the portrait being gone.
  DataBinding::AnimationExtension::PlayFromStart(*Owner().Find<Engine::Animation>(), "Hide");
  if (completion) completion();
}

void RaidedWidgetView::DeclareFields(Framework::Fields<RaidedWidgetView> fields) {
  UIView::DeclareFields(fields);
  fields("Avatar", &RaidedWidgetView::Avatar);
}

}  // namespace Zendrik::Game
