/*
 * Averages the frame rate over an interval and writes it in red, yellow or green. frame() adds up
 * the rate of single frames and, when the interval is over, shows their mean and starts again.
 */
#include "game/dungeon/run/frame_rate.h"

#include "engine/core/time.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/ui/kit/display.h"

COMPONENT(FrameRate, showFPS, fpsText, updateInterval, accum, frames, timeleft, format)

namespace {

engine::Colour colourOf(float rate) {
  if (rate < 10) return {1, 0, 0, 1};
  if (rate < 25) return {1, 0.92156863f, 0.015686275f, 1};
  return {0, 1, 0, 1};
}

}  // namespace

void FrameRate::started() { timeleft = updateInterval; }

void FrameRate::frame() {
  const auto run = GameManager::Instance;
  if (!showFPS || (run && run->screenState == GameManager::ScreenStates::DEATHSCREEN))
    return display::write(fpsText, "");
  display::show(fpsText, true);
  const float delta = engine::time::delta();
  // Dividing the scale by the scaled time gives the real rate: at scale 0.6, a delta of 0.01 means
  // 60 frames per second.
  if (delta > 0) accum += engine::time::scale() / delta;
  ++frames;
  // Real time, so readings also come due during a pause, when the text is left blank.
  timeleft -= engine::time::unscaledDelta();
  if (timeleft > 0) return;
  const float rate = accum / static_cast<float>(frames);
  const bool known = frames <= 240 && engine::time::scale() > 0 && std::isfinite(rate);
  display::write(fpsText, known ? engine::texts::number(rate, "F0") : "");
  if (fpsText) fpsText->colour = colourOf(rate);
  accum = 0;
  frames = 0;
  timeleft = updateInterval;
}
