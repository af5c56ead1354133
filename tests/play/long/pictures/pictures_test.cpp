// Takes pictures of the game: `./test --long Pictures` saves them in build/release/pictures.
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/render/figure.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_card.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"
#include "game/ui/sheet/perk_removal.h"
#include "tests/play/long/pictures/fight_pictures.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/journey.h"
#include "tests/play/runs/lair.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::Ref;
using engine::Vec2;
namespace fake = engine::input::fake;

TEST_F(Pictures, ofARun) {
  if (screen.device == "touch") GTEST_SKIP() << "its player has keys, and no thumbs";
  startNewGame();
  game.run(1.5);
  take("fortress of a new player");

  long cleared = 0;
  // Handed to Journey below, to watch the run without steering it. It may ask for the same picture
  // many times, since take keeps only the first one of each name.
  const auto look = [&](const Player& player, long frame) {
    const Ref<Character> hero = player.hero();
    const Vec2 here = hero->object().position();
    // Accepts a ring around the hero: a thing 2 cells away counts, one at 0.5 would be hidden by
    // him, and one at 3 is too far off for the picture.
    const auto isNear = [&](const engine::Component& thing) {
      const float cells = distance(here, Vec2(thing.object().position()));
      return cells > 0.8f && cells < 2.5f;
    };
    const auto animator = hero->get<engine::Animator>();
    // Three things must hold in the same look: the player says it is fighting, the hero's attack
    // animation is running, and at least two living monsters are in the ring.
    if (player.doing().starts_with("fighting") && animator->state().starts_with("Attack") &&
        std::ranges::count_if(engine::findAll<Mob>(),
                              [&](const auto& mob) { return mob->alive && isNear(*mob); }) > 1)
      take("fight");
    for (const auto& drop : engine::findAll<ItemDrop>())
      if (drop->item && isNear(*drop)) take("drop");
    // Counts looks in a row with the floor cleared, and a look without it starts again from 0. The
    // picture is taken at the 45th, not at the first.
    cleared = GameManager::Instance->floorWasCleared ? cleared + 1 : 0;
    if (cleared == 45) take("cleared floor");  // while the message is shown
  };
  Journey{.lastFloor = 4, .look = look}.play(game);
  // The pictures in look depend on how the run goes, and a moment that never came would otherwise
  // pass unnoticed. Here it fails the test.
  for (const char* name : {"fight", "drop", "cleared floor"}) EXPECT_TRUE(taken.contains(name));
}

TEST_F(Pictures, ofTwoPlayers) {
  FileBasedPrefs::SetInt("helloWorld", 1);
  startNewGame();
  storeProgress();
  const int pad = fake::connectPad();
  game.run(1);
  beginRaid({.second = CharacterClasses::ARCHER});
  // The first hero stays behind.
  Player second(1, pad);
  // Ends with the first picture or after 7200 frames. The condition relies on taken being empty at
  // the start, so a take added above this loop would stop it before its first frame.
  for (int frame = 0; frame < 7200 && taken.empty(); ++frame) {
    second.play();
    game.frame();
    // Fetched anew on each frame and checked for null, as the scene may change while the raid
    // begins. Both heroes must be in the list before entries 0 and 1 are read.
    const auto run = GameManager::Instance;
    if (run && run->playerList.size() == 2 &&
        distance(Vec2(run->playerList[0]->object().position()),
                 Vec2(run->playerList[1]->object().position())) > 12)
      take("split screen");
  }
  // Fails if the frames ran out before the heroes were more than 12 cells apart.
  EXPECT_FALSE(taken.empty());
}

TEST_F(PicturesOfAFight, withFiveMonsters) {
  if (screen.device == "touch") GTEST_SKIP() << "its player has keys, and no thumbs";
  surround({"Mobs/Skeleton", "Mobs/Rat", "Mobs/GoblinSwordsman", "Mobs/Slime", "Mobs/Spider1"});
  // Gives the monsters the same health whatever their kind. The 4 points dealt for the numbers
  // picture are a small part of 60, while the 999 for the kills are far above it.
  for (const Ref<Mob>& monster : pack) monster->HP = monster->hpMax = 60;
  game.run(2);
  // The two pictures differ in the argument of windsUp: false for the ordinary wind-up, true for
  // the heavy blow.
  takeWhen("fight, wind-up", [&] { return windsUp(false); });
  takeWhen("fight, heavy blow", [&] { return windsUp(true); });

  // The hero is turned towards the first monster before the guard goes up, and has 0.6 seconds for
  // it.
  hands.aim(here(), pack[0]->object().position());
  game.run(0.6);
  hands.hold(Hands::Deed::Special, true);
  game.run(0.4);
  // The glow on the hero's figure tells a caught blow from a guard that is merely held. The guard
  // picture needs the glow gone, the block picture waits for it to appear and then a moment
  // longer.
  const auto gleams = [&] { return hero->get<engine::Figure>()->glow.a > 0; };
  takeWhen("fight, guard", [&] { return !gleams(); });
  waitFor(gleams);
  game.run(0.05);
  take("fight, block");
  // Special has to be released before Attack is held, or the blows would be asked for with the
  // guard still up.
  hands.letGo();
  game.run(0.5);

  hands.hold(Hands::Deed::Attack, true);
  game.run(1);
  // Hits the whole pack in the same frame, so that the numbers appear together, and the picture
  // follows 0.15 seconds later. The hero is named as the source, as if he had dealt the blows.
  for (const Ref<Mob>& monster : pack) monster->SetDamage(4, {.source = hero->ctrl});
  game.run(0.15);
  take("fight, numbers");
  hands.letGo();

  // Index 3 is left out, so one monster isn't struck down and the picture shows the dead beside
  // it. The corpses are pictured two seconds later, after the kills have played out.
  for (std::size_t i : {0u, 1u, 2u, 4u}) pack[i]->SetDamage(999, {.source = hero->ctrl});
  game.run(0.3);
  take("fight, kills");
  game.run(2);
  take("fight, corpses");
  hero->AddEffect(engine::resources::find<Buff>("Effects/Usables/HealthPotion"));
  game.run(0.25);
  take("fight, potion");
}

TEST_F(PicturesOfAFight, withACaptainAndArchers) {
  surround({"Mobs/Skeleton", "Mobs/SkeletonArcher", "Mobs/GoblinSwordsman", "Mobs/GoblinArcher",
            "Mobs/Rat"});
  // Made captains before the two seconds of waiting, so that their looks have settled when the
  // picture is taken.
  pack[0]->SetHeroCaptain();
  pack[2]->SetHeroCaptain();
  game.run(2);
  // Waits for a moment in which no monster of the pack is winding up, so that no attack covers the
  // captains.
  takeWhen("fight, captains", [&] {
    return std::ranges::none_of(
        pack, [](const auto& m) { return m->template get<WindUp>()->isWindingUp(); });
  });
  // Removes the three fighters and leaves indexes 1 and 3, the places of the two archers in the
  // list above. They are destroyed, not killed, so no corpses are made by blows.
  for (std::size_t i : {0u, 2u, 4u}) destroy(Ref(&pack[i]->object()));
  game.run(1);
  // An arrow counts only between 1 and 1.3 cells from the hero and while its body is still
  // simulated. That is a narrow window, so the condition has to be tried again and again until an
  // arrow flies through it.
  takeWhen("fight, arrow", [&] {
    return std::ranges::any_of(engine::findAll<ArrowController>(), [&](const auto& arrow) {
      const float cells = distance(here(), Vec2(arrow->object().position()));
      return cells > 1 && cells < 1.3f && arrow->rigid->simulated();
    });
  });
}

TEST_F(Pictures, ofTheDialogs) {
  engine::scenes::load("sandbox");
  game.run(1.5);
  Visitor pad(Visitor::With::Gamepad);
  pad.press("leftstick");
  pad.use("Btn_Dialogs");
  pad.use("Note");
  take("toast and tooltip");
  pad.use("Buy");
  take("quantity");
  // Leaves the quantity dialog first, so that the next control is used on the page below it.
  pad.back();
  pad.use("Ask");
  take("question");
}

TEST_F(Pictures, ofThePerkChoice) {
  engine::scenes::load("sandbox");
  game.run(1.5);
  // Both prefs are set before the screen is shown, because the screen is opened with them in
  // force.
  FileBasedPrefs::SetInt("bld_perkLvls", 4);
  FileBasedPrefs::SetInt("bld_perkSlots", 5);
  GameManager::Instance->ShowGetSkillsScreen(GameManager::localHero());
  game.run(3);
  take("perk choice");
  // Switches each card on the screen to its next level, so one picture shows all of them changed.
  for (const auto& card : engine::findAll<PassiveSkillCard>()) card->ShowNextLevel();
  game.run(0.5);
  take("perk choice, another level");

  // The choice is finished before the removal screen is spawned, so that the two don't lie over
  // each other.
  PassiveSkillsUI::Instance->SelectRandomSkill();
  game.run(2);
  const auto removal =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/perks/perk_removal"));
  removal->get<PerksRemoveScreen>()->Initialize(GameManager::localHero());
  game.run(1);
  take("perk removal");
}

TEST_F(Pictures, ofRowsCardsAndPopups) {
  engine::scenes::load("sandbox");
  game.run(0.2);
  fake::key("F3", true);
  game.run(0.5);
  take("rows and cards");
  // The word finds the control by its name and also ends the name of the picture, as in "popup of
  // the gift".
  for (const char* popup : {"unlock", "gift"}) {
    engine::findByName(popup)->send("click");
    game.run(0.8);
    take(std::string("popup of the ") + popup);
  }
}

TEST_F(Pictures, ofTheTraps) {
  engine::scenes::load("sandbox_traps");
  game.run(4.5);
  take("traps");
}

TEST_F(Pictures, ofTheSlime) {
  Lair lair(game, CharacterClasses::WARRIOR);
  BossAI_Slime& slime = *lair.slime;
  game.run(1.2);
  take("slime rises");
  // Takes a fifth off the boss's health before the fight, for example from 100 to 80, which
  // shortens the way to the later phases.
  slime._creature->HP *= 0.8f;
  // The callback only looks for moments worth a picture, apart from the change to hpAggressive.
  // The conditions may hold for many frames, and take saves the first.
  lair.fight([&] {
    const WindUp& windUp = *slime.get<WindUp>();
    const bool isAtRest = !windUp.isWindingUp();
    // Waits until more than 0.7 of the wind-up has passed, so that the marked area is well filled
    // in the picture.
    if (windUp.showsArea() && windUp.progress > 0.7f) take("slime slams");
    if (engine::findAll<ArrowController>().size() >= 3 && slime.staing > 0) take("slime spits");
    if (slime.BossPhase == BossAI_Slime::BOSS_SLIME_PHASES::AGGRESSIVE) {
      // Allowed only in the last 1.5 seconds before nextAgr: if that is at 20, from 18.5 on. By
      // then the slime has been in this phase for a while, and it must not be winding up.
      if (isAtRest && engine::time::nowSeconds() > slime.nextAgr - 1.5f) take("slime red");
      slime.hpAggressive = 0;  // the green phase is next
    }
    if (isAtRest && slime.spawned.size() >= 2) take("slime green");
  });
  game.run(1.5);
  take("slime slain");
  // The player goes on by itself after the fight until the hero's y reaches -7, for at most 3600
  // frames. The picture is taken in either case.
  for (int frame = 0; frame < 3600 && lair.player.hero()->object().position().y < -7; ++frame) {
    lair.player.play();
    game.frame();
  }
  take("slime's hoard");
}

TEST_F(Pictures, ofNests) {
  engine::scenes::load("sandbox_nests");
  game.run(0.5);
  // The hero stands among the nests for more than 20 seconds without defending himself, so he must
  // not die before the last picture.
  GameManager::localHero()->Immortal = true;
  game.run(3);
  take("nests");
  // One kill isn't enough, as nests can bring out more monsters afterwards. Twenty rounds, each
  // with a second for the next ones to appear, use them up for the picture.
  for (int second = 0; second < 20; ++second) {
    GameManager::Instance->KillThemAll();
    game.run(1);
  }
  take("nests, spent");
}

TEST_F(Pictures, ofTheBag) {
  engine::scenes::load("sandbox");
  game.run(0.2);
  // Moves on only when an item takes a quality. The first piece of equipment gets 0, the next 1,
  // so the bag shows a different one on each piece.
  int quality = 0;
  for (const char* name : {"chainMail", "hood", "roundShield", "fireRing", "runeSword", "bread"}) {
    // The cast gives null for an item that isn't equipment. Such an item is added to the bag
    // without a change of quality and without using up a number.
    const auto item = Character::ItemCopy(engine::resources::find<SO_Item>(name));
    if (const auto gear = engine::as<SO_ItemEquip>(item))
      gear->ChangeQuality(Qualities(quality++), true, true);
    GameManager::localHero()->AddItem(item, {}, false, false);
  }
  Visitor mouse(Visitor::With::Mouse);
  // The order matters: the bag must be open before a cell can be used, and butEquip acts on the
  // cell chosen before it.
  for (const char* control : {"openBag", "cell0", "butEquip", "cell3"}) mouse.use(control);
  take("bag");
  // The question is left open for the picture and isn't answered by the test.
  for (const char* control : {"sort", "butDestroy"}) mouse.use(control);
  take("bag asks before destroying");
}
