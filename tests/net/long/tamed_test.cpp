// The players of a shared run bring companions, tame one, sacrifice one and lose one. Each must
// keep his own, nobody may have one twice, and none may follow another player.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/shrines.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/companion.h"
#include "game/net/custom_network.h"
#include "game/ui/companions/companion_choice.h"
#include "game/ui/result/death_screen.h"
#include "tests/expect.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/net/long/bookkeeper.h"
#include "tests/party.h"

using engine::Ref;
using engine::resources::find;
using Prefs = FileBasedPrefs;

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};

constexpr int players = 3, victim = 2;  // victim: the player who leaves
constexpr std::array own{"dog", "lynx", "golem"};
constexpr const char* tamed = "bugFireYoung";

enum class Fate { Leaves, IsKilled, Dies };

GameManager& run() { return *GameManager::Instance; }
Character& mine() { return *GameManager::localHero(); }

std::vector<Ref<MobPet>> companions() {
  auto all = engine::findAll<MobPet>();
  std::erase_if(all, [](const auto& one) { return one->faction != c::Factions::Human; });
  return all;
}

Ref<MobPet> companion(const std::string& kind) {
  for (const auto& one : companions())
    if (one->creatureID == kind) return one;
  return {};
}

std::string view() {
  std::vector<std::string> lines;
  for (const auto& one : companions())
    lines.push_back(one->creatureID + " " + std::to_string(one->lvl));
  return sortedLines(lines);
}

// All players must see all companions, and each companion must follow its own hero.
void count(Partner& partner, const std::string& when, std::vector<std::string> expected) {
  const std::string all = sortedLines(std::move(expected));
  for (int tries = 20; view() != all; partner.run(0.4))
    expect(--tries > 0, when + ", but there are:\n" + view());
  for (const auto& one : mine().ctrl->Pets) {
    const std::string kind = one->get<MobPet>()->creatureID;
    expect(kind == own[std::size_t(partner.number)] || kind == tamed,
           when + ", and he has " + kind);
    expect(one->get<AIController>()->followTarget == &mine().object(),
           when + ", but his " + kind + " follows somebody else");
  }
}

// --- Actions ---

void bring(const Partner& partner) {
  const std::string hero = std::to_string(partner.number), kind = own[std::size_t(partner.number)];
  Prefs::SetString("pet" + hero, kind + hero);
  Prefs::SetInt(kind + hero, 1);
  Prefs::SetInt(kind + hero + "_hp", 10 + partner.number);
}

// The companion must be at home, with its level. The sacrifice may have cost the host's a point.
void expectAtHome(const Partner& partner) {
  const std::string hero = std::to_string(partner.number), kind = own[std::size_t(partner.number)];
  expect(Prefs::GetString("pet" + hero, "") == kind + hero && Prefs::GetInt(kind + hero) == 1,
         "he has lost his " + kind);
  const int lost = 10 + partner.number - Prefs::GetInt(kind + hero + "_hp");
  expect(lost == 0 || (lost == 1 && partner.number == 0),
         "his " + kind + " has forgotten something");
}

// The host feeds a beetle, which joins the other companions at the camp.
void tame(Partner& partner) {
  const engine::Vec2 here = mine().object().position();
  if (partner.number == 0) CustomNetwork::Instantiate("BugFireYoung", here);
  const auto beetle = [] {
    const auto all = engine::findAll<MobPet>();
    const auto found = std::ranges::find(all, tamed, &MobPet::creatureID);
    return found == all.end() ? Ref<MobPet>() : *found;
  };
  partner.until("a beetle has come", [&] { return bool(beetle()); });
  partner.meet("all have met it");
  for (int meal = 0; partner.number == 0 && meal < 2; ++meal) {
    beetle()->object().position(here);
    const auto meat = find<SO_Item>("meat")->CreateDrop(here, false);
    meat->get<ItemDrop>()->isPlayerDrop = true;
    beetle()->get<AI_DropItemFriend>()->EatDone(meat);
  }
}

void arriveAt(Partner& partner, const std::string& scene) {
  partner.until("they come to " + scene, [&] {
    return engine::scenes::active()->name() == scene && GameManager::Instance &&
           Fading::GameStarted();
  });
  partner.run(1);
  partner.meet("all are in " + scene);
}

void expectOneSword(Partner& partner) {
  partner.run(1);
  const auto found = std::ranges::count_if(Bookkeeper::lying(), [&](const auto& drop) {
    return drop->item && drop->item->Name == "gladius";
  });
  expect(found == 1, "there are " + std::to_string(found) + " swords");
  partner.meet("all see one sword");
}

void visitTheCamp(Partner& partner) {
  const std::vector<std::string> followers{"dog 11", "lynx 12", "golem 13"};
  if (partner.number == 0) {
    run().CreateLoot({find<SO_Item>("gladius")->CreateDrop()}, mine().object().position(), false);
    CustomNetwork::Instantiate("Portal_Yellow", mine().object().position());
  }
  const auto portal = [] {
    const auto all = engine::findAll<UO_Move_to_Location>();
    const auto found = std::ranges::find(all, "_shop", &UO_Move_to_Location::targetSceneID);
    return found == all.end() ? Ref<UO_Move_to_Location>() : *found;
  };
  partner.until("a portal opens", [&] { return portal() && portal()->UO; });
  expectOneSword(partner);
  if (partner.number == 0) portal()->UO->OnUse();
  arriveAt(partner, "_shop");
  count(partner, "they have come to the camp", followers);
  if (partner.number == 0) engine::findFirst<UO_Stairs>()->goDown();
  arriveAt(partner, "floor_catacombs");
  count(partner, "they have come back", followers);
  expectOneSword(partner);
}

// The host sacrifices his companion, and gets one item for it.
void sacrifice(Partner& partner) {
  const auto before = Bookkeeper::lying();  // it may be taken as soon as the window closes
  partner.meet("all have looked around");
  if (partner.number == 0) {
    const auto statue = CustomNetwork::Instantiate("SacrificeStatue", mine().object().position())
                            ->get<UO_SacrificeCompanion>();
    statue->chanceResist = 0;
    partner.run(0.5);
    statue->target(&mine());
    statue->OnUse();
    SacrificeCompanionUI::Instance->SelectCompanion(0);
  }
  partner.until("there is a reward", [&] {
    return std::ranges::any_of(Bookkeeper::lying(),
                               [&](const auto& drop) { return !std::ranges::count(before, drop); });
  });
}

void loseOne(Partner& partner, Fate fate) {
  if (partner.number != victim) {
    if (fate != Fate::Dies)
      partner.until("he is gone", [] { return engine::net::peerCount() == players - 2; });
    return;
  }
  if (fate == Fate::IsKilled) partner.die();
  if (fate == Fate::Leaves) engine::net::leave();
  if (fate == Fate::Dies) {
    mine().Immortal = false;
    mine().SetDamage(DamageStruct(10000));
  }
}

void playWithCompanions(Partner& partner, Fate fate) {
  bring(partner);
  meetInRoom(partner, players, {.hero = CharacterClasses(partner.number)});
  goDownTogether(partner, "floor_catacombs", 2);
  partner.pause = 8;
  mine().Immortal = true;
  mine().get<engine::Collider>()->setEnabled(false);
  partner.run(1);
  if (partner.number == 0)
    for (const auto& monster : engine::findAll<Mob>())
      if (monster->faction != c::Factions::Human) engine::net::destroy(&monster->object());
  count(partner, "each has brought one", {"dog 11", "lynx 12", "golem 13"});

  tame(partner);
  count(partner, "one is tame", {"dog 11", "lynx 12", "golem 13", "bugFireYoung 1"});
  partner.meet("all have seen it");
  visitTheCamp(partner);
  expect(Prefs::GetInt("UnlPet_Bug") == 1, "not all know the beetle");
  partner.meet("all are back");
  if (partner.number == 1) companion("lynx")->SetDamage(10000, {.ignoreShield = true});
  count(partner, "one has died", {"dog 11", "golem 13"});
  partner.meet("all mourn");
  sacrifice(partner);
  count(partner, "one was given away", {"golem 13"});

  partner.meet("one goes");
  loseOne(partner, fate);
  if (partner.number == victim && fate == Fate::Leaves) {
    partner.until("his run ends", [] { return DeathScreenNew::isOpen(); });
  } else {
    partner.run(1);
    std::vector<std::string> left;
    if (fate == Fate::Dies) left.push_back("golem 13");
    count(partner, "he is lost", left);
  }
  expectAtHome(partner);
  partner.meet("all have counted");
}

}  // namespace

class SharedFriends : public testing::TestWithParam<Fate> {};
INSTANTIATE_TEST_SUITE_P(Fates, SharedFriends,
                         testing::Values(Fate::Leaves, Fate::IsKilled, Fate::Dies));

TEST_P(SharedFriends, areNeitherDoubledNorLost) {
  const auto part = [fate = GetParam()](Partner& partner) { playWithCompanions(partner, fate); };
  EXPECT_EQ(playInStep(options, std::vector<std::function<void(Partner&)>>(players, part)), "");
}
