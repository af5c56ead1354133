/*
 * Draws one row of the quick sell list, bright while ticked and dimmed while not, with the price
 * of the whole stack. Initialize sets the item and draws it as ticked. After that, each click goes
 * through Btn_ChangeState, which redraws the row and then calls OnChangeState. The list keeps
 * ticks of its own, so it must follow each call for its sum to match the rows.
 */
#include "game/ui/inventory/quick_sell_row.h"

#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/carried.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/hud/counters.h"
#include "game/ui/rows/item_effect_container.h"

COMPONENT(ItemPreview_QuickSell, img_icon, text_title, text_price, btn_changeState,
          btnSprite_enabled, btnSprite_disabled, effectsRoot, effectsTemplate, Btn_ChangeState)

using engine::as, engine::Colour;

// Returns the row itself, so that the caller can set OnChangeState in the same statement.
ItemPreview_QuickSell& ItemPreview_QuickSell::Initialize(engine::Ref<SO_Item> newItem) {
  item = newItem;
  UpdateState(true);
  return *this;
}

void ItemPreview_QuickSell::UpdateState(bool newState) {
  if (!item) return;
  state = newState;
  const int count = carried::pieces(item);
  img_icon->picture = item->Icon;
  img_icon->colour = state ? Colour{1, 1, 1, 1} : Colour{0.5f, 0.5f, 0.5f, 1};

  // Filled in while the title is built, so the colour can only be set after the text.
  Colour own;
  text_title->text(GameManager::GetItemTitleAndColor(item, own) +
                   (engine::is<SO_ItemUsable>(item) ? " (x" + std::to_string(count) + ")" : ""));
  const float dim = state ? 0 : 0.4f;
  text_title->colour = {own.r - dim, own.g - dim, own.b - dim, 1};
  text_price->text(std::to_string(item->PriceSell() * count));
  text_price->colour = state ? moneyColour(MoneyType::gold) : Colour{1, 1, 1, 1};
  as<engine::Image>(btn_changeState->graphic)->picture =
      state ? btnSprite_enabled : btnSprite_disabled;

  const auto gear = as<SO_ItemEquip>(item);
  if (!gear || gear->EffectsCount() == 0) return effectsRoot->setActive(false);
  // This runs again on each tick, and without clearing, the effects would pile up.
  engine::destroyChildren(*effectsRoot);
  auto effects = gear->GetAllEffects();
  // Weapon effects come first. Within both groups the order stays as it was.
  std::ranges::stable_partition(effects,
                                [](auto& one) { return engine::is<ItemEffectWeapon>(one); });
  for (const auto& effect : effects)
    engine::spawn(effectsTemplate, effectsRoot)
        ->get<ItemEffectContainer>()
        ->Initialize(effect, true, false, nullptr);
}

void ItemPreview_QuickSell::Btn_ChangeState() {
  UpdateState(!state);
  if (OnChangeState) OnChangeState();
}
