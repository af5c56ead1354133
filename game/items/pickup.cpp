// What happens when somebody touches a drop.
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/camp/people/pet_skills.h"
#include "game/camp/people/quests.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/purse.h"
#include "game/flow/analytics.h"
#include "game/flow/fading.h"
#include "game/flow/notes.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/items/lesson.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/net/character_net_controller.h"
#include "game/net/creature_net_controller.h"
#include "game/net/drop_net_controller.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/net/run_events.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kinds.h"
#include "game/ui/popups/event_popup.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(ItemDrop_Trigger)

COMPONENT(ItemDrop_IfPlayerHavent)

namespace {

using engine::as, engine::is;
using engine::texts::translate, engine::texts::upper;
using Perks = PerkEffectTypes;
using Sound = engine::Ref<engine::Sound>;
using Statistics = CharacterStatisticDatabase;

constexpr engine::Colour white{1, 1, 1, 1}, green{0, 1, 0, 1}, cyan{0, 1, 1, 1},
    gemGreen{0.1f, 1, 0.2f, 1};

void unlockNotice(const engine::Ref<engine::Picture>& icon, const char* title,
                  const std::string& text, Popup_NewUnlocked::Types kind) {
  if (const auto popup = GameManager::Instance->popup_NewUnlocked)
    popup->Show(icon, upper(translate(title)), text, kind);
}

void reportFind(const ItemDrop& drop) {
  if (!drop.isPlayerDrop && QuestManager::Instance)
    QuestManager::Instance->SendCondition(QuestTypes::FIND_ITEM, drop.item->Name, 0);
}

Sound oneOf(const std::vector<Sound>& clips) {
  return clips.empty() ? Sound() : engine::cosmeticRandom().pick(clips);
}

// --- Spheres and the like ---

void takeLife(ItemDrop& drop, Character& hero) {
  if (!hero.canRegen) return;
  const int heal =
      hero.art_spheresMod_hp + drop.Value / 2 + hero.GetPassiveParam(Perks::params_spheresEffs);
  if (heal > 0) {
    hero.HP_cur(hero.HP_cur() + float(heal));
    drop.ShowPopup("+" + std::to_string(heal) + " ", DropEffect::ADD_HP);
    if (GameManager::isOnline())
      GlobalEventListener_Dungeon::SendEvent_GetHP(std::clamp(drop.Value / 2, 1, 7));
  } else if (heal < 0 && hero.HP > float(heal)) {  // with a curse, spheres hurt
    hero.SetDamage(DamageStruct(float(-heal)),
                   {.critical = 0, .ignoreShield = true, .ignoreDefencePersent = 100});
  }
}

void takeMana(ItemDrop& drop, Character& hero) {
  const int mana =
      drop.Value + hero.art_spheresMod_mp + hero.GetPassiveParam(Perks::params_spheresEffs);
  hero.ST_cur(hero.ST_cur() + float(mana));
  drop.ShowPopup("+" + std::to_string(mana) + " ", DropEffect::ADD_ST);
  if (GameManager::isOnline())
    GlobalEventListener_Dungeon::SendEvent_GetMP(std::clamp(drop.Value, 1, 7));
}

void takeCoins(ItemDrop& drop, Character& hero) {
  drop.GetGoldEvent(drop.Value + hero.coinsPrice, &hero);
}

// --- Unlocks ---

// Not if it is already open: in a shared game, the host's progress decides what drops, and on a
// saved floor, the player may have bought it since.
void takeTowerMod(const TowerMod& mod) {
  if (mod.IsOpened()) return;
  const std::string name = engine::enumName(mod.modType);
  FileBasedPrefs::SetInt(keys::towerMods_ + name, int(TowerMod::ModState::CanBuy));
  unlockNotice(mod.modIcon, "UI/Other/MessageModifierUnlocked",
               translate("Tower/Mods/mod_title_" + name), Popup_NewUnlocked::Types::Modifiers);
  if (const auto hero = heroOfLeader())  // null if a friend finds it before the hero exists here
    hero->AddUnlockProgress(UnlocksTypes::TowerModifier, std::to_string(int(mod.modType)));
}

void takePetSkill(PetSkill& skill) {
  if (skill.IsAvailable()) return;
  skill.Activate();
  unlockNotice(skill.skillIcon, "UI/Other/MessagePetSkillUnlocked", upper(skill.GetTitle(-1)),
               Popup_NewUnlocked::Types::PetSkill);
  if (const auto hero = heroOfLeader())
    hero->AddUnlockProgress(UnlocksTypes::PetSkill, skill.GetIdentifier());
}

void unlockBy(const SO_Item& questItem) {
  if (FileBasedPrefs::GetInt(questItem.Name, 0) != 0) return;
  if (questItem.Name == keys::cryptEndless) AnalyticsManager::OnLevelUnlocked("crypt");
  FileBasedPrefs::SetInt(questItem.Name, 1);
}

void takeQuestItem(ItemDrop& drop, Character& hero) {
  reportFind(drop);
  unlockBy(*drop.item);
  hero.AddItem(drop.item, {}, true, false);
}

// --- Items ---

void sell(ItemDrop& drop, Character& hero) {
  reportFind(drop);
  const int price = drop.item->PriceSell();
  int coins = engine::toIntTowardZero(engine::random().range(0.1f, 0.3f) *
                                      InventoryManager::GetLandfillBonus() * float(price));
  if (is<SO_ItemEquip>(drop.item)) coins /= 5;
  drop.GetGoldEvent(coins, &hero, price);
  show::sound(drop.object().position(), drop.SFX_OnAutoDestroy);
}

Sound soundOf(const ItemDrop& drop) {
  const SO_Item& item = *drop.item;
  Sound clip;
  if (item.sfx_drop_qualities.TryGetSFX_OnGet(qualityOf(drop.item), clip)) return clip;
  const auto gear = as<SO_ItemEquip>(drop.item);
  if (gear && !gear->sfx_get && gear->sfx_equip) return gear->sfx_equip;
  return item.sfx_get ? item.sfx_get : oneOf(drop.SFX_OnGet);
}

void celebrate(const ItemDrop& drop) {
  if (!SettingsManager::vid_otherEffects()) return;
  const Qualities quality = qualityOf(drop.item);
  if (quality == Qualities::LEGENDARY5)
    show::effect(drop.OnGetObject_Quality_Legendary, drop.object().position(), 2);
  if (quality == Qualities::EPIC4)
    show::effect(drop.OnGetObject_Quality_Epic, drop.object().position(), 2);
}

bool fitsOnStack(const ItemDrop& drop, Character& hero) {
  const auto usable = as<SO_ItemUsable>(drop.item);
  return drop.effect == DropEffect::ITEM_USABLE && usable && !usable->passive &&
         std::ranges::any_of(hero.inventory, [&](const auto& carried) {
           const auto stack = as<SO_ItemUsable>(carried);
           return stack && stack->Name == usable->Name && stack->count < carried::stackLimit();
         });
}

bool stack(ItemDrop& drop, Character& hero) {
  bool used = false, success = false;
  drop.InventoryAddUsable(&hero, used, success);
  return success;
}

// Things that a player has dropped are never sold: they may be gifts, or wanted back later.
bool isUnwanted(const ItemDrop& drop, Character& hero) {
  return !drop.isPlayerDrop && ItemDrop::CheckIfAutodestroy(drop.item, &hero);
}

bool wantsItem(ItemDrop& drop, Character& hero) {
  if (drop.recipe) return true;
  if (!drop.item) return false;
  return isUnwanted(drop, hero) || fitsOnStack(drop, hero) ||
         (hero.IsInventoryHasPlace() && SettingsManager::main_autoGetDrop());
}

void takeItem(ItemDrop& drop, Character& hero) {
  if (drop.recipe) return ItemDrop::GetRecipe(drop.item);
  if (isUnwanted(drop, hero)) return sell(drop, hero);
  if (stack(drop, hero)) return;
  reportFind(drop);
  celebrate(drop);
  drop.PrepareItemForPickup();
  hero.AddItem(drop.item, soundOf(drop), true, false);
}

// --- Touching ---

bool heroWants(ItemDrop& drop, Character& hero) {
  switch (drop.effect) {
    case DropEffect::ITEM_EQUIP:
    case DropEffect::ITEM_USABLE:
    case DropEffect::ITEM_TRASH:
      return wantsItem(drop, hero);
    case DropEffect::EVENT:
      return drop.item && int(hero.inventory.size()) < int(hero.invSize);
    case DropEffect::NONE:
    case DropEffect::EXPLOSION:
    case DropEffect::SHOW_NOTE:
      return false;
    default:
      return true;
  }
}

void take(ItemDrop& drop, Character& hero) {
  if (drop.item && GameManager::isOnline()) DungeonSaving::noteExchange();  // it has left the floor
  switch (drop.effect) {
    case DropEffect::ITEM_EQUIP:
    case DropEffect::ITEM_USABLE:
    case DropEffect::ITEM_TRASH:
      return takeItem(drop, hero);
    case DropEffect::ADD_TOWER_MOD:
      return takeTowerMod(*drop.mod);
    case DropEffect::ADD_PET_SKILL:
      return takePetSkill(*drop.petSkill);
    default:
      break;
  }
  show::sound(drop.object().position(), drop.SFX_OnGet);
  switch (drop.effect) {
    case DropEffect::EVENT:
      return takeQuestItem(drop, hero);
    case DropEffect::ADD_HP:
      return takeLife(drop, hero);
    case DropEffect::ADD_ST:
      return takeMana(drop, hero);
    case DropEffect::ADD_GOLD:
      return takeCoins(drop, hero);
    case DropEffect::ADD_CRYSTALL:
      return drop.GetGemEvent();
    default:  // experience
      hero.AddXP(std::clamp(int(hero.xp_max * 0.01f), 1, 50), false, {}, false);
  }
}

// Ghosts can collect coins and spheres on generated floors, but no items.
bool canTake(const ItemDrop& drop, Character& hero) {
  if (!hero.alive && (drop.item || LobbyManager::CheckStaticLocation())) return false;
  if (!GameManager::isOnline()) return true;
  const auto entity = hero.NetEntityCharacter();
  return hero.NetConfirm() && !(entity && entity->isInMenu());
}

void takeByCompanion(ItemDrop& drop, const engine::Collider& other) {
  const auto companion = other.object().getInParents<MobPet>();
  if (GameManager::isOnline() && companion && !companion->NetConfirm())
    return;  // another player's game gives the coins
  show::sound(drop.object().position(), drop.SFX_OnGet);
  const auto skills = companion ? companion->PetSkills() : nullptr;
  const int bonus = skills ? skills->GetValue(PetBonusTypes::GoldCollect_priceBonus) : 0;
  const auto ai = other.object().getInParents<AIController>();
  const auto master = ai && ai->followTarget ? ai->followTarget->get<Character>() : nullptr;
  // For companions that follow nobody.
  const auto hero = master ? master : GameManager::localHero();
  drop.GiveTo(hero, [&drop, bonus, hero] {
    drop.GetGoldEvent(bonus + drop.Value + (hero ? hero->coinsPrice : 0), hero);
  });
}

}  // namespace

// Friends who have taken the stairs cannot return to the floor.
bool ItemDrop::HeroesHaveLeft() {
  const auto friends = DungeonNetworkManager::Instance;
  return Fading::isLeaving() && (!GameManager::isOnline() || (friends && friends->DungIsActive()));
}

void ItemDrop::OnPickupEnter(engine::Collider& other) {
  if (!GM() || (GameManager::isOnline() && NetEntity && !NetEntity->isAttached())) return;
  if (HeroesHaveLeft()) return;
  if (effect == DropEffect::ADD_GOLD && other.object().tag == "ItemsColllect")
    return takeByCompanion(*this, other);
  if (other.object().tag != "Player" || !hasHero()) return;
  const auto hero = other.object().getInParents<Character>();
  if (!hero || !canTake(*this, *hero) || !heroWants(*this, *hero)) return;
  GiveTo(hero);
}

bool ItemDrop::WaitsFor(Character& hero) {
  const bool isThing = effect == DropEffect::ITEM_EQUIP || effect == DropEffect::ITEM_USABLE ||
                       effect == DropEffect::ITEM_TRASH;
  return isThing && item && object().isActiveInHierarchy() &&
         !SettingsManager::main_autoGetDrop() && GM() && !HeroesHaveLeft() &&
         canTake(*this, hero) && !(NetEntity && NetEntity->isTaken());
}

void ItemDrop::GiveTo(engine::Ref<Character> hero) {
  GiveTo(hero, [this, hero] {
    if (hero) take(*this, *hero);
  });
}

// --- Being taken ---

void ItemDrop::GiveTo(engine::Ref<Character> picker, std::function<void()> reward) {
  const bool isShared = GameManager::isOnline() && NetEntity && NetEntity->isAttached();
  if (isShared && NetEntity->isTaken()) return;
  std::erase(GM()->dropCoins, engine::Ref(&object()));
  if (isShared && !NetEntity->isOwner())
    NetEntity->onOwned = std::move(reward);
  else
    reward();
  LeaveCount();
  DisableMe(picker);
}

void ItemDrop::TeachFriend() {
  if (mod) return takeTowerMod(*mod);
  if (petSkill) return takePetSkill(*petSkill);
  if (effect == DropEffect::EVENT && item) return unlockBy(*item);
  const auto note = as<Note>(lesson::of(*this));
  if (note && NotesManager::Instance) NotesManager::Instance->SaveNote(note, true);
}

void ItemDrop::DisableMe(engine::Ref<Character> picker) {
  isActiveLoot = false;  // already removed from the count by the caller
  cancel("fly");
  if (SettingsManager::vid_otherEffects() && (!OnGetIfRecipe || recipe))
    show::effect(OnGetObject, object().position(), 2);
  if (!GameManager::isOnline() || !NetEntity || !NetEntity->isAttached())
    return object().setActive(false);

  stopMoving();  // otherwise, it could land and be paid again
  stopAllRoutines();
  if (const auto entity = picker ? picker->NetEntityCharacter() : nullptr)
    NetEntity->PlayerGetDrop(entity->networkId());
  NetEntity->OnGetItem();
}

void ItemDrop::PrepareItemForPickup() {
  if (GameManager::isOnline() && item && NetEntity) NetEntity->EnsureCursesApplied();
}

// --- Gold, gems, texts ---

void ItemDrop::GetGoldEvent(int value, engine::Ref<Character> finder, int most) {
  const auto hero = finder ? finder : GameManager::localHero();  // all players share the gold
  const int amount =
      std::max(0, value + (hero ? hero->GetPassiveParam(Perks::params_coinsPrice) : 0));
  const int gained = purse::earn(amount, most);
  const engine::Vec2 at = object().position();
  show::text(at, "+" + std::to_string(amount), white);
  show::textForPeers(at, "+" + std::to_string(amount), white);
  Statistics::AddValue_All(Statistics::StatisticTypes::coins, gained, true);
  if (hero && engine::random().percentChance(float(hero->GetPassiveParam(Perks::params_coinsInHP))))
    hero->Creature::AddHP(1, true);
}

void ItemDrop::GetGemEvent() {
  GM()->AddCrystall(1, false, false);
  const engine::Vec2 at = object().position();
  show::textForPeers(at, "UI/Words/collectSingleGem", gemGreen);
  show::text(at, translate("UI/Words/collectSingleGem"), gemGreen);
  FileBasedPrefs::Increment(keys::crystallsCounter);
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::gems, false);
}

void ItemDrop::ShowPopup(const std::string& text, DropEffect kind) {
  const engine::Vec2 at = object().position();
  const auto unit = [&](const char* short_, const char* term, engine::Colour colour) {
    show::textForPeers(at, text + short_, colour);
    show::text(at, text + translate(term), colour);
  };
  if (kind == DropEffect::ADD_HP) return unit("HP", "UI/Words/PopupHP", green);
  if (kind == DropEffect::ADD_ST) return unit("MP", "UI/Words/PopupMP", cyan);
  show::textForPeers(at, text, white);
  show::text(at, translate(text), white);
}

// --- Recipes ---

namespace {

// The shop marks new items by kind and class.
std::string newMark(const engine::Ref<SO_Item>& item) {
  const auto gear = as<SO_ItemEquip>(item);
  if (!gear) return "";
  switch (gear->EquipSlot) {
    case EquipmentSlots::Head:
      return "NewHead";
    case EquipmentSlots::Body:
      return "NewBody";
    case EquipmentSlots::Weapon:
    case EquipmentSlots::Bow:
    case EquipmentSlots::Staff:
      return "NewWeapon" + std::string(engine::enumName(as<SO_ItemWeapon>(item)->characterClass));
    case EquipmentSlots::Shield:
    case EquipmentSlots::Arrows:
    case EquipmentSlots::Book:
      return "NewShield" + std::string(engine::enumName(as<SO_ItemShield>(item)->characterClass));
    default:
      return "";
  }
}

}  // namespace

void ItemDrop::GetRecipe(engine::Ref<SO_Item> item) {
  if (!item || FileBasedPrefs::GetInt(item->Name, 0) != 0) return;
  unlockNotice(item->Icon, "UI/Words/GetBlueprintPopup", item->InGameTitle(),
               Popup_NewUnlocked::Types::Recipes);
  if (const std::string mark = newMark(item); !mark.empty()) FileBasedPrefs::SetInt(mark, 1);
  if (as<SO_ItemUsable>(item) || as<SO_ItemTrash>(item)) FileBasedPrefs::SetInt(keys::NewUsable, 1);
  if (as<SO_ItemTrash>(item)) FileBasedPrefs::SetInt(keys::NewArts, 1);
  FileBasedPrefs::SetInt(item->Name, 1);
  if (const auto hero = heroOfLeader())
    hero->AddUnlockProgress(UnlocksTypes::ItemRecipe, item->savingObjectPath);
}

void ItemDrop::GetRecipe(const std::string& itemPath) {
  if (const auto item = engine::resources::find<SO_Item>(itemPath)) return GetRecipe(item);
  engine::log::error("ITEM PATH IS WRONG! Path: " + itemPath);
}

void ItemDrop::GetRecipeUsable(const std::string& itemName) {
  if (FileBasedPrefs::GetInt(itemName, 0) != 0) return;
  std::string text = translate("UI/Other/MessageAvailableInStore");
  constexpr std::string_view gap = "{[ITEM_NAME]}";
  if (const auto at = text.find(gap); at != text.npos) text.replace(at, gap.size(), itemName);
  FloorMessages::ShowMessage(text, {}, 2.2f);
  FileBasedPrefs::SetInt(keys::NewUsable, 1);
  FileBasedPrefs::SetInt(itemName, 1);
}

// --- Stacks ---

void ItemDrop::InventoryAddUsable(engine::Ref<Character> hero, bool& wasUsed, bool& success) {
  wasUsed = success = fitsOnStack(*this, *hero);
  if (!success) return;
  reportFind(*this);
  hero->AddItem(item, item->sfx_get ? item->sfx_get : oneOf(SFX_OnGet), true, false);
}

// --- The circle round a drop ---

void ItemDrop_Trigger::enabled() { ID = object().getInParents<ItemDrop>(); }

void ItemDrop_Trigger::triggerEntered(engine::Collider& other) {
  if (!ID) enabled();
  ID->OnPickupEnter(other);
}

void ItemDrop_IfPlayerHavent::enabled() {
  const auto drop = get<ItemDrop>();
  const auto run = GameManager::Instance;
  if (!drop || !drop->item || !run) return;
  const auto has = [&](const engine::Ref<Character>& hero) {
    const auto isWorn = [&](const auto& worn) { return worn && worn == drop->item; };
    return hero->InventoryContainsItem(drop->item) || isWorn(hero->Head) || isWorn(hero->Body) ||
           isWorn(hero->Weapon) || isWorn(hero->Shield);
  };
  if (std::ranges::any_of(run->Player_Local(), has)) engine::destroy(&object());
}
