#include "game/combat/effects/effect_asset.h"

#include <algorithm>
#include <cmath>

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/regeneration.h"
#include "game/skills/upgrades.h"

ASSET(IEffect, _value, _time, _dmgType, _armorType, _icon, _OnUseGo, _OnUse_SFX, _OnRemoveGo,
      _OnRemove_SFX, _goAsChildParticles, _hidePopup, _ignoreInStatsPreview, titleLocalized,
      titlePostfixLocalized, titlePostfix_prev, titlePostfix_after, descriptionLocalized, _timeReal,
      _source, _instance)
ASSET(Buff, buffType, Passive, _applyChildToWeapon, _debuffEffect, replaceTitle, replaceDescription,
      targetStat, targetWeaponType, _customSO, _customColor)
ASSET(Debuff, debuffType)

namespace {

std::string filled(const std::string& text, const ReplaceText& replacement) {
  if (replacement.result.term.empty()) return text;
  return replacement.Replace(text);
}

// Returns the term of an attribute's name, such as "Stat_Str".
std::string termOf(CharacterStats stat) {
  std::string name = engine::texts::lower(engine::enumName(stat));
  return "Characters/Stats/Stat_" + engine::texts::upper(name.substr(0, 1)) + name.substr(1);
}

// Returns nothing if the buff is not about a skill.
std::optional<std::string> skillTitle(const engine::Ref<engine::Asset>& linked) {
  const auto skill = engine::as<SO_Skill>(linked);
  return skill ? std::optional(skill->Name()) : std::nullopt;
}

}  // namespace

void IEffect::OnUse_SFX(std::vector<engine::Ref<engine::Sound>> clips) {
  _OnUse_SFX = std::move(clips);
}

void IEffect::OnRemove_SFX(std::vector<engine::Ref<engine::Sound>> clips) {
  _OnRemove_SFX = std::move(clips);
}

void IEffect::copyCommonFields(const IEffect& effect) {
  name = effect.name;  // identifies it in other players' games
  _icon = effect._icon;
  _time = effect._time;
  _timeReal = effect._time;
  _value = effect._value;
  _OnUseGo = effect._OnUseGo;
  _goAsChildParticles = effect._goAsChildParticles;
  _source = effect._source;
  titleLocalized = effect.titleLocalized;
  titlePostfixLocalized = effect.titlePostfixLocalized;
  descriptionLocalized = effect.descriptionLocalized;
  _armorType = effect._armorType;
  _ignoreInStatsPreview = effect._ignoreInStatsPreview;
  _instance = true;
}

void Buff::CopyEffect(const Buff& buff) {
  copyCommonFields(buff);
  buffType = buff.buffType;
  _applyChildToWeapon = buff._applyChildToWeapon;
  _debuffEffect = buff._debuffEffect;
  Passive = buff.Passive;
  titlePostfix_prev = buff.titlePostfix_prev;
  titlePostfix_after = buff.titlePostfix_after;
  targetStat = buff.targetStat;
  targetWeaponType = buff.targetWeaponType;
  _customColor = buff._customColor;
}

void Debuff::CopyEffect(const Debuff& debuff) {
  copyCommonFields(debuff);
  debuffType = debuff.debuffType;
}

std::string Buff::GetTitle() const {
  std::string title = titleLocalized.text();
  const std::string postfix = titlePostfix_prev + titlePostfixLocalized.text() + titlePostfix_after;
  if (!postfix.empty()) title += " " + postfix;
  return filled(title, replaceTitle);
}

std::string Buff::GetDescription() const {
  std::string text = descriptionLocalized.text();
  if (const auto skill = skillTitle(_customSO)) {
    text = replaceAll(text, "{[SKILL_TITLE]}", *skill);
    if (targetStat != CharacterStats::_null)
      text = replaceAll(text, "{[STAT]}", engine::texts::translate(termOf(targetStat)));
  }
  return filled(text, replaceDescription);
}

float Buff::shownValue() const {
  const auto rounded = [](float amount) { return std::round(amount * 10) / 10; };
  constexpr BuffTypes heal[] = {BuffTypes::HP_reg, BuffTypes::HPReg_Rapture,
                                BuffTypes::RaptureOfBattle_RegHP, BuffTypes::LifeAura};
  if (std::ranges::find(heal, buffType) != std::end(heal)) return rounded(healthPerSecond(_value));
  if (buffType == BuffTypes::ST_reg) return rounded(staminaPerSecond(_value));
  return _value;
}
