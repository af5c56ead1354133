/*
 * Shows the selected companion of the current class and lets the player raise its three stats and
 * fill its skill slots. CheckMyPet finds the saved choice, and SelectPet loads the companion and
 * redraws values, buttons and slots from the saved levels. Upd, ResetCurrentPet and the skill shop
 * therefore save their changes first and then select the same companion again. Presses on a slot
 * are passed on to PPShop with the companion loaded here.
 */
#include "game/ui/companions/pet_ui_controller.h"
#include "game/dungeon/run/local_hero.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/pets_db.h"
#include "game/camp/preparation/hero_select.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/class_key.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/companion.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/companions/companion_skills.h"
#include "game/ui/kit/display.h"

COMPONENT(PetUI_controller, icon, stats_value, stats_percent, stats_price, stats_plus, stats_slider,
          lvl, Title, txt_skillsRequiredBuilding, CCManager, PPShop, sfx_onUpgradeLvl, upd_buttons,
          curPet, img_lvlFill, container_skills, container_lvlProgress, img_lvlsArray,
          imgLvlColor_unlocked, imgLvlColor_locked, petSkillPreviews, petSkillTextColor_lvl,
          petSkillTextColor_locked, Upd, ResetCurrentPet)

using engine::Ref;
using engine::texts::number, engine::texts::translate;
using Prefs = FileBasedPrefs;
using Screen = PetUI_controller;

namespace {

constexpr const char* animalHouse = keys::bld_animals;
constexpr const char* school = "bld_petSkills";
// The stat lists, the bonus and value texts and the names in ReduceStatLvl must each cover this
// many entries in the same order.
constexpr int stats = 3;

int currentClass() { return Prefs::GetInt(keys::curChar, 0); }

// Levels are saved per companion, class and stat, for example under a key that begins with "bug2_"
// for Pets::bug and class 2. The names of the enumerators are part of the key, so renaming one
// loses sight of the saved levels.
std::string levelKey(Pets pet, int stat) {
  return std::string(engine::enumName(pet)) + std::to_string(currentClass()) + "_" +
         std::string(engine::enumName(Screen::Stats(stat)));
}

// Only turns a flag from 0 to 1; a condition that no longer holds does not clear it.
void setOnce(const char* flag, bool now) {
  if (now && Prefs::GetInt(flag, 0) == 0) Prefs::SetInt(flag, 1);
}

}  // namespace

int Screen::classIndex() const { return CCManager ? CCManager->classIndex : currentClass(); }

// --- The selected companion ---

void Screen::CheckMyPet() {
  // Companions always follow the first player's hero.
  const bool secondChooses =
      CCManager && KeyBinding::Instance && KeyBinding::Instance->lastActivePlayer() > 0;
  // On the hero screen a player after the first gets no companion: without a registry the search
  // below is skipped.
  const Ref<PetsDB> registry = secondChooses ? nullptr : PetsDB::Instance();
  const std::string heroClass = std::to_string(currentClass());
  // The saved text is the creature's ID followed by the class, so both sides of the comparison
  // carry the class number. If nothing matches, the screen is emptied.
  const std::string chosen = Prefs::GetString("pet" + heroClass, "");
  for (int i = 0; registry && i < int(registry->AllPets.size()); ++i)
    if (registry->GetPet(Pets(i))->get<Mob>()->creatureID + heroClass == chosen)
      return SelectPet(i);
  SelectPet();
}

void Screen::SelectPet() {
  icon->colour = {0, 0, 0, 0};
  stats_value.at(0)->object().parent()->parent()->setActive(false);
  lvl->text("");
  Title->text("");
  // Must be cleared before DrawPetSkills, which hides the skill areas when there is no companion.
  loadedPet = {};
  DrawPetSkills();
}

// Also serves as a refresh: selecting the same companion again calls LoadPet and redraws
// everything that depends on its levels. The drawing below needs loadedPet, so it is set first.
void Screen::SelectPet(int pet) {
  curPet = Pets(pet);
  stats_value.at(0)->object().parent()->parent()->setActive(true);
  loadedPet = PetsDB::Instance()->LoadPet(curPet)->get<MobPet>();
  icon->colour = {1, 1, 1, 1};
  icon->picture = loadedPet->icon;
  lvl->text(std::to_string(loadedPet->lvl));
  Title->text(loadedPet->creatureLocalizedName.text());
  drawStats();
  CheckUPD();
  DrawPetSkills();
  // From now on, monsters and chests can contain skills for companions.
  setOnce(keys::petSkillSystemActive, loadedPet->lvl >= 15 && Prefs::GetInt(school, 0) >= 2);
  setOnce("UnlPet_Bug", curPet == Pets::bug);
}

void Screen::drawStats() {
  const MobPet& pet = *loadedPet;
  const auto skills = pet.PetSkills();
  // The damage turns yellow when the skills add at least 1 to it.
  std::string damage = number(pet.attackDamage, "F2");
  if (skills && skills->GetValue(PerkEffectTypes::stats_DmgPhysValue) >= 1)
    damage = "<color=yellow>" + damage + "</color>";
  const std::string values[] = {
      translate("Characters/Stats/HP") + ": " + number(pet.HP_max(), "F1"),
      translate("Characters/Stats/Damage") + ": " + damage,
      translate("Characters/Stats/Defence") + ": " + number(pet.Armor, "F0") + "\n-" +
          DamageStruct::FormatArmorResistPercent({pet.ArmorType, float(pet.Armor)}, pet.ArmorType)};
  for (int stat = 0; stat < stats; ++stat) {
    const auto i = std::size_t(stat);
    const int level = Prefs::GetInt(levelKey(curPet, stat), 0);
    // Bonuses grow evenly with the level: level 3 shows +36% health, +60% damage and +24/+3%
    // defence.
    const auto percent = [level](int each) { return std::to_string(each * level) + "%"; };
    const std::string bonuses[] = {"+" + percent(12), "+" + percent(20),
                                   "+" + std::to_string(8 * level) + "/+" + percent(1)};
    stats_value.at(i)->text(values[i]);
    stats_percent.at(i)->text(bonuses[i]);
    stats_slider.at(i)->setSilent(float(level));
    // The next level costs as many points as its number, so level 3 shows a price of 4.
    stats_price.at(i)->text(std::to_string(level + 1));
  }
}

// --- Levels ---

void Screen::CheckUPD() {
  const int points = Prefs::GetInt(classKey(keys::curPoints, currentClass()), 0);
  int levels[stats], sum = 0;
  for (int stat = 0; stat < stats; ++stat)
    sum += levels[stat] = Prefs::GetInt(levelKey(curPet, stat), 0);
  // The animal house limits the sum of the three levels. At building level 1 a sum of 8 can still
  // grow to 9, but 9 can't grow, as 9 + 1 is not below 10.
  const bool isRoom = sum + 1 < 10 * Prefs::GetInt(animalHouse, 0);
  for (int stat = 0; stat < stats; ++stat) {
    const bool canRaise = loadedPet && isRoom && points >= levels[stat] + 1;
    upd_buttons.at(std::size_t(stat))->interactable(canRaise);
    stats_plus.at(std::size_t(stat))->text(canRaise ? "+" : "");
  }
  const Ref<engine::SceneObject> place = icon->object().parent();
  // Gives a gamepad a starting point when nothing has been selected yet.
  if (!engine::selection::last() && place->isActiveInHierarchy()) engine::selection::set(place);
}

// Makes no check of its own and relies on CheckUPD having enabled the button. Going from level 3
// to 4 takes 4 points.
void Screen::Upd(int index) {
  const std::string key = levelKey(curPet, index),
                    points = classKey(keys::curPoints, currentClass());
  const int next = Prefs::GetInt(key, 0) + 1;
  Prefs::SetInt(key, next);
  Prefs::SetInt(points, Prefs::GetInt(points, 0) - next);
  SelectPet(int(curPet));
  refreshPoints(CCManager, classIndex());
  show::menuSound(sfx_onUpgradeLvl);
}

void Screen::ResetCurrentPet() {
  int refund = 0;
  for (int stat = 0; stat < stats; ++stat) {
    const int level = Prefs::GetInt(levelKey(curPet, stat), 0);
    // The level has to be read for the refund before it is set to 0.
    refund += ChoseCharsManager::GetSkillPointsSum(level);
    Prefs::SetInt(levelKey(curPet, stat), 0);
  }
  const std::string points = classKey(keys::curPoints, currentClass());
  Prefs::SetInt(points, Prefs::GetInt(points, 0) + refund);
  // The skills are switched off on the companion itself, so it must be loaded even if none is
  // shown.
  if (!loadedPet) loadedPet = PetsDB::Instance()->LoadPet(curPet)->get<MobPet>();
  loadedPet->DisableAllSkills();
  SelectPet(int(curPet));
  refreshPoints(CCManager, classIndex());
}

// Brings the display up to date after the saved points have changed. The hero screen, if given,
// does this itself; otherwise the change is carried over to the leading hero of the run, if there
// is one.
void Screen::refreshPoints(const Ref<ChoseCharsManager>& screen, int heroClass) {
  if (screen) return screen->UpdateSkillPoints();
  const auto hero = heroOfLeader();
  if (!hero) return;
  // The hero's level in a run follows the unspent points, so spending 4 points lowers it by 4.
  hero->lvl = Prefs::GetInt(classKey(keys::curPoints, heroClass), 0);
  // Worked out before UpdateXPmax and written back after it, so that the kept experience is what
  // stands in the end.
  const float experience = keptExperience(hero->xp_cur, hero->lvl);
  hero->UpdateXPmax();
  hero->xp_cur = experience;
  DungeonSaving::notePointsOf(*hero);
  if (PlayerInputManager::Instance) PlayerInputManager::Instance->UpdatePlayersState();
}

void Screen::ReduceStatLvl(int index, int curPet, int, bool showPopup, int value) {
  if (value < 1 || index < 0 || index >= stats) return;
  const std::string key = levelKey(Pets(curPet), index);
  const int level = Prefs::GetInt(key, 0);
  if (level < 1) return;
  // No more is taken than is there: with level 2 and a value of 5 the level falls to 0 and the
  // message says 2. Points are not paid back.
  value = std::min(value, level);
  Prefs::SetInt(key, level - value);
  if (!showPopup) return;
  constexpr const char* names[] = {"Characters/SkillUpgrades/hp0", "Characters/Stats/Damage",
                                   "Characters/Stats/Defence"};
  std::string text = translate("Quests/Messages/PetStatReduced");
  text = replaceAll(text, "{NAME}", PetsDB::GetPetName(Pets(curPet)));
  text = replaceAll(text, "{VALUE}", std::to_string(value));
  text = replaceAll(text, "{STAT}", translate(names[index]));
  show::notice(text, {1, 0, 0, 1}, {}, 5);
}

// --- Skills ---

void Screen::DrawPetSkills() {
  const int building = Prefs::GetInt(school, 0);
  // Building level 0 shows just the requirement, level 1 the skills together with the requirement,
  // and level 2 the skills and the level progress without it.
  display::show(container_skills, loadedPet && building > 0);
  display::show(container_lvlProgress, loadedPet && building > 1);
  const Ref<engine::SceneObject> needs = txt_skillsRequiredBuilding->object().parent();
  needs->setActive(loadedPet && building < 2);
  if (!loadedPet) return;
  txt_skillsRequiredBuilding->text(
      replaceAll(replaceAll(translate("UI/Other/RequiresBuilding"), "{[LVL]}", "2"), "{[BUILDING]}",
                 translate("Fortress/Buildings/PetSkills")));
  // The cast keeps the division from being one of whole numbers, which would give 0 below the
  // highest level.
  img_lvlFill->fillAmount(float(loadedPet->lvl) / PetsDB::maxLevel);
  // The marks stand for levels 10, 20 and so on: at level 25 the first two are unlocked.
  for (int i = 0; i < int(img_lvlsArray.size()); ++i)
    img_lvlsArray[std::size_t(i)]->colour =
        loadedPet->lvl >= 10 * (i + 1) ? imgLvlColor_unlocked : imgLvlColor_locked;
  // The slots read the companion's skills, so these are loaded first.
  loadedPet->LoadPetSkills();
  for (std::size_t slot = 0; slot < petSkillPreviews.size(); ++slot) drawSlot(slot, building);
  // Has to come after drawSlot, as filling a preview with a skill hides its plus sign.
  UpdatePetSkills_CanUpgradeStatus();
}

// Each slot after the first needs ten more levels.
void Screen::drawSlot(std::size_t slot, int building) {
  // Slot 2 opens at level 20. The first slot needs building level 1, the later ones level 2. A
  // slot without a usable skill shows this level as its text while it is locked.
  const int opensAt = 10 * int(slot);
  const bool isOpen = building >= (slot == 0 ? 1 : 2), isEarly = opensAt > loadedPet->lvl;
  const Ref<PetSkill> skill = isOpen ? loadedPet->GetPetSkills().at(slot) : nullptr;
  PetSkillPreview& preview = *petSkillPreviews[slot];
  if (skill)
    preview.Initialize(skill->skillIcon, isEarly,
                       PetSkillPreview::RomanNumerals(loadedPet->GetPetSkillsLvls().at(slot)),
                       petSkillTextColor_lvl);
  else
    preview.Initialize({}, isEarly || (slot > 0 && !isOpen), std::to_string(opensAt),
                       petSkillTextColor_locked);
}

void Screen::UpdatePetSkills_CanUpgradeStatus() {
  if (!loadedPet || !loadedPet->PetSkills()) return;
  const auto skills = loadedPet->GetPetSkills();
  const auto levels = loadedPet->GetPetSkillsLvls();
  // The previews must not outnumber the companion's slots, since both lists are read at the same
  // position.
  for (std::size_t slot = 0; slot < petSkillPreviews.size(); ++slot)
    petSkillPreviews[slot]->ShowPlusCanUpgrade(
        Prefs::GetInt(school, 0) > 0 && skills[slot] &&
        skills[slot]->CanUpgrade(levels[slot], classIndex()));
}

void Screen::Btn_PetSkillShop(int index) {
  if (!loadedPet) return;
  // The shop keeps a companion it already has, so the current one is handed over at each press.
  PPShop->currentPet = loadedPet;
  if (index == 0)
    PPShop->SelectSkillEvent(loadedPet->petSkillDefault,
                             std::max(loadedPet->GetPetSkillsLvls().at(0), 0), true);
  else
    PPShop->ShowShop(index);
}
