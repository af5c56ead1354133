// CharSkillDetails: the lines about the skill's effects.
#include "engine/assets/resources.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/regeneration.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/skills/character_skill.h"
#include "game/skills/effects/effect.h"
#include "game/skills/effects/injections.h"
#include "game/skills/skills_data_base.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/rows/creature_card.h"
#include "game/ui/sheet/skill_panel.h"
#include "game/ui/sheet/skill_stat.h"
#include "game/ui/sheet/skill_text.h"

using engine::coloured;
using engine::Ref;
using engine::texts::number;
using skill_text::term;
using Injector = SkillDamageInjectContainer;
using Families = Injector::InjectGlobalType;
using Kinds = Injector::InjectTypes;
using States = SkillState::StateTypes;
using Types = c::DamageTypes;

namespace {

// The first children of `upgradesRoot` are the permanent rows for price, speed and damage.
// Clearing starts after them, so a row moved behind this count would be destroyed with the old
// lines.
constexpr int fixedRows = 3;
const std::string arrow = std::string(" ") + CraftingForgeUI_SkillStat::richTag_arrow_right + " ";

engine::SceneObject& rowOf(const Ref<engine::Label>& label) { return *label->object().parent(); }

// Only checks the level, as the other conditions depend on the fight.
bool isDescribed(const SkillLvl& block, int lvl) { return worksAtLevel(block.lvlsInterval, lvl); }

bool hasLine(const Injector& injector) {
  return injector.showDescriptionLine && injector.IsEnabled;
}

// Power attacks get no line of their own. They only switch on the `skillState_powerAttack` row.
bool isPowerAttack(const Injector& injector) {
  return injector.mainType == Families::Standart && injector.injectType == Kinds::PowerAttack;
}

// Returns the effect only if it starts at exactly the next level: one that begins at 3 is new at
// level 2, but not at 1 or 3. SetValue takes the result as the value to come.
const Injector* ifNew(const Injector& injector, int lvl) {
  return injector.GetMinLvl() == lvl + 1 ? &injector : nullptr;
}

// --- Speed and regeneration ---

std::string stateValue(const SkillState& state, int lvl) {
  const float value = state.GetResult(lvl);
  // This state is an amount of stamina, not a percentage. The sign is written by hand, hence the
  // absolute value.
  if (state.stateType == States::ST_reg_value)
    return (value > 0 ? "+" : "-") + number(std::abs(staminaPerSecond(value)), "F1") +
           skill_text::perSecond();
  const char* form = state.stateType == States::StRegenMod ? "F1" : "";
  // For the other states 100 means no change, so 85 reads "-15%" and 120 reads "+20%".
  return (value < 100 ? "-" : "+") + number(std::abs(100 - value), form) + "%";
}

std::string stateText(const SkillState& state, int lvl) {
  const std::string now = stateValue(state, lvl);
  // The last level has no next one, so it is compared with itself and gets no arrow.
  const std::string next = lvl < lastSkillLevel ? stateValue(state, lvl + 1) : now;
  // Texts are compared, so a change lost in rounding shows no arrow. An unlearnt skill shows just
  // the value of level 1, while 110 growing to 115 shows "+10%", the arrow and "+15%".
  if (lvl == 0 || next == now) return next;
  return now + arrow + coloured("yellow", next) + " <sprite name=\"Arrows_Up\">";
}

// --- Damage ---

// Returns the damage with this skill, or empty if the skill doesn't change it.
std::optional<DamageStruct> damageAt(const Character& hero, const SkillLvl& block, int lvl) {
  DamageStruct damage = blowDamage(hero);
  bool changes = false;
  for (const Injector& injector : block.damageInjectors) {
    // Conditional damage has its own line.
    if (!injector.CheckLvl(lvl) || !injector.conditions.empty()) continue;
    // The main type is read again for each effect, as an earlier one may have changed it. The cast
    // is there because changeDamage takes a hero that isn't const.
    injections::changeDamage(injector, const_cast<Character*>(&hero), lvl, damage,
                             damage.GetMainDamageType());
    // Other effects are applied as well, but only these three make the skill count as one that
    // changes damage.
    changes |= injector.injectType == Kinds::AddDamagePercent ||
               injector.injectType == Kinds::AddDamageValue ||
               injector.injectType == Kinds::AddDamage_FromShieldDefence;
  }
  if (!changes) return {};
  // The type is set once all additions are in, and UpdateDamage then works on the complete damage.
  injections::setDamageType(damage, block);
  hero.UpdateDamage(damage);
  return damage;
}

// Returns the highest charge that is available at this level.
const SkillLvl& strongestCharge(const CharacterSkill& skill, int lvl) {
  // Searches from the back, so the charges must be listed from weak to strong. If none is open at
  // this level, the last one is used. The list must not be empty, which holds here because
  // `showCharge` is cleared for skills without charges.
  for (auto block = skill.skillCharges.rbegin(); block != skill.skillCharges.rend(); ++block)
    if (isDescribed(*block, lvl)) return *block;
  return skill.skillCharges.back();
}

// --- Summons ---

int summonLevel(const SkillLvl& block, int lvl) {
  // -1 means that the block sets no level for its creatures.
  int level = -1;
  for (const Injector& injector : block.damageInjectors) {
    if (injector.mainType != Families::Summon || !injector.CheckLvl(lvl)) continue;
    const int added = injections::addedLevels(injector, lvl);
    // This effect replaces the level and the others add to it, so their order counts: setting 3
    // and then adding 2 gives 5, the other way round 3. Additions count only while a GameManager
    // exists.
    if (injector.injectSummon == Injector::InjectSummonTypes::SummonLvl)
      level = added;
    else if (GameManager::Instance)
      level += added;
  }
  return level;
}

// Creatures from a seal have less health than directly summoned ones.
float healthOfSummons(const SkillLvl& block) {
  // One effect that spawns an object with a Spawner is enough to lower the health for the whole
  // block.
  const bool fromSeal = std::ranges::any_of(block.damageInjectors, [](const Injector& injector) {
    const auto& model = injector.spawnObjData.spawnedPrefab;
    return injector.injectType == Kinds::SpawnObject && model && model->get<Spawner>();
  });
  return fromSeal ? Spawner::healthShare : 1;
}

}  // namespace

CraftingForgeUI_SkillStat& CharSkillDetails::addLine() {
  // The line belongs to the scene and lasts until the next drawLines, so the reference shouldn't
  // be kept.
  return *engine::spawn(upgradeStatTemplate, upgradesRoot)->get<CraftingForgeUI_SkillStat>();
}

void CharSkillDetails::drawLines(const Character& hero, int lvl) {
  const CharacterSkill& skill = *skillHolder->skill;
  // Must run before the first addLine, or the new lines would go with the old ones.
  engine::destroyChildren(*upgradesRoot, fixedRows);
  if (skill.skillType == CharacterSkill::SkillTypes::CustomLongPress)
    for (const SkillEffectContainer& entry : skill.skillLvls.effectsList)
      if (const auto longPress = engine::as<SkillEffectCustomLongPress>(entry.effect))
        addLine().SetValue(*longPress, lvl);
  drawStates(hero, lvl);
  drawDamage(hero, lvl);

  bool powerAttack = false;
  // An unlearnt skill previews its creatures at level 1. The charge view passes -1, which leaves
  // the levels on the cards alone.
  const int summonLvl = showCharge ? -1 : summonLevel(skill.skillLvls, std::max(lvl, 1));
  if (showCharge)
    drawCharges(lvl, powerAttack);
  else
    DrawSkillLvl(skill.skillLvls, lvl, powerAttack, summonLvl);
  // Lines from here on belong to the end of the skill and get their title afterwards. With 3 fixed
  // rows and 2 lines the count is 5, so children 5 and up are marked.
  const int linesBefore = upgradesRoot->childCount();
  DrawSkillLvl(skill.onDeactivate, lvl, powerAttack, summonLvl);
  for (int i = linesBefore; i < upgradesRoot->childCount(); ++i)
    upgradesRoot->child(i)->get<CraftingForgeUI_SkillStat>()->AddTitle(
        "<color=yellow>[" + term("OnDeactivate") + "]: </color>", true);
  // Each block drawn above may set the flag, so the row can be switched only now.
  skillState_powerAttack->setActive(powerAttack);
}

void CharSkillDetails::drawStates(const Character& hero, int lvl) {
  const CharacterSkill& skill = *skillHolder->skill;
  // A charged skill shows its states only in the charge view, and a locked skill shows none.
  const bool hasStates =
      lvl >= 0 && (skill.skillType != CharacterSkill::SkillTypes::Charged || showCharge);
  std::string speed, mana;
  for (const SkillState& state : skill.skillStates) {
    if (!hasStates || !state.showDescriptionLine) continue;
    // Speed and stamina regeneration go to fixed rows, where a later state of the same kind
    // replaces an earlier one. The rest get a line of their own if their levels include the next
    // one.
    if (state.stateType == States::MovementSpeed)
      speed = stateText(state, lvl);
    else if (state.stateType == States::StRegenMod || state.stateType == States::ST_reg_value)
      mana = stateText(state, lvl);
    else if (holdsLevel({state.GetMinLvl(), state.GetMaxLvl()}, lvl + 1))
      addLine().SetValue(state, lvl);
  }
  rowOf(label_skillState_speed).setActive(!speed.empty() && !showCharge);
  label_skillState_speed->text(speed);

  // One row serves two purposes: the regeneration if the skill changes it, otherwise the price.
  // Caption and tooltip have to switch together with the value.
  const engine::LocalText meaning{mana.empty() ? "Characters/SkillUpgrades/stateStPrice"
                                               : "Characters/SkillUpgrades/stateStRegMod"};
  rowOf(label_skillState_mp).get<TipOnSelect>()->textLocalized = meaning;
  manaCaption->text(meaning.text());
  mana.empty() ? drawPrice(hero, lvl) : label_skillState_mp->text(mana);
}

// Shows the price as it would be now, also outside a run.
void CharSkillDetails::drawPrice(const Character& hero, int lvl) {
  const CharacterSkill& skill = *skillHolder->skill;
  const auto priceAt = [&](int level) {
    // Level 0 is priced as level 1. An unlearnt skill thus gets equal texts for now and next, and
    // no arrow.
    return number(skill.stPrice.GetPrice(hero.ctrl, skill.skillLvls, std::max(level, 1)), "F1");
  };
  const std::string now = priceAt(lvl), next = lvl < lastSkillLevel ? priceAt(lvl + 1) : now;
  label_skillState_mp->text(next == now ? "  " + now
                                        : coloured("white", "  " + now) + arrow + next);
}

void CharSkillDetails::drawDamage(const Character& hero, int lvl) {
  const CharacterSkill& skill = *skillHolder->skill;
  const auto at = [&](int level) {
    // In the charge view the block is chosen anew for each level, so the next value may come from
    // a charge that only opens then.
    return damageAt(hero, showCharge ? strongestCharge(skill, level) : skill.skillLvls, level);
  };
  const auto changed = at(std::max(lvl, 1)), next = at(lvl + 1);
  engine::SceneObject& row = rowOf(label_skillState_damage);
  // The row also appears if only the next level changes the damage: a skill that adds some from
  // level 3 shows, at level 2, the plain blow and what it will become.
  row.setActive(changed || next);
  if (!row.isActive()) return;

  // Without a change at this level the plain blow stands in, but it still takes the skill's damage
  // type.
  DamageStruct now = changed.value_or(blowDamage(hero));
  injections::setDamageType(now, skill.skillLvls);
  // An unlearnt skill already shows level 1 as its current value, so growth is marked only from
  // level 1 on.
  const bool grows = lvl >= 1 && lvl < lastSkillLevel && next && *next != now;
  row.get<TipOnSelect>()->customText = now.GetLocalizedDescription();
  label_skillState_damage->text(number(float(now), "F1") +
                                (grows ? arrow + number(float(*next), "F1") : ""));

  Types main = now.GetMainDamageType();
  // Plain damage may have no type. The skill's own type is tried next, and then that of the next
  // level.
  if (main == Types::_none) main = skill.skillLvls.mainDamageType;
  if (main == Types::_none && next) main = next->GetMainDamageType();
  const auto& icons = engine::resources::find<SkillsDataBase>("SkillsDB")->dmgTypeIcons;
  const Types second = now.GetMainDamageType(main);
  if (main != Types::_none) img_skillState_damage_1->picture = icons.at(main);
  if (second != Types::_none) img_skillState_damage_2->picture = icons.at(second);
  // With a single type, the second icon and the frame around the first are hidden.
  img_skillState_damage_1->object().parent()->get<engine::Image>()->setEnabled(second !=
                                                                               Types::_none);
  img_skillState_damage_2->object().parent()->setActive(second != Types::_none);
}

void CharSkillDetails::drawCharges(int lvl, bool& powerAttack) {
  int drawn = 0;
  for (const SkillLvl& block : skillHolder->skill->skillCharges) {
    if (!isDescribed(block, lvl)) continue;
    // Counts only the charges open at this level. The first has no prefix, the second gets "II"
    // and later ones "III", so the number is the place among the open charges, not in the list.
    const std::string prefix = ++drawn == 1 ? ""
                                            : "<color=yellow>[" + term("ChargeLvl") + " (" +
                                                  (drawn == 2 ? "II)]</color> " : "III)]</color> ");
    for (const Injector& injector : block.damageInjectors) {
      powerAttack |= isPowerAttack(injector);
      if (isPowerAttack(injector) || !hasLine(injector)) continue;
      // An effect is announced one level before it starts: one from level 3 already has its line
      // at level 2.
      if (lvl + 1 >= injector.GetMinLvl())
        addLine()
            .SetValue(injector, ifNew(injector, lvl), lvl, false, false)
            .AddTitle(prefix, true);
      // Follow-up effects have their own first level, so they are checked even if the effect
      // itself has no line yet.
      drawOnActivate(injector, lvl);
    }
  }
}

void CharSkillDetails::drawOnActivate(const Injector& injector, int lvl) {
  for (const Injector& follower : injector.onActivate)
    if (follower.showDescriptionLine && lvl + 1 >= follower.GetMinLvl())
      addLine().SetValue(follower, ifNew(follower, lvl), lvl, false, false).SetAsOnActive();
}

void CharSkillDetails::DrawSkillLvl(const SkillLvl& skillLvl, int lvl, bool& powerAttack,
                                    int summonLvl) {
  // A block that isn't open at this level draws nothing, not even a preview of the next level.
  if (!isDescribed(skillLvl, lvl)) return;
  const auto& all = skillLvl.damageInjectors;
  for (auto injector = all.begin(); injector != all.end(); ++injector) {
    if (!hasLine(*injector)) continue;
    powerAttack |= isPowerAttack(*injector);
    if (isPowerAttack(*injector)) continue;

    // If an effect ends at this level and another replaces it, both share a line.
    const auto following = std::next(injector);
    // Say one effect covers levels 1 to 2 and an equal one 3 to 5. At level 2 the first ends and
    // the second is new, so the line shows the first as now and the second as next. The test for
    // the end of the list must come before `following` is read.
    const bool handsOver = injector->GetMaxLvl() == lvl && following != all.end() &&
                           following->CheckEquals(*injector) && ifNew(*following, lvl);
    // An effect for levels 3 to 5 has a line from level 2, as a preview, up to level 5.
    if (lvl + 1 >= injector->GetMinLvl() && injector->GetMaxLvl() >= lvl) {
      auto& line = addLine().SetValue(*injector, handsOver ? &*following : ifNew(*injector, lvl),
                                      lvl, false, false);
      // Only lines with creature cards are affected. Inactive cards are included, so that they are
      // right once they are shown.
      if (summonLvl >= 1)
        for (const auto& card : line.effectsRoot->getAllInChildren<CreaturePreview_Simple>(
                 engine::SceneObject::Inactive::Include))
          card->SetLvl(summonLvl, healthOfSummons(skillLvl));
    }
    drawOnActivate(*injector, lvl);
    // The replacement is already part of this line. Without this step it would get a second line,
    // because it also passes the level test above.
    if (handsOver) ++injector;
  }
}
