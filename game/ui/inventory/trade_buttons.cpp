// InventoryManager: the two buttons for selling, buying and moving items, with their prices.
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/foundation/colours.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/prices.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/kit/display.h"

using engine::as, engine::is, engine::Ref;
using engine::texts::translate;
using Item = Ref<SO_Item>;
using States = InventoryManager::InventoryStates;

namespace {

// Without a price, only the caption is shown.
void offer(InventoryManager& bag, const Ref<engine::Button>& button, const std::string& caption,
           bool isPossible, std::optional<Price> price = {}) {
  // Taking the money or the item is not done here: this only sets the look of the button and
  // whether it can be pressed.
  display::show(button, true);
  button->interactable(isPossible);
  const auto text = button->object().child("face/text")->get<engine::Label>();
  text->text(caption);
  text->colour = isPossible ? bag.captionColour : bag.refusedColour;

  // The button passed in decides which price widgets are filled. Anything other than butSellAll
  // uses those of butSell.
  const bool isAll = button == bag.butSellAll;
  const auto label = isAll ? bag.txt_butSellAllPrice : bag.txt_butSellPrice;
  const auto icon = isAll ? bag.img_butSellAllCurrencyIcon : bag.img_butSellCurrencyIcon;
  // The parent is switched, not the label, so whatever else stands beside the price under it goes
  // too. This comes before the return below, or the price of the item drawn before would stay
  // visible.
  label->object().parent()->setActive(price.has_value());
  if (!price) return;
  label->text(engine::texts::number(price->amount, bag.showsTradersItems() ? "0,0" : ""));
  label->colour = isPossible ? moneyColour(price->currency) : tooDear;
  icon->picture =
      price->currency == MoneyType::gems ? bag.icon_currencyGems : bag.icon_currencyGold;
}

}  // namespace

// Worn items have negative indices (see worn::Place), so isCarried tells the bag from the body.
// Apart from CantSell, this only turns buttons on: a case without a branch leaves both as they
// are.
void InventoryManager::drawSellButtons(const Item& item) {
  const bool isCarried = selectedIndex >= 0;
  if (CurrentState == States::crafting || CurrentState == States::smelting) {
    // A berserker's off hand, worn rings and worn items at the smelter get no button here.
    const bool isSecondHand =
        selectedIndex == worn::OffHand && character->charClass == CharacterClasses::BERSERKER;
    const bool isMelted = CurrentState == States::smelting && !isCarried;  // impossible while worn
    if (!isSecondHand && !isMelted && !is<SO_ItemRing>(item))
      offer(*this, butSell, engine::texts::upper(translate("UI/Warning/Choose")), true);
  } else if (isCarried && CurrentState == States::chest) {
    offer(*this, butSell, translate("UI/Words/ToChest"), true);
  } else if (isCarried && isSellingAllowed()) {
    offer(*this, butSell, translate("UI/Words/sell"), true, priceOf(*this, *item));
    // An item worth nothing was just offered as sellable. CantSell redraws the same button as
    // refused, without a price.
    if (item->PriceSell() == 0) return CantSell(0);
    const auto stack = as<SO_ItemUsable>(item);
    int copies = 0;
    // A usable item needs a stack of at least two pieces and must not be passive. For other items
    // CanDestroyOrSellALL decides; the number it fills in is not needed here.
    if (stack ? stack->passive || stack->count < 2 : !CanDestroyOrSellALL(item, copies)) return;
    Price all;
    // Only amounts are added: two entries with bulk prices of 30 and 45 show 75. The currency
    // stays the one that a new Price starts with.
    for (const Item& like : soldTogether(item)) all.amount += bulkPrice(*this, like);
    offer(*this, butSellAll, translate("UI/Words/sellAll"), true, all);
  }
}

void InventoryManager::CantSell(int /*needLvl*/) {
  display::show(butSellAll, false);
  offer(*this, butSell, translate("UI/Words/sell"), false);
}

// Buying one piece and buying all are judged separately. With 5 pieces on offer and room for 3,
// the first button works if one piece can be paid, while the second is shown but refused.
void InventoryManager::DrawBuyScreen(Item item) {
  const Price price = priceOf(*this, *item);
  const int room = carried::roomFor(*character, item), count = carried::pieces(item);
  const bool fits = room > 0;  // the button buys one piece
  offer(*this, butSell, translate("UI/Words/buy"), fits && price.canBePaid(), price);
  // This appends to the description, so the text must be written anew before each call, or the
  // warning would be repeated.
  if (!fits)
    detailsDescription->text(detailsDescription->text() + "\n\n<color=red>" +
                             translate("UI/Warning/NoSpace") + "!</color>");
  if (const Price all = price.times(count); count > 1)
    offer(*this, butSellAll, translate("UI/Words/buyAll"), room >= count && all.canBePaid(), all);
}
