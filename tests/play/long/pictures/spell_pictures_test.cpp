// Takes a picture of every spell at its peak: `./test --long PicturesOfSpells`.
#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/skills/character_skill.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/player/hands.h"

using engine::Ref;

// Plays single spells on a fixed stage and photographs each at a chosen moment. A test calls enter
// once, which loads the scene and fills hero, and then show for each spell. show depends on that
// hero, and it clears away what a spell leaves so that the next one starts on an empty stage.
class PicturesOfSpells : public Pictures {
 protected:
  Ref<Character> hero;
  Hands hands;

  void enter(CharacterClasses who, std::initializer_list<const char*> worn) {
    // The class and the worn items are stored before the scene is loaded, which then makes the
    // hero from them. He is fetched only after the load, as a hero from an earlier scene would be
    // gone.
    FileBasedPrefs::SetInt("curChar", int(who));
    for (const char* item : worn) FileBasedPrefs::SetInt(item, 101);
    engine::scenes::load("sandbox_heroes");
    game.run(4);
    hero = GameManager::localHero();
  }

  // `seconds`: from pressing the button to the picture.
  void show(const std::string& name, float seconds, int lvl = 12) {
    const auto player = hero->get<PlayerController>();
    // The skill's own slot decides both where it is put and which button is held below, so any
    // spell can be shown without naming a key. Whatever was in that slot is replaced.
    const auto skill = engine::resources::find<CharacterSkill>(name);
    *player->GetSkill(skill->mainSkillSlot) = {skill, lvl, CharacterStats::_null};
    while (!hero->buffsList.empty()) hero->RemoveEffect(hero->buffsList.back());
    // Raises the maximum together with the current value, so that a costly spell doesn't fail
    // after the ones before it.
    hero->ST = hero->stMax = 500;
    PlayerInputManager::Instance->UpdateSkillsIcons();
    const engine::Vec2 here{14.6f, -5};  // an enemy is three cells away
    hero->object().position(here);
    // Aims to the left and slightly upwards. The same direction each time makes the pictures
    // comparable.
    hands.aim(here, here + engine::Vec2{-1, 0.15f});
    game.run(1.5);
    hands.aim(here, here + engine::Vec2{-1, 0.15f});  // after the camera has arrived
    game.run(0.1);

    // The slot number is cast straight to a deed, so the values of Hands::Deed have to match the
    // skill slots.
    hands.hold(Hands::Deed(skill->mainSkillSlot), true);
    const bool isHeld = skill->skillType == CharacterSkill::SkillTypes::LongPress;
    // A press lasts 0.05 seconds and counts towards the total: for 0.24 the game runs 0.05 and
    // then 0.19. A long-press spell stays held until after the picture. The time given for a
    // pressed spell must therefore be above 0.05.
    if (!isHeld) game.run(0.05), hands.letGo();
    game.run(isHeld ? seconds : seconds - 0.05f);
    take(name);
    hands.letGo();
    game.run(0.5);
    // Loops over a copy of the list, because destroying a summon may change SpawnedMobs. Entries
    // that are already gone are skipped.
    for (const auto& summon : std::vector(player->SpawnedMobs))
      if (summon) destroy(summon);
    for (const auto& [effect, placed] : player->spawnedBySkillEffects)
      if (placed) destroy(placed);
    // Lets the destroyed objects and the rest of the effects disappear before the next spell.
    game.run(1);
  }
};

TEST_F(PicturesOfSpells, ofAWizard) {
  // The staff and the book are worn for all the spells below. Each time was chosen for its spell:
  // a fast one such as Lightblade is at its peak after 0.2 seconds, Control only after 1.2.
  enter(CharacterClasses::WIZARD, {"oakStaff", "spellBook"});
  show("skill_wizFireball", 0.24f);
  show("skill_wizLightball", 0.42f);
  show("skill_wizLightblade", 0.2f);
  show("skill_wizShield", 0.7f);
  show("skill_wizControl", 1.2f);
  show("skill_wizPoison", 0.5f);
  show("skill_wizBlackFire", 0.9f);
  show("skill_wizHeal", 0.8f);
  show("skill_wizInferno", 0.75f);
}

TEST_F(PicturesOfSpells, ofANecromancer) {
  enter(CharacterClasses::NECROM, {"boneMace", "evilBook"});
  show("skill_necrSpd_DarkSphere", 0.4f);
  show("skill_necrSpd_Flame", 0.9f);
  show("skill_necrSpd_Soul", 0.4f);
  // The spawner needs 4 seconds, far more than the others, until there is something to see.
  show("skill_necrStr_Spawner", 4);
  show("skill_necrStr_Blood", 1.2f);
  show("skill_necrStr_Ress", 1.2f);
  show("skill_necrSpec_Skeletons", 0.6f);
  show("skill_necrSpec_Nightmare", 0.6f);
  show("skill_necrSpec_Archers", 1.2f);
  // Shown at level 25 instead of the usual 12.
  show("skill_necrSpec_Zombies", 0.7f, 25);
}
