#include "game/items/drop.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ItemDrop, effect, manualInstance, PricePerUnit, Value, item, RecipeBackground,
          recipeBgInstance, CanBeRecipe, itemSprite, coinsSprites, recipe, isPlayerDrop, canGet,
          wasLoaded, hasPendingContainerEquipQuality, pendingContainerEquipQuality, OnGetObject,
          OnGetObject_Quality_Epic, OnGetObject_Quality_Legendary, IdleLoop_Quality_Epic,
          IdleLoop_Quality_Legendary, OnGetIfRecipe, SFX_OnAutoDestroy, SFX_OnDrop, SFX_OnGet,
          customDir, mod, petSkill, rigid, obstacels, CoinsIgnoreDeepStone)

void ItemDrop::enabled() { UNBUILT(); }

void ItemDrop::started() { UNBUILT(); }

void ItemDrop::disabled() { UNBUILT(); }

void ItemDrop::destroyed() { UNBUILT(); }

engine::Routine ItemDrop::NotActive() { return UNBUILT(); }

void ItemDrop::DefInit(bool useRandomVelocity) { UNBUILT(); }

void ItemDrop::Init(float str) { UNBUILT(); }

void ItemDrop::InitRPC(const std::string& itemPath, int value, DropEffect effect) { UNBUILT(); }

void ItemDrop::ResetObject() { UNBUILT(); }

engine::Ref<SO_Item> ItemDrop::ItemCopy(engine::Ref<SO_Item> item) { return UNBUILT(item); }

bool ItemDrop::IsSharedResourcesItemAsset(engine::Ref<SO_Item> item) { return UNBUILT(); }

void ItemDrop::SetPendingContainerEquipQuality(Qualities quality) { UNBUILT(); }

void ItemDrop::TryApplyPendingContainerEquipQuality() { UNBUILT(); }

void ItemDrop::SetAsRecipe() { UNBUILT(); }

void ItemDrop::UpgradeCoinsState(int newPrice) { UNBUILT(); }

engine::Ref<GameManager> ItemDrop::GM() { return UNBUILT(); }

engine::Ref<PopupTextManager> ItemDrop::Popup() { return UNBUILT(); }

void ItemDrop::PlayDropAnimation() { UNBUILT(); }

void ItemDrop::Stop() { UNBUILT(); }

void ItemDrop::EnableIdleAnimation() { UNBUILT(); }

void ItemDrop::PlayIdleAnimation() { UNBUILT(); }

engine::Routine ItemDrop::DrawOutline() { return UNBUILT(); }
