/*
 * Fills two widgets for perks: a slot with icon, colour and level, and a row with title and text.
 * They show the state at the time of the call, so they have to be filled again when a perk
 * changes. A row also keeps its character, its index and which list the index belongs to, and
 * ShowPreview hands these to PassiveSkillsUI.
 */
#include "game/ui/sheet/perk_widgets.h"

#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_card.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/ui/kit/tooltip.h"

COMPONENT(UI_PassiveSkillPreview, img_bg, img_icon, img_lockIcon, label_lvl, obj_enableLines,
          linesCustomParent, col_normal, col_lvl2, col_lvl3, col_lvl4, col_lvl5, col_empty,
          col_bgNormal)

COMPONENT(UI_PassiveSkill_Inventory, label_title, label_descr, img_preview, ShowPreview)

using engine::Colour;
using engine::Ref;

// --- A slot ---

void UI_PassiveSkillPreview::Initialize(Ref<PassiveSkill> skill) {
  // A null skill makes an empty slot: icon, text and background turn clear, and img_bg takes
  // col_empty.
  constexpr Colour clear{0, 0, 0, 0}, white{1, 1, 1, 1};
  get<engine::Image>()->colour = skill ? col_bgNormal : clear;
  img_icon->colour = label_lvl->colour = skill ? white : clear;
  label_lvl->object().parent()->setActive(bool(skill));
  if (skill) {
    const Colour byLevel[] = {col_normal, col_lvl2, col_lvl3, col_lvl4, col_lvl5};
    // Levels count from 0, so 0 takes col_normal and 4 takes col_lvl5. Beyond that, the colour
    // stays as it was. The numeral below is for the level plus one.
    if (std::size_t(skill->lvl()) < std::size(byLevel)) img_bg->colour = byLevel[skill->lvl()];
    img_icon->picture = skill->icon;
    label_lvl->text(PassiveSkillCard::GetRomanNumerals(skill->lvl() + 1));
  } else {
    img_bg->colour = col_empty;
  }
  if (!obj_enableLines) return;
  obj_enableLines->setActive(bool(skill));
  // The lines move out of the slot, so hiding the slot doesn't hide them. That is why they are
  // switched separately above.
  obj_enableLines->setParent(linesCustomParent ? linesCustomParent : object().parent());
  obj_enableLines->siblingIndex(0);
}

void UI_PassiveSkillPreview::ShowLockIcon(bool show) { img_lockIcon->object().setActive(show); }

// An empty function makes the slot passive: it takes no clicks and navigation skips it. Earlier
// handlers are cleared, so a slot can be reused.
void UI_PassiveSkillPreview::onPress(std::function<void()> action) {
  using Navigation = engine::Control::Navigation;
  engine::Button& button = *get<engine::Button>();
  button.navigation = action ? Navigation::Automatic : Navigation::None;
  button.onClick.clear();
  if (action) button.onClick.add(this, std::move(action));
}

// --- A row ---

void UI_PassiveSkill_Inventory::Initialize(Ref<Character> character, int index) {
  _character = character;
  _index = index;
  permanentBonus = false;
  const auto& held = character->PassiveSkills().skills();
  // With three perks, 0 to 2 are held, 3 shows the text for an empty slot, and 4 stays blank.
  const bool isHeld = index >= 0 && index < std::ssize(held);
  img_preview->setEnabled(isHeld);
  if (!isHeld) {
    // Only the first empty slot has this text.
    const bool isFirst = index == std::ssize(held);
    label_title->text(isFirst ? engine::texts::translate("UI/Words/EmptySlot") : "");
    return label_descr->text("");
  }
  const PassiveSkill& skill = *held[std::size_t(index)];
  img_preview->picture = skill.icon;
  std::string title = skill.GetTitle();
  if (skill.perkType != PassiveSkill::PerkTypes::Synergy)
    title += " (" + PassiveSkillCard::GetRomanNumerals(skill.lvl() + 1) + ")";
  label_title->text(title);
  const auto& effects = skill.skillLvls.at(std::size_t(skill.lvl())).effects;
  label_descr->text(effects.empty() ? "" : effects[0].GetString(0, false));
  // The row has room for the first effect. Further ones go into the tip, which is cleared for a
  // single effect so that no text of an earlier perk remains.
  if (const auto tip = get<TipOnSelect>())
    tip->customText = effects.size() > 1 ? skill.GetDescription(false, true) : "";
}

void UI_PassiveSkill_Inventory::InitializePermanentBonus(Ref<Character> character, int index) {
  _character = character;
  _index = index;
  permanentBonus = true;
  const auto& held = character->PassiveSkills().PerksToSave();
  // An index out of range leaves the row's texts and picture as they were.
  if (index < 0 || index >= std::ssize(held)) return;
  const OneTimeBonus& bonus = *held[std::size_t(index)];
  img_preview->setEnabled(true);
  img_preview->picture = bonus.icon;
  label_title->text(bonus.GetTitle() + " <color=yellow>(" + std::to_string(bonus.count()) +
                    ")</color>");
  label_descr->text(bonus.GetDescription(false, false));
}

void UI_PassiveSkill_Inventory::ShowPreview() {
  const auto screen = PassiveSkillsUI::Instance;
  if (!screen) return;
  screen->SetCharacter(_character);
  screen->ShowSkillPreview(_index, true, permanentBonus);
}
