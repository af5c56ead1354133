#include "game/ui/forge/crafting_forge_ui.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(ForgeItem, first_item, second_item, result_item, active, secretItemNotification)
RECORD(ForgeItemSimple, first_item, result_item, active, secretItemNotification)
COMPONENT(CraftingForgeUI, UI, customRecipes, customRecipes_Duplicates, customRecipes_WithSteel,
          allEffects, itemStatIcons, unknownEffectIcon_Potion, unknownEffectIcon_Artifact,
          unknownEffectIcon_Armor, unknownEffectIcon_Weapon, sfx_onShow, sfx_onHide,
          SelectForgeItem, Btn_CreateNewItem, Hide)

engine::Ref<CraftingForgeUI> CraftingForgeUI::Instance;

CraftingForgeUI::CraftingForgeUI() = default;

CraftingForgeUI::~CraftingForgeUI() = default;

void CraftingForgeUI::created() {
  Instance = this;
  UNBUILT();
}

void CraftingForgeUI::Show(int playerID) { UNBUILT(); }

void CraftingForgeUI::Hide() { UNBUILT(); }

void CraftingForgeUI::SelectForgeItem(bool first) { UNBUILT(); }

void CraftingForgeUI::ReturnItem(engine::Ref<SO_Item> item, bool wasEquiped) { UNBUILT(); }

void CraftingForgeUI::Btn_CreateNewItem(bool buyForGold) { UNBUILT(); }

bool CraftingForgeUI::CanCraft(engine::Ref<SO_Item> item) { return UNBUILT(); }

bool CraftingForgeUI::CanCraft(engine::Ref<SO_Item> item, engine::Ref<SO_Item> targetItem) {
  return UNBUILT();
}

bool CraftingForgeUI::HasAnyItem() { return UNBUILT(); }

bool CraftingForgeUI::GetItemFromRecipe(engine::Ref<SO_Item> item_1, engine::Ref<SO_Item> item_2,
                                        int& type, int& index) {
  return UNBUILT();
}

bool CraftingForgeUI::GetItemFromRecipe(int& type, int& index) { return UNBUILT(); }

bool CraftingForgeUI::GetItemFromRecipe(engine::Ref<SO_Item>& resultItem, int& type, int& index) {
  return UNBUILT();
}

bool CraftingForgeUI::IsRecipeKnown(int type, int recipeIndex) const { return UNBUILT(); }

bool CraftingForgeUI::EffectState_Get(engine::Ref<ItemEffect> effect) const { return UNBUILT(); }

void CraftingForgeUI::EffectState_Set(engine::Ref<ItemEffect> effect, bool value) { UNBUILT(); }

void CraftingForgeUI::EffectsState_Initialize() { UNBUILT(); }

void CraftingForgeUI::EffectsState_Save() { UNBUILT(); }

void CraftingForgeUI::KnownRecipes_Load() { UNBUILT(); }

void CraftingForgeUI::KnownRecipes_Save() { UNBUILT(); }

void CraftingForgeUI::ShowNotification(const std::string& text) { UNBUILT(); }

void CraftingForgeUI::UpdateStats() { UNBUILT(); }

void CraftingForgeUI::TryRemoveEffect(engine::Ref<ItemEffect> effect) { UNBUILT(); }
