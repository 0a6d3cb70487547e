#include "Zendrik.Scripts/Interface/Behaviours/TermBehaviours.h"

#include <algorithm>

#include "Engine/Interface/Text.h"

namespace Zendrik::Game {
namespace {

// The value is the key of a text in Content/**/*.terms.
struct StringToLocalizeBehaviour : DataBinding::WidgetBehaviour<std::string, Engine::Localize> {
  void UpdateValue(const std::string& value) override {
    Widget().Owner().SetActive(!value.empty());
    Widget().SetTerm(value);
  }
};

// Puts a text of the model, such as a name, into the label's translated text: "Hi Ann!"
struct StringToParamLocalizeViewBehaviour : ParamLocalizeBehaviour<std::string> {
  std::optional<std::string> StartValue() override { return ""; }
  void UpdateValue(const std::string& value) override {
    // Without a name, the label is emptied, because "Hi !" would look wrong. But if the label is on another object,
    // `label` is null, and it shows "Hi !" after all.
    auto* const label = Owner().Find<Engine::Text>();
    if (value.empty() && label) {
      label->SetText("");
    } else {
      SetParameter(value);  // also writes the text again
    }
  }
};

// If ParamsName is ["NAME", "ITEM"], the first text of the model replaces {[NAME]} in the label, and the second one
// {[ITEM]}.
struct StringTo2ParamsLocalizeViewBehaviour : DataBinding::WidgetBehaviour<std::vector<std::string>, Engine::Localize> {
  std::vector<std::string> ParamsName;

  void UpdateValue(const std::vector<std::string>& values) override {
    // In the label's text, {[NAME]} stands for the value of the parameter "NAME".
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
