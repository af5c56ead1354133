// Calculates what the forge makes of two items, for both the preview and the work itself.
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

  Kind kind = Kind::None;  // None: the two items cannot be combined
  bool canCraft = false;
  bool lacksAlchemist = false;
  Item result;  // for an upgrade: the item after all points have been collected
  int recipeType = 0, recipeIndex = 0;
  int progress = 0, need = 1, points = 0;
  Price price;

  bool isRecipe() const { return kind == Kind::Recipe; }
  bool isFull() const { return progress + points >= need; }
  // Whether an upgrade leaves the item as it is, apart from its points.
  bool addsOnlyPoints() const { return canCraft && kind == Kind::Upgrade && !isFull(); }
};

Work plan(CraftingForgeUI& screen);

int smithLevel();
int alchemistLevel();
int enchanterLevel();

Price purse();
engine::Ref<SO_ItemTrash> asGem(const Item& item);   // empty: not a craft gem
int ingotPoints(const Item& item);                   // 0: not an ingot
engine::Ref<SO_ItemEquip> asGear(const Item& item);  // empty for rings

// Calls the function with the item as its own class, if that class has a list of effects.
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
Effects newEffects(const SO_ItemTrash& gem, const Item& gear);  // fitting and not on it yet

// --- Shared by the window and its dialogs ---

constexpr engine::Colour white{1, 1, 1, 1}, red{1, 0, 0, 1}, unseen{0, 0, 0, 0};

std::string dashed(const std::string& text);
std::string requirement(const char* building, int level = 0);  // level 0: any level
void writePrice(const engine::Button& button, const std::string& text);
void playOneOf(const CraftingForgeUI::Sounds& clips);

// `drawComparison` returns the reason why the work is impossible, or an empty text.
std::string drawComparison(CraftingForgeUI& screen, const Work& work);
void drawDescription(CraftingForgeUI& screen, const Work& work);

}  // namespace forge
