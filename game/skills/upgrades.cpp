#include "game/skills/upgrades.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/skills/character_skill.h"
#include "game/skills/levels.h"

RECORD(UpgradeClass, valueDefault, valuePerLvl, percents, plus, id, translate, onlyOdd, notInt,
       step, Custom_RU, Custom_EN, replaceTexts, customLvls, customValues, customTranslateArray)

ASSET(SO_Skill, nameID, defaultClass, enumIndex, lvl, icon, _default, _skillTitle,
      _skillDescription, upgrades, workAsSkill, skillEffect, customObject)

COMPONENT(Skill, _skillHolder, img_skillIcon, upgrades)

using engine::texts::number;
using engine::texts::translate;

namespace {

int tableRow(int lvl) { return std::clamp(lvl, 0, lastSkillLevel - 1); }

template <class Entry>
const Entry* entryAt(const std::vector<Entry>& table, int lvl) {
  return std::size_t(lvl) < table.size() ? &table[std::size_t(lvl)] : nullptr;
}

float valueAfter(const UpgradeClass& line, int steps) {
  return line.valueDefault + line.valuePerLvl * float(steps);
}

float exactValue(const UpgradeClass& line, int levels) {
  return line.valueDefault + line.valuePerLvl * float(levels) / float(line.step ? line.step : 1);
}

bool isEven(float value) { return engine::toIntFloor(value) % 2 == 0; }

float rounded(const UpgradeClass& line, float value) {
  if (line.onlyOdd && isEven(value)) value -= 1;
  return line.notInt ? value : std::floor(value);
}

std::string signedValue(const UpgradeClass& line, float value) {
  return (line.plus && value > 0 ? "+" : "") + number(value) + (line.percents ? "%" : "");
}

std::string currentValueText(const std::string& text) {
  return " (" + translate("UI/Words/Now") + ": " + text + ")";
}

// --- Lines of the short summary ---

float wholeValue(const UpgradeClass& line, int lvl) {
  return valueAfter(line, line.percents ? lvl : line.step == 0 ? 0 : lvl / line.step);
}

std::string summarySign(const UpgradeClass& line, int lvl) {
  if (!line.percents && line.step == 1) return "";
  return valueAfter(line, line.percents ? 1 : line.step + lvl) < 0 ? "" : "+";
}

std::string summary(const UpgradeClass& line, int lvl) {
  const bool isPlain = !line.percents && line.step == 1;
  const float now = wholeValue(line, lvl), next = wholeValue(line, lvl + 1);
  const std::string unit = line.percents ? "%" : "", sign = summarySign(line, lvl);
  const std::string words = line.GetTranslate(lvl, true);
  const std::string present = number(isPlain ? std::floor(now - float(line.onlyOdd)) : now) + unit;
  if (lvl >= lastSkillLevel) return "\n" + sign + present + " " + words;

  const std::string text =
      "\n" + sign + number(isPlain ? rounded(line, next) : next) + unit + " " + words;
  const bool changes = isPlain
                           ? std::floor(next) != std::floor(now) && !(line.onlyOdd && isEven(next))
                           : next != now;
  if (!changes) return text;
  return text + " (" + (isPlain || line.percents ? translate("UI/Words/Now") + " " : words) +
         present + ")";
}

}  // namespace

// --- UpgradeClass ---

std::string UpgradeClass::GetTranslate(int lvl, bool showPrevLvl) const {
  const int row = tableRow(lvl);
  const std::string text = translate.text();
  const float exact = exactValue(*this, row + 1), value = rounded(*this, exact);
  const std::string result = GetValue(text, row, exact == 0 ? "" : signedValue(*this, value));
  if (!showPrevLvl) return result;
  if (exact != 0) {
    const float before = rounded(*this, exactValue(*this, row));
    return lvl >= 1 && before != value ? result + currentValueText(signedValue(*this, before))
                                       : result;
  }
  if (!entryAt(customTranslateArray, row) || !entryAt(customValues, row)) return result;
  const std::string before = GetValue(text, row - 1, "");
  return before == result ? result : result + currentValueText(before);
}

std::string UpgradeClass::GetValue(const std::string& text, int lvl,
                                   const std::string& customValue) const {
  const int row = tableRow(lvl);
  const auto* ownText = entryAt(customTranslateArray, row);
  std::string result = ownText ? ownText->Get() : text;
  if (!customValue.empty())
    result = customValue + " " + result;
  else if (const float* value = entryAt(customValues, row))
    result = (plus ? "+" : "") + number(*value) + (percents ? "% " : " ") + result;
  if (const auto* set = entryAt(customLvls, row))
    for (const ReplaceText& replacement : set->replaceTexts) result = replacement.Replace(result);
  return result;
}

// --- SO_Skill ---

std::string SO_Skill::Name() const {
  if (nameID.empty()) return "???";
  if (lvl < 1) return _skillTitle.text();
  return _skillTitle.text() + " (" + number(lvl) + " " +
         nounInside(translate("UI/Words/LvlShort")) + ")";
}

std::string SO_Skill::Description() const { return _skillDescription.text(); }

std::string SO_Skill::Upgrage(int lvl) const {
  const bool grows = lvl >= 1 && lvl < lastSkillLevel;
  std::string text;
  if (grows && !GameManager::Instance)
    text = engine::texts::upper(translate("UI/Words/NextLevel")) + ":";
  for (const UpgradeClass& line : upgrades) text += "\n" + line.GetTranslate(lvl, grows);
  return text;
}

std::string SO_Skill::UpgrageClear() const {
  std::string text;
  if (lvl < 1) return text;
  for (const UpgradeClass& line : upgrades) {
    text += summary(line, lvl);
    for (const ReplaceText& replacement : line.replaceTexts)
      text = replaceAll(text, replacement.key, replacement.result.text());
  }
  return text;
}

void SO_Skill::ReloadSkill() {
  lvl = std::clamp(FileBasedPrefs::GetInt("skill_" + nameID, _default ? 1 : 0), 0, lastSkillLevel);
}

void SO_Skill::SaveSkill() const { FileBasedPrefs::SetInt("skill_" + nameID, lvl); }

void SO_Skill::CopySkill(const SO_Skill& s2, engine::Ref<SO_Skill>& s1) {
  const auto copy = engine::makeAsset<SO_Skill>();
  copy->nameID = s2.nameID;
  copy->lvl = s2.lvl;
  copy->icon = s2.icon;
  copy->_default = s2._default;
  copy->_skillTitle = s2._skillTitle;
  copy->_skillDescription = s2._skillDescription;
  copy->upgrades = s2.upgrades;
  s1 = copy;
}

// --- Skill ---

std::string Skill::GetID() const { return GetSkill() ? GetSkill()->GetID() : ""; }

engine::Ref<engine::Picture> Skill::GetIcon() const {
  return GetSkill() ? GetSkill()->Icon() : nullptr;
}

bool Skill::IsDefault() const { return GetSkill() && GetSkill()->isDef; }

std::string Skill::Name() const { return GetSkill() ? GetSkill()->Title() : "???"; }

std::string Skill::Description() const { return GetSkill() ? GetSkill()->Description() : "???"; }

void Skill::ReloadSkill() {
  if (GetSkill())
    _skillHolder.LoadSkill();
  else
    engine::log::info("<color=red>skill [" + object().name + "] not found!</color>");
}

void Skill::SaveSkill() const { _skillHolder.SaveSkill(); }
