// The players of a shared run find, throw away and earn things, while one of them loses the
// connection, dies or joins late. Nothing may be duplicated, and nothing may get lost except what
// the missing player had.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/net/link.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/flow/notes.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/items/lesson.h"
#include "game/net/custom_network.h"
#include "game/net/drop_net_controller.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/pages/notes_reader.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/net/long/bookkeeper.h"
#include "tests/party.h"

using engine::Ref;
using engine::resources::find;

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};

enum class Fate { ComesLate, IsKilled, Leaves, Dies, Hangs };

struct Raid {
  int seed, players;
  Fate fate;
  int victim;  // the player who is hit; 0: the host, without whom all go home
};

GameManager& run() { return *GameManager::Instance; }
Character& mine() { return *GameManager::localHero(); }
void allowTaking(bool value) { mine().get<engine::Collider>()->setEnabled(value); }

// --- Actions ---

void layDown(const char* drop, int gold = 0) {
  const auto thing = engine::spawn(find<engine::SceneObject>(drop));
  if (gold > 0) thing->get<ItemDrop>()->UpgradeCoinsState(gold);
  run().CreateLoot({thing}, mine().object().position(), false);
}

void bringTreasure(int players) {
  constexpr int pileOfGold = 10;
  for (int i = 0; i < players * 2; ++i) {
    CustomNetwork::Instantiate("SkeletonTombs", mine().object().position())
        ->getInChildren<UO_OpenContainer>()
        ->altSpawn_chance = 0;
    layDown("Drops/Drop_Coins", pileOfGold);
    layDown("Drops/Drop_Gems");
  }
  layDown("Drops/Drop_cryptEndless");
  for (const auto& [model, lesson] : Bookkeeper::lessons()) {
    const auto drop = engine::spawn(find<engine::SceneObject>(model));
    lesson::put(*drop->get<ItemDrop>(), lesson);
    drop->setActive(false);
    run().CreateLoot({drop}, mine().object().position(), false);
  }
}

void throwOne(engine::Random& luck) {
  std::vector<Ref<SO_Item>> things;
  for (const auto& item : mine().inventory)
    if (Bookkeeper::isCounted(item)) things.push_back(item);
  if (things.empty()) return;
  run().Inventory->SetCharacter(&mine());
  run().Inventory->Drop(luck.pick(things), 1);
}

void touchOne(engine::Random& luck) {
  const auto things = Bookkeeper::lying();
  if (things.empty()) return;
  const auto thing = luck.pick(things);
  mine().object().position(thing->object().position());
  allowTaking(true);
  const auto page = thing->object().getInChildren<UO_Note>();
  if (!page) return;
  page->target(&mine());
  page->OnUse();
  NotesManager::Instance->notesUI->Hide();
}

void openOne(engine::Random& luck) {
  auto lids = engine::findAll<UO_OpenContainer>();
  std::erase_if(lids, [](const auto& lid) { return lid->used; });
  if (!lids.empty() && mine().alive) luck.pick(lids)->UO->OnUse();
}

// Returns the number of frames.
int play(Partner& partner, Bookkeeper& books, engine::Random& luck) {
  const int deed = luck.range(0, 10);
  if (deed < 6)
    touchOne(luck);
  else if (deed < 8)
    throwOne(luck);
  else if (deed < 9)
    openOne(luck);
  else if (mine().alive)
    books.earn(6);
  const int frames = luck.range(1, 12);
  for (int i = 0; i < frames; ++i) partner.frame();
  allowTaking(false);
  return frames;
}

void play(Partner& partner, Bookkeeper& books, engine::Random& luck, double seconds) {
  for (int frames = int(seconds * 60); frames > 0;) frames -= play(partner, books, luck);
}

// --- Losing a player ---

// The others may take what he has just thrown away, and he has just touched something himself.
void getBusy(Partner& partner, engine::Random& luck) {
  for (int i = 0; i < 4; ++i) throwOne(luck);
  partner.run(0.3);
  touchOne(luck);
  partner.run(0.05);
  allowTaking(false);
}

// Removes the victim from the run. Returns all accounts from just before that.
Accounts lose(Partner& partner, const Raid& raid, Bookkeeper& books, engine::Random& luck) {
  const bool isVictim = partner.number == raid.victim;
  agree(partner, "all have learnt the same", Bookkeeper::experience);
  if (isVictim) getBusy(partner, luck);
  Accounts accounts;
  for (const auto& [player, text] : partner.exchange("one goes", books.account().text()))
    accounts[player] = Account::read(text);
  if (isVictim && raid.fate == Fate::IsKilled) partner.die();
  if (isVictim && raid.fate == Fate::Leaves) engine::net::leave();
  partner.pause = 16;
  if (isVictim && raid.fate == Fate::Hangs) {
    engine::net::Link::longestFrame = 0;  // otherwise, he would count as busy for minutes
    partner.stallUntil("he is missed");
  } else if (!isVictim) {
    const int left = raid.victim == 0 ? 0 : raid.players - 2;
    const auto isMissed = [&] { return engine::net::peerCount() <= left; };
    for (int frames = 0; raid.victim != 0 && frames < 3600 && !isMissed();)
      frames += play(partner, books, luck);
    partner.until("he is missed", isMissed);
    if (raid.fate == Fate::Hangs) partner.meet("he is missed");
  }
  return accounts;
}

void raidTogether(Partner& partner, const Raid& raid) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) FileBasedPrefs::SetInt(key, 1);
  engine::Random luck(std::uint64_t(raid.seed * 10 + partner.number));
  const bool isVictim = partner.number == raid.victim;
  const bool isLost = raid.fate != Fate::ComesLate && raid.fate != Fate::Dies;
  meetInRoom(partner, raid.players);
  goDownTogether(partner, "_shop", 20);
  mine().Immortal = true;
  allowTaking(false);
  mine().inv_mod = 1000;
  Bookkeeper books(partner.number);
  partner.afterFrame = [&] { books.watch(); };
  if (partner.number == 0) bringTreasure(raid.players);
  partner.pause = 8;
  if (raid.fate == Fate::ComesLate && isVictim) partner.stall(3);
  play(partner, books, luck, 3 + raid.seed % 7 * 0.3);

  Accounts before;
  if (isLost) before = lose(partner, raid, books, luck);
  if (raid.fate == Fate::Dies && isVictim) {
    mine().Immortal = false;
    mine().SetDamage(DamageStruct(10000));
  }
  const bool goesHome = isLost && (isVictim || raid.victim == 0);
  if (goesHome)
    books.leaveRun(partner);
  else
    play(partner, books, luck, 2);
  books.compare(partner, raid.players, isLost ? raid.victim : -1, before);
}

}  // namespace

class SharedRiches : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Seeds, SharedRiches, testing::Range(1, 15));

TEST_P(SharedRiches, areNeitherDoubledNorLost) {
  const int seed = GetParam();
  const int players = seed > 5 ? 3 : 2;
  const Raid raid{seed, players, Fate(seed % 5), seed > 10 ? 0 : players - 1};
  const auto part = [raid](Partner& partner) { raidTogether(partner, raid); };
  EXPECT_EQ(playInStep(options, std::vector<std::function<void(Partner&)>>(raid.players, part)),
            "");
}
