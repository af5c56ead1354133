// Drops in general: how they appear, and what happens to their items.
#include "game/items/drop.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/pet_skills.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_bonuses.h"
#include "game/items/drop_kind.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/items/lesson.h"
#include "game/items/rules.h"
#include "game/monsters/saveable.h"
#include "game/net/drop_net_controller.h"
#include "game/ui/hud/popup_text_manager.h"

COMPONENT(ItemDrop, effect, manualInstance, PricePerUnit, Value, item, RecipeBackground,
          recipeBgInstance, CanBeRecipe, itemSprite, coinsSprites, recipe, isPlayerDrop, wasLoaded,
          hasPendingContainerEquipQuality, pendingContainerEquipQuality, OnGetObject,
          OnGetObject_Quality_Epic, OnGetObject_Quality_Legendary, IdleLoop_Quality_Epic,
          IdleLoop_Quality_Legendary, NamePlate, OnGetIfRecipe, SFX_OnAutoDestroy, SFX_OnDrop,
          SFX_OnGet, customDir, mod, petSkill, CoinsIgnoreDeepStone)

namespace {

using engine::as, engine::is;

bool isSphere(DropEffect effect) {
  return effect == DropEffect::ADD_HP || effect == DropEffect::ADD_ST;
}

// --- Recipes ---

float secondsSinceRecipe() {
  return engine::time::nowSeconds() - FileBasedPrefs::GetFloat(keys::lastRecipeTime, 0);
}

// Returns a lower chance for expensive items.
float recipeChance(int price) {
  constexpr float usual = 0.085f;
  if (price < 450) return usual + 0.025f;
  return price <= 800 ? usual : usual - 0.02f;
}

bool knowsEnoughForRecipe(const SO_Item& item) {
  if (const auto* trash = dynamic_cast<const SO_ItemTrash*>(&item))
    return trash->Artifact && FileBasedPrefs::GetInt(keys::bld_arts) > 2;
  return FileBasedPrefs::GetInt(keys::bld_blacksmith) > 0;
}

bool turnsIntoRecipe(const ItemDrop& drop) {
  const SO_Item& item = *drop.item;
  if (drop.isPlayerDrop || !drop.CanBeRecipe || FileBasedPrefs::GetInt(item.Name.c_str()) != 0)
    return false;
  const float roll = engine::random().unit();
  if (drop.effect == DropEffect::ITEM_USABLE) return roll < 0.08f && secondsSinceRecipe() > 330;
  return roll < recipeChance(item.PriceNormal) && FileBasedPrefs::GetInt(keys::maxRaids) > 12 &&
         secondsSinceRecipe() > 380 && knowsEnoughForRecipe(item);
}

bool canTeach(const SO_Item& item) {
  const auto run = GameManager::Instance;
  const LootPlace place{run->curDungLvl, run->BossArena, run->curBossLvl};
  return item.CanBeRecipe && !isAboveRecipePrice(item.PriceNormal, place, engine::random().unit());
}

// --- Quality ---

void rollQuality(SO_Item& item) {
  if (auto* gear = dynamic_cast<SO_ItemEquip*>(&item)) {
    if (gear->canBeRare && gear->useRandomQuality && !gear->initialized) gear->RandomQuality();
  } else if (auto* trash = dynamic_cast<SO_ItemTrash*>(&item)) {
    if (!trash->GemEffects.empty()) trash->CraftGem_RandomQuality();
  }
}

bool losesToPenalty() {
  const float gift = bestBonus([](const Character& hero) {
    return -std::abs(float(hero.GetPassiveParam(PerkEffectTypes::penalties_spheresToCoin)));
  });
  return gift < 0 && engine::random().percentChance(-gift);
}

}  // namespace

engine::Ref<GameManager> ItemDrop::GM() { return GameManager::Instance; }

engine::Ref<PopupTextManager> ItemDrop::Popup() { return PopupTextManager::Instance; }

bool ItemDrop::IsPile() const { return effect == DropEffect::ADD_GOLD && !CoinsIgnoreDeepStone; }

// --- Life ---

void ItemDrop::created() {
  NetEntity = get<DropNetController>();
  if (itemSprite) rest = itemSprite->object().localPosition();
}

void ItemDrop::started() {
  if (isInEditor()) {  // it only lies there, to be clicked
    if (const auto collider = get<engine::Collider>()) collider->setEnabled(true);
    return;
  }
  if (!GM()) return;
  if (lesson::isMissing(*this)) return engine::destroy(&object());
  if (!prepared) DefInit(false);
  GM()->allItems.push_back(this);
}

// --- Set-up ---

void ItemDrop::DefInit(bool useRandomVelocity) {
  prepared = true;
  if (IsSharedResourcesItemAsset(item)) item = ItemCopy(item);
  ShowQuality();
  if (manualInstance) return Init(useRandomVelocity ? 0.25f : 0);
  PlayDropAnimation();
}

void ItemDrop::Init(float str) {
  if (!prepared) {
    DefInit(false);
    if (manualInstance) return;  // `DefInit` has called this already
  }
  inited = stoped = false;
  if (item) CanBeRecipe = canTeach(*item);
  if (isSphere(effect)) {
    if (TowerMod::isActive(TowerMod::ModTypes::NoLifeSpheres)) return object().setActive(false);
    if (!coinsSprites.empty() && losesToPenalty()) {
      effect = DropEffect::ADD_GOLD;
      Value = 1;
      itemSprite->picture = coinsSprites[0];
      if (const auto saving = get<SavingObject>()) saving->path = "Drops/Drop_Coins";
    }
  }
  ShowItem();
  ShowQuality();
  inited = true;
  PlayDropAnimation();
  PlayDropSound();
}

void ItemDrop::ShowItem() {
  if (!itemSprite) return;
  if (!isItem(effect) || !item) return;
  if (recipe || turnsIntoRecipe(*this)) return SetAsRecipe();
  if (!isPlayerDrop && effect != DropEffect::ITEM_USABLE) {
    TryApplyPendingContainerEquipQuality();
    rollQuality(*item);
    if (NetEntity && is<SO_ItemTrash>(item)) NetEntity->WriteData();  // to send the quality
  }
  itemSprite->picture = item->Icon;
}

void ItemDrop::PlayDropSound() const {
  const auto sounds = SFXController::Instance;
  if (!sounds) return;
  const engine::Vec2 at = object().position();
  engine::Ref<engine::Sound> clip;
  if (item && item->sfx_drop_qualities.TryGetSFX_OnDrop(qualityOf(item), clip))
    return sounds->PlaySFX(clip, at.x, at.y, 0.2f, 0.8f, 36);
  sounds->PlaySFX(item && !item->sfx_drop.empty() ? item->sfx_drop : SFX_OnDrop, at.x, at.y, 0.3f,
                  0.65f, 36);
}

void ItemDrop::InitRPC(const std::string& itemPath, int value, DropEffect kind) {
  effect = kind;
  if ((isItem(kind) || kind == DropEffect::EVENT) && !itemPath.empty()) {
    if (const auto asset = engine::resources::find<SO_Item>(itemPath)) {
      item = ItemCopy(asset);
      if (itemSprite) itemSprite->picture = item->Icon;
      // The quality arrives with the other player's data.
      if (const auto gear = as<SO_ItemEquip>(item)) gear->useRandomQuality = false;
    } else {
      engine::log::error("A drop of an unknown item: " + itemPath);
    }
  }
  Value = value;
  wasLoaded = true;
  DefInit(true);
}

void ItemDrop::ResetObject() {
  inited = false;
  DefInit(false);
}

void ItemDrop::ForgetPastLife() {
  engine::destroy(recipeBgInstance);
  engine::destroy(glow);
  engine::destroy(plate);
  recipe = recipeWasCreated = isPlayerDrop = wasLoaded = inited = stoped = false;
  hasPendingContainerEquipQuality = false;
  customDir = {};
}

// --- The item ---

std::string ItemDrop::nameFor(const SO_Item& item) { return item.Name + "_drop"; }

engine::Ref<SO_Item> ItemDrop::ItemCopy(engine::Ref<SO_Item> item) {
  return Character::ItemCopy(item);
}

bool ItemDrop::IsSharedResourcesItemAsset(engine::Ref<SO_Item> item) {
  return item && !item->savingObjectPath.empty() &&
         engine::resources::find<SO_Item>(item->savingObjectPath) == item;
}

void ItemDrop::SetPendingContainerEquipQuality(Qualities quality) {
  hasPendingContainerEquipQuality = true;
  pendingContainerEquipQuality = quality;
}

void ItemDrop::TryApplyPendingContainerEquipQuality() {
  if (!hasPendingContainerEquipQuality || !item) return;
  hasPendingContainerEquipQuality = false;
  const auto gear = as<SO_ItemEquip>(item);
  if (!gear || !gear->canBeRare) return;
  wasLoaded = true;
  if (!gear->useRandomQuality && gear->initialized) return;
  gear->useRandomQuality = false;
  gear->ResetInitialization();
  gear->RestoreBaseCombatStatsFromResourcesTemplate();
  gear->ChangeQuality(pendingContainerEquipQuality, true, true);
}

void ItemDrop::SetAsRecipe() {
  if (recipeWasCreated || !itemSprite) return;
  const engine::Ref<engine::SceneObject> holder = &itemSprite->object();
  itemSprite->picture = {};
  if (!recipeBgInstance && RecipeBackground)
    recipeBgInstance = engine::spawn(RecipeBackground, holder);
  if (recipeBgInstance) {
    recipeBgInstance->localPosition({});
    if (const auto icon = recipeBgInstance->child("icon"))
      icon->get<engine::Sprite>()->picture = item->Icon;
  }
  recipe = recipeWasCreated = true;
  if (NetEntity) NetEntity->SetRecipe();
  FileBasedPrefs::SetFloat(keys::lastRecipeTime, engine::time::nowSeconds());
}

// The last picture is for more than 100 coins, and the others for equal steps below that.
void ItemDrop::UpgradeCoinsState(int newPrice) {
  if (effect != DropEffect::ADD_GOLD) return;
  Value = newPrice;
  if (!itemSprite || coinsSprites.empty()) return;
  const int last = int(coinsSprites.size()) - 1;
  if (last == 0) itemSprite->picture = coinsSprites[0];
  for (int i = last; i > 0; --i)
    if (newPrice > 100 - (last - i) * (100 / last)) {
      itemSprite->picture = coinsSprites[std::size_t(i)];
      return;
    }
}
