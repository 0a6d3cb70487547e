/*
 * Walks the tree of a view and gathers one line of text for each problem it finds. Terms, clip
 * events and bindings are checked on every object, hidden or not, because they would fail as soon
 * as the object is used. Size, contrast, reach and sound are judged only on what is seen. Labels
 * of buttons are collected on the way and compared in pairs after the walk, so their problems come
 * last. Reach is asked of the event system, so the view has to be laid out in the running scene;
 * nothing is kept between calls.
 */
#include "Zendrik.Scripts/ScreenTests/Inspection.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Engine/Animation/Animation.h"
#include "Engine/Input/EventSystem.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Zendrik.Scripts/Common/Audio/ButtonParams.h"
#include "Zendrik.Scripts/Features/Store/Screen/BannerScroll.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {
namespace {

using namespace Engine;

// A clip event is answered by the components of the animated object itself; those of its parents
// and children don't count. "SetActive" is accepted without a search, as it belongs to the object
// and not to a component.
bool Offers(const Object& object, std::string_view method) {
  return method == "SetActive" || std::ranges::any_of(object.Components(), [&](const auto& component) {
           const std::vector<Method>& methods = component->RuntimeClass().CallableMethods();
           return std::ranges::find(methods, method, &Method::Name) != methods.end();
         });
}

// Those of a tooltip would show only at a tap.
std::vector<std::string> TermsOf(const Object& object) {
  // May hold empty terms, which Inspect skips. Each kind of tooltip data is asked for in turn, and
  // the kinds that aren't active give null.
  std::vector<std::string> terms;
  if (const auto* const localize = object.Find<Localize>()) terms.push_back(localize->Term());
  const auto* const tooltip = object.Find<TooltipInstancer>();
  if (!tooltip) return terms;
  if (const auto* const data = tooltip->GetActiveData<BigTextTooltipData>()) terms.push_back(data->BigTextLocale);
  if (const auto* const data = tooltip->GetActiveData<SmallTextTooltipData>()) terms.push_back(data->SmallTextLocale);
  if (const auto* const data = tooltip->GetActiveData<RewardTooltipData>()) terms.push_back(data->HeaderLocale);
  return terms;
}

// A canvas group rules all that is below it, so the whole chain of parents is searched. One that
// is fully transparent or lets touches through hides the object, as views often fade out while
// they stay active. An alpha of 0.01 still counts as seen.
bool IsSeen(const Object& object) {
  for (const Object* above = &object; above; above = above->Parent()) {
    const auto* const group = above->Find<CanvasGroup>();
    if (group && (group->Alpha == 0 || !group->BlocksRaycasts)) return false;
  }
  return object.IsActiveInScene();
}

// A small one at its middle; one that lies behind a whole window anywhere.
bool IsWithinReach(const Button& button) {
  const Rect area = button.Rectangle().ScreenArea();
  const auto* const list = button.Owner().FindInParents<ScrollView>();
  if (list && !list->Viewport().ScreenArea().Contains(area.Center())) return true;  // once it is scrolled to
  const auto* const pages = button.Owner().FindInParents<BannerScrollMonoComponent>();
  // A banner on another page is reached by turning the pages, just as an entry of a list is by
  // scrolling.
  if (pages && !pages->Rectangle().ScreenArea().Contains(area.Center())) return true;
  // The touch may land on a picture or a text inside the button, so it is the button found from
  // there that is compared. Hitting nothing counts as out of reach.
  const auto isHitAt = [&](Vector2 share) {
    const Object* const hit = EventSystem::HitAt(area.At(share));
    return hit && hit->FindInParents<Button>() == &button;
  };
  // A button higher than 900 is taken for the backdrop of a window, whose middle is covered by the
  // window itself. Two points near its left edge are tried as well, at 2% and 98% of its height;
  // one free point is enough.
  const Vector2 size = button.Rectangle().Area().Size();
  return isHitAt({0.5f, 0.5f}) || (size.Y > 900 && (isHitAt({0.02f, 0.02f}) || isHitAt({0.02f, 0.98f})));
}

// Returns 1 for two colours of the same brightness, and 21 for black and white.
float ContrastOf(const Color& one, const Color& other) {
  // The 0.05 keeps black from dividing by zero and sets the scale: white gives 1.05 and black
  // 0.05, a ratio of 21. The order of the two colours doesn't matter.
  const auto brightness = [](const Color& color) {
    const auto light = [](float part) { return std::pow(part, 2.2f); };
    return 0.05f + 0.2126f * light(color.R) + 0.7152f * light(color.G) + 0.0722f * light(color.B);
  };
  // The form with braces returns values. With two plain arguments std::minmax would return
  // references to temporaries that are gone by the next line.
  const auto [darker, brighter] = std::minmax({brightness(one), brightness(other)});
  return brighter / darker;
}

// Returns whether the text is nearly as bright as the plain box behind it, like white on gold. A text on a picture is
// not judged.
bool FadesIntoItsGround(const Text& text) {
  // White text on a grey of 0.75 has a contrast of about 1.8 and is reported; on a grey of 0.5 it
  // has about 3.9 and passes.
  constexpr float LeastContrast = 1.9f;
  const auto* const ground = text.Owner().FindInParents<Image>();
  const Sprite* const sprite = ground ? ground->Sprite() : nullptr;
  // A sprite with a left border is stretched as a box and has one plain colour; any other is taken
  // for a picture. This is also false without an image, which guards the use of the ground below.
  const bool isBox = sprite && sprite->Border.Left > 0;
  return isBox && ground->Color().A > 0.9f && ContrastOf(text.Color(), ground->Color()) < LeastContrast;
}

// The two must be alike in width and height and share a row or a column, each within 2. Buttons of
// 200x80 with centres at (100, 50) and (320, 51) are in line; with the second at (320, 150) they
// aren't.
bool AreInLine(const Rect& one, const Rect& other) {
  const Vector2 apart = one.Center() - other.Center(), grown = one.Size() - other.Size();
  return std::max(std::abs(grown.X), std::abs(grown.Y)) < 2 && std::min(std::abs(apart.X), std::abs(apart.Y)) < 2;
}

// Each shrinks its letters by itself.
void CompareLetters(const std::vector<std::pair<Rect, Text*>>& labels, std::vector<std::string>& problems) {
  // The inner loop stops at the outer one, so each pair is met once and no label is compared with
  // itself. Only labels meant to have the same size are compared: two of size 40 shown at 40 and
  // 31 are reported, while a difference below 1 is let pass.
  for (auto one = labels.begin(); one != labels.end(); ++one) {
    for (auto other = labels.begin(); other != one; ++other) {
      Text &label = *one->second, &beside = *other->second;
      if (!AreInLine(one->first, other->first) || label.Size() != beside.Size()) continue;
      if (std::abs(label.ShownSize() - beside.ShownSize()) < 1) continue;
      problems.push_back(fmt::format("\"{}\" has letters of {:.0f}, and \"{}\" beside it of {:.0f}", label.Value(),
                                     label.ShownSize(), beside.Value(), beside.ShownSize()));
    }
  }
}

}  // namespace

std::vector<std::string> Inspect(Object& view) {
  std::vector<std::string> problems;
  std::vector<std::pair<Rect, Text*>> labels;
  view.ForTree([&](Object& object) {
    const auto report = [&](const std::string& what) {
      // The name of the parent is part of the message, so the view itself must have a parent too.
      problems.push_back(fmt::format("{}/{} {}", object.Parent()->Name(), object.Name(), what));
    };
    for (const std::string& term : TermsOf(object)) {
      if (!term.empty() && !Localization::HasTerm(term)) report("names the unknown term " + term);
    }
    if (auto* const animation = object.Find<Animation>()) {
      for (const ClipState& state : animation->States()) {
        // A state may have no clip, and then it has no events to check.
        if (!state.Clip) continue;
        for (const ClipEvent& event : state.Clip->Events) {
          if (!Offers(object, event.Method)) report("has nobody for the clip event " + event.Method);
        }
      }
    }
    if (const auto* const brain = object.Find<DataBinding::UIBindingBrain>()) {
      for (const std::string& member : brain->UnboundMembers()) report("binds nothing to " + member);
    }
    // Ends the turn of this object only; the walk goes on.
    if (!IsSeen(object)) return;
    auto* const text = object.Find<Text>();
    if (text && text->IsEnabled() && text->Overflows()) report("is cut off: " + text->Value());
    const bool hasWords = text && text->IsEnabled() && !text->Value().empty();
    if (hasWords && FadesIntoItsGround(*text)) report("can hardly be read: " + text->Value());
    const auto* const above = hasWords ? object.FindInParents<Button>() : nullptr;
    // The area is that of the button and not of the text, because it is the buttons that have to
    // stand in line. The pointers are used right after the walk, while the view still lives.
    if (above) labels.emplace_back(above->Rectangle().ScreenArea(), text);
    const auto* const button = object.Find<Button>();
    if (button && button->CanBeUsed() && !IsWithinReach(*button)) report("is out of a finger's reach");
    // An unseen one closes a window, which has its own.
    if (button && object.Find<Image>() && !object.Find<ButtonParams>()) report("is pressed without a sound");
  });
  CompareLetters(labels, problems);
  return problems;
}

}  // namespace Zendrik::Game
