// Players of a shared run find, throw away and earn things while one of them is lost, dies or comes
// late. Nothing may be there twice, and nothing may be gone but what went with whoever is gone.
#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <sstream>

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/net/custom_network.h"
#include "game/net/drop_net_controller.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/party.h"

using engine::Ref;

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};

enum class Fate { ComesLate, IsKilled, Leaves, Dies };

struct Raid {
  int seed, players;
  Fate fate;  // of the last player
};

constexpr int thingsOfEach = 4, firstThing = 500000, pileOfGold = 10;

GameManager& run() { return *GameManager::Instance; }
Character& mine() { return *GameManager::localHero(); }
void canTake(bool value) { mine().get<engine::Collider>()->setEnabled(value); }

// --- Where the things are ---

using Things = std::vector<int>;

bool isOurs(const Ref<SO_Item>& item) {
  return item && (item->Name == "gladius" || item->Name == "silver") &&
         item->uniqueID >= firstThing && item->uniqueID < firstThing + 100;
}

void note(Things& things, const Ref<SO_Item>& item) {
  if (isOurs(item)) things.push_back(item->uniqueID - firstThing);
}

Things carried() {
  Things all;
  for (const auto& item : mine().inventory) note(all, item);
  note(all, mine().Weapon);
  return all;
}

std::vector<Ref<ItemDrop>> lying() {
  auto all = engine::findAll<ItemDrop>();
  std::erase_if(all, [](const auto& drop) {
    return !drop->NetEntity || !drop->NetEntity->isAttached() || drop->NetEntity->isTaken();
  });
  return all;
}

Things onFloor() {
  Things all;
  for (const auto& drop : lying()) note(all, drop->item);
  return all;
}

// He has touched them, and does not know yet whether they are his.
Things askedFor() {
  Things all;
  for (const auto& drop : engine::findAll<ItemDrop>())
    if (drop->NetEntity && drop->NetEntity->onceMine) note(all, drop->item);
  return all;
}

std::string textOf(const Things& things) {
  std::string text;
  for (const int thing : things) text += std::to_string(thing) + " ";
  return text;
}

Things read(const std::string& text) {
  std::istringstream stream(text);
  return {std::istream_iterator<int>(stream), {}};
}

std::string floorView() {
  std::vector<std::string> lines;
  for (const auto& drop : lying())
    lines.push_back((drop->isPlayerDrop ? "thrown " : "") +
                    (drop->item
                         ? drop->item->Name + " " + std::to_string(drop->item->uniqueID)
                         : drop->object().templateName() + " " + std::to_string(drop->Value)));
  for (const auto& lid : engine::findAll<UO_OpenContainer>())
    lines.push_back(lid->used ? "open" : "closed");
  return sortedLines(lines);
}

// --- What they do ---

void bringTreasure(int players) {
  const engine::Vec2 here = mine().object().position();
  for (int i = 0; i < players * 2; ++i) {
    CustomNetwork::Instantiate("SkeletonTombs", here)
        ->getInChildren<UO_OpenContainer>()
        ->altSpawn_chance = 0;
    const auto pile =
        engine::spawn(engine::resources::find<engine::SceneObject>("Drops/Drop_Coins"));
    pile->get<ItemDrop>()->UpgradeCoinsState(pileOfGold);
    run().CreateLoot({pile}, here, false);
  }
}

void takeThings(int player) {
  mine().inventory.clear();
  mine().inv_mod = 1000;
  for (int i = 0; i < thingsOfEach; ++i) {
    const auto thing =
        Character::ItemCopy(engine::resources::find<SO_Item>(i % 2 ? "silver" : "gladius"));
    thing->uniqueID = firstThing + player * thingsOfEach + i;
    mine().inventory.push_back(thing);
  }
}

void throwOne(engine::Random& luck) {
  std::vector<Ref<SO_Item>> things;
  for (const auto& item : mine().inventory)
    if (isOurs(item)) things.push_back(item);
  if (things.empty()) return;
  run().Inventory->SetCharacter(&mine());
  run().Inventory->Drop(luck.pick(things), 1);
}

void touchOne(engine::Random& luck) {
  const auto things = lying();
  if (things.empty()) return;
  mine().object().position(luck.pick(things)->object().position());
  canTake(true);
}

void openOne(engine::Random& luck) {
  auto lids = engine::findAll<UO_OpenContainer>();
  std::erase_if(lids, [](const auto& lid) { return lid->used; });
  if (!lids.empty() && mine().alive) luck.pick(lids)->UO->OnUse();
}

// Answers the frames that it took.
int play(Partner& partner, engine::Random& luck) {
  const int deed = luck.range(0, 10);
  if (deed < 6)
    touchOne(luck);
  else if (deed < 8)
    throwOne(luck);
  else if (deed < 9)
    openOne(luck);
  else if (mine().alive)
    mine().AddXP(6, false, {}, false);
  const int frames = luck.range(1, 12);
  for (int i = 0; i < frames; ++i) partner.frame();
  canTake(false);
  return frames;
}

void play(Partner& partner, engine::Random& luck, double seconds) {
  for (int frames = int(seconds * 60); frames > 0;) frames -= play(partner, luck);
}

// --- The witness ---

void count(Partner& partner, const Raid& raid, const Things& gone, const Things& perhapsGone) {
  canTake(false);
  partner.run(2);
  agree(partner, "all see the same floor", floorView);
  std::vector<int> times(std::size_t(raid.players * thingsOfEach));
  for (const int thing : onFloor()) ++times.at(std::size_t(thing));
  for (const auto& [player, things] : partner.exchange("all count", textOf(carried())))
    for (const int thing : read(things)) ++times.at(std::size_t(thing));
  for (int thing = 0; thing < int(times.size()); ++thing) {
    const bool isGone = std::ranges::count(gone, thing) > 0;
    const bool mayBeGone = std::ranges::count(perhapsGone, thing) > 0;
    const int found = times[std::size_t(thing)];
    if (found != (isGone ? 0 : 1) && !(mayBeGone && found == 0))
      throw std::runtime_error("thing " + std::to_string(thing) + " is there " +
                               std::to_string(found) + " times");
  }
}

void raidTogether(Partner& partner, const Raid& raid) {
  engine::Random luck(std::uint64_t(raid.seed * 10 + partner.number));
  const int last = raid.players - 1;
  const bool isLast = partner.number == last;
  meetInRoom(partner, raid.players);
  goDownTogether(partner, "_shop", 20);
  mine().Immortal = true;
  canTake(false);
  takeThings(partner.number);
  const int goldBefore = run().curMoney + run().moneyMod;
  if (partner.number == 0) bringTreasure(raid.players);
  partner.pause = 8;
  if (raid.fate == Fate::ComesLate && isLast) partner.stall(3);
  play(partner, luck, 3 + raid.seed % 7 * 0.3);

  Things gone, perhapsGone;  // with the last player
  if (raid.fate == Fate::Leaves || raid.fate == Fate::IsKilled) {
    for (int i = 0; isLast && i < thingsOfEach; ++i) throwOne(luck);  // for the others to find
    partner.run(0.3);
    touchOne(luck);
    partner.run(0.05);
    canTake(false);
    const auto lastWords =
        partner.exchange("one goes", textOf(carried()) + "/" + textOf(askedFor()));
    if (isLast && raid.fate == Fate::IsKilled) partner.die();
    if (isLast) return engine::net::leave();
    const std::string& his = lastWords.at(last);
    gone = read(his.substr(0, his.find('/')));
    perhapsGone = read(his.substr(his.find('/') + 1));
    partner.pause = 16;
    while (engine::net::peers() > last - 1) play(partner, luck);
  }
  if (raid.fate == Fate::Dies && isLast) {
    mine().Immortal = false;
    mine().SetDamage(DamageStruct(10000));
  }
  play(partner, luck, 2);
  count(partner, raid, gone, perhapsGone);
  partner.meet("all have earned the same",
               std::to_string(run().curMoney + run().moneyMod - goldBefore) + " gold");
}

}  // namespace

class SharedRiches : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Seeds, SharedRiches, testing::Range(1, 9));

TEST_P(SharedRiches, areNeitherDoubledNorLost) {
  const int seed = GetParam();
  const Raid raid{seed, seed > 4 ? 3 : 2, Fate(seed % 4)};
  const auto part = [raid](Partner& partner) { raidTogether(partner, raid); };
  EXPECT_EQ(playInStep(options, std::vector<std::function<void(Partner&)>>(raid.players, part)),
            "");
}
