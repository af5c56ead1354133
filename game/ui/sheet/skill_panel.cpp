/*
 * Fills the details panel of one skill and handles its buttons and gamepad input, for both the
 * hero selection and the character sheet in a run. Which of the two screen references is set
 * decides whether a press leads to that screen or buys at once. Initialize stores the holder and
 * draws the parts in a fixed order, since later parts override or read what earlier ones set.
 * Actions change the holder or a display flag, and then ask the screen to show the details anew
 * instead of drawing by themselves. Actions that touch the holder therefore need an Initialize
 * first.
 */
#include "game/ui/sheet/skill_panel.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/preparation/hero_select.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"
#include "game/skills/character_skill.h"
#include "game/skills/holder.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/text_helpers.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_price.h"
#include "game/ui/sheet/skill_text.h"

COMPONENT(CharSkillDetails, icon, title, description, upgrade, BuyButton, buyButText,
          buyButText_price, buyButText_customSkill, buyButtom_pointsIcon, SelectButton,
          selectButIcon, skillSelect_on, skillSelect_off, skillColor_selected, skillColor_def,
          upgradesRoot, upgradeStatTemplate, skillState_powerAttack, label_skillState_mp,
          manaCaption, label_skillState_speed, label_skillState_damage, img_skillState_damage_1,
          img_skillState_damage_2, btnChargeToggle, chargeFrame, chargeIcon, scrollView,
          ChoseCharsScreen_CCM, InGame_CSM, btn_replaceSkill, UpgradeSkill,
          Toggle_ShowFullDescription, Toggle_ShowCharge, Btn_ChangeLvl)

using engine::Colour;
using engine::coloured;
using engine::Ref;
using engine::texts::number;
using engine::texts::translate;
using engine::texts::upper;

namespace {

constexpr char descriptionKey[] = "skill_showDescr";
constexpr int longTitle = 17;        // letters
constexpr float scrollSpeed = 3.5f;  // full lengths of the list per second
constexpr Colour affordable{0.45f, 0.55f, 0, 1}, tooDear{0.3f, 0, 0, 1},
    needsBuilding{0.5f, 0.3f, 0, 1};

void tint(const Ref<engine::Button>& button, Colour colour) {
  button->get<engine::Image>()->colour = colour;
}

std::string buildingOfChosenClass() {
  // Player 0 is the first and any other index the second. Without key bindings, the first player's
  // class is used.
  const bool isSecond = KeyBinding::Instance && KeyBinding::Instance->lastActivePlayer() != 0;
  const auto index = std::size_t(classOfPlayer(isSecond ? 1 : 0));
  const auto& names = ChoseCharsManager::buildingNames;
  // A class without a name in the table falls back to the first building. A negative value is
  // covered too, because the cast to an unsigned type makes it huge.
  return translate(std::string("Fortress/Buildings/") +
                   names[index < std::size(names) ? index : 0]);
}

}  // namespace

void CharSkillDetails::created() {
  // The description is shown until the player hides it, as a missing entry reads as 1.
  showFullDescription = FileBasedPrefs::GetInt(descriptionKey, 1) == 1;
}

// Empty on the hero selection, so a price there is worked out without a hero and UpgradeSkill does
// nothing.
Ref<Character> CharSkillDetails::heroInRun() const {
  return InGame_CSM ? InGame_CSM->GetCharacter() : nullptr;
}

// --- Filling ---

void CharSkillDetails::Initialize(Ref<Character> character, SkillHolder* holder,
                                  int availablePoints, int maxLvl) {
  // The list jumps back only when another skill is shown. Redrawing the same one, as after an
  // upgrade, keeps the player's place.
  if (std::exchange(skillHolder, holder) != holder && scrollView) scrollView->value({1, 1});
  // The header and the effects use this full level, while the purchase goes by the holder's own
  // `lvl`.
  const int lvl = holder->GetLvlFull(character, holder->skill->mainSkillSlot);
  drawHeader(lvl);
  drawSelectButton();
  drawPurchase(availablePoints, maxLvl);
  // Must follow drawPurchase: for a skill tied to an attribute it hides the button and the
  // building notice that drawPurchase may have shown.
  if (InGame_CSM) SetCustomSkill();
  // Must come before drawLines, which reads `showCharge`; this call clears the flag for skills
  // without a usable charge.
  drawChargeToggle(lvl);
  drawLines(*character, lvl);
}

void CharSkillDetails::drawHeader(int lvl) {
  const CharacterSkill& skill = *skillHolder->skill;
  display::show(icon, true);
  icon->picture = skill.Icon();
  std::string name = upper(skill.Title());
  // A title of 17 letters or more moves the level tag to a second line, while 16 letters still
  // leave it beside the name.
  if (lvl >= 1)
    name += (engine::texts::length(name) >= longTitle ? "\n" : "") + skill_text::levelTag(lvl);
  title->text(name);

  // Clicking the text hides or shows the description.
  const std::string text = showFullDescription
                               ? "<link=skill_descr>" + skill.Description() + "</link>"
                               : " <color=white><u><link=skill_descr>" +
                                     translate("UI/Words/Description") + "</link></u></color>";
  // The spaces leave room for the button shown in front of the text while a gamepad is in use.
  const std::string roomForButton = KeyBinding::menusUseGamepad() ? "   " : "";
  description->text(roomForButton + text);
  description->align =
      showFullDescription ? engine::Label::Align::Centre : engine::Label::Align::Left;
  // The size follows the text, so it is updated only after the new text is in place.
  if (const auto size = description->get<AdjustSizeToText>()) size->UpdateSize();
}

void CharSkillDetails::drawSelectButton() {
  if (!SelectButton) return;
  // A skill can be chosen only on the hero selection and only once it has been bought. Without a
  // SelectButton, the panel skips this part.
  const bool isOffered = ChoseCharsScreen_CCM && skillHolder->lvl >= 1;
  display::show(SelectButton, isOffered);
  if (!isOffered) return;
  const bool isChosen = ChoseCharsScreen_CCM->IsSkillSelected();
  SelectButton->interactable(true);
  tint(SelectButton, isChosen ? skillColor_selected : skillColor_def);
  SelectButton->object().getInChildren<engine::Label>()->text(
      upper(translate(isChosen ? "UI/Words/selected" : "UI/Warning/Choose")));
  selectButIcon->picture = isChosen ? skillSelect_on : skillSelect_off;
}

void CharSkillDetails::drawPurchase(int availablePoints, int maxLvl) {
  const int lvl = skillHolder->lvl;
  // Clears the notice of the skill shown before; requireBuilding writes it again if needed.
  display::write(upgrade, "");
  display::show(upgrade, false);
  // Level 0 can be bought, and a negative level is locked until the building reaches level 2.
  // Above that, a skill below the cap can be upgraded, and one at the cap asks for the next
  // building level: a capped skill at 3 asks for 4. At the last level there is nothing left to
  // buy.
  if (lvl == 0)
    offer("UI/Words/buy", availablePoints);
  else if (lvl < 0)
    requireBuilding(2);
  else if (isBelowCap(*skillHolder, maxLvl))
    offer("UI/Words/Upgrade", availablePoints);
  else if (lvl < lastSkillLevel)
    requireBuilding(lvl + 1);
  else
    display::show(BuyButton, false);
}

void CharSkillDetails::offer(const char* captionTerm, int availablePoints) {
  const bool canPay = availablePoints >= PriceValue();
  display::show(BuyButton, true);
  display::show(buyButtom_pointsIcon, true);
  buyButText->text(upper(translate(captionTerm)));
  buyButText_price->text(coloured(canPay ? "" : "red", number(PriceValue())));
  tint(BuyButton, canPay ? affordable : tooDear);
  // In a run the button is dead without enough points. On the hero selection it can still be
  // pressed, and that screen decides what follows. With 4 points and a price of 5, both show the
  // price in red.
  BuyButton->interactable(canPay || ChoseCharsScreen_CCM);
}

void CharSkillDetails::requireBuilding(int lvl) {
  const std::string text =
      replaceAll(translate("UI/Other/RequiresBuilding"), "{[LVL]}", number(lvl));
  display::write(upgrade,
                 coloured("red", replaceAll(text, "{[BUILDING]}", buildingOfChosenClass())) + "\n");
  display::show(upgrade, true);
  // In a run only the notice appears, as there is no building to go to from there.
  display::show(BuyButton, bool(ChoseCharsScreen_CCM));
  if (ChoseCharsScreen_CCM) SetCantUpgradeState();
}

// The button now leads to the building.
void CharSkillDetails::SetCantUpgradeState() {
  // Changes the same five things that offer sets: colour, state, caption, price and points icon.
  // Keep the two in step, or a look left by one skill stays on the next.
  tint(BuyButton, needsBuilding);
  BuyButton->interactable(true);
  buyButText->text(" " + upper(translate("UI/Words/ShowBuilding")));
  buyButText_price->text("");
  display::show(buyButtom_pointsIcon, false);
}

void CharSkillDetails::SetCustomSkill() {
  const CharacterStats stat = skillHolder->customLvlStat;
  // Such a skill grows with an attribute, so the tip names that attribute and takes the place of
  // the button and the notice.
  display::show(buyButText_customSkill, stat != CharacterStats::_null);
  if (stat == CharacterStats::_null) return display::write(buyButText_customSkill, "");
  display::write(
      buyButText_customSkill,
      replaceAll(upper(translate("Characters/SkillTypes/CustomTip")), "{[STAT]}",
                 "\n" + coloured("yellow", upper(InventoryManager::GetLocalizedStat(stat)))));
  display::show(BuyButton, false);
  display::show(upgrade, false);
}

void CharSkillDetails::drawChargeToggle(int lvl) {
  const CharacterSkill& skill = *skillHolder->skill;
  // The test for an empty list must come before the one that reads its first charge. The level has
  // to reach the start of that first charge.
  const bool charges = skill.skillType == CharacterSkill::SkillTypes::Charged &&
                       !skill.skillCharges.empty() &&
                       lvl >= skill.skillCharges.front().lvlsInterval.x;
  // The choice survives a move from one charged skill to another, but is dropped at a skill that
  // can't show charges.
  showCharge = showCharge && charges;
  display::show(btnChargeToggle, charges);
  chargeFrame->setEnabled(showCharge);
  tint(btnChargeToggle, showCharge ? Colour{0.65f, 0.5f, 0, 1} : Colour{0.35f, 0.2f, 0, 1});
  chargeIcon->colour = showCharge ? Colour{1, 1, 1, 1} : Colour{0.3f, 0.3f, 0.3f, 0.8f};
}

void CharSkillDetails::UpdateReplaceSkillBtn(bool showBtn) {
  display::show(btn_replaceSkill, showBtn);
}

// --- Actions of the player ---

int CharSkillDetails::PriceValue() const {
  return skillHolder ? skillPrice(*skillHolder, heroInRun().get()) : 0;
}

void CharSkillDetails::UpgradeSkill() {
  const auto hero = heroInRun();
  // buySkillLevel comes last because it makes the purchase, so each check before it must have
  // passed. A hero also means that `InGame_CSM` is set, which the next step relies on.
  if (!hero || !skillHolder || !BuyButton->isUsable() || !buySkillLevel(*skillHolder, *hero))
    return;
  InGame_CSM->UpgradeSkill();
  redraw();
}

void CharSkillDetails::redraw() {
  if (ChoseCharsScreen_CCM)
    ChoseCharsScreen_CCM->DrawDetails();
  else if (InGame_CSM)
    InGame_CSM->ShowDetails(skillHolder);
}

void CharSkillDetails::Toggle_ShowFullDescription() {
  showFullDescription = !showFullDescription;
  // Saved at once as 1 or 0, which is what `created` compares with. The charge view isn't saved.
  FileBasedPrefs::SetInt(descriptionKey, showFullDescription);
  redraw();
}

void CharSkillDetails::Toggle_ShowCharge() {
  showCharge = !showCharge;
  redraw();
}

void CharSkillDetails::Btn_ChangeLvl(bool up) {
  // Moves the level without asking for points and keeps it between 0 and `lastInjectorLevel`. A
  // locked skill at -1 goes to 0 in either direction.
  skillHolder->lvl = std::clamp(skillHolder->lvl + (up ? 1 : -1), 0, lastInjectorLevel);
  if (ChoseCharsScreen_CCM)
    ChoseCharsScreen_CCM->RedrawSkills();
  else if (InGame_CSM)
    InGame_CSM->UpgradeSkill();
  redraw();
}

void CharSkillDetails::Save() const { skillHolder->SaveSkill(); }

void CharSkillDetails::frame() {
  // Input counts only while the selection lies within this panel.
  if (!KeyBinding::Instance || !engine::selection::reaches(object())) return;
  const InputData& in = KeyBinding::Instance->InputData();
  // One action at most runs per frame, and buttons go before scrolling. Scrolling uses unscaled
  // time, so it keeps its speed when the game is slowed or paused: a full push moves 3.5 per
  // second, or about 0.06 in a frame at 60 frames per second.
  if (in.WasPressed.Btn_X.triggered())
    UpgradeSkill();
  else if (in.WasPressed.Btn_LS.triggered())
    Toggle_ShowFullDescription();
  else if (in.WasPressed.Btn_R2.triggered())
    Toggle_ShowCharge();
  else if (in.rotateDirection.y != 0 && scrollView && KeyBinding::menusUseGamepad())
    scrollView->value(
        scrollView->value() +
        engine::Vec2{0, in.rotateDirection.y * scrollSpeed * float(engine::time::unscaledDelta())});
}
