#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUI.h"

#include <algorithm>

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"

namespace Zendrik::Game {
namespace {

const Register<ScreenFaderUI> classes;

}  // namespace

void ScreenFaderUI::Fade(FadeType type) {
  _completion = {};
  for (const FadeData& fade : _fadeData) fade.Animation->Stop();
  const auto fade = std::ranges::find(_fadeData, type, &FadeData::FadeType);
  if (fade == _fadeData.end()) return;
  _completion = fade->Animation->Complete.Listen(On<&ScreenFaderUI::Complete>(this));
  fade->Animation->Play();
}

bool ScreenFaderUI::WantsWorld(FadeType type) const {
  const auto fade = std::ranges::find(_fadeData, type, &FadeData::FadeType);
  return fade != _fadeData.end() && fade->Stays && _cover->Alpha == 0;
}

void ScreenFaderUI::SetWorld(Engine::Sprite* picture) const {
  _darkness->SetActive(!picture);
  _world->Owner().SetActive(picture != nullptr);
  if (picture) _world->SetSprite(*picture);
}

void ScreenFaderUI::Uncover() const {
  _cover->Alpha = 0;
  SetWorld(nullptr);
}

void ScreenFaderUI::DeclareFields(Framework::Fields<ScreenFaderUI> fields) {
  UIView::DeclareFields(fields);
  fields("Cover", &ScreenFaderUI::_cover);
  fields("Darkness", &ScreenFaderUI::_darkness);
  fields("World", &ScreenFaderUI::_world);
  fields("FadeData", &ScreenFaderUI::_fadeData);
}

}  // namespace Zendrik::Game
