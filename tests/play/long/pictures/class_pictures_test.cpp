// Takes a picture of each class skill in use: `./test --long PicturesOfSkills`.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/sandbox/stand_ins.h"
#include "game/skills/character_skill.h"
#include "game/skills/holder.h"
#include "tests/heroes/perk_cards.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/player/hands.h"

using engine::Ref;

// The parameter is the hero class, and the list at the bottom of the file runs both parameterized
// tests once for each of its six classes. The fixture adds nothing to Pictures, which the other
// two tests use directly.
class PicturesOfSkills : public Pictures, public testing::WithParamInterface<CharacterClasses> {};

// Goes through three slots with three skills each and takes six pictures per blow, 0.05 seconds
// apart. A skill whose randomIndexMax is 0 gets six pictures, and one with 2 gets eighteen.
TEST_P(PicturesOfSkills, inAction) {
  const auto heroClass = static_cast<int>(GetParam());
  // Stored before the scene loads, because the hero is taken from the loaded scene and not made
  // here.
  FileBasedPrefs::SetInt("curChar", heroClass);
  engine::scenes::load("sandbox_heroes");
  game.run(4);
  const Ref<Character> hero = GameManager::localHero();
  const auto player = hero->get<PlayerController>();
  const engine::Vec2 start = hero->object().position();
  Hands hands;
  constexpr const char* keys[] = {"_spd", "_str", "_spc"};
  // The slot number indexes keys and is also cast to SkillType and to Hands::Deed, so all three
  // must keep the same order.
  for (int slot = 0; slot < 3; ++slot)
    for (int index = 0; index < 3; ++index) {
      // For class 2, slot 1 and index 0 this stores 0 under "curSkill2_str". LoadDefault has to
      // come after it, and the level is set on the skill that is in the slot after that call.
      FileBasedPrefs::SetInt("curSkill" + std::to_string(heroClass) + keys[slot], index);
      player->LoadDefault(true);
      player->GetSkill(SkillType(slot))->lvl = 5;
      // The last skill may have moved the hero or left effects on him, which would show in the
      // next series. The loop below ends only because RemoveEffect shortens buffsList.
      hero->object().position(start);
      while (!hero->buffsList.empty()) hero->RemoveEffect(hero->buffsList.back());
      hero->ST = hero->stMax = 500;
      hands.aim(start, start + engine::Vec2{1, 0});
      game.run(1.5);
      const CharacterSkill& skill = *player->GetSkill(SkillType(slot))->skill;
      const std::string name = engine::enumName(GetParam()) + " " + skill.name;
      // The bound is inclusive, so even a skill with randomIndexMax 0 gets one blow.
      for (int blow = 0; blow <= skill.randomIndexMax; ++blow) {
        // The first blow has no letter: its pictures end in " 1" to " 6", those of the second in "
        // b1" to " b6", and those of the third in " c1" to " c6".
        const std::string number = blow == 0 ? " " : " " + std::string(1, char('a' + blow));
        hands.hold(Hands::Deed(slot), true);
        for (int moment = 1; moment <= 6; ++moment) {
          game.run(0.05);
          // An ordinary skill is released after the first 0.05 seconds, while a LongPress skill
          // stays held through all six pictures and is released after the loop.
          if (moment == 1 && skill.skillType != CharacterSkill::SkillTypes::LongPress)
            hands.letGo();
          take(name + number + std::to_string(moment));
        }
        hands.letGo();
        if (skill.randomIndexMax > 0) game.run(0.6);
      }
      player->StopSkills();  // otherwise, a hidden archer would stay hidden
      game.run(1);
    }
}

// Shows a hero with each weapon of the class, and a hunter's second-hand items.
TEST_F(Pictures, ofTheWeaponsOfEachClass) {
  FileBasedPrefs::SetInt("curChar", static_cast<int>(CharacterClasses::HUNTER));
  engine::scenes::load("sandbox_heroes");
  game.run(0.3);
  // Destroys the whole scene object of each mob, not just its Mob component, so that only the
  // models spawned below stand in the rows.
  for (const Ref<Mob>& dummy : engine::findAll<Mob>()) destroy(Ref(&dummy->object()));
  const std::pair<const char*, std::vector<std::string>> rows[] = {
      {"Heroes/CharacterWarrior",
       {"rustySword", "gladius", "mace", "warAxe", "broadSword", "warHammer", "runeSword",
        "winSword"}},
      {"Heroes/CharacterHunter",
       {"plainDagger", "stiletto", "barbedSpear", "trident", "bloodDagger", "ironBolts",
        "heavyBolts"}},
      {"Heroes/CharacterBerserker",
       {"woodAxe", "club", "greatSword", "warAxe2", "spikedMace", "stormHammer"}},
      {"Heroes/CharacterNecromancer", {"boneMace", "skullStaff", "sickle", "reaperScythe"}}};
  float y = -2.6f;
  for (const auto& [model, things] : rows) {
    for (std::size_t i = 0; i < things.size(); ++i) {
      // Items stand 1.5 apart and rows 1.8 apart. The third item of the second row, for example,
      // is at x = 2.6 + 1.5 * 2 = 5.6 and y = -2.6 - 1.8 = -4.4.
      const auto body = engine::spawn(engine::resources::find<engine::SceneObject>(model),
                                      engine::Place{{2.6f + 1.5f * float(i), y}});
      body->add<SandboxFighter>().sight = 0;
      body->add<SandboxWardrobe>().things = {engine::resources::find<SO_ItemEquip>(things[i])};
    }
    y -= 1.8f;
  }
  game.run(4);
  take("weapons of each class");
}

// Gives every class the same three weapons, whether or not they suit it, and takes one picture at
// rest and one for each of the first two slots.
TEST_P(PicturesOfSkills, withWeaponsOfOthers) {
  FileBasedPrefs::SetInt("curChar", static_cast<int>(GetParam()));
  engine::scenes::load("sandbox_heroes");
  game.run(4);
  const Ref<Character> hero = GameManager::localHero();
  const engine::Vec2 start = hero->object().position();
  Hands hands;
  for (const char* item : {"runeSword", "longBow", "oakStaff"}) {
    // The hero gets a clone, so changes to his weapon don't reach the resource. The three calls
    // after it come once the weapon is in place, as they work from the hero's current state.
    hero->Weapon = engine::clone(engine::resources::find<SO_ItemWeapon>(item));
    hero->get<PlayerController>()->LoadDefault(false);
    hero->EquipCheckDefaults();
    hero->UpdateAnimationState();
    hero->object().position(start);
    hero->ST = hero->stMax = 500;
    hands.aim(start, start + engine::Vec2{1, 0});
    game.run(0.5);
    const std::string name = engine::enumName(GetParam()) + " with " + item;
    take(name + " 0");
    for (const int slot : {0, 1}) {
      hands.hold(Hands::Deed(slot), true);
      game.run(0.05);
      hands.letGo();
      // The picture comes 0.05 + 0.12 = 0.17 seconds after the press, in the middle of the blow.
      // The longer run after it lets the blow end before the next slot.
      game.run(0.12);
      take(name + " " + std::to_string(slot + 1));
      game.run(1.5);
    }
  }
}

TEST_F(Pictures, ofANecromancersPerks) {
  FileBasedPrefs::SetInt("curChar", static_cast<int>(CharacterClasses::NECROM));
  engine::scenes::load("sandbox_heroes");
  game.run(4);
  const Ref<Character> hero = GameManager::localHero();
  for (const auto perk : {PassiveSkillTypes::Necr_BoneCloak, PassiveSkillTypes::Necr_SummonUpper})
    hero->AddPassiveSkill(perkCard(perk));
  // Set by hand to well above the 5 damage dealt below.
  hero->perk_bonusHP_bonesCloak = 40;
  game.run(0.5);
  hero->SetDamage(5);
  game.run(0.12);
  take("bone cloak struck");
  Hands hands;
  hands.hold(Hands::Deed::Special, true);
  game.run(0.1);
  hands.letGo();
  for (int moment = 1; moment <= 4; ++moment) {
    game.run(0.2);
    take("undead with a gift " + std::to_string(moment));
  }
}

// With an empty prefix the tests are called PicturesOfSkills.inAction/WARRIOR and so on. Names
// made by the last argument must be unique and hold only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(, PicturesOfSkills,
                         testing::Values(CharacterClasses::WARRIOR, CharacterClasses::ARCHER,
                                         CharacterClasses::WIZARD, CharacterClasses::HUNTER,
                                         CharacterClasses::BERSERKER, CharacterClasses::NECROM),
                         [](const auto& row) { return engine::enumName(row.param); });
