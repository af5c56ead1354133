/*
 * Plays a player's stay in the camp through the windows' own buttons and functions. build() closes
 * the windows, collects rewards, may turn gold into gems, and then asks nextPurchase() again after
 * each purchase until it returns -1. equip() works on the hero screen: attributes and skills
 * first, then potions, then gear. Both rely on betterWare(): gemsWanted() estimates with it how
 * many gems are needed, and buyGear() chooses with it what they buy.
 */
#include "tests/play/runs/errands.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/camp/preparation/shelves.h"
#include "game/flow/exchange.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/items/equipment.h"
#include "game/items/items_data_base.h"
#include "game/skills/upgrades.h"
#include "game/ui/hud/counters.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/sheet/attributes.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_price.h"
#include "tests/pupil.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;
using Shop = ItemsShopManager;

namespace {

std::string keyOf(const Building& building) { return "bld_" + building.nameID; }

// Their order doesn't matter here: nextPurchase() takes wishes in the order of the buildings'
// list.
constexpr const char* firstWishes[] = {keys::bld_veterans, keys::bld_pockets, keys::bld_map,
                                       keys::bld_blacksmith};

// --- Gear ---

constexpr Shop::equipmentTypes kinds[] = {Shop::equipmentTypes::Weapon, Shop::equipmentTypes::Body,
                                          Shop::equipmentTypes::Head,
                                          Shop::equipmentTypes::SecondWeapon};

int worthOf(const SO_ItemWeapon& weapon) { return int(10 * weapon.MiddleDamage()); }
int worthOf(const SO_ItemHead& head) { return head.Armor; }
int worthOf(const SO_ItemBody& body) { return body.Armor; }
int worthOf(const SO_ItemShield& other) { return other.PriceNormal; }

int gemsFor(const SO_ItemEquip& ware) {  // 0 for items in his chest
  return shelves::record(ware) < 0 ? 0 : ware.PriceNormal / 10;
}

// Returns the best item of a kind for this many gems; -1 if he already wears one as good.
template <class Ware>
int betterWare(const std::vector<engine::Ref<Ware>>& wares, int gems) {
  // `most` starts as the best worth he wears, and each choice has to beat it. Wearing 50 and
  // holding 30 gems, he takes 60 for 20 gems and leaves 80 for 40; with 40 gems he takes the 80.
  // Of two equals, the first stays.
  int best = -1, most = 0;
  for (const auto& ware : wares)
    if (shelves::record(*ware) > shelves::worn) most = std::max(most, worthOf(*ware));
  for (int i = 0; i < int(wares.size()); ++i) {
    const Ware& ware = *wares[std::size_t(i)];
    const int state = shelves::record(ware);
    // Wares with record 0 and those already worn are out. A negative record costs nothing, so
    // something better from his chest is chosen even without gems.
    if (state == 0 || state > shelves::worn || worthOf(ware) <= most || gemsFor(ware) > gems)
      continue;
    best = i, most = worthOf(ware);
  }
  return best;
}

// Returns the number of gems needed for potions, and for one better item of each kind.
int gemsWanted(CharacterClasses hero) {
  constexpr int dearest = 150;  // for more, he prefers buildings
  const auto& db = *engine::resources::find<ItemsDataBase>("ItemsDB");
  // The 20 are for potions. With better items for 30 and 45 gems, the result is 95.
  int gems = 20;
  for (const auto kind : kinds)
    shelves::visitShelf(kind, int(hero), [&](const auto& shelf) {
      const auto& wares = db.*shelf.sold;
      if (const int i = betterWare(wares, dearest); i >= 0) gems += gemsFor(*wares[std::size_t(i)]);
    });
  return gems;
}

// Exchanges gold for gems as long as they are useful. Half of the gold is for the fortress.
void exchangeGold(CharacterClasses hero) {
  if (shelves::smithLevel() == 0) return;
  const int price = MoneyGemsPanel::Instance->exchange->get<PurchaseManagerData>()->buyGems1_price;
  // Half is fixed before the first exchange, so it doesn't shrink as he pays. With 1000 gold and a
  // price of 200 he stops after two: 600 - 200 would leave less than 500.
  const int wanted = gemsWanted(hero), half = Prefs::GetInt(keys::money) / 2;
  const auto wantsMore = [&] {
    return Prefs::GetInt(keys::gems) < wanted && Prefs::GetInt(keys::money) - price >= half;
  };
  if (!wantsMore()) return;
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("counters/gems/more");
  while (wantsMore()) {
    visitor.use("BuyGems1");
    visitor.use("BuyGoldWarning/btn_confirm");
    engine::Game::current()->run(0.3);
  }
  visitor.back();
  engine::Game::current()->run(0.5);
}

// --- Buildings ---

// Buildings that raise values in a hundred small steps may cost four times as much as others. So he
// spreads his gold, but prefers those that help in fights.
int costOf(const Building& building) {
  if (building.updType != Building::UpdTypes::auto_) return building.price();
  int spent = building.price();
  // Adds the levels he already has. At level 2, with 10 and 20 behind him and 30 to pay, the cost
  // is 60 / 4 = 15, so every level makes the next look dearer.
  for (int i = 0; i < building.lvl; ++i) spent += building.levels[std::size_t(i)].price;
  return spent / 4;
}

// Buys what players want first, then the cheapest. Until his hero is available, he saves for him.
int nextPurchase(CharacterClasses hero) {
  const auto& buildings = BaseManager::Instance->buildingsDB;
  const auto at = std::ranges::find(buildings, errands::houseOf(hero),
                                    [](const auto& building) { return keyOf(*building); });
  const Building& house = **at;
  const bool isSaving = house.lvl == 0;
  int best = -1, leastCost = 0;
  for (int i = 0; i < int(buildings.size()); ++i) {
    const Building& building = *buildings[std::size_t(i)];
    if (building.isComplete() || !building.isAffordable()) continue;
    if (building.lvl == 0 && !building.canBeBuilt()) continue;
    const bool isOthers = building.updType == Building::UpdTypes::character && &building != &house;
    // Houses of other heroes are bought once and not raised further.
    if (isOthers && building.lvl > 0) continue;
    // The house's parent counts as a wish as well, or saving would exclude it.
    const bool leadsToHero = &building == &house || &*house.Parent == &building;
    const bool isWish =
        building.lvl == 0 && (leadsToHero || std::ranges::count(firstWishes, keyOf(building)));
    if (isSaving && !isWish) continue;
    // -1 is below any price, so a wish comes before everything else. Between two wishes, the
    // strict comparison keeps the first in the list.
    const int cost = isWish ? -1 : costOf(building);
    if (best < 0 || cost < leastCost) best = i, leastCost = cost;
  }
  return best;
}

// Windows for a new building, the daily quests, and dialogues.
void closeWindows() {
  using enum BaseManager::ScreenStates;
  Visitor visitor(Visitor::With::Mouse);
  engine::Game::current()->run(1.5);
  // Windows can follow one another, so the state is read again after each. If the fifth pass still
  // finds one, the failure is recorded, but the caller goes on.
  for (int tries = 0; tries < 5; ++tries) {
    Pupil(Visitor::With::Mouse).learn();
    const auto state = BaseManager::Instance->StateObjects.GetCurrentState();
    if (state == _default) return;
    state == bldUpgradeUnlock ? visitor.use("unlocks/goOn") : visitor.back();
    engine::Game::current()->run(1);
  }
  ADD_FAILURE() << "a window stays open";
}

// Collects the library's rewards for monsters that were met often.
void collectRewards() {
  const auto badge = Visitor::find("bestiaryButton/badge");
  if (!badge) return;
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("bestiaryButton");
  engine::Game::current()->run(1);
  const char* all = "btn_collectAllRankRewards";  // doesn't exist for a single reward
  visitor.use(Visitor::find(all) ? all : "Btn_GetReward");
  engine::Game::current()->run(3);
  visitor.back();
  engine::Game::current()->run(1);
}

// --- On the hero screen ---

// Spends points on attributes, but on intelligence only where it is most useful, and on the
// selected skills. Returns false if there are too few points.
bool spendPoints(ChoseCharsManager& screen) {
  const int points = Prefs::GetInt(keys::curPoints + std::to_string(screen.classIndex));
  constexpr int intelligence = 3, slots = 3;
  const bool isWise = attributeKinds[intelligence].isMainOf(CharacterClasses(screen.classIndex));
  const int attributes = isWise ? intelligence + 1 : intelligence;
  // One more than he has, so only what he can pay for gets below it. With 3 points it starts at 4.
  // An attribute for 2 lowers it to 2; a skill at level 1 also costs 2 and doesn't replace it, but
  // one at level 0 does.
  int cheapest = points + 1, attribute = -1, skill = -1;
  for (int i = 0; i < attributes; ++i) {
    const auto& button = screen.atr_buttons[std::size_t(i)];
    if (!button->isUsable()) continue;
    const int price = std::stoi(button->object().child(0)->get<engine::Label>()->text());
    if (price < cheapest) cheapest = price, attribute = i;
  }
  const auto& chosen = screen.selections.at(std::size_t(screen.classIndex));
  // skillsUI holds three skills for each group in a row, so strength 1 is index 3 + 1 = 4, and
  // special 1 is 6 + 1 = 7.
  for (const int i : {chosen.speed, slots + chosen.strength, 2 * slots + chosen.special}) {
    const Skill& one = *screen.skillsUI[std::size_t(i)];
    if (one.lvl() < 0 || !isBelowCap(one._skillHolder, screen.maxLvl)) continue;
    if (one.lvl() + 1 < cheapest) cheapest = one.lvl() + 1, skill = i;
  }
  if (skill >= 0) {
    screen.ChoseSkillButton(skill);
    screen.BuySkillButton();
  } else if (attribute >= 0) {
    screen.UpgradeAttribute(attribute);
  }
  // False means that nothing was bought, which ends the loop in equip().
  return cheapest <= points;
}

void buyGear(Shop& shop) {
  if (shelves::smithLevel() == 0) return;
  shop.TabButton(int(Shop::ShopTabs::Equipment));
  for (const auto kind : kinds)
    shelves::visitShelf(kind, shop.CCManager->classIndex, [&](const auto& shelf) {
      // The gems are read again for each shelf, since the purchase before may have spent some.
      const int best = betterWare((*shop.SO_ItemsDB).*shelf.sold, Prefs::GetInt(keys::gems));
      if (best < 0) return;
      shop.ShowEquipmentShop(int(kind));
      shop.BuyEquipmentButton(best);
      shop.WarningComplete();
    });
}

void buyPotions(Shop& shop) {
  constexpr int wanted = 3;
  const auto& wares = shop.SO_ItemsDB->usableItems;
  const auto potion =
      std::ranges::find(wares, "healthPotion", [](const auto& item) { return item->Name; });
  shop.TabButton(int(Shop::ShopTabs::Items));
  while (shelves::record(**potion) <= wanted &&
         Prefs::GetInt(keys::gems) >= (*potion)->PriceNormal / 10) {
    shop.ShowShop(true);
    shop.BuyItemButton(int(potion - wares.begin()));
    engine::Game::current()->run(0.3);
    Visitor::readQuestion();
    shop.WarningConsumable->BtnConfirm();
    engine::Game::current()->run(0.3);
  }
  shop.ShowShop(false);  // it covers the button to continue
}

}  // namespace

const char* errands::houseOf(CharacterClasses hero) {
  return CharacterStatsManager::CharactersBuidings[int(hero)];
}

// While one of these buildings is missing, build() exchanges no gold, so all of it is left for
// buildings.
bool errands::hasFirstWishes() {
  return std::ranges::all_of(firstWishes, [](const char* key) { return Prefs::GetInt(key) > 0; });
}

std::vector<std::string> errands::build(CharacterClasses hero) {
  std::vector<std::string> bought;
  closeWindows();
  collectRewards();
  if (hasFirstWishes()) exchangeGold(hero);
  BaseManager& camp = *BaseManager::Instance;
  // Each purchase can change what is affordable or allowed, so the choice is made anew. The price
  // is read before buying, because price() then refers to the next level.
  for (int i = nextPurchase(hero); i >= 0; i = nextPurchase(hero)) {
    const int price = camp.buildingsDB[std::size_t(i)]->price();
    camp.ButtBuilding(i);
    camp.ButBuy();
    closeWindows();
    bought.push_back(fmt::format("{} {} for {}", camp.temp->nameID, camp.temp->lvl, price));
  }
  return bought;
}

void errands::equip(CharacterClasses hero) {
  Pupil(Visitor::With::Mouse).learn();
  ChoseCharsManager& screen = *engine::findFirst<ChoseCharsManager>();
  Shop& shop = *Shop::Instance;
  screen.SelectClass(int(hero));
  shop.TabButton(int(Shop::ShopTabs::Attributes));  // it opens with the last page
  while (spendPoints(screen)) {
  }
  // Potions come first, so gear gets only the gems they leave.
  buyPotions(shop);
  if (!shop.dung) buyGear(shop);
}

std::string errands::wareOf(const std::string& item) {
  const auto& wares = ItemsShopManager::Instance->SO_ItemsDB->usableItems;
  const auto ware = std::ranges::find(wares, item, [](const auto& one) { return one->Name; });
  // Counts from 0: the third item is "ware~2". An unknown name gives the list's size, which is no
  // item's index.
  return "ware~" + std::to_string(ware - wares.begin());
}
