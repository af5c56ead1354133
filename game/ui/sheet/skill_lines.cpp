/*
 * Fills and runs the skill rows of the character sheet, and the entries of the list from which a
 * replacement skill is picked. A row keeps a pointer to the holder of its slot, which it doesn't
 * own, so Initialize has to run before the row can show or buy anything. Opening and buying go
 * through the sheet, which shows the details or refreshes after a purchase, while the row keeps
 * only its long or short form. A list entry knows nothing of the sheet: it stores a callback and
 * runs it when clicked.
 */
#include "game/ui/sheet/skill_lines.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/flow/analytics.h"
#include "game/foundation/lists.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/skills/character_skill.h"
#include "game/skills/holder.h"
#include "game/ui/kit/display.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_panel.h"
#include "game/ui/sheet/skill_price.h"
#include "game/ui/sheet/skill_stat.h"
#include "game/ui/sheet/skill_text.h"

COMPONENT(SkillPreviewInGame, label_skillTitle, img_icon, skillStat, img_selected, btn_upgrade,
          label_upgradePrice, img_upgradePlus, img_upgradeGamepadIcon, InGame_CSM, sfx_openLongLine,
          sfx_closeLongLine, onlyWhenLong, Btn_ChangeLineState, Btn_UpgradeSkill)
COMPONENT(SelectSkill_ListItem, img_skillPreview, img_itemPreview, label_title, color_isSelected,
          color_normal, Btn_OnClick)

using engine::coloured;
using engine::Ref;
using Line = SkillPreviewInGame;

// --- Filling ---

void Line::Initialize(SkillHolder* holder, int curSkillPoints, int maxLvl) {
  // A row that was empty until now starts in the long form, while a refilled row keeps the form
  // the player left it in. The test needs the old pointer, so it must stay above the assignment.
  if (!skillHolder) longLine = true;
  // A holder without a skill counts as an empty slot, but the holder itself must not be null.
  skillHolder = holder->skill ? holder : nullptr;
  ReloadOnChangeLineState(longLine, curSkillPoints, maxLvl);
  display::show(img_selected, false);
}

void Line::ReloadOnChangeLineState(bool newState, int curSkillPoints, int maxLvl) {
  longLine = newState;
  // An empty slot hides the whole row and stops here, because everything below reads the holder.
  object().setActive(skillHolder);
  if (!skillHolder) return;
  img_icon->picture = skillHolder->skill->Icon();
  ReloadTitle(false);
  ReloadStat();
  // A skill tied to an attribute has no button, as its level isn't bought.
  ReloadUpgradeButton(curSkillPoints, maxLvl, skillHolder->customLvlStat != CharacterStats::_null);
  setAllActive(onlyWhenLong, longLine);
}

// The mark and the orange title exist only for the short tab. In the long form both are cleared,
// whatever the argument says.
void Line::UpdateSelectedState(bool activate) {
  display::show(img_selected, activate && !longLine);
  if (skillHolder) ReloadTitle(activate && !longLine);
}

// This is the hero's full level for the slot, which can differ from the `lvl` that purchases
// count. It needs a holder.
int Line::shownLevel() const {
  return skillHolder->GetLvlFull(InGame_CSM->GetCharacter(), skillHolder->skill->mainSkillSlot);
}

void Line::ReloadTitle(bool selectTitle) {
  std::string title = coloured(selectTitle ? "orange" : "", skillHolder->skill->Title());
  // The bought level decides whether there is a tag, but the tag shows the full level. The short
  // tab puts it under the title.
  if (skillHolder->lvl >= 1)
    title += (longLine ? "" : "\n") + coloured("yellow", skill_text::levelTag(shownLevel()));
  label_skillTitle->text(title);
}

void Line::ReloadStat() {
  const auto& injectors = skillHolder->skill->skillLvls.damageInjectors;
  const auto& states = skillHolder->skill->skillStates;
  // An unlearnt skill is searched as if at level 1, so it can already show its main value.
  const int level = std::max(shownLevel(), 1);
  const auto injector = std::ranges::find_if(
      injectors, [level](const auto& one) { return one.isMainLine && one.CheckLvl(level); });
  const auto state = std::ranges::find_if(states, &SkillState::isMainLine);
  // A damage effect goes before a state when both are marked as the main line. Leaving early when
  // neither is found also keeps the end iterators from being read.
  const bool isShown = longLine && (injector != injectors.end() || state != states.end());
  display::show(skillStat, isShown);
  if (!isShown) return;
  if (injector != injectors.end())
    skillStat->SetValue(*injector, nullptr, shownLevel(), true, false);
  else
    skillStat->SetValue(*state, shownLevel());
}

void Line::ReloadUpgradeButton(int points, int maxLvl, bool forceDisable) {
  const bool isSold = isBelowCap(*skillHolder, maxLvl);
  display::show(btn_upgrade, longLine && !forceDisable);
  // With a price of 3 and 2 points, the button is visible but can't be pressed, and the price
  // still shows. At the cap the price becomes "-".
  btn_upgrade->interactable(isSold && points >= PriceValue());
  // Reads back what the line above has set, so the two must keep their order.
  display::show(img_upgradePlus, btn_upgrade->interactable());
  label_upgradePrice->text(isSold ? std::to_string(PriceValue()) : "-");
}

// --- Actions of the player ---

int Line::PriceValue() const {
  return skillHolder ? skillPrice(*skillHolder, InGame_CSM->GetCharacter().get()) : 0;
}

void Line::Btn_ChangeLineState() {
  if (!InGame_CSM->GetCharacter()) return;  // without the hero, `skillHolder` is invalid
  const SkillHolder* open = InGame_CSM->GetActiveDetails()->skillHolder;
  // With no details open, the row turns short and opens its own. If its own are open, it turns
  // long and closes them. If another skill's are open, the form stays and the details switch to
  // this skill.
  if (!open || open == skillHolder) longLine = !longLine;
  InGame_CSM->ShowDetails(longLine ? nullptr : skillHolder);
  UpdateSelectedState(true);
  show::menuSound(longLine ? sfx_closeLongLine : sfx_openLongLine);
}

void Line::Btn_UpgradeSkill() {
  const auto hero = InGame_CSM->GetCharacter();
  if (!hero || !btn_upgrade->isUsable()) return;
  // The price is read before buying, as the purchase raises the level on which it may depend.
  const int price = PriceValue();
  if (!buySkillLevel(*skillHolder, *hero)) return;
  EventAnalyticsManager::SendEvent_Resource(
      ResourceFlowType::Sink, EventAnalyticsManager::ResourceTypes::SkillPoints, price,
      "UpgradeSkill", skillHolder->skill->GetID_Short());
  InGame_CSM->UpgradeSkill();
}

// Skills that follow an attribute are left out, since they have no bought level to store.
void Line::Save() const {
  if (skillHolder && skillHolder->customLvlStat == CharacterStats::_null) skillHolder->SaveSkill();
}

void Line::frame() {
  // The gamepad button acts only on the selected row, and only while its button could be pressed
  // as well.
  const bool canBuy = engine::selection::get() == &object() && btn_upgrade->isUsable();
  display::show(img_upgradeGamepadIcon, canBuy && KeyBinding::menusUseGamepad());
  if (canBuy && KeyBinding::Instance &&
      KeyBinding::Instance->InputData().WasPressed.Btn_X.triggered())
    Btn_UpgradeSkill();
}

// --- Skills to choose from ---

void SelectSkill_ListItem::Initialize(Ref<CharacterSkill> skill, int lvl, Ref<SO_Item> itemSource,
                                      std::function<void()> onPress) {
  label_title->text(engine::texts::upper(skill->Title()) + skill_text::levelTag(lvl));
  img_skillPreview->picture = skill->Icon();
  // The parent is the frame, so a learnt skill shows neither the item nor an empty frame.
  img_itemPreview->object().parent()->setActive(bool(itemSource));
  if (itemSource) img_itemPreview->picture = itemSource->Icon;
  OnPress = std::move(onPress);
}

// Call it after Initialize, and with true only once: the brackets go around the text already in
// the label, and only Initialize writes it without them.
void SelectSkill_ListItem::SetIsSelected(bool isSelected) {
  get<engine::Image>()->colour = isSelected ? color_isSelected : color_normal;
  if (isSelected) label_title->text("[" + label_title->text() + "]");
}

void SelectSkill_ListItem::Btn_OnClick() {
  if (OnPress) OnPress();
}
