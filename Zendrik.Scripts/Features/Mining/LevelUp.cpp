#include "Zendrik.Scripts/Features/Mining/LevelUp.h"

#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Interface/Progress/Counting.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Services<AutorewardLvlUpViewModel> services;

}  // namespace

void AutorewardLvlUpModel::DeclareFields(Framework::Fields<AutorewardLvlUpModel> fields) {
  using Self = AutorewardLvlUpModel;
  Members<&Self::IsActive, &Self::ResourcesRate, &Self::LvlText, &Self::Animation, &Self::Close, &Self::SkipAnimation,
          &Self::AnimationCountAutofarmEvent, &Self::AnimationResourceCountEvent>()(fields);
}

Awaiter<> AutorewardLvlUpViewModel::ShowLevel() {
  Show();
  co_await WaitUntilHidden();
}

// The screen shows how many supplies the mine brings in a minute. At first, this is the number of the previous level.
// CountRate then lets it rise.
void AutorewardLvlUpViewModel::HandleInstanceCreation() {
  const auto showLevel = [this] { Model().LvlText.SetValue(std::to_string(Level())); };
  showLevel();
  const std::int64_t previousRate = _mining.CalcMiningPerMinute(Level() - 1);
  Model().ResourcesRate.SetValue(NumberFormatter::AsReward(previousRate));

  // Two events tell how far the screen's animation is. At the first one, the level is shown once more, in case it has
  // changed. At the second one, the supplies in a minute begin to count up.
  OnCommand(Model().AnimationCountAutofarmEvent, showLevel);
  OnCommand(Model().AnimationResourceCountEvent, [this] { CountRate(); });
  OnCommand(Model().SkipAnimation, [this] { SkipAnimation(); });
  OnCommand(Model().Close, [this] {
    if (IsCompleted()) Hide();  // the screen can only be closed when its animation is over
  });
}

std::int64_t AutorewardLvlUpViewModel::Level() const {
  return _user.GetCounter("afk_rewards_level").Amount();
}

bool AutorewardLvlUpViewModel::IsCompleted() const {
  return !Model().Animation.Value()->IsPlaying();
}

// Lets the supplies per minute count up. If the player skips the animation, the number jumps to the end.
void AutorewardLvlUpViewModel::CountRate() {
  constexpr float seconds = 0.4f;
  const std::int64_t previousRate = _mining.CalcMiningPerMinute(Level() - 1);
  const std::int64_t rate = _mining.CalcMiningPerMinute(Level());
  const auto showRate = [this](std::int64_t value) {
    Model().ResourcesRate.SetValue(NumberFormatter::AsReward(value));
  };
  StartTask(AnimateValue(previousRate, rate, seconds, showRate, /*isComplete=*/[this] { return IsCompleted(); }));
}

void AutorewardLvlUpViewModel::SkipAnimation() {
  if (IsCompleted()) return;
  AnimationExtension::SetLastFrame(*Model().Animation.Value());
  CountRate();  // as the animation is over now, this shows the final number without counting
}

}  // namespace Zendrik::Game
