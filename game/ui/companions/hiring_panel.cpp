/*
 * Fills a panel with the values, abilities and prices of a creature for hire. Both ShowPetStats
 * overloads write the head, mana, health and damage, then call showRest for speed, defence, prices
 * and the list of abilities. Whether a price can be paid is decided in offer, which also enables
 * or disables the button around the price label. Outside the fortress screen, frame adds gamepad
 * shortcuts for these buttons.
 */
#include "game/ui/companions/hiring_panel.h"

#include <cmath>

#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/pet_skills.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/hiring.h"
#include "game/foundation/colours.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/behaviour_db.h"
#include "game/monsters/companion.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/item_effect_container.h"

COMPONENT(HiringController, PetsShopScreen, icon, txt_Title, txt_Lvl, txt_hp, txt_mp, txt_dmg,
          txt_def, txt_spdMove, txt_spdFight, txt_PriceGold, txt_PriceGems, EffectsContainer,
          EffectGO, AiBehDatabase)

using engine::as, engine::Ref;
using engine::texts::number;

namespace {

std::string rounded(float value, float fraction) {
  return number(MercenaryController::RoundToFraction(value, fraction));
}

void write(const Ref<engine::Label>& label, const char* stat, const std::string& value) {
  label->text(engine::texts::translate(std::string("Characters/Stats/") + stat) + ": " + value);
}

// The price label lies inside its buy button, so the button is found among the label's parents. An
// empty label gives no button.
Ref<engine::Button> buttonOf(const Ref<engine::Label>& price) {
  return price ? price->object().getInParents<engine::Button>() : nullptr;
}

void offer(const Ref<engine::Label>& label, int price, int owned, const char* form) {
  if (!label) return;
  // Owning exactly the price is enough. Otherwise the price changes colour and the button no
  // longer reacts.
  const bool isPossible = owned >= price;
  label->text(number(price, form));
  label->colour = isPossible ? engine::Colour{1, 0.7f, 0, 1} : tooDear;
  if (const auto button = buttonOf(label)) button->interactable(isPossible);
}

}  // namespace

void HiringController::showHead(Creature& creature, int level) {
  icon->picture = creature.icon;
  const auto mob = creature.get<Mob>();
  txt_Title->text(mob ? mob->CreatureNameFull(false) : creature.creatureLocalizedName.text());
  write(txt_Lvl, "Level", std::to_string(level));
}

void HiringController::ShowPetStats(Ref<Creature> creature, bool fullHP) {
  // Gives "now/most", or just the maximum if fullHP is set.
  const auto share = [fullHP](float now, float most, float fraction) {
    return (fullHP ? "" : rounded(now, fraction) + "/") + rounded(most, fraction);
  };
  // A creature of level 0 is shown as level 1.
  showHead(*creature, std::max(creature->lvl, 1));
  write(txt_mp, "MP", share(creature->ST_cur(), creature->ST_max(), 5));
  write(txt_hp, "HP", share(creature->HP_cur(), creature->HP_max(), 1));
  // Rounds to one decimal: 12.34 becomes 123.4, then 123, then 12.3.
  write(txt_dmg, "Damage", number(std::nearbyint(float(creature->Damage()) * 10) / 10));
  showRest(*creature);
}

void HiringController::ShowPetStats(Ref<Creature> creature, int lvl, float healthShare) {
  // Level, mana, health and damage come from lvl; showRest reads the remaining values from the
  // creature as it is.
  const auto stats = creature->GetMobStatsAtLvl(lvl, healthShare);
  showHead(*creature, lvl);
  write(txt_mp, "MP", number(stats.stMax, "F1"));
  write(txt_hp, "HP", number(stats.hpMax, "F1"));
  write(txt_dmg, "Damage", number(stats.attackDamage, "F1"));
  showRest(*creature);
}

void HiringController::showRest(Creature& creature) {
  const auto ai = creature.get<AIController>();
  // A speed_move of 5 counts as 100%, so 4 gives 80%. Without an AIController both speeds are
  // shown as 0%.
  write(txt_spdMove, "SpeedMove", rounded(ai ? ai->speed_move / 5 * 100 : 0, 5) + "%");
  write(txt_spdFight, "SpeedFight", number(ai ? ai->animSpeed * 100 : 0) + "%");
  const auto mob = creature.get<Mob>();
  // A function rather than a value, because it uses mob, which can be empty; it is called only
  // after the check below.
  const auto resistance = [&] {
    return DamageStruct::FormatArmorResistPercent({mob->ArmorType, float(mob->Armor)},
                                                  mob->ArmorType);
  };
  write(txt_def, "Defence", mob ? std::to_string(mob->Armor) + "/" + resistance() : "");
  showPrices(creature);
  UpdateEffects(ai);
}

void HiringController::showPrices(Creature& creature) {
  const int gems = FileBasedPrefs::GetInt(keys::gems);
  // mobPrice is a price in gems on this screen and a price in gold otherwise. Without a run there
  // is no gold, so a positive gold price can't be paid.
  if (PetsShopScreen) return offer(txt_PriceGems, creature.mobPrice, gems, "");
  const auto run = GameManager::Instance;
  offer(txt_PriceGold, creature.mobPrice, run ? run->curMoney + run->moneyMod : 0, "0,0");
  offer(txt_PriceGems, MercenaryController::GetHiringGemsPrice(&creature), gems, "0,0");
}

void HiringController::UpdateEffects(Ref<AIController> ai) {
  // The rows of the creature shown before are removed even if the new one has no AIController.
  engine::destroyChildren(*EffectsContainer);
  if (!ai) return;
  // Passes its arguments on unchanged, so that one helper serves the different forms of
  // ItemEffectContainer::Initialize.
  const auto addRow = [this](const auto&... what) {
    engine::spawn(EffectGO, EffectsContainer)->get<ItemEffectContainer>()->Initialize(what...);
  };
  // Behaviours without an entry in the database get no row, and neither does RETURN_HOME.
  for (const BEHAVIORS behaviour : ai->behaviorsList)
    if (const auto* data = AiBehDatabase->behaviors.find(behaviour);
        data && behaviour != BEHAVIORS::RETURN_HOME)
      addRow(behaviour, *data);
  for (const ADDITIONAL_BEHAVIORS behaviour : ai->additional_behaviorsList)
    if (const auto* data = AiBehDatabase->behaviorsAdditional.find(behaviour))
      addRow(behaviour, *data);
  if (const auto pet = ai->get<MobPet>(); pet && pet->petSkillDefault) addRow(pet->petSkillDefault);
}

void HiringController::UpdateBuyButtons(bool showBuyGold, bool showBuyGems) {
  display::show(buttonOf(txt_PriceGold), showBuyGold);
  display::show(buttonOf(txt_PriceGems), showBuyGems);
}

void HiringController::frame() {
  // The second child must be active for the shortcuts to work, so the order of the children in the
  // scene matters.
  if (PetsShopScreen || !object().child(1)->isActiveInHierarchy() || !KeyBinding::Instance) return;
  const InputDataTriggers pressed = KeyBinding::Instance->InputData().WasPressed;
  // Shortcuts follow the state of the buttons. If X and Y come together and both can be used, gold
  // wins.
  if (pressed.Btn_X.triggered() && buttonOf(txt_PriceGold)->isUsable())
    GameManager::Instance->HiringBuy();
  else if (pressed.Btn_Y.triggered() && buttonOf(txt_PriceGems)->isUsable())
    GameManager::Instance->HiringBuyForGems();
}
