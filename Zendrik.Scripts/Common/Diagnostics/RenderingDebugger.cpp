/*
 * Measures frame times while the report text is visible, and about every half second replaces the
 * text with new figures and starts counting again.
 */
#include "Zendrik.Scripts/Common/Diagnostics/RenderingDebugger.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Graphics.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<RenderingDebugger> classes;

constexpr float SecondsBetweenReports = 0.5f;

}  // namespace

void RenderingDebugger::DeclareFields(Framework::Fields<RenderingDebugger> fields) {
  fields("Report", &RenderingDebugger::_report);
}

void RenderingDebugger::SetShown(bool isShown) {
  _report->Owner().SetActive(isShown);
}

void RenderingDebugger::Update() {
  // While the text is hidden, nothing is counted, and the sums of an unfinished interval stay.
  if (!_report->IsActiveInScene()) return;
  const float frameSeconds = Engine::Time::UnscaledDelta();
  ++_frames;
  _seconds += frameSeconds;
  _longest = std::max(_longest, frameSeconds);
  if (_seconds < SecondsBetweenReports) return;

  // 30 frames that add up to 0.5 seconds give 16.7 ms and 60 fps. Draws isn't averaged.
  const float averageSeconds = _seconds / static_cast<float>(_frames);
  _report->SetText(fmt::format("{:.0f} fps   {:.1f} ms, at most {:.1f} ms   {} draws", 1 / averageSeconds,
                               averageSeconds * 1000, _longest * 1000, Engine::Graphics::Draws));
  _frames = 0;
  _seconds = _longest = 0;
}

}  // namespace Zendrik::Game
