/*
 * Puts a hero beside a usable thing in a loaded scene, lets him act on it and checks what changed
 * in the run, on the screen or in the thing itself. Every test calls enter first, because it
 * clears the settings and loads the scene in which the local hero stands. useNext then does a
 * whole press and returns the object for the checks. The game advances only when a test runs it,
 * so each check sees the state right after the last run. TearDown fails a test that logged an
 * error.
 */
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/render/picture.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/lids.h"
#include "game/flow/notes.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/player/hands.h"

using engine::Ref;

// Moves a hero to objects, and presses the use button.
class Curios : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 5}};
  Hands hands;

  void enter(const char* scene) {
    SettingsManager::StaticResetAllSettings();
    engine::scenes::load(scene);
    game.run(2);
  }
  template <class T>
  Ref<T> useNext(engine::Vec2 beside) {
    // Takes the first object of this type, so a scene or a test should hold just the one it means.
    // The hero is set down at an offset from it: {0, -0.6f} leaves x equal and puts him 0.6 lower
    // on y.
    const auto thing = engine::findFirst<T>();
    GameManager::localHero()->object().position(engine::Vec2(thing->object().position()) + beside);
    game.run(0.5);  // presses again only after he has looked
    hands.tap(Hands::Deed::Use);
    game.run(0.1);
    // The press ends only after the game has run, because a press and release without a frame
    // between them could go unseen.
    hands.endTaps();
    return thing;
  }
  void TearDown() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }
};

TEST_F(Curios, ofAFloorShowSoundAndLetOutWhatTheyHold) {
  enter("sandbox_usables");
  const auto& run = *GameManager::Instance;
  const auto gong = useNext<UO_AnimationLegacy>({0.3f, 0});
  EXPECT_TRUE(gong->used);
  // The rope may swing to either side, so the sign of its angle is ignored.
  EXPECT_GT(std::abs(gong->object().child("stand/upright/rope")->angle()), 2);
  // The hero stands 0.3 to the right of the gong and this point lies 0.4 to its left, so the line
  // between them crosses the gong. It must not count as an obstacle.
  const engine::Vec2 behind = gong->object().position() - engine::Vec3{0.4f, 0, 0};
  EXPECT_FALSE(GameManager::localHero()->ctrl->ObstacleToTarget(behind, true));

  // Counted before the cage opens, since the sandbox may already have monsters.
  const int monsters = run.mobsCount;
  const auto cage = useNext<UO_SpawnObject>({0, -0.6f});
  const auto container = cage->get<Container>();
  EXPECT_EQ(run.mobsCount, monsters + 1);
  EXPECT_EQ(container->DestroyedParticles2->templateName(), "BlockSparks");
  EXPECT_FALSE(cage->disableOnUse->isActive());
  // A second press must not let out another monster, so the count stays one above the first.
  useNext<UO_SpawnObject>({0, -0.6f});
  EXPECT_EQ(run.mobsCount, monsters + 1);

  const auto painting = useNext<UO_TablePainting>({0.3f, 0});
  EXPECT_TRUE(run.helpTalbe_Image->object().isActiveInHierarchy());
  EXPECT_EQ(run.helpTalbe_Image->picture, painting->showImage);
}

// Pressing the use button again shows the last page, and then closes the text for good.
TEST_F(Curios, thatAreReadAreClosedByTheButtonThatOpensThem) {
  enter("sandbox_usables");
  const engine::Vec2 here = GameManager::localHero()->object().position();
  for (const char* name : {"Objects/helpTable", "Usables/painting", "Drops/_DropItemNote"}) {
    const auto thing = engine::spawn(engine::resources::find<engine::SceneObject>(name), {here});
    // A spawned note gets a known text, so that the number of presses below is fixed.
    if (const auto scroll = thing->getInChildren<UO_Note>())
      scroll->note = engine::resources::find<Note>("Notes/MasonsDiary");
    game.run(0.3);
    const int leaves = thing->getInChildren<UO_Note>() ? 2 : 1;
    // With a note, presses 0 and 1 leave the text open and press 2 returns to the game. Without
    // one, press 0 opens and press 1 closes.
    for (int press = 0; press <= leaves; ++press) {
      hands.tap(Hands::Deed::Use);
      game.run(0.1);
      hands.endTaps();
      game.run(0.7);  // while he reads
      EXPECT_EQ(GameManager::isInGame(), press == leaves) << name;
    }
    // A thing may have vanished by itself after use. Any other is removed, or it would lie under
    // the next one and could take its presses.
    if (thing) engine::destroy(thing);
  }
}

TEST_F(Curios, thatAreMapsShowTheWholeFloor) {
  enter("floor_catacombs");
  const engine::Vec2 here = GameManager::localHero()->object().position();
  engine::spawn(engine::resources::find<engine::SceneObject>("Usables/MapTable"), {here});
  game.run(0.1);
  const auto table = useNext<UO_TableMap>({0.3f, 0});
  EXPECT_TRUE(table->bar->MapFullscreen->isActiveInHierarchy());
  EXPECT_FALSE(MinimapFowController::Instance->_minimapFowLayer->isActive());
}

TEST_F(Curios, ofTheCampAreGladToBeStroked) {
  enter("_shop");
  const auto dog = useNext<UO_AnimationContext>({0.7f, -0.2f});
  EXPECT_TRUE(dog->routineActive);
  // The reaction must still run shortly after the press, and must have ended by now.
  game.run(1.2);
  EXPECT_FALSE(dog->routineActive);
}

TEST_F(Curios, aRuneLeadsBackToWhereTheFloorBegan) {
  enter("floor_catacombs");
  Character& hero = *GameManager::localHero();
  const engine::Vec2 start = hero.object().position();
  // Moves him 2 away, far more than the 0.3 allowed below, so that standing still cannot pass.
  hero.object().position(start + engine::Vec2(2, 0));
  const auto rune = engine::resources::find<SO_ItemUsable>("RuneReturn");
  hero.AddEffect(rune->effect);
  game.run(0.1);
  EXPECT_LT(distance(start, engine::Vec2(hero.object().position())), 0.3f);
}
