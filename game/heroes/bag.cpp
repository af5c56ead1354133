// What a hero carries, and how items get into and out of the bag.
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/items/items_data_base.h"
#include "game/net/character_net_controller.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/grants.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/settings/settings_manager.h"

using carried::stackLimit;

namespace {

using engine::as, engine::is;
using Item = engine::Ref<SO_Item>;

// Number of these in the fortress, plus 1. Above 100, equipment is selected for the next run.
int stock(const SO_Item& item) { return FileBasedPrefs::GetInt(item.Name, 0); }
void stock(const SO_Item& item, int count) { FileBasedPrefs::SetInt(item.Name, count); }
constexpr int chosen = 100;

// Uses up what the hero takes on a run. Player maps use up nothing, since nothing comes home from
// there.
void spend(const SO_Item& item, int left) {
  const auto run = GameManager::Instance;
  if (!run || GameManager::isOnPlayersMap()) return;
  if (!run->IsConnected()) DungeonSaving::noteTakenAlong(item.Name, stock(item));
  stock(item, left);
}

void refreshEffects(const Character& hero) {
  if (const auto input = Creature::PIM()) input->UpdateBuffsList(hero.playerID());
}

engine::Ref<SO_ItemUsable> consumable(const Item& item) {
  const auto usable = as<SO_ItemUsable>(item);
  return usable && !usable->passive ? usable : engine::Ref<SO_ItemUsable>();
}

bool isGear(const Item& item) {
  const auto trash = as<SO_ItemTrash>(item);
  return is<SO_ItemEquip>(item) || (trash && !trash->GemEffects.empty());
}

// --- From the fortress ---

// Returns a usable to the shelf if the hero has picked it up again after dropping it.
void putBackOntoShelf(const Character& hero, SO_ItemUsable& item) {
  if (!std::exchange(item.wasCreatedInFortress, false) || hero.playerID() > 0) return;
  if (stock(item) > 0) stock(item, stock(item) + item.count);
}

// Returns the number of pieces to take along. What does not fit stays at home.
int countToBring(const Character& hero, const Item& item) {
  return std::min(stock(*item) - 1, carried::roomFor(hero, item));
}

void bringUsables(Character& hero) {
  for (const auto& item : hero.ItemsDB->usableItems)
    for (int left = countToBring(hero, item); left > 0; --left)
      hero.AddItem(item, {}, false, false);
}

bool hasAlready(Character& hero, const engine::Ref<SO_ItemUsable>& passive) {
  const bool widensBag = passive->effect && passive->effect->buffType == BuffTypes::AddInvSlots;
  return (widensBag && hero.inv_mod > 0) || hero.InventoryContainsItem(passive);
}

void bringPassives(Character& hero) {
  for (const auto& item : hero.ItemsDB->passiveItems) {
    if (stock(*item) < 2 || hasAlready(hero, item)) continue;
    if (item->destroyOnUsePassive) {
      hero.AddEffect(item->effect);
    } else {
      hero.AddItem(item, {}, false, true);
      const bool carried = !hero.inventory.empty() && hero.inventory.back()->Name == item->Name;
      if (carried && engine::store::getInt(keys::bld_shopUnlocks) > 0)
        hero.inventory.back()->isLocked = true;
    }
    spend(*item, 1);
  }
}

void bringArtifacts(Character& hero) {
  for (const auto& item : hero.ItemsDB->artifactItems) {
    const int count = countToBring(hero, item);
    for (int left = count; left > 0; --left) hero.AddItem(item, {}, false, true);
    if (count > 0) spend(*item, stock(*item) - count);
  }
}

template <class Kind>
void takeChosen(Character& hero, engine::Ref<Kind>& slot,
                const std::vector<engine::Ref<Kind>>& list) {
  for (const auto& item : list) {
    // Two players on one screen wear the same hat and armour, but a run uses them up only once.
    const bool isShared = DungeonSaving::isTakenAlong(item->Name);
    if (stock(*item) < (isShared ? chosen : chosen + 1)) continue;
    slot = as<Kind>(Character::ItemCopy(item));
    slot->ChangeQuality(slot->Quality, true, true);
    slot->wasCreatedInFortress = true;
    if (!isShared) spend(*item, stock(*item) - 1);
    hero.EquipItem(slot);
  }
}

struct ClassLists {
  std::vector<engine::Ref<SO_ItemWeapon>> ItemsDataBase::*weapons;
  std::vector<engine::Ref<SO_ItemShield>> ItemsDataBase::*offHand;  // null: a berserker has none
};
using DB = ItemsDataBase;
constexpr ClassLists classLists[] = {
    {&DB::equipmentWeapon_WARRIOR, &DB::equipmentSecondWeapon_WARRIOR},
    {&DB::equipmentWeapon_ARCHER, &DB::equipmentSecondWeapon_ARCHER},
    {&DB::equipmentWeapon_WIZARD, &DB::equipmentSecondWeapon_WIZARD},
    {&DB::equipmentWeapon_HUNTER, &DB::equipmentSecondWeapon_HUNTER},
    {&DB::equipmentWeapon_BERSERKER, nullptr},
    {&DB::equipmentWeapon_NECROMANCER, &DB::equipmentSecondWeapon_NECROMANCER},
};

bool holdsTwoHanded(const Character& hero) {
  return hero.Weapon && hero.Weapon->gripType == WeaponGrip::TwoHanded;
}

void bringEquipment(Character& hero, bool onlyEmptySlots) {
  const ItemsDataBase& db = *hero.ItemsDB;
  const ClassLists& lists = classLists[static_cast<int>(hero.charClass)];
  if (!onlyEmptySlots || !hero.Head) takeChosen(hero, hero.Head, db.equipmentHead);
  if (!onlyEmptySlots || !hero.Body) takeChosen(hero, hero.Body, db.equipmentBody);
  if (!onlyEmptySlots || !hero.Weapon) takeChosen(hero, hero.Weapon, db.*lists.weapons);
  if (lists.offHand && !holdsTwoHanded(hero) && (!onlyEmptySlots || !hero.Shield))
    takeChosen(hero, hero.Shield, db.*lists.offHand);
}

// --- Announcing new items ---

// Returns the term of a plain title, so that friends read it in their own language.
std::string titleForPeers(const Item& item) {
  const std::string title = item->InGameTitle();
  return title == item->titleLocalized.text() ? item->titleLocalized.term : title;
}

void announce(const Character& hero, const Item& item) {
  const engine::Vec2 at = hero.object().position();
  const engine::Colour colour = item->TitleColour({1, 1, 1, 1});
  if (!isGear(item)) {
    show::textForPeers(at, item->titleLocalized.term, colour);
    return show::text(at, item->titleLocalized.text(), colour, 1.2f);
  }
  const auto camera = CameraController::Instance;
  if (!camera || !camera->cam()) return;
  show::textForPeers(at, titleForPeers(item), colour);
  show::text(at, item->InGameTitle(), colour);
}

void lightNewItemMark(const Character& hero) {
  if (const auto panel = slots::panelOf(hero.playerID())) panel->ActivateInvNew(true);
}

// --- Storing items ---

bool isFromCarriedItem(const Character& hero, const engine::Ref<IEffect>& effect) {
  return std::ranges::any_of(hero.inventory, [&](const Item& carried) {
    const auto usable = as<SO_ItemUsable>(carried);
    return usable && usable->passive && usable->effect && usable->effect->name == effect->name;
  });
}

// Of several carried items with the same kind of buff, only the strongest counts. Worn items and
// temporary blessings are separate.
void usePassive(Character& hero, const SO_ItemUsable& item, bool showPopup) {
  if (!item.effect) return;
  auto present = hero.ContainsEffects(item.effect);
  if (!item.destroyOnUsePassive)
    std::erase_if(present, [&](const auto& effect) { return !isFromCarriedItem(hero, effect); });
  bool better = present.empty();
  for (const auto& effect : present)
    if (effect->value() < item.effect->value()) {
      hero.RemoveEffect(effect, 0);
      better = true;
    }
  if (better) hero.AddEffect(item.effect, {.pop = showPopup});
}

// Fills the existing stacks. What does not fit remains in the item.
void stackUp(Character& hero, SO_ItemUsable& item) {
  for (const auto& carried : hero.inventory) {
    const auto stack = as<SO_ItemUsable>(carried);
    if (!stack || stack->Name != item.Name) continue;
    const int moved = std::clamp(stackLimit() - stack->count, 0, item.count);
    stack->count += moved;
    item.count -= moved;
  }
  hero.refreshQuickSlots();
}

bool putOn(Character& hero, const engine::Ref<SO_ItemEquip>& item) {
  const auto screen = GameManager::Instance->Inventory;
  if (screen) screen->EquipItem(item);
  return static_cast<bool>(screen);
}

bool fitsEmptySlot(const Character& hero, const Item& item) {
  if (is<SO_ItemHead>(item)) return !hero.Head;
  if (is<SO_ItemBody>(item)) return !hero.Body;
  if (const auto weapon = as<SO_ItemWeapon>(item))
    return !hero.Weapon && weapon->weaponType == hero.weaponType;
  if (const auto shield = as<SO_ItemShield>(item))
    return !hero.Shield && !holdsTwoHanded(hero) &&
           std::ranges::count(shield->characterClasses, hero.charClass) > 0;
  const int rings = FileBasedPrefs::GetInt(keys::bld_jeweler);
  return is<SO_ItemRing>(item) && ((!hero.Ring1 && rings >= 1) || (!hero.Ring2 && rings >= 2));
}

bool wearArtifact(Character& hero, const engine::Ref<SO_ItemTrash>& artifact) {
  const int more = FileBasedPrefs::GetInt(keys::bld_arts);
  engine::Ref<SO_ItemTrash>* slot = !hero.Art1                ? &hero.Art1
                                    : !hero.Art2 && more >= 1 ? &hero.Art2
                                    : !hero.Art3 && more >= 2 ? &hero.Art3
                                                              : nullptr;
  if (!slot) return false;
  *slot = artifact;
  hero.EquipArtifact(artifact);
  return true;
}

bool wearAtOnce(Character& hero, const Item& item) {
  if (!SettingsManager::Instance || !SettingsManager::main_autoEquip()) return false;
  const auto artifact = as<SO_ItemTrash>(item);
  const bool isArtifact = artifact && artifact->Artifact;
  const bool worn = isArtifact ? wearArtifact(hero, artifact)
                               : fitsEmptySlot(hero, item) && putOn(hero, as<SO_ItemEquip>(item));
  if (isArtifact || is<SO_ItemRing>(item)) refreshEffects(hero);
  return worn;
}

void dropAtFeet(const Character& hero, const Item& item) {
  show::answer(hero.object().position(), engine::texts::translate("UI/Warning/NoSpace"),
               {1, 0, 0, 1});
  const auto drop = item->CreateDrop(hero.object().position(), true);
  if (drop && GameManager::Instance->Inventory)
    GameManager::Instance->Inventory->DropFunction(drop, 1);
}

void carry(Character& hero, const Item& item) {
  if (!hero.IsInventoryHasPlace()) return dropAtFeet(hero, item);
  hero.inventory.push_back(item);
  const auto usable = consumable(item);
  const auto free = std::ranges::find(hero.usables, nullptr);
  if (!usable || !usable->canAddInQuickSlots || free == hero.usables.end()) return;
  *free = usable;
  hero.refreshQuickSlots();
}

void carryStacks(Character& hero, const engine::Ref<SO_ItemUsable>& item) {
  stackUp(hero, *item);
  for (; item->count > stackLimit(); item->count -= stackLimit()) {
    const auto full = as<SO_ItemUsable>(Character::ItemCopy(item));
    full->count = stackLimit();
    carry(hero, full);
  }
  if (item->count > 0) carry(hero, item);
}

// --- Losing items ---

bool isAsked(const Item& carried, const Item& asked) {
  if (!carried || !asked || carried->Name != asked->Name) return false;
  const auto gear = as<SO_ItemEquip>(asked), own = as<SO_ItemEquip>(carried);
  return !gear || !own || gear->Quality == own->Quality;
}

// Returns whether that was the last piece of the entry.
bool takeOne(Character& hero, const Item& item) {
  const bool isLast = carried::pieces(item) == 1;
  carried::take(hero, item, 1);
  return isLast;
}

}  // namespace

// --- Getting items ---

void Character::LoadItems(bool onlyEmptySlots) {
  ItemsGrantApplier::TryApplyPending(this);
  ItemsDB = engine::resources::find<ItemsDataBase>("ItemsDB");
  if (playerID() == 0) {
    bringUsables(*this);
    bringPassives(*this);
    bringArtifacts(*this);
  }
  bringEquipment(*this, onlyEmptySlots);
  // A new two-handed weapon leaves no hand for what the hero was holding.
  if (const Item offHand = worn::at(*this, worn::OffHand); offHand && holdsTwoHanded(*this)) {
    worn::remove(*this, worn::OffHand);
    carry(*this, offHand);
  }
  EquipCheckDefaults();
}

void Character::AddItem(engine::Ref<SO_Item> item, engine::Ref<engine::Sound> SFX_OnGet,
                        bool showPoput, bool wasCreatedInFortress) {
  const auto run = GameManager::Instance;
  if (!run) return;
  // An open bag keeps showing the same player's items, and is refreshed at the end.
  const auto bag = run->Inventory;
  const auto viewer = bag && bag->isActiveAndEnabled() ? bag->character : nullptr;
  const engine::OnExit giveBack([&] {
    if (!viewer) return;
    bag->SetCharacter(viewer);
    bag->redraw();
  });
  if (bag) bag->SetCharacter(this);
  if (!item) return;
  const auto copy = ItemCopy(item);
  if (!CheckUniqueItem(copy))
    return engine::log::info("<color=yellow>Item [" + copy->titleLocalized.text() +
                             "] is not unique</color>");
  if (wasCreatedInFortress) copy->wasCreatedInFortress = true;

  show::sound(object().position(), SFX_OnGet);
  if (showPoput) announce(*this, copy);
  if (isGear(copy)) lightNewItemMark(*this);
  if (const auto usable = consumable(copy)) {
    putBackOntoShelf(*this, *usable);
    return carryStacks(*this, usable);
  }
  if (const auto passive = as<SO_ItemUsable>(copy)) {
    usePassive(*this, *passive, showPoput);
    if (passive->destroyOnUsePassive) return;
  }
  if (!wearAtOnce(*this, copy)) carry(*this, copy);
}

void Character::AddRecipe(engine::Ref<SO_Item> item,
                          const std::vector<engine::Ref<engine::Sound>>& SFX_OnGet) {
  constexpr engine::Colour purple{0.6f, 0.1f, 0.8f, 1};
  show::sound(object().position(), SFX_OnGet);
  if (!item || is<SO_ItemEquip>(item)) return;
  const std::string title = engine::texts::upper(engine::texts::translate("UI/Words/GetBlueprint"));
  show::text(object().position(), title + ": " + item->titleLocalized.text(), purple, 2);
  const auto usable = as<SO_ItemUsable>(item);
  if (usable && usable->passive && usable->effect) AddEffect(usable->effect);
}

engine::Ref<SO_Item> Character::ItemCopy(engine::Ref<SO_Item> item) {
  if (const auto usable = as<SO_ItemUsable>(item)) return SO_ItemUsable::Copy(usable);
  if (const auto body = as<SO_ItemBody>(item)) return SO_ItemBody::Copy(body);
  if (const auto head = as<SO_ItemHead>(item)) return SO_ItemHead::Copy(head);
  if (const auto weapon = as<SO_ItemWeapon>(item)) return SO_ItemWeapon::Copy(weapon);
  if (const auto shield = as<SO_ItemShield>(item)) return SO_ItemShield::Copy(shield);
  if (const auto trash = as<SO_ItemTrash>(item)) return SO_ItemTrash::Copy(trash);
  if (const auto ring = as<SO_ItemRing>(item)) return SO_ItemRing::Copy(ring);
  if (const auto amulet = as<SO_ItemAmulet>(item)) return SO_ItemAmulet::Copy(amulet);
  return item;
}

// --- Checking for items ---

bool Character::CheckUniqueItem(engine::Ref<SO_Item> item) const {
  if (item->uniqueID == 0 || consumable(item)) return true;
  const auto isSame = [&](const Item& other) {
    return other && other->uniqueID == item->uniqueID && other->Name == item->Name;
  };
  for (const Item& worn : std::initializer_list<Item>{Head, Body, Weapon, ShieldWeapon, Shield,
                                                      Art1, Art2, Art3, Ring1, Ring2})
    if (isSame(worn)) return false;
  return std::ranges::none_of(inventory, isSame);
}

bool Character::InventoryContainsItem(engine::Ref<SO_Item> item) {
  if (!item) return false;
  std::erase_if(inventory, [](const Item& carried) { return !carried; });
  return HasItem(item->Name);
}

bool Character::HasItem(const std::string& keyID) const {
  return std::ranges::any_of(inventory,
                             [&](const Item& item) { return item && item->Name == keyID; });
}

// --- Losing items ---

void Character::RemoveItem(engine::Ref<SO_Item> item, int count) {
  if (!item) return;
  const auto found = std::ranges::find_if(
      inventory, [&](const Item& carried) { return carried && carried->Name == item->Name; });
  if (found != inventory.end()) carried::giveAway(*this, *found, count);
}

void Character::RemoveFromInventory(std::vector<engine::Ref<SO_Item>>& itemsList) {
  for (const Item& carried : std::vector(inventory.rbegin(), inventory.rend()))
    for (std::size_t i = itemsList.size(); i-- > 0;) {
      if (!isAsked(carried, itemsList[i])) continue;
      itemsList.erase(itemsList.begin() + static_cast<std::ptrdiff_t>(i));
      if (takeOne(*this, carried)) break;
    }

  const auto takeOff = [this](const Item& asked) {
    for (const int place : {worn::Head, worn::Body, worn::Weapon, worn::OffHand, worn::Ring1,
                            worn::Ring2, worn::Art1, worn::Art2, worn::Art3})
      if (isAsked(worn::at(*this, place), asked)) return worn::remove(*this, place), true;
    return false;
  };
  if (std::erase_if(itemsList, takeOff) > 0) EquipCheckDefaults();
}

void Character::UseItemCharacter(engine::Ref<SO_ItemUsable> item) {
  if (!ItemsDB || std::ranges::count(ItemsDB->items, item) == 0) return;
  if (stock(*item) > 1) stock(*item, stock(*item) - 1);
  std::erase(ItemsDB->items, item);
}
