/*
 * Lays out and fills a bar with a text, an indicator at the end of the fill and a trail that shows
 * recent losses. SetSize gives the width that the indicator's position is calculated from, so it
 * belongs before UpdateValue. UpdateValue turns the value into a share from 0 to 1 and passes it
 * to the fill, the indicator and the trail. The trail moves only during these calls, so they must
 * continue after a loss until it has caught up.
 */
#include "game/ui/hud/stats_bar.h"
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/foundation/constants.h"

RECORD(StatsBar, img_bar_Bg, img_bar_current, txt_bar_value, anim_bar, img_bar_additionalFill,
       img_bar_valueIndicator, img_bar_prev, playPreviousAnimation, flipUI, previousValue,
       barIndicatorVector, barSize, barPreviousTimer, _active)

namespace {

constexpr float trailPause = 0.65f;  // seconds

// Returns the bar's width, which grows with the maximum, but only between 10 and 75 points.
float widthFor(float maximum) {
  // Each entry gives the width per point from its start to the next entry; the last one only ends
  // the range. 25 points give 100 + 10 * 5 + 5 * 6 = 180, and 75 or more give 330.
  constexpr struct {
    int from;
    float each;
  } steps[] = {{10, 5}, {20, 6}, {30, 4}, {40, 3}, {50, 2}, {75, 0}};
  if (maximum <= 0) return 0;
  // Limited before the conversion, so that a huge maximum cannot overflow the int.
  const int points = static_cast<int>(std::ceil(std::min(maximum, 75.f)));
  float width = 100;
  for (std::size_t i = 0; i + 1 < std::size(steps); ++i)
    width +=
        steps[i].each *
        static_cast<float>(std::clamp(points, steps[i].from, steps[i + 1].from) - steps[i].from);
  return width;
}

// Rounding up keeps a remainder such as 0.3 from being shown as 0.
std::string roundedUpText(float value) {
  return std::to_string(engine::toIntTowardZero(std::ceil(value)));
}

}  // namespace

void StatsBar::SetSize(float value) {
  barSize = widthFor(value);
  img_bar_Bg->get<engine::RectTransform>()->realWidth(barSize);
  // moveIndicator changes only x and takes y from here.
  if (img_bar_valueIndicator) barIndicatorVector = img_bar_valueIndicator->object().localPosition();
}

// Sets the horizontal extent by anchors instead of a width. barSize stays as SetSize left it.
void StatsBar::SetSizeValue(float valueMin, float valueMax, float posY) {
  engine::RectTransform& rect = *img_bar_Bg->get<engine::RectTransform>();
  rect.anchorMin.x = valueMin;
  rect.anchorMax.x = valueMax;
  rect.anchored = {0, posY};
  rect.size = {0, 26};
}

void StatsBar::SetColor(int characterClass) {
  switch (CharacterClasses(characterClass)) {
    case CharacterClasses::WIZARD:
      return SetColor({0, 0.34f, 0.78f, 0.55f}, {0, 0.67f, 0.95f, 1}, {0, 0.93f, 1, 0.6f});
    case CharacterClasses::BERSERKER:
      return SetColor({0.72f, 0.2f, 0, 0.55f}, {0.94f, 0.56f, 0, 1}, {1, 0.52f, 0, 0.6f});
    case CharacterClasses::NECROM:
      return SetColor({0.7f, 0, 0.78f, 0.55f}, {0.26f, 0, 0.42f, 1}, {0.92f, 0, 1, 0.6f});
    default:
      // Other classes keep the colours that the bar already has.
      return;
  }
}

void StatsBar::SetColor(engine::Colour colorOld, engine::Colour colorCurrent,
                        engine::Colour colorIndicator) {
  if (img_bar_prev) img_bar_prev->colour = colorOld;
  img_bar_current->colour = colorCurrent;
  if (img_bar_valueIndicator) img_bar_valueIndicator->colour = colorIndicator;
}

void StatsBar::UpdateValue(float valueCurrent, float valueMax) {
  // A maximum of 0 gives an empty bar instead of a division by zero. Values above the maximum fill
  // the bar, but the text still shows them.
  const float fill = valueMax > 0 ? std::clamp(valueCurrent / valueMax, 0.f, 1.f) : 0;
  img_bar_current->fillAmount(fill);
  if (txt_bar_value)
    if (std::string text = roundedUpText(valueCurrent) + " / " + roundedUpText(valueMax);
        text != txt_bar_value->text())
      txt_bar_value->text(std::move(text));
  previousValue = fill;
  moveIndicator(fill);
  moveTrail(fill);
}

void StatsBar::moveIndicator(float fill) {
  if (!img_bar_valueIndicator) return;
  engine::SceneObject& indicator = img_bar_valueIndicator->object();
  // With a barSize of 200 and a fill of 0.25, x is 50, or -50 for a flipped bar.
  indicator.localPosition({flipUI ? -barSize * fill : barSize * fill, barIndicatorVector.y});
  // The comparison with 0 binds more tightly than !=, so this switches the object only when its
  // state has to change.
  if (indicator.isActive() != fill > 0) indicator.setActive(fill > 0);
}

// After a loss, the trail stays for a moment and then shrinks, but at once if the value is 0.
void StatsBar::moveTrail(float fill) {
  if (!img_bar_prev) return;
  const float trail = img_bar_prev->fillAmount();
  // Only catching up resets the timer. A further loss while the trail is shrinking therefore
  // causes no new pause.
  if (trail <= fill) {
    barPreviousTimer = 0;
    return img_bar_prev->fillAmount(fill);
  }
  if (fill != 0 && barPreviousTimer <= trailPause) {
    barPreviousTimer += engine::time::step();
    return;
  }
  // Covers a share of the remaining distance, so the trail slows down near its goal: in a frame of
  // 0.05 seconds, it goes from 0.8 to 0.77 if the fill is 0.5. The clamp stops frames longer than
  // half a second from overshooting.
  const float share = std::clamp(2 * engine::time::unscaledDelta(), 0.f, 1.f);
  img_bar_prev->fillAmount(trail + (fill - trail) * share);
}

void StatsBar::UpdateAdditionalFill(float value) {
  if (img_bar_additionalFill) img_bar_additionalFill->fillAmount(value);
}

void StatsBar::Active(bool active) {
  // Compares with the stored flag, not with the object, so code that switches the object directly
  // would put the two out of step.
  if (_active == active) return;
  _active = active;
  img_bar_Bg->object().setActive(active);
}

void StatsBar::AnimationStart() {
  if (anim_bar && !anim_bar->isPlaying()) anim_bar->play();
}

// The animation may stop halfway, so the colour and the text's scale are reset. If it is not
// playing, resetColor is not applied.
void StatsBar::AnimationStop(engine::Colour resetColor) {
  if (!anim_bar || !anim_bar->isPlaying()) return;
  anim_bar->stop();
  img_bar_current->colour = resetColor;
  if (txt_bar_value) txt_bar_value->object().localScale(1);
}
