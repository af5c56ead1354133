/*
 * Lets a hero trade, forge, smelt and store things at random in the camp, and checks that nothing
 * is lost or doubled. wealth() counts all he owns, wherever it lies. The Dealer takes it before
 * and after each deed and compares the two by the rules for that deed. Now and then he leaves the
 * camp by saving, dying or travelling, and must find his belongings again. All choices come from
 * one seed, so a failure can be repeated.
 */
#include "tests/play/runs/dealings.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/smelting.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/trader.h"
#include "game/flow/exchange.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/chest_slot.h"
#include "game/ui/inventory/identify.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/popups/warning_consumable.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"
#include "tests/visitor.h"

using engine::as, engine::Ref;
using resumed::run;
using Item = Ref<SO_Item>;
using Prefs = FileBasedPrefs;
using Pieces = std::map<std::string, int>;

namespace {

constexpr const char* chests[] = {"", "_Second", "_Third"};

// --- Counting belongings ---

struct Wealth {
  Pieces things;  // equipment by all its values, and others by name
  int gold = 0, gems = 0;

  int count() const {
    int sum = 0;
    for (const auto& [name, pieces] : things) sum += pieces;
    return sum;
  }
  bool operator==(const Wealth&) const = default;
};

std::string identityOf(const Item& item) {
  // Equipment is told apart by its saved values, so a mace that turns into a different mace shows
  // up as a difference.
  return engine::is<SO_ItemEquip>(item) ? ChestItemSlot::saveStringOf(item) : item->Name;
}

bool isThing(const ItemDrop& drop) {
  return drop.effect == DropEffect::ITEM_EQUIP || drop.effect == DropEffect::ITEM_USABLE ||
         drop.effect == DropEffect::ITEM_TRASH;
}

// Returns all items of the hero, wherever they are.
std::vector<Item> belongings() {
  const Character& hero = *GameManager::localHero();
  std::vector<Item> all = CraftingForgeUI::inventoryWithSlots(hero);
  // Empty slots give null here, and so do empty places in the chests; they are all erased at the
  // end.
  for (const Item& worn :
       std::initializer_list<Item>{hero.Head, hero.Body, hero.Weapon, hero.Shield, hero.Ring1,
                                   hero.Ring2, hero.Art1, hero.Art2, hero.Art3})
    all.push_back(worn);
  for (const char* chest : chests)
    for (int place = 0; place < 15; ++place) all.push_back(ChestItemSlot::LoadItem(place, chest));
  for (const auto& drop : engine::findAll<ItemDrop>())
    if (isThing(*drop)) all.push_back(drop->item);
  // Finished food that still lies in the fire belongs to him too, once for each pending piece.
  for (const auto& fire : engine::findAll<UO_ItemSmelting>())
    for (int i = 0; i < fire->_pendingOutputCount; ++i)
      all.push_back(fire->_recipes.at(std::size_t(fire->_activeRecipe)).outputItem);
  std::erase(all, nullptr);
  return all;
}

Wealth wealth() {
  Wealth all{.gold = run().curMoney + run().moneyMod, .gems = Prefs::GetInt(keys::gems)};
  // Adds pieces rather than items, so splitting a stack of 5 into 2 and 3 changes nothing.
  for (const Item& item : belongings()) all.things[identityOf(item)] += carried::pieces(item);
  return all;
}

std::string difference(const Wealth& before, const Wealth& after) {
  std::string text = fmt::format("gold {} -> {}, gems {} -> {}\n", before.gold, after.gold,
                                 before.gems, after.gems);
  // Skips names with equal counts. If 3 breads become 2, the text has "- 3 x bread" and "+ 2 x
  // bread".
  const auto list = [&](const char* sign, const Pieces& these, const Pieces& others) {
    for (const auto& [name, count] : these)
      if (const auto other = others.find(name); other == others.end() || other->second != count)
        text += fmt::format("{} {} x {}\n", sign, count, name);
  };
  list("-", before.things, after.things);
  list("+", after.things, before.things);
  return text;
}

// --- Random actions ---

class Dealer {
 public:
  Dealer(SavedRun& saved, std::uint64_t seed) : saved_(saved), dice_(seed) {}

  // Performs an action and returns its name. The wealth may only change as this action allows.
  std::string deal() {
    const Wealth before = wealth();
    std::string deed;
    // Three of nine sides lead to the chests, and one to each other deed.
    switch (dice_() % 9) {
      case 0:
      case 1:
      case 2:
        deed = useChest();
        break;
      case 3:
        deed = trade();
        break;
      case 4:
        deed = forge();
        break;
      case 5:
        deed = smelt();
        break;
      case 6:
        deed = rummage();
        break;
      case 7:
        deed = exchange();
        break;
      default:
        deed = buyPlace();
    }
    // Windows must be closed before counting, as things may still lie in them.
    closeWindows();
    expectValid(deed, before);
    return deed;
  }

  void leaveAndComeBack() {
    closeWindows();
    // Counted after closing the windows, so that this is the state which has to survive.
    const Wealth before = wealth();
    const int way = roll(3);
    SCOPED_TRACE(fmt::format("way {}", way));
    switch (way) {
      case 0:
        saved_.end();
        ASSERT_TRUE(saved_.resume());
        break;
      case 1:
        kill();
        break;
      default:
        travel();
    }
    // A failed ASSERT only leaves the function it stands in, so failures inside kill() and
    // travel() have to be noticed here.
    if (testing::Test::HasFatalFailure()) return;
    prepare();
    const Wealth after = wealth();
    // After being killed, the game returns to an earlier state, but that must be complete.
    if (way != 1 || !std::ranges::count(moments_, after))
      ASSERT_TRUE(before == after) << difference(before, after);
    // Starts afresh, so that a later death can't excuse a return to a state from before this
    // arrival.
    moments_ = {after};
  }

  void enterCamp() {
    GameManager::localHero()->Immortal = true;
    // A gate made on the spot leads to the camp from any floor.
    auto& gate = engine::createObject("gate")->add<UO_Move_to_Location>();
    gate.targetSceneID = "_shop";
    gate.OnUse();
    ASSERT_TRUE(saved_.arrive());
    prepare();
  }

  void prepare() {
    // Set again after each arrival, since loading brings a new hero.
    GameManager::localHero()->Immortal = true;
    run().InvTabs->ChangeTab(0);
    pass(0.3);
  }

 private:
  // Gives 0 for an empty list instead of dividing by zero, so callers must make sure themselves
  // that there is something to pick.
  int roll(std::size_t sides) { return sides ? int(dice_() % sides) : 0; }
  void pass(double seconds) {
    // The game may save at some point while time passes, so the wealth on both sides is remembered
    // as a state to which a death may return.
    moments_.push_back(wealth());
    saved_.game->run(seconds);
    moments_.push_back(wealth());
  }
  InventoryManager& bag() { return *run().Inventory; }

  void kill() {
    saved_.kill();
    ASSERT_TRUE(saved_.resume());
  }

  // Items on the floor of the camp would stay there, so he picks them up.
  void travel() {
    for (const auto& drop : engine::findAll<ItemDrop>())
      if (isThing(*drop)) {
        // Put into the inventory directly, so that it can't be refused; the drop is then removed,
        // or the thing would exist twice.
        GameManager::localHero()->inventory.push_back(drop->item);
        engine::destroy(Ref(&drop->object()));
      }
    engine::findFirst<UO_Stairs>()->OnUse();
    ASSERT_TRUE(saved_.arrive());
    // The stairs lead to the next floor, and from there he goes straight back to a camp.
    enterCamp();
  }

  void closeWindows() {
    // Half of the time the question is left open, so that the change of state has to deal with it.
    if (run().WarningConsumable->IsActive() && roll(2)) run().WarningConsumable->BtnClose();
    bag().itemIdentifyPopup->closeAtOnce();
    // Sometimes the pause is opened on top of the other windows, which must not swallow what lies
    // in them.
    if (roll(3) == 0) run().ShowPauseMenu(true);
    run().ChangeState(GameManager::ScreenStates::GAME);
    if (run().ChestScreen->isActiveInHierarchy()) ChestContainer::Instance->HideChest();
    run().ChangeState(GameManager::ScreenStates::GAME);
    pass(0.4);
  }

  void answerHowMany() {
    WarningConsumable& question = *run().WarningConsumable;
    if (!question.IsActive()) return;
    // Lowers the number by up to two, then confirms in three of four cases.
    for (int i = roll(3); i > 0; --i) question.BtnLess();
    Visitor::readQuestion();
    roll(4) ? question.BtnConfirm() : question.BtnClose();
  }

  void choose() {
    if (bag().shownItems().empty()) return;
    bag().OnSlotDown(roll(bag().shownItems().size()));
    bag().SellThisButton();
    answerHowMany();
  }

  std::string useChest() {
    run().ShowChestScreen(chests[roll(3)], 0);
    pass(0.3);
    // One to four moves, ending early if the chest closes.
    for (int i = roll(4); i >= 0 && run().ChestScreen->isActiveInHierarchy(); --i) {
      ChestContainer::Instance->slots[std::size_t(roll(7))]->Btn_PutOrGetItem();
      answerHowMany();
      // The inventory is only open here if the place asks for a thing to put in.
      if (run().InventoryGO->isActiveInHierarchy()) choose();
      pass(0.25);
    }
    return "chest";
  }

  std::string buyPlace() {
    run().ShowChestScreen(chests[roll(3)], 0);
    pass(0.3);
    ChestContainer& chest = *ChestContainer::Instance;
    chest.ShowBuySlotWarning();
    const bool withGold = roll(2);
    const auto price = withGold ? chest.PriceSlot_Gold : chest.PriceSlot_Gems;
    // The price is read before the click, which may change the label. A button that can't be used
    // must cost nothing.
    owed_ = (withGold ? chest.BtnSlot_Gold : chest.BtnSlot_Gems)->isUsable() ? numberOn(price) : 0;
    (withGold ? chest.BtnSlot_Gold : chest.BtnSlot_Gems)->click();
    return withGold ? "place for gold" : "place for gems";
  }

  std::string trade() {
    const auto shops = engine::findAll<UO_Shop>();
    const auto shop = shops[std::size_t(roll(shops.size()))];
    run().DisplaySell(shop, shop->_onlyTradeItems);
    for (int i = 0; i < 6; ++i) {
      if (roll(2)) run().InvTabs->ChangeTab(roll(7));
      if (bag().shownItems().empty()) continue;
      bag().OnSlotDown(roll(bag().shownItems().size()));
      (roll(3) ? bag().butSell : bag().butSellAll)->click();
      bag().itemIdentifyPopup->closeAtOnce();
    }
    return "trade";
  }

  std::string forge() {
    CraftingForgeUI& smith = *CraftingForgeUI::Instance;
    smith.Show(0);
    pass(0.6);
    // Fills both places of the forge, as far as the inventory opens and has something to offer.
    for (const bool first : {true, false}) {
      smith.SelectForgeItem(first);
      if (run().InventoryGO->isActiveInHierarchy()) choose();
      pass(0.6);
    }
    if (roll(3)) (roll(2) ? smith.btn_buy_gold : smith.btn_buy_gems)->click();
    // After half a second the work may still be going on when closeWindows() interrupts it.
    pass(roll(3) ? 3 : 0.5);
    return "forge";
  }

  // A gem costs as many coins as it brings.
  std::string exchange() {
    const auto scales = engine::findFirst<UO_CrystalShop>();
    scales->target(GameManager::localHero());
    scales->OnUse();
    pass(0.3);
    PurchaseManagerData& window = *PurchaseManagerData::Instance;
    const auto offer = window.buyGoldAndGemsButtons[std::size_t(roll(4))];
    offer->click();
    pass(0.3);
    Visitor::readQuestion();
    if (window.BuyGoldWarning->isActiveInHierarchy())
      roll(4) ? window.BuyGold_Accept() : window.BuyGold_Cancel();
    // Without a pause, the window is hidden right after the answer.
    pass(roll(2) ? 0.5 : 0);
    window.Hide();
    return "exchange";
  }

  std::string smelt() {
    const auto fires = engine::findAll<UO_ItemSmelting>();
    const auto fire = fires[std::size_t(roll(fires.size()))];
    // Ready without pending output means a meal that belongings() couldn't see, so taking it adds
    // one piece.
    finds_ =
        fire->_state == UO_ItemSmelting::SmeltingState::Ready && fire->_pendingOutputCount == 0;
    fire->target(GameManager::localHero());
    fire->OnUse();
    if (run().InventoryGO->isActiveInHierarchy()) choose();
    // Either long enough for smelting to get on, or so short that he leaves it at once.
    pass(roll(2) ? 6 : 0.2);
    return "smelt";
  }

  // Opens the inventory without equipping, dropping or using anything up.
  std::string rummage() {
    run().ShowInventory(0);
    for (int i = 0; i < 3 && !bag().shownItems().empty(); ++i) {
      bag().OnSlotDown(roll(bag().shownItems().size()));
      // Worn and dropped things are still counted by belongings(), so neither button may change
      // the wealth.
      const auto button = roll(2) ? bag().butEquip : bag().butDrop;
      if (button->object().isActiveInHierarchy()) button->click();
    }
    return "bag";
  }

  static int numberOn(const Ref<engine::Label>& label) {
    std::string digits = label->text();
    // Keeps digits only, so "1 500" is read as 1500.
    std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
    return digits.empty() ? 0 : std::stoi(digits);
  }

  // Takes a copy of the earlier wealth, which is adjusted by what the deed may change and then
  // compared.
  void expectValid(const std::string& deed, Wealth before) {
    const Wealth after = wealth();
    if (deed == "place for gold") before.gold -= owed_;
    if (deed == "place for gems") before.gems -= owed_;
    EXPECT_GE(std::min(after.gold, after.gems), 0) << deed;
    if (deed == "exchange") {
      const auto& window = *PurchaseManagerData::Instance;
      // Coins per gem. If 10 gems cost 100 coins, one is worth 10: 1000 coins and 5 gems make
      // 1050, and so do 900 coins and 15 gems.
      const int worth = window.buyGems1_price / window.buyGems1_result;
      EXPECT_EQ(before.gold + worth * before.gems, after.gold + worth * after.gems);
      // Gold and gems have been checked, so the comparison at the end is only about the things.
      before.gold = after.gold, before.gems = after.gems;
    }
    if (deed == "trade") return;  // has a test of its own
    // Forging may use up one piece and some money, but never adds a piece. An unchanged wealth
    // goes on to the strict comparison.
    if (deed == "forge" && before != after) {
      EXPECT_LE(after.gold, before.gold);
      EXPECT_LE(after.gems, before.gems);
      EXPECT_LE(before.count() - after.count(), 1) << difference(before, after);
      EXPECT_LE(after.count(), before.count()) << difference(before, after);
      return;
    }
    if (deed == "smelt") {
      // Only the number is compared, since smelting turns one thing into another.
      EXPECT_EQ(before.count() + finds_, after.count()) << difference(before, after);
      return;
    }
    EXPECT_TRUE(before == after) << deed << ":\n" << difference(before, after);
  }

  // Only a reference, so the saved run must outlive the dealer.
  SavedRun& saved_;
  std::mt19937_64 dice_;
  int owed_ = 0;
  int finds_ = 0;                // a meal that was there before he arrived
  std::vector<Wealth> moments_;  // since he arrived
};

// Sets the buildings and meetings that the camp needs for its services, before the run begins.
void settleIn() {
  for (const char* key :
       {"bld_campForge", "bld_campForgeAlchemist", "bld_campForgeEnchanter", "bld_campLevel",
        keys::bld_trader, keys::bld_stacks, keys::bld_jeweler, keys::bld_shopUnlocks})
    Prefs::SetInt(key, 4);
  for (const char* key : {"metTrader", "metStrangeMerchant", "metBlacksmith"})
    Prefs::SetInt(key, 1);
  Prefs::SetInt("StrMerch_BadItem", 2);  // his comment on the first cheap purchase was made
}

}  // namespace

void dealAtRandom(std::uint64_t seed, int deeds) {
  SCOPED_TRACE(fmt::format("seed {}", seed));
  SavedRun saved(seed);
  saved.prepare = settleIn;
  saved.begin("floor_catacombs", 3);
  Dealer dealer(saved, seed);
  dealer.enterCamp();
  resumed::equip(GameManager::localHero());
  for (const char* name : {"ore", "ore", "meat", "chicken", "ruby", "mace", "bread", "bread"})
    GameManager::localHero()->AddItem(resumed::make(name), {}, false, false);
  run().AddMoney(60'000, false, true, false);
  run().AddCrystall(1'500, true, false);
  // Saved after all gifts have been handed out, so that the reserve contains them.
  DungeonSaving::saveReserve(run());
  std::map<std::string, int> done;
  // Stops at the first failure, as later deeds would only repeat the difference.
  for (int deed = 0; deed < deeds && !testing::Test::HasFailure(); ++deed) {
    SCOPED_TRACE(fmt::format("deed {}", deed));
    ++done[dealer.deal()];
    // He leaves after every twelfth deed.
    if (deed % 12 == 11) dealer.leaveAndComeBack();
  }
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
  // Guards against a run that hardly does anything: 60 deeds need 5 different kinds, and 72 or
  // more need 6.
  EXPECT_GE(done.size(), std::min<std::size_t>(std::size_t(deeds) / 12, 6));
}
