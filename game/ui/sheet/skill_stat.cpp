/*
 * Fills one line about a skill's effect: a title, the value now and at the next level, and rows
 * for buffs, debuffs or creatures below. Both SetValue overloads here first reset the line, then
 * turn the state or long press into a title, and put the numbers either into that title or into
 * two columns. The helpers that choose the title may also add rows or switch on a tooltip, so they
 * must run after the reset. The preview functions and the word helpers also serve the overload for
 * injectors. AddTitle and SetAsOnActive edit the finished label, so they come last.
 */
#include "game/ui/sheet/skill_stat.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/layout.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/combat/creature/creature.h"
#include "game/combat/creature/regeneration.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/nouns.h"
#include "game/skills/effects/movement.h"
#include "game/skills/effects/spawn.h"
#include "game/skills/effects/state.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/rows/creature_card.h"
#include "game/ui/rows/item_effect_container.h"
#include "game/ui/sheet/skill_text.h"

COMPONENT(CraftingForgeUI_SkillStat, newStatIcon, arrowUpperIcon, effectsRoot, effectTemplate,
          creatureTemplate, nextBottomArrowTemplate)

using engine::coloured;
using engine::Ref;
using engine::texts::lower;
using engine::texts::number;
using engine::texts::translate;
using skill_text::term;
using Line = CraftingForgeUI_SkillStat;
using Perks = PerkEffectTypes;
using States = SkillState::StateTypes;

namespace {

constexpr engine::Colour newLineColour{0.4f, 0.3f, 0.1f, 0.2f};
constexpr float onActiveIndent = 30;
const std::string arrow = Line::richTag_arrow_right;

// --- Rows below the text ---

template <class Row>
Row& addRow(Line& line, const Ref<engine::SceneObject>& model) {
  // ClearEffectsRootChildren switches the root off, so the first row has to switch it on again or
  // it would stay hidden.
  line.effectsRoot->setActive(true);
  return *engine::spawn(model, line.effectsRoot)->get<Row>();
}

// Returns a copy with this value, or the effect itself if the value is not above 0.
template <class Effect>
Ref<Effect> withValue(const Ref<Effect>& effect, float value) {
  // The effect can be shared with the skill's data, so a value is only written into a clone.
  // Without a value of its own, the row shows the effect as it is.
  if (value <= 0) return effect;
  const Ref<Effect> copy = engine::clone(effect);
  copy->value(value);
  return copy;
}

// A value of 0 or less leaves the buff's own value in the row, through withValue.
ItemEffectContainer& addBuffRow(Line& line, const Ref<Buff>& buff, float value) {
  auto& row = addRow<ItemEffectContainer>(line, line.effectTemplate);
  row.Initialize(withValue(buff, value), 1, true, false, 1);
  return row;
}

// Returns false if the debuff only comes at a later level.
bool addDebuffRow(Line& line, const Line::Injector& injector, std::size_t index, int lvl) {
  const std::size_t count = injector.addDebuffsToTarget.size();
  const Ref<Debuff>& debuff = injector.addDebuffsToTarget[index];
  // The injector's result can only belong to a single debuff. With several, both values stay 0, so
  // each row keeps its debuff's own value unless debuffValuesAlt supplies one below.
  float now = count == 1 ? injector.GetResult(lvl) : 0;
  float next = count == 1 ? injector.GetResult(lvl + 1) : 0;
  bool isNew = false;
  // The alternative values are used only if there is one for each debuff, since they share the
  // index. At level 2, a value starting at level 3 gives a row tagged as new, while one starting
  // at level 4 gives no row.
  if (injector.debuffValuesAlt.size() >= count) {
    const InjectorValue& own = injector.debuffValuesAlt[index];
    isNew = own.lvlsInterval.x == lvl + 1 && lvl >= 1;
    if (own.lvlsInterval.x > lvl && !isNew) return false;
    now = own.Get(lvl);
    next = own.Get(lvl + 1);
  }
  auto& row = addRow<ItemEffectContainer>(line, line.effectTemplate);
  row.Initialize(withValue(debuff, now), true, false);
  // The row is already filled with the present value. Only a rise replaces it with a comparison,
  // such as 4, an arrow and a yellow 5.
  if (lvl < lastSkillLevel && next > now)
    row.CustomDescriptionValue(debuff, number(now) + coloured("yellow", arrow + number(next)), "");
  if (count > 1) {
    // With several debuffs the title of the line cannot name one duration, so each row carries its
    // own. A missing or zero entry in debuffTimeAlt falls back to the debuff's time.
    const float own =
        index < injector.debuffTimeAlt.size() ? injector.debuffTimeAlt[index].Get(lvl) : 0;
    row.AddTitleText(" (" + number(own != 0 ? own : debuff->time()) + " " +
                         translate("UI/Words/SecondsShort") + ")",
                     true);
  }
  if (isNew) row.AddTitleText(Line::NextLvlTag(), false);
  return true;
}

// Returns null if there is no prefab or it has no Creature, and CreateSummonPreview then leaves
// out the card.
Ref<Creature> summonedBy(const Line::Injector& injector) {
  const auto model = injector.spawnObjData.GetPrefab();
  return model ? model->get<Creature>() : nullptr;
}

// --- States ---

struct StateText {
  std::string title;
  // In columns, the numbers stand beside the title. Otherwise they replace {VALUE} within it, and
  // then `plus`, `offset` and `factor` have no effect, because SetValue applies them only to
  // columns.
  bool inColumns = true, plus = true;
  std::string unit = "%";
  float offset = 0, factor = 1;  // shown value: (value + `offset`) * `factor`
};

// The three armour types of an effect share the term of the physical one, given by `namedLike`,
// and differ only in the word put in for {TYPE}. The physical entries carry ArmorTypes::None.
constexpr struct {
  Perks effect, namedLike;
  c::ArmorTypes armour;
  const char* tip;
} armourEffects[] = {
    {Perks::stats_DefPhys_IgnoreDmgPercent, Perks::stats_DefPhys_IgnoreDmgPercent,
     c::ArmorTypes::None, "Tips/OnSelect/ArmorTypes/PhysicalMain"},
    {Perks::stats_DefMagic_IgnoreDmgPercent, Perks::stats_DefPhys_IgnoreDmgPercent,
     c::ArmorTypes::Magic, "Tips/OnSelect/ArmorTypes/Magic"},
    {Perks::stats_DefElem_IgnoreDmgPercent, Perks::stats_DefPhys_IgnoreDmgPercent,
     c::ArmorTypes::Elemental, "Tips/OnSelect/ArmorTypes/Elemental"},
    {Perks::stats_blockShieldPhysDmg, Perks::stats_blockShieldPhysDmg, c::ArmorTypes::None,
     "Tips/OnSelect/ArmorTypes/PhysicalMain"},
    {Perks::stats_blockShieldMagicDmg, Perks::stats_blockShieldPhysDmg, c::ArmorTypes::Magic,
     "Tips/OnSelect/ArmorTypes/Magic"},
    {Perks::stats_blockShieldElemDmg, Perks::stats_blockShieldPhysDmg, c::ArmorTypes::Elemental,
     "Tips/OnSelect/ArmorTypes/Elemental"},
};

StateText describeCustom(Line& line, Perks effect) {
  const auto title = [](Perks named) {
    return term("Custom/" + std::string(engine::enumName(named)));
  };
  // The table is searched before the switch, and a match also switches on the tooltip of its
  // armour type. This relies on the line having been reset already.
  for (const auto& entry : armourEffects) {
    if (entry.effect != effect) continue;
    line.ActivateTextTip(entry.tip);
    return {
        .title = replaceAll(title(entry.namedLike), "{TYPE}", Line::ArmorTypeText(entry.armour)),
        .plus = false};
  }
  switch (effect) {
    case Perks::stats_MirrorDamage:
    case Perks::stats_getDamageReduceMP:
      return {.title = title(effect), .plus = false};
    case Perks::stats_blockShieldMaxPrice:
      return {.title = title(effect), .inColumns = false, .unit = ""};
    case Perks::stats_blockShieldPriceReducePercent:
      return {.title = title(effect), .inColumns = false};
    case Perks::skills_dmgPercentIfHide:
      return {.title = title(effect)};
    default:
      // An effect without wording appears as its enum name in red, with the default percent
      // columns.
      return {.title = coloured("red", engine::enumName(effect))};
  }
}

// These buffs are fully described by a sentence, so they get neither a row nor a duration. State
// and buff type must both match; the same buff in another state takes the general path of
// describeBuff.
constexpr struct {
  States state;
  BuffTypes buff;
  const char* term;
} buffsInWords[] = {
    {States::BuffOnEnter, BuffTypes::DamageMirror, "Special/blockBuff_main"},
    {States::BuffOnEnter, BuffTypes::UndeadStunOnAttack, "Special/blockBuff_undead"},
    {States::BuffOnEnter, BuffTypes::DamageMirrorExpl, "Special/blockBuff_mainMax"},
    {States::BuffOnEnter, BuffTypes::ShieldOnBlock_AddDmg, "Special/blockBuff_addDmg"},
    {States::BuffWhileActive, BuffTypes::ShieldGetDamage_CounterAddDmg, "Special/blockBuff_pain"},
    {States::BuffWhileActive, BuffTypes::ShieldGetDamage_CounterAddDmgAndExpl,
     "Special/blockBuff_painExpl"},
};

StateText describeBuff(Line& line, const SkillState& state, skill_text::Growth& growth) {
  const Ref<Buff> buff = state.selfEffect;
  for (const auto& entry : buffsInWords)
    if (entry.state == state.stateType && entry.buff == buff->buffType)
      return {.title = term(entry.term), .inColumns = false};
  const bool isTimed = state.stateType == States::BuffOnEnter;
  // A result time of 0 means that the skill sets none, so the buff's own time is shown. With 0
  // now, 0 next and a buff of 5 seconds, the text is just 5.
  const float now = state.GetResultTime(growth.lvl), next = state.GetResultTime(growth.lvl + 1);
  const std::string time =
      growth.text({number(now != 0 ? now : buff->time()), number(next), next > now});
  // A buff given on entering shows its strength in a row, so the title needs only the time. For
  // the other state there is no row, and SetValue writes the value into the columns.
  if (isTimed) {
    engine::log::info("skillState.GetBuff.buffType DEFAULT");
    addBuffRow(line, buff, state.GetResult(growth.lvl));
  }
  return {.title = replaceAll(term("stateBuffOnEnter"), "{TIME}", time), .inColumns = !isTimed};
}

// `growth` is passed by reference because a duration that rises within the title must also light
// the line's upper arrow, even if the value itself stays the same.
StateText describe(Line& line, const SkillState& state, skill_text::Growth& growth) {
  switch (state.stateType) {
    case States::NONE:
      return {.title = state.customLocalization.text(), .inColumns = false};
    case States::HpRegenMod:
      // The stored value is a percentage of the normal rate, so 120 is shown as +20% and 80 as
      // -20%.
      return {.title = term("stateHpRegMod"), .offset = -100};
    case States::StRegenMod:
      return {.title = term("stateStRegMod"), .offset = -100};
    case States::MovementSpeed:
      return {.title = term("stateMoveSpd"), .offset = -100};
    case States::FightSpeed:
      return {.title = term("stateFightSpd")};
    case States::BuffOnEnter:
    case States::BuffWhileActive:
      return describeBuff(line, state, growth);
    case States::CustomEffectWhileActive:
      return describeCustom(line, state.customEffect);
    case States::HP_reg_value:
      // The factor is the conversion of a single unit, so the column can scale any value by
      // multiplying.
      return {.title = term("stateHpRegMod"),
              .unit = skill_text::perSecond(),
              .factor = healthPerSecond(1)};
    default:
      return {.title = line.statTitle->text()};
  }
}

// --- Long presses ---

std::string describe(const SkillEffectCustomLongPress& effect, int lvl) {
  // Of these effects, only the return point has a number that grows with the level. An effect of
  // another type yields an empty text, which leaves just the long press tag in the title.
  if (const auto* point = dynamic_cast<const SE_LongPress_CreateReturnPoint*>(&effect)) {
    const float now = point->effectTimer.Get(lvl), next = point->effectTimer.Get(lvl + 1);
    return replaceAll(
        term("Special/long_teleport"), "{TIME}",
        lvl < lastSkillLevel && now < next
            ? coloured("white", number(now)) + " " + arrow + " " + coloured("yellow", number(next))
            : coloured("yellow", number(now)));
  }
  if (dynamic_cast<const SE_SpawnCreature*>(&effect)) return term("Special/long_exile");
  if (dynamic_cast<const SE_Control*>(&effect)) return term("Special/long_control");
  if (dynamic_cast<const SE_SpawnSpecialZone*>(&effect)) return term("Special/long_removeSeal");
  return "";
}

}  // namespace

// --- Filling ---

void Line::SetValue(const SkillState& skillState, int lvl) {
  // The reset deletes the rows below the line, so it has to come before describe, which may add
  // new ones.
  InitialReset();
  skill_text::Growth growth{lvl};
  const StateText text = describe(*this, skillState, growth);
  const float now = skillState.GetResult(lvl);
  // At the last level there is nothing to compare with, so next equals now and no arrow appears.
  const float next = lvl < lastSkillLevel ? skillState.GetResult(lvl + 1) : now;
  const bool isNew = skillState.GetMinLvl() == lvl + 1;
  if (text.inColumns) {
    const auto column = [&](float value) {
      // For example, 120 with an offset of -100 and a factor of 1 becomes 20, written as +20%.
      // Zero gets no plus, and a negative value brings its own minus.
      value = (value + text.offset) * text.factor;
      return (text.plus && value > 0 ? "+" : "") + shortNumber(value) + text.unit;
    };
    statTitle->text(text.title + ":");
    // For a new effect or a skill not yet learnt, the present value means nothing, so the
    // comparison is off and only the next column is shown.
    showColumns(column(now), column(next), next != now, !isNew && lvl != 0);
  } else {
    statTitle->text(replaceAll(text.title, "{VALUE}", growth.rising(now, next, text.unit)));
    hideColumns();
  }
  if (skillState.customIcon) statIcon->picture = skillState.customIcon;
  newStatIcon->setActive(isNew);
  // The tag is put before the present title, so the title must be complete by now.
  if (isNew) markAsNew();
  // Either kind of writing can show a rise: a sentence sets showsNext, columns activate nextArrow.
  // Both are settled only after the branches above.
  arrowUpperIcon->setActive(growth.showsNext || nextArrow->isActive());
}

void Line::SetValue(const SkillEffectCustomLongPress& longPress, int lvl) {
  InitialReset();
  if (longPress.previewEffectIcon) statIcon->picture = longPress.previewEffectIcon;
  // The "]:" in this title matters, since SetAsOnActive looks for it to find the end of the tag.
  statTitle->text("<color=yellow>[" + term("LongPress") + "]:</color> " + describe(longPress, lvl));
  hideColumns();
  arrowUpperIcon->setActive(false);
}

// Lines are reused, so everything from the last use is removed.
void Line::InitialReset() {
  ClearEffectsRootChildren();
  newStatIcon->setActive(false);
  // Makes the background transparent again, which undoes the tint of markAsNew.
  get<engine::Image>()->colour = {0, 0, 0, 0};
}

void Line::ClearEffectsRootChildren() {
  if (!effectsRoot) return;
  engine::destroyChildren(*effectsRoot);
  effectsRoot->setActive(false);
}

// If nothing changes, or there is nothing to compare with, only the next value is shown.
void Line::showColumns(const std::string& now, const std::string& next, bool changes,
                       bool compares) {
  // An arrow needs a difference and a present value worth comparing. With 3 and 4 for a learnt
  // skill both columns appear; at level 0 only the 4 does.
  const bool both = changes && compares;
  statValue_prev->text(now);
  statValue_next->text(next);
  statValue_next->colour = changes ? betterValueColour : engine::Colour{1, 1, 1, 1};
  display::show(statValue_prev, both);
  display::show(statValue_next, !next.empty());
  // The arrow's state is also read back by the SetValue functions to decide on arrowUpperIcon, so
  // it must be set on each call.
  nextArrow->setActive(both);
}

// An empty next value hides its column, and without a comparison the previous column and the arrow
// go too.
void Line::hideColumns() { showColumns("", "", false, false); }

void Line::markAsNew() {
  AddTitle(NextLvlTag(), true);
  get<engine::Image>()->colour = newLineColour;
}

void Line::AddTitle(const std::string& text, bool before) {
  statTitle->text(before ? text + statTitle->text() : statTitle->text() + text);
}

void Line::SetAsOnActive() {
  std::string title = statTitle->text();
  // With a tag in front, the words go inside it, between "]" and ":", so the line keeps a single
  // tag. Without one, they become a yellow tag of their own.
  if (const auto tagEnd = title.find("]:"); tagEnd != title.npos)
    title.insert(tagEnd + 1, " " + term("OnActivate"));
  else
    title = "<color=yellow>" + term("OnActivate") + ":</color> " + title;
  statTitle->text(title);
  get<engine::LayoutGroup>()->left += onActiveIndent;
}

void Line::ActivateTextTip(const std::string& mTerm) {
  // The label must catch the pointer for its tooltip to react. The label's object needs a
  // TipOnSelect, and a later call replaces the term of an earlier one.
  statTitle->catchesPointer = true;
  const auto tip = statTitle->get<TipOnSelect>();
  tip->Active = true;
  tip->textLocalized = {mTerm};
}

// --- Rows ---

void Line::CreateEffectPreview(const Injector& injector, int lvl, int& effectsCounter,
                               const std::string& timeSelfBuff) {
  if (injector.injectType != Injector::InjectTypes::AddBuffSelf) {
    // addDebuffRow returns whether it made a row, and this counts as 1 or 0. The caller uses the
    // count to decide whether a colon ends the title.
    for (std::size_t i = 0; i < injector.addDebuffsToTarget.size(); ++i)
      effectsCounter += addDebuffRow(*this, injector, i, lvl);
    return;
  }
  const float now = injector.GetResult(lvl), next = injector.GetResult(lvl + 1);
  auto& row = addBuffRow(*this, injector.addBuffSelf, now);
  // The shown number may differ from the raw value, so it is asked from a copy of the buff that
  // holds this value.
  const auto shown = [&](float value) {
    return number(withValue(injector.addBuffSelf, value)->shownValue());
  };
  // Only a learnt skill below the last level whose value changes gets a comparison. The buff's
  // description is then written again with both numbers and the given time; otherwise the text
  // from Initialize stays.
  if (now > 0 && lvl >= 1 && lvl < lastSkillLevel && next != now)
    row.label_Descr->text(engine::texts::format(
        injector.addBuffSelf->GetDescription(),
        {coloured("yellow", shown(now) + " " + arrow + " " + shown(next)), timeSelfBuff}));
  ++effectsCounter;
}

void Line::CreateSummonPreview(const Injector& injector, const Injector* nextInjector, int /*lvl*/,
                               int& effectsCounter) {
  const Ref<Creature> now = summonedBy(injector);
  if (!now) return;
  addRow<CreaturePreview_Simple>(*this, creatureTemplate).Initialize(now, true);
  ++effectsCounter;

  if (!nextInjector || nextInjector->injectSummon != Injector::InjectSummonTypes::SummonCreature)
    return;
  const Ref<Creature> next = summonedBy(*nextInjector);
  // A successor that summons the same creature would only repeat the card, so it is left out.
  if (!next || next == now) return;
  // The arrow is spawned between the two cards because rows are added to the same parent in order.
  engine::spawn(nextBottomArrowTemplate, effectsRoot);
  auto& card = addRow<CreaturePreview_Simple>(*this, creatureTemplate);
  card.Initialize(next, true);
  card.AddToTitle(NextLvlTag(), true);
  // Health and damage are compared separately, so a stronger creature can get both marks, one of
  // them or none.
  if (next->HP_max() > now->HP_max()) card.SetUpgraded(true);
  if (float(next->Damage()) > float(now->Damage())) card.SetUpgraded(false);
  ++effectsCounter;
}

// --- Words ---

std::string Line::NextLvlTag() {
  // SetAsOnActive depends on the "]:" in this tag.
  return "<color=yellow>[" + translate("UI/Words/NextLevel") + "]:</color> ";
}

std::string Line::DamageTypeText(c::DamageTypes damageType) {
  // The damage type is the index, so the colours must stay in the order of c::DamageTypes. A value
  // past the end gives an empty text, and so does a negative one, which turns into a huge index.
  constexpr const char* colours[] = {"white",   "white", "white",   "#9B34FF", "#FFFF8D",
                                     "#28C878", "red",   "#B4FFFF", "#349AFF"};
  if (std::size_t(damageType) >= std::size(colours)) return "";
  return coloured(
      colours[std::size_t(damageType)],
      nounInside(translate("Items/DamageTypes/" + std::string(engine::enumName(damageType)))));
}

std::string Line::ArmorTypeText(c::ArmorTypes armorTypes) {
  // These entries are likewise indexed by the enum's value and must follow the order of
  // c::ArmorTypes.
  constexpr struct {
    const char *colour, *term;
  } types[] = {
      {"white", "Items/ArmorTypes/PhysMain_short"},   {"white", "Items/ArmorTypes/PhysLight_short"},
      {"white", "Items/ArmorTypes/PhysMedium_short"}, {"white", "Items/ArmorTypes/PhysHeavy_short"},
      {"#9B34FF", "Items/ArmorTypes/Magic_short"},    {"red", "Items/ArmorTypes/Elemental_short"}};
  if (std::size_t(armorTypes) >= std::size(types)) return "";
  const auto& type = types[std::size_t(armorTypes)];
  return coloured(type.colour, nounInside(translate(type.term)));
}
