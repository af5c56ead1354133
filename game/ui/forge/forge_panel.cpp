// CraftingForgeUI: the slots, the preview and the prices.
#include "engine/scene/children.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/nouns.h"
#include "game/foundation/replace_text.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/hud/effect_icon.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"

using engine::as, engine::coloured, engine::Ref;
using engine::texts::lower, engine::texts::translate, engine::texts::upper;
using forge::Item, forge::Work;
using Forge = CraftingForgeUI;

namespace {

// Draws the forge screen from the two selected items: both slots, the progress bar, the result
// preview and the two price buttons. UpdateStats is the entry point and redraws all of it. It has
// forge::plan work out once what the two items would make, then hands that one Work to every later
// step. Steps that run later may overwrite what earlier ones wrote, above all the title, so their
// order matters. The small text helpers at the end of the helper section serve the forge's other
// screens too.
constexpr engine::Colour iconTint{0.8f, 0.8f, 0.8f, 1}, silhouette{0.04f, 0.04f, 0.04f, 0.9f};
constexpr engine::Colour emptyStrip{1, 0.4f, 0, 1}, orange{1, 0.65f, 0, 1};

// Tests the item's class from gear down to material. A null item fails each cast and ends with the
// empty background.
Ref<engine::Picture> backgroundOf(const Item& item) {
  const InventoryManager& bag = *GameManager::Instance->Inventory;
  if (const auto gear = as<SO_ItemEquip>(item))
    return bag.QualitySlotBg.at(std::size_t(gear->Quality));
  if (const auto usable = as<SO_ItemUsable>(item))
    return usable->passive ? bag.SlotBg_Passives : bag.SlotBg_Consumables;
  const auto material = as<SO_ItemTrash>(item);
  if (!material) return bag.SlotBg_Empty;
  // Grades 1 to 4 share the gear backgrounds, and this test comes first, so a material of grade 2
  // gets background 2 even if it has ArtEffects.
  if (const int grade = int(material->Quality); grade >= 1 && grade <= 4)
    return bag.QualitySlotBg.at(std::size_t(grade));
  return material->Quality != Qualities::TREASURES && material->ArtEffects.empty()
             ? bag.SlotBg_Material
             : bag.SlotBg_Treasures;
}

// An empty slot loses its picture and colour as well, so nothing of the former item is left if the
// image is enabled again.
void drawIcon(engine::Image& icon, const Item& item) {
  icon.picture = item ? item->Icon : nullptr;
  icon.colour = item ? iconTint : forge::unseen;
  icon.setEnabled(static_cast<bool>(item));  // an icon without a picture would be a white square
}

void drawSlot(Forge& screen, bool first) {
  const Item item = first ? screen.selectedItem_1 : screen.selectedItem_2;
  const auto strip = first ? screen.root_itemEffects_1 : screen.root_itemEffects_2;
  drawIcon(first ? *screen.img_item_1 : *screen.img_item_2, item);
  display::show(first ? screen.img_itemCursed_1 : screen.img_itemCursed_2,
                item && item->isCursed && !item->curseEffects.empty());
  // The strip's own image is only coloured while the slot is empty. Its first child goes with that
  // state and must survive the cleanup below, which starts at index 1.
  strip->get<engine::Image>()->colour = item ? forge::unseen : emptyStrip;
  strip->child(0)->setActive(!item);
  engine::destroyChildren(*strip, 1);
  Forge::DrawItemBackground(item, first ? screen.img_itemBG_1 : screen.img_itemBG_2);
  screen.DrawItemEffects(item, strip);
}

// The cases run from special to general, and the first match draws and returns. The fixed cases
// pass a need of 1, so the division by need stays defined.
void drawProgress(Forge& screen, const Work& work) {
  const auto draw = [&](const std::string& text, int now, int then, int need) {
    screen.text_upgradeProgress->text(text.empty() ? ""
                                                   : translate("UI/Words/Progress") + ": " + text);
    screen.img_progress->fillAmount(float(now) / float(need));
    screen.img_progress_temp->fillAmount(float(then) / float(need));
  };
  const auto gear = forge::asGear(screen.selectedItem_1);
  // Points only count if the work can be done. Otherwise the second bar stops at the same place as
  // the first.
  const int added = work.canCraft ? work.points : 0;
  if (const auto piece = as<SO_ItemEquip>(screen.selectedItem_1);
      piece && piece->Quality == Qualities::LEGENDARY5)
    return draw(coloured("orange", lower(translate("UI/Warning/ForgeFinished"))), 1, 1, 1);
  if (work.isRecipe())
    return draw(coloured("orange", lower(translate("UI/Words/NewItem"))), 0, added, 1);
  if (!gear && work.kind == Work::Kind::None) return draw("", 0, 0, 1);

  // With 3 points of 10 and 2 to be added, the bars fill to 0.3 and 0.5 and the text ends with an
  // orange (+2).
  const int now = gear ? gear->upgradeProgress : 0, need = gear ? gear->NextQualityProgress() : 1;
  draw(std::to_string(now) + " " + translate("UI/Words/ofCount") + " " + std::to_string(need) +
           (added > 0 ? coloured("orange", " (+" + std::to_string(added) + ")") : ""),
       now, now + added, need);
}

void drawResult(Forge& screen, const Work& work) {
  const bool both = screen.selectedItem_1 && screen.selectedItem_2;
  // Work that only adds points leaves the item as it is, so the preview shows the first item
  // itself.
  const Item result = work.addsOnlyPoints() ? screen.selectedItem_1 : work.result;
  Forge::DrawItemBackground(result, screen.img_resultPreview_BG);
  drawIcon(*screen.img_resultPreview, work.canCraft ? result : nullptr);
  std::string title;
  if (!work.canCraft) {
    title = forge::dashed(
        upper(translate(both ? "UI/Warning/ForgeCantCreate" : "UI/Warning/ForgeAddItem")));
  } else if (work.isRecipe() && !screen.IsRecipeKnown(work.recipeType, work.recipeIndex)) {
    // Must come after drawIcon, which sets the normal tint. The dark shape and the question marks
    // keep an undiscovered recipe secret until it has been forged.
    screen.img_resultPreview->colour = silhouette;
    title = "- ? ? ? -";
  } else {
    title = work.kind == Work::Kind::Brew ? result->titleLocalized.text()
                                          : upper(result->InGameTitle());
  }
  screen.text_itemTitle->text(title);
  // Red is kept for two items that don't go together. With a slot still empty the title only asks
  // for an item and stays orange.
  screen.text_itemTitle->colour = work.canCraft || !both ? orange : forge::red;
  screen.text_itemPlus->text(work.canCraft ? "+" : "x");
  screen.text_itemPlus->colour = work.canCraft ? forge::white : forge::red;
}

void offer(engine::Button& button, const Work& work, int price, bool can) {
  button.interactable(can);
  // No result leaves the price blank, and a price below 1 is written as a dash.
  forge::writePrice(button, !work.result ? "" : price < 1 ? "-" : display::amountText(price));
}

}  // namespace

std::string forge::dashed(const std::string& text) { return "- " + text + " -"; }

// A level of 0 or less names the building alone. Level 4 adds the short word for level and the 4
// in brackets.
std::string forge::requirement(const char* building, int level) {
  std::string text =
      replaceAll(translate("UI/Other/RequiresBuildingSimple"), "{[BUILDING]}", translate(building));
  if (level > 0)
    text += " (" + nounInside(translate("UI/Words/LvlShort")) + " " + std::to_string(level) + ")";
  return dashed(text);
}

void forge::writePrice(const engine::Button& button, const std::string& text) {
  // The path follows the object names inside the button, so renaming one of them there means
  // changing it here too.
  button.object().child("face/cost/TextPrice")->get<engine::Label>()->text(text);
}

void Forge::DrawItemBackground(Item item, Ref<engine::Image> BG) {
  // The forging animation raises this alpha together with the icon's. Each redraw sets it back to
  // 0 here.
  BG->colour.a = 0;
  BG->object().parent()->get<engine::Image>()->picture = backgroundOf(item);
}

// Only appends icons. The caller has to clear the old ones first, as drawSlot does.
void Forge::DrawItemEffects(Item item, Ref<engine::SceneObject> effectsRootLocal) {
  const auto addIcon = [&] {
    return engine::spawn(itemEffectTemplate, effectsRootLocal)->get<EffectIcon>();
  };
  forge::withEffectList(item, [&](auto& gear) {
    for (const auto& effect : gear.effects) addIcon()->Init(effect);
  });
  if (const auto usable = as<SO_ItemUsable>(item); usable && usable->effect)
    addIcon()->Init(usable->effect, false);
}

// Call this after any change to the selected items or their effects, since nothing here watches
// them.
void Forge::UpdateStats() {
  drawSlot(*this, true);
  drawSlot(*this, false);
  const bool any = selectedItem_1 || selectedItem_2;
  display::show(img_item_2->object().parent(), any);
  display::show(root_itemEffects_2, any);
  display::show(text_itemPlus, any);

  const Work work = forge::plan(*this);
  drawProgress(*this, work);
  drawResult(*this, work);
  // An empty text means no objection. Any other text replaces the title that drawResult has just
  // written, so this has to run after it.
  std::string objection = forge::drawComparison(*this, work);
  // A missing alchemist outranks whatever the comparison objected to.
  if (work.lacksAlchemist) objection = forge::requirement("Fortress/Buildings/CampForgeAlchemist");
  if (!objection.empty()) {
    text_itemTitle->text(objection);
    text_itemTitle->colour = forge::red;
  }
  forge::drawDescription(*this, work);

  // An objection blocks both buttons even where the plan itself could be carried out, for example
  // when the smith's level is too low.
  const bool canBuy = work.canCraft && objection.empty();
  const forge::Price own = forge::purse();
  offer(*btn_buy_gold, work, work.price.gold, canBuy && own.gold >= work.price.gold);
  offer(*btn_buy_gems, work, work.price.gems, canBuy && own.gems >= work.price.gems);
  text_ownGold->text(display::amountText(own.gold));
  text_ownGems->text(display::amountText(own.gems));
}
