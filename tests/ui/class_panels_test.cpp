// Compares what the sheet says about the skills of four classes with what they do.
#include "tests/ui/class_panels.h"

using engine::Ref;

TEST_F(ClassPanels, tellTheDamageOfAFight) {
  constexpr float pointBlank = 1.15f;  // bonus for all projectiles at close range
  const struct {
    CharacterClasses kind;
    const char* skill;
    float factor;
  } cases[] = {{CharacterClasses::WIZARD, "skill_wizFireball", pointBlank},
               {CharacterClasses::HUNTER, "skill_huntArchMain", pointBlank},
               {CharacterClasses::BERSERKER, "skill_bersStrRangeOnce", 1},
               {CharacterClasses::NECROM, "skill_necrSpd_Flame", 1}};
  for (const auto& [kind, name, factor] : cases) {
    enterAs(kind);
    const auto skill = show(name, 25);
    const auto victim = standBefore(*hero, game);
    use(skill, 25);
    // Stops at the first loss of health, or after 30 frames if nothing hits, so later blows don't
    // add to the sum.
    for (int i = 0; i < 30 && victim->HP >= 1000; ++i) game.frame();
    // The panel leaves out the close range bonus, so it is divided away: a loss of 115 with a
    // factor of 1.15 must read as 100.
    EXPECT_NEAR((1000 - victim->HP) / factor, std::stof(panel->label_skillState_damage->text()),
                0.06)
        << name;
  }
}

TEST_F(ClassPanels, tellTheHealthOfThoseWhoRise) {
  enterAs(CharacterClasses::NECROM);
  for (const char* name : {"skill_necrSpec_Skeletons", "skill_necrStr_Spawner"}) {
    const auto skill = show(name, 1);
    // Inactive cards are included, since a card need not be visible to carry the number.
    const auto cards = panel->upgradesRoot->getAllInChildren<CreaturePreview_Simple>(
        engine::SceneObject::Inactive::Include);
    ASSERT_FALSE(cards.empty()) << name;
    use(skill, 1);
    // enterAs removed the monsters, so the first Mob to appear is one that the skill raised.
    for (int i = 0; i < 200 && engine::findAll<Mob>().empty(); ++i) game.frame();
    const auto risen = engine::findAll<Mob>();
    ASSERT_FALSE(risen.empty()) << name;
    const std::string health = cards.front()->label_stat_HP->text();
    EXPECT_NEAR(risen.front()->HP_max(), std::stof(health), 0.06) << name;
    const auto hiring = GameManager::Instance->HiringScreen->get<HiringController>();
    cards.front()->Btn_OnClick();
    // Opened from a card, the hiring window must repeat the same health and hide the gold price;
    // opened for a living creature, it shows the price.
    EXPECT_TRUE(hiring->txt_hp->text().ends_with(" " + health)) << hiring->txt_hp->text();
    EXPECT_FALSE(hiring->txt_PriceGold->object().isActiveInHierarchy());
    GameManager::Instance->SelectHiringPet(risen.front());
    EXPECT_TRUE(hiring->txt_PriceGold->object().isActiveInHierarchy());
    GameManager::Instance->ShowHiringScreen(false);
    // Those who rose must go, or the wait for the next skill would end at once with the old ones.
    for (const Ref<Mob>& one : risen) destroy(Ref(&one->object()));
    game.run(0.1);
  }
}
