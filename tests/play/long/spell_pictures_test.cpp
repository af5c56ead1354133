// Every spell of the wizard and the necromancer in the middle of it.
#include "engine/input/devices.h"
#include "game/heroes/control/player_controller.h"
#include "game/skills/character_skill.h"
#include "tests/play/long/fight_pictures.h"

namespace fake = engine::input::fake;

// Each test enters once and then shows one spell after another in the same game with the same
// hero, so show must clear away whatever its spell left behind before it returns.
class PicturesOfSpells : public PicturesOfAFight {
 protected:
  // Kept empty because the base's SetUp may only run once the class and its gear are in the prefs;
  // enter calls it then.
  void SetUp() override {}

  void enter(CharacterClasses who, std::initializer_list<const char*> worn) {
    FileBasedPrefs::SetInt("curChar", int(who));
    for (const char* item : worn) FileBasedPrefs::SetInt(item, 101);
    PicturesOfAFight::SetUp();
    fake::mouseMove({1000, 360});
  }

  // seconds: from the press to the picture
  void show(const char* name, float seconds, int lvl = 12) {
    const auto player = hero->get<PlayerController>();
    const auto skill = engine::resources::find<CharacterSkill>(name);
    *player->GetSkill(skill->mainSkillSlot) = {skill, lvl, CharacterStats::_null};
    surround({"Skeleton", "GoblinSwordsman", "RatWarrior", "Spider1"});
    for (const auto& monster : pack) {
      // Much health and no speed keep the monsters alive and at their places until the picture.
      monster->HP = monster->hpMax = 3000;
      monster->ctrl->speed_move = 0;
    }
    const engine::Vec2 places[] = {{1.7f, 0.1f}, {2.9f, -0.2f}, {1.5f, 1.3f}, {-1.4f, -1}};
    for (std::size_t i = 0; i < pack.size(); ++i) pack[i]->object().position(here() + places[i]);
    hero->ST = hero->stMax;
    game.run(0.6);

    const int button = int(skill->mainSkillSlot);
    // The picture comes the same time after the press in both cases. A held spell is pressed for
    // all of it; another one with 0.5 seconds is pressed for 0.08 and watched for 0.42.
    const bool isHeld = skill->skillType == CharacterSkill::SkillTypes::LongPress;
    fake::mouseButton(button, true);
    game.run(isHeld ? seconds : 0.08);
    if (!isHeld) fake::mouseButton(button, false), game.run(seconds - 0.08);
    take(name);
    fake::mouseButton(button, false);
    game.run(1.2);
    for (const auto& monster : pack)
      if (monster) destroy(engine::Ref(&monster->object()));
    pack.clear();
    // The loop runs over a copy, so it stays valid even if destroying a summon changes
    // SpawnedMobs.
    for (const auto& summon : std::vector(player->SpawnedMobs))
      if (summon) destroy(summon);
    for (const auto& [effect, placed] : player->spawnedBySkillEffects)
      if (placed) destroy(placed);
    game.run(1.5);
  }
};

TEST_F(PicturesOfSpells, wizard) {
  enter(CharacterClasses::WIZARD, {"crystalWand", "auraBook", "robe"});
  show("skill_wizFireball", 0.26f);
  show("skill_wizLightball", 0.5f);
  show("skill_wizLightblade", 0.22f);
  show("skill_wizShield", 0.7f);
  show("skill_wizControl", 1.2f);
  show("skill_wizPoison", 0.5f);
  show("skill_wizBlackFire", 0.9f);
  show("skill_wizHeal", 0.7f);
  show("skill_wizInferno", 0.8f);
}

TEST_F(PicturesOfSpells, necromancer) {
  enter(CharacterClasses::NECROM, {"skullStaff", "blackBook", "warlockHood"});
  show("skill_necrSpd_DarkSphere", 0.45f);
  show("skill_necrSpd_Flame", 0.9f);
  show("skill_necrSpd_Soul", 0.45f);
  show("skill_necrStr_Spawner", 3.5f);
  show("skill_necrStr_Blood", 1.2f);
  show("skill_necrStr_Ress", 1.2f);
  show("skill_necrSpec_Skeletons", 0.6f);
  show("skill_necrSpec_Archers", 1.2f);
  show("skill_necrSpec_Zombies", 0.6f, 25);
}
