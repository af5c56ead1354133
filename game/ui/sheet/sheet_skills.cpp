// CharacterStatsManager: skills, perks and effects.
#include "engine/core/log.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/layout.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/foundation/variable.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/rows/creature_card.h"
#include "game/ui/rows/item_effect_container.h"
#include "game/ui/sheet/perk_widgets.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_lines.h"
#include "game/ui/sheet/skill_panel.h"
#include "game/ui/sheet/skill_stat.h"

using engine::as;
using engine::Ref;
using engine::texts::number;
using Sheet = CharacterStatsManager;

namespace {

constexpr SkillType slots[] = {SkillType::SpeedAttack, SkillType::StrengthSkill,
                               SkillType::SpecialSkill};
constexpr int firstPerkSlots = 4, mostAddedPerkSlots = 4;

PlayerController& playerOf(const Ref<Character>& hero) { return *as<PlayerController>(hero->ctrl); }

bool growsWithAttribute(const SkillHolder& holder) {
  return holder.customLvlStat != CharacterStats::_null;
}

int levelOfChoice(const SkillHolder& choice, const Ref<Character>& hero) {
  if (growsWithAttribute(choice) || !choice.skill->serializedVariable)
    return std::max(choice.GetLvlFull(hero, choice.skill->mainSkillSlot), 1);
  SkillHolder stored = choice;
  stored.LoadSkill();
  return stored.lvl;
}

// --- Rows of effects ---

ItemEffectContainer& addRow(const Sheet& sheet, const Sheet::Part& list) {
  return *engine::spawn(sheet.EffectTemplate, list)->get<ItemEffectContainer>();
}

ItemEffectContainer& addWornRow(const Sheet& sheet) {
  return addRow(sheet, sheet.effectsContainer_equipment);
}

bool hasTitle(const auto& effect) { return effect && !effect->GetTitle().empty(); }

void listBuffs(const Sheet& sheet, const Character& hero) {
  for (const Ref<IEffect>& effect : hero.buffsList) {
    if (!effect || effect->titleLocalized.text().empty()) continue;
    if (const auto buff = as<Buff>(effect))
      addRow(sheet,
             buff->Passive ? sheet.effectsContainer_equipment : sheet.effectsContainer_active)
          .Initialize(buff, 1, false, true, 1);
    else
      addRow(sheet, sheet.effectsContainer_active).Initialize(as<Debuff>(effect), false, true);
  }
}

void listRing(const Sheet& sheet, const SO_ItemRing& ring) {
  for (const auto& effect : ring.RingResultEffects) {
    if (!hasTitle(effect)) continue;
    ItemEffectContainer& row = addWornRow(sheet);
    row.Initialize(Ref<ItemEffect>(effect), levelSuffix(*effect));
    if (effect->effect != ArtifactEffects::RingRainbow_AddSkillLvls)
      row.UpdateBackgroundSprite(effect->customLvl);
  }
}

// Effects that give a buff are listed with the buffs.
void listGear(const Sheet& sheet, const auto& item) {
  if (!item) return;
  for (const auto& effect : item->effects)
    if (hasTitle(effect) && effect->effect != decltype(effect->effect)::_addEffect &&
        !effect->effectBuff)
      addWornRow(sheet).Initialize(Ref<ItemEffect>(effect), true, false, &item->effectsLvl);
}

}  // namespace

// --- Skills ---

std::array<Ref<SkillPreviewInGame>, 3> Sheet::skillLines() const {
  return {charSkillPreview_long_1, charSkillPreview_long_2, charSkillPreview_long_3};
}

int Sheet::highestSkillLevel() const {
  return FileBasedPrefs::GetInt(CharactersBuidings[int(character->charClass)]);
}

void Sheet::UpdateSkills() {
  if (!hasHero()) return;
  for (const SkillType slot : slots) {
    const auto line = skillLines()[std::size_t(slot)];
    if (const auto tip = line->GetStat()->statTitle->get<TipOnSelect>()) tip->Active = false;
    line->Initialize(playerOf(character).GetSkill(slot), character->lvl, highestSkillLevel());
  }
}

// While details are open, the skills become a row of tabs above them.
void Sheet::ShowDetails(SkillHolder* holder) {
  if (!hasHero()) return;
  const SkillHolder* const last = holder ? holder : charSkill_selected->skillHolder;
  const auto slot = SkillType(GetActiveSkillType(last));
  display::show(charSkill_selected, holder);
  selectSkillRoot->setActive(false);
  if (holder) {
    charSkill_selected->Initialize(character, holder, character->lvl, highestSkillLevel());
    // Replacing a skill would lose a level that is not applied yet.
    charSkill_selected->UpdateReplaceSkillBtn(!_canReset &&
                                              playerOf(character).HasReplaceSkills(slot));
  } else {
    charSkill_selected->skillHolder = nullptr;
  }
  using Direction = engine::LayoutGroup::Direction;
  charSkillPreview_long_1->object().parent()->get<engine::LayoutGroup>()->direction =
      holder ? Direction::Horizontal : Direction::Vertical;
  for (const auto& line : skillLines()) {
    line->ReloadOnChangeLineState(!holder, character->lvl, highestSkillLevel());
    line->UpdateSelectedState(line->skillHolder == holder);
  }
  if (last) keepFocusUsable(&skillLines()[std::size_t(slot)]->object());
}

int Sheet::GetActiveSkillType(const SkillHolder* holder) const {
  return holder == charSkillPreview_long_2->skillHolder   ? 1
         : holder == charSkillPreview_long_3->skillHolder ? 2
                                                          : 0;
}

void Sheet::ShowReplaceSkills() {
  display::show(charSkill_selected, false);
  selectSkillRoot->setActive(true);
  engine::destroyChildren(*selectSkillRoot, 1);
  const int type = GetActiveSkillType(charSkill_selected->skillHolder);
  PlayerController& player = playerOf(character);
  const Ref<CharacterSkill> current = player.GetSkill(SkillType(type))->skill;
  std::vector<Ref<SO_Item>> sources;
  const std::vector<SkillHolder> choices = player.GetReplaceSkills(SkillType(type), &sources);
  engine::log::info("Show replace skills for [" + std::string(engine::enumName(SkillType(type))) +
                    "]; available skill: " + std::to_string(choices.size()) +
                    "; (old skill: " + current->Title() + ")");
  for (std::size_t i = 0; i < choices.size(); ++i) {
    const SkillHolder& choice = choices[i];
    const auto entry =
        engine::spawn(selectSkillTemplate, selectSkillRoot)->get<SelectSkill_ListItem>();
    entry->Initialize(choice.skill, levelOfChoice(choice, character), sources[i],
                      [this, choice, type] { ReplaceSkill(choice, type); });
    entry->SetIsSelected(choice.skill == current);
    if (choice.skill == current) engine::selection::set(&entry->object());
  }
}

void Sheet::ReplaceSkill(const SkillHolder& newSkill, int skillType) {
  playerOf(character).ChooseSkill(SkillType(skillType), newSkill.skill);
  refresh();
  ShowDetails(playerOf(character).GetSkill(SkillType(skillType)));
  play(sfx_upgradeSkill);
}

// --- Perks ---

void Sheet::FillPassivesContainer() {
  const auto addPerkRow = [this](const Part& list) {
    return engine::spawn(PassiveSlot_Template, list)->get<UI_PassiveSkill_Inventory>();
  };
  const CharacterPassiveSkills& perks = character->PassiveSkills();
  for (int i = 0; i < std::ssize(perks.PerksToSave()); ++i)
    addPerkRow(passivesContainer_other)->InitializePermanentBonus(character, i);

  const int owned = int(perks.skills().size());
  const int places = firstPerkSlots +
                     std::clamp(FileBasedPrefs::GetInt(keys::bld_perkSlots), 0, mostAddedPerkSlots);
  for (int i = 0; i < std::max(places, owned); ++i) {
    const auto perk = i < owned ? perks.skills()[std::size_t(i)] : nullptr;
    if (!perk || perk->IsPassiveSkill())
      addPerkRow(passivesContainer_main)->Initialize(character, i);
    else if (perk->perkType == PassiveSkill::PerkTypes::Synergy)
      addPerkRow(passivesContainer_other)->Initialize(character, i);
  }
  txt_valorLvl->text(number(character->ClearCounterProgress()) + " " +
                     engine::texts::translate("UI/Words/ofCount") + " " +
                     number(character->ClearCounterNextPerk()));
}

void Sheet::ResetPassivesContainer() {
  engine::destroyChildren(*passivesContainer_main);
  engine::destroyChildren(*passivesContainer_other);
}

// --- Effects ---

void Sheet::FillEffectsContainer() {
  const Character& hero = *character;
  for (int place = worn::Ring1; place >= worn::Art3; --place)
    if (const auto item = worn::at(hero, place))
      for (const auto& curse : item->curseEffects)
        if (hasTitle(curse)) addWornRow(*this).Initialize(curse, " (" + item->InGameTitle() + ")");
  listBuffs(*this, hero);
  for (const auto& ring : {hero.Ring1, hero.Ring2})
    if (ring) listRing(*this, *ring);
  for (const auto& artifact : {hero.Art1, hero.Art2, hero.Art3}) {
    if (!artifact) continue;
    for (const auto& effect : artifact->ArtEffects)
      if (hasTitle(effect))
        addWornRow(*this).Initialize(Ref<ItemEffect>(effect), true, false, nullptr);
  }
  listGear(*this, hero.Head);
  listGear(*this, hero.Body);
  listGear(*this, hero.Weapon);
  listGear(*this, hero.Shield);
  listGear(*this, hero.ShieldWeapon);
}

void Sheet::ResetEffectsContainer() {
  engine::destroyChildren(*effectsContainer_equipment);
  engine::destroyChildren(*effectsContainer_active);
}

// --- Companions ---

static std::vector<Ref<Creature>> livingCompanions(const PlayerController& player) {
  std::vector<Ref<Creature>> all;
  const auto add = [&](const Ref<engine::SceneObject>& object) {
    const auto creature = object ? object->get<Creature>() : nullptr;
    if (creature && creature->alive && !contains(all, creature)) all.push_back(creature);
  };
  for (const auto* list : {&player.Pets, &player.SpawnedMobs})
    for (const auto& object : *list) add(object);
  if (player.controlledMob) add(&player.controlledMob->object());
  return all;
}

void Sheet::ListCompanions() {
  engine::destroyChildren(*companionsContainer);
  for (const Ref<Creature>& companion : livingCompanions(playerOf(character))) {
    auto& card =
        *engine::spawn(companionTemplate, companionsContainer)->get<CreaturePreview_Simple>();
    card.Initialize(companion, false);
    card.AddToTitle(" <color=#9A93A8>" + engine::texts::translate("UI/Words/LvlShort") + " " +
                        number(std::max(companion->lvl, 1)) + "</color>",
                    false);
  }
}
