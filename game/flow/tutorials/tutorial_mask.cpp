#include "game/flow/tutorials/tutorial_mask.h"

#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/ui/kit/display.h"

COMPONENT(TutorialMask_138, img_BG, img_mask, img_handFinger, mat_BG, tip_line, tip_text,
          sprite_knob, sprite_lineHorizontal, sprite_lineVertical, _handLoopOffset, _bgColor)

using engine::Colour, engine::Ease, engine::RectTransform, engine::Ref, engine::Vec2;
using Mask = TutorialMask_138;
namespace tween = engine::tween;

namespace {

constexpr Colour clear{0, 0, 0, 0};
constexpr float gap = 30;  // between the hole and the tip's line

// Layout of a tip on each side of the hole. `out` points away from the hole.
struct Side {
  Vec2 out, line;
  float begins, ends;  // distance from the line when the text starts and stops moving
  engine::Label::Align align;
  engine::Label::Vertical vertical;
};

const Side& layoutOf(Mask::Directions side) {
  using Align = engine::Label::Align;
  using Vertical = engine::Label::Vertical;
  static constexpr Side sides[] = {{{0, 1}, {300, 40}, 0, 120, Align::Centre, Vertical::Bottom},
                                   {{0, -1}, {300, 40}, 0, 120, Align::Centre, Vertical::Top},
                                   {{-1, 0}, {25, 300}, 250, 335, Align::Right, Vertical::Middle},
                                   {{1, 0}, {25, 300}, 250, 355, Align::Left, Vertical::Middle}};
  return sides[int(side)];
}

Ref<RectTransform> rectOf(const Ref<engine::Image>& image) { return image->get<RectTransform>(); }

void stopTweens(const Ref<engine::Component>& part) {
  for (const Ref<engine::Object>& moved : std::initializer_list<Ref<engine::Object>>{
           part, part->get<RectTransform>(), Ref(&part->object())})
    tween::kill(moved);
}

}  // namespace

void Mask::created() {
  object().setActive(false);
  IsActive = false;
  ActivateFinger(false);
  _tipLineColor = tip_line->colour;
  _tipTextColor = tip_text->colour;
  display::show(tip_line, false);
  display::show(tip_text, false);
}

// --- The hole ---

void Mask::veil(Colour colour) { mat_BG->colour("_Color", colour); }

void Mask::ShowMask(Ref<RectTransform> control) {
  ShowMask([control] { return control->onScreen(); });
}

void Mask::ShowMask(std::function<engine::Rect()> onScreen, bool knob) {
  const engine::Rect area = onScreen();
  ShowMask(area.centre(), area.size() / get<engine::Canvas>()->scale(), knob);
  lit_ = std::move(onScreen);
}

// Waits a frame, until the other canvases have adapted.
engine::Routine Mask::follow() {
  co_await engine::nextFrame();
  if (!lit_ || fade_.isActive()) co_return;
  const engine::Rect area = lit_();
  const auto hole = rectOf(img_mask);
  const Vec2 place = get<RectTransform>()->fromScreen(area.centre());
  const Vec2 size = area.size() / get<engine::Canvas>()->scale();
  if (distance(place, hole->anchored) < 1 && distance(size, hole->size) < 1) co_return;
  hole->anchored = place;
  hole->size = size;
  if (img_handFinger->object().isActive()) ActivateFinger();
  if (!tip_.text.empty()) ShowTip(tip_.text, tip_.direction, tip_.offset.x, tip_.offset.y, 0);
}

void Mask::ShowMask(Vec2 screenPoint, Vec2 squareSize, bool knob) {
  const bool wasActive = object().isActiveInHierarchy();
  lit_ = {};
  object().setActive(true);
  fade_.kill();  // the end of the last fade would hide the mask
  veil(_bgColor);
  img_mask->picture = knob ? sprite_knob : nullptr;
  stopTweens(img_mask);
  const auto hole = rectOf(img_mask);
  hole->anchored = get<RectTransform>()->fromScreen(screenPoint);
  hole->size = squareSize;
  img_mask->object().localScale(1);
  tween::scale(&img_mask->object(), {1.3f, 1.3f}, 0.4f)
      .from()
      .ease(Ease::InOutElastic, 0.2f)
      .delay(wasActive ? 0 : 0.2f);
  IsActive = true;
}

// The shader needs pixels.
void Mask::lateFrame() {
  const engine::Rect hole = rectOf(img_mask)->onScreen();
  const Vec2 middle = hole.centre(), half = hole.size() / 2;
  mat_BG->colour("_Hole", {middle.x, middle.y, half.x, half.y});
  const bool isRound = img_mask->picture && img_mask->picture == sprite_knob;
  mat_BG->number("_Round", isRound ? std::min(half.x, half.y) : 10);
}

bool Mask::accepts(Vec2 screen) const {
  return !fade_.isActive() && !rectOf(img_mask)->onScreen().contains(screen);
}

void Mask::ActivateFinger(bool showHand) {
  stopTweens(img_handFinger);
  display::show(img_handFinger, showHand);
  if (!showHand) return;
  const auto finger = rectOf(img_handFinger);
  finger->anchored = rectOf(img_mask)->anchored;
  tween::anchored(finger, finger->anchored + _handLoopOffset, 0.65f)
      .ease(Ease::InOutSine)
      .loops(-1, true);
}

void Mask::Hide() {
  if (!object().isActiveInHierarchy()) return;
  fade_.kill();
  const Colour from = mat_BG->colour("_Color");
  fade_ = tween::value(Ref(this), 0, 1, 0.3f, [this, from](float share) {
            veil(lerp(from, clear, share));
          }).onEnd([this] {
    IsActive = false;
    object().setActive(false);
  });
  const auto hole = rectOf(img_mask);
  tween::sized(hole, hole->size * 1.2f, 0.2f).ease(Ease::InOutBounce);
}

// --- The tip ---

void Mask::ShowTip(const std::string& text, Directions direction, float offsetX, float offsetY,
                   float delay) {
  stopTweens(tip_line);
  stopTweens(tip_text);
  IsActive = true;
  tip_ = {text, direction, {offsetX, offsetY}};
  if (text.empty()) return hideTip();

  using enum Directions;
  const Directions opposite[] = {Down, Up, Right, Left};
  Vec2 offset{offsetX, offsetY};
  if (!hasRoom(direction, offset)) {
    offset = {};
    for (const Directions other : {direction, opposite[int(direction)], Down, Up, Left, Right})
      if (hasRoom(other, offset)) {
        direction = other;
        break;
      }
  }
  _direction = direction;
  tip_text->text(text);
  display::show(tip_line, true);
  display::show(tip_text, true);
  tip_line->colour = tip_text->colour = clear;
  tween::colour(tip_line, _tipLineColor, 0.7f).delay(delay);
  tween::colour(tip_text, _tipTextColor, 0.7f).delay(delay);
  layOutTip(direction, offset, delay);
}

void Mask::hideTip() {
  if (!tip_line->object().isActive() && !tip_text->object().isActive()) return;
  tween::colour(tip_line, clear, 0.8f);
  tween::colour(tip_text, clear, 0.8f).onEnd([this] {
    display::show(tip_line, false);
    display::show(tip_text, false);
  });
  const auto words = tip_text->get<RectTransform>();
  const Vec2 out = layoutOf(_direction).out;
  Vec2 goal = words->anchored;
  (out.x != 0 ? goal.x : goal.y) = -100 * (out.x + out.y);
  tween::anchored(words, goal, 0.8f);
}

// Above and below the hole, only the height matters, as the text can move sideways.
bool Mask::hasRoom(Directions side, Vec2 offset) const {
  constexpr float twoLines = 50;
  const Vec2 text = tip_text->get<RectTransform>()->size, out = layoutOf(side).out;
  const Vec2 at = lineAt(side, offset) + out * layoutOf(side).ends;
  const Vec2 left = get<RectTransform>()->realSize() / 2 - Vec2{std::abs(at.x), std::abs(at.y)};
  return out.x != 0 ? left.x >= text.x / 2 && left.y >= twoLines : left.y >= text.y / 2;
}

Vec2 Mask::lineAt(Directions side, Vec2 offset) const {
  const auto hole = rectOf(img_mask);
  const Vec2 out = layoutOf(side).out;
  return hole->anchored + offset +
         Vec2{out.x * (hole->size.x / 2 + gap), out.y * (hole->size.y / 2 + gap)};
}

void Mask::layOutTip(Directions side, Vec2 offset, float delay) {
  const auto line = rectOf(tip_line), words = tip_text->get<RectTransform>();
  const auto& [out, lineSize, begins, ends, align, vertical] = layoutOf(side);
  tip_line->picture = out.x != 0 ? sprite_lineVertical : sprite_lineHorizontal;
  line->size = lineSize;
  line->anchored = lineAt(side, offset);
  tip_text->align = align;
  tip_text->vertical = vertical;
  // Above and below the hole, moves a long text sideways to keep it on the screen.
  const float reach = get<RectTransform>()->realSize().x / 2 - words->size.x / 2 - gap;
  const float aside =
      out.x != 0 ? 0 : std::clamp(line->anchored.x, -reach, reach) - line->anchored.x;
  words->anchored = out * begins + Vec2{aside, 0};
  tween::anchored(words, out * ends + Vec2{aside, 0}, 0.8f).delay(delay);
}
