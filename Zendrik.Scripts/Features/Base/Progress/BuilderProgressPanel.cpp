#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgressPanel.h"

#include <fmt/format.h>

#include "Engine/Interface/Text.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Features/Base/Progress/WeaponStrip.h"

namespace Zendrik::Game {

const Register<BuilderProgressUIComponent> classes;

void BuilderProgressUIComponent::DeclareFields(Framework::Fields<BuilderProgressUIComponent> fields) {
  using Self = BuilderProgressUIComponent;
  Members<&Self::RootAnimation, &Self::ShelterName, &Self::Percent, &Self::Weapon>()(fields);
}

BuilderProgressView::BuilderProgressView(BuilderProgressUIComponent& component, IUIFeedbackContext& feedback,
                                         const std::string& nameTerm)
    : _component(component), _widgets(feedback) {
  component.ShelterName->SetTerm(nameTerm);
  DataBinding::AnimationExtension::Reset(*component.RootAnimation);
}

void BuilderProgressView::SetPercent(int percent) const {
  if (_component) _component->Percent->SetText(fmt::format("{}%", percent));
}

void BuilderProgressView::Activate() {
  IUIFeedbackContext& feedback = _widgets.Feedback();
  if (!feedback.WidgetsQueueIsActive) Show();
  Listen(feedback.OnWidgetsQueueComplete, [this] { Show(); });
  Listen(feedback.OnWidgetEnqueue, [this] {
    if (std::exchange(_isActivated, false)) _motion.Start(Hide());
  });
}

void BuilderProgressView::Show() {
  if (!_component || std::exchange(_isActivated, true)) return;
  _motion.Stop();
  _widgets.Lower();
  Engine::Animation& animation = *_component->RootAnimation;
  // On a screen that is hidden, a clip would never get anywhere.
  animation.IsActiveInScene() ? void(DataBinding::AnimationExtension::PlayFromStart(animation))
                              : DataBinding::AnimationExtension::SetLastFrame(animation);
}

Awaiter<> BuilderProgressView::Hide() {
  _widgets.Raise();
  co_await DataBinding::AnimationExtension::PlayInvertAsync(_component->RootAnimation);
  _widgets.Lower();
}

}  // namespace Zendrik::Game
