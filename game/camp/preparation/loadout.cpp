// ItemsShopManager: the slots with all that the hero takes along.
#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/pets_db.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/shelves.h"
#include "game/combat/effects/effect_asset.h"
#include "game/flow/kept_raid.h"
#include "game/foundation/json_helper.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/nouns.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/perks/perk_card.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/item_effect.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/companions/hiring_panel.h"
#include "game/ui/hud/effect_icon.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/rows/inventory_slot.h"
#include "game/ui/rows/item_preview_full.h"
#include "game/ui/sheet/perk_widgets.h"

COMPONENT(ItemsShopManager, CCManager, SO_ItemsDB, tabs, itemsTabsButtons, AttributesScreen,
          PassiveSkillsScreen, EquipmentShopScreen, InventorySlotsScreen, PetStatsScreen, Shop,
          BuyWarning, Title, BuyGemsAdsWarn, NewUsables, NewArts, itemsTabs_GamepadIconsContainer,
          ScrollContentTransform, ScrollShop, BuyButtonGO, WarningConsumable, HiringScreen,
          Tutorial_Characters, TutorialMask, itemPreviewScreen, IconColorNotFounded, equipmentSlots,
          slots_consumables, artifactRow, effectTemplate, QualitySlotBg, SlotBg_Empty, SlotBg_Arts,
          SlotBg_Consumables, SlotBg_Material, SlotBg_Passives, ui_overlayImage,
          passiveSkillsPreview, passiveSkillCard, img_passiveSkillPreview_bg, passiveSkillsUI_Data,
          SfxOpenShop, SfxCloseShop, SfxBuyItem, sfx_warningShow, sfx_warningCancel, sfx_selectPet,
          sfx_changeTabMain, sfx_changeTab, SlotBut, Btn_SellEquipment, TabButton, CloseShop,
          OpenShop, ShowHelp, ShowEquipmentShop, WarningComplete, CloseWarning, TabButtonShop,
          ShowPetsList, Button_CloseHiringScreen, Tutorial_Characters, TutorialMask,
          HidePassiveSkillPreview)

using engine::as, engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;
using Panel = ItemsShopManager;
using Types = Panel::equipmentTypes;

namespace {

struct KeptSlot {
  EquipmentSlots slot;
  DungItem Dung::*entry;
};
constexpr KeptSlot keptSlots[] = {
    {EquipmentSlots::Head, &Dung::head},     {EquipmentSlots::Body, &Dung::body},
    {EquipmentSlots::Weapon, &Dung::weapon}, {EquipmentSlots::Shield, &Dung::shield},
    {EquipmentSlots::Ring_1, &Dung::ring1},  {EquipmentSlots::Ring_2, &Dung::ring2},
    {EquipmentSlots::Art_1, &Dung::art1},    {EquipmentSlots::Art_2, &Dung::art2},
    {EquipmentSlots::Art_3, &Dung::art3}};

DungItem Dung::*entryOf(EquipmentSlots slot, int hero) {
  if (slot == EquipmentSlots::Shield && CharacterClasses(hero) == CharacterClasses::BERSERKER)
    return &Dung::shieldWeapon;
  return std::ranges::find(keptSlots, slot, &KeptSlot::slot)->entry;
}

// Returns empty if nothing was saved, or if this version doesn't have the item.
Ref<SO_Item> restore(const DungItem& saved) {
  if (engine::texts::isBlank(saved.path)) return {};
  DungItem one = saved;
  one.count = 1;
  const auto items = DungeonSaving::itemsOf(one);
  if (items.empty()) return {};
  if (const auto stack = as<SO_ItemUsable>(items[0])) stack->count = std::max(saved.count, 1);
  return items[0];
}

void keepRun(int hero, const Dung& run) {
  KeptRaid raid = KeptRaid::of(hero);
  raid.hero = engine::json::save(run);
  raid.store();
}

bool isTwoHanded(const Ref<SO_ItemEquip>& item) {
  const auto weapon = as<SO_ItemWeapon>(item);
  return weapon && weapon->gripType == WeaponGrip::TwoHanded;
}

std::string newMark(Types type, int hero) {
  const std::string name(engine::enumName(CharacterClasses(hero)));
  return type == Types::Head     ? "NewHead"
         : type == Types::Body   ? "NewBody"
         : type == Types::Weapon ? "NewWeapon" + name
                                 : "NewShield" + name;
}

}  // namespace

void Panel::play(const Ref<engine::Sound>& clip) const {
  if (initialized) show::menuSound(clip);
}

// --- Entering ---

void Panel::created() {
  Instance = this;
  maxConsumable = carried::stackLimit();
  SO_ItemsDB->items.clear();
  DefaultItems();
  PetsDB::Instance();
  display::show(img_passiveSkillPreview_bg, false);
}

void Panel::DefaultItems() {
  for (const auto& item : SO_ItemsDB->defaultItems)
    if (item && shelves::record(*item) == 0) shelves::record(*item, 1);
}

void Panel::started() {
  LoadBuyed();
  display::show(BuyWarning, false);
  ShowShop(false);
  UpdateTabs();
  const int last = Prefs::GetInt(keys::ItemsShopManager_selectedTabMain);
  const bool isOpen =
      last > 0 && last < int(tabs.size()) && tabs[std::size_t(last)]->object().isActive();
  TabButton(isOpen ? last : 0);
  display::show(NewUsables, Prefs::GetInt(keys::NewUsable) == 1);
  display::show(NewArts, Prefs::GetInt(keys::NewArts) == 1);
  display::show(itemsTabsButtons.at(std::size_t(ItemsTabs::Artifacts)),
                Prefs::GetInt(keys::bld_arts) > 2);
  TabButtonShop(0);
  initialized = true;
}

void Panel::fillBasket() {
  auto& basket = SO_ItemsDB->items;
  basket.clear();
  for (const auto& item : SO_ItemsDB->usableItems)
    for (int left = shelves::record(*item) - 1; left >= 1; left -= maxConsumable) {
      const auto stack = SO_ItemUsable::Copy(item);
      stack->count = std::min(maxConsumable, left);
      basket.push_back(stack);
    }
  LoadPassiveItems();
  for (const auto& item : SO_ItemsDB->artifactItems)
    for (int i = shelves::record(*item); i > 1; --i) basket.push_back(item);
}

void Panel::LoadBuyed() {
  fillBasket();
  shelves::visitAllShelves([&](const auto& shelf) {
    auto& found = (*SO_ItemsDB).*shelf.found;
    found.clear();
    for (const auto& item : (*SO_ItemsDB).*shelf.sold) {
      const int value = shelves::record(*item);
      if (value != 0) found.push_back(item);
      if (value > shelves::worn) this->*shelf.worn = item;
      if (value == shelves::worn) shelves::record(*item, 1);  // has no runs left
    }
  });
}

void Panel::LoadPassiveItems() {
  auto& basket = SO_ItemsDB->items;
  std::erase_if(basket, [](const Ref<SO_Item>& item) {
    const auto usable = as<SO_ItemUsable>(item);
    return usable && usable->passive;
  });
  for (const auto& item : SO_ItemsDB->passiveItems) {
    const bool isCarried = std::ranges::any_of(
        dungHasItems, [&](const auto& carried) { return carried->Name == item->Name; });
    for (int i = isCarried ? 1 : shelves::record(*item); i > 1; --i) basket.push_back(item);
  }
}

// --- What he brought home ---

void Panel::ReloadItems() {
  dungHasItems.clear();
  JsonHelper::Wrapper<DungItem> bag;
  if (engine::json::load(bag, KeptRaid::of(classOfLeader()).bag)) {
    // The bonus bag has been used up, but is shown first.
    if (dung && dung->bonusChestActive) dungHasItems.push_back(SO_ItemsDB->passiveItems.at(0));
    for (const DungItem& saved : bag.Items)
      if (const auto item = restore(saved)) dungHasItems.push_back(item);
  }
  LoadPassiveItems();
  DrawSlots();
}

void Panel::loadRun(int hero) {
  kept_.clear();
  dung = std::make_shared<Dung>();
  if (!engine::json::load(*dung, KeptRaid::of(hero).hero)) {
    dung = nullptr;
    return;
  }
  // If a berserker has sold the first weapon, the second one takes its place.
  if (engine::texts::isBlank(dung->weapon.path)) std::swap(dung->weapon, dung->shieldWeapon);
  for (const KeptSlot& kept : keptSlots)
    if (const auto item = restore((*dung).*entryOf(kept.slot, hero))) kept_[kept.slot] = item;
  const auto weapon = kept_.find(EquipmentSlots::Weapon);
  if (weapon != kept_.end() && isTwoHanded(as<SO_ItemEquip>(weapon->second)))
    kept_.erase(EquipmentSlots::Shield);
}

// --- Equipment ---

void Panel::ReloadSlot(EquipmentSlots slot) {
  using enum EquipmentSlots;
  Types type = Types::Head;
  if (slot == Body)
    type = Types::Body;
  else if (slot == Weapon || slot == Bow || slot == Staff)
    type = Types::Weapon;
  else if (slot == Shield || slot == Arrows || slot == Book)
    type = Types::SecondWeapon;
  else if (slot != Head)
    return;
  shelves::visitShelf(type, CCManager->classIndex, [&](const auto& shelf) {
    const auto& sold = (*SO_ItemsDB).*shelf.sold;
    const auto item = std::ranges::find_if(
        sold, [](const auto& ware) { return shelves::record(*ware) > shelves::worn; });
    this->*shelf.worn = item == sold.end() ? nullptr : *item;
  });
}

void Panel::ReloadSlotsAll() {
  using enum EquipmentSlots;
  SecondWeapon_BERSERKER = {};
  for (const EquipmentSlots slot : {Head, Body, Shield, Weapon}) ReloadSlot(slot);
  DrawSlots();
}

// A hero whose run can be resumed shows the equipment from there.
void Panel::UpdateEquipmentSlots() {
  using enum EquipmentSlots;
  const int hero = CCManager->classIndex;
  ReloadSlotsAll();
  loadRun(hero);
  const auto wear = [&](EquipmentSlots slot, auto& field) {
    if (const auto item = kept_.find(slot); item != kept_.end())
      field = as<typename std::remove_reference_t<decltype(field)>::Target>(item->second);
  };
  wear(Head, this->Head);
  wear(Body, this->Body);
  wear(Weapon, this->*shelves::weapons[hero].worn);
  if (const auto& shelf = shelves::secondHands[hero]; shelf.sold)
    wear(Shield, this->*shelf.worn);
  else
    wear(Shield, SecondWeapon_BERSERKER);

  const Ref<SO_ItemEquip> weapon = this->*shelves::weapons[hero].worn;
  Ref<SO_ItemEquip> second = SecondWeapon_BERSERKER;
  shelves::visitShelf(Types::SecondWeapon, hero,
                      [&](const auto& shelf) { second = this->*shelf.worn; });
  drawGear(Types::Head, this->Head);
  drawGear(Types::Body, this->Body);
  drawGear(Types::Weapon, weapon);
  drawGear(Types::SecondWeapon, isTwoHanded(weapon) ? weapon : second);

  for (const int i : {4, 5, 6, 7, 8}) {
    InventorySlot& cell = *equipmentSlots.at(std::size_t(i));
    const auto item = kept_.find(EquipmentSlots(int(Ring_1) + i - 4));
    const bool isKept = item != kept_.end();
    cell.Initialize(-1, isKept ? item->second : nullptr);
    const bool isRing = i < 6;
    if (isRing) cell.get<engine::Button>()->interactable(isKept);
    if (const auto ring = isKept ? as<SO_ItemRing>(item->second) : nullptr)
      showEffects(cell, *ring);
    else if (isRing)
      display::show(cell.object().child("effects"), false);
  }
  display::show(artifactRow, bool(dung));
  UpdateTabs();
}

void Panel::drawGear(Types type, const Ref<SO_ItemEquip>& item) {
  const int hero = CCManager->classIndex;
  constexpr EquipmentSlots slots[] = {EquipmentSlots::Head, EquipmentSlots::Body,
                                      EquipmentSlots::Weapon, EquipmentSlots::Shield};
  const bool isSecond = type == Types::SecondWeapon;
  const Ref<SO_ItemEquip> weapon = this->*shelves::weapons[hero].worn;
  const bool fillsBoth = isSecond && item && item == weapon;
  const bool isKept = kept_.contains(slots[int(type)]);
  InventorySlot& cell = *equipmentSlots.at(std::size_t(type));
  const engine::SceneObject& parts = cell.object();
  cell.Initialize(-1, item);
  display::show(parts.child("silhouette"), !item);
  display::show(parts.child("badge"),
                !dung && !fillsBoth && Prefs::GetInt(newMark(type, hero)) == 1);
  display::show(parts.child("effects"), false);
  const bool lasts = item && !isKept && !fillsBoth && shelves::record(*item) > shelves::worn;
  parts.child("durability")
      ->get<engine::Label>()
      ->text(lasts ? std::to_string(shelves::record(*item) - shelves::worn) + "/" +
                         std::to_string(shelves::durability(*item))
                   : "");
  if (isSecond) {
    const bool isBare = CharacterClasses(hero) == CharacterClasses::BERSERKER && !item;
    cell.get<engine::Button>()->interactable(!fillsBoth && !isBare);
  }
  if (isKept && !fillsBoth) showEffects(cell, *item);
}

void Panel::showEffects(InventorySlot& slot, SO_ItemEquip& item) const {
  const auto holder = slot.object().child("effects");
  engine::destroyChildren(*holder);
  auto effects = item.GetAllEffects();
  if (engine::is<SO_ItemRing>(Ref(&item)) && item.HasDefaultEffects() && !effects.empty())
    effects.erase(effects.begin());  // all rings of this type have it
  holder->setActive(!effects.empty());
  for (const auto& effect : effects) {
    const auto icon = engine::spawn(effectTemplate, holder);
    icon->get<engine::RectTransform>()->size = {24, 24};
    if (const auto ofWeapon = as<ItemEffectWeapon>(effect)) icon->get<EffectIcon>()->Init(ofWeapon);
    if (const auto ofArmour = as<ItemEffectArmor>(effect)) icon->get<EffectIcon>()->Init(ofArmour);
    if (const auto ofRing = as<ItemEffectArtifact>(effect)) icon->get<EffectIcon>()->Init(ofRing);
  }
}

// --- A card of what he wears on his run, and its sale ---

void Panel::ShowEquipmentShop(int slot) {
  using enum EquipmentSlots;
  constexpr EquipmentSlots slots[] = {Head,   Body,  Weapon, Shield, Ring_1,
                                      Ring_2, Art_1, Art_2,  Art_3};
  show::menuSound(SfxOpenShop);
  OnEquipmentSlotClick();
  const EquipmentSlots clicked = slots[slot];
  if (kept_.contains(clicked)) return previewKept(clicked);
  beginsAtTop_ = true;
  if (slot < 4) return listEquipment(Types(slot));
  if (clicked < Art_1 || !dung || Prefs::GetInt(keys::bld_arts) < 3 || !canBuySupplies()) return;
  TabButton(int(ShopTabs::Items));
  ShowShop(true);
  TabButtonShop(int(ItemsTabs::Artifacts));
}

void Panel::previewKept(EquipmentSlots slot) {
  const int hero = CCManager->classIndex;
  const DungItem& entry = (*dung).*entryOf(slot, hero);
  itemPreview = kept_.at(slot);
  CCManager->_skillIndex = ChoseCharsManager::noSkill;  // Y is for selling now
  CCManager->DrawDetails();
  itemPreviewScreen->ShowItemPreview(itemPreview, Qualities(entry.quality), entry.upgradeProgress);
  itemPreview = {};
  OnActivateSellEquipment = [this, slot] {
    if (!kept_.contains(slot)) return;
    tempSlot_ = slot;
    ShowWarning(translate("UI/Shop/BuyBack") + " <color=yellow>" +
                engine::texts::number(kept_.at(slot)->PriceSell(), "N0") + "</color> " +
                translate("UI/Words/forCoins") + "?");
  };
}

void Panel::Btn_SellEquipment() {
  if (const auto offer = OnActivateSellEquipment) offer();
}

void Panel::sellKept() {
  const auto sold = kept_.find(tempSlot_);
  if (!OnActivateSellEquipment || sold == kept_.end()) return;
  OnActivateSellEquipment = {};  // so that a second press does not pay again
  const int hero = CCManager->classIndex;
  Prefs::SetInt(keys::money, Prefs::GetInt(keys::money) + sold->second->PriceSell());
  (*dung).*entryOf(tempSlot_, hero) = {};
  keepRun(hero, *dung);
  UpdateEquipmentSlots();
}

// --- The basket ---

void Panel::DrawSlots() {
  const auto& basket = SO_ItemsDB->items;
  for (int i = 0; i < int(slots_consumables.size()); ++i) {
    const int place = basketPlace(i);
    slots_consumables[std::size_t(i)]->Initialize(-1, place < 0 ? dungHasItems[std::size_t(i)]
                                                      : place < int(basket.size())
                                                          ? basket[std::size_t(place)]
                                                          : nullptr);
  }
}

void Panel::SlotBut(int slot) {
  const int place = basketPlace(slot);
  if (place >= int(SO_ItemsDB->items.size())) return ShowShop(true);
  if (display::isShown(Shop)) return;  // otherwise, confirming would buy from the open list
  index = slot;
  const auto item =
      place < 0 ? dungHasItems[std::size_t(slot)] : SO_ItemsDB->items[std::size_t(place)];
  const auto stack = as<SO_ItemUsable>(item);
  const int count = stack ? stack->count : 1;
  const std::string name = "<color=orange>" + item->titleLocalized.text() + "</color>";
  const auto ask = [&](const std::string& text, const char* colour, int price, const char* money) {
    ShowWarning(text + " <color=" + colour + ">" + std::to_string(price) + "</color> " +
                pluralForm(price, money) + "?");
  };
  const auto title = [&](const std::string& what) {
    return engine::texts::format(translate("UI/Shop/BuyBackTitle"), {what});
  };
  if (place < 0) return ask(title(name), "yellow", count * item->PriceSell(), "UI/Words/forCoins");
  const bool isStack = stack && !item->unique;
  ask(isStack ? title(name + " <color=yellow>(x" + std::to_string(count) + ")</color>")
              : translate("UI/Shop/BuyBack"),
      "#98FF00", count * gemsFor(*item), "UI/Words/forGems");
}

// Returns an item bought here at its price, or sells one from a run for gold.
void Panel::sellSlot() {
  const int place = basketPlace(index);
  auto& basket = SO_ItemsDB->items;
  if (place >= int(basket.size())) return;
  const auto item = place < 0 ? dungHasItems[std::size_t(index)] : basket[std::size_t(place)];
  const auto stack = as<SO_ItemUsable>(item);
  const int count = stack ? stack->count : 1;
  if (place >= 0) {
    Prefs::SetInt(keys::gems, Prefs::GetInt(keys::gems) + count * gemsFor(*item));
    shelves::record(*item, std::max(shelves::record(*item) - count, 1));
    basket.erase(basket.begin() + place);
    return;
  }
  Prefs::SetInt(keys::money, Prefs::GetInt(keys::money) + count * item->PriceSell());
  if (dung && stack && stack->effect && stack->effect->buffType == BuffTypes::AddInvSlots) {
    dung->bonusChestActive = false;
    keepRun(CCManager->classIndex, *dung);
  }
  dungHasItems.erase(dungHasItems.begin() + index);
  std::vector<DungItem> left;
  for (std::size_t i = dung && dung->bonusChestActive; i < dungHasItems.size(); ++i)
    left.push_back(DungeonSaving::bagRecord(dungHasItems[i]));
  KeptRaid raid = KeptRaid::of(classOfLeader());
  raid.bag = JsonHelper::ToJson(left);
  raid.store();
}
