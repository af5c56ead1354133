/*
 * Sets up a hero with fixed gear, lets him act through simulated input and measures the outcome in
 * health, distance, experience or coins. A measurement starts with newHero, which clears the last
 * fight; then monsters, traps and things are added, and press or strike runs the frames until the
 * action is over. What is added goes into `others`, which the next clearing empties. The same
 * calls serve a local game and one shared with a friend, where objects are made and destroyed
 * through the network and health is asked from the friend's game. Finally, expect compares the
 * values with and without an effect.
 */
#include "bout.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/render/camera.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/traps/trap.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/skills/character_skill.h"

using engine::Ref;
using engine::resources::find;

namespace {

// Equipment that every smith sells.
constexpr struct {
  // Must equal the name given to newHero. The four pieces are put on from left to right; a hero
  // without a row gets none.
  const char* hero;
  std::array<const char*, 4> gear;
} usual[] = {
    {"CharacterWarrior", {"mace", "vikingShield", "lightHelm", "chainMail"}},
    {"CharacterArcher", {"huntBow", "bundle", "lightHelm", "chainMail"}},
    {"CharacterWizard", {"orbWand", "spellBook", "hood", "leatherArmor"}},
    {"CharacterHunter", {"stiletto", "ironBolts", "lightHelm", "chainMail"}},
    {"CharacterBerserker", {"club", "woodAxe", "lightHelm", "chainMail"}},
    {"CharacterNecromancer", {"sickle", "evilBook", "hood", "leatherArmor"}},
};

}  // namespace

// Reads from the first digit on, so a sign in front is lost: "-15 %" gives 15 and "lasts 0.5 s"
// gives 0.5. A text without digits gives 0.
float firstNumberOf(const std::string& text) {
  const auto start = text.find_first_of("0123456789");
  return start == text.npos ? 0 : std::stof(text.substr(start));
}

// With 50 without the effect and 60 with it, Plus measures 10, PercentMore 20, Times 1.2 and
// Itself 60; PercentLess gives 20 for a fall from 50 to 40. The relative kinds need a `without`
// other than zero. OnlyThatItRises ignores the promise and the scatter. With a partner, a promise
// of 40 is allowed a scatter of at least 3.
void Bout::expect(Says says, float without, float with, float promised, float scatter) {
  if (says == Says::OnlyThatItRises) {
    EXPECT_GT(with, without);
    return;
  }
  const float measured = says == Says::PercentMore   ? 100 * (with / without - 1)
                         : says == Says::PercentLess ? 100 * (1 - with / without)
                         : says == Says::Times       ? with / without
                         : says == Says::Itself      ? with
                                                     : with - without;
  // Values from other players' games are rounded, which can be 1 % of a small blow.
  if (Partner::present) scatter = std::max(scatter, 1 + promised / 20);
  EXPECT_NEAR(measured, promised, scatter) << without << " without, " << with << " with it";
}

Bout::Bout() {
  // Among friends the game already has a hero, so the first newHero has something to clear.
  // Locally, `hero` stays null until then.
  if (isAmongFriends) {
    hero = GameManager::localHero();
    assets.eff_d_damageFireLongEffect = {};  // burning would add to the damage
    hero->object().position(start);
    frames(100);  // until the camera has followed him, because he aims with the mouse
    return;
  }
  run.Inventory = &bag;
  // aim converts through the main camera, so one has to exist even though nothing is looked at.
  engine::createObject("camera")->add<engine::CameraView>();
}

// Once `pad` is set, newHero enters the hero as second player, and hold and walk use the pad. aim
// still moves the mouse.
void Bout::sitDownSecond() {
  pad = fake::connectPad();
  frames();
  keys.AutoAddSecondPlayer();
  frames();
  ASSERT_TRUE(KeyBinding::isSplitScreen());
}

void Bout::newHero(const char* name) {
  if (hero) clear();
  // Each hero starts from the same random sequence, so that two measurements differ by the tested
  // effect rather than by luck.
  engine::random().seed(1);
  if (pad) {  // an almost empty bag of the other hero would bring luck to both
    const auto other = enter("CharacterWarrior", {-4, -4});
    engine::as<Character>(other->_creature)->inventory.assign(8, find<SO_Item>("gladius"));
  }
  player = enter(name, start, pad ? 1 : 0);
  hero = engine::as<Character>(player->_creature);
  player->object().angle(0);
  for (const auto& row : usual)
    if (std::string_view(row.hero) == name)
      for (const char* item : row.gear) putOn(Character::ItemCopy(find<SO_Item>(item)));
  hero->HP = hero->hpMax = 1000;
  hero->ST = hero->stMax = 1000;
  // Far enough below zero that ordinary bonuses don't bring critical hits back, which would spoil
  // comparisons of damage.
  hero->criticalChance = -100;
  hero->ringEff_disableMinMaxWeapDamage = true;  // random damage would hide small differences
  aim({6, 0});
  if (isAmongFriends) {  // players without any input count as absent, and would get no experience
    fake::key("Left Shift", true);
    frames();
    fake::key("Left Shift", false);
  }
}

void Bout::clear() {
  if (isAmongFriends) {
    // Only the game that decides about a networked object may destroy it, hence the question
    // before each arrow and flame. The hero goes last, and some frames pass so that the other side
    // can follow.
    friends_game::clear();
    for (const auto& arrow : engine::findAll<ArrowController>())
      if (engine::net::decides(arrow->object())) engine::net::destroy(&arrow->object());
    for (const auto& flame : engine::findAll<TrapDamageContinus>())
      if (engine::net::decides(flame->object())) engine::net::destroy(&flame->object());
    for (const auto& own : std::exchange(others, {}))
      if (own) engine::net::destroy(own);
    engine::net::destroy(&hero->object());
    return frames(5);
  }
  // The list is emptied before the objects go. Entries can be null by now, because monsters may
  // have died in the fight.
  for (const auto& other : std::exchange(others, {}))
    if (other) engine::destroy(other);
  // Catches monsters that are not in `others`, such as those summoned by the hero.
  for (const auto& risen : engine::findAll<Mob>()) engine::destroy(&risen->object());
  for (const auto& arrow : engine::findAll<ArrowController>()) engine::destroy(&arrow->object());
  for (const auto& drop : engine::findAll<ItemDrop>(engine::SceneObject::Inactive::Include))
    engine::destroy(&drop->object());
  for (const auto& one : std::exchange(run.playerList, {})) engine::destroy(&one->object());
  // These lists would otherwise still refer to the monsters destroyed above.
  run.mobsAI.clear();
  run.mobsGo.clear();
  frames();
}

// Goes through the inventory window like a player would. The bag is replaced by this one item, so
// that index 0 selects it, and emptied afterwards to get rid of whatever the item displaced.
// Anything carried before is lost, so fill the bag after this call.
void Bout::putOn(const Ref<SO_Item>& item) {
  hero->inventory = {item};
  bag.SetCharacter(hero);
  bag.selectedIndex = 0;
  bag.EquipThisItemButton();
  EXPECT_EQ(std::ranges::count(hero->inventory, item), 0) << item->Name << " is not put on";
  hero->inventory.clear();
}

void Bout::learn(SkillType slot, const char* skill, int lvl) {
  *player->GetSkill(slot) = {find<CharacterSkill>(skill), lvl, CharacterStats::_null};
}

void Bout::drink(const char* usable) {
  // A clone is used so that the shared asset keeps its count. With two doses, the stack is not
  // used up by the one drink.
  const auto dose = engine::clone(find<SO_ItemUsable>(usable));
  dose->count = 2;
  hero->usablesSize = 1;
  hero->usables = {dose};
  hero->UseQuickSlot(0);
}

Mob& Bout::foe(engine::Vec2 at, MobClassess kind) {
  if (isAmongFriends) {
    Mob& mob = friends_game::foe(start + at, kind);
    others.push_back(&mob.object());
    return mob;
  }
  const auto object =
      engine::spawn(find<engine::SceneObject>("Mobs/OrkWarrior"), engine::Place{at, 180});
  // A static body isn't pushed away by blows, so the monster stays within reach for the next one.
  object->get<engine::Body>()->kind(engine::Body::Kind::Static);
  others.push_back(object);
  Mob& mob = *object->get<Mob>();
  mob.upperWasUsed = true;  // without special powers, which could change its armour
  // Class and health are set after these frames, so that the monster's start-up doesn't come after
  // them.
  frames(2);
  mob.mobClass = kind;
  const auto ai = object->get<AIController>();
  ai->_target = &hero->object();  // or the first hit would count as a surprise
  ai->nextAttack = 1e6f;
  mob.hpMax = 10000;
  mob.HP = mob.HP_max();
  return mob;
}

// Changes the monster after it was made. If it belongs to a friend's game, the new resistances get
// there with the next press, which calls tellFriend first.
Mob& Bout::deafTo(std::initializer_list<int ResistStruct::*> kinds) {
  Mob& mob = foe();
  for (const auto kind : kinds) mob.ResistStruct.*kind = 100;
  return mob;
}

TrapObject& Bout::trap() {
  others.push_back(engine::createObject("trap"));
  return others.back()->add<TrapObject>();
}

engine::SceneObject& Bout::thing(const char* name, engine::Vec2 at) {
  at += start;
  others.push_back(isAmongFriends
                       ? friends_game::make(name, at)
                       : engine::spawn(find<engine::SceneObject>(name), engine::Place{at}));
  return *others.back();
}

Container& Bout::chest() {
  Container& made = *thing("Chest1", {0.9f, 0}).get<Container>();
  made.hp = 100;
  frames(2);
  return made;
}

// Needs at least one entry in `others`. The entry is removed even if its object is already gone.
void Bout::sendAway() {
  if (const auto last = others.back())  // null if it has died
    isAmongFriends ? friends_game::sendAway(*last) : engine::destroy(last);
  others.pop_back();
  frames();
}

// The point is relative to `start`, not to the hero, so it doesn't move along when he walks.
void Bout::aim(engine::Vec2 at) const {
  fake::mouseMove(engine::CameraView::main()->toScreen(start + at));
}

// The slot's number serves both as the mouse button and as the index of the pad button, so slots
// beyond the third can't be held.
void Bout::hold(SkillType slot, bool down) const {
  constexpr const char* buttons[] = {"x", "y", "b"};
  pad ? fake::padButton(*pad, buttons[int(slot)], down) : fake::mouseButton(int(slot), down);
}

void Bout::walk(bool on, bool sprinting) const {
  if (pad) {
    fake::padAxis(*pad, "leftx", on ? 1.f : 0.f);
    fake::padButton(*pad, "leftstick", on && sprinting);
  } else {
    fake::key("D", on);
    fake::key("Left Shift", on && sprinting);
  }
}

// Skips entries that are gone, things that are no monsters, and monsters that this game itself is
// in charge of.
void Bout::tellFriend() const {
  for (const auto& other : others)
    if (const auto mob = other && isAmongFriends ? other->get<Mob>() : nullptr)
      if (harm::isRemote(*mob)) friends_game::change(*mob);
}

// After the release, 25 frames pass in any case, then up to 60 more while the skill is active, the
// next attack is barred or any arrow is in the scene. The limit keeps a skill that doesn't end
// from hanging the test.
void Bout::press(SkillType slot, int steps) {
  tellFriend();
  hold(slot, true);
  frames(steps);
  hold(slot, false);
  frames(25);
  const auto continues = [&] {
    return player->IsSkillActive(slot) || engine::time::nowSeconds() <= player->nextAttack ||
           engine::findFirst<ArrowController>();
  };
  for (int i = 0; i < 60 && continues(); ++i) frames();
}

float Bout::healthOf(Mob& mob) const {
  return isAmongFriends ? friends_game::healthOf(mob) : mob.HP;
}

float Bout::lostBy(Mob& mob) {
  // The friend's game needs a few frames to report the new health.
  if (isAmongFriends) frames(8);
  return mob.HP_max() - healthOf(mob);
}

float Bout::strike(Mob& victim, SkillType slot, int steps) {
  const float before = victim.HP;
  // The blow may kill the monster, and then the reference turns null and `victim` must not be
  // touched. Its whole former health counts as lost: 10000 falling to 9950 gives 50, a death gives
  // 10000.
  const Ref<Mob> survivor = &victim;
  press(slot, steps);
  return survivor ? before - healthOf(victim) : before;
}

float Bout::pace() {
  walk(true);
  // The first frames are left out, so that getting up to speed doesn't count in the distance.
  frames(8);
  const engine::Vec2 from = place(player);
  frames(10);
  walk(false);
  return (place(player) - from).length();
}

float Bout::learns() {
  // The limit is far above the 10000 points given, so no new level uses them up. Points may still
  // wait in the local counter, so both are added.
  hero->xp_max = 1e6f;
  hero->AddXP(10000, false, {}, false);
  return hero->xp_cur + hero->xp_localCounter;
}

// A value of 0 or less keeps the drop's own amount. Coins are returned as a difference, but a
// hero's value as it stands after the pickup, so the caller has to know where it started.
float Bout::picksUp(const char* drop, int value, float Character::*what) {
  const auto dropped = thing(drop, {0.3f, 0}).get<ItemDrop>();
  if (value > 0) dropped->Value = value;
  const int coins = run.coinsCounter;
  frames(150);
  return what ? (*hero).*what : float(run.coinsCounter - coins);
}
