/*
 * Passes the fields of StatsBar by name to RECORD and defines its methods for size, colour, value
 * and animation. Each body consists solely of UNBUILT(), so the code here reads and writes none of
 * the listed fields, and no method calls another.
 */
#include "game/ui/stats_bar.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(StatsBar, img_bar_Bg, img_bar_current, txt_bar_value, anim_bar, img_bar_additionalFill,
       img_bar_valueIndicator, img_bar_prev, playPreviousAnimation, flipUI, previousValue,
       barIndicatorVector, barSize, barPreviousTimer, _active)

void StatsBar::SetSize(float value) { UNBUILT(); }

void StatsBar::SetSizeValue(float valueMin, float valueMax, float posY) { UNBUILT(); }

void StatsBar::SetColor(int characterClass) { UNBUILT(); }

// Three colours select this overload, a single int the one above.
void StatsBar::SetColor(engine::Colour colorOld, engine::Colour colorCurrent,
                        engine::Colour colorIndicator) {
  UNBUILT();
}

void StatsBar::UpdateValue(float valueCurrent, float valueMax) { UNBUILT(); }

void StatsBar::UpdateAdditionalFill(float value) { UNBUILT(); }

void StatsBar::Active(bool active) { UNBUILT(); }

void StatsBar::AnimationStart() { UNBUILT(); }

void StatsBar::AnimationStop(engine::Colour resetColor) { UNBUILT(); }
