/*
 * Runs the companion skill shop and the slot previews that lead to it. A press on a slot goes
 * through PetUI_controller, which hands over the companion and opens either the list for that slot
 * or, for the first slot, the window of the companion's own skill. A row of the list opens the
 * same window, where a skill is bought, raised, put into the slot or taken out. creatureSlotIndex
 * links these steps, and finish ends a completed exchange by selecting the companion again and
 * closing both windows.
 */
#include "game/ui/companions/companion_skills.h"

#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/pet_skills.h"
#include "game/camp/preparation/hero_select.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/class_key.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/monsters/companion.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/companions/shop_cell.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(PetSkillPreview, skillIndex, img_lockIcon, img_icon, txt_info, obj_plusCanUpgrade,
          Btn_OnPress)
COMPONENT(PetSkillsShop, shopSlotTemplate, shopContainer, shopSlotsRoot, txt_foundCounter,
          scrollRect, selectSkillContainer, shopCell_selectSkillButton, shopCell_upgradeSkillButton,
          shopCell_selectSkill, shopCell_upgradeSkill, img_selectOrUpgradeArrow, currentPet,
          creatureSlotIndex, upgradeDefOffset, sfx_OnSelect, sfx_OnBuy, sfx_OnUpgrade,
          sfx_OnShowSkillMenu, sfx_OnShow, sfx_OnHide, CCM, Btn_Close, HideSkill)

using engine::Ref;
using engine::texts::translate, engine::texts::upper;
using Prefs = FileBasedPrefs;
using Shop = PetSkillsShop;

// --- A slot ---

void PetSkillPreview::Initialize(Ref<engine::Picture> icon, bool isLocked,
                                 const std::string& newText, engine::Colour textColor) {
  if (const auto button = get<engine::Button>()) button->interactable(!isLocked);
  display::show(img_lockIcon, isLocked);
  display::show(img_icon, !isLocked);
  if (!isLocked) {
    img_icon->picture = icon;
    // An open slot without a skill has no picture to draw, so its image is made fully transparent.
    img_icon->colour = icon ? engine::Colour{1, 1, 1, 1} : engine::Colour{0, 0, 0, 0};
  }
  // Text belongs to a locked slot or to a held skill. An open, empty slot gets its text cleared
  // and needs no colour.
  const bool says = isLocked || icon;
  txt_info->text(says ? newText : "");
  if (!says) return;
  txt_info->colour = textColor;
  ShowPlusCanUpgrade(false);
}

void PetSkillPreview::ShowPlusCanUpgrade(bool show) { display::show(obj_plusCanUpgrade, show); }

// Levels count from 0, so 0, 1 and 2 give I, II and III. Negative levels, which stand for no
// skill, and values from 3 up give an empty text.
std::string PetSkillPreview::RomanNumerals(int value) {
  return value >= 0 && value < 3 ? std::string(std::size_t(value) + 1, 'I') : "";
}

void PetSkillPreview::Btn_OnPress() {
  if (!PetUI_controller::Instance) return;
  // The shop reads its skills from PetSkillsDB, so the database is loaded before the press is
  // passed on.
  PetSkillsDB::Load();
  PetUI_controller::Instance->Btn_PetSkillShop(skillIndex);
}

// --- The shop ---

void Shop::created() {
  display::show(shopContainer, false);
  display::show(selectSkillContainer, false);
}

// The class whose points pay for skills: that of the hero screen if there is one, otherwise the
// saved current class. Gems are not kept by class.
int Shop::classIndex() const { return CCM ? CCM->classIndex : Prefs::GetInt(keys::curChar, 0); }

bool Shop::IsActive() const {
  return shopContainer->isActiveInHierarchy() || selectSkillContainer->isActiveInHierarchy();
}

void Shop::LoadCurrentPetSkills() {
  // A companion that was already set is kept; the controller's companion only fills an empty
  // reference.
  if (!currentPet && PetUI_controller::Instance) currentPet = PetUI_controller::Instance->loadedPet;
  skillsArray = PetSkillsDB::Instance()->GetAvailableSkills();
}

bool Shop::holds(int slot, const PetSkill& skill) const {
  const Ref<PetSkill> held = currentPet->GetPetSkills().at(std::size_t(slot));
  return held && *held == skill;
}

namespace {

// Skill IDs are used directly as positions in allSkillsLvls. A negative level means not learnt,
// and 0 is the first level.
int levelOf(const MobPet& pet, const PetSkill& skill) {
  return pet.allSkillsLvls.at(std::size_t(skill.GetID()));
}

}  // namespace

// Points and gems must both suffice. lvl is the level to be bought, not the current one.
bool Shop::canPay(const PetSkill& skill, int lvl) const {
  return Prefs::GetInt(classKey(keys::curPoints, classIndex()), 0) >= skill.GetPricePoints(lvl) &&
         Prefs::GetInt(keys::gems, 0) >= skill.GetPriceGems(lvl);
}

void Shop::showPrice(ShopCellObject& cell, const PetSkill& skill, int lvl) const {
  const int points = skill.GetPricePoints(lvl), gems = skill.GetPriceGems(lvl);
  cell.UpdatePrice(points, gems);
  cell.UpdateCanBuy(Prefs::GetInt(classKey(keys::curPoints, classIndex()), 0) >= points,
                    Prefs::GetInt(keys::gems, 0) >= gems);
}

// --- The list ---

void Shop::ShowShop(int slotIndex) {
  // Must be set before the rows are made, because addSkill uses it to find out which skill this
  // slot holds.
  creatureSlotIndex = slotIndex;
  engine::destroyChildren(*shopSlotsRoot);
  engine::LayoutGroup& grid = *shopSlotsRoot->get<engine::LayoutGroup>();
  // A cell takes 47% of the width left after 230, and the gap 3.5% of a cell. A width of 1230
  // gives cells of 470 and a gap of about 16, which leaves room for two side by side.
  grid.cell.x = (get<engine::RectTransform>()->realSize().x - 230) * 0.47f;
  grid.spacing.x = grid.cell.x * 0.035f;
  shopContainer->get<QDUI_Controller>()->Show();
  display::show(selectSkillContainer, false);
  LoadCurrentPetSkills();
  // The companion's own skill stays in the first slot, so skills that exclude it are not offered.
  const Ref<PetSkill> own = currentPet->petSkillDefault;
  for (const Ref<PetSkill>& skill : skillsArray)
    if (skill != own && !contains(skill->incompatibleSkills, own)) addSkill(skill);
  scrollRect->value({0, 1});
  // The first number counts the available skills, including those that were left out of the rows
  // above.
  txt_foundCounter->text(translate("UI/Words/FoundAbilities") + ": " +
                         std::to_string(skillsArray.size()) + " " + translate("UI/Words/ofCount") +
                         " " + std::to_string(PetSkillsDB::Instance()->GetAllSkills(true).size()));
  // addSkill has already selected the row of the held skill, if there is one. Otherwise the first
  // row is selected, so that a gamepad has a place to start from.
  const auto chosen = engine::selection::get();
  if (shopSlotsRoot->childCount() > 0 && (!chosen || !chosen->isBelow(*shopSlotsRoot))) {
    engine::selection::set(shopSlotsRoot->child(0));
    shopSlotsRoot->child(0)->get<ShopCellObject>()->ForceSelect();
  }
  show::menuSound(sfx_OnShow);
}

void Shop::addSkill(const Ref<PetSkill>& skill) {
  const int level = levelOf(*currentPet, *skill);
  const bool isHeld = holds(creatureSlotIndex, *skill);
  const auto row = engine::spawn(shopSlotTemplate, shopSlotsRoot);
  row->name = "SkillSlot_" + std::to_string(shopSlotsRoot->childCount() - 1);
  ShopCellObject& cell = *row->get<ShopCellObject>();
  cell.Initialize(*skill, level, level >= 0, isHeld);
  // The price is that of the next level: -1 leads to level 0, and 1 to level 2. At the highest
  // level there is nothing left to buy, so the price is taken away.
  if (level == skill->MaxLvl())
    cell.DisablePrice();
  else
    showPrice(cell, *skill, std::max(level, -1) + 1);
  // Only the ID is captured; the click looks up the skill and its level at that time.
  cell.onClick = [this, id = skill->GetID()] { SelectSkillEvent(id); };
  if (!isHeld) return;
  engine::selection::set(row);
  cell.ForceSelect();
}

void Shop::Close(bool playSFX) {
  // Reset even if the list is not open. The window for the companion's own skill is opened without
  // setting a slot and relies on finding 0 here.
  creatureSlotIndex = 0;
  if (!shopContainer->isActiveInHierarchy() || !shopContainer->get<QDUI_Controller>()->show) return;
  shopContainer->get<QDUI_Controller>()->Hide();
  if (playSFX) show::menuSound(sfx_OnHide);
}

// --- One skill ---

void Shop::SelectSkillEvent(int index) {
  const Ref<PetSkill> skill = PetSkillsDB::Instance()->GetByIndex(index);
  SelectSkillEvent(skill, levelOf(*currentPet, *skill), false);
}

// Shows up to two cells: the current level to select and the next level to buy. With a MaxLvl of
// 2, level -1 offers only the purchase of level 0, level 1 shows both cells, and level 2 only the
// selection. isDefault hides the select button, so the companion's own skill can be raised here
// but not taken out.
void Shop::SelectSkillEvent(Ref<PetSkill> skill, int lvl, bool isDefault) {
  display::show(selectSkillContainer, false);
  selectSkillContainer->get<QDUI_Controller>()->Show();
  display::show(shopCell_selectSkillButton, !isDefault);
  engine::selection::clear();
  if (skillsArray.empty()) LoadCurrentPetSkills();

  // The click handlers below copy the slot, so a later reset of creatureSlotIndex does not
  // redirect them.
  const int slot = creatureSlotIndex, next = std::max(lvl, -1) + 1;
  const bool isOwned = lvl >= 0, canGrow = lvl < skill->MaxLvl();
  // With an upgradeDefOffset.x of 300, two cells stand at -300 and 300. A single cell moves to 0,
  // the middle.
  const float aside = isOwned && canGrow ? float(upgradeDefOffset.x) : 0;
  display::show(shopCell_selectSkill, isOwned);
  display::show(shopCell_upgradeSkill, canGrow);
  display::show(img_selectOrUpgradeArrow, isOwned && canGrow);
  if (isOwned) {
    ShopCellObject& cell = *shopCell_selectSkill;
    cell.get<engine::RectTransform>()->anchored = {-aside, float(upgradeDefOffset.y)};
    cell.Initialize(*skill, lvl, !canGrow, false);
    cell.DisablePrice();
    cell.DisableAvailableState();
    cell.onClick = [=, this] { Btn_SelectSkill(skill, slot, lvl); };
  }
  if (canGrow) {
    ShopCellObject& cell = *shopCell_upgradeSkill;
    cell.get<engine::RectTransform>()->anchored = {aside, float(upgradeDefOffset.y)};
    cell.Initialize(*skill, next, true, false);
    cell.DisableAvailableState();
    showPrice(cell, *skill, next);
    cell.onClick = [=, this] { Btn_BuyNewSkill(skill, slot, next); };
    shopCell_upgradeSkillButton->interactable(canPay(*skill, next));
  }

  // Inactive labels are included because the captions are also written while a button is hidden.
  const auto caption = [](const Ref<engine::Button>& button, const char* term) {
    button->object()
        .getInChildren<engine::Label>(engine::SceneObject::Inactive::Include)
        ->text(upper(translate(term)));
  };
  caption(shopCell_upgradeSkillButton, isOwned ? "UI/Words/Upgrade" : "UI/Words/buy");
  // This is the test that Btn_SelectSkill makes after clearing, so the caption tells whether the
  // press fills or empties the slot.
  caption(shopCell_selectSkillButton,
          holds(slot, *skill) ? "UI/Warning/Remove" : "UI/Warning/Choose");
  show::menuSound(sfx_OnShowSkillMenu);
}

void Shop::HideSkill() {
  const auto window = selectSkillContainer->get<QDUI_Controller>();
  if (selectSkillContainer->isActiveInHierarchy() && window->show) window->Hide();
}

// The WindowLayer of each of the two windows handles B.
void Shop::frame() {
  // Presses count only in gamepad mode, when no other layer has spent the press, and while the
  // window is both active and marked as shown.
  if (!KeyBinding::menusUseGamepad() || WindowLayer::isPressSpent() ||
      !selectSkillContainer->isActiveInHierarchy() ||
      !selectSkillContainer->get<QDUI_Controller>()->show)
    return;
  const InputDataTriggers& pressed = KeyBinding::Instance->InputData().WasPressed;
  // A hidden button takes no press, so A does nothing for the companion's own skill. If A and X
  // come in the same frame and both buttons are visible, A wins.
  if (pressed.Btn_A.triggered() && shopCell_selectSkillButton->object().isActiveInHierarchy())
    shopCell_selectSkillButton->click();
  else if (pressed.Btn_X.triggered() && shopCell_upgradeSkillButton->object().isActiveInHierarchy())
    shopCell_upgradeSkillButton->click();
}

// --- Buying, upgrading and selecting ---

// A skill can only be in one slot, and not together with incompatible ones.
void Shop::clearSlotsFor(const PetSkill& skill, int slotIndex) {
  for (int slot = 0; slot < PetPassiveSkills::PET_SKILLS_MAX; ++slot) {
    const Ref<PetSkill> held = currentPet->GetPetSkills().at(std::size_t(slot));
    if (!held) continue;
    // The same skill in the target slot is no move: going from slot 1 to slot 2 empties slot 1,
    // but choosing it again in slot 2 leaves it there for Btn_SelectSkill to recognise.
    // Incompatible skills are removed from the target slot too.
    const bool moves = slot != slotIndex && *held == skill;
    if (moves || contains(skill.incompatibleSkills, held))
      currentPet->petSkillsSystem->SetSkill(currentPet, {}, -1, slot);
  }
}

// newLvl is the level after the purchase. The price is checked again at the press, before anything
// is changed, because the button's state dates from when the window was filled.
void Shop::Btn_BuyNewSkill(Ref<PetSkill> skill, int slotIndex, int newLvl) {
  if (!canPay(*skill, newLvl)) return;
  clearSlotsFor(*skill, slotIndex);
  currentPet->SetPetSkill(slotIndex, skill, newLvl);
  pay(*skill, newLvl);
  // Level 0 is the first purchase of a skill; higher levels are upgrades.
  finish(newLvl < 1 ? sfx_OnBuy : sfx_OnUpgrade);
}

// The points are saved first, because refreshPoints can read them back from the saved values. Gems
// go through GameManager during a run and straight into the saved value otherwise.
void Shop::pay(const PetSkill& skill, int lvl) {
  const std::string points = classKey(keys::curPoints, classIndex());
  Prefs::SetInt(points, Prefs::GetInt(points, 0) - skill.GetPricePoints(lvl));
  const int gems = skill.GetPriceGems(lvl);
  if (const auto run = GameManager::Instance) {
    run->AddCrystall(-gems, false, false);
    run->ForceUpdateGoldAndGems();
  } else {
    Prefs::SetInt(keys::gems, Prefs::GetInt(keys::gems, 0) - gems);
  }
  PetUI_controller::refreshPoints(CCM, classIndex());
  if (CCM) CCM->DrawDetails();
  if (MoneyGemsPanel::Instance) MoneyGemsPanel::Instance->OnUpdate();
}

void Shop::Btn_SelectSkill(Ref<PetSkill> skill, int slotIndex, int lvl) {
  clearSlotsFor(*skill, slotIndex);
  // Choosing the skill that the slot already holds takes it out. This is asked after the clearing,
  // which spares a skill that stays in its slot.
  const bool leaves = holds(slotIndex, *skill);
  currentPet->SetPetSkill(slotIndex, leaves ? nullptr : skill, lvl);
  finish(sfx_OnSelect);
}

// Selecting the companion again also updates the companion's values.
void Shop::finish(const Ref<engine::Sound>& clip) {
  if (GameManager::Instance) DungeonSaving::noteExchange();
  const auto screen = PetUI_controller::Instance;
  if (screen && screen->loadedPet) screen->SelectPet(int(screen->curPet));
  HideSkill();
  show::menuSound(clip);
  // Closes without a sound, since that of the exchange has just been started, and sets the slot
  // back to 0.
  Close(false);
}
