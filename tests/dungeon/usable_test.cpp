#include "game/dungeon/usables/usable_object.h"

#include "engine/core/types/type.h"
#include "game/dungeon/usables/levers.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "tests/combat/arena.h"

using engine::Ref;
using engine::SceneObject;

// Counts the calls.
class TestUse : public IUOPress {
 public:
  int uses = 0, visitors = 0, idleSteps = 0;
  void OnUse() override {
    EXPECT_TRUE(_pressed);
    ++uses;
  }
  void StayWithoutTarget() override { ++idleSteps; }
  void OnEnter(Ref<SceneObject>) override { ++visitors; }
};
COMPONENT(TestUse)
class TestLever : public IUO {
 public:
  int uses = 0;
  void OnUse() override { ++uses; }
};
COMPONENT(TestLever)
class TestVeto : public IUO_Component {
 public:
  bool allows = false;
  bool Condition() override { return allows; }
};
COMPONENT(TestVeto)

class Usables : public Arena {
 protected:
  template <class Use>
  UsableObject& thing() {
    const auto object = engine::createObject("thing");
    auto& area = object->add<engine::CircleCollider>();
    area.isTrigger(true);
    area.radius(1);
    object->add<Use>();
    return object->add<UsableObject>();
  }
  Ref<Character> hero(int player, engine::Vec2 at) {
    const auto object = engine::createObject("hero");
    object->tag = "Player";
    object->layer = 11;
    object->position(at);
    object->add<engine::Body>();
    object->add<engine::CircleCollider>().radius(0.3f);
    object->add<Character>().hpMax = 50;
    object->add<PlayerController>().SetPlayerID(player);
    object->get<Character>()->Creature::Init();
    return object->get<Character>();
  }
  void move(const Ref<Character>& hero, engine::Vec2 to) {
    hero->object().position(to);
    frames(3);
  }
};

TEST_F(Usables, belongToTheHeroWhoCameLast) {
  UsableObject& chest = thing<TestLever>();
  const auto first = hero(0, {9, 0}), second = hero(1, {9, 5});
  frames(2);
  move(first, {0.5f, 0});
  EXPECT_EQ(chest._IUO->target(), first);
  move(second, {-0.5f, 0});
  EXPECT_EQ(chest._IUO->target(), second);
  move(first, {9, 0});
  EXPECT_EQ(chest._IUO->target(), second);
  chest.OnUse();
  EXPECT_EQ(chest.get<TestLever>()->uses, 1);
  move(second, {9, 5});
  EXPECT_FALSE(chest._IUO->target());

  chest.SetScenarioInteractionEnabled(false);
  move(first, {0.5f, 0});
  chest.OnUse();
  EXPECT_FALSE(chest.serves(first));
  EXPECT_EQ(chest.get<TestLever>()->uses, 1);
  chest.SetScenarioInteractionEnabled(true);
  EXPECT_TRUE(chest.serves(first));
  first->alive = false;  // dead, but with health from a healing orb
  chest.OnUse();
  EXPECT_EQ(chest.get<TestLever>()->uses, 1);
}

TEST_F(Usables, mayHaveToBeHeldForAWhile) {
  UsableObject& altar = thing<TestUse>();
  const auto use = altar.get<TestUse>();
  use->pressTimeRequired = 0.5f;
  const auto player = hero(0, {9, 0});
  frames(2);
  move(player, {0.5f, 0});
  altar.OnUse();
  frames(20);
  use->OnPress(false);
  frames(20);
  EXPECT_EQ(use->uses, 0);
  altar.OnUse();
  for (int i = 0; i < 30 && use->uses == 0; ++i) frames(1);
  EXPECT_EQ(use->uses, 1);
  altar.OnUse();  // starts the time again
  frames(20);
  EXPECT_EQ(use->uses, 1);
  frames(60);
  EXPECT_EQ(use->uses, 2);
  EXPECT_EQ(use->idleSteps, 0);
}

TEST_F(Usables, canBeRefusedByTheirParts) {
  UsableObject& door = thing<TestUse>();
  auto& veto = door.object().add<TestVeto>();
  const auto player = hero(0, {9, 0});
  frames(2);
  move(player, {0.5f, 0});
  EXPECT_EQ(door.get<TestUse>()->visitors, 0);
  door.OnUse();
  EXPECT_FALSE(door.get<TestUse>()->_pressed);
  veto.allows = true;
  door.OnUse();
  EXPECT_TRUE(door.get<TestUse>()->_pressed);
}
