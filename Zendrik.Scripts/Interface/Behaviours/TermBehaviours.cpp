#include "Zendrik.Scripts/Interface/Behaviours/TermBehaviours.h"

#include <algorithm>

#include "Engine/Interface/Text.h"

namespace Zendrik::Game {
namespace {

// The text is a term. Without one the label is switched off.
struct StringToLocalizeBehaviour : DataBinding::WidgetBehaviour<std::string, Engine::Localize> {
  void UpdateValue(const std::string& value) override {
    Widget().Owner().SetActive(!value.empty());
    Widget().SetTerm(value);
  }
};

// An empty value empties the whole label.
struct StringToParamLocalizeViewBehaviour : ParamLocalizeBehaviour<std::string> {
  std::optional<std::string> StartValue() override { return ""; }
  void UpdateValue(const std::string& value) override {
    auto* const text = value.empty() ? Owner().Find<Engine::Text>() : nullptr;
    text ? text->SetText("") : SetParameter(value);
  }
};

struct StringTo2ParamsLocalizeViewBehaviour : DataBinding::WidgetBehaviour<std::vector<std::string>, Engine::Localize> {
  std::vector<std::string> ParamsName;

  void UpdateValue(const std::vector<std::string>& values) override {
    for (std::size_t i = 0; i < std::min(values.size(), ParamsName.size()); ++i) {
      ParametersOf(Widget()).SetParameterValue(ParamsName[i], values[i], false);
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
