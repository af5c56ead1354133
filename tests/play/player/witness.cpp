/*
 * Checks that items, gold and progress add up while a Player plays, and records each mismatch as a
 * fault. look() compares the present state with snapshots from earlier calls: gold, stairs and
 * trade in each frame, loose items and ways to monsters only in every thirtieth. Each snapshot is
 * replaced after its comparison, so the order of steps matters. A different GameManager means a
 * new floor: the count of loose items then starts afresh, while gold and the bag are compared
 * across the change.
 */
#include "tests/play/player/witness.h"

#include <fmt/format.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/physics/path.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/torch.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/replace_text.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/mob.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/play/player/player.h"

using engine::Ref;

namespace {

// Only usable items stack; any other counts as one.
int countOf(const Ref<SO_Item>& item) {
  const auto usable = engine::as<SO_ItemUsable>(item);
  return usable ? usable->count : 1;
}

// Worn items count as well, so putting something on doesn't look like a loss. Stacks with the same
// name are added up: 3 and 2 of a potion give 5.
std::map<std::string, int> carriedBy(const Character& hero) {
  std::map<std::string, int> things;
  const auto add = [&](const Ref<SO_Item>& item) {
    if (item) things[item->Name] += countOf(item);
  };
  for (const Ref<SO_Item>& item : hero.inventory) add(item);
  add(hero.Head), add(hero.Body), add(hero.Weapon), add(hero.Shield), add(hero.ShieldTemp);
  add(hero.ShieldWeapon), add(hero.Ring1), add(hero.Ring2);
  add(hero.Art1), add(hero.Art2), add(hero.Art3);
  return things;
}

// Includes the goods of merchants.
std::map<std::string, int> lyingAbout() {
  std::map<std::string, int> things;
  for (const Ref<ItemDrop>& drop : engine::findAll<ItemDrop>())
    if (drop->item && !drop->recipe) things[drop->item->Name] += countOf(drop->item);
  // Shops are searched even while inactive, and what the hero sold counts too, or goods would seem
  // to vanish.
  for (const Ref<UO_Shop>& shop : engine::findAll<UO_Shop>(engine::SceneObject::Inactive::Include))
    for (const auto* list : {&shop->ItemsForTrade(), &shop->ItemsPlayerSold()})
      for (const Ref<SO_Item>& item : *list) things[item->Name] += countOf(item);
  return things;
}

// The maps keep only names, so the kind of item must be looked up again.
bool isUsable(const std::string& name) {
  return bool(engine::as<SO_ItemUsable>(engine::resources::find<SO_Item>(name)));
}

// Backpacks take no space, but enlarge the inventory.
bool hasWidenedBag(const std::string& name) {
  return name == "bag" && GameManager::localHero()->inv_mod > 0;
}

// A torch may be put back into its stand between two looks.
int burningStands() {
  return int(std::ranges::count_if(engine::findAll<UO_Torch>(),
                                   [](const auto& stand) { return stand->active; }));
}

std::map<std::string, int> withoutUsables(std::map<std::string, int> things) {
  std::erase_if(things, [](const auto& thing) { return isUsable(thing.first); });
  return things;
}

// Each entry begins with a space, so the text can directly follow a word in a message.
std::string listed(const std::map<std::string, int>& things) {
  std::string text;
  for (const auto& [name, count] : things) text += fmt::format(" {} {}", count, name);
  return text;
}

}  // namespace

// The floor number is renewed only in every thirtieth frame, so a fault noted just after the
// stairs may still carry the previous floor.
void Witness::note(const std::string& fault) {
  faults.push_back(fmt::format("floor {}, frame {}: {}", floor_, frame_, fault));
}

void Witness::look(const Player& player) {
  const Character& hero = *player.hero();
  ++frame_;
  // Several new errors in one frame give a single fault, with the text of the latest.
  if (const int errors = engine::log::count(engine::log::Level::Error); errors > errors_) {
    note("an error in the log: " + engine::log::recent().back().text);
    errors_ = errors;
  }
  countGold(GameManager::Instance);
  countDeeds(hero);
  // This must come before potions_ is renewed below. As that happens only in full looks, a drink
  // counts as recent until the next one.
  watchStairs(hero, player.potionsDrunk() > potions_);
  watchTrade(hero);
  watchContainers();
  // Moving the arrival along by one for each paused frame makes the wait of 60 frames below count
  // only frames in which time runs.
  if (engine::time::scale() == 0) ++arrivedAt_;  // walls aren't scanned while the bag is open
  if (frame_ % 30 != 0 || !hero.alive) return;
  GameManager& run = *GameManager::Instance;
  const Things carried = carriedBy(hero), lying = lyingAbout();
  const bool hasDrunk = player.potionsDrunk() > potions_;
  // On a new floor there is nothing to compare with yet, so the first full look only sets the
  // starting point.
  if (!place_ || place_ != &run) {
    place_ = &run;
    floor_ = run.curDungLvl;
    arrivedAt_ = progressAt_ = frame_;
  } else {
    compareThings(carried, lying, run.curMoney + run.moneyMod, hasDrunk);
  }
  for (const Ref<SO_Item>& item : hero.inventory)
    if ((engine::is<SO_ItemHead>(item) && !hero.Head) ||
        (engine::is<SO_ItemBody>(item) && !hero.Body))
      note("he carries what he should wear: " + item->Name);
  // The snapshots are stored only now, because compareThings() needs the old ones.
  carried_ = carried;
  lying_ = lying;
  stands_ = burningStands();
  wereEatersHere_ = bool(engine::findFirst<AI_DropItemFriend>());
  potions_ = player.potionsDrunk();
  coins_ = run.curMoney + run.moneyMod;

  if (frame_ < arrivedAt_ + 60) return;  // until the walls have been scanned
  const auto open = placesPastDoors(hero.object().position());
  int monsters = 0;
  // Living monsters are counted even where their reach isn't checked, because watchProgress()
  // needs the number.
  for (const Ref<Mob>& mob : engine::findAll<Mob>()) {
    if (!mob->alive) continue;
    ++monsters;
    const engine::Vec2 at = mob->object().position();
    if (run.location != Locations::_treasury && !leadsTo(open, at))  // portals lead to other parts
      note(fmt::format("no way leads to {} at {:.1f}, {:.1f}", mob->creatureID, at.x, at.y));
  }
  const engine::Vec2 here = hero.object().position();
  watchProgress(monsters, fmt::format("{} at {:.1f}, {:.1f} in {}", player.doing(), here.x, here.y,
                                      engine::scenes::active()->name()));
}

// Stairs must neither give nor take anything. Items that he picks up just before or after are fine.
void Witness::watchStairs(const Character& hero, bool hasDrunk) {
  const Ref<GameManager> run = GameManager::Instance;
  // Returning before the snapshot is stored keeps the last bag from before the change, until the
  // new floor is ready.
  if (!run->IsInitialized() || !hero.alive) return;
  const Things now = carriedBy(hero);
  // Compares only in the first ready frame with a different GameManager. After a drink, usable
  // items are left out on both sides, since their number may rightly have fallen.
  if (bag_ && bagPlace_ != run &&
      (hasDrunk ? withoutUsables(now) != withoutUsables(*bag_) : now != *bag_))
    note("the stairs changed his bag from" + listed(*bag_) + " to" + listed(now));
  bag_ = now;
  bagPlace_ = run;
}

// Picked-up items must be in the inventory, or paid for. Others must stay, unless they are used up.
void Witness::compareThings(const Things& carried, const Things& lying, int coins, bool hasDrunk) {
  const auto in = [](const Things& things, const std::string& name) {
    const auto found = things.find(name);
    return found == things.end() ? 0 : found->second;
  };
  for (const auto& [name, count] : lying_) {
    // If 3 lay there and 1 remains, 2 were taken, and the bag must have gained at least 2 of that
    // name. A gain of 1 is a fault, unless the item may have been used up or his gold has grown.
    const int taken = count - in(lying, name);
    const bool isUsedUp = (isUsable(name) && (hasDrunk || wereEatersHere_)) ||
                          hasWidenedBag(name) || (name == "torch" && burningStands() > stands_);
    if (taken > 0 && !isUsedUp && in(carried, name) - in(carried_, name) < taken && coins <= coins_)
      note(name + " was taken up and is nowhere");
  }
  // Bag and floor are added up, so a dropped sword is fine: 0 carried and 1 lying still make 1.
  // Usable items are exempt, because using them makes them disappear.
  for (const auto& [name, count] : carried_) {
    if (!isUsable(name) && in(carried, name) + in(lying, name) < count)
      note(name + " left his bag and is nowhere");
  }
}

// Gold must grow by what the hero finds, and shrink by what he spends. Stairs must not take any.
void Witness::countGold(Ref<GameManager> run) {
  if (!run->IsInitialized()) return;
  const Gold now{run->curMoney + run->moneyMod, run->coinsCounter, run->spend_gold_counter};
  if (gold_) {
    if (goldPlace_ != run) gold_->spent = 0;  // counted separately on each floor
    // With 50 in the purse, 20 found and 5 spent since the last frame, he must have 65. A found
    // total that falls is a fault in itself, but a spent total that falls counts as no spending.
    const int found = now.found - gold_->found, spent = std::max(0, now.spent - gold_->spent);
    if (found < 0 || now.purse != gold_->purse + found - spent)
      note(fmt::format("he had {} gold, found {}, spent {}, and has {}", gold_->purse, found, spent,
                       now.purse));
  }
  gold_ = now;
  goldPlace_ = run;
}

// With a merchant, items may only change hands, and for the price on the button.
void Witness::watchTrade(const Character& hero) {
  const GameManager& run = *GameManager::Instance;
  const InventoryManager& bag = *run.Inventory;
  // Leaving the trade forgets the last frame, so the next visit starts with a new snapshot and
  // isn't compared with this one.
  if (run.screenState != GameManager::ScreenStates::INVENTORY || !bag.sell) return counter_.reset();
  Counter now{lyingAbout(), run.curMoney + run.moneyMod};
  // Adding his things to those lying about and in shops gives one sum, which a sale or purchase
  // leaves unchanged.
  for (const auto& [name, count] : carriedBy(hero)) now.things[name] += count;
  // The price may hold commas, which would end the number early: "1,250" must become 1250. Buying
  // makes it negative. While the button can't be used, the offer stays 0, so his gold may not
  // change.
  if (bag.butSell->isUsable())
    now.offer = std::stoi(replaceAll(bag.txt_butSellPrice->text(), ",", "")) *
                (bag.showsTradersItems() ? -1 : 1);
  if (counter_ && now.things != counter_->things)
    note("a deal changed" + listed(counter_->things) + " to" + listed(now.things));
  // The offer of the last frame applies, since the button may already show another price after the
  // deal. With 100 gold and an offer of -30, only 100 or 70 is right.
  if (counter_ && now.purse != counter_->purse && now.purse != counter_->purse + counter_->offer)
    note(fmt::format("a deal for {} took his gold from {} to {}", counter_->offer, counter_->purse,
                     now.purse));
  counter_ = now;
}

void Witness::watchProgress(int monsters, const std::string& doing) {
  constexpr long patience = 60 * 180;  // frames
  // Any change in the number of monsters counts as progress, even a rise.
  if (monsters != monsters_) progressAt_ = frame_;
  monsters_ = monsters;
  if (frame_ < progressAt_ + patience) return;
  note("nothing has happened for minutes while he was " + doing);
  // Starting the wait again gives one fault for each 10800 frames of standstill, instead of one at
  // each full look.
  progressAt_ = frame_;
}
