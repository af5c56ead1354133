/*
 * Prepares a staged fight for tests that take pictures of it. SetUp moves the hero to the most
 * open spot and clears the floor, then surround puts chosen monsters around him. A test then steps
 * the game with takeWhen until a condition such as windsUp holds, and the picture is taken at that
 * frame.
 */
#pragma once

#include "engine/assets/resources.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/player/hands.h"

// A warrior with much health, in the largest room of a floor.
class PicturesOfAFight : public Pictures {
 protected:
  engine::Ref<Character> hero;
  std::vector<engine::Ref<Mob>> pack;
  Hands hands;

  void SetUp() override {
    FileBasedPrefs::SetInt("rustySword", 101);
    FileBasedPrefs::SetInt("roundShield", 101);
    engine::scenes::load("floor_catacombs");
    game.run(5);
    hero = GameManager::localHero();
    hero->HP = hero->hpMax = hero->ST = hero->stMax = 400;
    // The hero moves whenever a monster's place has more room than his own, so he ends at the best
    // of all these places, his arrival included. Each monster is removed once its place has been
    // compared.
    for (const engine::Ref<Mob>& monster : engine::findAll<Mob>()) {
      if (room(monster->object().position()) > room(here()))
        hero->object().position(monster->object().position());
      destroy(engine::Ref(&monster->object()));
    }
    hero->get<engine::Body>()->kind(engine::Body::Kind::Kinematic);  // blows don't move him
    game.run(1);
  }

  engine::Vec2 here() const { return hero->object().position(); }

  // Counts free lines, from 0 to 36, in twelve directions at lengths 2, 3 and 4. For i = 13 the
  // angle is 390, the same as 30 degrees, and the length is 2 + 13 / 12 = 3.
  static int room(engine::Vec2 at) {
    int free = 0;
    for (int i = 0; i < 36; ++i)
      free += engine::PathGrid::Instance->isClear(
          at, at + engine::Vec2::fromAngle(float(i) * 30) * float(2 + i / 12));
    return free;
  }

  // With an empty pack, three names stand at 0, 120 and 240 degrees.
  void surround(std::initializer_list<const char*> names) {
    for (const char* name : names) {
      const float angle = 360.f * float(pack.size()) / float(names.size());
      const auto model = engine::resources::find<engine::SceneObject>(name);
      pack.push_back(
          engine::spawn(model, {here() + engine::Vec2::fromAngle(angle) * 2.4f})->get<Mob>());
    }
    game.frame();
  }

  // Gives up after 3600 frames with a failed expectation, but doesn't stop the test, so takeWhen
  // still takes its picture.
  void waitFor(const std::function<bool()>& isThere) {
    int frames = 0;
    for (; frames < 3600 && !isThere(); ++frames) game.frame();
    EXPECT_LT(frames, 3600) << "after " << taken.size() << " pictures";
  }

  void takeWhen(const std::string& name, const std::function<bool()>& isThere) {
    waitFor(isThere);
    take(name);
  }

  // Every monster in the pack needs a WindUp. One that is between 60 and 80 percent through is
  // enough.
  bool windsUp(bool withArea) const {
    return std::ranges::any_of(pack, [&](const engine::Ref<Mob>& monster) {
      const auto windUp = monster->get<WindUp>();
      return windUp->progress > 0.6f && windUp->progress < 0.8f && windUp->showsArea() == withArea;
    });
  }
};
