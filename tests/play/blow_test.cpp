/*
 * Plays a single attack by each of two heroes and checks that the signs of a hit appear in the
 * same frame as the loss of health: the red monster, the number, the sound and the shaken view.
 * The game advances frame by frame until the hit and then stands still, so a late sign can't slip
 * through. At the end a lightning bolt is checked in the same way.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/audio/sound.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/lightning.h"
#include "engine/render/renderer.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/popup_text_manager.h"

namespace fake = engine::input::fake;
using engine::Ref;
using engine::Vec2;

namespace {

// One sprite is enough. Red at 0.9 with green at 0.5 counts, since 0.9 is more than 0.75, but
// plain white doesn't.
bool isRed(const Ref<Mob>& monster) {
  return std::ranges::any_of(monster->customBodySprites, [](const Ref<engine::Sprite>& sprite) {
    return sprite && sprite->colour.r > 1.5f * sprite->colour.g;
  });
}

// Counts the visible numbers, except red ones, which are the hero's own wounds.
long numbers() {
  return std::ranges::count_if(PopupTextManager::Instance->popupPool, [](const auto& label) {
    return label->object().isActiveInHierarchy() && label->colour.g > 0.7f;
  });
}

}  // namespace

TEST(Blow, isSeenHeardAndFeltInTheFrameInWhichItLands) {
  const struct {
    int hero;
    float distance;
    int longest;  // frames from the press
  } cases[] = {{0, 0.9f, 13}, {1, 1.6f, 15}};
  for (const auto& [heroClass, distance, longest] : cases) {
    SCOPED_TRACE(heroClass);
    engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
    FileBasedPrefs::SetInt("curChar", heroClass);
    FileBasedPrefs::SetInt("shortBow", 101);
    engine::scenes::load("floor_catacombs");
    game.run(3);
    // Other monsters could get in the way or add numbers of their own.
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) destroy(Ref(&monster->object()));
    const auto hero = engine::findByTag("Player")[0]->get<PlayerController>();
    const Vec2 here = hero->object().position();
    const auto monster = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Rat"),
                                       {here + Vec2{distance, 0}})
                             ->get<Mob>();
    game.frame();
    // The monster stays at the distance under test and does no harm, so what is seen comes from
    // the hero's blow.
    monster->ctrl->speed_move = 0;
    monster->attackDamage = 0;
    monster->attackCD = 100;
    fake::mouseMove({1200, 360});
    game.run(0.7);  // until he faces the monster

    const float health = monster->HP;
    const long before = numbers();
    Vec2 view;
    int frames = 0;
    fake::mouseButton(0, true);
    // The view is stored before each frame, so after the loop it is the one from just before the
    // hit. A blow that misses ends the loop at 40 frames, which is over both limits. The button is
    // released after the first frame to make a single click.
    for (; frames < 40 && monster->HP == health; ++frames) {
      view = engine::CameraView::main()->object().localPosition();
      game.frame();
      fake::mouseButton(0, false);
    }
    EXPECT_LE(frames, longest);
    EXPECT_TRUE(isRed(monster));
    EXPECT_GT(numbers(), before);
    EXPECT_TRUE(std::ranges::any_of(
        engine::audio::startedSounds(),
        [](const Ref<engine::Sound>& sound) { return sound->name.starts_with("rat_hurt"); }));
    const Vec2 shaken = engine::CameraView::main()->object().localPosition();
    EXPECT_GT((shaken - view).length(), 0.02f);
    if (heroClass == 0) EXPECT_EQ(hero->anim->speed, 0) << "the blade halts in its victim";

    // No frame passes before the check, so the bolt must have its shape at once.
    show::lightning(here, monster->object().position(), {});
    const auto bolts = engine::findAll<engine::Lightning>();
    EXPECT_TRUE(
        std::ranges::any_of(bolts, [](const auto& one) { return one->bounds().width > 0; }));
  }
}
