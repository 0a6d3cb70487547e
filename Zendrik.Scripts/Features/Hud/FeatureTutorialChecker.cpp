/*
 * Answers what the tutorial already allows by comparing the player's progress with step names from
 * a configuration. StartAsync loads this configuration and Dispose releases it. The queries keep
 * no result of their own: they read the user's story lines afresh at each call.
 */
#include "Zendrik.Scripts/Features/Hud/FeatureTutorialChecker.h"

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"

namespace Zendrik::Game {

const Engine::Register<TutorialStepAmountConfig> classes;
const Services<FeatureTutorialChecker> services;

Awaiter<> FeatureTutorialChecker::StartAsync(CancellationToken) {
  _stepAmountConfig = co_await ViewDescriptionManager::GetViewDescription<TutorialStepAmountConfig>(
      TutorialStepAmountConfig::TutorialStepAmountId);
}

void FeatureTutorialChecker::Dispose() {
  // The exchange leaves null behind, so a query after Dispose answers as it did before loading:
  // camera blocked, no widget.
  ViewDescriptionManager::Release(std::exchange(_stepAmountConfig, nullptr));
}

bool FeatureTutorialChecker::CanShowNewLocationWidget() const {
  return _stepAmountConfig && IsCompleted(_stepAmountConfig->LockNewLocationWidget);
}

bool FeatureTutorialChecker::CheckTutorialOnCameraCanMoveStep() const {
  const Shared::StoryLineStepDescription* const step = _user.GetStoryLine("tutorial").TryGetActiveStep();
  return _stepAmountConfig && step && step->Id() == _stepAmountConfig->CameraCanMoveTutorStep;
}

// While this returns true, the player can't move the camera.
bool FeatureTutorialChecker::IsBlockedByStoryLine() const {
  // "main" is the story of the bases. Some configurations don't have it.
  const bool isBaseStoryPlaying =
      _user.Metadata().StoryLines.Contains("main") && _user.GetStoryLine("main").TryGetActiveStep();
  // An active base story blocks the camera even if the tutorial step is completed.
  if (isBaseStoryPlaying) return true;
  // Until this configuration has been loaded, the camera stays blocked.
  return !_stepAmountConfig || !IsCompleted(_stepAmountConfig->CameraCanMoveTutorStep);
}

bool FeatureTutorialChecker::IsCompleted(std::string_view step) const {
  // A step that the metadata lacks counts as completed, so it locks nothing. The order matters:
  // GetStoryLineStep is asked just for known steps.
  return !_user.Metadata().StoryLineSteps.Contains(step) || _user.GetStoryLineStep(step).Value();
}

}  // namespace Zendrik::Game
