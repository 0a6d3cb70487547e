#include "Zendrik.Scripts/Interface/Behaviours/TermBehaviours.h"

#include <algorithm>

#include "Engine/Interface/Text.h"

namespace Zendrik::Game {
namespace {

// Shows the text with this key (Content/**/*.terms) in the player's language. If the key is empty, hides the label.
struct StringToLocalizeBehaviour : DataBinding::WidgetBehaviour<std::string, Engine::Localize> {
  void UpdateValue(const std::string& value) override {
    Widget().Owner().SetActive(!value.empty());
    Widget().SetTerm(value);
  }
};

// Puts a text of the model, such as a name, into the label's translated text. If the text of the model is empty, the
// label shows nothing.
struct StringToParamLocalizeViewBehaviour : ParamLocalizeBehaviour<std::string> {
  std::optional<std::string> StartValue() override { return ""; }
  // Called when the value in the model has changed. Shows the translated text with this value in it: "Hi Ann!". If the
  // value is empty, shows nothing, because "Hi !" would look wrong.
  void UpdateValue(const std::string& value) override {
    // If the translated text is on another object, `label` is null, and the text is shown even without a value.
    auto* const label = Owner().Find<Engine::Text>();
    if (value.empty() && label) {
      label->SetText("");
    } else {
      SetParameter(value);  // also writes the text again
    }
  }
};

// Puts several texts of the model into the label's translated text. If ParamsName is ["NAME", "ITEM"], the first text
// replaces {[NAME]}, and the second one {[ITEM]}.
struct StringTo2ParamsLocalizeViewBehaviour : DataBinding::WidgetBehaviour<std::vector<std::string>, Engine::Localize> {
  std::vector<std::string> ParamsName;

  // Called when one of the texts in the model has changed. Puts them into the translated text, and shows it.
  void UpdateValue(const std::vector<std::string>& values) override {
    const std::size_t count = std::min(values.size(), ParamsName.size());
    for (std::size_t i = 0; i < count; ++i) {
      ParametersOf(Widget()).SetParameterValue(ParamsName[i], values[i], /*refreshLabels=*/false);
    }
    Widget().Refresh();
  }
  static constexpr Framework::MembersAfter<WithWidget, &StringTo2ParamsLocalizeViewBehaviour::ParamsName>
      DeclareFields{};
};

const Engine::Register<StringToLocalizeBehaviour, StringToParamLocalizeViewBehaviour,
                       StringTo2ParamsLocalizeViewBehaviour>
    classes;

}  // namespace

Engine::LocalizationParamsManager& ParametersOf(Engine::Localize& label) {
  auto* const own = label.Owner().Find<Engine::LocalizationParamsManager>();
  return own ? *own : label.Owner().Add<Engine::LocalizationParamsManager>();
}

}  // namespace Zendrik::Game
