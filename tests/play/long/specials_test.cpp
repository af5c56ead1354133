/*
 * Takes pictures of the special moves of monsters and measures how much damage dodging saves.
 * meet() clears the floor and places a new pack, whose first member is the one being watched.
 * takeWindUp() then waits for a moment in its animation, and takeAfter() lets a fixed time pass
 * from there, so the order of the pictures matters.
 */
#include "engine/animation/animator.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/keys/buildings.h"
#include "game/monsters/ai/ai_controller.h"
#include "tests/play/long/pictures/fight_pictures.h"
#include "tests/play/player/player.h"

using engine::Ref;

class PicturesOfSpecials : public PicturesOfAFight {
 protected:
  // The preference is set before the base prepares the fight, and the hero is changed only after
  // that.
  void SetUp() override {
    FileBasedPrefs::SetInt(keys::bld_veterans, 1);  // allows rolls
    PicturesOfAFight::SetUp();
    hero->hpMax = 100;  // the minimum damage of a hit depends on it
  }

  // Needs at least one name. The returned controller belongs to the first monster, so it must not
  // be used after the next call, which destroys that monster.
  AIController& meet(std::initializer_list<const char*> names) {
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) destroy(Ref(&monster->object()));
    for (const auto& box : engine::findAll<Container>()) destroy(Ref(&box->object()));
    pack.clear();
    hero->HP = hero->HP_max();
    // Lets a fire from the previous monster burn out, so that it can't hurt the hero in the next
    // scene.
    waitFor([&] { return !hero->tempFireCoroutine; });
    game.run(1);
    surround(names);
    return *pack[0]->get<AIController>();
  }

  void takeWindUp(const std::string& name, const char* state) {
    takeWhen(name, [&] {
      // Asks for both, since the state alone would already hold at the very beginning of the
      // movement.
      return pack[0]->get<engine::Animator>()->state() == state &&
             pack[0]->get<WindUp>()->progress > 0.6f;
    });
  }

  void takeAfter(double seconds, const std::string& name) {
    game.run(seconds);
    take(name);
  }
};

TEST_F(PicturesOfSpecials, thatHurt) {
  meet({"Mobs/DemonDog"});
  takeWindUp("special, breath drawn", "Channel");
  takeAfter(0.55, "special, breath");

  const AIController& beetle = meet({"Mobs/BugFire"});
  takeWhen("special, smoulder", [&] { return pack[0]->get<WindUp>()->progress > 0.3f; });
  waitFor([&] { return beetle.fireEffect; });
  takeAfter(0.7, "special, fire");

  meet({"Mobs/GolemStone"});
  takeWindUp("special, stomp coming", "AttackStr");
  takeAfter(0.5, "special, stomp");

  AIController& beast = meet({"Mobs/SkeletonBeast"});
  // Turns the beast and starts its charge directly instead of waiting until it decides to.
  beast.RotateToForced(here());
  beast.RunAttack();
  takeWindUp("special, charge coming", "SpellSpecial");
}

TEST_F(PicturesOfSpecials, thatHelp) {
  meet({"Mobs/SkeletonLich"});
  takeWindUp("special, summoning", "Summon");
  takeAfter(1.15, "special, grave opens");
  // Times add up: this picture comes 2.15 seconds after that of the summoning.
  takeAfter(1, "special, summoned");

  meet({"Mobs/GoblinWizard1", "Mobs/GoblinSwordsman"});
  takeWindUp("special, chant coming", "SpellSpecial");
  takeAfter(0.5, "special, chant");

  meet({"Mobs/Wolf"});
  takeWindUp("special, howl coming", "SpellSpecial");
  takeAfter(0.55, "special, howl");

  meet({"Mobs/SkeletonKnight"});
  // Spawned outside the pack, so pack[0] is still the knight, who takes the blows below.
  const auto troll = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Troll"),
                                   {here() + engine::Vec2{0, 20}});
  game.run(0.2);  // falls asleep because nobody is near
  troll->position(here() + engine::Vec2{-2.4f, 0});
  takeAfter(2.5, "special, armour and sleep");
  for (int i = 0; i < 6; ++i) pack[0]->SetDamage(1, {.source = hero->ctrl});
  takeAfter(0.25, "special, armour breaks");
}

// Long fights with a monster that cannot die.
using Duels = PicturesOfSpecials;

TEST_F(Duels, dodgingHalvesTheDamageOfEachSpecialMonster) {
  const engine::Vec2 middle = here();
  hero->get<engine::Body>()->kind(engine::Body::Kind::Dynamic);
  hero->ctrl->ignoreSurface = FloorSurfaceTypes::Water;
  for (const char* name :
       {"Mobs/DemonDog", "Mobs/BugFire", "Mobs/GolemStone", "Mobs/SkeletonBeast"}) {
    const auto damageOf = [&](Style style) {
      float lost = 0;
      // Six rounds of 600 frames give each style one minute of fighting against the same kind of
      // monster.
      for (int round = 0; round < 6; ++round) {
        hands.letGo();
        hero->object().position(middle);
        meet({name});
        pack[0]->hpMax = 5000;
        Player player;
        player.style = style;
        for (int frame = 0; frame < 60 * 10; ++frame) {
          // Both are healed before every frame, so neither wears down and each frame's loss is
          // counted separately. A fall from 100 to 93 adds 7, and a gain adds nothing.
          pack[0]->HP = pack[0]->HP_max();
          const float health = hero->HP = hero->HP_max();
          player.play();
          game.frame();
          lost += std::max(health - hero->HP, 0.f);
        }
      }
      return lost;
    };
    const float masher = damageOf(styles::masher), dodger = damageOf(styles::dodger);
    std::printf("%s: %.0f damage, %.0f when dodging\n", name, masher, dodger);
    EXPECT_LE(dodger, masher / 2) << name;
  }
}
