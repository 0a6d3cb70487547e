// A behaviour is a component that joins a widget, here a label, to a member of the screen's model
// (Orvane.DataBinding/Binding/Behaviours.h). JSON files can put these components on labels, and no other code uses
// them.

#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Behaviours/NumberFormat.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Zendrik.Scripts/Interface/Behaviours/TermBehaviours.h"
#include "Zendrik.Scripts/Interface/Values/FormattedText.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"

namespace Zendrik::Game {
namespace {

enum class FormatType { Reward, Price, LongReward };

// "12.3K" for a reward, which is rounded down, "12.4K" for a price, which is rounded up, or "12,345" for a LongReward.
std::string FormatCount(std::int64_t number, FormatType type) {
  switch (type) {
    case FormatType::Reward:
      return NumberFormatter::AsReward(number);
    case FormatType::Price:
      return NumberFormatter::AsPrice(number);
    case FormatType::LongReward:
      return NumberFormatter::AsLargeReward(number);
  }
  throw Framework::ArgumentRangeError("Type");
}

struct Int64ToFormattedCounterTextViewBehaviour : DataBinding::WidgetBehaviour<std::int64_t, Engine::Text> {
  std::string Format;  // a text in which "{0}" stands for the number
  FormatType Type = FormatType::Reward;

  void UpdateValue(const std::int64_t& value) override {
    Widget().SetText(DataBinding::FormatText(Format, FormatCount(value, Type)));
  }
  using Self = Int64ToFormattedCounterTextViewBehaviour;
  static constexpr Framework::MembersAfter<WithWidget, &Self::Format, &Self::Type> DeclareFields{};
};

// Puts a number of the model into the label's translated text.
struct Int64ToFormattedParamLocalizeViewBehaviour : ParamLocalizeBehaviour<std::int64_t> {
  FormatType Type = FormatType::Reward;

  void UpdateValue(const std::int64_t& value) override { SetParameter(FormatCount(value, Type)); }
  using Self = Int64ToFormattedParamLocalizeViewBehaviour;
  static constexpr Framework::MembersAfter<ParamLocalizeBehaviour, &Self::Type> DeclareFields{};
};

// A FormattedText is a label whose text is put together from several parts. ParameterIndices says which part the number
// is.
struct LongToFormattedTextLongParamViewBehaviour : DataBinding::WidgetBehaviour<std::int64_t, FormattedText> {
  std::vector<int> ParameterIndices;

  void UpdateValue(const std::int64_t& value) override {
    ParameterReference<LongAmount>{Widget(), ParameterIndices}.Get().SetValue(value);
  }
  using Self = LongToFormattedTextLongParamViewBehaviour;
  static constexpr Framework::MembersAfter<WithWidget, &Self::ParameterIndices> DeclareFields{};
};

struct TimeSpanToTimerViewBehaviour : DataBinding::WidgetBehaviour<std::chrono::milliseconds, TimerView> {
  void UpdateValue(const std::chrono::milliseconds& value) override { Widget().Set(value); }
};

const Engine::Register<Int64ToFormattedCounterTextViewBehaviour, Int64ToFormattedParamLocalizeViewBehaviour,
                       LongToFormattedTextLongParamViewBehaviour, TimeSpanToTimerViewBehaviour>
    classes;

}  // namespace
}  // namespace Zendrik::Game
