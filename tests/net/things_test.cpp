// Items that one player throws away and another picks up.
#include <gtest/gtest.h>

#include <array>
#include <map>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/places/camp_place.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/usables/smelting.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/hud/popup_text_manager.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/party.h"

using engine::as;
using engine::Ref;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

// Covers gear, a gem, stacks and plain goods, with a curse on one of them. The order decides who
// throws, since the thrower changes with each entry: player 0 starts with the sword, player 1
// follows with the helm.
constexpr struct {
  const char* name;
  Qualities quality;
  const char* curse = "";
} things[] = {{"winSword", Qualities::EPIC4},
              {"visoredHelm", Qualities::RARE3, "ItemEffects/Curses/Curse - Daze"},
              {"diamondRing", Qualities::LEGENDARY5},
              {"ruby", Qualities::UNCOMMON2},
              {"plainDagger", Qualities::COMMON1},
              {"healthPotion", Qualities::COMMON1},
              {"silver", Qualities::COMMON1}};

// Looks the hero up at each call, so it stays right after a change of floor.
Character& mine() { return *GameManager::localHero(); }

// Gives the first item of that name, or an empty reference. Slots can be empty, which is why the
// item is tested before its name is read.
Ref<SO_Item> carried(const std::string& name) {
  for (const auto& item : mine().inventory)
    if (item && item->Name == name) return item;
  return {};
}

Ref<ItemDrop> lying(const std::string& name) {
  // Gold lies there as a drop without an item, so that must be tested before the name.
  for (const auto& drop : engine::findAll<ItemDrop>())
    if (drop->item && drop->item->Name == name) return drop;
  return {};
}

// Puts a prepared copy into the hero's bag, so the shared resource stays unchanged. Which settings
// apply depends on the item's type, and a failed cast skips its block.
void find(const char* name, Qualities quality, const std::string& curse, int count) {
  const auto item = Character::ItemCopy(engine::resources::find<SO_Item>(name));
  if (const auto gear = as<SO_ItemEquip>(item)) {
    // Switched off before the quality is set, so that chance cannot replace the wanted one.
    gear->useRandomQuality = false;
    gear->ChangeQuality(quality, true, true);
    // These two values differ from those of a fresh item, so a loss on the way between players
    // would show up in the record.
    gear->upgradeProgress = 3;
    gear->removedEffectsCount = 1;
  }
  if (const auto gem = as<SO_ItemTrash>(item)) gem->CraftGem_SetQuality(quality, true);
  if (const auto stack = as<SO_ItemUsable>(item)) stack->count = count;
  if (!curse.empty()) DungeonSaving::SetOnlyCurses(item, {curse});
  item->CreateUniqueID();
  mine().inventory.push_back(item);
}

void throwAway(const std::string& name) {
  // Drop works on the inventory's current character, so the hero must be set first. It throws one
  // piece: from a stack of 3, 2 remain.
  GameManager::Instance->Inventory->SetCharacter(&mine());
  GameManager::Instance->Inventory->Drop(carried(name), 1);
}

// Without a collider, heroes don't pick up items near them.
void allowTaking(bool value) { mine().get<engine::Collider>()->setEnabled(value); }

// Steps on the item again and again until it is gone.
void pickUp(Partner& partner, const std::string& name) {
  partner.until("he takes " + name, [&] {
    // Switching the collider off and on makes every second check a new contact. Standing still on
    // a drop might not count as one.
    allowTaking(!mine().get<engine::Collider>()->isEnabled());
    if (const auto drop = lying(name)) mine().object().position(drop->object().position());
    return !lying(name);
  });
  // The loop can end with the collider in either state, and later steps rely on it being off.
  allowTaking(false);
}

int count(const std::string& name) {
  const auto stack = as<SO_ItemUsable>(carried(name));
  // An item that is absent or cannot be stacked counts as 0.
  return stack ? stack->count : 0;
}

// Whether exactly this text has recently floated up.
bool hasRead(const std::string& text) {
  return std::ranges::any_of(PopupTextManager::Instance->popupPool,
                             [&](const auto& label) { return label->text() == text; });
}

int purse() {
  const auto run = GameManager::Instance;
  return run->curMoney + run->moneyMod;
}

// Whether a player who left now would save the item. A guest's item stays with the others, but
// without the host, the run ends for all.
bool saves(const std::string& name) {
  const std::string prefix = "left_";
  // Saves under a prefix of its own, so the real save is not overwritten by this question.
  GameManager::Instance->get<DungeonSaving>()->SaveStaticLocation(prefix);
  const std::string saved = FileBasedPrefs::GetString(prefix + keys::staticData_objData, "");
  // The item must still lie there, as lying is used without a test. The callers wait for that
  // first.
  return saved.find(lying(name)->item->savingObjectPath) != std::string::npos;
}

// Going home must not take the others along after a single press.
void thinkOfHome(Partner& partner) {
  namespace fake = engine::input::fake;
  const Ref<WarningPopup> question = GameManager::Instance->WarningPopup;
  const bool isAsked = partner.number == 1;
  const int pad = isAsked ? fake::connectPad() : -1;
  const auto press = [&](const char* button) {
    for (const bool down : {true, false}) {
      // Players without a pad skip the button but wait equally long, so the games stay in step.
      if (isAsked) fake::padButton(pad, button, down);
      partner.run(0.1);
    }
  };
  const auto canClimb = [&] { return !isAsked || PlayerInputManager::Instance->offers[0].thing(); };
  if (isAsked) {
    FileBasedPrefs::SetInt(keys::input, int(InputTypes::GAMEPAD));
    // The way home is offered only to a hero with a working collider, and the earlier steps have
    // left it off.
    allowTaking(true);
    mine().object().position(engine::findFirst<WayHome>()->object().position());
  }
  partner.until("he can climb", canClimb);
  press("a");
  partner.until("he is asked", [&] { return question->IsActive() == isAsked; });
  press("x");
  if (mine().get<engine::Animator>()->state().starts_with("Attack"))
    throw std::runtime_error("he fights while he is asked");
  partner.run(1);
  // After a whole second the question must still be open for player 1 alone, and nobody may see
  // the result screen.
  if (question->IsActive() != isAsked || DeathScreenNew::isOpen())
    throw std::runtime_error("he goes home with somebody else");
  press("b");
  partner.until("he can think again", [&] { return !question->IsActive() && canClimb(); });
  allowTaking(false);
  partner.meet("all stay");
}

// Players who are taken home have no time to collect items from the fire and the anvil.
void leaveInHaste(Partner& partner) {
  mine().inventory.clear();
  if (partner.number == 1) {
    find("meat", Qualities::COMMON1, "", 2);
    // Slot 0 holds the meat because the bag has just been emptied. Both pieces go onto the fire.
    engine::findFirst<UO_ItemSmelting>()->HandleInventorySelection(&mine(), 0, 2);
    const auto mace = Character::ItemCopy(engine::resources::find<SO_Item>("mace"));
    CraftingForgeUI::Instance->Show(0);
    CraftingForgeUI::Instance->ReturnItem(mace, false);
    // Writes what would be left to him if his game stopped now. Unfinished meat must count as
    // roast there: with a mace at 40 and a roast at 6, the sum is 40 + 2 * 6 = 52.
    run_end::keepSharedRaid(*GameManager::Instance);
    const int roast = as<SO_ItemUsable>(engine::resources::find<SO_Item>("roast"))->PriceSell();
    if (FileBasedPrefs::GetInt(keys::sharedBag) != mace->PriceSell() + 2 * roast)
      throw std::runtime_error("after a crash nobody would pay for what lies on anvil and fire");
  }
  if (partner.number == 2) {
    GameManager& run = *GameManager::Instance;
    run.Inventory->SetCharacter(&mine());
    run.Inventory->EquipItem(
        as<SO_ItemEquip>(Character::ItemCopy(engine::resources::find<SO_Item>("gladius"))));
    CraftingForgeUI::Instance->Show(0);
    run.ShowInventory_SelectItem(true);
    // The worn weapon is now in use at the forge, so quitting must put it back before it is
    // checked below.
    run.Inventory->SellThis(worn::Weapon, false);
    run.deleteKey = false;  // as if he had stayed
    mine().AddXP(10, true, &mine().object(), true);
    run.quitting();
    // Quitting must have booked the waiting experience, which leaves the counter at zero.
    if (mine().xp_localCounter > 0)
      throw std::runtime_error("who closes the game loses the level that his last kill brings");
    if (!mine().Weapon) throw std::runtime_error("who closes the game leaves his weapon behind");
  }
  // The host may leave only when everything lies on the fire and the anvil, or nothing would be
  // tested.
  partner.meet("all is in use");
  if (partner.number == 0) {
    FileBasedPrefs::SetString(keys::loc, "floor_catacombs");
    // Goes down directly, without a vote, so the others get no time to collect their things.
    engine::findFirst<UO_Stairs>()->goDown();
  }
  partner.until("the next floor begins", [] {
    return engine::scenes::active()->name() != "_shop" && Fading::GameStarted();
  });
  // Player 1 must arrive with 2 pieces of roast and his mace, although he took neither back. The
  // others must have none of these.
  const bool had = partner.number == 1;
  if (count("roast") != (had ? 2 : 0) || !!carried("mace") != had)
    throw std::runtime_error("his things stayed behind");
  partner.run(1.5);
  // Each game shows the title in its own language, so only the number at its end can be compared.
  if (const auto title = PlayerInputManager::Instance->floorTitle->text(); !title.ends_with("3"))
    throw std::runtime_error("his screen names another floor: " + title);
  partner.meet("all have looked");  // without the host, the others go home and sell their items
}

// Gold that flies to all heroes must be paid once, and not to players who are away.
void gatherGold(Partner& partner, bool isHostAway) {
  // Read before the meeting, so no gold can already be in it.
  const int before = purse();
  const bool isAway = isHostAway && partner.number == 0;
  mine().GetGoldNow = true;
  Creature::PIM()->isPlayerSleeped = isAway;
  partner.meet("gold flies to everybody");
  if (partner.number == 0) {
    const auto pile = engine::resources::find<engine::SceneObject>("Drops/Drop_Coins25");
    std::vector<Ref<engine::SceneObject>> all;
    // Twenty piles must bring 500 to each player who is present, which is 25 for each pile.
    for (int i = 0; i < 20; ++i) all.push_back(engine::spawn(pile));
    for (const auto& one : all) one->setActive(false);
    GameManager::Instance->CreateLoot(all, mine().object().position(), true);
  }
  // The one who is away must not wait for a change, because for him none may come.
  partner.until("gold comes", [&] { return isAway || purse() != before; });
  // Leaves time for late or double payments. Starting from 100, a present player must end at
  // exactly 600 and an absent one at 100.
  partner.run(4);
  if (purse() != before + (isAway ? 0 : 500))
    throw std::runtime_error("he got " + std::to_string(purse() - before) + " gold");
}

// Gives the first drop whose effect is gold, or an empty reference once it is taken.
Ref<ItemDrop> gold() {
  for (const auto& drop : engine::findAll<ItemDrop>())
    if (drop->effect == DropEffect::ADD_GOLD) return drop;
  return {};
}

// Monsters drop their gold in a few large piles.
void shareGold(Partner& partner) {
  const int before = purse();
  if (partner.number == 0) {
    const auto pile =
        engine::spawn(engine::resources::find<engine::SceneObject>("Drops/Drop_Coins"));
    // 37 cannot be divided evenly by three. Each player must get all 37, whoever picks up the
    // pile.
    pile->get<ItemDrop>()->UpgradeCoinsState(37);
    GameManager::Instance->CreateLoot({pile}, mine().object().position(), false);
  }
  partner.until("gold lies there", [] { return !!gold(); });
  partner.meet("all see gold");
  if (partner.number == 1) {
    allowTaking(true);
    partner.until("he has it", [&] {
      if (const auto pile = gold()) mine().object().position(pile->object().position());
      return purse() != before;
    });
    allowTaking(false);
  }
  partner.until("all are paid", [&] { return purse() != before; });
  // One more second lets a second payment arrive, which the exact comparison would then catch.
  partner.run(1);
  if (purse() != before + 37)
    throw std::runtime_error("he got " + std::to_string(purse() - before) + " coins of 37");
}

// One gem in four is better than common.
void findGems(Partner& partner) {
  // The quality of each gem is left to chance, so the games compare how many they see of each.
  // With this many gems, a quality that was not sent would hardly go unnoticed.
  constexpr int amount = 40;
  if (partner.number == 0) {
    std::vector<Ref<engine::SceneObject>> all;
    for (int i = 0; i < amount; ++i)
      all.push_back(engine::resources::find<SO_Item>("ruby")->CreateDropOld({}, false));
    for (const auto& one : all) one->setActive(false);
    GameManager::Instance->CreateLoot(all, mine().object().position(), true);
  }
  const auto rubies = [] {
    auto drops = engine::findAll<ItemDrop>();
    std::erase_if(drops, [](const auto& one) { return !one->item || one->item->Name != "ruby"; });
    return drops;
  };
  partner.until("rubies lie there", [&] { return rubies().size() == amount; });
  partner.run(0.5);
  // The map sorts by quality, so every game builds its text in the same order, such as "30 of
  // quality 1, 10 of quality 2, ".
  std::map<Qualities, int> found;
  for (const auto& one : rubies()) ++found[as<SO_ItemTrash>(one->item)->Quality];
  std::string text;
  for (const auto& [quality, count] : found)
    text += std::to_string(count) + " of quality " + std::to_string(int(quality)) + ", ";
  partner.meet("all see the same rubies", text);
  // Only the host removes the gems, and the others wait until they vanish. The place is then empty
  // for the next step.
  if (partner.number == 0)
    for (const auto& one : rubies()) engine::net::destroy(&one->object());
  partner.until("no ruby is left", [&] { return rubies().empty(); });
}

void exchange(Partner& partner) {
  FileBasedPrefs::SetInt(keys::lang, partner.number);  // each reads another language
  meetInRoom(partner, 3);
  goDownTogether(partner, "_shop", 3);
  partner.run(1);
  mine().inventory.clear();
  allowTaking(false);
  // Players 0 and 1 take turns, so things travel from host to guest and back. Player 2 only
  // watches.
  int thrower = 0;
  for (const auto& [name, quality, curse] : things) {
    // Each game fills this from another source: the thrower from his bag before the throw, the
    // watcher from the drop, and the finder from his bag afterwards. The meeting with the item's
    // name compares all three.
    std::string record;
    const bool throws = partner.number == thrower;
    if (throws) {
      find(name, quality, curse, 1);
      record = recordOf(carried(name));
      throwAway(name);
    }
    partner.until(std::string(name) + " lies there", [&] { return !!lying(name); });
    partner.run(1);
    if (!throws) record = recordOf(lying(name)->item);  // the other player only watches
    // Only the host's game may save an item on the ground. If two did, it would exist twice, and
    // if none did, it would be lost.
    if (saves(name) != (partner.number == 0))
      throw std::runtime_error(name + std::string(" is not saved once"));
    partner.meet(std::string("all see ") + name);
    if (partner.number == 1 - thrower) {
      pickUp(partner, name);
      record = recordOf(carried(name));
    }
    partner.until(std::string(name) + " is gone", [&] { return !lying(name); });
    // Only here is the full title known in advance, so each game can look for the text in its own
    // language.
    if (quality == Qualities::COMMON1)  // the finder's game composes the titles of better things
      partner.until(std::string("he reads of ") + name + " in his language", [&] {
        return hasRead(engine::resources::find<SO_Item>(name)->titleLocalized.text());
      });
    partner.meet(name, record);
    if (throws && carried(name)) throw std::runtime_error(std::string("he still has ") + name);
    thrower = 1 - thrower;
  }

  // Taking back one's own items must not take any from the others.
  mine().inventory.clear();
  // The host finds 3 potions once and throws one in each round. Player 1 takes the first, leaving
  // 2 and 1. The host throws another and takes it back himself, so the end is 2, 1 and 0.
  for (const int taker : {1, 0}) {
    if (partner.number == 0 && taker == 1) find("manaPotion", Qualities::COMMON1, "", 3);
    if (partner.number == 0) throwAway("manaPotion");
    partner.until("a potion lies there", [] { return !!lying("manaPotion"); });
    partner.run(1);
    partner.meet("all see a potion");
    if (partner.number == taker) pickUp(partner, "manaPotion");
    partner.until("the potion is gone", [] { return !lying("manaPotion"); });
    partner.run(1);
    partner.meet("the potion is gone");
  }
  if (count("manaPotion") != std::array{2, 1, 0}[std::size_t(partner.number)])
    throw std::runtime_error("he has " + std::to_string(count("manaPotion")) + " potions");
  findGems(partner);
  shareGold(partner);
  // The round with the host away comes first, and the second one also proves that he is paid again
  // after his return.
  for (const bool isHostAway : {true, false}) gatherGold(partner, isHostAway);
  thinkOfHome(partner);
  // Must be last, because it takes everyone out of the shop.
  leaveInHaste(partner);
}

}  // namespace

TEST(SharedThings, keepTheirStateWhenPlayersExchangeThem) {
  EXPECT_EQ(playInStep(options, {exchange, exchange, exchange}), "");
}
