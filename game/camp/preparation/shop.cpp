// ItemsShopManager: the tabs, the list of items, and the smith's equipment.
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/hero_stats.h"
#include "game/camp/preparation/shelves.h"
#include "game/combat/effects/effect_asset.h"
#include "game/flow/exchange.h"
#include "game/foundation/colours.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/lists.h"
#include "game/foundation/nouns.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/items/item_effect.h"
#include "game/persistence/records.h"
#include "game/ui/companions/hiring_panel.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/help.h"
#include "game/ui/popups/warning_consumable.h"

using engine::as, engine::Colour, engine::Ref;
using engine::texts::number, engine::texts::translate, engine::texts::upper;
using Prefs = FileBasedPrefs;
using Panel = ItemsShopManager;
using Types = Panel::equipmentTypes;

namespace {

// For example, "Armour: +3".
std::string line(const char* term, const std::string& value) {
  return translate(std::string("UI/Inventory/") + term) + ": " + value;
}

// Describes an item for the second hand. Its two numbers mean different things to each class:
// Armor is shown as armour to warriors, as mana to wizards and as damage by default. DamageDefence
// is a fraction, so 0.25 reads as 25%.
std::string describe(const SO_ItemShield& item, int hero) {
  const std::string armour = "+" + number(item.Armor);
  const std::string share = number(item.DamageDefence * 100) + "%";
  switch (CharacterClasses(hero)) {
    case CharacterClasses::WARRIOR:
      return line("ArmorDefence_short", armour) + "\n" + line("ShieldDefence_short", "+" + share);
    case CharacterClasses::WIZARD:
      return line("ManaMod_short", armour) + "\n" + line("ManaReduce_short", "-" + share);
    case CharacterClasses::NECROM:
      return item.GetDescription(false);
    default:
      return line("Damage_short", armour);
  }
}

// Chooses the text by the real type of the item. What is neither head, body nor weapon must be a
// SO_ItemShield, because the result of the last cast is used directly.
std::string describe(const Ref<SO_ItemEquip>& item, int hero) {
  // FOW_main is shown in quarters: a value of 4 reads as 100%, and 5 as 125%.
  if (const auto head = as<SO_ItemHead>(item))
    return line("ArmorDefence_short", "+" + std::to_string(head->Armor)) + "\n" +
           line("HelmetView_short", number(head->FOW_main * 0.25f * 100) + "%");
  if (const auto body = as<SO_ItemBody>(item))
    return line("ArmorDefence_short", "+" + std::to_string(body->Armor)) + "\n" +
           line("Speed_short", number(body->Speed) + "%");
  // Half of SpeedAttack is shown as a percentage, so 0.2 reads as +10%. A negative value brings
  // its own sign, and zero gets none.
  if (const auto weapon = as<SO_ItemWeapon>(item))
    return line("Damage_short", number(weapon->_damageMin) + "-" + number(weapon->_damageMax)) +
           ",  " +
           line("Speed_short",
                (weapon->SpeedAttack() > 0 ? "+" : "") + number(weapon->SpeedAttack() * 50) + "%") +
           "\n" + line("Crit_short", std::to_string(weapon->CriticalChance) + "%");
  return describe(*as<SO_ItemShield>(item), hero);
}

// Returns a copy with the effects that the item will have.
Ref<SO_ItemEquip> copyWithEffects(const Ref<SO_ItemEquip>& item) {
  // The effects are set up on a copy, so that drawing a row leaves the listed item as it is.
  const auto ware = engine::clone(item);
  ware->InitializeEffects();
  return ware;
}

// Returns the names of all effects, after a line break.
std::string powersOf(const SO_ItemEquip& item) {
  // The first name brings the line break and later ones a comma, so an item without effects adds
  // no empty line.
  std::string names;
  for (const auto& effect : item.GetAllEffects())
    names += (names.empty() ? "\n" : ", ") + effect->GetTitle();
  return names;
}

// A row has a fixed set of icon widgets. Those without an effect are hidden, and effects beyond
// the last widget get no icon.
void showIcons(const BuyButton& row, const SO_ItemEquip& item) {
  const auto effects = item.GetAllEffects();
  for (std::size_t i = 0; i < row.effects.size(); ++i) {
    display::show(row.effects[i], i < effects.size());
    if (i >= effects.size()) continue;
    const ItemEffect& effect = *effects[i];
    row.effects[i]->getInChildren<engine::Image>()->picture =
        effect.UseEffectDescription && effect.effectBuff ? effect.effectBuff->icon() : effect.Icon;
  }
}

}  // namespace

// --- Tabs ---

void Panel::TabButton(int newTab) {
  constexpr int exchange = 5;  // opens a window instead of a page
  // The tab must not change while a question is open, because WarningComplete uses it to decide
  // which deal was confirmed.
  if (display::isShown(BuyWarning) || WarningConsumable->IsActive()) return;
  // Returns before the tab is changed or stored, so the page below stays and 5 is not remembered
  // as the selected tab.
  if (newTab == exchange) return MoneyGemsPanel::Instance->OpenExchange();
  tab = ShopTabs(newTab);
  UpdateTabsImages();
  UpdateShopDisplay();
  Prefs::SetInt(keys::ItemsShopManager_selectedTabMain, newTab);
  if (initialized) show::soundEverywhere(sfx_changeTabMain);
}

void Panel::UpdateTabsImages() {
  for (int i = 0; i < int(tabs.size()); ++i) {
    const bool isOpen = i == int(tab);
    tabs[std::size_t(i)]->get<engine::RectTransform>()->realHeight(isOpen ? 90 : 85);
    tabs[std::size_t(i)]->colour = isOpen ? Colour{1, 1, 1, 1} : grey(0.5f);
  }
}

// Supplies are for player 0. Without a KeyBinding no other player can be told apart, so the answer
// is yes.
bool Panel::canBuySupplies() {
  return !KeyBinding::Instance || KeyBinding::Instance->lastActivePlayer() == 0;
}

void Panel::UpdateTabs() {
  const auto showTab = [&](ShopTabs which, bool on) {
    display::show(tabs.at(std::size_t(which)), on);
    // If the open tab disappears, the player is sent to the attributes, so that no page stays open
    // without its tab. TabButton also stores that choice.
    if (!on && tab == which) TabButton(int(ShopTabs::Attributes));
  };
  // A run that can be resumed shows this tab even without a smith, but listEquipment still opens
  // no list at smith level 0.
  showTab(ShopTabs::Equipment, shelves::smithLevel() >= 1 || dung);
  showTab(ShopTabs::PassiveSkills, dung && !dung->passiveSkillsList.empty());
  showTab(ShopTabs::Items, canBuySupplies());
  showTab(ShopTabs::Pets, Prefs::GetInt(keys::bld_animals) > 0 && canBuySupplies());
  // Comes after the checks above, since they may have moved the player away from this tab.
  if (tab == ShopTabs::PassiveSkills) UpdatePassiveSkills();
}

// Shows the page of the current tab, hides the others and fills the shown one with fresh data. It
// relies on tab being set already, as TabButton does.
void Panel::UpdateShopDisplay() {
  display::show(AttributesScreen, tab == ShopTabs::Attributes);
  display::show(PassiveSkillsScreen, tab == ShopTabs::PassiveSkills);
  display::show(EquipmentShopScreen, tab == ShopTabs::Equipment);
  display::show(InventorySlotsScreen, tab == ShopTabs::Items);
  display::show(PetStatsScreen, tab == ShopTabs::Pets);
  const bool isItems = tab == ShopTabs::Items;
  display::show(itemsTabsButtons.at(0)->object().parent(), isItems);
  display::show(itemsTabs_GamepadIconsContainer, isItems && KeyBinding::menusUseGamepad());
  // Only the items page keeps the list window open here. The equipment page starts with its slots,
  // and listEquipment opens the window once a type is chosen.
  if (!isItems) display::close(Shop);
  switch (tab) {
    case ShopTabs::Attributes:
      CCManager->UpdateAttributes();
      break;
    case ShopTabs::PassiveSkills:
      UpdatePassiveSkills();
      break;
    case ShopTabs::Equipment:
      UpdateEquipmentSlots();
      break;
    case ShopTabs::Items:
      // Opening this page counts as having seen the new supplies, so their mark is cleared for
      // later visits too.
      Prefs::SetInt(keys::NewUsable, 0);
      display::show(NewUsables, false);
      listItems();
      break;
    case ShopTabs::Pets:
      if (CCManager->PetsUI) CCManager->PetsUI->CheckMyPet();
      break;
  }
  CCManager->DrawDetails();
  DrawSlots();
}

// --- The list ---

void Panel::ShowShop(bool show) {
  // Read before anything is opened or closed, because the sounds and the update of the hero depend
  // on the earlier state.
  const bool wasOpen = display::isShown(Shop);
  DrawSlots();
  UpdateEquipmentSlots();
  if (!show) {
    if (wasOpen) play(SfxCloseShop);
    if (wasOpen && tab == ShopTabs::Equipment)  // the new equipment must be visible on the hero
      CCManager->CharacterStats->UpdateStats(CCManager->classIndex, false, true);
    return display::close(Shop);
  }
  if (!wasOpen) display::open(Shop);
  // Must be set before UpdateShopDisplay, which may build the list: endList uses the flag up to
  // decide where the list is scrolled to.
  beginsAtTop_ = true;
  play(SfxOpenShop);
  UpdateShopDisplay();
}

// Starts a list by removing the old rows. Callers then add rows with addWare and finish with
// endList, which arranges and scrolls them.
void Panel::beginList(const std::string& title) {
  engine::destroyChildren(ScrollContentTransform->object());
  // Makes two columns: content 600 wide gives cells of 600 / 2 - 8 = 292, which leaves 16 for the
  // gaps.
  ScrollContentTransform->get<engine::LayoutGroup>()->cell = {
      ScrollContentTransform->realSize().x / 2 - 8, 140};
  Title->text(upper(title));
  // Read once for the whole list. addWare compares prices with this number, so after a payment the
  // list must be drawn again to get its buttons right.
  drawnGems_ = Prefs::GetInt(keys::gems);
}

void Panel::endList(const std::string& info) {
  BuyGemsAdsWarn->text(info);
  // The rows must be in place before the view is scrolled, because the position is a fraction of
  // the content's height.
  engine::layout::rebuild(ScrollContentTransform);
  const auto view = ScrollShop->object().getInParents<engine::ScrollView>();
  // Takes the request of ShowShop and clears it. Only the first list after opening starts at the
  // top, which is 1; a redraw keeps the position of the scroll bar.
  isNewList_ = std::exchange(beginsAtTop_, false);
  view->value({0, isNewList_ ? 1 : ScrollShop->value()});
  // The previous routine was started for rows that are now gone, so it must end before a new one
  // waits to select a row.
  stop(selecting_);
  selecting_ = start(Wait_GamepadShopSelection());
}

// Equipment and pets are drawn directly, since UpdateShopDisplay would close the list window on
// those tabs.
void Panel::redrawList() {
  if (tab == ShopTabs::Equipment) return listEquipment(equipmentTab);
  if (tab == ShopTabs::Pets) return listPets();
  UpdateShopDisplay();
}

// Adds a row that can be clicked if the player has enough gems. Callers change the rest.
BuyButton& Panel::addWare(const SO_Item& item, int ware, void (Panel::*click)(int)) {
  // The ware is an index into the caller's own list. It ends the row's name, as in "~3", and is
  // handed to the click method. The row lives until the next beginList.
  const auto row = engine::spawn(BuyButtonGO, Ref(&ScrollContentTransform->object()));
  row->name = BuyButtonGO->name + "~" + std::to_string(ware);
  BuyButton& shown = *row->get<BuyButton>();
  shown.Title->text(item.titleLocalized.text());
  shown.Icon->picture = item.Icon;
  shown.Price->text(std::to_string(gemsFor(item)));
  shown.EquipState->text("");
  row->get<engine::Button>()->interactable(drawnGems_ >= gemsFor(item));
  row->get<engine::Button>()->onClick.add(
      this, std::function([this, ware, click] { (this->*click)(ware); }));
  return shown;
}

void Panel::ShowHelp() {
  if (Help::Instance) Help::Instance->HelpShowLocalized(translate("Tips/Other/HelpShopEquipment"));
}

// --- Equipment ---

namespace {

void showState(const BuyButton& row, const std::string& state) {  // in place of a price
  row.EquipState->text(state);
  row.Price->text("");
  row.GemsIcon->colour.a = 0;
}

// For wares that are sold but whose blueprint hasn't been found: the name, the values and the
// price are all withheld.
void showUnknown(const BuyButton& row, const auto& word, Colour iconColour) {
  showState(row, word("UI/Words/NotFound"));
  row.Title->text(word("UI/Words/Closed"));
  row.Description->text("???");
  row.EquipState->colour = grey(0.5f);
  row.Icon->colour = iconColour;
  // Overrules addWare, which enables the button whenever the player has enough gems.
  row.get<engine::Button>()->interactable(false);
}

// Fills the row from the item's record. Above 100 the item is worn, below 0 it lies in the chest,
// from 1 to 100 it is for sale, and at 0 it can't be clicked.
void showFound(const BuyButton& row, const Ref<SO_ItemEquip>& item, int hero, const auto& word) {
  const auto ware = copyWithEffects(item);
  row.Description->text(describe(ware, hero) + powersOf(*ware));
  showIcons(row, *ware);
  const int value = shelves::record(*item), most = shelves::durability(*item);
  // With a durability of 5, records of 103 and -3 both read (3/5), while a ware for sale at 1
  // reads (5/5).
  const int left = value > shelves::worn ? value - shelves::worn : value < 0 ? -value : most;
  if (value != 0)
    row.Title->text(item->titleLocalized.text() + "<color=#9A93A8> (" + std::to_string(left) + "/" +
                    std::to_string(most) + ")</color>");
  // A ware for sale keeps the price and the button state that addWare gave it.
  if (value > 0 && value <= shelves::worn) return;
  if (value != 0)
    showState(row, word(value > 0 ? "UI/Inventory/IsEquipped" : "UI/Inventory/IsPurchased"));
  // Owned items can be clicked however few gems are left, since wearing them or taking them off is
  // free.
  row.get<engine::Button>()->interactable(value != 0);
}

}  // namespace

void Panel::listEquipment(Types type) {
  const int hero = CCManager->classIndex;
  if (shelves::smithLevel() == 0) return;
  shelves::visitShelf(type, hero, [&](const auto& shelf) {
    // Set inside the visit, so a type for which this hero has no shelf leaves the chosen type and
    // the window as they were.
    equipmentTab = type;
    CCManager->DrawDetails();  // closes an open item card
    display::open(Shop);
    beginList(translate("Tips/OnSelect/TabsEquipment"));
    const std::string mark = std::string(engine::enumName(CharacterClasses(hero)));
    // The marks for new heads and bodies are shared by all heroes. Weapons and second hands have
    // one per class, such as NewWeaponWARRIOR.
    Prefs::SetInt(type == Types::Head     ? "NewHead"
                  : type == Types::Body   ? "NewBody"
                  : type == Types::Weapon ? "NewWeapon" + mark
                                          : "NewShield" + mark,
                  0);
    const auto word = [&](const char* term) {
      return type == Types::Head ? upper(translate(term)) : translate(term);
    };
    const auto& sold = (*SO_ItemsDB).*shelf.sold;
    const auto& found = (*SO_ItemsDB).*shelf.found;
    // Each row carries its index in sold, which BuyEquipmentButton looks up in the same list.
    // Unknown items therefore get a row too, instead of being skipped.
    for (int i = 0; i < int(sold.size()); ++i) {
      const auto& item = sold[std::size_t(i)];
      const BuyButton& row = addWare(*item, i, &Panel::BuyEquipmentButton);
      if (contains(found, item))
        showFound(row, item, hero, word);
      else
        showUnknown(row, word, IconColorNotFounded);
    }
    // In split screen, heads and bodies get a note about sharing in place of the blueprint count.
    const bool isShared =
        KeyBinding::isSplitScreen() && (type == Types::Head || type == Types::Body);
    if (isShared) return endList(translate("UI/Shop/SharedGear"));
    endList(word("UI/Words/FoundBlueprints") + ": " + std::to_string(found.size()) + " " +
            translate("UI/Words/ofCount") + " " + std::to_string(sold.size()));
  });
}

namespace {

// Puts worn items into the chest, with their remaining runs.
template <class List>
void markAsNotWorn(const List& sold) {
  // A record of 103 becomes 100 - 103 = -3. Items for sale or already in the chest keep their
  // records.
  for (const auto& item : sold)
    if (const int value = shelves::record(*item); value > shelves::worn)
      shelves::record(*item, shelves::worn - value);
}

}  // namespace

// A ware for sale leads to a question first. An owned item is put on or taken off at once, without
// payment.
void Panel::BuyEquipmentButton(int ware) {
  // Kept for buyEquipment, which runs only after the question has been confirmed.
  index = ware;
  shelves::visitShelf(equipmentTab, CCManager->classIndex, [&](const auto& shelf) {
    const auto& sold = (*SO_ItemsDB).*shelf.sold;
    const auto item = sold.at(std::size_t(ware));
    const int value = shelves::record(*item);
    if (value >= 0 && value <= shelves::worn) return askToBuy(*item);
    // Since value was read earlier, it still tells where the item was. A worn item at 103 just
    // ends at -3 here; one from the chest at -3 becomes 100 + 3 = 103 on the next line, after
    // whatever was worn has made room.
    markAsNotWorn(sold);
    if (value < 0) shelves::record(*item, shelves::worn - value);
    PlayItemSFX(item, value < 0);
    ShowShop(false);
    CCManager->DrawDetails();
  });
}

void Panel::buyEquipment() {
  shelves::visitShelf(equipmentTab, CCManager->classIndex, [&](const auto& shelf) {
    const auto& sold = (*SO_ItemsDB).*shelf.sold;
    const SO_ItemEquip& item = *sold.at(std::size_t(index));
    const int value = shelves::record(item);
    // The record is checked before pay is called, so no gems are taken for an item that is not for
    // sale.
    if (value <= 0 || value > shelves::worn || !pay(gemsFor(item))) return;
    // The bought item's own record is at most 100 here, so this affects only what was worn before.
    // A new item that lasts 5 runs is then stored as 105.
    markAsNotWorn(sold);
    shelves::record(item, shelves::worn + shelves::durability(item));
  });
}

void Panel::PlayItemSFX(const Ref<SO_ItemEquip>& item, bool equip) {
  if (!SFXController::Instance) return;
  engine::log::info("PlayItemSFX: " + item->titleLocalized.text() + (equip ? " True" : " False"));
  if (equip) return show::menuSound(item->sfx_equip ? item->sfx_equip : item->sfx_get);
  item->sfx_unequip ? show::menuSound(item->sfx_unequip) : show::soundEverywhere(item->sfx_drop);
}

// --- The question before a deal ---

void Panel::ShowWarning(const std::string& text) {
  display::open(BuyWarning);
  BuyWarning->getInChildren<engine::Label>()->text(text);
  show::menuSound(sfx_warningShow);
}

void Panel::askToBuy(const SO_Item& item) {
  ShowWarning("<color=orange>" + item.titleLocalized.text() + "</color>\n" +
              translate("UI/Shop/BuyFor") + priceQuestion(item));
}

// Returns the end of all questions about buying.
std::string Panel::priceQuestion(const SO_Item& item) const {
  const int price = gemsFor(item);
  return " <color=#98FF00>" + std::to_string(price) + "</color> " +
         pluralForm(price, "UI/Words/forGems") + "?";
}

// Takes the gems only if there are enough, and exactly enough will do. On false nothing has
// changed, and callers must not hand over the ware.
bool Panel::pay(int gems) {
  const int owned = Prefs::GetInt(keys::gems);
  if (owned < gems) return false;
  Prefs::SetInt(keys::gems, owned - gems);
  return true;
}

// What is bought or sold depends on the open tab and window.
void Panel::WarningComplete() {
  const bool hires = HiringScreen && display::isShown(Ref(&HiringScreen->object()));
  if (!display::isShown(BuyWarning) && !hires) return;  // second click
  KeyBinding::Vibrate(0.4f, 0.1f, true, KeyBinding::actingPlayer);
  display::close(BuyWarning);
  // Kept for the end of the method: after buying supplies the shop stays open for more, while
  // other deals close it.
  const bool buysSupplies = tab == ShopTabs::Items && display::isShown(Shop);
  // The hiring window comes first, whatever the tab. After that, a closed list means that
  // something is being sold: a kept item on the equipment tab of a resumable run, otherwise the
  // contents of a slot.
  if (hires)
    hirePet();
  else if (!display::isShown(Shop))
    tab == ShopTabs::Equipment&& dung ? sellKept() : sellSlot();
  else if (tab == ShopTabs::Equipment)
    buyEquipment();
  else if (buysSupplies)
    buyItem();
  show::menuSound(SfxBuyItem);
  // Comes after the deal, so that the counters show the new number of gems.
  if (MoneyGemsPanel::Instance) MoneyGemsPanel::Instance->OnUpdate();
  if (buysSupplies) return UpdateShopDisplay();
  ShowShop(false);
  CCManager->DrawDetails();
}

// Nothing is paid or recorded before WarningComplete, so cancelling has no deal to undo.
void Panel::CloseWarning() {
  KeyBinding::Vibrate(0.3f, 0.05f, true, KeyBinding::actingPlayer);
  display::close(BuyWarning);
  DrawSlots();
  show::menuSound(sfx_warningCancel);
}
