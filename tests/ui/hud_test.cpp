/*
 * Checks what the HUD shows against heroes and monsters built by hand. A test sets fields on a
 * hero, a monster or the stored preferences, lets frames pass or asks for an update, and then
 * compares texts, colours and places. PlayerInputManager is the way in: it holds the stats panels,
 * quick slots and target frames by player number. Plain values are read after a few frames, while
 * fades and pulses are followed over a hundred or more.
 */
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/colours.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/arrow_to_target.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/effect_icon.h"
#include "game/ui/hud/quick_slots_ui.h"
#include "game/ui/hud/skill_button.h"
#include "game/ui/hud/target_frame.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

using engine::Ref;

// The game's real HUD, with heroes who do nothing. Each frame is one physics step.
class Hud : public testing::Test {
 protected:
  // A frame lasts 0.02 s, so frames(50) is one second of game time.
  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .seed = 7, .frameSeconds = 0.02}};
  Ref<engine::SceneObject> keys = engine::spawn(find("Run/KeyBindings"));
  Ref<engine::SceneObject> controller = engine::spawn(find("Run/Controller"));
  GameManager& run = *controller->get<GameManager>();
  PlayerInputManager& input = *controller->get<PlayerInputManager>();

  static Ref<engine::SceneObject> find(const char* path) {
    return engine::resources::find<engine::SceneObject>(path);
  }

  void frames(int n) {
    for (int i = 0; i < n; ++i) game.frame();
  }

  Character& hero(int player, float health = 60) {
    const auto object = engine::createObject("hero");
    // Stays inactive, so the hero has panels but does nothing himself. Controller and hero are
    // linked by hand in both directions. The list keeps the order of the calls, so player 0 is
    // made first.
    object->setActive(false);
    PlayerController& steers = object->add<PlayerController>();
    Character& hero = object->add<Character>();
    hero.ctrl = &steers;
    steers._creature = &hero;
    steers.SetPlayerID(player);
    hero.hpMax = hero.HP = health;
    hero.stMax = hero.ST = 30;
    run.playerList.push_back(&hero);
    return hero;
  }

  // Belongs to no list; a test makes it a hero's target or puts it into mobsGo itself.
  Mob& monster(const char* term, int level) {
    const auto object = engine::createObject("monster");
    object->setActive(false);
    Mob& mob = object->add<Mob>();
    mob.creatureLocalizedName.term = term;
    mob.lvl = level;
    mob.hpMax = mob.HP = 10;
    return mob;
  }

  static float x(const engine::Component& part) {
    return part.get<engine::RectTransform>()->anchored.x;
  }
};

TEST_F(Hud, barsGrowWithTheirMaximumUpToALimit) {
  StatsBar& bar = input.characterStatsUI[0]->HpBar;
  // From 25 to 75 the bar gains 150 for 50 points, 3 for each on average; 900 is no wider than 75.
  // A maximum of 0 gives no bar, while one of 5 still gets 100.
  const struct {
    float maximum, width;
  } cases[] = {{0, 0}, {5, 100}, {11, 105}, {25, 180}, {75, 330}, {900, 330}};
  for (auto [maximum, width] : cases) {
    bar.SetSize(maximum);
    EXPECT_FLOAT_EQ(bar.img_bar_Bg->get<engine::RectTransform>()->realSize().x, width) << maximum;
  }
}

TEST_F(Hud, aLossStaysToBeSeenBeforeItDrains) {
  Character& mine = hero(0, 40);
  frames(5);
  StatsBar& bar = input.characterStatsUI[0]->HpBar;
  EXPECT_FLOAT_EQ(bar.img_bar_prev->fillAmount(), 1);

  // Shown as 13, because the text rounds up. The trailing bar waits through 30 frames, 0.6 s, and
  // then shrinks toward 12.2 / 40, about 0.3, within the next 2.4 s.
  mine.HP = 12.2f;
  frames(30);
  EXPECT_EQ(bar.txt_bar_value->text(), "13 / 40");
  EXPECT_EQ(input.characterStatsUI[0]->MpBar.txt_bar_value->text(), "30 / 30");
  EXPECT_FLOAT_EQ(bar.img_bar_prev->fillAmount(), 1);
  frames(120);
  EXPECT_LT(bar.img_bar_prev->fillAmount(), 0.4f);

  // From full health straight to 0: the trailing bar must start to shrink within two frames,
  // without the wait seen above.
  mine.HP = 40;
  frames(2);
  mine.HP = 0;
  frames(2);
  EXPECT_LT(bar.img_bar_prev->fillAmount(), 1) << "nothing is left to wait for";
}

TEST_F(Hud, countsEffectsDownFromMinutesToTenths) {
  const auto icon = engine::spawn(find("ui/hud/hud_effect"))->get<EffectIcon>();
  const auto buff = engine::makeAsset<Buff>();
  // The text follows timeReal: 150 s shows whole minutes, 2, while 99.96 shows tenths, rounded to
  // 100.0, and 0 shows nothing.
  buff->time(150);
  buff->timeReal(150);
  icon->Init(Ref<IEffect>(buff));
  icon->FixedUpdateMethod();
  EXPECT_EQ(icon->CD->text(), "2min");
  buff->timeReal(99.96f);
  icon->FixedUpdateMethod();
  icon->FixedUpdateMethod();
  EXPECT_EQ(icon->CD->text(), "100.0");
  buff->timeReal(0);
  icon->FixedUpdateMethod();
  icon->FixedUpdateMethod();
  EXPECT_EQ(icon->CD->text(), "");
}

TEST_F(Hud, showsAnIconForEachEffectOnceAndTakesItAway) {
  Character& mine = hero(0);
  frames(3);
  const auto buff = engine::makeAsset<Buff>();
  buff->buffType = BuffTypes::Rage;
  buff->time(8);
  mine.buffsList = {Ref<IEffect>(buff), Ref<IEffect>(buff)};
  input.UpdateBuffsList(0);
  input.UpdateBuffsList(0);
  EXPECT_EQ(input.buffsObjects.size(), 1u);
  // A copy with the same buffType counts as the same effect: one icon remains, but it must point
  // to the copy, or it would count down an object that is no longer in the list.
  const auto renewed = engine::clone(buff);
  mine.buffsList = {Ref<IEffect>(renewed)};
  input.UpdateBuffsList(0);
  ASSERT_EQ(input.buffsObjects.size(), 1u);
  EXPECT_EQ(input.buffsObjects[0]->effect, renewed) << "its time is the one to count down";
  mine.buffsList.clear();
  input.UpdateBuffsList(0);
  EXPECT_TRUE(input.buffsObjects.empty());
}

TEST_F(Hud, showsAsManyQuickSlotsAsTheHeroHas) {
  Character& mine = hero(0);
  const auto potion = engine::makeAsset<SO_ItemUsable>();
  // Three slots for one potion: an empty slot within the size is shown, the fourth is not.
  mine.usablesSize = 3;
  mine.usables = {potion, nullptr, nullptr};
  frames(3);
  const auto& slots = input.playerQuickSlots[0]->quickSlots;
  EXPECT_TRUE(slots[2]->object().isActive());
  EXPECT_FALSE(slots[3]->object().isActive());
  EXPECT_FALSE(slots[0]->txt_count->object().isActive()) << "one is no stack";
  // The count changes without a frame passing, so the slots are told to update.
  potion->count = 2;
  input.UpdateSlots(0);
  EXPECT_EQ(slots[0]->txt_count->text(), "2");
  EXPECT_TRUE(slots[0]->txt_count->object().isActive());
  for (const auto& [hand, key] :
       {std::pair{Visitor::With::Gamepad, ""}, {Visitor::With::Mouse, "1"}}) {
    // Making a visitor takes up his device; the number of the key is shown for mouse and keyboard,
    // not for the gamepad.
    const Visitor player(hand);
    input.UpdateSlots(0);
    EXPECT_EQ(slots[0]->txt_number->text(), key);
  }
}

TEST_F(Hud, showsTheButtonOfAQuickSlotOnlyWhileItWorks) {
  const Visitor player(Visitor::With::Gamepad);
  Character& mine = hero(0);
  mine.usablesSize = 2;
  mine.usables = {engine::makeAsset<SO_ItemUsable>(), nullptr};
  frames(3);
  const auto& button = input.playerQuickSlots[0]->quickSlots[0]->img_gmpd_useIcon;
  EXPECT_TRUE(button->isActiveAndEnabled());
  // With the right stick at rest the button's picture is opaque, and full tilt hides it: alpha is
  // 1 - aim. The second 0 checks that it comes back.
  for (const float aim : {0, 1, 0}) {
    engine::input::fake::padAxis(engine::input::gamepads()[0].id, "rightx", aim);
    frames(3);
    EXPECT_EQ(button->colour.a, 1 - aim);
  }
}

TEST_F(Hud, onlyAQuickSlotWithSomethingInItTakesTheClick) {
  Character& mine = hero(0);
  mine.usablesSize = 2;
  mine.usables = {engine::makeAsset<SO_ItemUsable>(), nullptr};
  frames(3);
  // The empty slot must not count as interface under the pointer, so that a click there is left to
  // the game.
  for (const std::size_t slot : {0u, 1u}) {
    const auto cell = input.playerQuickSlots[0]->quickSlots[slot]->get<engine::RectTransform>();
    engine::input::fake::mouseMove(cell->onScreen().centre());
    frames(1);
    EXPECT_EQ(engine::pointer::isOverInterface(), slot == 0);
  }
}

TEST_F(Hud, lowHealthPulsesRedAndHarderNearDeath) {
  Character& mine = hero(0, 100);
  // Returns the highest alpha within 200 frames, 4 s, because the red comes and goes and a single
  // frame might catch it low.
  const auto reddest = [&](float health) {
    mine.HP = health;
    float most = 0;
    for (int i = 0; i < 200; ++i) {
      frames(1);
      most = std::max(most, input.characterStatsUI[0]->img_redScreen->colour.a);
    }
    return most;
  };
  // Red starts at 25 of 100 health, not yet at 26, and peaks higher at 15.
  EXPECT_EQ(reddest(26), 0);
  EXPECT_NEAR(reddest(25), 0.82f, 0.021f);
  EXPECT_NEAR(reddest(15), 0.95f, 0.021f);
  FileBasedPrefs::SetInt("set_efDmg", 0);
  // The result is dropped: red left over from before the setting changed gets 4 s to fade.
  reddest(15);
  EXPECT_LE(reddest(15), 0.02f);
}

TEST_F(Hud, woundsReddenTheViewByTheHealthTheyTake) {
  Character& mine = hero(0, 100);
  for (const auto& [damage, strength] : {std::pair{4.f, 0.f}, {10, 0.4f}, {40, 1}}) {
    // Healed before each wound, so that even 40 leaves 60, well above the 25 at which the pulse of
    // low health would mix in.
    mine.HP = 100;
    mine.SetDamage(damage);
    float most = 0;
    for (int i = 0; i < 100; ++i) {
      frames(1);
      most = std::max(most, input.characterStatsUI[0]->img_redScreen->colour.a);
    }
    EXPECT_NEAR(most, strength, 0.021f) << damage;
    EXPECT_EQ(input.characterStatsUI[0]->img_redScreen->colour.a, 0) << "no trace is left";
  }
}

TEST_F(Hud, healingIsTakenByHoldingItsButton) {
  Character& mine = hero(0);
  frames(3);
  mine.HP = 20;
  input.CharacterStats_ShowHeal(true);
  const auto hold = [&](int steps) {
    engine::input::fake::key("E", true);
    frames(steps);
    engine::input::fake::key("E", false);
    frames(3);
  };
  // Two holds of 25 steps make 50, more than the 33 that suffice below, yet heal nothing:
  // releasing the button loses the progress.
  hold(25);
  hold(25);
  EXPECT_EQ(mine.HP, 20) << "each press begins anew";
  hold(33);
  EXPECT_EQ(mine.HP, mine.HP_max());
  EXPECT_FALSE(input.offers[0].mayHeal);
}

TEST_F(Hud, offersNameTheButtonOfTheCurrentDevice) {
  FileBasedPrefs::SetInt("inp_autoSwitch", 1);
  hero(0);
  run.showCustomTxtButton = true;
  frames(3);
  const auto& tip = input.characterStatsUI[0]->txt_useObjectTip;
  EXPECT_EQ(tip->text(), "-E-");
  const int pad = engine::input::fake::connectPad();
  // The pad takes over once one of its buttons is used; press and release get 3 frames each to be
  // noticed.
  for (const bool down : {true, false}) {
    engine::input::fake::padButton(pad, "b", down);
    frames(3);
  }
  EXPECT_EQ(tip->text(), "") << "its picture is enough";
}

TEST_F(Hud, theBadgeCallsOnlyToPointsThatCanBeSpent) {
  hero(0).lvl = 1;
  frames(3);
  const auto badge = input.characterStatsUI[0]->txt_skillPoints->object().parent();
  EXPECT_FALSE(badge->isActive()) << "the fortress teaches nothing yet";
  FileBasedPrefs::SetInt(::keys::bld_attributes, 1);
  frames(3);
  EXPECT_TRUE(badge->isActive());
}

TEST_F(Hud, isUpToDateWhileTimeStandsStill) {
  const auto skull = run.mobCountText->object().parent()->child("skull");
  const auto rollPrice = engine::findByName("dash")->get<SkillButton>()->price;
  engine::time::scale(0);
  frames(1);
  EXPECT_FALSE(skull->isActiveInHierarchy()) << "there are no monsters yet";

  Character& mine = hero(0);
  run.mobsGo = {&monster("Bestiary/Mobs/rat", 3).object()};
  run.mobsCount = 3;
  frames(2);  // the hero's arrival starts the time
  EXPECT_EQ(run.mobCountText->text(), "1/3");
  EXPECT_TRUE(skull->isActiveInHierarchy());
  EXPECT_NE(rollPrice->colour.g, tooDear.g);

  // Stopped again, since the hero's arrival had started it. Count, skull, bar and price must
  // change in a single frame; without stamina the roll's price takes the colour of tooDear.
  engine::time::scale(0);
  run.mobsGo.clear();
  mine.HP = mine.ST = 0;
  frames(1);
  EXPECT_EQ(run.mobCountText->text(), "");
  EXPECT_FALSE(skull->isActiveInHierarchy());
  EXPECT_EQ(input.characterStatsUI[0]->HpBar.txt_bar_value->text(), "0 / 60");
  EXPECT_EQ(rollPrice->colour.g, tooDear.g);
}

TEST_F(Hud, ailmentsStayInSightBesideWhatHeCanUse) {
  const auto place = [](const engine::Component& part) {
    return part.get<engine::RectTransform>()->onScreen();
  };
  const CharacterStatsUI& panel = *input.characterStatsUI[0];
  // Compares the nine pairs of bar and button by their places on the screen, whether or not they
  // are shown at the moment.
  for (const StatsBar* bar : {&panel.BleedBar, &panel.PoisonBar, &panel.PertificationBar})
    for (const auto& button : {panel.btn_useObject, panel.btn_healFull, panel.btn_createPortal})
      EXPECT_FALSE(place(*bar->img_bar_Bg).overlaps(place(*button))) << button->object().name;
}

TEST_F(Hud, twoHeroesWhoFightTheSameEnemyShareItsFrame) {
  KeyBinding::Instance->AddPlayer();
  Character &first = hero(0), &second = hero(1);
  Mob &rat = monster("Bestiary/Mobs/rat", 3), &spider = monster("Bestiary/Mobs/spider1", 4);
  first.ctrl->playerTarget = &rat;
  second.ctrl->playerTarget = &spider;
  frames(5);
  const auto& targets = input.targetStatsUI;
  EXPECT_FLOAT_EQ(x(*targets[0]), -256);
  EXPECT_FLOAT_EQ(x(*targets[1]), 208) << "clear of the bar at the upper right";
  EXPECT_TRUE(targets[1]->object().isActive());

  // With one common target, frame 0 moves from -256 to the middle and frame 1 goes, but the second
  // hero keeps his own panel.
  second.ctrl->playerTarget = &rat;
  frames(2);
  EXPECT_FLOAT_EQ(x(*targets[0]), 0);
  EXPECT_FALSE(targets[1]->object().isActive());
  EXPECT_TRUE(input.characterStatsUI[1]->object().isActive());
}

TEST_F(Hud, theFrameNamesItsTargetWithAffixAndLevel) {
  Mob& rat = monster("Bestiary/Mobs/rat", 3);
  rat.upper = MobUppers::mad;
  hero(0).ctrl->playerTarget = &rat;
  frames(3);
  EXPECT_EQ(input.targetStatsUI[0]->txt_targetName->text(), "Mad Rat lv. 3");
  // A change of level on the same target must reach the name too, so the text cannot be set just
  // once when the target is chosen.
  rat.lvl = 4;
  const auto& poison = input.targetStatsUI[0]->bar_status_poison;
  EXPECT_FALSE(poison->object().isActiveInHierarchy());
  rat.PoisonCur(rat.PoisonMaxFull() / 2);
  frames(1);
  EXPECT_EQ(input.targetStatsUI[0]->txt_targetName->text(), "Mad Rat lv. 4");
  EXPECT_TRUE(poison->object().isActiveInHierarchy());
  EXPECT_NEAR(poison->fillAmount(), 0.5f, 0.05f);
}

TEST_F(Hud, skillButtonsShowTheHerosSkillsInTheColourOfHisClass) {
  Character& mine = hero(0);
  mine.charClass = CharacterClasses::ARCHER;
  const auto shot = engine::resources::find<CharacterSkill>("skill_strArch");
  as<PlayerController>(mine.ctrl)->characterSkillHolder_Str.skill = shot;
  frames(3);
  EXPECT_EQ(input.StrengthAttack->picture, shot->skillIcon);
  EXPECT_FALSE(input.SpeedAttack->picture) << "an empty slot";
  EXPECT_FLOAT_EQ(input.StrengthAttack->object().parent()->get<engine::Image>()->colour.g, 0.4f);
}

TEST_F(Hud, bossesWithABarInTheirHallHaveNoCommonFrame) {
  Character& mine = hero(0);
  Mob& boss = monster("Bestiary/Mobs/rat", 3);
  mine.ctrl->playerTarget = &boss;
  frames(3);
  EXPECT_TRUE(input.targetStatsUI[0]->object().isActive());
  boss.mobPriority = MobPriority::boss;
  frames(1);
  EXPECT_TRUE(input.targetStatsUI[0]->object().isActive());
  // The rank alone does not hide the frame; it goes once a boss bar is set, and another object of
  // the HUD serves for that here.
  input.bossHp1 = input.StrengthAttack;
  frames(1);
  EXPECT_FALSE(input.targetStatsUI[0]->object().isActive());
}

TEST_F(Hud, theArrowAppearsWhenItsTargetIsFarEnough) {
  Character& mine = hero(0);
  frames(2);
  const auto arrow = engine::spawn(find("Objects/ArrowToTarget"))->get<UIArrowToTarget>();
  const auto friendly = engine::createObject("friend");
  friendly->position({0, 3});
  // The 20 is compared with the squared distance: 3 cells give 9 and hide the arrow, 5 give 25 and
  // show it, pointing straight up at 90 degrees.
  arrow->ChangeTarget(friendly, false, 20);
  frames(1);
  EXPECT_FALSE(arrow->image->isActive()) << "nine cells squared are near";
  friendly->position({0, 5});
  frames(1);
  EXPECT_TRUE(arrow->image->isActive());
  EXPECT_NEAR(arrow->object().angle(), 90, 0.1f);
  EXPECT_EQ(engine::Vec2(arrow->object().position()), engine::Vec2(mine.object().position()));
}
