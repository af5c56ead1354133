/*
 * Fills one row with an icon, a title and a description for an item's effect, a curse, buff,
 * debuff, skill, creature or behaviour. Each Initialize overload collects the texts of its kind
 * and writes them mostly through small helpers that skip missing labels. Effects of rings and
 * artifacts can take a path of their own, as their numbers may depend on a level. The overloads
 * for effects and curses also remember the effect, which Btn_RemoveEffect later hands to the
 * forge. Methods that add text extend what is already there, so they come after Initialize.
 */
#include "game/ui/rows/item_effect_container.h"

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/people/pet_skills.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/nouns.h"
#include "game/heroes/perks/perk_card.h"
#include "game/input/player_input_manager.h"
#include "game/items/item_effect.h"
#include "game/monsters/behaviour_db.h"
#include "game/skills/character_skill.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/kit/tooltip.h"

COMPONENT(ItemEffectContainer, Icon, label_Title, label_Descr, removeEffectButton,
          altParentImage_skillPreview, customQualitySprites, Btn_RemoveEffect)

using engine::as;
using engine::Ref;
using engine::texts::format;
using engine::texts::number;
using engine::texts::translate;
using engine::texts::upper;
using Row = ItemEffectContainer;

namespace {

constexpr engine::Colour curseRed{1, 0, 0, 1};

// Rows may lack a label or the icon; writing to a missing one does nothing.
void write(const Ref<engine::Label>& label, std::string text) {
  if (label) label->text(std::move(text));
}

void drawIcon(Row& row, const Ref<engine::Picture>& picture) {
  if (row.Icon) row.Icon->picture = picture;
}

void fill(Row& row, const Ref<engine::Picture>& icon, std::string title, std::string description) {
  drawIcon(row, icon);
  write(row.label_Title, std::move(title));
  write(row.label_Descr, std::move(description));
}

// The frame is the image on the icon's parent, so a row without an icon has no frame either.
Ref<engine::Image> frameOf(const Row& row) {
  return row.Icon ? row.Icon->object().parent()->get<engine::Image>() : nullptr;
}

void enlarge(Row& row, float height) { row.get<engine::RectTransform>()->size = {200, height}; }

// --- Effects of items ---

void addTooltip(engine::Image& icon, const ItemEffect& effect) {
  auto& tip = icon.object().add<TipOnSelect>();
  tip.textLocalized = effect.titleLocalized;
  tip.customOffset.y = 50;
  tip.left = true;
  icon.catchesPointer = true;
}

const ItemEffectArtifact::ItemEffectLvl* valuesOf(const ItemEffectArtifact& effect) {
  // A negative level turns into a huge index and fails the check, just like one past the end. The
  // returned pointer leads into the effect's own list, so it must not outlive it.
  const auto level = std::size_t(effect.customLvl);
  return level < effect.customLvls.size() ? &effect.customLvls[level] : nullptr;
}

std::string describe(const ItemEffect& effect, const std::string& text) {
  const auto* artifact = dynamic_cast<const ItemEffectArtifact*>(&effect);
  // Ordinary effects have a single number, which fills {0}.
  if (!artifact) return format(text, {effect.GetCustomValue(0)});
  const auto* values = valuesOf(*artifact);
  // Without level values only the base value is shown. Effects with `decimalValues` store tenths,
  // so 25 is shown as 2.5.
  if (!values)
    return format(text, {float(artifact->value) / (artifact->decimalValues ? 10.f : 1.f)});
  // {0} is the base value, and {1} to {3} are the values of the current level.
  return format(text, {artifact->value, values->value1, values->value2, values->value3});
}

void describePlainly(Row& row, const Ref<ItemEffect>& effect, bool withNote) {
  const auto buff = effect->effectBuff;
  // The small grey note is added only if the caller wants it and the effect has a buff; otherwise
  // this gives an empty text.
  const auto note = [&](const char* term) -> std::string {
    return withNote && buff ? "\n<color=GREY><size=16>" + translate(term) + "</size></color>" : "";
  };
  // The buff's icon and text replace those of the effect here. The return keeps the lines below
  // from overwriting them.
  if (effect->UseEffectDescription && buff) {
    const std::string text = replaceAll(buff->GetDescription(), "{1}", "{0}");
    drawIcon(row, buff->icon());
    write(row.label_Descr,
          format(text + note("Items/Descriptions/effectNotFound"), {buff->shownValue()}));
    return;
  }
  drawIcon(row, effect->Icon);
  write(row.label_Descr, describe(*effect, effect->descriptionLocalized.text() +
                                               note("Items/Descriptions/effectsNotStack")));
}

// Compares titles, as the item may have a copy of the effect. Returns -1 if it has no level.
int levelOf(const ItemEffect& effect, const Row::Levels& levels) {
  // Levels count from 0, which is why -1 can stand for "not found".
  for (const auto [other, level] : levels)
    if (other && other->titleLocalized == effect.titleLocalized) return level;
  return -1;
}

// --- Effects of rings and artifacts ---

float addedLevels(const ItemEffectArt_RingSkill& ring) {
  // A ring without level values adds 0 levels.
  const auto* values = valuesOf(ring);
  return values ? values->value1 : 0;
}

void describeSlotLevels(Row& row, const ItemEffectArt_RingSkill& ring) {
  // `skillSlot` is used as an index into this list, so the order has to match its values.
  constexpr const char* slots[] = {"Characters/SkillTypes/MainSpd", "Characters/SkillTypes/Power",
                                   "Characters/SkillTypes/Special"};
  std::string text = ring.descriptionLocalized.text();
  // For a slot outside the list, {TYPE} stays in the text as it is.
  if (const auto slot = std::size_t(ring.skillSlot); slot < std::size(slots))
    text =
        replaceAll(text, "{TYPE}", engine::coloured("yellow", nounInside(translate(slots[slot]))));
  // The label isn't checked, because Initialize returns before this if the row has no description.
  row.label_Descr->text(format(text, {addedLevels(ring)}));
}

void frameSkill(Row& row, const Ref<CharacterSkill>& skill) {
  const auto frame = frameOf(row);
  if (!frame) return;
  // Rows with an alternative frame picture also need a different size and position for it. The
  // others keep their frame and only get the colour of the skill's class.
  if (row.altParentImage_skillPreview) {
    frame->picture = row.altParentImage_skillPreview;
    engine::RectTransform& rect = *frame->get<engine::RectTransform>();
    rect.size = {110, 110};
    rect.anchored += {-15, 15};
  }
  const auto input = PlayerInputManager::Instance;
  if (!input || !skill) return;
  // A class without a colour leaves the frame as it was. The alpha is set to 1, so the frame is
  // opaque whatever the class colour's own alpha is.
  if (const engine::Colour* colour = input->classColour(skill->mainClass))
    frame->colour = colour->withAlpha(1);
}

void describeSkillLevels(Row& row, const ItemEffectArt_RingSkill& ring, const std::string& suffix) {
  if (const auto skill = ring.resultSkill) {
    const std::string text = replaceAll(ring.descriptionLocalized.text(), "{TITLE}",
                                        engine::coloured("yellow", upper(skill->Title())));
    // Replaces the title that Initialize has just written with the skill's name, so the suffix has
    // to be added again.
    fill(row, skill->Icon(), skill->Title() + suffix, format(text, {addedLevels(ring)}));
  } else {
    fill(row, ring.Icon, "<Unknown Skill>", "--- ??? ---");
  }
  frameSkill(row, ring.resultSkill);
}

void describeArtifact(Row& row, const ItemEffectArtifact& effect) {
  const std::string text = effect.descriptionLocalized.text();
  // With level values the text is formatted here; without them the effect builds its own
  // description. If there is no text at all, the label keeps its content and only a log entry is
  // written.
  if (valuesOf(effect))
    row.label_Descr->text(describe(effect, text));
  else if (!text.empty())
    row.label_Descr->text(effect.GetDescription(0));
  else
    engine::log::info("<color=orange>Effect [" + (effect.name.empty() ? "NULL" : effect.name) +
                      "] description is empty!</color>");
}

// --- Time left ---

std::string timeSuffix(const std::string& time) {
  return " " + engine::coloured("yellow", "[" + time + "]");
}

std::string inSeconds(const std::string& amount) {
  return amount + " " + translate("UI/Words/SecondsShort");
}

std::string buffTime(float seconds) {
  // Below 100 seconds the time has one decimal. Longer times are cut to whole seconds and split:
  // 125.7 becomes 125, shown as 2 minutes and 5 seconds, while 180 is shown as 3 minutes without
  // seconds.
  if (seconds < 100) return timeSuffix(inSeconds(number(seconds, "F1")));
  const int whole = engine::toIntFloor(seconds);
  std::string time = std::to_string(whole / 60) + " " + translate("UI/Words/MinutesShort");
  if (whole % 60 > 0) time += " " + inSeconds(std::to_string(whole % 60));
  return timeSuffix(time);
}

// `key` is the name of the enum value, from which both texts are looked up.
void showBehaviour(Row& row, const std::string& key, const AIBehaviorData& data) {
  fill(row, data.icon, AIBehaviorData::Title(key).text(), AIBehaviorData::Description(key).text());
}

}  // namespace

std::string levelSuffix(const ItemEffectArtifact& effect) {
  return effect.customLvls.empty() ? "" : " (" + effect.GetLvlString() + ")";
}

void Row::Initialize(Ref<ItemEffect> effect, bool multipleEffect, bool showTooltip,
                     const Levels* effectsLvl) {
  write(label_Title, effect->GetTitle());
  if (effect->bigDescription && label_Descr) enlarge(*this, 150);
  if (showTooltip && Icon) addTooltip(*Icon, *effect);
  // InitializeEmpty may have switched the icon off when the row was used before.
  if (Icon) Icon->setEnabled(true);
  // A row that stands for several effects leaves out the grey note.
  describePlainly(*this, effect, !multipleEffect);
  // Has to follow describePlainly, as it replaces the description with that of the level. Level 2
  // is the third one, so the title gets the numeral for 3, while the description and the frame use
  // 2 itself.
  if (const int level = effectsLvl ? levelOf(*effect, *effectsLvl) : -1; level >= 0) {
    AddTitleText(" (" + PassiveSkillCard::GetRomanNumerals(level + 1) + ")", true);
    write(label_Descr, effect->GetDescription(level));
    UpdateBackgroundSprite(level);
  }
  // Comes after describePlainly, which has drawn the ring's own icon. A ring tied to a skill shows
  // that skill's icon instead.
  if (const auto ring = as<ItemEffectArt_RingSkill>(effect); ring && ring->resultSkill)
    drawIcon(*this, ring->resultSkill->Icon());
  tempEffect = effect;
}

void Row::Initialize(Ref<ItemEffect> effect, const std::string& TitleMod) {
  if (effect->bigDescription) enlarge(*this, 140);
  const auto artifact = as<ItemEffectArtifact>(effect);
  // Other effects are drawn by the overload above, which also stores the effect. It writes the
  // title without `TitleMod`, so the title has to be written after it.
  if (!artifact) Initialize(effect, true, false, nullptr);
  write(label_Title, effect->GetTitle() + TitleMod);
  if (!artifact) return;
  drawIcon(*this, effect->Icon);
  if (!label_Descr) return;

  const auto ring = as<ItemEffectArt_RingSkill>(effect);
  if (!ring)
    describeArtifact(*this, *artifact);
  else if (ring->effect == ArtifactEffects::RingRainbow_SkillTypeLvls)
    describeSlotLevels(*this, *ring);
  else if (ring->effect == ArtifactEffects::RingRainbow_AddSkillLvls)
    describeSkillLevels(*this, *ring, TitleMod);
  tempEffect = effect;
}

void Row::Initialize(Ref<ItemEffectCurse> curse, const std::string& TitleMod) {
  if (curse->bigDescription) enlarge(*this, 140);
  if (label_Title) label_Title->colour = curseRed;
  // The frame turns red together with the title. A row without an icon has no frame to colour.
  if (const auto frame = frameOf(*this)) frame->colour = curseRed;
  fill(*this, curse->Icon, curse->titleLocalized.text() + TitleMod,
       format(curse->descriptionLocalized.text(), {curse->value}));
  tempEffect = curse;
}

void Row::InitializeEmpty() {
  write(label_Title, "- " + translate("UI/Words/Empty") + " -");
  write(label_Descr, "");
  if (Icon) Icon->setEnabled(false);
}

void Row::InitializeHiddenEffect(Ref<ItemEffect> effect) {
  using Forge = CraftingForgeUI;
  // Collects the word and the icon for the effect's kind. The icon is a pointer to a member, so it
  // can be chosen before it is known whether the forge exists.
  struct Kind {
    const char* term = nullptr;
    Ref<engine::Picture> Forge::*icon = nullptr;
  } kind;
  // No effect at all gives the potion's icon and no word in brackets. An effect of a kind not
  // listed here also gets no word, and the icon stays as it was.
  if (!effect) kind.icon = &Forge::unknownEffectIcon_Potion;
  if (as<ItemEffectArtifact>(effect))
    kind = {"Effects/Artifacts/ArtifactEffect", &Forge::unknownEffectIcon_Artifact};
  if (as<ItemEffectArmor>(effect))
    kind = {"Items/EquipmentClass/Equipment", &Forge::unknownEffectIcon_Armor};
  if (as<ItemEffectWeapon>(effect))
    kind = {"Items/EquipmentClass/Weapon", &Forge::unknownEffectIcon_Weapon};

  write(label_Title, "- " + translate("UI/Words/Unknown") +
                         (kind.term ? " (" + translate(kind.term) + ") -" : " -"));
  if (Icon) Icon->setEnabled(true);
  // The pictures belong to the forge, so without it the row keeps its icon.
  if (kind.icon && Forge::Instance) drawIcon(*this, (*Forge::Instance).*kind.icon);
  write(label_Descr, "<color=grey>" + translate("Items/Descriptions/effectNotFound") + "</color>");
}

void Row::Initialize(Ref<Buff> buff, float valueMod, bool toUpper, bool showTime, float timerMod) {
  std::string title = toUpper ? upper(buff->GetTitle()) : buff->GetTitle();
  // The time of an unused item's effect has not started yet.
  const float seconds = buff->timeReal() > 0 ? buff->timeReal() : buff->time();
  // Passive buffs show no time. The factor applies to the time in the title as well as to the one
  // in the description.
  if (showTime && !buff->Passive && seconds > 0) title += buffTime(seconds * timerMod);
  // A factor of 1 passes the plain number on. Any other gives the finished product in yellow, to
  // show that it was changed: 10 with a factor of 1.5 becomes a yellow 15.
  const auto raised = [](float amount, float factor) {
    return factor == 1 ? engine::Argument(amount)
                       : engine::Argument(engine::coloured("yellow", number(amount * factor)));
  };
  fill(*this, buff->icon(), title,
       format(buff->GetDescription(),
              {raised(buff->shownValue(), valueMod), raised(buff->time(), timerMod)}));
}

Ref<Row> Row::Initialize(Ref<Debuff> debuff, bool toUpper, bool showTime) {
  // The empty result tells the caller that nothing was drawn; otherwise the row itself is
  // returned.
  if (!debuff) {
    engine::log::info("Try init debuff: ");
    return {};
  }
  std::string title = debuff->titleLocalized.text();
  if (toUpper) title = upper(title);
  // Debuffs with 499 seconds or more left, and those whose time isn't running, get no time in the
  // title.
  if (showTime && debuff->timeReal() > 0 && debuff->timeReal() < 499)
    title += timeSuffix(inSeconds(number(debuff->timeReal(), "F1")));
  drawIcon(*this, debuff->icon());
  write(label_Title, title);
  // A debuff without a description leaves the label's text unchanged.
  if (const std::string text = debuff->descriptionLocalized.text(); !text.empty())
    write(label_Descr, format(text, {debuff->value(), debuff->time()}));
  return this;
}

void Row::Initialize(Ref<CharacterSkill> skill) {
  fill(*this, skill->Icon(), upper(skill->Title()), skill->Description());
}

void Row::Initialize(Ref<PetSkill> skill) {
  fill(*this, skill->GetIcon(), skill->GetTitle(-1), skill->GetDescription(0));
}

void Row::Initialize(Ref<Creature> creature, const std::string& TitleMod) {
  fill(*this, creature->icon, upper(creature->creatureLocalizedName.text()) + TitleMod,
       translate("Characters/Stats/HP") + ": " + number(creature->HP_max()) + "\n" +
           translate("Characters/Stats/Damage") + ": " + number(float(creature->Damage()), "F1"));
  tempCreature = creature;
}

void Row::Initialize(BEHAVIORS behaviour, const AIBehaviorData& behaviourData) {
  showBehaviour(*this, engine::enumName(behaviour), behaviourData);
}

void Row::Initialize(ADDITIONAL_BEHAVIORS behaviour, const AIBehaviorData& behaviourData) {
  showBehaviour(*this, engine::enumName(behaviour), behaviourData);
}

void Row::UpdateBackgroundSprite(int quality) {
  // The quality is an index into the row's own pictures. If it is negative or too large, the frame
  // keeps its picture.
  if (const auto frame = frameOf(*this);
      frame && std::size_t(quality) < customQualitySprites.size())
    frame->picture = customQualitySprites[std::size_t(quality)];
}

void Row::AddTitleText(const std::string& text, bool postfix) {
  if (label_Title)
    label_Title->text(postfix ? label_Title->text() + text : text + label_Title->text());
}

void Row::AddDescriptionText(const std::string& text) {
  if (label_Descr) label_Descr->text(label_Descr->text() + text);
}

void Row::CustomDescriptionValue(Ref<Debuff> debuff, const std::string& value,
                                 const std::string& time) {
  // Replaces the whole description. An empty `value` or `time` stands for the debuff's own number,
  // so a caller can override just one of them.
  write(label_Descr, format(debuff->descriptionLocalized.text(),
                            {value.empty() ? number(debuff->value()) : value,
                             time.empty() ? number(debuff->time()) : time}));
}

void Row::EnableRemoveEffectButton(bool show) {
  if (!removeEffectButton) return;
  removeEffectButton->setActive(show);
  // The wider margin on the right keeps the texts clear of the button while it is shown.
  if (const auto texts = get<engine::LayoutGroup>()) texts->right = show ? 60 : 4;
}

void Row::Btn_RemoveEffect() {
  // Hands over the effect from the last Initialize that stored one. Outside the forge the button
  // does nothing.
  if (CraftingForgeUI::Instance) CraftingForgeUI::Instance->TryRemoveEffect(tempEffect);
}
