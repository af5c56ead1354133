// CharacterStatsManager: the hero's values, calculated as in a fight.
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/combat/creature/regeneration.h"
#include "game/foundation/percent.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/ui/kit/display.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_text.h"

using engine::texts::number;
using Sheet = CharacterStatsManager;

namespace {

// Both numbers are rounded up, so a hero with 0.3 of 120.5 health reads "1 / 121" and not 0 while
// still alive.
std::string fractionText(float now, float most) {
  return number(std::ceil(now)) + " / " + number(std::ceil(most));
}

// Compares the finished texts, not the floats, so ends that differ only after the first decimal
// give one number: 4.01 and 4.04 become "4.0", while 4 and 6.5 become "4.0-6.5".
std::string GetDamageValueLine(float least, float most) {
  const std::string from = number(least, "F1"), to = number(most, "F1");
  return from == to ? from : from + "-" + to;
}

// The picture is set even while the sign is hidden, so it already matches the state when lines
// appear again.
void showExpander(const Sheet& sheet, const engine::Ref<engine::Image>& sign, bool hasLines,
                  bool isOpen) {
  display::show(sign, hasLines);
  sign->picture = isOpen ? sheet.expandIcon_minus : sheet.expandIcon_plus;
}

}  // namespace

void Sheet::UpdateStatsLines() {
  Character& hero = *character;
  // The perk's factor scales the sum of base and modifier, not the base alone: 2 and 1 with a
  // factor of 1.5 give 4.5, which is then turned into health per second. Stamina below has no such
  // factor.
  const float healing =
      (hero.HP_reg() + hero.hpReg_mod) *
      increaseFactor(hero.GetPassiveParam(PerkEffectTypes::stats_regenHP_percent));
  txt_hpValue->text(fractionText(hero.HP, hero.HP_max()));
  txt_mpValue->text(fractionText(hero.ST, hero.ST_max()));
  txt_hpRegValue->text(number(healthPerSecond(healing), "F2") + skill_text::perSecond());
  txt_mpRegValue->text(number(staminaPerSecond(hero.ST_reg() + hero.stReg_mod), "F2") +
                       skill_text::perSecond());
  txt_resPoisonValue->text(number(hero.PoisonMaxFull(), "F1"));
  txt_resPertValue->text(number(hero.PertificationMaxFull(), "F1"));
  txt_resBleedValue->text(number(hero.BleedMaxFull(), "F1"));
  txt_speedMove->text(number(pace(hero), "F1") + "%");
  // The attack speed is a fraction here, so 1.2 reads "120.0%"; `pace` above goes out without
  // scaling.
  txt_speedAttack->text(number(hero.AttackSpeed(1, true) * 100, "F1") + "%");
  writeDamage();
  writeDefence();
}

// The hero's own damage has no type. The lines show what weapons and effects add.
void Sheet::writeDamage() {
  const Character& hero = *character;
  // An armed hero gets two numbers, own damage and whole blow, such as "12.0/30.0"; an unarmed one
  // gets just the blow.
  const bool isArmed = hero.Weapon || hero.ShieldWeapon;
  const std::string whole = number(float(blowDamage(hero)), "F1");
  txt_damageValue->text(isArmed ? number(float(ownDamage(hero)), "F1") + "/" + whole : whole);

  // The position in this array is cast to `c::DamageTypes`, so the order must match the enum. A
  // label out of place would show another type's damage.
  const Text byType[] = {
      txt_damageValue_phys_slash, txt_damageValue_phys_pierce, txt_damageValue_phys_bludge,
      txt_damageValue_magic_main, txt_damageValue_magic_light, txt_damageValue_magic_dark,
      txt_damageValue_elem_fire,  txt_damageValue_elem_ice,    txt_damageValue_elem_electro};
  const DamageStruct weakest = blowDamage(hero, 0), strongest = blowDamage(hero, 1);
  for (std::size_t i = 0; i < std::size(byType); ++i) {
    const float most = strongest.GetDamageType(c::DamageTypes(i));
    // The upper end decides, so a type that runs from 0 to 3 keeps its row. The label's parent is
    // switched, which hides the whole row.
    byType[i]->object().parent()->setActive(expandAllTypes_damage && most > 0);
    byType[i]->text("+" + GetDamageValueLine(weakest.GetDamageType(c::DamageTypes(i)), most));
  }
  showExpander(*this, img_canExpand_damage, strongest > 0, expandAllTypes_damage);
}

void Sheet::writeDefence() {
  using Types = c::ArmorTypes;
  const ArmorStruct armour = armourAgainstHits(*character);
  // Each label carries its own points and type, so unlike the damage lines this order doesn't have
  // to follow an enum.
  const std::tuple<Text, float, Types> byType[] = {
      {txt_defenceValue_phys_light, armour.armor_phys_light, Types::Light},
      {txt_defenceValue_phys_medium, armour.armor_phys_medium, Types::Medium},
      {txt_defenceValue_phys_heavy, armour.armor_phys_heavy, Types::Heavy},
      {txt_defenceValue_phys_magic, armour.armor_magic, Types::Magic},
      {txt_defenceValue_phys_elemental, armour.armor_elemental, Types::Elemental}};
  txt_defenceValue->text(number(float(armour), "F1"));
  for (const auto& [label, points, type] : byType) {
    label->object().parent()->setActive(expandAllTypes_defence && points > 0);
    label->text("+" + number(points, "F0") + " <size=16>(" +
                DamageStruct::FormatArmorResistPercent(armour, type) + ")</size>");
  }
  showExpander(*this, img_canExpand_defence, float(armour) > 0, expandAllTypes_defence);
}

// Index 0 stands for damage and 1 for defence; another index changes neither flag. The flags take
// effect only when the rows are written again, hence the refresh.
void Sheet::Btn_ExpandStatLine(int index) {
  if (index == 0) expandAllTypes_damage = !expandAllTypes_damage;
  if (index == 1) expandAllTypes_defence = !expandAllTypes_defence;
  UpdateStats();
}
