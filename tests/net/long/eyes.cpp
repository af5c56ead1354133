/*
 * Writes down what one player's game shows, frame by frame, and compares two such records.
 * Eyes::look() must be called once per frame; it samples the scene, and told() turns the collected
 * sights and places into text that can be sent to the other game. differences() reads both texts
 * back through Report and lists what differs by more than chance. SharedShow repeats a turn until
 * its differences vanish or prove lasting, and end() raises the lasting ones as an error.
 */
#include "tests/net/long/eyes.h"

#include <fmt/format.h>

#include <cmath>
#include <cstdlib>
#include <regex>
#include <set>
#include <sstream>
#include <stdexcept>

#include "engine/animation/animator.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/render/particles.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"
#include "game/monsters/wound_bar.h"
#include "game/ui/hud/arrow_to_target.h"
#include "tests/party.h"

using engine::SceneObject;
using engine::Vec2;

// Prefers the name that the entity shares over the name of the template, so that the same thing is
// called the same in both games. Only the part after the last slash is kept.
std::string sharedNameOf(const SceneObject& object) {
  const auto entity = object.get<engine::net::Entity>();
  const std::string name =
      entity && !entity->sharedName.empty() ? entity->sharedName : object.templateName();
  return name.substr(name.rfind('/') + 1);
}

namespace {

constexpr int step = 2;  // frames between two looks
// Places are noted less often than looks. distanceTo() also uses this as the greatest gap that it
// bridges.
constexpr int placesStep = 15;

// Returns what a component looks like, or an empty text if it cannot be compared. Pictures are
// compared by name only, because only the owner's game knows the state behind them.
std::string lookOf(const engine::Component& part, const std::string& root) {
  // The special kinds are tested before the general Renderer at the end, which knows no more than
  // the name of a type. Things that are nearly transparent, or particles of which none are alive,
  // count as unseen.
  if (!part.isActiveAndEnabled()) return {};
  if (const auto* sprite = dynamic_cast<const engine::Sprite*>(&part))
    return sprite->picture && sprite->colour.a > 0.1f ? sprite->picture->name : "";
  if (const auto* particles = dynamic_cast<const engine::Particles*>(&part))
    return const_cast<engine::Particles*>(particles)->alive().empty()
               ? ""
               : "particles " + sharedNameOf(part.object());
  if (const auto* line = dynamic_cast<const engine::Line*>(&part))
    return line->points.size() > 1 && line->colourStart.a > 0.1f ? "a line" : "";
  if (const auto* warning = dynamic_cast<const WindUp*>(&part))
    return warning->showsArea()     ? root + "'s warning on the ground"
           : warning->isWindingUp() ? root + " winds up"
                                    : "";
  if (const auto* animator = dynamic_cast<const engine::Animator*>(&part))
    return animator->graph ? root + " in state " + animator->state() : "";
  // Must come before the test for Renderer, so that these two are left out and not reported by
  // type.
  if (dynamic_cast<const WoundBar*>(&part) || dynamic_cast<const engine::Trail*>(&part)) return {};
  if (dynamic_cast<const engine::Renderer*>(&part))
    return std::string(engine::Type::find(typeid(part))->name);
  // What is left is compared only if it is a solid obstacle. It is named after the nearest entity
  // above it, or after its own object if there is none.
  const auto* collider = dynamic_cast<const engine::Collider*>(&part);
  if (!collider || collider->isTrigger()) return {};
  const auto entity = part.object().getInParents<engine::net::Entity>();
  return (entity ? sharedNameOf(entity->object()) : part.object().name) + " in the way";
}

bool shows(const SceneObject& object) {
  // An inactive object hides its children too. The root's name can stay empty here, as it only
  // matters whether there is any look at all.
  if (!object.isActive()) return false;
  return std::ranges::any_of(object.components(),
                             [](const auto* part) { return !lookOf(*part, "").empty(); }) ||
         std::ranges::any_of(object.children(), [](const auto* child) { return shows(*child); });
}

}  // namespace

Eyes::Eyes(bool isAll, bool seesHeroes) : seesHeroes_(seesHeroes) {
  // Unless everything is wanted, what is visible at this moment is remembered as furniture, and
  // look() passes over it.
  if (!isAll)
    for (SceneObject* root : engine::scenes::active()->roots())
      if (shows(*root)) furniture_.emplace_back(root);
}

void Eyes::look() {
  ++frame_;
  // One entry per frame, also for those without a look, because feelBlow() uses frame numbers as
  // indices.
  threats_.push_back(false);
  // Stands before the early return below, since some of these frames are odd: frame 15 would
  // otherwise be skipped.
  if (frame_ % placesStep == 0)
    for (const auto& monster : engine::findAll<Mob>())
      if (const auto entity = monster->get<engine::net::Entity>(); entity && entity->isAttached())
        places_ += fmt::format("@{} {} {:.1f} {:.1f} {}\n", entity->id(), frame_,
                               monster->object().position().x, monster->object().position().y,
                               monster->object().templateName());
  if (frame_ % step != 0) return;
  // Starts with the furniture that still exists. It also keeps an object from being counted twice
  // when it is both a root and found as a monster or hero.
  std::set<const SceneObject*> seen;
  for (const auto& one : furniture_)
    if (one) seen.insert(&*one);
  const auto see = [&](const SceneObject& root) {
    if (root.isActive() && seen.insert(&root).second && root.name != "run" &&
        !root.get<UIArrowToTarget>() && !root.get<ItemDrop>())
      note(root, sharedNameOf(root));
  };
  for (const SceneObject* root : engine::scenes::active()->roots()) see(*root);
  for (const auto& companion : engine::findAll<Mob>())  // some stay when the scene changes
    if (!companion->object().parent()) see(companion->object());
  if (seesHeroes_)
    for (const auto& hero : engine::findAll<Character>()) see(hero->object());
}

// Passes the root's name down unchanged, so a part deep inside a creature is still reported under
// the creature's name.
void Eyes::note(const SceneObject& object, const std::string& root) {
  for (const auto* part : object.components()) {
    const std::string look = lookOf(*part, root);
    if (look.empty()) continue;
    if (threatens(*part, look)) threats_.back() = true;
    // Each part that is seen adds the 2 frames between looks, so number counts as well as time:
    // two rats idle for 30 looks make 120 frames.
    Sight& sight = sights_[look];
    if (!sight.frames) sight.first = frame_;
    sight.frames += step;
  }
  for (const auto* child : object.children())
    if (child->isActive()) note(*child, root);
}

// Tells whether a sight could warn the player of a blow. Heroes' own parts don't count. Wind-ups,
// projectiles and monsters in unusual states count at any distance, but traps, flames and
// particles only within 6 of the local hero.
bool Eyes::threatens(const engine::Component& part, const std::string& look) const {
  const SceneObject& object = part.object();
  if (object.getInParents<Character>()) return false;
  if (dynamic_cast<const WindUp*>(&part) || object.getInParents<ArrowController>()) return true;
  if (dynamic_cast<const engine::Animator*>(&part))
    return !look.ends_with(" Idle") && !look.ends_with(" Walk") && !look.ends_with(" Asleep");
  const Vec2 here = GameManager::localHero()->object().position();
  return distance(Vec2(object.position()), here) < 6 &&
         (object.getInParents<TrapObject>() ||
          object.getInChildren<TrapObject>(SceneObject::Inactive::Include) ||
          object.getInParents<TrapArrow>() || object.getInParents<TrapEnableDisable>() ||
          look == "engine::Flame" || look.starts_with("particles"));
}

void Eyes::feelBlow() {
  constexpr int soonest = 3, latest = 60;  // frames before the hit
  // Looks for a warning that came early enough to react to. At frame 100 it goes through entries
  // 40 to 96; anything later is too late to help, and if nothing is found, the blow itself is
  // entered as a sight.
  for (int i = std::max(0, frame_ - latest); i < frame_ - soonest; ++i)
    if (threats_[std::size_t(i)]) return;
  Sight& blow = sights_["a blow out of nowhere"];
  if (!blow.frames) blow.first = frame_;
  blow.frames += 100;  // so that a single one counts as a difference
}

std::string Eyes::told() const {
  // Places come as "@id frame x y name", sights as "first frames what". The description goes last
  // because it may contain spaces.
  std::string all = places_;
  for (const auto& [what, sight] : sights_)
    all += fmt::format("{} {} {}\n", sight.first, sight.frames, what);
  return all;
}

// --- Comparing ---

struct Report {
  std::map<std::string, Sight> sights;
  struct Place {
    int frame;
    Vec2 at;
  };
  std::map<std::string, std::vector<Place>> ways;  // by number and name

  explicit Report(const std::string& told) {
    std::istringstream lines(told);
    for (std::string line; std::getline(lines, line);) {
      std::istringstream words(line);
      if (line[0] == '@') {
        std::string id, name;
        Place place{};
        words >> id >> place.frame >> place.at.x >> place.at.y >> name;
        ways[id + " " + name].push_back(place);
      } else {
        Sight sight;
        std::string what;
        // Skips the space after the numbers, which getline() would otherwise make part of the
        // name.
        words >> sight.first >> sight.frames >> std::ws;
        std::getline(words, what);
        sights[what] = sight;
      }
    }
  }

  // Something that was not seen gives a Sight with 0 frames, which can be compared like any other.
  Sight of(const std::string& what) const {
    const auto found = sights.find(what);
    return found == sights.end() ? Sight() : found->second;
  }

  // The distance to the creature's path at about that time; 0 if it was not there.
  float distanceTo(const std::string& who, const Place& place) const {
    const auto way = ways.find(who);
    if (way == ways.end()) return 0;
    float least = 0;
    Place before = way->second[0];
    for (const Place& one : way->second) {
      // After a gap of more than 15 frames the creature's way in between is unknown, so the piece
      // starts at the new place and no line is drawn across.
      const Vec2 from = one.frame - before.frame > placesStep ? one.at : before.at;
      before = one;
      if (std::abs(one.frame - place.frame) > placesStep) continue;
      for (float part = 0; part <= 1; part += 0.125f) {  // it may have moved fast between two looks
        // 0 means that nothing was found to compare with, so a perfect match is raised to 0.01 to
        // stay distinct from it.
        const float apart = std::max(distance(lerp(from, one.at, part), place.at), 0.01f);
        least = least == 0 ? apart : std::min(least, apart);
      }
    }
    return least;
  }
};

Differences differences(const std::string& host, const std::string& guest) {
  const Report his(host), theirs(guest);
  Differences all;
  // Names from both reports, so that a sight missing from one of them is also compared.
  std::set<std::string> names;
  for (const Report* report : {&his, &theirs})
    for (const auto& [what, sight] : report->sights) names.insert(what);
  const auto told = [](const Sight& sight) {
    return sight.frames ? fmt::format("{:.1f} s from {:.1f} s on", sight.frames * eyesFrame,
                                      sight.first * eyesFrame)
                        : "never";
  };
  for (const std::string& what : names) {
    constexpr int least = 12;  // frames; smaller differences are random
    const Sight a = his.of(what), b = theirs.of(what);
    const int more = std::max(a.frames, b.frames), less = std::min(a.frames, b.frames);
    // In the other game, creatures don't show short stops.
    const bool isPace = what.ends_with("in state Idle") || what.ends_with("in state Walk");
    // Both the gap in frames and the ratio must be large. 100 frames against 50 are reported, but
    // 100 against 70 are not, nor are 10 against 0. For standing and walking, 100 against 50 still
    // passes.
    if (more - less >= least && less <= (isPace ? 0.3 : 0.6) * more)
      all[what] = "host " + told(a) + ", guest " + told(b);
  }
  // Only the guest's places are held against the host's paths. emplace() keeps the first finding
  // for a name, so creatures of one kind give one line.
  for (const auto& [who, way] : theirs.ways)
    for (const Report::Place& place : way)
      if (const float apart = his.distanceTo(who, place); apart > 1.5f)
        all.emplace(who.substr(who.find(' ') + 1) + "'s place",
                    fmt::format("{:.1f} cells apart at {:.1f} s", apart, place.frame * eyesFrame));
  return all;
}

// --- Repeating and exceptions ---

namespace {

// These hold for each show, in addition to the exceptions that it brings along.
constexpr Exception always[] = {
    {"", "debris_|decal_puddle", "what lies about is drawn by lot"},
    {"", "particles (Blood|\\w*Chips|SlimeDrops|PumpkinPulp|bones|WallSparks)",
     "splashes are drawn by lot"},
    {"", "particles (embers|tongues|flakes|splinters|bubbles|drops)",
     "by what a blow hurts is known only where it is reckoned"},
    {"", "particles (PickUp|StealStamina)", "what a hero gains is shown to his player"},
};

}  // namespace

bool SharedShow::isWanted(const std::string& name) {
  const char* only = std::getenv("ONLY");
  // The pattern may fit any part of the name; without ONLY, all turns are wanted.
  return !only || std::regex_search(name, std::regex(only));
}

bool SharedShow::mayDiffer(const std::string& turn, const std::string& what) const {
  const auto fits = [&](const Exception& one) {
    return std::regex_search(turn, std::regex(one.turn)) &&
           std::regex_search(what, std::regex(one.what));
  };
  return std::ranges::any_of(always, fits) || std::ranges::any_of(exceptions_, fits);
}

// Keeps only differences that turn up in each try. If the first finds A and B and the second B and
// C, only B is left, and a third without B ends the matter. What survives 12 tries is a fault.
void SharedShow::repeat(const std::string& name, const std::function<Differences(int)>& turn) {
  Differences wrong;
  for (int tries = 0; tries < 12; ++tries) {
    Differences found = turn(tries);
    std::erase_if(found, [&](const auto& one) {
      return mayDiffer(name, one.first) || (tries > 0 && !wrong.contains(one.first));
    });
    wrong = std::move(found);
    if (wrong.empty()) return;
  }
  // Faults are collected and not thrown at once, so the remaining turns are still played; end()
  // must be called to report them.
  for (const auto& [what, how] : wrong) faults_ += name + ": " + what + ": " + how + "\n";
}

void SharedShow::end() const {
  // The host speaks for both, so the same list is not raised twice.
  if (partner_.number == 0 && !faults_.empty())
    throw std::runtime_error("host and guest see different things:\n" + faults_);
}

void SharedShow::clear() {
  static const std::set<std::string> lasting{"DungeonManager", "PlayerInfo", "Puddle"};
  // Heroes and the lasting things stay, as the next turn needs them. What the partner owns is left
  // to his own call.
  for (const auto& entity : engine::net::entities())
    if (entity && entity->isOwner() && !entity->object().get<Character>() &&
        !lasting.contains(entity->object().templateName()))
      engine::net::destroy(&entity->object());
}
