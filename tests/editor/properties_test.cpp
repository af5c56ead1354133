// The properties windows of placed objects, used by mouse and keyboard.
#include <set>

#include "engine/assets/resources.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/zone_ids.h"
#include "game/editor/pickers/catalog_picker.h"
#include "game/editor/properties/creature_window.h"
#include "game/editor/properties/object_window.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/placed_settings.h"
#include "game/scenario/model/queries.h"
#include "game/scenario/runtime/zone.h"
#include "tests/editor/tile_author.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

// Each test starts on a map without walls and mostly takes the steps of a user: place() draws a
// thing, doubleClick() opens its window, and type(), choose() and use() find a row by the words of
// its label. Results are read from the components of the placed things or from saved(), the map as
// text, which also reveals changes that no single check asks about.
class Properties : public TileAuthor {
 protected:
  Properties() { makeMapWithoutWalls(); }

  // Returns the last child of the parent, so it relies on new things being added at the end; the
  // result is null if the parent has no children. The tab "creatures" looks in CreaturesParent,
  // any other tab in ObjectsParent. An empty heading keeps the kind chosen before, so a second
  // thing from the same list is placed with "".
  Ref<SceneObject> place(const std::string& tab, const std::string& heading,
                         const std::string& entry, Vec2 cell) {
    hands.use(tab + "Tab");
    if (!heading.empty()) {
      hands.use(tab + "Kind");
      hands.use("Item " + heading);
    }
    const auto offered = Visitor::find(entry);
    // The list can be longer than its view, so the entry is scrolled into sight before it is
    // clicked.
    offered->getInParents<engine::ScrollView>()->show(*offered->get<engine::RectTransform>());
    hands.use(entry);
    drawAt(cell);
    tap("Q");
    const auto parent = tab == "creatures" ? manager().CreaturesParent : manager().ObjectsParent;
    return parent->childCount() ? parent->child(parent->childCount() - 1) : nullptr;
  }
  // Both clicks hit the same point without a pause here, and the half second after them gives the
  // window time to appear.
  void doubleClick(Vec2 cell) {
    hands.point(onScreen(cell));
    hands.point(onScreen(cell));
    game.run(0.5);
  }
  // Uses the control with this name in the row with this label.
  void use(const std::string& label, const std::string& control) {
    // The object must also be named "label", or the same words elsewhere in a window could be
    // taken for a row. A row without the wanted control is passed over and the search goes on, so
    // rows may share a label: "Level" is used both with a "combo" and with a "value".
    for (const auto& text : engine::findAll<engine::Label>())
      if (text->text() == label && text->object().name == "label") {
        for (const auto& rect : text->object().parent()->getAllInChildren<engine::RectTransform>())
          if (rect->object().name == control) return hands.point(rect->onScreen().centre());
      }
    // FAIL returns from this helper only, so the test goes on with the step left undone and may
    // report further failures that follow from this one.
    FAIL() << "no row " << label << " with a " << control;
  }
  // Ctrl+A selects the old text, so the new one replaces it instead of being added to it. No
  // Return is pressed: the field is still being typed in when this returns, and several tests
  // depend on that.
  void type(const std::string& label, const std::string& text) {
    use(label, "value");
    tapWithCtrl("A");
    hands.type(text);
  }
  // The option is found by typing its text into the opened combo box and confirming with Return,
  // so the text must lead to the wanted option. The short run lets the form react before the next
  // step.
  void choose(const std::string& label, const std::string& option) {
    use(label, "combo");
    hands.type(option);
    hands.press("Return");
    game.run(0.2);
  }
  void pick(const std::string& item) {  // from the open window with pictures
    // Icons are compared by their caption, which can differ from the item's name in the data:
    // "Barbute" is picked here, but the loot entry is called "barbute".
    for (const auto& icon : engine::findAll<CatalogIconButton>())
      if (icon->object().getInChildren<engine::Label>()->text() == item)
        return hands.point(icon->get<engine::RectTransform>()->onScreen().centre());
    FAIL() << item << " is not offered";
  }
};

}  // namespace

// The health, the switch and the loot entry are changed during one visit to the window. They count
// as one step, so a single Ctrl+Z must bring back the exact text of the map from before and a
// single Ctrl+Y all three changes.
TEST_F(Properties, ofAChestAreItsHealthAndItsLoot) {
  const auto chest = place("objects", "1: CONTAINERS", "Chest1", {20, 22});
  const std::string placed = saved();
  doubleClick({20, 22});
  type("Container HP", "77");
  use("Manual guaranteed loot", "toggle");  // must neither lose the typed number nor the click
  const auto container = chest->get<Container>();
  const auto loot = chest->get<EditorProperties_Container>();
  // The window is still open here, so the number must reach the container as soon as the click on
  // the toggle ends the typing, not only on closing.
  EXPECT_EQ(container->hp, 77);
  ASSERT_TRUE(loot->useGuaranteedLootOverride);
  hands.use("objectProperties/add");
  pick("Barbute");
  ASSERT_EQ(loot->guaranteedLootEntries.size(), 1u);
  // The entry was added to the editor's settings of the chest; the container itself must have
  // received it too.
  EXPECT_EQ(container->guaranteedLootEntries.at(0).itemName, "barbute");
  hands.use("objectProperties/Btn_Close");
  EXPECT_FALSE(Visitor::find("objectProperties"));

  const std::string changed = saved();
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), placed);
  tapWithCtrl("Y");
  EXPECT_EQ(saved(), changed);
}

// The number is still being typed when the game quits: there was no Return, no click elsewhere and
// no closing of the window. Quitting itself has to take it over before the backup is written, or
// the file would hold the old health.
TEST_F(Properties, areSavedWhenTheGameIsQuitWhileTheyAreTyped) {
  const auto chest = place("objects", "1: CONTAINERS", "Chest1", {20, 22});
  doubleClick({20, 22});
  type("Container HP", "77");
  system().quitting();
  EXPECT_NE(
      engine::files::read("Quarrydeep Data/CustomMaps/_backup1.qdm")->find("\"containerHp\": 77"),
      std::string::npos);
}

// One window edits three selected creatures. A value they don't share is shown as "---" and must
// stay as it is for each of them until the user enters something, while an entered value goes to
// all three.
TEST_F(Properties, ofSeveralCreaturesAreSetForAll) {
  std::vector<Ref<EditorProperties_Creature>> rats;
  for (const float x : {18.f, 20.f, 22.f})
    rats.push_back(place("creatures", "", "Rat", {x, 22})->get<EditorProperties_Creature>());
  // These settings are written directly to make the rats differ: one has another faction and
  // group, another a fixed level. The text in placed is taken afterwards, so undoing must restore
  // these differences as well.
  rats[0]->faction = c::Factions::Demons;
  rats[0]->scenarioCreatureGroupKey = "guards";
  rats[1]->levelingType = EditorProperties_Creature::LevelingTypes::Fixed;
  const std::string placed = saved();
  // The rectangle encloses the rats at x 18, 20 and 22, and the double click on the middle one
  // must open the window for the whole selection.
  drag({16, 20}, {24, 24});
  doubleClick({20, 22});
  const auto window = system().CreaturePreferences;
  EXPECT_EQ(window->_lbl_WindowTitle->text(), "CREATURES PROPERTIES [x3]");
  EXPECT_EQ(window->_lbl_CreatureNamePreview->text(), "Rat");
  EXPECT_EQ(window->dd_faction->caption->text(), "---");
  // The rats have different ways of levelling, so the fields of neither way may be shown.
  EXPECT_FALSE(window->go_lvls[0]->isActive() || window->go_lvls[1]->isActive());
  use("Group for events", "value");  // opening the field changes nothing
  // Clicking elsewhere ends the editing of the group field. The groups differ, "guards" for one
  // rat and none for the others, so writing the shown text back would make them equal and lose the
  // group.
  hands.point({900, 60});            // outside the rows
  EXPECT_EQ(saved(), placed);

  choose("Faction", "Madness");
  choose("Level", "Random, from");
  // Choosing a way of levelling must fill in a usable number at once. Both ways start at 1 here,
  // before anything is typed.
  EXPECT_EQ(rats[0]->level_variable_random_1, 1);
  choose("Level", "Fixed");
  EXPECT_EQ(rats[0]->level_variable_fixed, 1) << "its usual level, not none";
  type("Level", "7");
  choose("Rank", "upper");
  choose("Affix", "ghostly");
  // The affix "ghostly" belongs to the rank "upper", so changing the rank to "elite" has to clear
  // it.
  choose("Rank", "elite");
  EXPECT_EQ(rats[0]->customUpper, MobUppers::normal) << "it would bring the rank back";
  choose("Rank", "upper");
  choose("Affix", "HERO_CAPTAIN");
  type("Group for events", "pack");
  hands.use("creatureProperties/Btn_Close");
  for (const auto& rat : rats) {
    EXPECT_EQ(rat->faction, c::Factions::Madness);
    EXPECT_EQ(rat->level_variable_fixed, 7);
    EXPECT_EQ(rat->customUpper, MobUppers::HERO_CAPTAIN);
    EXPECT_EQ(rat->scenarioCreatureGroupKey, "pack");
  }
  // All the choices since the window was opened, for three creatures, are undone by one step.
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), placed);

  // The group is set behind the window's back, so the map's data doesn't know it yet. Opening the
  // scenario must bring the data up to date, or the events couldn't offer the group.
  rats[0]->scenarioCreatureGroupKey = "unsaved";
  hands.use("scenario");
  // This asks the map's data and not the placed creatures, so it shows whether a change has
  // arrived there.
  const auto isOffered = [](const char* group) {
    return QD_ScenarioCreatureGroupQueries::CollectProducerGroupKeys(map()).contains(group);
  };
  EXPECT_TRUE(isOffered("unsaved"));
  system().ShowProperties(rats[1]);
  // The field is left neither by Return nor by closing the window, yet the new group has to be in
  // the map's data at once.
  type("Group for events", "late");
  EXPECT_TRUE(isOffered("late")) << "the events stand open";
}

// A link between teleports is made from one side and must hold in both directions. A door stores
// the name of its key instead of a reference to an object.
TEST_F(Properties, linkTeleportsAndDoors) {
  const auto ladder = place("objects", "4: INTERACTIVEOBJECTS", "Teleport_Ladder_Down", {18, 22});
  const auto other = place("objects", "", "Teleport_Ladder_Down", {22, 22});
  const auto door = place("objects", "", "DoorIron_Locked", {20, 25});
  doubleClick({18, 22});
  hands.use("Properties_SelectGO/open");
  // The picture of the target must be that of its own kind of object, here the ladder.
  EXPECT_EQ(Visitor::find("link_target/preview")->get<engine::Image>()->picture,
            engine::resources::find<engine::Picture>("art/object_Teleport_Ladder_Down"));
  hands.use("objectsList/link_target");
  EXPECT_EQ(ladder->get<UO_ManualTeleport>()->targetTeleport, other->get<UO_ManualTeleport>());
  EXPECT_EQ(other->get<UO_ManualTeleport>()->targetTeleport, ladder->get<UO_ManualTeleport>());
  hands.use("objectProperties/Btn_Close");
  doubleClick({20, 25});
  hands.use("Properties_SelectGO/open");
  hands.use("objectsList/link_target");
  // The list for a door offers keys, and its first entry must be the first of ItemsKey.
  const std::string key = manager().ItemsKey.at(0)->Name;
  EXPECT_EQ(door->get<UO_Door>()->keyID, key);

  // Loading creates the placed objects anew, so the links have to be restored from the file. The
  // references from above belong to the old objects, which is why the teleports and the door are
  // searched for again.
  const std::string path = std::string(InEditor_System::Path_MapsFolder) + "/links.qdm";
  engine::files::write(path, InEditor_System::PrepareMapBytesToSave());
  ASSERT_TRUE(system().LoadFile_Function(path));
  game.run(0.2);
  const auto exits = engine::findAll<UO_ManualTeleport>();
  ASSERT_EQ(exits.size(), 2u);
  // Each exit must lead to the other one; comparing both directions also catches an exit that
  // leads to itself.
  EXPECT_EQ(exits[0]->targetTeleport, exits[1]);
  EXPECT_EQ(exits[1]->targetTeleport, exits[0]);
  EXPECT_EQ(engine::findFirst<UO_Door>()->keyID, key);
}

// Links inside a copied group must point to the copies. Two linked ladders, a chest and its owner
// are copied twice, once by Ctrl+C with Ctrl+V and once by Ctrl+D, which makes three groups.
TEST_F(Properties, leadFromCopiesToCopies) {
  const auto ladder = place("objects", "4: INTERACTIVEOBJECTS", "Teleport_Ladder_Down", {18, 22});
  const auto other = place("objects", "", "Teleport_Ladder_Down", {22, 22});
  const auto chest = place("objects", "1: CONTAINERS", "Chest1", {18, 25});
  hands.use("creaturesTab");
  // The trader is in the list of NPCs, so the dropdown has to be switched before place() can find
  // its entry.
  manager().dd_Creatures->value(int(InEditor_Manager::CreaturesTabs::NPCs));
  const auto trader = place("creatures", "", "_Trader", {22, 25});
  ladder->get<UO_ManualTeleport>()->targetTeleport = other->get<UO_ManualTeleport>();
  other->get<UO_ManualTeleport>()->targetTeleport = ladder->get<UO_ManualTeleport>();
  chest->get<Container>()->Master = trader->get<NPC>();

  drag({16, 20}, {24, 27});
  ASSERT_EQ(manager().SelectedObjects.size(), 4u);
  tapWithCtrl("C");
  tapWithCtrl("V");
  tapWithCtrl("D");
  const auto ladders = engine::findAll<UO_ManualTeleport>();
  EXPECT_EQ(ladders.size(), 6u);
  // Going to the target and back must end at the start. If a copy led to an original, the way back
  // would end at the other original and the comparison would fail.
  for (const auto& one : ladders) EXPECT_EQ(one->targetTeleport->targetTeleport, one);
  // The set counts different owners: three chests that share the first trader would give 1 instead
  // of 3.
  std::set<const NPC*> owners;
  for (const auto& one : engine::findAll<Container>()) owners.insert(one->Master.get());
  EXPECT_EQ(owners.size(), 3u);
}

TEST_F(Properties, giveEachZoneAnIdOfItsOwn) {
  // The zone is fetched anew by its place among the children at each call, so no reference is kept
  // across undoing and deleting.
  const auto zone = [](int place) {
    return manager().ObjectsParent->child(place)->get<QD_ScenarioZone>();
  };
  const auto call = [&](Vec2 cell, const std::string& id) {
    doubleClick(cell);
    type("Zone ID", id);
    hands.use("objectProperties/Btn_Close");
  };
  place("objects", "0: SYSTEM", "ScenarioZone", {18, 22});
  place("objects", "", "ScenarioZone", {22, 22});
  // Both zones ask for the same id. The first gets "arena", the second must get "arena_1", and the
  // copy made below "arena_2".
  call({18, 22}, "arena");
  call({22, 22}, "arena");
  EXPECT_EQ(zone(1)->GetZoneId(), "arena_1");
  drawAt({18, 22});
  tapWithCtrl("D");
  EXPECT_EQ(zone(2)->GetZoneId(), "arena_2");
  tapWithCtrl("Z");
  game.run(0.5);
  drawAt({18, 22});
  tap("Delete");
  call({22, 22}, "arena");
  // The second zone is still found at place 1, so a deleted zone is expected to keep its place
  // among the children. A search for taken ids therefore has to skip deleted ones.
  EXPECT_EQ(zone(1)->GetZoneId(), "arena") << "a deleted one leaves its id to others";
  tap("Delete");  // it is still selected
  // The copy was undone and both other zones are deleted, so no id of a zone may be left, although
  // objects may still hang below the parent.
  EXPECT_FALSE(QD_MapEditorZoneIds::HasRealZones(QD_MapEditorZoneIds::CollectSpawnZoneIds()));
}

// Everything in the scenario and the rules that refers to a zone's id must follow its changes.
TEST_F(Properties, takeTheUsesOfAZoneAlong) {
  place("objects", "0: SYSTEM", "ScenarioZone", {20, 22});
  const auto call = [&](const std::string& id) {
    doubleClick({20, 22});
    type("Zone ID", id);
    hands.use("objectProperties/Btn_Close");
  };
  call("gate");
  // The parameter points to a member, so one function can put "gate" into whichever field of a
  // condition is to be tested.
  const auto condition = [](auto QD_ConditionData::*zone) {
    const auto made = std::make_shared<QD_ConditionData>();
    made->type = QD_ConditionData::ConditionTypes::VariableCompare;
    made->variableId = "place";
    (*made).*zone = "gate";
    return made;
  };
  // The text "gate" is the same for each variable; only the type tells whether it means a zone or
  // is just a word.
  const auto variable = [](const char* id, QD_ScenarioVariable::ValueTypes type) {
    return std::make_shared<QD_ScenarioVariable>(
        QD_ScenarioVariable{.id = id, .valueType = type, .defaultValue = "gate"});
  };
  const auto event = std::make_shared<QD_TriggerData>();
  event->eventData.type = QD_EventData::EventTypes::OnEnterZone;
  event->eventData.stringParam = "gate";
  event->localVariables = {variable("place", QD_ScenarioVariable::ValueTypes::CustomZone)};
  // The first condition names the zone in a field of its own. In the others compareValue is a
  // zone's id only because of the variable it is compared with: "place", which has the type
  // CustomZone, and "event_enteredZoneId".
  event->conditions = {condition(&QD_ConditionData::creatureCountZoneId),
                       condition(&QD_ConditionData::compareValue),
                       condition(&QD_ConditionData::compareValue)};
  event->conditions[2]->variableId = "event_enteredZoneId";
  const auto node = std::make_shared<QD_ActionNode>();
  const auto action = node->leafAction = std::make_shared<QD_ActionData>();
  action->type = QD_ActionData::ActionTypes::SpawnCreature;
  action->variableId = "place";
  // The field value is in this list because the action works on the variable "place", which makes
  // its value a zone's id too.
  for (auto zone :
       {&QD_ActionData::spawnCustomZoneId, &QD_ActionData::spawnRotationLookAtCustomZoneId,
        &QD_ActionData::editCreatureZoneId, &QD_ActionData::variableOpCreatureCountZoneId,
        &QD_ActionData::value})
    (*action).*zone = "gate";
  action->spawnBehaviors = {std::make_shared<QD_SpawnBehaviorData>()};
  action->spawnBehaviors[0]->zoneId = "gate";
  const auto choice = std::make_shared<QD_ActionNode>();
  choice->kind = QD_ActionNodeKind::Switch;
  // The constant of a case is a zone's id because the switch looks at the variable "place".
  choice->switchVariableId = "place";
  choice->switchCases = {std::make_shared<QD_SwitchCaseBlock>()};
  choice->switchCases[0]->matchConstant = "gate";
  event->actionFlowRoots = {node, choice};
  map().scenarioData.triggers = {event};
  map().scenarioData.MapSettings().rulesSettings.respawnCustomZoneId = "gate";

  const std::string before = saved();
  call("bridge");
  // The quotes are part of the search, so it finds the id as a whole string anywhere in the map.
  // One forgotten use is enough to fail.
  EXPECT_EQ(saved().find("\"gate\""), std::string::npos);
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), before);
  tapWithCtrl("Y");
  EXPECT_EQ(saved().find("\"gate\""), std::string::npos);

  // Another zone gets a deleted one's id. Undoing that must restore everything.
  const std::string crossed = saved();
  place("objects", "", "ScenarioZone", {26, 22});
  drawAt({20, 22});
  tap("Delete");
  doubleClick({26, 22});
  type("Zone ID", "bridge");
  hands.use("objectProperties/Btn_Close");
  // Three steps are taken back: the new id, the deletion and the placing. The scenario still says
  // "bridge" and means the first zone, so undoing the second zone's id must not rename these uses
  // along with it.
  for (int i = 0; i < 3; ++i) tapWithCtrl("Z");
  EXPECT_EQ(saved(), crossed);

  map().scenarioData.variables = {variable("word", QD_ScenarioVariable::ValueTypes::String)};
  // The zone first has to be called "gate" again, like the word in the variable. Only then can the
  // next change show that a variable of type String is left alone.
  call("gate");
  call("bridge");
  EXPECT_EQ(map().scenarioData.variables[0]->defaultValue, "gate") << "it is only a word";
}

// Owners get angry when their property is taken.
TEST_F(Properties, giveAChestAnOwnerAndItemsACount) {
  place("objects", "1: CONTAINERS", "Chest1", {18, 22});
  doubleClick({18, 22});
  EXPECT_FALSE(Visitor::find("Properties_SelectGO"));  // no creature could be the owner
  hands.use("objectProperties/Btn_Close");
  hands.use("creaturesTab");
  manager().dd_Creatures->value(int(InEditor_Manager::CreaturesTabs::NPCs));
  place("creatures", "", "_Trader", {22, 22});
  doubleClick({18, 22});
  hands.use("Properties_SelectGO/open");
  hands.use("objectsList/link_target");
  hands.use("objectProperties/Btn_Close");
  // The chest is searched for at each call, so the answer is that of the present state after
  // undoing and redoing.
  const auto owner = [] { return engine::findFirst<Container>()->Master; };
  EXPECT_TRUE(owner());
  tapWithCtrl("Z");
  EXPECT_FALSE(owner());
  // The owner is needed again below, where the test play must know him.
  tapWithCtrl("Y");

  place("items", "5: CONSUMABLES", "healthPotion", {20, 25});
  doubleClick({20, 25});
  type("Count", "7");
  hands.use("objectProperties/Btn_Close");
  hands.use("test");
  game.run(4);
  const auto chest = engine::findFirst<Container>();
  // The test play has replaced the editor by now, so the chest and the dropped item found here
  // were made from the map. This shows that owner and count get through, not only that the editor
  // holds them.
  ASSERT_TRUE(chest && !InEditor_System::exists());
  EXPECT_TRUE(chest->Master);
  EXPECT_EQ(engine::as<SO_ItemUsable>(engine::findFirst<ItemDrop>()->item)->count, 7);
}

// Two ways of leaving a field are tried: opening another object, which uses the same window again,
// and opening a creature, which has a window of its own. The text must go to the thing it was
// typed for.
TEST_F(Properties, keepWhatIsTypedWhenAnotherThingIsOpened) {
  const auto one = place("objects", "1: CONTAINERS", "Barrel", {18, 22});
  const auto other = place("objects", "", "Chest1", {22, 22});
  place("creatures", "", "Rat", {18, 25});
  const std::string name = other->name;
  doubleClick({18, 22});
  type("Label", "the barrel");
  doubleClick({22, 22});
  EXPECT_EQ(one->name, "the barrel");
  EXPECT_EQ(other->name, name);
  type("Container HP", "55");
  doubleClick({18, 25});
  EXPECT_EQ(other->get<Container>()->hp, 55);
  EXPECT_NE(one->get<Container>()->hp, 55);
}

// The list of items adds to the container it was opened for, so it has to close when the window
// turns to another one.
TEST_F(Properties, closeTheListOfItemsWhenAnotherThingIsOpened) {
  place("objects", "1: CONTAINERS", "Barrel", {18, 22});
  const auto other = place("objects", "", "Chest1", {22, 22});
  doubleClick({18, 22});
  use("Manual guaranteed loot", "toggle");
  hands.use("objectProperties/add");
  EXPECT_TRUE(engine::findFirst<CatalogIconButton>());
  system().ShowProperties(other);  // a double click on it, beside the list
  EXPECT_FALSE(engine::findFirst<CatalogIconButton>()) << "it would fill the barrel";
}

TEST_F(Properties, canBeChangedByTouch) {
  const auto chest = place("objects", "1: CONTAINERS", "Chest1", {20, 22});
  doubleClick({20, 22});
  // The window was opened with the mouse; from here on a finger does the rest.
  hands = Visitor(Visitor::With::Touch);
  use("Manual guaranteed loot", "toggle");
  const auto loot = chest->get<EditorProperties_Container>();
  game.run(0.2);
  hands.use("objectProperties/add");
  pick("Barbute");
  game.run(0.2);
  ASSERT_EQ(loot->guaranteedLootEntries.size(), 1u);
  hands.use("objectProperties/Btn_Close");
  EXPECT_FALSE(Visitor::find("objectProperties"));
}

// Values typed in the editor must arrive in the test play, with wrong ones corrected: a damage of
// "-3" becomes 0, and "2,5" with a comma is read as 2.5.
TEST_F(Properties, areFeltInTestPlay) {
  place("objects", "0: SYSTEM", "_SYSTEM__PLAYER_SPAWN_POSITION", {15, 15});
  place("objects", "3: TRAPS", "TrapSpikes", {20, 22});
  doubleClick({20, 22});
  type("Damage", "-3");
  type("Animation speed", "999999999");  // a typing error must not stop the game
  // The game runs for a moment with the huge speed in force before it is replaced, or the mistake
  // would have no chance to do harm.
  game.run(0.1);
  type("Animation speed", "2,5");
  hands.use("objectProperties/Btn_Close");
  place("objects", "1: CONTAINERS", "Barrel", {20, 25});
  doubleClick({20, 25});
  type("Container HP", "77");
  type("Label", "the barrel");
  hands.use("objectProperties/Button1");
  hands.use("objectProperties/Btn_Close");
  hands.use("test");
  game.run(4);
  const auto barrel = engine::findFirst<Container>();
  ASSERT_TRUE(barrel && !InEditor_System::exists());
  EXPECT_EQ(barrel->hp, 77);
  EXPECT_EQ(barrel->object().name, "the barrel");
  EXPECT_EQ(engine::findFirst<TrapSpikesTrigger>()->damage, 0);
  EXPECT_EQ(engine::findFirst<TrapSpikesTrigger>()->customSpeed, 2.5f);
}

// Maps only save the positions of decorations.
TEST_F(Properties, areNotOfferedForDecorations) {
  hands.use("objectsTab");
  manager().dd_Objects->value(int(InEditor_Manager::ObjectTabs::Decorations));
  place("objects", "", "Tombstone", {20, 22});
  // Decorations are kept below PrefabsParent. Without this check and the one for the selection, a
  // missing window could just mean that nothing was placed or hit.
  ASSERT_GT(manager().PrefabsParent->childCount(), 0);
  doubleClick({20, 22});
  EXPECT_EQ(manager().SelectedObjects.size(), 1u);
  EXPECT_FALSE(Visitor::find("objectProperties"));
}

// Opening the properties of everything on the game's own maps must not change them.
TEST_F(Properties, areNotChangedByLooking) {
  for (const char* name : {"DrownedChapel", "GrubnaksRing", "AstronomersHouse", "TollHouse",
                           "CuratorsHall", "FloodedWell"}) {
    const std::string path = std::string(InEditor_System::Path_MapsFolder) + "/" + name + ".qdm";
    // The game's own maps are resources, but loading needs a path, so each is first written to the
    // folder of maps.
    engine::files::write(
        path, engine::resources::find<engine::TextAsset>(std::string("Maps/") + name)->text);
    ASSERT_TRUE(system().LoadFile_Function(path));
    game.run(0.5);
    // The comparison starts from what the editor saves right after loading and not from the file,
    // whose text may differ without any window being opened.
    const std::string before = saved();
    for (SceneObject* thing : manager().ObjectsParent->children()) {
      system().ShowProperties(Ref<SceneObject>(thing));
      game.frame();
    }
    // Until here each window was left by turning to the next thing. Closing is the other way of
    // leaving, so it is tried with the last one.
    system().Window_ObjectPreferences->Btn_Close();
    for (const auto* one : manager().CreaturesParent->children()) {
      system().ShowProperties(one->get<EditorProperties_Creature>());
      game.frame();
    }
    system().CreaturePreferences->Btn_Close();
    EXPECT_EQ(saved(), before) << name;
  }
}
