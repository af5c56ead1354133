/*
 * Draws the head and the values of one creature's bestiary page, and opens and closes that page.
 * Opening stores the creature, sets the level range, runs DrawCreatureDetails and then SelectTab.
 * The slider, the level field and the resistance switch later call DrawCreatureDetails again with
 * the stored tempCreature and tempUpper. Its numbers come from CreatureValues::of, which scales
 * the creature to selectedLvl before the affix is applied. The creature's rank and the stored
 * level of the bestiary building decide which parts are visible.
 */
#include "game/camp/fortress/creature_details.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/combat/controller/controller.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/monsters/affix.h"
#include "game/monsters/affix_names.h"
#include "game/monsters/behaviour_db.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/skills/skills_data_base.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/text_helpers.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/pages/bestiary_list.h"
#include "game/ui/rows/bestiary_row.h"
#include "game/ui/rows/creature_card.h"

COMPONENT(BestiaryDetailsManager, listAdapter, behDatabase, allLocationIcons, mainLocationTiles,
          mainLocation_default, page, invitation, listHints, skillsDB, img_creaturePreview,
          img_rankIcon, img_locationBackground, txt_title, txt_score, ranksCountText,
          ranksIconsText, tabsIcons, tabsIconsRankRequires, img_scoreProgress1, img_scoreProgress50,
          img_scoreProgress200, img_scoreProgress350, img_scoreProgress500, ranksIcons, txtDet_type,
          txtDet_xp, txtDet_hp, txtDet_mp, txtDet_damageType, txtDet_damage, txtDet_defType,
          txtDet_def, txtDet_pois, txtDet_pert, txtDet_bleed, txtDet_speedMove, txtDet_speedAtck,
          txtDet_lvlMin, txtDet_lvlMax, imgDet_damageTypeIcon, imgDet_defTypeIcon, detLvl_slider,
          detLvl_inputField, resistsListIndicator, resistsShow_on, resistsShow_off,
          txtDet_resist_magic, txtDet_resist_light, txtDet_resist_dark, txtDet_resist_fire,
          txtDet_resist_ice, txtDet_resist_electro, tabsContantRoot, tabTitle, upperCountText,
          tabsButtons, itemTabsButtons, tabsTemplate_descr, tabsTemplate_location,
          tabsTemplate_upgrades, tabsTemplate_skills, tabsTemplate_drop,
          tabsSpecial_perks_HunterPrey, scrollRootRect, itemTabsPanel, itemTabsPanel_ControllerIcon,
          colorPriorityNormal, colorPriorityUpper, colorPriorityElite, colorPriorityChampion,
          colorPriorityBoss, sfx_showLocationsList, sfx_changeSortMod, sfx_showDetails,
          sfx_hideDetails, sfx_changeTabsMain, sfx_changeTabItems, sfx_prey_show, sfx_prey_hide,
          Window_SetPrey, Window_SetPrey_Container, SelectTab, SwitchShowResist, SelectItemTab,
          Btn_ShowPreyScreen, Btn_SetAsPrey, Btn_ClosePreyScreen)

using engine::Colour;
using engine::Ref;
using engine::texts::number;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

constexpr Colour white{1, 1, 1, 1}, black{0, 0, 0, 1}, grey{0.5f, 0.5f, 0.5f, 1}, red{1, 0, 0, 1},
    green{0, 1, 0, 1}, yellow{1, 235 / 255.f, 4 / 255.f, 1};
// The same limits appear as plain numbers in fillAffixes, fillBehaviours and SelectItemTab, so a
// change here has to be made there too, or the tab icons will disagree with the tabs.
constexpr int rankOfAffixes = 2, rankOfBehaviours = 3;

// Compares by the numeric order of MobPriority, so moving enumerators around changes which
// creatures count.
bool isHeroRankOrHigher(const Mob& creature) { return creature.mobPriority >= MobPriority::hero; }

// Any change other than grn or red gives white. Callers can replace the green of a raised value,
// as the experience row does with yellow.
Colour colourOf(MobUpperData::Types change, Colour raised = green) {
  using enum MobUpperData::Types;
  // Red is spelled out because the using enum above brings in an enumerator named red, which hides
  // the colour constant of that name.
  return change == grn ? raised : change == red ? Colour{1, 0, 0, 1} : white;
}

// Switches the label's parent, so everything else in the row appears and disappears with the
// value.
void showRow(const Ref<engine::Label>& value, bool on) { value->object().parent()->setActive(on); }

void write(const Ref<engine::Label>& label, const std::string& text, Colour colour) {
  label->text(text);
  label->colour = colour;
}

}  // namespace

// Scales to the level first and applies the affix afterwards, so flat affix bonuses do not grow
// with the level. Mana and armour start from the creature's own numbers because each scaling
// function is handed only one of them: armour for hero rank and higher, mana for the rest. The
// other one keeps its unscaled value.
CreatureValues CreatureValues::of(const Mob& creature, const MobUpperData& affix, int level) {
  CreatureValues v;
  const auto damage = float(creature.Damage());
  v.mana = creature.ST_max();
  v.armour = creature.Armor;
  if (isHeroRankOrHigher(creature))
    BossAI::ScaleStatsForLevel(creature.HP_max(), damage, creature.Armor, level,
                               creature.mobPriority == MobPriority::hero, v.health, v.damage,
                               v.armour);
  else
    Mob::ScaleCombatStatsForLevel(creature.HP_max(), damage, creature.ST_max(), level, v.health,
                                  v.damage, v.mana);
  // The multiplier comes before the flat bonus: 100 health with a multiplier of 1.5 and a bonus of
  // 20 gives 170, not 180. Mana and damage follow the same order.
  v.health = v.health * affix.HP_multiplier_mod + float(affix.HP_value_mod);
  v.mana = v.mana * affix.MP_multiplier_mod + float(affix.MP_value_mod);
  v.damage = v.damage * affix.Damage_multiplier_mod + affix.Damage_value_mod;
  // Armour has no multiplier and stops at zero: 3 armour with a change of -5 gives 0.
  v.armour = std::max(v.armour + affix.Armor_value_mod, 0);
  // The fraction is dropped, not rounded: 15 experience times 1.5 is 22.5 and becomes 22.
  v.experience = engine::toIntTowardZero(float(Mob::ExperienceAtLevel(creature.XP_price, level)) *
                                         affix.XP_multiplier_mod);
  return v;
}

void BestiaryDetailsManager::created() {
  Instance = this;
  // Has to be read before drawHead resizes the image for the first time, as each later size is
  // calculated from this one.
  defaultPreviewSize = img_creaturePreview->get<engine::RectTransform>()->size.x;
  display::show(Window_SetPrey, false);
  showPage(false);
  const std::function<void(float)> slide = [this](float) { OnChangeSliderValue(); };
  detLvl_slider->onChanged.add(this, slide);
  const std::function<void(std::string)> type = [this](std::string) { OnChangeInputFieldValue(); };
  detLvl_inputField->onEndEdit.add(this, type);
}

// An empty ID gives null without asking the list. RedrawPreyScreen passes that null on to the card
// of a slot that has no creature.
Ref<Mob> BestiaryDetailsManager::TryGetCreatureByID(const std::string& creatureID) const {
  return creatureID.empty() ? nullptr : listAdapter->find(creatureID);
}

// --- Opening ---

void BestiaryDetailsManager::ShowBestiaryDetails(Ref<Mob> creature) {
  // Choosing the creature whose page is already open closes the page. After closing, isShowed is
  // false, so the same creature opens it again.
  if (isShowed && creature == tempCreature) return HideBestiaryDetails();
  listAdapter->upperIndex = 0;
  showPage(true);
  tempCreature = creature;
  tempUpper = MobUppers::normal;
  // Reads tempCreature, so it has to come after the assignment above. It also resets selectedLvl,
  // which the drawing below uses.
  setLevelRange();
  // One non-empty list is enough to offer the tab, since InitializeItems gathers from both.
  display::show(tabsButtons.at(int(DescrTabs::drop)),
                !creature->dropItems.empty() || !creature->dropTrash.empty());
  DrawCreatureDetails(creature, MobUppers::normal);
  // Comes after the drop button is set here and after drawRanks has set the upgrades and skills
  // buttons, because SelectTab falls back to the description when the wanted button is hidden.
  // Passing the stored tab keeps the player's last choice from one creature to the next.
  SelectTab(int(tab));
  show::menuSound(sfx_showDetails);
}

// The invitation and the list hints are shown exactly when the page is not, so all of them must be
// switched through here to stay in step.
void BestiaryDetailsManager::showPage(bool on) {
  isShowed = on;
  display::show(page, on);
  display::show(invitation, !on);
  for (const auto& hint : listHints) display::show(hint, !on);
}

// The label shows the highest level met, while the slider reaches at least ten levels above the
// lowest. A creature of level 5 met at level 12 shows 5 and 12 with a slider from 5 to 15; met at
// level 40, both end at 40. A stored level below the creature's own is ignored.
void BestiaryDetailsManager::setLevelRange() {
  constexpr int highest = 999, furtherLevels = 10;
  // A creature with level 0 is treated as level 1, here and in the upper label.
  const int own = tempCreature->normalLvl, least = std::max(own, 1);
  const int met = Prefs::GetInt(keys::besty_max_ + tempCreature->creatureID);
  const int most = met >= own ? std::min(met, highest) : own;
  txtDet_lvlMin->text(std::to_string(least));
  txtDet_lvlMax->text(std::to_string(std::max(most, least)));
  selectedLvl = least;
  // Below the second rank the whole level control is hidden and selectedLvl stays at the lowest
  // level.
  detLvl_slider->object().parent()->setActive(tempCreature->Rank() >= rankOfAffixes);
  detLvl_slider->least = float(least);
  detLvl_slider->most = float(std::max(most, least + furtherLevels));
  // Set silently, like the input field below, as ShowBestiaryDetails draws the page right
  // afterwards anyway.
  detLvl_slider->setSilent(float(least));
  detLvl_inputField->setSilent(std::to_string(least));
}

// tempCreature and tab are kept. The list's selection is reset before the reload, so that the rows
// are rebuilt without it.
void BestiaryDetailsManager::HideBestiaryDetails() {
  showPage(false);
  listAdapter->ResetSelectedIndex();
  listAdapter->ReloadListFull();
  show::menuSound(sfx_hideDetails);
}

// Draws only the head and values, at the current selectedLvl. It leaves tempCreature alone;
// SelectTab is what copies creatureForManualSelect into it.
void BestiaryDetailsManager::ManualSelectCreature() {
  if (creatureForManualSelect) DrawCreatureDetails(creatureForManualSelect, MobUppers::normal);
}

// --- The level that is looked at ---

void BestiaryDetailsManager::OnChangeSliderValue() {
  // The cast drops a fraction, so a slider at 7.9 means level 7.
  selectedLvl = int(detLvl_slider->value());
  detLvl_inputField->setSilent(std::to_string(selectedLvl));
  DrawCreatureDetails(tempCreature, tempUpper);
}

void BestiaryDetailsManager::OnChangeInputFieldValue() {
  const auto level = engine::texts::wholeNumber(detLvl_inputField->text());
  // Text that is not a whole number is replaced by the last valid level, and nothing is redrawn.
  if (!level) return detLvl_inputField->setSilent(std::to_string(selectedLvl));
  // Uses the slider's limits, so both controls accept the same range: with a slider from 5 to 15,
  // typing 500 gives 15 and typing 2 gives 5. The corrected number is then written back to the
  // field.
  selectedLvl = std::clamp(*level, int(detLvl_slider->least), int(detLvl_slider->most));
  detLvl_inputField->setSilent(std::to_string(selectedLvl));
  detLvl_slider->setSilent(float(selectedLvl));
  DrawCreatureDetails(tempCreature, tempUpper);
}

// --- Head ---

void BestiaryDetailsManager::DrawCreatureDetails(Ref<Mob> creature, MobUppers upper) {
  // Stored before drawing because drawHead and drawValues read tempUpper to tell a plain creature
  // from one with an affix. fillAffixes and fillBehaviours use it later as well.
  tempUpper = upper;
  const auto affixes = MobUpgradesData::Instance;
  const auto* affix = affixes ? affixes->upgradesDictionary.find(upper) : nullptr;
  // Draws nothing without a creature or without data for the affix. The level handlers pass
  // tempCreature unchecked and depend on this.
  if (!affix || !creature) return;
  drawHead(*creature, *affix);
  drawRanks(*creature);
  drawValues(*creature, *affix);
  drawTypes(*creature);
  drawResistances(*creature);
}

Colour BestiaryDetailsManager::colourOf(const Mob& creature) const {
  // There is no default case; a value not listed here leaves the switch and gets the normal
  // colour.
  switch (creature.mobPriority) {
    case MobPriority::upper:
      return colorPriorityUpper;
    case MobPriority::elite:
      return colorPriorityElite;
    case MobPriority::hero:
      return colorPriorityChampion;
    case MobPriority::miniBoss:
    case MobPriority::boss:
      return colorPriorityBoss;
    case MobPriority::normal:
      break;
  }
  return colorPriorityNormal;
}

void BestiaryDetailsManager::drawHead(Mob& creature, const MobUpperData& affix) {
  const bool isPlain = tempUpper == MobUppers::normal;
  // Any affix gives the title colorPriorityUpper, whatever the creature's own priority is.
  write(txt_title, fullName(tempUpper, creature),
        isPlain ? colourOf(creature) : colorPriorityUpper);

  const auto* tile = mainLocationTiles.find(creature.mainLocation);
  img_locationBackground->picture = tile ? *tile : mainLocation_default;
  img_creaturePreview->picture = portraitOf(creature);
  img_creaturePreview->colour = affix.color;
  img_creaturePreview->object().localAngle(float(creature.preview_bestiaryDet_rot));
  // Multiplies three factors: an affix size of 1.2, a default of 200 and a creature factor of 1.5
  // give 360. Starting from defaultPreviewSize keeps repeated drawing from enlarging the picture
  // further.
  const float side = affix.sizeMod * defaultPreviewSize * creature.preview_bestiaryDet_size;
  img_creaturePreview->get<engine::RectTransform>()->size = {side, side};
}

void BestiaryDetailsManager::drawRanks(const Mob& creature) {
  const int kills = creature.Score(), rank = creature.Rank();
  txt_score->text(kills < 1000 ? std::to_string(kills) : number(kills, "N0"));
  // The icons are indexed from 0 while ranks count from 1. Ranks 0 and 1 share the first icon, and
  // a rank above 5 keeps the last.
  img_rankIcon->picture = ranksIcons.at(std::size_t(std::clamp(rank - 1, 0, 4)));
  for (int i = 0; i < 5; ++i) {
    // Entry i stands for rank i + 1, so at rank 3 the entries 0 to 2 are white and the others are
    // dark.
    ranksCountText.at(std::size_t(i))->colour = rank - 1 >= i ? white : grey;
    ranksIconsText.at(std::size_t(i))->colour = rank - 1 >= i ? white : black;
  }
  // Ranks needed for the last four tabs
  constexpr int needs[] = {0, rankOfAffixes, rankOfBehaviours, rankOfBehaviours};
  // Entry i belongs to the tab with the value i + 1. At rank 2 the icons of locations and upgrades
  // are white, while those of skills and drop are black and show the rank they need.
  for (std::size_t i = 0; i < 4; ++i) {
    tabsIcons.at(i)->colour = rank >= needs[i] ? white : black;
    display::show(tabsIconsRankRequires.at(i), rank < needs[i]);
  }
  // The same buttons serve every creature, so they must also be switched back on after a hero or
  // boss was shown.
  for (const DescrTabs ofCommon : {DescrTabs::upgrades, DescrTabs::skills})
    display::show(tabsButtons.at(std::size_t(ofCommon)), !isHeroRankOrHigher(creature));

  // A bar stays empty until the kills pass the previous bar's goal, and the small deduction leaves
  // it just short of full at its own goal. For the bar of 50, 25 kills give 25 / 50 - 0.05 = 0.45,
  // 50 kills give 0.95, and from 53 kills the clamp holds it at 1.
  const auto fill = [&](const Ref<engine::Image>& bar, int from, float next, float less) {
    bar->fillAmount(kills >= from ? std::clamp(float(kills) / next - less, 0.f, 1.f) : 0);
  };
  fill(img_scoreProgress1, 0, 1, 0.1f);
  fill(img_scoreProgress50, 2, 50, 0.05f);
  fill(img_scoreProgress200, 51, 200, 0.05f);
  fill(img_scoreProgress350, 201, 350, 0.05f);
  fill(img_scoreProgress500, 351, 500, 0.05f);
}

// --- Values ---

void BestiaryDetailsManager::drawValues(Mob& creature, const MobUpperData& affix) {
  // MobClassess::OTHER in the affix means that the creature keeps its own class; anything else
  // replaces it and is shown in yellow.
  const bool changes = affix.customClass != MobClassess::OTHER;
  const MobClassess kind = changes ? affix.customClass : creature.mobClass;
  // The translation term is built from the enumerator's name, so renaming a class also means
  // renaming its term.
  write(txtDet_type, translate("Bestiary/MobsClasses/" + std::string(engine::enumName(kind))),
        changes ? yellow : white);

  const CreatureValues v = CreatureValues::of(creature, affix, selectedLvl);
  const bool isPlain = tempUpper == MobUppers::normal;
  const auto put = [&](const Ref<engine::Label>& label, const std::string& text,
                       MobUpperData::Types change, Colour raised = green) {
    // The leading colons pick the helper at the top of the file. Without them the name would find
    // the member colourOf, which takes a creature.
    write(label, text, isPlain ? white : ::colourOf(change, raised));
  };
  put(txtDet_xp, std::to_string(v.experience), affix.defaultXp(), yellow);
  put(txtDet_hp, number(v.health, "F1"), affix.defaultHP());
  put(txtDet_mp, number(v.mana, "F1"), affix.defaultMP());
  put(txtDet_damage, number(v.damage, "F1"), affix.defaultDamage());
  put(txtDet_def, std::to_string(v.armour), affix.defaultArmor());

  // The bonus depends on the base value, the creature's priority and the chosen level, not on the
  // affix. Undead show dashes for poison and bleeding, while petrification passes false and keeps
  // its number for them.
  const auto resists = [&](const Ref<engine::Label>& label, float base, bool undeadIsSafe) {
    const float bonus =
        Creature::GetStatusResistLevelBonus(base, creature.mobPriority, selectedLvl);
    const bool isSafe = undeadIsSafe && creature.mobClass == MobClassess::undead;
    label->text(isSafe ? "---" : number(base + bonus, "F0"));
  };
  resists(txtDet_pois, creature.PoisonMax, true);
  resists(txtDet_pert, creature.PertificationMax, false);
  resists(txtDet_bleed, creature.BleedMax, true);

  // Speeds come from the Controller component and change with the affix only, not with the level:
  // a speed of 2 times 1.5 shows as 3.0.
  if (const auto controller = creature.get<Controller>()) {
    put(txtDet_speedMove, number(controller->speed_move * affix.SpeedMove_multiplier_mod, "F1"),
        affix.defaultSpeedMove());
    put(txtDet_speedAtck, number(controller->animSpeed * affix.SpeedFight_multiplier_mod, "F1"),
        affix.defaultSpeedFight());
  }
}

void BestiaryDetailsManager::drawTypes(const Mob& creature) {
  // The stored level of this building opens the page step by step: locations at 2 in
  // fillLocations, damage and armour types at 3, resistances at 4.
  const bool areKnown = Prefs::GetInt(keys::bld_bestiary) >= 3;
  showRow(txtDet_damageType, areKnown);
  showRow(txtDet_defType, areKnown);
  if (!areKnown) return;
  const auto put = [](const Ref<engine::Label>& label, const Ref<engine::Image>& image,
                      const Ref<engine::Picture>* icon, const std::string& text,
                      const std::string& tip) {
    label->text(text);
    // The icon is a pointer from a lookup and is null for a type without one; the image is then
    // hidden and its picture is not touched.
    display::show(image, icon);
    if (icon) image->picture = *icon;
    // The tip sits on the row, not on the label, so it is set on the parent.
    label->object().parent()->get<TipOnSelect>()->locID = tip;
  };
  const std::string damage = engine::enumName(creature.attackDamageType);
  put(txtDet_damageType, imgDet_damageTypeIcon,
      skillsDB->dmgTypeIcons.find(creature.attackDamageType),
      translate("Items/DamageTypes/" + damage), "DamageTypes/" + damage);

  using enum c::ArmorTypes;
  const c::ArmorTypes type = creature.ArmorType;
  const std::string armour = engine::enumName(type);
  // Only these three types get the prefix Phys in their term: Light is translated through
  // PhysLight, while its tip stays ArmorTypes/Light.
  const bool isPhysical = type == Light || type == Medium || type == Heavy;
  put(txtDet_defType, imgDet_defTypeIcon, skillsDB->armorTypeIcons.find(type),
      type == None ? "---"
                   : translate("Items/ArmorTypes/" + (isPhysical ? "Phys" + armour : armour)),
      type == None ? "" : "ArmorTypes/" + armour);
}

void BestiaryDetailsManager::drawResistances(const Mob& creature) {
  const bool areKnown = Prefs::GetInt(keys::bld_bestiary) >= 4;
  const auto& has = creature.ResistStruct;
  const std::pair<const Ref<engine::Label>&, int> rows[] = {
      {txtDet_resist_magic, has.magic}, {txtDet_resist_light, has.light},
      {txtDet_resist_dark, has.dark},   {txtDet_resist_fire, has.fire},
      {txtDet_resist_ice, has.ice},     {txtDet_resist_electro, has.electricity}};
  // The switch is offered only if there is something to unfold.
  display::show(resistsListIndicator, areKnown && has.HasResist());
  // The picture tells what a press would do, so it is the off picture while the rows are open.
  resistsListIndicator->get<engine::Image>()->picture =
      showResists ? resistsShow_off : resistsShow_on;
  for (const auto& [label, value] : rows) {
    // A resistance of zero hides its row even when the list is open.
    showRow(label, areKnown && showResists && value != 0);
    // Has to follow showRow, because ReplaceResistTypeLabel skips a row that is not active.
    ReplaceResistTypeLabel(label);
    // Only negative values turn red among the visible rows: -20 is written as -20% in red.
    write(label, std::to_string(value) + "%", value >= 1 ? white : red);
  }
}

void BestiaryDetailsManager::ReplaceResistTypeLabel(const Ref<engine::Label>& resistValue) {
  const auto row = resistValue->object().parent();
  // Checks the whole hierarchy, so an active row on a hidden page is skipped too.
  if (!row->isActiveInHierarchy()) return;
  if (const auto label = row->getInChildren<LocReplaceText>(engine::SceneObject::Inactive::Include))
    label->Replace();
}

void BestiaryDetailsManager::SwitchShowResist() {
  // The choice is not reset when another creature is opened.
  showResists = !showResists;
  DrawCreatureDetails(tempCreature, tempUpper);
}
