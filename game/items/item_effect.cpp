/*
 * Works out the value, description and title of an item effect for a level that the caller passes
 * in, and picks or restores the skill of a ring effect. The level is an index into
 * customLvlValues. Outside that table GetCustomValue falls back to customValue, but GetDescription
 * falls back to the value of an artifact, or to 0 for other effects. GetIndex turns a ring's skill
 * into a number and GetSkillByIndex turns it back, so the order of allAvailableSkills must not
 * change between the two calls.
 */
#include "game/items/item_effect.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/meters.h"
#include "game/skills/character_skill.h"

ASSET(ItemEffect, titleLocalized, titlePostfix, titlePostfixLocalized, itemPostfixLocalized,
      descriptionLocalized, UseEffectDescription, UseEffectReplaceDescription, Icon, effectBuff,
      effectDebuff, useEffectToPets, ignorePlayer, effectVisual, companionEffectVisual,
      effectProcSound, customLvlValues, decimalValues, customValue, path, bigDescription)

ASSET(ItemEffectWeapon, effect, customSkillEffect, customSkill, customSkillType)

ASSET(ItemEffectArmor, effect, customSkillEffect, customSkill, customSkillType, zeroingOnRemove,
      perkStats)

RECORD(ItemEffectArtifact::ItemEffectLvl, value1, value2, value3, customGO)

ASSET(ItemEffectArtifact, effect, value, customLvls, customLvl, valueGO, targetStat,
      incompatibleEffects)

ASSET(ItemEffectArt_RingSkill, allAvailableSkills, resultSkill, skillSlot)

ASSET(ItemEffectCurse, Type, value)

namespace {

// The lower bound matters as much as the upper one: callers cast the level to std::size_t, where
// -1 would become a huge index. With the default table of five values, levels 0 to 4 pass and 5
// does not.
bool hasValueAt(const ItemEffect& effect, int lvl) {
  return lvl >= 0 && lvl < int(effect.customLvlValues.size());
}

// Whether the effect fills a poison meter. Its value is then shown as on the cards of skills.
bool addsPoison(const ItemEffect& effect) {
  // A weapon is decided here by its single effect; the cast gives null for other kinds, which go
  // on to the armour test.
  if (const auto* weapon = dynamic_cast<const ItemEffectWeapon*>(&effect))
    return weapon->effect == WeaponEffects::damagePoison;
  const auto* armour = dynamic_cast<const ItemEffectArmor*>(&effect);
  // Effects that are neither weapon nor armour end here with false, before perkStats is touched.
  // One matching line among the perks is enough.
  return armour && std::ranges::any_of(armour->perkStats, [](const PassiveSkillEffect& line) {
           return line.type == PerkEffectTypes::items_onAttackPoison;
         });
}

}  // namespace

void ItemEffect::loaded() {
  // A path that is already set wins over the path of the asset.
  if (path.empty()) path = Asset::path();
}

float ItemEffect::GetCustomValue(int lvl) const {
  // The fallback is returned before the division, so customValue is in whole units even with
  // decimalValues: 15 stays 15, while 15 from the table becomes 1.5.
  if (!hasValueAt(*this, lvl)) return float(customValue);
  const auto value = float(customLvlValues[std::size_t(lvl)]);
  return decimalValues ? value / 10 : value;
}

std::string ItemEffect::GetDescription(int lvl) const {
  auto* artifact = dynamic_cast<const ItemEffectArtifact*>(this);
  double value = artifact ? artifact->value : 0;
  // A table entry replaces the artifact's value even if it is 0. Since the table starts with five
  // zeros, an artifact shows its own value only for levels that the table does not cover.
  if (hasValueAt(*this, lvl)) value = customLvlValues[std::size_t(lvl)];
  // Tenths are tested first, so a poison effect with decimalValues is divided by 10 and not
  // multiplied by poisonShare.
  const std::string number = decimalValues       ? engine::texts::number(value / 10, "F1")
                             : addsPoison(*this) ? engine::texts::number(value * poisonShare, "F1")
                                                 : engine::texts::number(value, "F0");

  // The percent sign gets the colour of the value.
  std::string text = descriptionLocalized.text();
  // This has to be checked before the number goes in, because afterwards there is no {0} left to
  // find. For the value 15, "{0}%" first becomes "{0}%</color>" and then
  // "<color=yellow>15%</color>"; without a percent sign the closing tag comes with the number.
  const bool percent = text.find("{0}%") != text.npos;
  if (percent) text = replaceAll(text, "{0}%", "{0}%</color>");
  text = replaceAll(text, "{0}", "<color=yellow>" + number + (percent ? "" : "</color>"));

  // The buff's replacement runs last, on text that already contains the number and its colour
  // tags. It is skipped without the flag, the buff, a key or a result term.
  if (!UseEffectReplaceDescription || !effectBuff) return text;
  const ReplaceText& replacement = effectBuff->replaceDescription;
  if (replacement.key.empty() || replacement.result.term.empty()) return text;
  return replacement.Replace(text);
}

std::string ItemEffect::GetTitle() const {
  std::string title = titleLocalized.text();
  if (title.empty() && effectBuff) title = effectBuff->GetTitle();
  // The two postfixes are joined with no space between them; a space is added only before the
  // pair, and only if it is not empty.
  const std::string postfix = titlePostfix + titlePostfixLocalized.text();
  return postfix.empty() ? title : title + " " + postfix;
}

std::string ItemEffect::GetPostfix() const { return " " + itemPostfixLocalized.text(); }

std::string ItemEffectArtifact::GetLvlString() const {
  static constexpr const char* numerals[] = {"I", "II", "III", "IV", "V"};
  // Levels outside the five numerals give an empty string.
  return customLvl >= 0 && customLvl < int(std::size(numerals)) ? numerals[customLvl] : "";
}

void ItemEffectArt_RingSkill::GetRandomSkill() {
  if (effect == ArtifactEffects::RingRainbow_SkillTypeLvls)
    skillSlot = SkillType(engine::random().range(0, 3));
  // Each effect fills its own field, and other effects leave both fields alone. With an empty
  // list, resultSkill keeps its earlier value.
  if (effect == ArtifactEffects::RingRainbow_AddSkillLvls && !allAvailableSkills.empty())
    resultSkill = engine::random().pick(allAvailableSkills);
}

void ItemEffectArt_RingSkill::GetSkillByIndex(int index) {
  // A bad index is only logged, and resultSkill stays as it was.
  if (index >= 0 && index < int(allAvailableSkills.size()))
    resultSkill = allAvailableSkills[std::size_t(index)];
  else
    engine::log::error("<color=red>LOAD RING SKILL ERROR!</color> Try load with index: " +
                       std::to_string(index));
}

int ItemEffectArt_RingSkill::GetIndex() const {
  const auto found = std::find(allAvailableSkills.begin(), allAvailableSkills.end(), resultSkill);
  // A skill that is not in the list gives 0, the same number as the first entry.
  return found == allAvailableSkills.end() ? 0 : int(found - allAvailableSkills.begin());
}
