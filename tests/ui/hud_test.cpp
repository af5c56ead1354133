#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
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
#include "game/ui/hud/target_frame.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;

// The real HUD over heroes who do nothing. A frame lasts one physics step.
class Hud : public testing::Test {
 protected:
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

  mine.HP = 12.2f;
  frames(30);
  EXPECT_EQ(bar.txt_bar_value->text(), "13 / 40");
  EXPECT_FLOAT_EQ(bar.img_bar_prev->fillAmount(), 1);
  frames(120);
  EXPECT_LT(bar.img_bar_prev->fillAmount(), 0.4f);

  mine.HP = 40;
  frames(2);
  mine.HP = 0;
  frames(2);
  EXPECT_LT(bar.img_bar_prev->fillAmount(), 1) << "nothing is left to wait for";
}

TEST_F(Hud, countsEffectsDownFromMinutesToTenths) {
  const auto icon = engine::spawn(find("ui/hud_effect"))->get<EffectIcon>();
  const auto buff = engine::makeAsset<Buff>();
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
  mine.buffsList.clear();
  input.UpdateBuffsList(0);
  EXPECT_TRUE(input.buffsObjects.empty());
}

TEST_F(Hud, showsAsManyQuickSlotsAsTheHeroHas) {
  Character& mine = hero(0);
  const auto potion = engine::makeAsset<SO_ItemUsable>();
  mine.usablesSize = 3;
  mine.usables = {potion, nullptr, nullptr};
  frames(3);
  const auto& slots = input.playerQuickSlots[0]->quickSlots;
  EXPECT_TRUE(slots[2]->object().isActive());
  EXPECT_FALSE(slots[3]->object().isActive());
  EXPECT_FALSE(slots[0]->txt_count->object().isActive()) << "one is no stack";
  potion->count = 2;
  input.UpdateSlots(0);
  EXPECT_EQ(slots[0]->txt_count->text(), "2");
  EXPECT_TRUE(slots[0]->txt_count->object().isActive());
}

TEST_F(Hud, twoHeroesWhoFightTheSameEnemyShareItsFrame) {
  KeyBinding::Instance->AddPlayer();
  Character &first = hero(0), &second = hero(1);
  Mob &rat = monster("Creatures/Rat", 3), &spider = monster("Creatures/Spider", 4);
  first.ctrl->playerTarget = &rat;
  second.ctrl->playerTarget = &spider;
  frames(5);
  const auto& targets = input.targetStatsUI;
  EXPECT_FLOAT_EQ(x(*targets[0]), -256);
  EXPECT_FLOAT_EQ(x(*targets[1]), 256);
  EXPECT_TRUE(targets[1]->object().isActive());

  second.ctrl->playerTarget = &rat;
  frames(2);
  EXPECT_FLOAT_EQ(x(*targets[0]), 0);
  EXPECT_FALSE(targets[1]->object().isActive());
  EXPECT_TRUE(input.characterStatsUI[1]->object().isActive());
}

TEST_F(Hud, bossesHaveNoCommonFrame) {
  Character& mine = hero(0);
  Mob& boss = monster("Creatures/Rat", 3);
  mine.ctrl->playerTarget = &boss;
  frames(3);
  EXPECT_TRUE(input.targetStatsUI[0]->object().isActive());
  boss.mobPriority = MobPriority::boss;
  frames(1);
  EXPECT_FALSE(input.targetStatsUI[0]->object().isActive());
}

TEST_F(Hud, theArrowAppearsWhenItsTargetIsFarEnough) {
  Character& mine = hero(0);
  frames(2);
  const auto arrow = engine::spawn(find("Objects/ArrowToTarget"))->get<UIArrowToTarget>();
  const auto friendly = engine::createObject("friend");
  friendly->position({0, 3});
  arrow->ChangeTarget(friendly, false, 20);
  frames(1);
  EXPECT_FALSE(arrow->image->isActive()) << "nine cells squared are near";
  friendly->position({0, 5});
  frames(1);
  EXPECT_TRUE(arrow->image->isActive());
  EXPECT_NEAR(arrow->object().angle(), 90, 0.1f);
  EXPECT_EQ(engine::Vec2(arrow->object().position()), engine::Vec2(mine.object().position()));
}
