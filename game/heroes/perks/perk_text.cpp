// The rich text on the cards of perks and bonuses.
#include <algorithm>
#include <cstdlib>
#include <string>

#include "engine/storage/texts.h"
#include "engine/ui/text/rich_text.h"
#include "game/combat/effects/meters.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/heroes/perks/perk.h"

namespace {

using engine::texts::format;
using engine::texts::translate;
using engine::texts::upper;

// --- One line ---

std::string tenthsText(int value, int whole) {
  // The sign comes from value because whole loses it for small numbers: -5 has the whole part 0
  // and must still give "-0.5". Both parts are then used without their sign, so -25 with -2 gives
  // "-2.5".
  return (value < 0 ? "-" : "") + std::to_string(std::abs(whole)) + "." +
         std::to_string(std::abs(value % 10));
}

// For poison, shows the amount that reaches the poison meter, as for skills.
std::string valueText(const PassiveSkillEffect& effect, int value) {
  // Earlier values pass through here too, so both sides of an arrow are in the same unit.
  return effect.type == PerkEffectTypes::items_onAttackPoison
             ? engine::texts::number(float(value) * poisonShare, "F1")
             : std::to_string(value);
}

// Describes one effect. If there is an earlier value, arrows show the change.
std::string lineText(const PassiveSkillEffect& effect, const std::string& earlier) {
  if (effect.hideEffect) return "";
  std::string text = effect.customTerm.text();
  // The key is built from the enum's name, so renaming a value there means renaming its text as
  // well.
  if (text.empty()) text = translate("PassiveSkills/Effects/" + engine::enumName(effect.type));
  if (text.empty()) return " ... ";
  // Colours the placeholder together with its sign or space, so it must run before format()
  // replaces {0} with the number.
  for (const char* number : {"+{0}", " {0}", "%"})
    text = replaceAll(text, number, engine::coloured("yellow", number));

  const std::string value =
      effect.tenths ? tenthsText(effect.value, effect.value / 10) : valueText(effect, effect.value);
  if (earlier.empty()) return format(text, {value});
  // The earlier and the new value fill the placeholder as one argument, so 5 and 8 appear together
  // in its colour, joined by the arrow. The non-breaking spaces keep them on one line.
  return format(text + "\u00A0<sprite name=\"Arrows_Up\">",
                {earlier + "\u00A0<sprite name=\"Arrows_Right\">\u00A0" + value});
}

// A previous value of 0 stands for "none", which is what lines() passes for the first level and
// for newly added lines.
bool showsChange(const PassiveSkillEffect& effect, int prevValue, bool showArrows) {
  return showArrows && prevValue != 0 && prevValue != effect.value;
}

// --- A perk's description ---

std::string synergyHeading(bool offered) {
  return engine::coloured("yellow", upper(translate("PassiveSkills/UI/Types/Synergy"))) + "\n" +
         (offered ? engine::coloured("orange", translate("PassiveSkills/UI/SlotsFree")) + "\n\n"
                  : "");
}

// The card inserts the number of slots.
std::string newPerkHeading() {
  return engine::coloured("yellow", "[" + upper(translate("UI/Words/New")) + "]") + "\n" +
         engine::coloured("orange", translate("PassiveSkills/UI/SlotsLeft") + ": {[SLOTS]}") +
         "\n\n";
}

// Returns an empty text if the building's level is high enough.
std::string missingBuilding(int lvl) {
  // Levels count from 0, so the first three need no building. Level 3 needs building level 1,
  // level 4 needs 2.
  if (lvl < 3 || FileBasedPrefs::GetInt(keys::bld_perkLvls) >= lvl - 2) return "";
  // The number shown stops rising at 10, which is reached at level 12.
  const std::string text = replaceAll(translate("UI/Other/RequiresBuilding"), "{[LVL]}",
                                      std::to_string(std::min(lvl, 12) - 2));
  return engine::coloured(
             "red", replaceAll(text, "{[BUILDING]}", translate("Fortress/Buildings/PerkLvls"))) +
         "\n";
}

std::string levelHeading(const PassiveSkill& skill, int lvl) {
  // Levels are stored from 0 but shown from 1.
  const std::string number = std::to_string(lvl + 1), word = translate("UI/Words/lvl");
  const bool isEnglish = FileBasedPrefs::GetInt(keys::lang) == 0;
  // Yellow marks the level the perk has now, orange any other level, such as a preview of the next
  // one.
  return engine::coloured(
             lvl == skill.lvl() ? "yellow" : "orange",
             isEnglish ? word + " " + number : number + translate("UI/Words/rd") + " " + word) +
         "\n" + missingBuilding(lvl) + "\n";
}

std::string heading(const PassiveSkill& skill, int lvl, bool offered) {
  // Tested first because synergy perks show no level, not even when they are new.
  if (skill.perkType == PassiveSkill::PerkTypes::Synergy) return synergyHeading(offered);
  return lvl == 0 && offered ? newPerkHeading() : levelHeading(skill, lvl);
}

// Each line is compared with the same line of the previous level.
std::string lines(const PassiveSkill& skill, std::size_t lvl, bool showArrows) {
  // The index is not checked here; GetDescription has already rejected levels out of range.
  const auto& effects = skill.skillLvls[lvl].effects;
  std::string text;
  for (std::size_t i = 0; i < effects.size(); ++i) {
    if (effects[i].hideEffect) continue;
    // lvl is unsigned, so lvl > 0 must be tested before lvl - 1 is used. Lines are matched by
    // position and not by type, so effects should keep their order from level to level.
    const bool isOld = lvl > 0 && i < skill.skillLvls[lvl - 1].effects.size();
    const int previous = isOld ? skill.skillLvls[lvl - 1].effects[i].value : 0;
    text += i == 0 ? "• " : "\n\n• ";
    // The third argument picks the overload that writes the earlier value in tenths as well: 15
    // becomes "1.5", like the new value beside it.
    text += effects[i].tenths ? effects[i].GetString(previous, showArrows, previous / 10)
                              : effects[i].GetString(previous, showArrows);
  }
  return text;
}

std::string rivalsText(const PassiveSkill& skill) {
  if (skill.incompatibleSkills.empty()) return "";
  std::string text = upper(translate("PassiveSkills/UI/IncompatibleSkills")) + ":";
  for (const auto& rival : skill.incompatibleSkills) text += "\n• " + rival->GetTitle();
  return "\n\n" + engine::coloured("red", text);
}

}  // namespace

// --- One-time bonuses ---

std::string OneTimeBonus::GetTitle() const {
  return translate("PassiveSkills/Bonuses/Titles/" + engine::enumName(type));
}

std::string OneTimeBonus::GetDescription(bool showArrows) const {
  return GetDescription(showArrows, true);
}

// The first parameter is ignored, since a one-time bonus has no earlier level to compare with. The
// text gets the amount as {0} and the matching plural form as {1}.
std::string OneTimeBonus::GetDescription(bool, bool addSpaces) const {
  return engine::coloured("yellow", translate("PassiveSkills/UI/OneTimeBonus")) +
         (addSpaces ? "\n\n• " : "\n") +
         format(translate("PassiveSkills/Bonuses/Effects/" + engine::enumName(type)),
                {GetValue(), pluralForm(GetValue(), "UI/Words/forGems")});
}

// --- Perks ---

std::string PassiveSkill::GetTitle() const {
  return translate("PassiveSkills/Titles/" + engine::enumName(type));
}

// Treats the perk as offered, so at level 0 it gets the heading for new perks; the overload with
// ignoreNewTag can prevent that.
std::string PassiveSkill::GetDescription(bool showArrows) const {
  return GetDescription(_lvl, showArrows, false);
}

std::string PassiveSkill::GetDescription(bool showArrows, bool ignoreNewTag) const {
  return GetDescription(_lvl, showArrows, ignoreNewTag);
}

std::string PassiveSkill::GetDescription(int lvl, bool showArrows, bool ignoreNewTag) const {
  const std::string top = heading(*this, lvl, !ignoreNewTag);
  // maxLvl() is itself a valid level. The heading is made before this check, so an empty or
  // impossible level still shows one above the placeholder.
  if (lvl < 0 || lvl > maxLvl() || skillLvls[std::size_t(lvl)].effects.empty())
    return top + "--- < EMPTY > ---";
  // Incompatible perks are listed only at the first level.
  return top + lines(*this, std::size_t(lvl), showArrows) + (lvl == 0 ? rivalsText(*this) : "");
}

std::string PassiveSkill::GetPenaltyDescription() const {
  return penaltyValue.GetDescription(false);
}

std::string PassiveSkillPenalty::GetDescription(bool) const {
  std::string text = customDescription.text();
  // Without a custom text, the first effect alone chooses the wording, even if the penalty lowers
  // several parameters.
  if (text.empty() && !effects.empty())
    text = translate("PassiveSkills/Penalty/" + engine::enumName(effects.front()));
  return format(text, {value});
}

std::string PassiveSkillEffect::GetString(int prevValue, bool showArrows) const {
  return lineText(*this,
                  showsChange(*this, prevValue, showArrows) ? valueText(*this, prevValue) : "");
}

std::string PassiveSkillEffect::GetString(int prevValue, bool showArrows, int prevTenths) const {
  return lineText(
      *this, showsChange(*this, prevValue, showArrows) ? tenthsText(prevValue, prevTenths) : "");
}
