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
    : _component(component), _messages(feedback) {
  component.ShelterName->SetTerm(nameTerm);
  DataBinding::AnimationExtension::Reset(*component.RootAnimation);  // hides the panel for now
}

void BuilderProgressView::SetPercent(int percent) const {
  if (_component) _component->Percent->SetText(fmt::format("{}%", percent));
}

// While the game shows short messages (widgets) in the same place, the panel is hidden.
void BuilderProgressView::Activate() {
  IUIFeedbackContext& feedback = _messages.Feedback();
  if (!feedback.WidgetsQueueIsActive) Show();
  Listen(feedback.OnWidgetsQueueComplete, [this] { Show(); });  // after the last message
  Listen(feedback.OnWidgetEnqueue, [this] {                     // before each message
    const bool isShown = _isActivated;
    if (!isShown) return;
    _isActivated = false;
    _motion.Start(Hide());
  });
}

void BuilderProgressView::Show() {
  if (!_component || _isActivated) return;
  _isActivated = true;

  // `Hide` may still be letting the panel disappear. Meanwhile, it holds back the game's short messages, which appear
  // in the same place. Stop `Hide`, and let the messages come.
  _motion.Stop();
  ReleaseMessages();

  // While the whole screen is hidden, the animation can't play. Then only its last frame is shown.
  Engine::Animation& animation = *_component->RootAnimation;
  if (animation.IsActiveInScene()) {
    DataBinding::AnimationExtension::PlayFromStart(animation);
  } else {
    DataBinding::AnimationExtension::SetLastFrame(animation);
  }
}

// Short messages that need the panel's place wait until it has disappeared.
Awaiter<> BuilderProgressView::Hide() {
  HoldMessages();
  co_await DataBinding::AnimationExtension::PlayInvertAsync(_component->RootAnimation);
  ReleaseMessages();
}

}  // namespace Zendrik::Game
