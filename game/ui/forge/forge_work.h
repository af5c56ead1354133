// What the forge makes of two items. The preview shows it and the craft carries it out, so the two
// cannot differ.
#pragma once

#include <string>
#include <vector>

#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/forge/crafting_forge_ui.h"

namespace forge {

using Item = engine::Ref<SO_Item>;
using Effects = std::vector<engine::Ref<ItemEffect>>;

struct Price {
  int gold = 0, gems = 0;
};

struct Work {
  enum class Kind { None, Recipe, Upgrade, SetGem, MergeGems, Brew };

  Kind kind = Kind::None;  // none: the two do not belong together
  bool canCraft = false;
  bool lacksAlchemist = false;
  Item result;  // of an upgrade: what the item becomes once it has all points
  int recipeType = 0, recipeIndex = 0;
  int progress = 0, need = 1, points = 0;
  Price price;

  bool isRecipe() const { return kind == Kind::Recipe; }
  bool isFull() const { return progress + points >= need; }
};

Work plan(CraftingForgeUI& screen);

// Levels of the buildings
int smithLevel();
int alchemistLevel();
int enchanterLevel();

Price purse();
engine::Ref<SO_ItemTrash> asGem(const Item& item);   // none: it is no craft gem
int ingotPoints(const Item& item);                   // 0: it is no ingot
engine::Ref<SO_ItemEquip> asGear(const Item& item);  // rings are none

// Calls the function with the item as its own class, if it is one with a list of effects.
template <class Function>
void withEffectList(const Item& item, Function function) {
  if (const auto weapon = engine::as<SO_ItemWeapon>(item)) function(*weapon);
  if (const auto body = engine::as<SO_ItemBody>(item)) function(*body);
  if (const auto head = engine::as<SO_ItemHead>(item)) function(*head);
  if (const auto shield = engine::as<SO_ItemShield>(item)) function(*shield);
}
template <class Kind>
using EffectOf =
    std::conditional_t<std::is_same_v<Kind, SO_ItemWeapon>, ItemEffectWeapon, ItemEffectArmor>;
Effects ownEffects(const Item& item);
Effects fittingEffects(const SO_ItemTrash& gem, const Item& gear);
Effects newEffects(const SO_ItemTrash& gem, const Item& gear);  // those of them that it lacks

// --- Shared by the window and its dialogs ---

constexpr engine::Colour white{1, 1, 1, 1}, red{1, 0, 0, 1}, unseen{0, 0, 0, 0};

std::string dashed(const std::string& text);
std::string requirement(const char* building, int level = 0);  // 0: any level
void writePrice(const engine::Button& button, const std::string& text);
void playOneOf(const CraftingForgeUI::Sounds& clips);

// The lower half of a refresh. The first says what forbids the work; empty: nothing does.
std::string drawComparison(CraftingForgeUI& screen, const Work& work);
void drawDescription(CraftingForgeUI& screen, const Work& work);

}  // namespace forge
