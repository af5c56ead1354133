#include "friends_game.h"

#include <gtest/gtest.h>

#include <sstream>

#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/net/container.h"
#include "game/net/creature_net_controller.h"
#include "game/net/custom_network.h"
#include "tests/meeting.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;

namespace {

constexpr float health = 2000;  // higher values would only be sent as a percentage

Partner& partner() { return *Partner::present; }

// --- The host ---

engine::net::EntityId idIn(std::istream& wish) {
  engine::net::EntityId id;
  wish >> id;
  return id;
}

Mob& known(std::istream& wish) { return *engine::net::find(idIn(wish))->get<Mob>(); }

// Removes everything except the heroes and the run's own objects.
void tidy() {
  for (const auto& entity : engine::net::entities())
    if (entity && entity->isOwner() &&
        (entity->get<Mob>() || entity->get<Container>() || entity->get<ItemDrop>() ||
         entity->get<ArrowController>()))
      engine::net::destroy(&entity->object());
}

std::string make(std::istream& wish) {
  std::string name;
  engine::Vec2 at;
  float angle;
  wish >> name >> at.x >> at.y >> angle;
  const auto made = CustomNetwork::Instantiate(name, at, angle);
  if (const auto mob = made->get<Mob>()) {
    mob->upperWasUsed = true;  // without special powers, which would change it
    mob->get<AIController>()->_enableAI = false;
  }
  if (const auto chest = made->get<Container>()) {  // unbreakable
    chest->hp = 100;
    made->get<ContainerNetworkController>()->UpdateStateHP();
  }
  return std::to_string(made->get<engine::net::Entity>()->id());
}

void calm(Mob& mob, const Ref<Character>& hero, MobClassess kind) {
  mob.get<engine::Body>()->kind(engine::Body::Kind::Static);
  mob.mobClass = kind;
  const auto ai = mob.get<AIController>();
  ai->_target = &hero->object();  // or the first hit would count as a surprise
  ai->nextAttack = 1e6f;
  mob.hpMax = health;
  mob.HP = mob.HP_max();
  mob.ClearRuntimeDeathLootDrops();
  mob.Coins = engine::resources::find<SceneObject>("Drop_Coins");
}

void calmHere(std::istream& wish) {
  Mob& mob = known(wish);
  int kind;
  wish >> kind;
  calm(mob, GameManager::Instance->Players_Other()[0], MobClassess(kind));
}

void change(std::istream& wish) {
  Mob& mob = known(wish);
  float left;
  int type;
  wish >> left >> mob.Armor >> type >> mob.PoisonMax >> mob.BleedMax;
  mob.ArmorType = c::ArmorTypes(type);
  for (const auto kind : {&ResistStruct::magic, &ResistStruct::fire})
    wish >> mob.ResistStruct.*kind;
  wish >> type;
  mob.get<engine::Body>()->kind(engine::Body::Kind(type));
  wish >> mob._coinsDrop;
  mob._defenceAfterDamage = false;
  if (left > 0) mob.HP = left;
}

std::string tell(std::istream& wish) {
  const auto entity = engine::net::find(idIn(wish));
  if (!entity) return "0 0 0 0 0";
  const Mob& mob = *entity->get<Mob>();
  std::ostringstream answer;
  answer << mob.HP << ' ' << mob.Armor << ' ' << mob.BleedCur() << ' ' << mob.PoisonCur() << ' '
         << mob.PertificationCur();
  return answer.str();
}

// Both processes were forked from one, so functions have the same address.
std::string measureHere(std::istream& wish) {
  std::uintptr_t place;
  wish >> place;
  return std::to_string(reinterpret_cast<float (*)()>(place)());
}

void strike(std::istream& wish) {
  Mob& attacker = known(wish);
  const auto id = idIn(wish);
  partner().until(
      "he knows whom to strike", [&] { return !!engine::net::find(id); }, 2);
  const auto victim = engine::net::find(id);
  DamageStruct damage;
  for (int type = 0; type < int(c::DamageTypes::_none); ++type) {
    float amount;
    wish >> amount;
    damage.SetDamageType(c::DamageTypes(type), amount);
  }
  HitTerms terms{.critical = -100, .source = attacker.ctrl};
  bool isShot;
  wish >> isShot;
  if (isShot)
    terms.arrowSource =
        CustomNetwork::Instantiate("Projectiles/Arrow", friends_game::centre + engine::Vec2(3, 3))
            ->get<ArrowController>();
  victim->get<Creature>()->SetDamage(damage, terms);
}

std::string fulfil(const std::string& text) {
  std::istringstream wish(text);
  std::string what;
  wish >> what;
  if (what == "make") return make(wish);
  if (what == "tell") return tell(wish);
  if (what == "measure") return measureHere(wish);
  if (what == "change") change(wish);
  if (what == "calm") calmHere(wish);
  if (what == "strike") strike(wish);
  if (what == "away")
    if (const auto entity = engine::net::find(idIn(wish))) engine::net::destroy(&entity->object());
  if (what == "clear") tidy();
  return {};
}

void serve(Partner& host) {
  for (std::string wish; wish != "leave " && !host.isGone(1);) {
    wish = host.exchange("a wish", "", 600)[1];
    if (const std::string answer = fulfil(wish); !answer.empty())
      host.exchange("an answer", answer);
  }
}

// --- The guest ---

void wish(const auto&... words) {
  std::ostringstream text;
  ((text << words << ' '), ...);
  partner().exchange("a wish", text.str());
}

std::string ask(const auto&... words) {
  wish(words...);
  return partner().exchange("an answer", "")[0];
}

engine::net::EntityId idOf(const Creature& creature) {
  return creature.get<engine::net::Entity>()->id();
}

// Waits until the host knows what happened here, and this game has its answer.
void hearEachOther(Creature& monster) {
  const auto answer = monster.start(harm::awaitOutcome(&monster));
  partner().until(
      "the host has answered", [&] { return !answer; }, 2);
}

// A monster of the host strikes, as in the host's own game. Small natural healing is ignored.
float lossBy(Creature& attacker, Creature& victim, const DamageStruct& damage,
             const HitTerms& terms) {
  victim._defenceAfterDamage = false;
  // The chance of a critical hit is calculated here, and not sent.
  const auto hero = dynamic_cast<Character*>(&victim);
  const int usual = hero ? hero->debuff_getCritChance : 0;
  hero ? hero->debuff_getCritChance += int(terms.critical) : victim.critChanceDefenceMod = 100;
  std::ostringstream amounts;
  for (int type = 0; type < int(c::DamageTypes::_none); ++type)
    amounts << damage.GetDamageType(c::DamageTypes(type)) << ' ';
  friends_game::change(*engine::as<Mob>(Ref(&attacker)));
  const float before = victim.HP;
  float lost = 0, last = before;
  const auto watch = std::exchange(partner().afterFrame, [&] {
    const float loss = last - victim.HP;
    if (loss > 0 || loss < -1) lost += loss;
    last = victim.HP;
  });
  wish("strike", idOf(attacker), idOf(victim), amounts.str(), !!terms.arrowSource);
  hearEachOther(attacker);
  hearEachOther(attacker);  // includes the damage that the victim reflects
  friends_game::healthOf(*engine::as<Mob>(Ref(&attacker)));
  partner().afterFrame = watch;
  victim.HP = before;
  if (hero) hero->debuff_getCritChance = usual;
  return lost;
}

}  // namespace

void friends_game::playAsGuest(const std::function<void()>& part) {
  const engine::GameOptions options{
      .content = "content", .baked = "baked", .headless = true, .frameSeconds = 0.02};
  const auto play = [&](Partner& partner) {
    meetInRoom(partner, 2);
    goDownTogether(partner, "_miniBoss_SUN_MONK", 5);
    if (partner.number == 0) tidy();
    partner.run(0.5);
    partner.meet("the place is bare");
    partner.pause = 1;
    if (partner.number == 0) return serve(partner);
    part();
    wish("leave");
    if (testing::Test::HasFailure()) throw std::runtime_error("not all is what his cards say");
  };
  EXPECT_EQ(playInStep(options, {play, play}), "");
}

void friends_game::clear() { wish("clear"); }

Ref<SceneObject> friends_game::make(const std::string& name, engine::Vec2 at, float angle) {
  const auto id = engine::net::EntityId(std::stoull(ask("make", name, at.x, at.y, angle)));
  partner().until(
      name + " is there", [&] { return !!engine::net::find(id); }, 2);
  return &engine::net::find(id)->object();
}

Mob& friends_game::foe(engine::Vec2 at, MobClassess kind) {
  Mob& mob = *make("OrkWarrior", at, 180)->get<Mob>();
  wish("calm", idOf(mob), int(kind));
  for (int i = 0; i < 5; ++i) partner().frame();
  mob.object().position(at);  // rounded while being sent
  calm(mob, GameManager::localHero(), kind);
  return mob;
}

void friends_game::sendAway(SceneObject& object) {
  wish("away", object.get<engine::net::Entity>()->id());
  partner().run(0.1);
}

void friends_game::change(const Mob& mob) {
  const float told = mob.get<CreatureNetController>()->state().Attributes.HP_cur();
  const bool isChanged = std::abs(mob.HP - told) > 0.2f;
  wish("change", idOf(mob), isChanged ? mob.HP : 0, mob.Armor, int(mob.ArmorType), mob.PoisonMax,
       mob.BleedMax, mob.ResistStruct.magic, mob.ResistStruct.fire,
       int(mob.get<engine::Body>()->kind()), mob._coinsDrop);
}

float friends_game::healthOf(Mob& mob) {
  std::istringstream truth(ask("tell", idOf(mob)));
  float left, bleeding, poison, stone;
  truth >> left >> mob.Armor >> bleeding >> poison >> stone;
  partner().until(
      "he sees what it has lost", [&] { return std::abs(mob.HP - left) < 0.2f; }, 1);
  mob.BleedCur(bleeding);
  mob.PoisonCur(poison);
  mob.PertificationCur(stone);
  return left;
}

float friends_game::measure(float (*there)()) {
  partner().run(0.2);  // until the host knows the hero's perks
  return std::stof(ask("measure", reinterpret_cast<std::uintptr_t>(there)));
}

float friends_game::lossOf(Creature& victim, const DamageStruct& damage, const HitTerms& terms) {
  const auto attacker = engine::as<Controller>(terms.source);
  if (attacker && !attacker->_creature->NetConfirm())
    return lossBy(*attacker->_creature, victim, damage, terms);
  victim._defenceAfterDamage = false;
  if (victim.OwnsHealth()) {
    const float before = victim.HP;
    victim.SetDamage(damage, terms);
    return before - std::exchange(victim.HP, before);
  }
  Mob& mob = *engine::as<Mob>(Ref(&victim));
  change(mob);
  const float before = healthOf(mob);
  mob.SetDamage(damage, terms);
  hearEachOther(mob);
  const float lost = before - healthOf(mob);
  mob.HP = before;
  change(mob);
  return lost;
}
