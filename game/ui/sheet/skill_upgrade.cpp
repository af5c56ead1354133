// CraftingForgeUI_SkillStat: the line of a SkillDamageInjectContainer.
#include "engine/assets/resources.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/meters.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/monsters/kinds.h"
#include "game/skills/skills_data_base.h"
#include "game/ui/sheet/skill_stat.h"
#include "game/ui/sheet/skill_text.h"

using engine::coloured;
using engine::Ref;
using engine::texts::lower;
using engine::texts::number;
using engine::texts::translate;
using skill_text::term;
using Line = CraftingForgeUI_SkillStat;
using Injector = SkillDamageInjectContainer;
using Families = Injector::InjectGlobalType;
using Kinds = Injector::InjectTypes;
using Ammo = Injector::InjectAmmoTypes;
using Summons = Injector::InjectSummonTypes;
using Conditions = ConditionClass::ConditionType;

namespace {

const std::string arrow = Line::richTag_arrow_right;

// The term for a kind of effect, and where its value is shown.
enum Form { Columns = 0, Inline = 1, Percent = 2, Plus = 4 };
// One row of the tables below, which Writer::word searches by kind. A kind needs an entry in its
// table to get a translated title.
template <class Kind>
struct Wording {
  Kind kind;
  const char* term;
  // Flags of Form. They are added to those already set for the line, so an entry can extend but
  // not remove them. Columns is 0 and therefore simply the absence of Inline.
  int form;
};

constexpr Wording<Summons> summonWords[] = {
    {Summons::SummonCreature, "Summon/summonCreature", Inline},
    {Summons::MaxSummons, "Summon/maxSummons", Columns},
    {Summons::SummonLvl, "Summon/summonLvl", Columns},
    {Summons::SummonLvlEachFloors, "Summon/summonLvlEachFloor", Inline},
    {Summons::Lifetime, "time", Columns},
};

constexpr Wording<Ammo> ammoWords[] = {
    {Ammo::MaxTargetsThrow, "maxTargetThrow", Inline},
    {Ammo::MaxNeighbours, "maxNeighbours", Inline},
    {Ammo::MultiShoot, "maxProjectiles", Columns},
    {Ammo::ProjectileScale, "projectileScale", Percent},
    {Ammo::ProjectileSpeedMultiplier, "projectileSpeed", Percent},
    {Ammo::AddDmgOnThrow, "addDmgOnThrow", Percent | Plus},
    {Ammo::DamageFromDistance, "DamageFromDistance", Inline | Percent | Plus},
};

// Without a term, the title is composed of several texts.
constexpr Wording<Kinds> standardWords[] = {
    {Kinds::AddDamagePercent, nullptr, Percent},
    {Kinds::AddDamageValue, "damageStatMod", Columns},
    {Kinds::ReplaceDmgType, "replaceDamageType", Inline | Percent},
    {Kinds::MultiplyRange, "range", Percent},
    {Kinds::IgnoreArmor, "ignoreArmor", Percent},
    {Kinds::AddTargetDebuff, nullptr, Inline},
    {Kinds::Vampire_HP, "vampireHP", Inline},
    {Kinds::Vampire_ST, "vampireMP", Inline},
    {Kinds::AddDamage_FromShieldDefence, "damageFromShieldDef", Inline | Percent},
    {Kinds::AddBuffSelf, "addSelfEffect", Inline},
    {Kinds::PowerAttack, "powerAttack", Inline},
    {Kinds::AddTargetStatEffect, "statAdd", Columns},
    {Kinds::ArmorDamage, "armorDamage", Inline},
    {Kinds::Explosion, "expl", Inline | Percent},
    {Kinds::CritChance, "critChance", Percent | Plus},
    {Kinds::SpawnObject, "spawnObj_trap", Inline | Percent},
    {Kinds::PushTarget, "Pushing", Columns},
    {Kinds::InstantKill, "InstantKill", Inline},
    {Kinds::DebuffsExplosion, "DebuffsExplosion", Inline},
    {Kinds::DamagePercentPerTick, "DamagePerTick", Inline | Percent},
};

struct ColouredTerm {
  const char *colour, *term;
};
// Indexed by the injector's statEffect, so the order must follow that enum.
constexpr ColouredTerm meters[] = {
    {"red", "stat_bleed"}, {"green", "stat_poison"}, {"#9F7534", "stat_petrif"}};
// Indexed by the priority number of a condition, from 0 to 4. priorityText gives an empty text for
// other numbers.
constexpr ColouredTerm priorities[] = {{"white", "condPrior_Normal"},
                                       {"green", "condPrior_Upper"},
                                       {"yellow", "condPrior_Elite"},
                                       {"purple", "condPrior_Champion"},
                                       {"magenta", "condPrior_MiniBoss"}};

// --- Pieces of text ---

Ref<engine::Picture> iconOf(const Injector& injector, Ref<engine::Picture> icon) {
  // A custom picture wins over the tables. After that, the main type decides which table is asked,
  // and the picture passed in remains if nothing is found.
  if (injector.customIconPreview) return injector.customIconPreview;
  const auto all = engine::resources::find<SkillsDataBase>("SkillsDB");
  // Changes the icon only on a hit, so a failed search keeps what an earlier one found. The result
  // tells whether there was a hit.
  const auto take = [&](const auto& table, auto key) {
    const auto* found = table.find(key);
    if (found) icon = *found;
    return found != nullptr;
  };
  if (injector.mainType == Families::Summon)
    return take(all->summonStatsIcon, injector.injectSummon), icon;
  if (injector.mainType == Families::Projectile)
    return take(all->ammoStatsIcons, injector.injectAmmoType), icon;
  // The armour icon is only provisional: a damage type or effect icon found below replaces it.
  // With several armour conditions, the last one found counts. Any physical armour borrows the
  // icon of medium armour.
  for (const ConditionClass& condition : injector.conditions)
    if (condition.condition == Conditions::ArmorType)
      take(all->armorTypeIcons,
           condition.armorTypeAnyPhys ? c::ArmorTypes::Medium : condition.armorType);
  if (injector.DamageType() != c::DamageTypes::_none &&
      take(all->dmgTypeIcons, injector.DamageType()))
    return icon;
  if (injector.injectType == Kinds::AddTargetStatEffect)
    take(all->statusIcons, injector.statEffect);
  else
    take(all->skillStatsIcons, injector.injectType);
  return icon;
}

// Returns, for example, "animal, undead or demon", with a capital if it is the subject.
std::string classList(const ConditionClass& condition, bool asSubject) {
  std::vector<std::string> names;
  for (const MobClassess kind : condition.mobClasses) {
    // Skipped kinds must not reach the list, because the commas and the capital depend on the
    // number and position of the names that remain.
    if (kind == MobClassess::elemental || kind == MobClassess::OTHER ||
        (kind == MobClassess::mechanism && asSubject))
      continue;
    const std::string name =
        nounInside(translate("Bestiary/MobsClasses/" + std::string(engine::enumName(kind))));
    names.push_back(
        coloured("yellow", asSubject && names.empty() ? Line::ForceFirstUpper(name, 0) : name));
  }
  std::string list;
  for (std::size_t i = 0; i < names.size(); ++i) {
    // For three names the second follows a comma and the third the word for "or". Two names are
    // joined by "or" alone, and a single one stands without either.
    if (i > 0) list += i + 1 < names.size() ? ", " : " " + lower(translate("UI/Words/Or")) + " ";
    list += names[i];
  }
  return list;
}

bool asksForNoArmour(const ConditionClass& condition) {
  return !condition.armorTypeAnyPhys && condition.armorType == c::ArmorTypes::None;
}

std::string armourText(const ConditionClass& condition) {
  // Indexed by the armour type, so the order must follow c::ArmorTypes. The leading space in the
  // result lets callers append it directly to a title.
  constexpr const char* terms[] = {"condArmor_none",       "condArmor_physLight",
                                   "condArmor_physMedium", "condArmor_physHeavy",
                                   "condArmor_magic",      "condArmor_elemental"};
  const char* name =
      condition.armorTypeAnyPhys ? "condArmor_physAny" : terms[std::size_t(condition.armorType)];
  return " " +
         coloured(asksForNoArmour(condition) ? "grey" : "white", Line::ForceFirstLower(term(name)));
}

std::string priorityText(int priority) {
  if (std::size_t(priority) >= std::size(priorities)) return "";
  return coloured(priorities[priority].colour, lower(term(priorities[priority].term)));
}

std::string healthText(const ConditionClass& condition, float percent, const std::string& value) {
  // Below 100 % of one's own health simply means not at full health, so this case has its own
  // sentence without a number.
  if (condition.self && condition.lessValue && percent == 100)
    return term("condHpPersSelf_notFull");
  const char* name = condition.self
                         ? (condition.lessValue ? "condHpPersSelf_less" : "condHpPersSelf_higher")
                         : (condition.lessValue ? "condHpPers_less" : "condHpPers_higher");
  // The value arrives without a unit and with its own colours, so the percent sign is added here
  // in white.
  return replaceAll(term(name), "{VALUE}", value + "<color=white>%</color>");
}

// Whether the value is a whole number, like projectiles, summoned creatures and points of armour.
bool isCounted(const Injector& injector) {
  // The two projectile effects left out here are percentages and keep their fractions.
  return injector.mainType == Families::Summon ||
         (injector.mainType == Families::Standart && injector.injectType == Kinds::ArmorDamage) ||
         (injector.mainType == Families::Projectile &&
          injector.injectAmmoType != Ammo::AddDmgOnThrow &&
          injector.injectAmmoType != Ammo::DamageFromDistance);
}

float valueOf(const Injector& injector, int lvl) {
  const float value = injector.GetResult(lvl);
  if (injector.injectType == Kinds::AddTargetStatEffect &&
      injector.statEffect == Injector::StatEffects::Poison)
    return value * poisonShare;
  // Counted values are cut before they are compared, so a step from 2.2 to 2.7 summons shows 2 and
  // no arrow, while 2.7 to 3.1 shows 2 and 3.
  return isCounted(injector) ? std::trunc(value) : value;
}

// Writes one line.
class Writer {
 public:
  Writer(Line& line, const Injector& injector, const Injector* successor, int lvl, bool shortLine)
      : line(line),
        injector(injector),
        successor(successor),
        lvl(lvl),
        shortLine(shortLine),
        growth{lvl, FileBasedPrefs::GetInt("BETA_skillsDebug") == 1 ? lastInjectorLevel
                                                                    : lastSkillLevel},
        now(valueOf(injector, lvl)),
        next(lvl < growth.limit ? valueOf(nextInjector(), lvl + 1) : now) {}

  void write(bool comparesInline) {
    // A custom description replaces the wording for all main types, so it is checked first.
    const bool isCustom = !injector.customDescription.text().empty();
    if (isCustom)
      describeCustom();
    else if (injector.mainType == Families::Summon)
      describeSummon();
    else if (injector.mainType == Families::Projectile)
      describeProjectile();
    else
      describeStandard();
    // The describe functions have chosen the title and the form by now. Values go in before the
    // conditions are added, because conditions fill their own {VALUE}.
    has(Inline) ? writeInline(comparesInline) : writeColumns();
    if (!isCustom || injector.useConditionsInCustomDescr) addConditions();
    // A colon announces something after the title, either columns or rows. A sentence that already
    // contains its value and has no rows goes without.
    line.statTitle->text(has(Inline) && rows == 0 ? title : title + ":");
    line.newStatIcon->setActive(successor);
    // Before the skill is learnt, everything would be new, so the tag is left out at level 0. It
    // goes in front of the title and therefore follows the line that sets it.
    if (successor && lvl > 0) line.markAsNew();
    // Read last, because a value, a duration or a condition may each have set showsNext.
    line.arrowUpperIcon->setActive(growth.showsNext || line.nextArrow->isActive());
  }

 private:
  // An effect that only begins at the next level has its own injector, which then supplies the
  // next value and its prefix and postfix in the columns.
  const Injector& nextInjector() const { return successor ? *successor : injector; }
  bool has(Form flag) const { return form & flag; }
  bool is(Kinds kind) const { return injector.injectType == kind; }

  void word(const auto& table, auto kind) {
    for (const auto& entry : table) {
      if (entry.kind != kind) continue;
      // A null term leaves the title as it is, to be composed by the describe functions. A kind
      // missing from the table also keeps its title.
      if (entry.term) title = Line::ForceFirstUpper(term(entry.term), 0);
      form |= entry.form;
    }
  }

  void addEffectRows(const std::string& time = "") {
    if (!shortLine) line.CreateEffectPreview(injector, lvl, rows, time);
  }

  void countSeconds() {
    // Replaces the amounts by durations. This reaches only what reads `now` and `next`, such as
    // the columns; writeInline fetches its values again.
    now = injector.GetResultTime(lvl);
    next = lvl < growth.limit ? injector.GetResultTime(lvl + 1) : now;
  }

  // --- Titles ---

  void describeCustom() {
    // With a successor, its description is used, since the line then speaks about the next level.
    title = nextInjector().customDescription.text();
    if (injector.injectSummon == Summons::Lifetime) countSeconds();
    if (injector.percentValue) form |= Percent;
    // Runs before the placeholders are examined, as a replacement may insert or remove them.
    for (const ReplaceText& replacement : injector.replaceTexts) title = replacement.Replace(title);
    const bool givesEffect = is(Kinds::AddBuffSelf) || is(Kinds::AddTargetDebuff);
    if (givesEffect && title.find("{TIME}") != title.npos) fillCustomTime();
    // Rows need permission from the injector, a full line, and a kind of effect that can be
    // previewed at all.
    const bool hasRows = injector.showEffect && !shortLine &&
                         (givesEffect || injector.injectSummon == Summons::SummonCreature);
    if (hasRows)
      givesEffect ? addEffectRows() : line.CreateSummonPreview(injector, successor, lvl, rows);
    // Text with a remaining placeholder takes its value within the sentence. For a text without
    // one, columns appear only if both values differ from 0 and there are no rows; 10 and 12 would
    // be shown beside it.
    if (hasRows || now == 0 || next == 0 || title.find('{') != title.npos) form |= Inline;
  }

  void fillCustomTime() {
    const float seconds = injector.GetResultTime(lvl), later = injector.GetResultTime(lvl + 1);
    std::string time = coloured("white", shortNumber(seconds));
    if (lvl < growth.limit && later > seconds) {
      time += coloured("yellow", " " + arrow + " " + shortNumber(later));
      // Set by hand because this text is not written by Growth::text, which would do it itself.
      growth.showsNext = true;
    }
    title = replaceAll(title, "{TIME}", time);
  }

  void describeSummon() {
    word(summonWords, injector.injectSummon);
    if (injector.injectSummon == Summons::Lifetime) countSeconds();
    if (injector.injectSummon != Summons::SummonCreature) return;
    // The title mentions a number of creatures only if there is one at this level, as the count is
    // cut to a whole number.
    if (now > 0) title += " (" + term("Summon/summonCreatureCount") + ")";
    if (!shortLine) line.CreateSummonPreview(injector, successor, lvl, rows);
  }

  void describeProjectile() {
    // The enum name stands in until word finds a translated title.
    title = engine::enumName(injector.injectAmmoType);
    word(ammoWords, injector.injectAmmoType);
  }

  void describeStandard() {
    title = engine::enumName(injector.injectType);
    // Conditions come first because they may provide the title. word then replaces it unless its
    // term is null, as for percent damage and debuffs on the target, but hasSubject and the Plus
    // flag remain.
    for (const ConditionClass& condition : injector.conditions) nameSubject(condition);
    word(standardWords, injector.injectType);
    switch (injector.injectType) {
      case Kinds::AddDamagePercent:
        return describeDamagePercent();
      case Kinds::ReplaceDmgType:
        return addDamageType(" ", "");
      case Kinds::AddDamage_FromShieldDefence:
        return addDamageType(" (", ")");
      case Kinds::AddTargetDebuff:
        return describeDebuff();
      case Kinds::DebuffsExplosion:
        return showDebuffs();
      case Kinds::AddBuffSelf:
        // The same duration fills the title and is handed on to the buff's row, so both show
        // identical text.
        return addEffectRows(fillTime(*injector.addBuffSelf, shortNumber));
      case Kinds::AddTargetStatEffect:
        return addMeter(meters[std::size_t(injector.statEffect)]);
      case Kinds::SpawnObject:
        return nameObject(injector.spawnObjData.GetObjectTitle());
      default:
        return;
    }
  }

  // Uses the condition's target as the title, where possible.
  void nameSubject(const ConditionClass& condition) {
    if (condition.condition == Conditions::MonsterType) {
      // For damage the title is just the word for damage, and the monster classes follow in
      // brackets from conditionText. Other effects take the classes themselves as their title.
      const bool isDamage = is(Kinds::AddDamagePercent) || is(Kinds::AddDamageValue) ||
                            is(Kinds::AddDamage_FromShieldDefence);
      title = isDamage ? Line::ForceFirstUpper(translate("Characters/Stats/Damage"), 0)
                       : classList(condition, true);
      form |= Plus;
      hasSubject = true;
    } else if (condition.condition == Conditions::ArmorType && !is(Kinds::Explosion)) {
      // The armour type alone is not a title.
      title = (asksForNoArmour(condition) && hasSubject ? title : term("target")) +
              armourText(condition);
      hasSubject = true;
    }
  }

  void describeDamagePercent() {
    // With a subject the title is already complete, and the value is shown as an addition.
    if (hasSubject) return;
    if (injector.DamageType() == c::DamageTypes::_none) {
      title = Line::ForceFirstUpper(term("damageStat"), 0);
      // A value of 15 becomes 110 %. Both numbers move equally, so their comparison is unaffected,
      // and the columns show them without a plus.
      now += 95;  // 5 means unchanged damage, 100 %
      next += 95;
    } else {
      title = term("weaponDamage");
      addDamageType(" (", ")");
      form |= Plus;
    }
  }

  void addDamageType(const char* before, const char* after) {
    // Without a damage type neither the title nor the tooltip changes. The caller supplies the
    // space or brackets, so they disappear as well.
    if (injector.DamageType() == c::DamageTypes::_none) return;
    title += before + Line::DamageTypeText(injector.DamageType()) + after;
    line.ActivateTextTip("Tips/OnSelect/DamageTypes/" +
                         std::string(engine::enumName(injector.DamageType())));
  }

  void addMeter(const ColouredTerm& meter) {
    title += " " + coloured(meter.colour, term(meter.term));
  }

  void nameObject(const std::string& name) {
    if (!name.empty()) title = replaceAll(title, "{TITLE}", coloured("yellow", name));
  }

  void describeDebuff() {
    // With several debuffs one is chosen at random, so the title speaks of the target in general
    // and the rows name the effects.
    const bool several = injector.addDebuffsToTarget.size() > 1;
    title = (hasSubject && !several ? title : term("target")) + " " +
            Line::ForceFirstLower(term(several ? "addRandomEffect" : "addTargetEffect"));
    showDebuffs();
  }

  void showDebuffs() {
    // Only a single debuff can give the title a duration. With several, addDebuffRow writes a time
    // into each row.
    if (injector.addDebuffsToTarget.size() == 1)
      fillTime(*injector.addDebuffsToTarget[0],
               [](float seconds) { return number(seconds, "F1"); });
    addEffectRows();
  }

  std::string fillTime(const IEffect& effect, std::string (*written)(float)) {
    // As in describeBuff, a time of 0 falls back to the effect's own. With 0 now, 4 next and an
    // effect of 3 seconds, a learnt skill shows 3 and 4.
    const float seconds = injector.GetResultTime(lvl), later = injector.GetResultTime(lvl + 1);
    const std::string time = growth.text(
        {written(seconds != 0 ? seconds : effect.time()), shortNumber(later), later > seconds});
    title = replaceAll(title, "{TIME}", time);
    return time;
  }

  // --- Values ---

  std::string unit() const { return has(Percent) ? "%" : ""; }
  std::string sign() const { return has(Plus) ? "+" : ""; }

  void writeInline(bool compares) {
    // Reads from this injector alone, so an addition or duration stored in `now` and `next` does
    // not appear here. At the limit, Growth::text ignores the later value.
    const float value = valueOf(injector, lvl), later = valueOf(injector, lvl + 1);
    title = replaceAll(
        title, "{VALUE}",
        growth.text({number(value), number(later), compares && later != value, sign(), unit()}));
    line.hideColumns();
  }

  void writeColumns() {
    // These percentages keep the full number and may carry a plus. Other values use the short form
    // and get no sign, even if the Plus flag is set.
    const bool isExact = is(Kinds::AddDamagePercent) || is(Kinds::MultiplyRange) ||
                         is(Kinds::CritChance) || injector.injectAmmoType == Ammo::AddDmgOnThrow;
    const auto column = [&](float value, const Injector& of) {
      return of.valuePrefix +
             (isExact ? (value < 0 ? "" : sign()) + number(value) : shortNumber(value)) + unit() +
             of.valuePostfix.text();
    };
    // A new effect or an unlearnt skill has no present value to compare, so only the next column
    // appears.
    line.showColumns(column(now, injector), column(next, nextInjector()), next != now,
                     !successor && lvl != 0);
  }

  // --- Conditions ---

  void addConditions() {
    for (const ConditionClass& condition : injector.conditions) {
      // At level 2, a condition that starts at level 3 is added behind an arrow as an improvement,
      // while one that starts at level 4 is skipped.
      if (condition.lvlsInterval.x == lvl + 1) {
        title += " " + arrow;
        growth.showsNext = true;
      } else if (!condition.CheckLvl(lvl)) {
        continue;
      }
      title += conditionText(condition);
    }
    // Explains that the value is multiplied by kills, but only if none of the conditions already
    // speaks of them.
    if (injector.MultiplyValue_KillCount() &&
        std::ranges::none_of(injector.conditions, &ConditionClass::countsKills))
      title += " " + term("condMultiplier");
  }

  std::string conditionText(const ConditionClass& condition) {
    const int first = injector.GetMinLvl();
    const float amount = condition.GetResult(lvl, first);
    // Written before the cases are told apart, so a rising amount sets showsNext even for a
    // condition whose text has no number.
    const std::string value = growth.rising(amount, condition.GetResult(lvl + 1, first),
                                            condition.condition == Conditions::Chance ? "%" : "");
    switch (condition.condition) {
      case Conditions::MonsterType:
        return is(Kinds::AddTargetDebuff) ? "" : " (" + classList(condition, false) + ")";
      case Conditions::ExceptType:
        return " (" + term("except") + " " + classList(condition, false) + ")";
      case Conditions::Chance:
        return " " + replaceAll(term("condChance"), "{VALUE}", value);
      case Conditions::KillsCount:
        // From 2 kills on, the text needs a number; a single kill has its own wording, which for
        // an explosion refers to the place.
        if (amount >= 2) return " " + replaceAll(term("condKillsCount"), "{VALUE}", value);
        return " " + term(is(Kinds::Explosion) ? "condKills_onPlace" : "condKills");
      case Conditions::KillsType:
        return " " + term("condKills") + " (" + classList(condition, false) + ")";
      case Conditions::KillsAlive:
        return amount < 2 ? " " + term("condKillsAlive") : "";
      case Conditions::ArmorType:
        // Once the armour has become part of the subject, repeating it here would name it twice.
        return hasSubject ? "" : armourText(condition);
      case Conditions::HP_percent:
        return ", " + healthText(condition, amount, value);
      case Conditions::MonsterPriority:
        return priorityCondition(condition.GetMobPriority(lvl, first),
                                 condition.GetMobPriority(lvl + 1, first));
      default:
        return "";
    }
  }

  std::string priorityCondition(int priority, int later) {
    const std::string text = term("condPriority") + " " + priorityText(priority);
    // Only a higher priority counts as growth. From 1 to 3, the text names the second entry of
    // `priorities`, an arrow and the fourth.
    if (later <= priority) return text;
    growth.showsNext = true;
    return text + " " + arrow + priorityText(later);
  }

  // The writer only refers to the line and the injectors, so they must outlive it. SetValue uses
  // it as a temporary within a single statement.
  Line& line;
  const Injector& injector;
  const Injector* successor;
  const int lvl;
  const bool shortLine;
  skill_text::Growth growth;
  float now, next;
  std::string title;
  int form = Columns;
  bool hasSubject = false;  // the title comes from a condition
  // Rows and creature cards added below the line; a count above 0 forces the colon after an inline
  // title.
  int rows = 0;
};

}  // namespace

Line& Line::SetValue(const Injector& damageInjectorCurrent, const Injector* damageInjectorNext,
                     int lvl, bool shortLine, bool wikiTablePreview) {
  // The present picture is passed in as the fallback, so a line without a matching icon keeps it.
  statIcon->picture = iconOf(damageInjectorCurrent, statIcon->picture);
  // Must come before the writer, whose rows it would otherwise delete.
  InitialReset();
  // Set before the writer runs, so a damage type named in the title replaces this tip with its
  // own.
  if (const std::string& tip = damageInjectorCurrent.customTip.term; !tip.empty())
    ActivateTextTip(tip);
  Writer(*this, damageInjectorCurrent, damageInjectorNext, lvl, shortLine).write(!wikiTablePreview);
  return *this;
}
