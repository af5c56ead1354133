#include "tests/play/player/player.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/teleports.h"
#include "game/flow/notes.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"
#include "game/net/dungeon_network_manager.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/pages/notes_reader.h"
#include "game/ui/popups/popup_events_manager.h"

using engine::PathGrid;
using engine::Ref;
using engine::Vec2;
using Deed = Hands::Deed;

namespace {

constexpr int glance = 6;  // frames between two looks

constexpr float swordReach = 0.85f;  // distance between the bodies

double now() { return engine::time::now(); }

// Whether both are on the screen, and an arrow would get past the corners between them.
bool sees(Vec2 from, Vec2 to) {
  constexpr float arrow = 0.15f;
  constexpr int walls = 8;
  const auto camera = engine::CameraView::main();
  return camera && camera->seen().contains(to) &&
         !engine::physics::castCircle(from, arrow, (to - from).unit(), distance(from, to),
                                      engine::LayerMask::of({walls}),
                                      engine::physics::Triggers::Skip);
}

bool isCaster(const Character& hero) {
  return hero.charClass == CharacterClasses::WIZARD || hero.charClass == CharacterClasses::NECROM;
}

bool fightsFromAfar(const Character& hero) {
  return hero.charClass == CharacterClasses::ARCHER || isCaster(hero);
}

// Unaware monsters can be shot from anywhere, but retreating around a corner would lose them.
bool hasNoticedSomebody(const Mob& foe) { return bool(foe.get<AIController>()->_target); }

bool drawsBow(const Mob& foe) { return foe.get<engine::Animator>()->state().starts_with("Shot"); }

// For slow blows and for bows, a roll at the start of the warning would be too early.
bool isTimeToAnswer(const Mob& foe) {
  const WindUp& windUp = *foe.get<WindUp>();
  if (windUp.outlastsRoll()) return false;
  return windUp.progress >= (drawsBow(foe) ? 0.9f : windUp.showsArea() ? 0.65f : 0);
}

float wayLength(Vec2 from, Vec2 to) {
  float length = 0;
  for (Vec2 point : PathGrid::Instance->find(from, to)) {
    length += distance(from, point);
    from = point;
  }
  return length;
}

}  // namespace

Player::Player(int seat, int gamepad) : seat_(seat), hands_(gamepad) {
  FileBasedPrefs::SetInt("autoEquip", 1);  // equips items in empty slots automatically
}

Ref<Character> Player::hero() const {
  return GameManager::Instance ? GameManager::Instance->Player_Mine(seat_) : Ref<Character>();
}

void Player::play() {
  ++frames_;
  if (readResult() || choosePerk() || dodge() || frames_ % glance != 0) return;
  hands_.endTaps();
  hero_ = hero();
  if (workInBag() || answerMenu()) return;
  const auto run = GameManager::Instance;
  if (const auto notes = NotesManager::Instance; notes && notes->notesUI->IsActive()) {
    doing_ = "reading a note";
    hands_.letGo();
    if (frames_ % (2 * glance) == 0)
      hands_.haveMouse() ? hands_.tapKey("Escape") : hands_.tapSubmit();
    return;
  }
  if (!hero_ || !hero_->alive || !PathGrid::Instance ||
      run->screenState != GameManager::ScreenStates::GAME) {
    doing_ = "waiting";
    hands_.letGo();
    // While the camera catches up after a teleport, a click may hit the map or a button.
    const bool hasMisclicked = run &&
                               (run->screenState == GameManager::ScreenStates::PAUSE ||
                                run->screenState == GameManager::ScreenStates::OTHER) &&
                               hands_.haveMouse();
    if (hasMisclicked && frames_ % (now() < engagedUntil_ ? 2 * glance : 30 * glance) == 0)
      hands_.tapKey("Escape");
    return;
  }
  if (PopupEventsManager::Instance()->IsActive()) {
    doing_ = "reading";
    hands_.letGo();
    if (frames_ % (2 * glance) == 0) hands_.tap(Hands::Deed::Use);
    return;
  }
  if (WindowLayer::isDialogOpen() && hands_.haveMouse()) {  // such as a painting being viewed
    doing_ = "closing a window";
    hands_.letGo();
    if (frames_ % (20 * glance) == 0) hands_.tapKey("Escape");
    return;
  }
  if (!place_ || place_ != run) {
    place_ = run;
    arrivedAt_ = now();
    engagedUntil_ = pathUntil_ = 0;
    left_.clear();
  }
  look();
  if (style.isCareful) drink();
  const bool isInAHurry = now() > arrivedAt_ + patience && !engine::findByTag("Stairs").empty() &&
                          !DungeonNetworkManager::isDescentForbidden();
  const bool isBarred = !foes_.empty() && foes_[0].distance < 1;
  if (isInAHurry && !isBarred) {
    hands_.letGo();
    goDown();
  } else if (!fight()) {
    hands_.hold(Deed::Attack, false);
    hands_.hold(Deed::Power, false);
    hands_.hold(Deed::Special, false);
    chargingSince_ = -1;
    if (openBag() || visitTrader() || drinkFromWell()) return;
    if (!fetchLoot() && !rest() && !plunder() && !runErrand() && !hunt() && !openDoor() &&
        !solveRiddle())
      goDown();
  }
}

void Player::look() {
  here_ = hero_->object().position();
  traps_.look(here_);
  foes_.clear();
  for (const Ref<Mob>& mob : engine::findAll<Mob>()) {
    if (!mob->alive || mob->faction == hero_->faction) continue;
    const Vec2 at = mob->object().position();
    if (!sees(here_, at)) continue;
    const float bodies = (mob->coll ? mob->coll->radius() : 0.28f) + 0.3f;
    foes_.push_back({mob, at, distance(here_, at) - bodies});
  }
  std::ranges::sort(foes_, {}, &Foe::distance);
}

// Uses one healing item at a time, and waits before the next.
void Player::drink() {
  if (now() < nextDrink_ || hero_->HP > hero_->HP_max() * 0.4f) return;
  for (int slot = 0; slot < int(hero_->usables.size()); ++slot) {
    const Ref<SO_ItemUsable> item = hero_->usables[std::size_t(slot)];
    if (!item || !item->effect) continue;
    const BuffTypes kind = item->effect->buffType;
    if (kind != BuffTypes::HP_add && kind != BuffTypes::HP_reg) continue;
    hands_.tapSlot(slot);
    ++potions_;
    nextDrink_ = now() + 3;
    return;
  }
}

// --- Fights ---

// Whether he has enough stamina. Without it, he must release the button before attacking again.
bool Player::hasBreath() const { return hero_->ST > 5; }

// Once a fight has started, he follows the enemy even around corners.
bool Player::fight() {
  const bool isEngaged = now() < engagedUntil_;
  if (foes_.empty() || foes_[0].distance > (isEngaged ? 8 : 5)) {
    if (!isEngaged || distance(here_, lastFoe_) < 1) return false;
    walkTo(lastFoe_, "following");
    return true;
  }
  const Foe& foe = foes_[0];
  if (style.hasTactics && !isEngaged && hero_->charClass == CharacterClasses::ARCHER)
    hands_.tap(Deed::Special);
  if (foe.distance < 5) engagedUntil_ = now() + 2;
  lastFoe_ = foe.at;
  doing_ = "fighting " + foe.mob->object().name;
  hands_.hold(Deed::Run, false);  // heroes who run cannot aim
  hands_.aim(here_, foe.at);
  noteHarm(foe);
  if (!style.hasTactics)
    holdAttack(foe);
  else if (isCaster(*hero_))
    castSpells(foe);
  else if (hero_->charClass == CharacterClasses::ARCHER)
    shoot(foe);
  else if (hero_->charClass == CharacterClasses::HUNTER)
    shootAndStab(foe);
  else
    fightHandToHand(foe);
  return true;
}

void Player::noteHarm(const Foe& foe) {
  if (aimedAt_ != foe.mob || foe.mob->HP < health_) harmedSince_ = now();
  aimedAt_ = foe.mob;
  health_ = foe.mob->HP;
}

// The distance from which he shoots. If nothing hits for a long time, something is in the way.
float Player::range(const Foe& foe) { return now() < harmedSince_ + 12 ? 3.8f : 1; }

void Player::holdAttack(const Foe& foe) {
  const float reach = fightsFromAfar(*hero_) ? range(foe) : swordReach;
  // The last press may have hit a button of the screen in front of the enemy.
  const bool pressesAgain = now() > harmedSince_ + 5 && int(now()) % 4 == 0;
  hands_.hold(Deed::Attack, foe.distance < reach + 0.3f && hasBreath() && !pressesAgain);
  if (foe.distance < reach) return stand();
  walkTo(foe.at, "closing in");
}

// Warriors charge heavy blows at a distance and step in with them. Weak enemies get light blows.
void Player::fightHandToHand(const Foe& foe) {
  constexpr float charge = 0.65f;
  const bool inReach = foe.distance < swordReach;
  const bool isCharging = chargingSince_ >= 0;
  const bool isReady = isCharging && now() > chargingSince_ + charge;
  const bool isWorthIt =
      hero_->charClass == CharacterClasses::WARRIOR && foe.mob->HP > 9 && hero_->ST > 8;

  if (isReady && inReach) {
    hands_.hold(Deed::Power, false);
    chargingSince_ = -1;
  } else if (!isCharging && isWorthIt && foe.distance < 4) {
    hands_.hold(Deed::Power, true);
    chargingSince_ = now();
  }
  hands_.hold(Deed::Attack, chargingSince_ < 0 && inReach && hasBreath());
  if (chargingSince_ >= 0 && !isReady && foe.distance < 1.2f) return backOff();
  if (inReach) return stand();
  walkTo(foe.at, "closing in");
}

// Shoots from afar, and keeps away from monsters that fight at close range.
void Player::shoot(const Foe& foe) {
  constexpr float charge = 0.7f;
  const bool isCharging = chargingSince_ >= 0;
  if (isCharging && now() > chargingSince_ + charge) {
    hands_.hold(Deed::Power, false);
    chargingSince_ = -1;
  } else if (!isCharging && hero_->ST > 14 && foe.distance > 3) {
    hands_.hold(Deed::Power, true);
    chargingSince_ = now();
  }
  hands_.hold(Deed::Attack, chargingSince_ < 0 && hasBreath());
  const float farthest = range(foe);
  if (foe.distance < std::min(farthest, 2.5f) && hasNoticedSomebody(*foe.mob)) return backOff();
  if (foe.distance > farthest) return walkTo(foe.at, "closing in");
  stand();
}

// Hunters charge the crossbow for approaching enemies, and use the blade at close range.
void Player::shootAndStab(const Foe& foe) {
  constexpr float longest = 2;  // in case a menu or a hit prevents the shot
  const int segments = hero_->get<PlayerController>()->characterSkillHolder_Str.chargeCounter;
  const bool isCharging = chargingSince_ >= 0, isWound = segments < 0;
  const bool mayWind = hero_->ST > 8 && range(foe) > 1;
  if (isCharging && (isWound || now() > chargingSince_ + longest)) {
    hands_.hold(Deed::Power, false);
    chargingSince_ = -1;
  } else if (!isCharging && mayWind && foe.distance > 2.5f) {
    hands_.hold(Deed::Power, true);
    chargingSince_ = now();
  }
  const bool inReach = foe.distance < swordReach;
  hands_.hold(Deed::Attack, chargingSince_ < 0 && inReach && hasBreath());
  if (chargingSince_ >= 0 && foe.distance < 2.5f && hasNoticedSomebody(*foe.mob)) return backOff();
  if (inReach || (chargingSince_ >= 0 && foe.distance < 3.8f)) return stand();
  walkTo(foe.at, "closing in");
}

// Necromancers summon their dead first. Wizards save their shield for emergencies.
void Player::castSpells(const Foe& foe) {
  const Controller& caster = *hero_->ctrl;
  const bool raisesDead = hero_->charClass == CharacterClasses::NECROM;
  const bool wouldFeedIt =
      foe.mob->get<AIController>()->HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::DEAD_EATER);
  const bool wantsHelp = raisesDead && caster.SpawnedMobs.size() < 2 && !wouldFeedIt;
  const bool wantsPower =
      raisesDead ? !hero_->tempSpawner && !wouldFeedIt : hero_->HP < hero_->HP_max() * 0.5f;
  if (now() > nextSpell_ && hero_->ST > 14 && (wantsHelp || wantsPower)) {
    hands_.hold(Deed::Attack, false);
    hands_.tap(wantsHelp ? Deed::Special : Deed::Power);
    nextSpell_ = now() + 1;
  } else {
    hands_.hold(Deed::Attack, now() > nextSpell_ - 0.6 && hasBreath());
  }
  const float farthest = range(foe);
  if (foe.distance < std::min(farthest, 2.5f) && hasNoticedSomebody(*foe.mob)) return backOff();
  if (foe.distance > farthest) return walkTo(foe.at, "closing in");
  stand();
}

// Returns the direction with the most space, away from all enemies nearby.
Vec2 Player::escapeDirection() const {
  Vec2 best;
  float most = -engine::infinity;
  for (int i = 0; i < 8; ++i) {
    const Vec2 way = Vec2::fromAngle(float(i) * 45);
    float room = 0;
    while (room < 3 && PathGrid::Instance->isClear(here_, here_ + way * (room + 0.5f)))
      room += 0.5f;
    float worth = std::min(room, 2.f);
    for (const Foe& foe : foes_)
      if (foe.distance < 4)
        worth += std::min(distance(here_ + way * std::min(room, 1.5f), foe.at), 4.f);
    if (room < 0.5f || worth <= most) continue;
    most = worth;
    best = way;
  }
  return best;
}

void Player::backOff() { walkAlong(escapeDirection()); }

// --- Wind-ups, checked in every frame ---

void Player::watchWindUps() {
  std::erase_if(warnings_, [](const auto& warning) {
    const Ref<Mob>& mob = warning.first;
    return !mob || !mob->alive || !mob->get<WindUp>()->isWindingUp();
  });
  for (const Foe& foe : foes_)
    if (foe.mob && foe.mob->get<WindUp>()->isWindingUp() && !warnings_.contains(foe.mob))
      warnings_[foe.mob] = {now() + style.reaction, ++windUps_ % style.mindsEvery != 0};
  for (auto& [mob, warning] : warnings_)
    if (now() >= warning.answerAt && now() >= rollUntil_ && isTimeToAnswer(*mob) &&
        !warning.isAnswered) {
      const bool mustAnswer = isInDanger(*mob);
      // If the danger area is visible, he could still walk into it.
      warning.isAnswered = mustAnswer || !mob->get<WindUp>()->showsArea();
      if (mustAnswer) answer(*mob);
    }
}

bool Player::isInDanger(const Mob& foe) {
  look();
  // Stepping back again and again from a long spear would never lead to its owner.
  if (aimedAt_ == &foe && now() < engagedUntil_ && now() > harmedSince_ + 60) return false;
  const WindUp& windUp = *foe.get<WindUp>();
  return windUp.showsArea()
             ? distance(here_, windUp.area().centre) < windUp.area().radius + 0.5f
             : drawsBow(foe) || distance(here_, Vec2(foe.object().position())) < 2.1f;
}

// Blocks ordinary blows with the shield, unless he is attacking himself. Otherwise, he rolls: away
// from blows, and aside from shots.
void Player::answer(const Mob& foe) {
  const WindUp& windUp = *foe.get<WindUp>();
  const Vec2 at = foe.object().position();
  const bool shoots = drawsBow(foe);
  hands_.hold(Deed::Run, false);
  hands_.hold(Deed::Attack, false);
  const bool isSwinging =
      chargingSince_ >= 0 || hero_->get<engine::Animator>()->state().starts_with("Attack");
  if (hero_->charClass == CharacterClasses::WARRIOR && hero_->ST > 6 && !isSwinging &&
      !windUp.showsArea()) {
    hands_.aim(here_, at);
    hands_.hold(Deed::Special, true);
    blockUntil_ = now() + (shoots ? 0.9 : 0.35);
    return;
  }
  const Vec2 aside = (at - here_).unit().turned(90);
  const bool isFree = PathGrid::Instance->isClear(here_, here_ + aside);
  hands_.walk(!shoots ? escapeDirection() : isFree ? aside : -aside);
  roll();
}

void Player::roll() {
  hands_.endTaps();
  rollUntil_ = now() + 0.3;
  rollFrame_ = frames_ + 1;  // by then, he is moving
}

// Returns whether dodging needs all of his attention.
bool Player::dodge() {
  // Rolls don't end while a menu pauses the game.
  const bool isPlaying =
      hero_ && hero_->alive && place_ && PathGrid::Instance && engine::time::scale() > 0;
  if (style.mindsEvery == 0 || !isPlaying) return false;
  watchWindUps();
  if (blockUntil_ > 0 && now() >= blockUntil_) {
    hands_.hold(Deed::Special, false);
    blockUntil_ = 0;
  }
  if (blockUntil_ == 0 && now() >= rollUntil_ && !rollFlamesOut()) return stepOut();
  doing_ = "dodging";
  if (frames_ == rollFrame_) hands_.tap(Deed::Roll);
  if (frames_ == rollFrame_ + glance) hands_.endTaps();
  look();
  return true;
}

// --- Between fights ---

// Near stairs, gates and portals, the use button would take him away.
static bool wouldLeaveByUseKey(int seat) {
  const auto offered = PlayerInputManager::Instance->offers.at(std::size_t(seat)).thing();
  return offered &&
         (engine::is<UO_Stairs>(offered->_IUO) || engine::is<UO_Move_to_Location>(offered->_IUO) ||
          engine::is<UO_RandomTeleport>(offered->_IUO));
}

// Once he has decided to get an item, he does, however far the way is.
bool Player::fetchLoot() {
  if (!isWorthFetching(wanted_)) {
    wanted_ = {};
    float shortest = 12;
    for (const Ref<ItemDrop>& drop : engine::findAll<ItemDrop>()) {
      const Vec2 at = drop->object().position();
      const float apart = distance(here_, at);
      if (apart >= shortest || !isWorthFetching(drop) || wayLength(here_, at) > 20) continue;
      shortest = apart;
      wanted_ = drop;
    }
    wantedSince_ = now();
  }
  if (!wanted_) return false;
  const Vec2 at = wanted_->object().position();
  if (traps_.guards(at)) left_.insert(wanted_);
  if (distance(here_, at) < 0.6f && hero_->IsInventoryHasPlace() && !wouldLeaveByUseKey(seat_))
    hands_.tap(Deed::Use);
  // He stands on the item, but it stays, so the bag must be full.
  if (distance(here_, at) < 0.3f) wantedSince_ = std::min(wantedSince_, now() - 18.5);
  if (now() > wantedSince_ + 20) left_.insert(wanted_);  // impossible to get
  walkTo(at, "fetching loot");
  return true;
}

bool Player::isWorthFetching(const Ref<ItemDrop>& drop) const {
  return drop && drop->object().isActiveInHierarchy() && !drop->isPlayerDrop &&
         !left_.contains(drop) && PathGrid::Instance->connected(here_, drop->object().position());
}

// Waits until his stamina has recovered.
bool Player::rest() {
  isResting_ = style.isCareful && hero_->ST < hero_->ST_max() * (isResting_ ? 0.9f : 0.4f);
  if (!isResting_) return false;
  doing_ = "resting";
  stand();
  return true;
}

// Follows the chosen monster until another one is clearly closer.
bool Player::hunt() {
  Ref<Mob> nearest;
  float shortest = engine::infinity;
  if (quarry_ && quarry_->alive)
    if (const float length = wayLength(here_, quarry_->object().position()); length > 0) {
      nearest = quarry_;
      shortest = std::max(length - 3, 0.1f);
    }
  for (const Ref<Mob>& mob : engine::findAll<Mob>()) {
    if (!mob->alive || mob->faction == hero_->faction) continue;
    const Vec2 at = mob->object().position();
    if (distance(here_, at) >= shortest) continue;
    const float length = wayLength(here_, at);
    if (length >= shortest || length == 0) continue;
    shortest = length;
    nearest = mob;
  }
  quarry_ = nearest;
  if (!nearest) return false;
  walkTo(nearest->object().position(), "hunting");
  return true;
}

// Lairs are left through the gate by which he came.
static Ref<engine::SceneObject> nextExit() {
  const auto stairs = engine::findByTag("Stairs");
  if (!stairs.empty()) return stairs[0];
  const auto gate = engine::findFirst<UO_Move_to_Location>();
  return gate && gate->_returnToDungeon ? Ref(&gate->object()) : nullptr;
}

bool Player::goDown() {
  const auto way = nextExit();
  if (!way) {
    doing_ = "finding no way on";
    return false;
  }
  const Vec2 at = way->position();
  if (!PathGrid::Instance->connected(here_, at) && openDoor()) return true;
  if (distance(here_, at) < 1) {
    hands_.tap(Deed::Use);
    if (now() > arrivedAt_ + patience + 30) arrivedAt_ = now();  // a captain guards the stairs
  }
  walkTo(at, "going down");
  return true;
}

// --- Walking ---

void Player::walkTo(Vec2 goal, const char* purpose) {
  doing_ = purpose;
  if (now() > pathUntil_ || distance(goal, goal_) > 0.5f) {
    path_ = PathGrid::Instance->find(here_, goal);
    goal_ = goal;
    pathUntil_ = now() + 1;
  }
  while (path_.size() > 1 &&
         (distance(here_, path_[0]) < 0.25f || PathGrid::Instance->isClear(here_, path_[1])))
    path_.erase(path_.begin());
  isRunning_ = (foes_.empty() || foes_[0].distance > 5) &&
               hero_->ST > hero_->ST_max() * (isRunning_ ? 0.5f : 0.9f);
  hands_.hold(Deed::Run, isRunning_);
  // Paths end in the middle of a cell, so the last step goes straight to the goal.
  const bool hasArrived =
      path_.empty() ||
      (path_.size() == 1 && distance(here_, goal) < distance(path_[0], goal) + 0.1f);
  const Vec2 way = (hasArrived ? goal : path_[0]) - here_;
  if (!clearWay(way)) walkAlong(way);
}

void Player::walkAlong(Vec2 direction) {
  if (distance(here_, lastPlace_) > 0.2f) {
    lastPlace_ = here_;
    movedAt_ = now();
  }
  if (now() > movedAt_ + 1) {  // walks around an obstacle
    movedAt_ = now();
    wriggleUntil_ = now() + 0.4;
  }
  if (now() < wriggleUntil_) direction = direction.turned(frames_ / 60 % 2 ? 80 : -80);
  direction = traps_.steer(direction);
  if (direction == Vec2{}) movedAt_ = now();
  hands_.walk(direction);
}

// Players who ignore warnings also ignore traps under their feet.
void Player::stand() { hands_.walk(style.mindsEvery == 0 ? Vec2{} : traps_.escape()); }
