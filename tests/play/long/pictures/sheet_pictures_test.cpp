// Takes pictures of the character sheet.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk.h"
#include "game/ui/sheet/perk_widgets.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheCharacterSheet) {
  engine::scenes::load("sandbox");
  game.run(0.5);
  const auto hero = GameManager::localHero();
  // The assignment yields the new level, so one line sets the hero's level and stores 20 points.
  FileBasedPrefs::SetInt("curPoints0", hero->lvl = 20);
  for (const auto& perk : hero->GetRandomPerks(3)) hero->AddPassiveSkill(perk);
  hero->UseEffect(engine::resources::find<Buff>("eff_b_altarDefence"), false);

  Visitor mouse(Visitor::With::Mouse);
  // Uses the controls in the given order and then takes the picture. The sheet isn't reset in
  // between, so each call starts from where the one before it ended, and the calls can't be
  // reordered freely.
  const auto show = [&](const char* picture, std::initializer_list<const char*> controls) {
    for (const char* control : controls) mouse.use(control);
    take(picture);
  };
  show("sheet of a beginner", {"openBag", "sheetTab"});
  // Raised only after the picture of the beginner, which has to show the sheet without it. The
  // next call uses sheetTab again before it turns to the attributes.
  FileBasedPrefs::SetInt("bld_attributes", 2);
  // Endurance is used twice and the other two once, so the attributes differ in the picture.
  show("sheet", {"sheetTab", "endurance", "endurance", "agility", "intelligence"});
  show("sheet with a skill", {"defenceSum", "damageSum", "powerSkill", "BuyButton"});
  // Buys again before it uses the charge toggle, and relies on powerSkill still being selected
  // from the call above.
  show("sheet with a charged skill", {"BuyButton", "btnChargeToggle"});
  show("sheet with a guard", {"specialSkill"});
  show("sheet of perks", {"perksTab"});
  // The visitor finds controls by name, so the first perk found gets a name that can be reached.
  engine::findFirst<UI_PassiveSkill_Inventory>()->object().name = "perk";
  // Only reaches the perk and doesn't use it, as the tip belongs to pointing at it.
  mouse.reach("perk");
  take("sheet with a perk's tip");
  show("sheet of effects", {"effectsTab"});
  // The companions join after the other pictures, so that they appear only on their own tab's
  // picture.
  for (const char* companion : {"Mobs/Pet_Dog", "Mobs/Mercenary_Archer"})
    hero->get<PlayerController>()->AddPet(
        engine::spawn(engine::resources::find<engine::SceneObject>(companion)), false, true);
  show("sheet of companions", {"companionsTab"});
}
