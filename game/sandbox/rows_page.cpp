/*
 * Builds a gallery once at start: copies of the items fill a grid of slots, then some of them fill
 * the rows, and the places fill the previews. The copies are kept in shown_, which later steps
 * read by position, so items have to be added before rows. Selecting a filled slot shows its item
 * on the card, and a gamepad's stick scrolls that card. The popups and the coin come on demand and
 * draw on the same lists.
 */
#include "game/sandbox/rows_page.h"

#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/selection.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/clicks.h"
#include "game/ui/popups/event_popup.h"
#include "game/ui/popups/popup_events_manager.h"
#include "game/ui/rows/inventory_slot.h"
#include "game/ui/rows/item_effect_container.h"
#include "game/ui/rows/item_preview_full.h"
#include "game/ui/rows/item_short_data_ui.h"
#include "game/ui/rows/location_row.h"

COMPONENT(RowsPage, items, curse, slotTemplate, itemTemplate, effectTemplate, placeTemplate,
          coinTemplate, slots, rows, previews, places, card, ShowGift, ShowUnlock, ThrowCoin)

using engine::as;
using engine::Ref;
using engine::SceneObject;

namespace {

// Also the number of cells that addItems counts as one line of the grid.
constexpr int qualities = 5;

// Adds a row that a gamepad can select.
template <class Row>
Row& addRow(const Ref<SceneObject>& model, const Ref<SceneObject>& list) {
  const auto row = engine::spawn(model, list);
  const auto frame = engine::spawn(engine::resources::find<SceneObject>("ui/widgets/focus"), row);
  // Keeps a layout on the row from giving the frame a place of its own.
  frame->add<engine::LayoutElement>().ignoreLayout = true;
  frame->setActive(false);
  row->add<engine::Button>().focusFrame = frame;
  return *row->template get<Row>();
}

}  // namespace

void RowsPage::started() {
  addItems();
  addRows();
  addPlaces();
  // Comes last, when the slots and their listeners exist. Cell 4 is the fifth copy, so a first
  // item that is equipment appears in its highest quality.
  engine::selection::set(slots->child(qualities - 1));
}

void RowsPage::frame() {
  // A tilt of up to 0.2 either way is ignored, so a stick that rests slightly off centre doesn't
  // move the card.
  for (const auto& pad : engine::input::gamepads())
    if (const float tilt = engine::input::padAxis(pad.id, "righty"); std::abs(tilt) > 0.2f)
      card->Scroll(tilt);
}

void RowsPage::addItems() {
  for (const Ref<SO_Item>& model : items)
    for (int i = 0; i < (as<SO_ItemEquip>(model) ? qualities : 1); ++i) {
      // Count, quality and marks are set on the copy, while ShowGift and ShowUnlock go on reading
      // the models.
      const auto item = ItemDrop::ItemCopy(model);
      // The counts run 2, 5, 8, 11, 14 and start again: position 7 gives 7 % 5 * 3 + 2 = 8.
      if (const auto stack = as<SO_ItemUsable>(item)) stack->count = int(shown_.size()) % 5 * 3 + 2;
      if (const auto gear = as<SO_ItemEquip>(item)) {
        gear->ChangeQuality(Qualities(i), true, true);
        gear->AddEffectLevels();
      }
      // Remainders, so that these marks appear in all columns.
      item->isLocked = shown_.size() % 11 == 6;
      // Positions count from 0. Locks fall on 6, 17 and 28, in columns 1, 2 and 3; hidden marks
      // fall on 12, 25 and 38, in columns 2, 0 and 3.
      item->isHidden = shown_.size() % 13 == 12;
      item->isCursed = as<SO_ItemEquip>(item) && shown_.size() % 7 == 2;
      if (item->isCursed) item->curseEffects = {curse};
      // Up to here shown_.size() is the position of the new item, so the remainders above must be
      // taken before it is appended.
      addSlot(shown_.emplace_back(item));
    }
  while (slots->childCount() % qualities != 0) addSlot({});
}

// Adds a cell that is independent of the hero's bag.
void RowsPage::addSlot(Ref<SO_Item> item) {
  const auto slot = engine::spawn(slotTemplate, slots)->get<InventorySlot>();
  // The new slot is already a child of the grid, so its index is the count less one.
  slot->Initialize(slots->childCount() - 1, item);
  RightClick& clicks = *slot->get<RightClick>();
  engine::Button& button = *slot->get<engine::Button>();
  // Has to come before the page adds its own listener below, which would be cleared as well.
  for (auto* event :
       {&clicks.leftClick, &clicks.middleClick, &clicks.rightClick, &button.onSelected})
    event->clear();
  // An empty cell gets no listener, so selecting it leaves the card and the chosen mark as they
  // are.
  if (item) button.onSelected.add(this, [=, this] { choose(slot, item); });
}

void RowsPage::choose(Ref<InventorySlot> slot, Ref<SO_Item> item) {
  // Switches the mark off in the other slots in the same pass, so one slot at most is marked.
  for (SceneObject* other : slots->children())
    other->child("chosen")->setActive(other == &slot->object());
  slot->AnimateIconSize(0.12f, 0.25f);
  const auto gear = as<SO_ItemEquip>(item);
  card->ShowItemPreview(item, gear ? gear->Quality : Qualities::COMMON1, 0);
}

void RowsPage::addRows() {
  const auto effectRow = [&]() -> auto& {
    return addRow<ItemEffectContainer>(effectTemplate, rows);
  };
  // at() throws with fewer than five copies; a single piece of equipment is enough.
  addRow<ItemShortDataUI>(itemTemplate, rows).Initialize(shown_.at(qualities - 1), 1);
  for (const Ref<SO_Item>& item : shown_) {
    const auto stack = as<SO_ItemUsable>(item);
    if (!stack) continue;
    addRow<ItemShortDataUI>(itemTemplate, rows).Initialize(item, stack->count);
    // The time is set on a clone, so the item's own effect stays unchanged.
    const auto buff = engine::clone(stack->effect);
    buff->timeReal(buff->time());
    effectRow().Initialize(buff, 1, false, true, 1);
  }
  // The last three rows show the special cases: a curse, a hidden effect and an empty row.
  effectRow().Initialize(curse);
  effectRow().InitializeHiddenEffect({});
  effectRow().InitializeEmpty();
}

void RowsPage::addPlaces() {
  const auto addPreview = [&] {
    return engine::spawn(placeTemplate, previews)->get<LocationPreview>();
  };
  constexpr std::pair<int, int> floors[] = {{1, 99}, {3, 7}, {5, 99}};
  const auto entries = places->getAllInChildren<LocationsClass>();
  for (std::size_t i = 0; i < entries.size(); ++i) {
    entries[i]->Init(int(i));
    // The ranges repeat after three entries, so entry 3 gets 1 to 99 again.
    const auto [first, last] = floors[i % std::size(floors)];
    addPreview()->Initialize(first, last, entries[i]->icon);
  }
  addPreview()->InitializeAsMod(engine::resources::all<TowerMod>().front(), true);
}

// Needs a started page with at least five copies, because it reads shown_.
void RowsPage::ShowGift() {
  PopupEventsManager::Instance()->ShowPopup("Quests/Messages/GreatJob", "UI/Pause/HelloWorldText",
                                            {shown_.at(qualities - 1), items.back()}, {1, 3});
}

void RowsPage::ShowUnlock() {
  // Successive calls walk through the items and start again at the end. The count rises only in
  // the last line, so item and type come from the same number: with four items, the fifth call
  // shows item 0 with type 4.
  const SO_Item& item = *items.at(std::size_t(unlocks_) % items.size());
  GameManager::Instance->popup_NewUnlocked->Show(
      item.Icon, engine::texts::upper(engine::texts::translate("UI/Words/GetBlueprintPopup")),
      item.InGameTitle(), Popup_NewUnlocked::Types(unlocks_++ % 6));
}

// For show: the coin adds no money.
void RowsPage::ThrowCoin() {
  const auto coin = engine::spawn(coinTemplate, &object())->get<BaseCoinsUpper>();
  // The coin is a child of this object, so its target is converted to this object's coordinates.
  coin->targetPosition =
      object().pointToLocal(MoneyGemsPanel::Instance->GetTextTransform()->position());
  coin->Initialize();
}
