#include "engine/render/renderer.h"
#include "game/items/equipment.h"
#include "tests/input/duel.h"

using engine::Ref;

TEST_F(Duel, aTapStrikesOnceAndAHeldButtonGoesOn) {
  const auto hero = enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  const auto blowsIn = [&](int held, int total) {
    int blows = 0;
    float before = target->HP;
    for (int i = 0; i < total; ++i) {
      fake::mouseButton(0, i < held);
      frames();
      blows += target->HP < before;
      before = target->HP;
    }
    return blows;
  };
  fake::mouseMove({1200, 360});
  frames(20);
  EXPECT_EQ(blowsIn(1, 60), 1);
  const int many = blowsIn(100, 100);
  EXPECT_GE(many, 3);
  EXPECT_LE(many, 6);
}

TEST_F(Duel, aSecondSkillWaitsForTheBlowOfTheFirst) {
  const auto hero = enter("CharacterWarrior");
  hero->characterSkillHolder_Str.skill =
      engine::resources::find<CharacterSkill>("skill_strAtck360");
  EXPECT_TRUE(hero->UseSkill(hero->characterSkillHolder_Spd, true, false));
  EXPECT_TRUE(hero->IsPendingAnimSkill(&hero->characterSkillHolder_Spd));
  frames(6);  // the pause after a press is over, but the blow has not hit yet
  EXPECT_FALSE(hero->UseSkill(hero->characterSkillHolder_Str, true, false));
  frames(40);
  EXPECT_FALSE(hero->IsPendingAnimSkill(&hero->characterSkillHolder_Spd));
  EXPECT_TRUE(hero->UseSkill(hero->characterSkillHolder_Str, true, false));

  hero->get<engine::Animator>()->speed = 0;  // the blow never hits
  frames(70);
  hero->UseSkill(hero->characterSkillHolder_Str, false, false);
  EXPECT_TRUE(hero->UseSkill(hero->characterSkillHolder_Spd, true, false));
}

TEST_F(Duel, theShieldWaitsForTheAttack) {
  const auto hero = enter("CharacterWarrior");
  const int pad = fake::connectPad();
  for (const bool byPad : {false, true}) {
    SCOPED_TRACE(byPad);
    FileBasedPrefs::SetInt("input", int(byPad ? InputTypes::GAMEPAD : InputTypes::PC));
    const auto press = [&](int slot, bool down, int thenFrames) {
      byPad ? fake::padButton(pad, slot == 0 ? "x" : "b", down) : fake::mouseButton(slot, down);
      frames(thenFrames);
    };
    press(0, true, 5);
    press(2, true, 60);
    EXPECT_FALSE(hero->anim->getBool("Block")) << "the held attack comes first";
    press(0, false, 40);
    EXPECT_TRUE(hero->anim->getBool("Block"));
    press(2, false, 20);
    press(2, true, 1);
    EXPECT_TRUE(hero->anim->getBool("Block"));
    press(2, false, 20);
    EXPECT_FALSE(hero->anim->getBool("Block"));
  }
}

TEST_F(Duel, aTappedHeavyBlowStaysHeavyWhenTheNextFollows) {
  const auto hero = enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  fake::mouseButton(1, true);
  frames(2);
  fake::mouseButton(1, false);
  frames(5);
  fake::mouseButton(0, true);
  const float before = hero->_creature->ST;
  while (target->HP == target->hpMax) frames();
  EXPECT_GT(before - hero->_creature->ST, 4) << "it has the heavy one's price";
}

TEST_F(Duel, fightingStopsWhenTheButtonIsReleased) {
  using enum GameManager::ScreenStates;
  const auto hero = enter("CharacterWarrior");
  const auto nothing = [] {};
  const auto fights = [&] { return hero->anim->state() != "Idle" || hero->anim->getBool("Block"); };
  const struct {
    const char* when;
    std::function<void()> before, after;
  } cases[] = {
      {"right behind a window", [&] { run.ChangeState(PAUSE), run.ChangeState(GAME); }, nothing},
      {"in a window", [&] { run.ChangeState(PAUSE); }, [&] { run.ChangeState(GAME); }},
      {"on the stairs", [] { GameManager::Instance = {}; }, [&] { GameManager::Instance = &run; }},
      {"in somebody's grip", [&] { hero->Staing(0); }, [&] { hero->Staing(1); }}};
  for (const auto& [when, before, after] : cases)
    for (const int button : {0, 2}) {
      SCOPED_TRACE(testing::Message() << when << ", button " << button);
      fake::mouseButton(button, true);
      frames(10);
      EXPECT_TRUE(fights());
      before();
      fake::mouseButton(button, false);
      frames(2);
      after();
      frames(60);
      EXPECT_FALSE(fights());
    }
  for (const bool down : {true, false}) fake::mouseButton(0, down);  // both between two frames
  frames();
  EXPECT_TRUE(fights());
  frames(60);
  EXPECT_FALSE(fights());
}

TEST_F(Duel, aTapOfTheShieldDoesNotHoldUpTheNextBlow) {
  enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  fake::mouseButton(2, true);
  frames();
  fake::mouseButton(2, false);
  fake::mouseButton(0, true);
  frames(30);
  EXPECT_LT(target->HP, target->hpMax);
}

TEST_F(Duel, aCancelledBlowBlocksNoOtherSkill) {
  const auto tap = [this](int button, int held) {
    fake::mouseButton(button, true);
    frames(held);
    fake::mouseButton(button, false);
  };
  const auto roll = [&](Ref<PlayerController> hero) {
    fake::key("W", true);
    fake::key("Space", true);
    frames();
    fake::key("W", false);
    fake::key("Space", false);
    while (!hero->canMove) frames();
  };
  const struct {
    const char *when, *hero;
    std::function<void(Ref<PlayerController>)> before;
    int next;  // next: the button pressed afterwards
  } cases[] = {
      {"a roll breaks off a swing", "CharacterWarrior", [&](auto hero) { tap(0, 3), roll(hero); },
       2},
      {"a roll breaks off a heavy blow", "CharacterWarrior",
       [&](auto hero) { tap(1, 3), frames(2), roll(hero); }, 0},
      {"a hit breaks off a swing", "CharacterWarrior",
       [&](auto hero) { tap(0, 3), hero->_creature->GetDamageState(), frames(20); }, 1},
      {"no mana for a tap", "CharacterNecromancer",
       [&](auto hero) { hero->_creature->ST = 0, tap(2, 3), frames(5), hero->_creature->ST = 30; },
       0},
      {"the button was held for something else", "CharacterNecromancer",
       [&](auto) { tap(2, 42), frames(2); }, 0},
  };
  for (const auto& [when, name, before, next] : cases) {
    SCOPED_TRACE(when);
    const auto hero = enter(name);
    hero->characterSkillHolder_Str.lvl = 3;
    frames(5);
    before(hero);
    fake::mouseButton(next, true);
    for (int i = 0; i < 10 && !hero->IsSkillActive(SkillType(next)); ++i) frames();
    EXPECT_TRUE(hero->IsSkillActive(SkillType(next)));
    fake::mouseButton(next, false);
    leave(hero);
  }
}

TEST_F(Duel, aBlowInterruptedByAHitIsCancelled) {
  const auto hero = enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  hero->_creature->GetDamageState();
  frames(2);
  fake::mouseButton(0, true);
  frames(2);
  fake::mouseButton(0, false);
  ASSERT_TRUE(hero->IsSkillActive(SkillType::SpeedAttack));
  hero->_creature->GetDamageState();
  frames(60);
  EXPECT_EQ(target->HP, target->hpMax);
}

TEST_F(Duel, aFriendsNextPressCountsBeforeHisLastBlowHasFallenHere) {
  const auto hero = enter("CharacterWarrior");
  for (const SkillType slot : {SkillType::SpeedAttack, SkillType::SpecialSkill}) {
    hero->UseSkill(slot, true, true);
    EXPECT_TRUE(hero->IsSkillActive(slot));
    hero->UseSkill(slot, false, true);
  }
}

TEST_F(Duel, wornThingsBringTheirSkills) {
  const auto hero = enter("CharacterWarrior");
  const auto character = hero->get<Character>();
  const auto classSkill = hero->characterSkillHolder_Spd.skill;
  const auto other = engine::resources::find<CharacterSkill>("skill_spdAtckStun");
  ASSERT_TRUE(classSkill && other && classSkill != other);
  character->_attIntelegence = 9;

  const auto weapon = engine::makeAsset<SO_ItemWeapon>();
  weapon->defaultSkill = other;
  weapon->defSkillStat = CharacterStats::INT;
  weapon->weaponType = character->weaponType;
  character->Weapon = weapon;
  hero->LoadDefault(false);
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, classSkill) << "his own weapon changes nothing";
  weapon->weaponType = WeaponTypes::bows;
  hero->LoadDefault(false);
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, other);
  EXPECT_EQ(hero->characterSkillHolder_Spd.lvl, 5);
  EXPECT_EQ(hero->GetReplaceSkills(SkillType::SpeedAttack).size(), 2u);
  EXPECT_FALSE(hero->HasReplaceSkills(SkillType::SpecialSkill));

  character->Head = engine::makeAsset<SO_ItemHead>();
  character->Head->defaultSkill = engine::resources::find<CharacterSkill>("skill_blockIron");
  character->Head->defSkillType = SkillType::SpecialSkill;
  hero->LoadDefault(false);
  for (const SkillType slot : {SkillType::SpeedAttack, SkillType::SpecialSkill})
    hero->ActivateSkill(hero->GetSkill(slot));
  character->Weapon = {};
  character->Head = {};
  hero->LoadDefault(false);
  EXPECT_TRUE(hero->activeSkills.empty()) << "they end with the things that brought them";

  character->Weapon = weapon;
  hero->LoadDefault(false);
  hero->ChooseSkill(SkillType::SpeedAttack, classSkill);
  hero->LoadDefault(false);  // as after every change of equipment
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, classSkill) << "his player's choice stays";

  character->Weapon = {};
  hero->LoadDefault(false);
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, classSkill);
  FileBasedPrefs::SetInt("curSkill0_spd", 77);  // a skill from a later version
  hero->LoadDefault(true);
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, classSkill);
}

// A class that cannot use a weapon gets a basic skill for it, which must work.
TEST_F(Duel, everybodyCanFightWithEveryWeapon) {
  float y = 0;
  for (const char* name : {"CharacterWarrior", "CharacterArcher", "CharacterWizard",
                           "CharacterHunter", "CharacterBerserker", "CharacterNecromancer"})
    for (const char* item : {"rustySword", "longBow", "oakStaff"}) {
      SCOPED_TRACE(std::string(name) + " with " + item);
      const auto hero = enter(name, {0, y += 20});
      const auto character = hero->get<Character>();
      const auto own = hero->characterSkillHolder_Spd.skill;
      character->Weapon = engine::clone(engine::resources::find<SO_ItemWeapon>(item));
      hero->LoadDefault(false);
      character->EquipCheckDefaults();
      const bool isOwn = character->Weapon->weaponType == character->weaponType;
      EXPECT_EQ(hero->characterSkillHolder_Spd.skill == own, isOwn);
      EXPECT_EQ(hero->HasReplaceSkills(SkillType::SpeedAttack), !isOwn);

      const auto target = dummy({0.9f, y}), farther = dummy({3, y});
      fake::mouseMove({1200, 360});
      frames(10);
      fake::mouseButton(0, true);
      frames(3);
      fake::mouseButton(0, false);
      frames(40);
      EXPECT_LT(target->HP, target->HP_max());
      if (character->Weapon->weaponType == WeaponTypes::melee)
        EXPECT_EQ(farther->HP, farther->HP_max()) << "a blade reaches nobody there";
      EXPECT_EQ(character->RightHandSprite->picture, character->Weapon->EquipSprite);
      run.playerList.clear();
      destroy(Ref(&hero->object()));
      destroy(Ref(&target->object()));
      destroy(Ref(&farther->object()));
    }
}

TEST_F(Duel, blowsTakeTurnsAndFallAtTheSameMoment) {
  const struct {
    const char* hero;
    std::size_t movements;
  } cases[] = {{"CharacterWarrior", 3},
               {"CharacterHunter", 2},
               {"CharacterBerserker", 2},
               {"CharacterWizard", 2},
               {"CharacterNecromancer", 2}};
  float y = 0;
  for (const auto& [name, movements] : cases) {
    const auto hero = enter(name, {0, y += 20});
    const auto target = dummy({0.9f, y});
    fake::mouseMove({1200, 360});
    frames(10);
    std::set<std::string> seen;
    std::set<int> waits;
    for (int blow = 0; blow < 6; ++blow) {
      const float before = target->HP;
      fake::mouseButton(0, true);
      frames(2);
      fake::mouseButton(0, false);
      seen.insert(hero->anim->state());
      int wait = 0;
      for (; wait < 60 && target->HP == before; ++wait) frames();
      waits.insert(wait);
      frames(60);
    }
    EXPECT_EQ(seen.size(), movements) << name;
    EXPECT_LE(*waits.rbegin() - *waits.begin(), 1) << name;
    leave(hero, target);
  }
}
