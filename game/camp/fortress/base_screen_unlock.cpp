/*
 * Slides a panel with a title, a description and one or two pictures into view, and out again.
 * created() records the full colour of every graphic and switches the object off; Show() fades
 * from transparent to those colours, and Hide() fades back and switches the object off at the end.
 * Both stop the running tweens first, so either may interrupt the other.
 */
#include "game/camp/fortress/base_screen_unlock.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text/label.h"
#include "game/foundation/show.h"

COMPONENT(BaseScreenUnlock, img_preview, img_preview_2, UI, txt_title, txt_description, particles,
          sfx_onShow, sfx_onHide, ShowTest, Hide)

using engine::Ease, engine::Ref, engine::Vec2;
namespace tween = engine::tween;

namespace {

void putAt(const Ref<engine::SceneObject>& panel, float height) {
  panel->localPosition({panel->localPosition().x, height, 0});
}

engine::Tween slide(const Ref<engine::SceneObject>& panel, float height, float amplitude) {
  return tween::moveLocal(panel, {panel->localPosition().x, height}, 1.5f)
      .ease(Ease::OutElastic, amplitude);
}

}  // namespace

void BaseScreenUnlock::created() {
  // Inactive children are included, so graphics that are switched on later fade too. The colours
  // must be read before the first Show(), which changes them.
  for (const auto& graphic :
       object().getAllInChildren<engine::Graphic>(engine::SceneObject::Inactive::Include))
    parts_.push_back({graphic, graphic->colour});
  object().setActive(false);
}

// The slide started by Hide() switches the object off when it ends, so it must not run on beneath
// a new Show().
void BaseScreenUnlock::stopTweens() {
  tween::kill(UI);
  if (particles) tween::kill(particles);
  for (const Part& part : parts_) tween::kill(part.graphic);
}

void BaseScreenUnlock::Show(Ref<engine::Picture> graphics, const std::string& title,
                            const std::string& description, Ref<engine::Picture> graphics_2) {
  stopTweens();
  object().setActive(true);
  img_preview->picture = graphics;
  txt_title->text(title);
  txt_description->text(description);
  for (const Part& part : parts_) {
    // Only the opacity is cleared: {0.2, 0.4, 0.6, 0.8} starts as {0.2, 0.4, 0.6, 0} and returns
    // to 0.8, not to 1.
    part.graphic->colour = part.colour * engine::Colour{1, 1, 1, 0};
    tween::colour(part.graphic, part.colour, 0.45f);
  }
  if (img_preview_2) {
    // Without a second picture its place is switched off, so that the one from an earlier call
    // does not remain.
    img_preview_2->object().setActive(bool(graphics_2));
    img_preview_2->picture = graphics_2;
  }
  // An interrupted punch can leave the panel at an odd size, so the scale is reset before the next
  // one.
  UI->localScale(1);
  tween::punchScale(UI, {0.05f, 0.05f}, 1);
  putAt(UI, 50);
  slide(UI, 0, 0.2f);
  if (particles) {
    particles->localScale(0.01f);
    tween::scale(particles, {1, 1}, 1);
  }
  show::menuSound(sfx_onShow);
}

void BaseScreenUnlock::ShowDefaultImages(const std::string& title, const std::string& description) {
  Show(img_preview->picture, title, description,
       img_preview_2 ? img_preview_2->picture : Ref<engine::Picture>());
}

void BaseScreenUnlock::ShowTest() { ShowDefaultImages(txt_title->text(), txt_description->text()); }

void BaseScreenUnlock::Hide() {
  if (!object().isActive()) return;
  stopTweens();
  if (particles) tween::scale(particles, {0.01f, 0.01f}, 0.32f);
  for (const Part& part : parts_) tween::fade(part.graphic, 0, 0.3f);
  // The move takes 0.32 seconds and the fade 0.3, so everything is transparent by the time the
  // object is switched off.
  tween::moveLocal(UI, {UI->localPosition().x, 100}, 0.32f).onEnd([self = Ref(this)] {
    if (self) self->object().setActive(false);
  });
  show::menuSound(sfx_onHide);
}
