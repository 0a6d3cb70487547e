#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUI.h"

#include <algorithm>

#include "Orvane.DataBinding/Tweens/LookTweens.h"

namespace Zendrik::Game {
namespace {

const Register<ScreenFaderUI> classes;

}  // namespace

void ScreenFaderUI::Fade(FadeType type) {
  // Stop listening to the previous animation first, so that its end doesn't raise FadeComplete.
  _completion = {};
  for (const FadeData& fade : _fadeData) fade.Animation->Stop();

  const auto fade = std::ranges::find(_fadeData, type, &FadeData::FadeType);
  if (fade == _fadeData.end()) return;  // the JSON file has given the fader no animation of this type
  _completion = fade->Animation->Complete.Listen(On<&ScreenFaderUI::Complete>(this));
  fade->Animation->Play();
}

void ScreenFaderUI::DeclareFields(Framework::Fields<ScreenFaderUI> fields) {
  UIView::DeclareFields(fields);
  fields("FadeData", &ScreenFaderUI::_fadeData);
}

}  // namespace Zendrik::Game
