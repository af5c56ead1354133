/*
 * Rolls random items from the game's content and prints each with its prices, quality, effects and
 * curses. Every round copies a picked item, then changes and prints only the copy, so that the
 * picked one stays as it was for later rounds. The game and the GameManager instance are set up
 * before the first roll.
 */
#include <cstdio>
#include <cstdlib>

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/replace_text.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"

// Prints what chests could contain: items with random qualities, effects, curses and prices.
//
// items [COUNT [DEPTH [SEED]]]

namespace {

constexpr float curseChance = 0.1f;

// Gives null when the item is not of this kind, which tells copy to try the next one.
template <class Item>
engine::Ref<SO_Item> copyOf(const engine::Ref<SO_Item>& item) {
  auto own = engine::as<Item>(item);
  return own ? engine::Ref<SO_Item>(Item::Copy(own)) : engine::Ref<SO_Item>();
}

// Copy is called on a class, not on an object, so the item's kind has to be found at run time. The
// first match wins, and an item of none of these kinds gets the plain copy.
engine::Ref<SO_Item> copy(const engine::Ref<SO_Item>& item) {
  for (auto* copyKind : {copyOf<SO_ItemWeapon>, copyOf<SO_ItemBody>, copyOf<SO_ItemHead>,
                         copyOf<SO_ItemShield>, copyOf<SO_ItemRing>, copyOf<SO_ItemUsable>})
    if (auto made = copyKind(item)) return made;
  return SO_Item::Copy(item);
}

void curse(SO_Item& item) {
  // Looked up once, on the first call, so the game must already exist by then.
  static const auto curses = engine::resources::all<ItemEffectCurse>();
  item.curseEffects.push_back(engine::random().pick(curses));
  item.isCursed = true;
}

// Cuts from each opening bracket through the next closing one, so "<b>Fire</b>" becomes "Fire".
std::string withoutTags(std::string text) {
  for (std::size_t from; (from = text.find('<')) != text.npos;)
    text.erase(from, text.find('>', from) - from + 1);
  return text;
}

std::string describe(const SO_ItemEquip& item, const engine::Ref<ItemEffect>& effect) {
  // Artifact effects carry their own level. For others the item is asked.
  int level = 0;
  if (auto ringEffect = engine::as<ItemEffectArtifact>(effect))
    level = ringEffect->customLvl;
  else
    item.TryGetEffectLevel(effect, level);
  return withoutTags(effect->GetDescription(level));
}

void print(const SO_Item& item) {
  auto* equipment = dynamic_cast<const SO_ItemEquip*>(&item);
  const std::string quality = equipment ? engine::enumName(equipment->Quality) : "";
  std::printf("%5d %5d  %-11s %s\n", item.PriceNormal, item.PriceSell(), quality.c_str(),
              item.InGameTitle().c_str());
  // Indents by 26 blanks, one more than the columns before the title take up.
  const auto line = [](const std::string& text) { std::printf("%26s%s\n", "", text.c_str()); };
  if (auto* usable = dynamic_cast<const SO_ItemUsable*>(&item))
    if (usable->effect) line(withoutTags(usable->GetEffectDescription()));
  if (auto* weapon = dynamic_cast<const SO_ItemWeapon*>(&item))
    std::printf("%26s%g to %g damage\n", "", double(weapon->_damageMin),
                double(weapon->_damageMax));
  if (equipment)
    for (const auto& effect : equipment->GetAllEffects()) line(describe(*equipment, effect));
  // Curses belong to SO_Item itself, so they are printed for items that are not equipment too.
  for (const auto& effect : item.curseEffects)
    line("cursed: " +
         replaceAll(effect->descriptionLocalized.text(), "{0}", std::to_string(effect->value)));
}

}  // namespace

int main(int count, char** arguments) {
  // Missing arguments fall back to 100 items, depth 1 and seed 0. Text that is no number counts as
  // 0.
  const auto number = [&](int i, int otherwise) {
    return count > i ? std::atoi(arguments[i]) : otherwise;
  };
  engine::Game game({.content = engine::besideProgram("content"),
                     .baked = engine::besideProgram("baked"),
                     .headless = true,
                     .seed = std::uint64_t(number(3, 0))});
  // Only holds values for the random choices. Its callbacks do not run.
  auto& run = engine::createTemplate("run")->add<GameManager>();
  GameManager::Instance = &run;
  run.curDungLvl = number(2, 1);

  const auto items = engine::resources::all<SO_Item>();
  std::printf("price sells  quality     item\n");
  for (int i = number(1, 100); i > 0; --i) {
    // The picks and the curse roll share one random source, so adding or moving a draw changes the
    // items after it.
    auto item = copy(engine::random().pick(items));
    if (auto equipment = engine::as<SO_ItemEquip>(item)) equipment->RandomQuality();
    if (engine::random().unit() < curseChance) curse(*item);
    print(*item);
  }
}
