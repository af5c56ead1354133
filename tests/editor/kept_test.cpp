// Whatever is placed on a map must stay the same when it is saved, copied or played.
#include <cmath>
#include <iterator>
#include <map>
#include <set>
#include <utility>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/dropdown.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/drawing/markers.h"
#include "game/editor/drawing/object_commands.h"
#include "game/editor/properties/edit_step.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/maps/lists/prefabs.h"
#include "game/maps/placed/colours.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/trap_values.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/runtime/zone.h"
#include "tests/editor/tile_author.h"
#include "tests/start.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Things = std::vector<Ref<SceneObject>>;
using Tint = QD_ObjectSpriteColorEditorUtility;
using Glow = QD_ObjectLightColorEditorUtility;
using Harm = QD_TrapDamageEditorUtility;
using Motion = QD_TrapAnimationEditorUtility;

namespace {

// Given to getInChildren, so that containers on switched-off children are found too.
constexpr auto inactive = SceneObject::Inactive::Include;

// Fills a map without walls from the palettes and lists what stands on it, for the test below to
// describe.
class KeptMap : public TileAuthor {
 protected:
  KeptMap() { makeMapWithoutWalls(); }

  // Places everything that the palettes offer. Heroes start far away, so that they pick nothing up.
  void placeAll() {
    // The key is the tab with the entry's name. An entry shown under several kinds of one tab is
    // placed once, but the same name in two tabs is placed twice.
    std::set<std::string> known;
    for (const auto& [tab, kinds, entries] : palettes()) {
      hands.use(tab);
      for (int kind = 0; kind < std::ssize(kinds->options); ++kind) {
        kinds->value(kind);
        game.frame();
        for (int i = 0; i < entries->childCount(); ++i) {
          const auto entry = entries->child(i);
          if (entry->name == InEditor_SpawnPosition::RandomSpawnPrefabName ||
              !known.insert(tab + entry->name).second)
            continue;
          const bool isStart = entry->name == InEditor_SpawnPosition::PlayerSpawnPrefabName;
          // The entry has just been inserted, so the first place is 1. Rows are 30 wide: place 29
          // is at (35, 6), place 30 at (6, 7). A start uses up a number too, though it goes to
          // (39, 39).
          const int place = int(known.size());
          entry->get<engine::Button>()->onClick();
          manager().SpawnObject(
              isStart ? Vec2{39, 39} : Vec2{float(6 + place % 30), float(6 + place / 30)}, 90);
        }
      }
    }
    tap("Q");
  }
  // Lists the active children of the four parents, except starts and the first child of
  // ItemsParent. The order matters to change(): objects and prefabs come before creatures.
  static Things placed() {
    Things all;
    for (const auto& parent : {manager().ObjectsParent, manager().PrefabsParent,
                               manager().CreaturesParent, manager().ItemsParent})
      for (int i = parent == manager().ItemsParent ? 1 : 0; i < parent->childCount(); ++i)
        if (const auto child = parent->child(i);
            child->isActive() && !child->get<InEditor_SpawnPosition>())
          all.push_back(child);
    return all;
  }
};

// Writes each value in whole tenths with a space before it, so that small errors of saving and
// loading don't count: 1.26 becomes " 13".
std::string rounded(std::initializer_list<float> values) {
  std::string text;
  for (const float value : values) text += " " + std::to_string(std::lround(value * 10));
  return text;
}

std::string textOf(engine::Colour colour) {
  return rounded({colour.r, colour.g, colour.b, colour.a});
}

// Names the other end of a link by its saved path. A pointer would be useless here, because the
// descriptions are compared across loading, where the objects are different ones. Whatever is
// linked must have a SavingObject.
template <class Part>
std::string nameOf(const Ref<Part>& linked) {
  return linked ? linked->template get<SavingObject>()->path : "nobody";
}

// Leaves out the position, because creatures move.
std::string natureOfCreature(const Creature& creature) {
  // The editor's settings win if the creature has them, otherwise its own values count. That way,
  // a level set in the editor can be compared with the level that the creature really has in play.
  const auto settings = creature.get<EditorProperties_Creature>();
  const int level = settings ? settings->level_variable_fixed : creature.lvl;
  const auto side = settings ? settings->faction : creature.faction;
  return "size" + rounded({creature.object().localScale().x}) + " level " + std::to_string(level) +
         " side " + std::to_string(int(side));
}

// Describes what a thing refers to: an exit its target, a door its key, a container its master.
// Only a container on the object itself counts here, while natureOf also looks for one in the
// children.
std::string linksOf(const SceneObject& thing) {
  std::string text;
  if (const auto exit = thing.get<UO_ManualTeleport>())
    text += " leads to " + nameOf(exit->targetTeleport);
  if (const auto door = thing.get<UO_Door>())
    text += " key " + door->keyID;
  else if (const auto container = thing.get<Container>())
    text += " of " + nameOf(container->Master);
  return text;
}

// Describes an object in the same way in the editor and in play.
std::string natureOf(const Ref<SceneObject>& thing, Vec2 moved = {}) {
  // Creatures end here, so neither their place nor their angle is compared.
  if (const auto creature = thing->get<Creature>()) return natureOfCreature(*creature);
  // Taking `moved` away gives a shifted copy the same text as its original: a copy at (7, 8),
  // moved by (1, 1), reads "at 60 70" like the original at (6, 7).
  const Vec2 at = Vec2(thing->position()) - moved, size = thing->localScale();
  std::string text = "at" + rounded({at.x, at.y}) + " turned" + rounded({thing->angle()}) +
                     " size" + rounded({size.x, size.y}) + linksOf(*thing);
  if (const auto container = thing->getInChildren<Container>(inactive))
    text += " health" + rounded({float(container->hp)}) + " holds " +
            std::to_string(container->guaranteedLootEntries.size());
  if (Harm::HasEditableTrapDamage(thing))
    text += " harm" + rounded({Harm::ReadValues(thing).damage});
  if (Motion::HasAnyEditableTrapMotion(thing)) {
    const auto motion = Motion::ReadValues(thing);
    text += " speed" + rounded({motion.playbackSpeed, motion.rotationSpeed});
  }
  if (Tint::HasEditableSpriteRenderers(thing))
    text += " tint" + textOf(Tint::ReadValues(thing).color);
  if (Glow::HasEditableLightColor(thing)) text += " light" + textOf(Glow::ReadValues(thing).color);
  // An item that isn't an SO_ItemUsable has no count and is written as 1.
  if (const auto drop = thing->get<ItemDrop>(); drop && drop->item) {
    const auto stack = engine::as<SO_ItemUsable>(drop->item);
    text += " item " + drop->item->Name + " " + std::to_string(stack ? stack->count : 1);
  }
  return text;
}

using Natures = std::map<std::string, std::string>;

// Creatures are found again by their id, everything else by its name. Of two things with the same
// key, the later one stays.
Natures naturesOf(const Things& things) {
  Natures all;
  for (const auto& thing : things) {
    const auto creature = thing->get<QD_ScenarioMapCreatureIdentity>();
    all[creature ? creature->scenarioMapCreatureId : thing->name] = natureOf(thing);
  }
  return all;
}

// Looks only for what was drawn. Things that exist only in `now` are ignored, which matters in
// play, where the whole scene is searched. A missing thing is reported as "gone".
void expectSame(const Natures& drawn, const Natures& now, const char* where) {
  for (const auto& [name, nature] : drawn) {
    const auto found = now.find(name);
    EXPECT_EQ(found == now.end() ? "gone" : found->second, nature) << name << ", " << where;
  }
}

// The type must be Fixed for the 7 to be the creature's level in play, where natureOfCreature
// reads the level of the creature itself.
void changeCreature(EditorProperties_Creature& settings) {
  settings.levelingType = EditorProperties_Creature::LevelingTypes::Fixed;
  settings.level_variable_fixed = 7;
  settings.faction = c::Factions::Madness;
  settings.UpdateColor({1, 0.5f, 0.5f, 1});
  settings.scenarioCreatureGroupKey = "kept";
}

void changeContainer(const Ref<SceneObject>& thing, const Ref<Container>& container) {
  using Loot = QD_ContainerGuaranteedLootUtility;
  // The loot is entered in the editor's properties first and then carried over to the container,
  // because natureOf counts the entries of the container. Syncing before the entries are set would
  // leave them out. Afterwards the text says " health 770 holds 1".
  const auto loot = Loot::EnsureEditorProperties(thing, container);
  loot->useGuaranteedLootOverride = true;
  loot->guaranteedLootEntries = {{"bread", 1, 3, -1}};
  Loot::SyncEditorToContainer(container, loot);
  container->hp = 77;
}

void changeLooks(const Ref<SceneObject>& thing) {
  if (Tint::HasEditableSpriteRenderers(thing)) Tint::ApplyColor(thing, {0.8f, 0.6f, 0.4f, 1});
  if (Glow::HasEditableLightColor(thing)) Glow::ApplyColor(thing, {0.2f, 0.4f, 1, 0.8f});
  if (const auto zone = thing->get<QD_ScenarioZone>()) zone->SetZoneColor({1, 0, 0, 0.5f});
}

// Each value is applied only where the trap has it. A trap with both motions then reads " speed 5
// 0".
void changeTrap(const Ref<SceneObject>& thing) {
  if (Harm::HasEditableTrapDamage(thing)) Harm::ApplyValues(thing, 12, c::DamageTypes::Electricity);
  if (Motion::HasEditableTrapAnimationSpeed(thing)) Motion::ApplyPlaybackSpeed(thing, 0.5f);
  if (Motion::HasEditableTrapRotationSpeed(thing)) Motion::ApplyRotationSpeed(thing, 0);
}

// Changes everything that can be changed in the properties windows.
void change(const Things& things) {
  // The last NPC becomes the master of all containers. It is looked up before the main loop,
  // because containers come before creatures in the list.
  Ref<NPC> somebody;
  for (const auto& thing : things)
    if (const auto npc = thing->get<NPC>()) somebody = npc;
  Ref<UO_ManualTeleport> lastExit;
  for (const auto& thing : things) {
    // Creatures keep their names and skip the rest, which is for objects and items.
    if (const auto settings = thing->get<EditorProperties_Creature>()) {
      changeCreature(*settings);
      continue;
    }
    // The test relies on this form of the name when it takes out the exceptions before playing.
    thing->name = "My " + thing->templateName();
    changeLooks(thing);
    changeTrap(thing);
    if (const auto container = thing->getInChildren<Container>(inactive))
      changeContainer(thing, container);
    // Links the exits in a chain: of three exits A, B and C, A leads to nobody, B to A and C to B.
    // So both an empty link and real ones are saved.
    if (const auto exit = thing->get<UO_ManualTeleport>())
      exit->targetTeleport = std::exchange(lastExit, exit);
    else if (const auto door = thing->get<UO_Door>())
      door->keyID = "keyGold";
    else if (const auto container = thing->get<Container>())
      container->Master = somebody;
    if (const auto zone = thing->get<QD_NotMovementZone>())
      zone->SetObstacleMode(QD_NotMovementObstacleMode::FullObstacle);
    if (const auto drop = thing->get<ItemDrop>())
      if (const auto stack = engine::as<SO_ItemUsable>(drop->item)) stack->count = 3;
  }
}

}  // namespace

// Takes one crowded map through every way in which it could lose something: undoing, redoing,
// saving, opening, duplicating and playing. `usual` describes the map before the changes and
// `drawn` after them. Each later state is compared with one of the two.
TEST_F(KeptMap, comesBackAsItWasDrawn) {
  placeAll();
  const Things things = placed();
  // Guards against palettes that offer too little, which would let all the comparisons below pass
  // without proving much.
  EXPECT_GT(things.size(), 500u);
  // Must be checked before the changes, which scale everything by 1.5.
  for (const auto& thing : things) EXPECT_FALSE(isResized(*thing)) << thing->name;
  const Natures usual = naturesOf(things);
  for (const auto& thing : things)  // as the properties window does when it opens
    if (const auto container = thing->getInChildren<Container>(inactive))
      QD_ContainerGuaranteedLootUtility::EnsureEditorProperties(thing, container);
  // The visit encloses all changes of properties, so that they make one step in the history. It
  // has to see the things before they change, or undoing couldn't bring back the old values.
  PropertiesVisit visit;
  visit.show(things);
  change(things);
  visit.changed();
  visit.end();
  // The second step. The command is made before the things are scaled and turned, and gets its
  // data afterwards, so it knows both states.
  auto resized = std::make_unique<Command_UpdateTransform>(things);
  for (const auto& thing : things) {
    thing->localScale(thing->localScale() * 1.5f);
    thing->angle(30);
  }
  resized->SetTransformsData(Command_UpdateTransform::OperationTypes::Scale);
  manager().Command_Push(std::move(resized));
  const Natures drawn = naturesOf(things);
  const std::string text = saved();

  // Two steps were made, the visit and the transformation, so two undos must lead back to `usual`
  // and two redos to the same saved text.
  for (int i = 0; i < 2; ++i) manager().Command_Undo();
  expectSame(usual, naturesOf(things), "undone");
  for (int i = 0; i < 2; ++i) manager().Command_Redo();
  EXPECT_TRUE(saved() == text) << "done again";

  ASSERT_TRUE(system().SaveMap("Kept"));
  ASSERT_TRUE(system().LoadFile_Function(system().currentMapPath()));
  // Gathered anew, because the old list belongs to the map as it was before loading.
  const Things originals = placed();
  expectSame(drawn, naturesOf(originals), "opened again");
  EXPECT_TRUE(saved() == text) << "opened again";

  manager().SelectOnly(originals);
  manager().Command_Duplicate();
  // Copies are matched by description, not by name. Multisets keep equal descriptions apart: if
  // two things are alike and only one was copied, one is reported as lost. They are also sorted,
  // as set_difference requires.
  std::multiset<std::string> wanted, made;
  for (const auto& one : originals) wanted.insert(natureOf(one));
  // Duplicating selects the copies and places them one unit further in both directions, which is
  // taken off here.
  for (const auto& [copy, marker] : manager().SelectedObjects) made.insert(natureOf(copy, {1, 1}));
  std::vector<std::string> lost;
  std::ranges::set_difference(wanted, made, std::back_inserter(lost));
  for (const auto& one : lost) ADD_FAILURE() << one << " was not copied";
  // Removes the copies, so that the map is played as it was drawn.
  manager().Command_Undo();

  hands.use("test");
  ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
  // The scene is there before the hero is, so wait up to 100 frames for him.
  for (int i = 0; i < 100 && !GameManager::localHero(); ++i) game.frame();
  Things there;
  // The editor's parents don't help in play, so everything with a SavingObject is taken, wherever
  // it is.
  for (const auto& saving : engine::findAll<SavingObject>()) there.push_back(&saving->object());
  Natures played = drawn;
  // These differ in play for the reasons given and are not compared. Each must be erased exactly
  // once, so an exception whose name no longer matches fails here instead of going unnoticed.
  for (const char* hasItsOwnWay : {"CampPot", "Furnace",  // cannot be broken
                                   "KitchenPot",          // has its embers beside it
                                   "RandomTeleport",      // disappears if it is the only one
                                   "RiddleCrystal",       // its riddle sets the light
                                   "TraderChest",         // belongs to the trader
                                   "WallHoleSpawner"})    // never turned
    EXPECT_EQ(played.erase(std::string("My ") + hasItsOwnWay), 1u) << hasItsOwnWay;
  expectSame(played, naturesOf(there), "in play");
}
