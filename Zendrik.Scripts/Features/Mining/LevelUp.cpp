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

void AutorewardLvlUpViewModel::HandleInstanceCreation() {
  const auto showLevel = [this] { Model().LvlText.SetValue(std::to_string(Level())); };
  showLevel();
  Model().ResourcesRate.SetValue(NumberFormatter::AsReward(_mining.CalcMiningPerMinute(Level() - 1)));
  OnCommand(Model().AnimationCountAutofarmEvent, showLevel);
  OnCommand(Model().AnimationResourceCountEvent, [this] { CountRate(); });
  OnCommand(Model().SkipAnimation, [this] { SkipAnimation(); });
  OnCommand(Model().Close, [this] {
    if (IsCompleted()) Hide();
  });
}

std::int64_t AutorewardLvlUpViewModel::Level() const {
  return _user.GetCounter("afk_rewards_level").Amount();
}

bool AutorewardLvlUpViewModel::IsCompleted() const {
  return !Model().Animation.Value()->IsPlaying();
}

void AutorewardLvlUpViewModel::CountRate() {
  StartTask(AnimateValue(
      _mining.CalcMiningPerMinute(Level() - 1), _mining.CalcMiningPerMinute(Level()), 0.4f,
      [this](std::int64_t rate) { Model().ResourcesRate.SetValue(NumberFormatter::AsReward(rate)); },
      [this] { return IsCompleted(); }));
}

void AutorewardLvlUpViewModel::SkipAnimation() {
  if (IsCompleted()) return;
  AnimationExtension::SetLastFrame(*Model().Animation.Value());
  CountRate();
}

}  // namespace Zendrik::Game
