/*
 * Lets each class of mercenary fight a dummy until it shows a certain attack without being told
 * to. Each row names the class, the distance and a sign in the AI's state or in the scene. One
 * loop plays the rows and checks afterwards that the dummy was hurt.
 */
#include "game/combat/projectiles/arrow_controller.h"
#include "game/monsters/companion.h"
#include "tests/monsters/den.h"

using engine::Ref;

TEST_F(Den, mercenariesUseTheAttacksOfTheirClassByThemselves) {
  using Sign = bool (*)(AIController&);
  const struct {
    const char* name;
    float enemyAt;
    Sign shows;
  } cases[] = {
      {"Warrior", 2, [](AIController& ai) { return ai.anim->state() == "AttackStr"; }},
      {"Archer", 4, [](AIController& ai) { return ai.multiArch == 3; }},
      {"Archer", 4, [](AIController& ai) { return ai.staing == 0; }},
      {"Wizard", 4, [](AIController&) { return !engine::findAll<ArrowController>().empty(); }},
      {"Wizard", 2.5f, [](AIController& ai) { return ai.darkFlame->isActive(); }},
      {"Berserk", 2, [](AIController& ai) { return bool(ai.rotateAttackCor); }},
      {"Berserk", 3, [](AIController& ai) { return bool(ai.bersMoveToTargetCoroutine); }}};
  for (const auto& [name, enemyAt, shows] : cases) {
    SCOPED_TRACE(name + (" at " + std::to_string(enemyAt)));
    const auto enemy = monster("Prefabs/sandboxDummy", {10 + enemyAt, 10});
    const auto ai = monster((std::string("Mobs/Mercenary_") + name).c_str(), {10, 10});
    ASSERT_TRUE(ai->get<MobPet>());
    int step = 0;
    // Gives up after 3000 frames, which is a minute of game time.
    for (; step < 3000 && !shows(*ai); ++step) {
      if (enemyAt > 2) ai->object().position({10, 10});  // keeps him at that distance
      game.frame();
    }
    EXPECT_LT(step, 3000);
    // The sign can appear before the blow lands, so the dummy gets some more time to be hit.
    pass(1.5);
    EXPECT_LT(enemy->_creature->HP, enemy->_creature->HP_max());
    destroy(Ref(&ai->object()));
    destroy(Ref(&enemy->object()));
    // A shot left over would count as the sign of the next Wizard before he has done anything.
    for (const auto& shot : engine::findAll<ArrowController>()) destroy(Ref(&shot->object()));
    pass(0.1);
  }
}
