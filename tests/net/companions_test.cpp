// Heroes' companions, as the games of all players see them.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/net/session.h"
#include "engine/render/particles.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/companion.h"
#include "game/net/custom_network.h"
#include "game/ui/hud/minimap.h"
#include "tests/expect.h"
#include "tests/heroes/perk_cards.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/party.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

Character& mine() { return *GameManager::localHero(); }

Ref<MobPet> pet(const std::string& kind) {
  for (const auto& one : engine::findAll<MobPet>())
    if (one->creatureID == kind) return one;
  return {};
}

std::string followers() {
  std::vector<std::string> lines;
  for (const auto& one : engine::findAll<MobPet>()) {
    if (one->faction != c::Factions::Human) continue;
    const engine::Vec2 here = one->object().position();
    const bool isNear =
        std::ranges::any_of(GameManager::Instance->playerList, [&](const Ref<Character>& hero) {
          return distance(here, engine::Vec2(hero->object().position())) < 6;
        });
    lines.push_back(one->heroSprite()->picture->name + (isNear ? " with them" : " left behind"));
  }
  return sortedLines(lines) + census();
}

void strike(Creature& victim, float damage, Creature& attacker) {
  victim.SetDamage(damage,
                   {.source = attacker.ctrl, .ignoreShield = true, .ignoreDefencePersent = 100});
}

// Returns a living enemy; undead ones have no soul to take.
Ref<Mob> monster() {
  for (const auto& one : engine::findAll<Mob>())
    if (one->faction != c::Factions::Human && one->IsAlivedCreature()) return one;
  return {};
}

// Monsters only appear when all heroes are there.
void goDown(Partner& partner, int floor) {
  goDownTogether(partner, "floor_catacombs", floor);
  partner.until("there are monsters", [] { return bool(monster()); });
  partner.run(2);
}

// Some companions don't die, but lie on the floor for a while. Monsters must not attack them then.
void lieDown(Partner& partner) {
  const auto lynx = pet("lynx");
  const auto lies = [&] { return !lynx->lockAsTarget; };
  const auto immortal = ADDITIONAL_BEHAVIORS::IMMORTAL;
  if (partner.number == 1) {
    lynx->get<AIController>()->AddAdditionalBehavior(immortal);
    lynx->ressurectionCounter = -1;
  }
  partner.meet("it cannot die");
  if (partner.number == 0) strike(*lynx, 10000, *monster());
  partner.until("it lies there", lies, 5);
  agree(partner, "it lies there", followers);
  partner.until("it stands up", [&] { return !lies(); });
  expect(lynx->HP > lynx->HP_max() / 3, "it is as weak as before");
  agree(partner, "it has stood up", followers);
  if (partner.number == 1) lynx->get<AIController>()->RemoveAdditionalBehavior(immortal);
}

// A perk's effect must be visible on the hero and on his companion.
void showPerks(Partner& partner) {
  if (partner.number == 1)
    for (const auto perk : {PassiveSkillTypes::Leadership, PassiveSkillTypes::Warrior_GroupBlock})
      mine().AddPassiveSkill(perkCard(perk));
  const auto shows = [](const Creature& who, const char* look) {
    return std::ranges::any_of(who.object().children(), [&](const engine::SceneObject* part) {
      return part->templateName() == look;
    });
  };
  const auto hero = partner.number == 1 ? Ref(&mine()) : GameManager::Instance->Players_Other()[0];
  partner.until(
      "his perk shows", [&] { return shows(*hero, "AuraRing"); }, 5);
  partner.until(
      "it shows on his lynx", [&] { return shows(*pet("lynx"), "Gleam"); }, 5);
  partner.meet("all see it");

  // Other perks show their effect where they act, far from the hero.
  const engine::Vec2 grave{3, 4};
  if (partner.number == 1) {
    mine().AddPassiveSkill(perkCard(PassiveSkillTypes::Necr_SummonUpper));
    mine().effectManager->SetHitPoint(grave);
    mine().effectManager->TriggerEffect(PassiveSkillTypes::Necr_SummonUpper);
  }
  const auto isGiven = [&] {
    return std::ranges::any_of(engine::findAll<engine::Particles>(), [&](const auto& one) {
      const engine::SceneObject& gift = one->object();
      return gift.templateName() == "GraveGift" &&
             distance(engine::Vec2(gift.position()), grave) < 0.1f;
    });
  };
  partner.until("his gift shows at the grave", isGiven, 5);
  partner.meet("all have seen it");
}

// Friends' games must know the skill, too, because their runes check it.
void learn(Partner& partner) {
  if (partner.number == 1) {
    const auto lynx = pet("lynx");
    if (!lynx->petSkillsSystem) lynx->LoadPetSkills();
    lynx->SetPetSkill(1, PetSkillsDB::Instance()->GetByIdentifier("trapSense"), 0);
  }
  partner.until(
      "all know what it has learnt",
      [] {
        const auto skills = pet("lynx")->PetSkills();
        return skills && skills->GetValue(PetBonusTypes::IgnoreRunes) != 0;
      },
      2);
  partner.meet("it has learnt");
}

// A wild beetle that is fed beside the guest must no longer count as an enemy, and must follow the
// host, whose game controls it.
void feed(Partner& partner) {
  const bool isHost = partner.number == 0;
  const auto guest = isHost ? GameManager::Instance->Players_Other()[0] : Ref(&mine());
  const engine::Vec2 here = guest->object().position();
  if (isHost) CustomNetwork::Instantiate("BugFireYoung", here);
  partner.until("a beetle has come", [] { return bool(pet("bugFireYoung")); });
  const Ref<engine::SceneObject> beetle = &pet("bugFireYoung")->object();
  const auto counts = [&] { return std::ranges::count(GameManager::Instance->mobsGo, beetle) > 0; };
  partner.until("it counts", counts);
  partner.meet("all have met it");
  for (int meal = 0; isHost && meal < 2; ++meal) {
    const auto meat = engine::resources::find<SO_Item>("meat")->CreateDrop(here, false);
    meat->get<ItemDrop>()->isPlayerDrop = true;
    beetle->get<AI_DropItemFriend>()->EatDone(meat);
  }
  partner.until(
      "nobody has to slay it", [&] { return !counts(); }, 5);
  expect(!isHost || beetle->get<AIController>()->followTarget == &mine().object(),
         "nobody leads it");
  partner.meet("all like it");
  expect(beetle->get<MinimapTarget>()->minimapType == MinimapTarget::MinimapTypes::friendly,
         "the map shows a foe");
  if (isHost) engine::net::destroy(beetle);
  partner.until("it has gone", [&] { return !beetle; });
}

void walkTogether(Partner& partner) {
  const bool isHost = partner.number == 0;
  const std::string own = isHost ? "dog" : "lynx", others = isHost ? "lynx" : "dog";
  const std::string hero = isHost ? "0" : "1";
  Prefs::SetString("pet" + hero, own + hero);
  Prefs::SetInt(own + hero, 1);
  Prefs::SetInt(own + hero + "_hp", 16);  // full-grown
  Prefs::SetInt(keys::constantPetBehTemp + hero + "_" + own, int(PetBehaviours::IgnoreEnemies));
  meetInRoom(partner, 2, {.hero = isHost ? CharacterClasses::WARRIOR : CharacterClasses::ARCHER});
  goDown(partner, 1);
  expect(pet(own) && pet(others), "a companion is missing");
  agree(partner, "they have come", followers);

  // The guest's companion fights the host's monster, and is hurt by it.
  const float before = pet("lynx")->HP;
  if (!isHost) strike(*monster(), 3, *pet("lynx"));
  partner.run(0.5);
  agree(partner, "it has bitten", followers);
  if (isHost) strike(*pet("lynx"), 5, *monster());
  partner.until("it bleeds", [&] { return pet("lynx")->HP < before - 2; });
  agree(partner, "it bleeds", followers);

  lieDown(partner);
  learn(partner);
  showPerks(partner);
  feed(partner);
  goDown(partner, 2);
  expect(pet(own) && pet(others), "a companion has stayed behind");
  agree(partner, "they have followed", followers);
  if (isHost) strike(*pet("lynx"), 10000, *monster());
  partner.until("it dies", [] { return !pet("lynx"); });
  agree(partner, "one has died", followers);
}

// The guest's summoned skeleton must take a part of the damage that the host's monster does to him.
void sharePain(Partner& partner) {
  Ref<MobPet> servant;
  if (partner.number == 1) {
    servant = CustomNetwork::Instantiate("Pet_Skeleton", mine().object().position())->get<MobPet>();
    servant->companionType = MobPet::companionTypes::summon;
    mine().ctrl->SpawnedMobs.push_back(&servant->object());
    mine().PassiveSkills().AddParams(PerkEffectTypes::perk_necr_painFlow, 50);
  }
  partner.run(0.5);
  partner.meet("he has a servant");
  if (partner.number == 0) strike(*GameManager::Instance->Players_Other()[0], 10, *monster());
  partner.run(0.5);
  expect(!servant || servant->HP < servant->HP_max() - 2, "his servant bears nothing");
  partner.meet("they have borne it");
}

// A necromancer must get as much as a guest as when he plays alone.
void callTheDead(Partner& partner) {
  const bool isHost = partner.number == 0;
  meetInRoom(partner, 2, {.hero = isHost ? CharacterClasses::WARRIOR : CharacterClasses::NECROM});
  goDown(partner, 1);
  if (!isHost) {
    mine().AddPassiveSkill(perkCard(PassiveSkillTypes::Necr_DarkEnergy));
    const auto prey = monster();
    prey->AddEffect(engine::resources::find<Debuff>("Effects/Skills/boundToReturn"));
    DamageStruct blow;
    blow.dmg_magic_dark = 1000;
    prey->SetDamage(blow, {.source = mine().ctrl});
    partner.until("it serves him", [] { return !mine().ctrl->Pets.empty(); });
    expect(mine().specialClassPoins > 0, "he has no dark energy");
    expect(mine().killedMobs_normal == 1, "the kill is not his");
  }
  partner.run(1);
  partner.meet("it has risen");
  expect(!isHost || mine().ctrl->Pets.empty(), "the host has got it");
  agree(partner, "it has risen", census);
  sharePain(partner);
}

}  // namespace

TEST(SharedCompanions, fightAndFollow) {
  EXPECT_EQ(playInStep(options, {walkTogether, walkTogether}), "");
}

TEST(SharedCompanions, serveTheHeroWhoCalledThem) {
  EXPECT_EQ(playInStep(options, {callTheDead, callTheDead}), "");
}
