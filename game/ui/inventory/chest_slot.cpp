/*
 * Draws one slot of a chest and passes presses on it to the chest window. Initialize draws a
 * bought slot with or without an item; InitializeLocked runs it with no item and then puts the
 * lock on top, keeping the index the slot already has. Both set the locked flag, which decides
 * what a press does: a bought slot reports its index to ChestContainer::Instance, a locked one has
 * it ask about the purchase. The window must therefore exist before a button is pressed.
 */
#include "game/ui/inventory/chest_slot.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/skills/character_skill.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/inventory_slot.h"

COMPONENT(ChestItemSlot, ItemIcon, CountBG, GetItemButton, effectsList, img_overlayCurse,
          LockSprite, EmptyEffectSprite, ColorGet, ColorEmpty, Btn_PutOrGetItem, BuyNewCell)

using engine::as, engine::Ref;

namespace {

// A ring effect that grants a skill shows the skill's icon. Without a skill, it is treated like
// other effects: the buff's icon if the effect uses the buff's description, else its own.
Ref<engine::Picture> pictureOf(const Ref<ItemEffect>& effect) {
  if (const auto gift = as<ItemEffectArt_RingSkill>(effect); gift && gift->resultSkill)
    return gift->resultSkill->skillIcon;
  return effect->UseEffectDescription && effect->effectBuff ? effect->effectBuff->icon()
                                                            : effect->Icon;
}

void drawBackground(const ChestItemSlot& slot, const Ref<SO_Item>& item) {
  if (const auto run = GameManager::Instance; run && run->Inventory)
    slot.get<engine::Image>()->picture = slotBackground(*run->Inventory, item);
}

}  // namespace

void ChestItemSlot::Initialize(Ref<SO_Item> shown, int place) {
  index = place;
  item = shown;
  locked = false;
  drawBackground(*this, item);
  ItemIcon->picture = item ? item->Icon : nullptr;
  ItemIcon->colour = item ? engine::Colour{0.9f, 0.9f, 0.9f, 1} : engine::Colour{0, 0, 0, 0};
  const auto stack = as<SO_ItemUsable>(item);
  display::show(CountBG, bool(stack));
  if (stack) CountBG->object().getInChildren<engine::Label>()->text(std::to_string(stack->count));
  showEffects();
  display::show(img_overlayCurse, item && item->isCursed && !item->curseEffects.empty());
  item ? offer("UI/Words/PickUp", ColorGet) : offer("UI/Words/PutIn", ColorEmpty);
}

void ChestItemSlot::InitializeLocked(bool buyText) {
  // Has to come first, because Initialize clears the locked flag and sets the icon, colour and
  // label that are replaced below. The button is hidden last, since offer shows it.
  Initialize({}, index);
  locked = true;
  ItemIcon->picture = LockSprite;
  ItemIcon->colour = {0, 0, 0, 0.6f};
  offer("UI/Words/buy", ColorGet);
  display::show(GetItemButton, buyText);
}

void ChestItemSlot::offer(const char* term, engine::Colour colour) {
  display::show(GetItemButton, true);
  const auto label = GetItemButton->object().getInChildren<engine::Label>();
  label->text(engine::texts::upper(engine::texts::translate(term)));
  label->colour = colour;
}

// Shows the item's effects and sockets.
void ChestItemSlot::showEffects() {
  const auto gear = as<SO_ItemEquip>(item);
  const auto effects = gear ? gear->GetAllEffects() : std::vector<Ref<ItemEffect>>();
  const std::size_t sockets = gear ? std::size_t(std::max(gear->emptySlotsCount, 0)) : 0;
  // With two effects, one socket and five icons, icons 0 and 1 show effects, icon 2 is a grey
  // socket turned by 45 degrees, and 3 and 4 are switched off. Effects beyond the end of the strip
  // are not shown.
  for (std::size_t i = 0; i < effectsList.size(); ++i) {
    engine::Image& icon = *effectsList[i];
    const bool isEffect = i < effects.size();
    icon.object().setActive(i < effects.size() + sockets);
    icon.picture = isEffect ? pictureOf(effects[i]) : EmptyEffectSprite;
    icon.colour = isEffect ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.5f, 0.5f, 0.5f, 1};
    icon.object().localAngle(isEffect ? 0.f : 45.f);
  }
  if (!effectsList.empty())
    display::show(effectsList[0]->object().parent(), !effects.empty() || sockets > 0);
}

// This and BuyNewCell call each other just for the case they do not handle themselves, so either
// can be wired to the button without an endless loop.
void ChestItemSlot::Btn_PutOrGetItem() {
  locked ? BuyNewCell() : ChestContainer::Instance->BtnSlot_PutItem(index);
}

void ChestItemSlot::BuyNewCell() {
  locked ? ChestContainer::Instance->ShowBuySlotWarning() : Btn_PutOrGetItem();
}
