// Buying, making and selling items must never make a profit.
#include <gtest/gtest.h>

#include <numeric>

#include "engine/physics/collider.h"
#include "game/camp/preparation/shelves.h"
#include "game/dungeon/usables/smelting.h"
#include "game/dungeon/usables/trader.h"
#include "game/flow/exchange.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/item_effect.h"
#include "game/items/items_data_base.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/prices.h"
#include "tests/heroes/perk_cards.h"
#include "tests/ui/trade_support.h"

// Compares buying and selling prices under the settings that favour the hero most. Goods from home
// cost gems, so these are turned into gold first; the trader's goods are compared in gold
// directly, and the stranger's by their average.
TEST_F(Trade, nothingIsBoughtToBeSoldAgain) {
  // The best fortress, and a hero with the best prices possible.
  for (const auto& [key, level] : {std::pair{keys::bld_trader, 6}, {"bld_shop", 20}})
    Prefs::SetInt(key, level);
  hero->AddPassiveSkill(perkCard(PassiveSkillTypes::Charisma, 4));
  hero->buff_itemsPriceMod =
      engine::resources::find<ItemEffectArmor>("Armor Effect - Haggler")->GetCustomValue(4);
  const auto& exchange = *engine::resources::find<PurchaseManagerData>("ui/money/exchange");
  // The gold that one gem costs in the first offer, rounded down: 1000 gold for 10 gems make 100.
  // Rounding down makes goods look cheaper, so the checks err on the strict side.
  const int gem = exchange.buyGems1_price / exchange.buyGems1_result;
  open(trader);
  bag->CurrentState = InventoryManager::InventoryStates::trade;

  const auto& home = *engine::resources::find<ItemsDataBase>("ItemsDB");
  // Takes a whole list of goods. Unique items cost their normal price in gems and others a tenth
  // of it, so at 100 gold a gem an ordinary item of price 50 costs 5 gems, or 500 gold.
  const auto soldAtHome = [&](const auto& wares) {
    for (const auto& item : wares)
      EXPECT_LE(bulkPrice(*bag, item),
                gem * (item->unique ? item->PriceNormal : item->PriceNormal / 10))
          << item->Name;
  };
  soldAtHome(home.usableItems);
  soldAtHome(home.passiveItems);
  soldAtHome(home.artifactItems);
  // Each shelf names its list as a pointer to a member of the database, so a new shelf is checked
  // without a change here.
  shelves::visitAllShelves([&](const auto& shelf) { soldAtHome(home.*shelf.sold); });

  for (const auto* wares : {&trader->_itemsForTrade_all, &trader->_itemsForTrade_all_Additional})
    for (const Item& item : *wares)
      EXPECT_LE(bulkPrice(*bag, item), priceOf(*bag, *item).amount) << item->Name;

  // Unknown items have a fixed price for their kind, so only their average value counts.
  std::map<int, std::vector<double>> gains;
  // Many rounds are needed for a steady average, as one lucky item may well be worth more than its
  // price.
  for (int i = 0; i < 500; ++i)
    for (const Item& model : stranger->_itemsForTrade_all) {
      // A copy, so that putting it in the shop does not change the model for the next round. The
      // price in gems is read only after that step.
      const Item ware = Character::ItemCopy(model);
      stranger->AddItemToShop(ware);
      gains[ware->gemsPrice].push_back(ware->PriceSell());
    }
  // At 100 gold a gem, items for 5 gems may bring 500 gold on average.
  for (const auto& [gems, each] : gains)
    EXPECT_LE(std::reduce(each.begin(), each.end()) / double(each.size()), gem * gems) << gems;
}

// Checks that the hero's discounts multiply, in the same way with and without the shop building,
// and that even with all of them a ware never sells for more than it costs.
TEST_F(Trade, aGoodBargainerGetsAllThatHisGiftsPromise) {
  open(trader);
  // This and worth() set the bag's state before they read a price, so they can be called in any
  // order, even within one comparison.
  const auto least = [&](const Item& ware) {
    bag->CurrentState = InventoryManager::InventoryStates::trade;
    return double(priceOf(*bag, *ware).amount);
  };
  const auto worth = [&](const Item& find) {
    bag->CurrentState = InventoryManager::InventoryStates::def;
    return double(find->PriceSell());
  };
  for (const int shop : {0, 20})
    for (const char* name : {"broadSword", "fireRing", "pendant", "silver", "healthPotion"}) {
      SCOPED_TRACE(name + std::to_string(shop));
      Prefs::SetInt("bld_shop", shop);
      const Item find = give(name, 10000), ware = give(name);
      trader->AddItemToShop(ware);
      // Set after the ware has entered the shop, so that the expected numbers rest on exactly
      // 10000.
      ware->PriceNormal = 10000;
      const double asked = least(ware), paid = worth(find);
      EXPECT_EQ(asked, 20000) << "no building makes wares dearer";
      hero->buff_itemsPriceMod = 10;
      hero->PassiveSkills().AddParams(PerkEffectTypes::items_sellPricePercentMod, 12);
      hero->PassiveSkills().AddParams(PerkEffectTypes::items_buyPricePercentMod, 25);
      // The perk takes off 25 % and the equipment another 10 % of the rest: 20000 becomes 15000
      // and then 13500. Adding the two would give 13000. The margin of 2 allows for rounding.
      EXPECT_NEAR(least(ware), asked * 0.75 * 0.9, 2);
      EXPECT_NEAR(worth(find), paid * 1.12 * 1.1, 2);
      EXPECT_LE(worth(ware), least(ware));
      // The hero is shared by all rounds, so the gifts are taken back; the negative amounts cancel
      // those added above.
      hero->buff_itemsPriceMod = 0;
      hero->PassiveSkills().AddParams(PerkEffectTypes::items_sellPricePercentMod, -12);
      hero->PassiveSkills().AddParams(PerkEffectTypes::items_buyPricePercentMod, -25);
    }
}

// Buys every item in every quality, changes it in all ways that the smith, the pot and the furnace
// offer, and sells it. A gem counts as the gold that it costs.
class TradeLoops : public Trade {
 protected:
  // One chain of steps with an item: the gold spent so far, gems included, and a story that names
  // each step for the failure message. Copying a deal still leaves both pointing to the same item.
  struct Deal {
    Item thing;
    int spent = 0;
    std::string story;
  };
  const PurchaseManagerData& exchange =
      *engine::resources::find<PurchaseManagerData>("ui/money/exchange");
  // Must stay below exchange, because members are initialised in the order of their declaration.
  const int gem = exchange.buyGems1_price / exchange.buyGems1_result;
  CraftingForgeUI& smith = *CraftingForgeUI::Instance;
  const std::vector<Ref<UO_ItemSmelting>> fires{fire("Usables/CampPot"), fire("Usables/Furnace")};
  // Collected instead of reported at once, so that a loop found twice with the same text is shown
  // once.
  std::set<std::string> faults;

  static Ref<UO_ItemSmelting> fire(const char* path) {
    return engine::spawn(engine::resources::find<engine::SceneObject>(path))
        ->getInChildren<UO_ItemSmelting>();
  }
  // Works on a copy, so the shared model keeps its quality. Items that are neither equipment nor
  // gems ignore the quality.
  static Item make(const Item& model, int quality) {
    const Item item = Character::ItemCopy(model);
    if (const auto gear = as<SO_ItemEquip>(item))
      gear->ChangeQuality(Qualities(quality), false, true);
    if (const auto stone = forge::asGem(item)) stone->CraftGem_SetQuality(Qualities(quality), true);
    return item;
  }
  bool isWare(const Item& thing) const {
    int index = 0;
    return UO_Shop::TryGetItemFromArray(trader->_itemsForTrade_all, thing, index) ||
           UO_Shop::TryGetItemFromArray(trader->_itemsForTrade_all_Additional, thing, index);
  }
  // The hero can change his equipment between two deals.
  template <class Price>
  std::pair<int, int> leastAndMost(InventoryManager::InventoryStates state, Price price) {
    // Asks for the price twice, with three pieces of haggling equipment at their highest value and
    // with none, and returns the lower and the higher result. The modifier is left at 0.
    bag->CurrentState = state;
    const auto haggler = engine::resources::find<ItemEffectArmor>("Armor Effect - Haggler");
    hero->buff_itemsPriceMod = 3 * float(haggler->customLvlValues.back());
    const int dressed = price();
    hero->buff_itemsPriceMod = 0;
    return std::minmax({dressed, price()});
  }
  // Takes the lowest price the hero could arrange. Anything but a usable item is marked as a ware
  // first, and that mark stays on the item.
  int costOf(const Item& ware) {
    if (!is<SO_ItemUsable>(ware)) ware->markAsWare();
    return leastAndMost(InventoryManager::InventoryStates::trade,
                        [&] { return priceOf(*bag, *ware).amount; })
        .first;
  }
  // Takes the best price the hero could arrange, whether the item is sold singly or in bulk.
  int worthOf(const Item& thing) {
    return leastAndMost(InventoryManager::InventoryStates::def,
                        [&] { return std::max(thing->PriceSell(), bulkPrice(*bag, thing)); })
        .second;
  }
  // Sells nothing, but only compares, so the same deal can go on to further steps. Getting back
  // exactly what was spent is allowed.
  void sell(const Deal& deal) {
    if (worthOf(deal.thing) > deal.spent)
      faults.insert(deal.story + ": " + std::to_string(deal.spent) + " became " +
                    std::to_string(worthOf(deal.thing)));
  }

  // Works the same material into the item up to 30 times and checks the deal after each work,
  // because stopping halfway could pay as well. The item itself may be changed, so callers hand in
  // a copy.
  void workOn(Deal deal, const Item& other) {
    for (int works = 0; works < 30; ++works) {
      smith.selectedItem_1 = deal.thing;
      smith.selectedItem_2 = Character::ItemCopy(other);
      const int cost = costOf(smith.selectedItem_2);
      // The plan is made from the smith's two selected items, so both must be set before.
      const forge::Work work = forge::plan(smith);
      if (!work.canCraft) return;
      // Counts the cheaper way to pay: with 500 gold or 3 gems at 100 gold each, 300 is added,
      // besides the cost of the material.
      deal.spent += cost + std::min(work.price.gold, work.price.gems * gem);
      deal.story += " + " + other->Name;
      if (work.kind == forge::Work::Kind::SetGem) return sell(deal);
      // A finished work replaces the item. Otherwise the points are added to the same equipment,
      // and the next round carries on from there.
      if (work.isRecipe() || work.isFull() || !is<SO_ItemEquip>(deal.thing))
        deal.thing = work.result;
      else
        as<SO_ItemEquip>(deal.thing)->UpdateProgress(work.points);
      sell(deal);
    }
  }
  void tryAllWith(const Deal& deal) {
    sell(deal);
    for (const auto& fire : fires)
      for (const auto& recipe : fire->_recipes)
        if (recipe.inputItem->Name == deal.thing->Name && fire->CanAcceptItem(deal.thing) &&
            (deal.thing->wasCreatedInFortress || isWare(deal.thing)))
          sell({recipe.outputItem, deal.spent, deal.story + " on the fire"});
    // The item's own double comes first, since two equal items can be worked together. The common
    // materials and the partners from recipes follow.
    std::vector<Item> others{Character::ItemCopy(deal.thing)};
    others[0]->wasCreatedInFortress = false;
    for (const char* name : {"silver", "steel_Ingot", "ruby"})
      others.push_back(engine::resources::find<SO_Item>(name));
    for (const auto& recipe : smith.customRecipes) {
      // The item can stand on either side of a recipe, so both sides are looked at.
      if (recipe.first_item->Name == deal.thing->Name) others.push_back(recipe.second_item);
      if (recipe.second_item->Name == deal.thing->Name) others.push_back(recipe.first_item);
    }
    for (const Item& other : others)
      workOn({Character::ItemCopy(deal.thing), deal.spent, deal.story}, other);
  }
};

TEST_F(TradeLoops, noneEndsWithMoreThanItBeganWith) {
  open(trader);
  const auto& home = *engine::resources::find<ItemsDataBase>("ItemsDB");
  std::vector<Item> onShelves;
  const auto collect = [&](const auto& wares) {
    onShelves.insert(onShelves.end(), wares.begin(), wares.end());
  };
  collect(home.usableItems), collect(home.passiveItems), collect(home.artifactItems);
  shelves::visitAllShelves([&](const auto& shelf) { collect(home.*shelf.sold); });

  const auto tryAll = [&](const std::string& when) {
    for (const Item& model : engine::resources::all<SO_Item>()) {
      // Equipment is tried in the qualities 0 to 4, gems in 0 to 2 and everything else once.
      const int best = is<SO_ItemEquip>(model) ? 4 : forge::asGem(model) ? 2 : 0;
      for (int quality = 0; quality <= best; ++quality) {
        const Item thing = make(model, quality);
        tryAllWith({thing, costOf(thing), when + thing->Name + " " + std::to_string(quality)});
      }
    }
    for (const Item& model : onShelves) {
      const Item thing = Character::ItemCopy(model);
      const auto gear = as<SO_ItemEquip>(thing);
      const auto usable = as<SO_ItemUsable>(thing);
      const bool isUsedUp = usable && !usable->passive;
      thing->wasCreatedInFortress = !isUsedUp;
      const int price = gem * (thing->unique ? thing->PriceNormal : thing->PriceNormal / 10);
      // On a players' map, goods from home that are not used up count as free, so any gold paid
      // for them there is a fault.
      const bool staysThere = !isUsedUp && GameManager::Instance->location == Locations::CUSTOM_MAP;
      tryAllWith({thing,
                  staysThere ? 0
                  : gear     ? price / shelves::durability(*gear)
                             : price,
                  when + thing->Name + " from home"});
    }
  };
  const Locations camp = GameManager::Instance->location;
  // Any of these combinations could make a profit.
  for (const bool isCharming : {false, true}) {
    // The perk is never taken away again, so the rounds without it have to come first.
    if (isCharming) hero->AddPassiveSkill(perkCard(PassiveSkillTypes::Charisma, 4));
    // Pairs the lowest and highest levels of the shop and of the other buildings, since a loop may
    // need one without the other. With the perk and the two places, tryAll() runs 16 times.
    for (const auto& [shop, buildings] : {std::pair{0, 0}, {0, 6}, {20, 0}, {20, 6}}) {
      Prefs::SetInt("bld_shop", shop);
      for (const char* key : {keys::bld_trader, keys::bld_campForge, keys::bld_campForgeAlchemist,
                              keys::bld_campForgeEnchanter})
        Prefs::SetInt(key, buildings);
      Prefs::SetInt(keys::bld_blacksmith, buildings > 0 ? 5 : 1);
      for (const Locations place : {camp, Locations::CUSTOM_MAP}) {
        GameManager::Instance->location = place;
        tryAll("Shop " + std::to_string(shop) + ", others " + std::to_string(buildings) +
               (isCharming ? ", charming" : "") + (place == camp ? ": " : ", players' map: "));
      }
      GameManager::Instance->location = camp;
    }
  }
  for (const std::string& fault : faults) ADD_FAILURE() << fault;
}
