// The scenario window: its events, their folders and triggers.
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/action_flow/flow_rows.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/conditions_list.h"
#include "game/editor/events/event_details.h"
#include "game/editor/events/event_row.h"
#include "game/editor/events/events_tree.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/context.h"
#include "tests/editor/tile_author.h"
#include "tests/start.h"

namespace {

class Events : public TileAuthor {
 protected:
  void open(const std::string& name) {
    openMap(name);
    openWindow();
  }
  void openWindow() { hands.use("scenario"); }
  engine::Vec2 placeOf(const std::string& title, float share = 0.5f) {
    return placeOf(*window().get<InEditor_ScenarioEventsTree>()->tv_eventsGlobalList, title, share);
  }
  static engine::Vec2 placeOf(engine::TreeView& tree, const std::string& title, float share) {
    const auto* node = tree.root().find([&](const auto& row) { return row.name == title; });
    const auto row = node ? tree.rowOf(*node) : nullptr;
    EXPECT_TRUE(row) << title << " has no row";
    if (!row) return {};
    const engine::Rect rect = row->get<engine::RectTransform>()->onScreen();
    return {rect.centre().x, rect.y + rect.height * share};
  }
  void select(const std::string& title) {
    hands.point(placeOf(title));
    game.run(0.1);
  }
  void drop(const std::string& title, const std::string& onto, float share = 0.5f) {
    hands.drag(placeOf(title), placeOf(onto, share));
    game.run(0.1);
  }
  void write(const std::string& field, const std::string& text) {
    hands.use(field);
    hands.type(text);
  }
  void choose(const std::string& combo, const std::string& option) {
    hands.use(combo);
    hands.type(option);
    hands.press("Return");
  }
  static InEditor_UI_ScenarioWindow& window() { return *system().Window_Scenario; }
  static QD_ScenarioData& scenario() { return map().scenarioData; }
  static QD_CustomMenuButtonData& addButton(QD_TriggerData& event) {
    const auto menu =
        QD_ActionFlowTreeUi::CreateLeafForActionType(QD_ActionData::ActionTypes::ShowCustomButtons);
    const auto button = std::make_shared<QD_CustomMenuButtonData>();
    button->buttonId = "gift";
    menu->leafAction->showCustomButtonsPanelId =
        menu->leafAction->showCustomButtonsCallbackEventId = "shop";
    menu->leafAction->showCustomButtonsEntries = {button};
    event.actionFlowRoots = {menu};
    return *button;
  }
  static std::shared_ptr<QD_TriggerData> addMenuListener() {
    const auto event = std::make_shared<QD_TriggerData>();
    event->eventData = {QD_EventData::EventTypes::OnCustomMenuChoice, "shop"};
    return event;
  }
  static std::string outline(const QD_List<QD_ScenarioTreeNode>& nodes) {
    std::string text;
    for (const auto& node : nodes)
      text += node->isFolder ? node->title + "(" + outline(node->children) + ")"
                             : window().GetTriggerById(node->triggerId)->title + ",";
    return text;
  }
};

TEST_F(Events, areMadeNamedPutIntoFoldersAndDeleted) {
  makeMap();
  openWindow();
  for (const char* title : {"A", "B", "C"}) {
    hands.use("btn_createEvent");
    write("titleRow/value", title);
  }
  hands.use("btn_createFolder");  // the text being typed still belongs to C
  write("titleRow/value", "F");
  hands.press("Return");
  EXPECT_EQ(outline(scenario().eventTree), "A,B,C,F()");

  scenario().eventTree.back()->isExpanded = false;
  window().RefreshScenarioUiAfterCommand();
  drop("B", "F");
  drop("C", "A", 0.9f);
  EXPECT_EQ(outline(scenario().eventTree), "C,A,F(B,)");
  drop("C", "B");  // events cannot contain others
  EXPECT_EQ(outline(scenario().eventTree), "A,F(B,C,)");
  EXPECT_EQ(scenario().triggers[1]->title, "B");  // the order in which they are checked

  select("F");
  hands.use("btn_deleteEvent");
  hands.use("question/btn_confirm");
  EXPECT_EQ(outline(scenario().eventTree), "A,B,C,");
  select("B");
  hands.use("btn_deleteEvent");
  hands.use("question/btn_cancel");
  hands.use("btn_deleteEvent");
  hands.use("question/btn_confirm");
  EXPECT_EQ(outline(scenario().eventTree), "A,C,");
  EXPECT_EQ(window().GetSelectedTrigger()->title, "C");
}

TEST_F(Events, areNamedAsTheirAuthorSays) {
  const struct {
    std::string title, shown;
  } cases[] = {{"Отмена", "Отмена"},  // the editor translates this word on its own button
               {"Событие на мосту", "Событие на мосту"},
               {"Событие 3", "Event 3"},
               {"", "Event"}};
  makeMap();
  openWindow();
  hands.use("btn_createEvent");
  for (const auto& [title, shown] : cases) {
    scenario().triggers[0]->title = title;
    window().RefreshScenarioUiAfterCommand();
    const std::string row = title.empty() ? "Event 1" : shown;
    const auto& tree = *window().get<InEditor_ScenarioEventsTree>()->tv_eventsGlobalList;
    EXPECT_EQ(tree.rowOf(*tree.shown()[0])->title->text(), row);
    EXPECT_EQ(window().get<InEditor_ScenarioEventDetails>()->txt_selectedEventLabel->text(),
              "Editing: " + shown);
    hands.use("btn_deleteEvent");
    const auto question = Visitor::find("question")->get<InEditor_UI_ConfirmPopup>();
    EXPECT_EQ(question->txt_message->text(), "Delete the event \"" + shown + "\"?");
    hands.use("question/btn_cancel");
  }
}

// Each mistake is reported where it can be found, and nothing else is marked as wrong.
TEST_F(Events, tellWhereTheirMistakeIs) {
  using Condition = std::shared_ptr<QD_ConditionData>;
  const struct {
    const char* place;
    std::function<void(QD_TriggerData&, const Condition&)> put;
  } cases[] = {
      {"Place: condition of the event #2",
       [](auto& event, const auto& wrong) { event.conditions.push_back(wrong); }},
      {"step 1: If → condition of the If",
       [](auto& event, const auto& wrong) {
         event.actionFlowRoots = {QD_ActionFlowTreeUi::CreateIfNode()};
         event.actionFlowRoots[0]->ifConditions = {wrong};
       }},
      {"body of the loop → step 1: If → condition of the If",
       [](auto& event, const auto& wrong) {
         event.actionFlowRoots = {QD_ActionFlowTreeUi::CreateLoopCountNode(2)};
         event.actionFlowRoots[0]->loopBody = {QD_ActionFlowTreeUi::CreateIfNode()};
         event.actionFlowRoots[0]->loopBody[0]->ifConditions = {wrong};
       }},
      {"condition of the While loop",
       [](auto& event, const auto& wrong) {
         event.actionFlowRoots = {QD_ActionFlowTreeUi::CreateLoopWhileNode()};
         event.actionFlowRoots[0]->loopWhileConditions = {wrong};
       }},
      {"button \"gift\" → show condition #1",
       [](auto& event, const auto& wrong) { addButton(event).showConditions = {wrong}; }},
      {"button \"gift\" → enable condition #1",
       [](auto& event, const auto& wrong) { addButton(event).enableConditions = {wrong}; }},
  };
  makeMap();
  openWindow();
  auto& conditions = *window().get<InEditor_ScenarioConditionsList>()->lv_conditionsList;
  for (const auto& [place, put] : cases) {
    SCOPED_TRACE(place);
    const auto event = std::make_shared<QD_TriggerData>();
    const auto wrong = std::make_shared<QD_ConditionData>();
    wrong->type = QD_ConditionData::ConditionTypes::VariableCompare;
    wrong->variableId = "lost";
    event->conditions = {std::make_shared<QD_ConditionData>()};
    event->title = "The fair";
    put(*event, wrong);
    scenario().triggers = {event, addMenuListener()};
    hands.use("scenarioWindow/Btn_Close");
    openWindow();
    for (int look = 0; look < 2; ++look) {
      EXPECT_NE(window().txt_status->text().find(place), std::string::npos)
          << window().txt_status->text();
      window().SetStatus("Something else");
      select("The fair");  // which is already selected
    }
    const auto& rows = conditions.root().children();
    for (std::size_t i = 0; i < rows.size(); ++i)
      EXPECT_EQ(rows[i]->name.find("[!]") != std::string::npos, event->conditions[i] == wrong);
  }
}

TEST_F(Events, areSeenWhenTheyAreMadeDuringASearch) {
  makeMap();
  openWindow();
  const auto& tree = *window().get<InEditor_ScenarioEventsTree>()->tv_eventsGlobalList;
  std::size_t count = 0;
  for (const char* button : {"btn_createEvent", "btn_createFolder"}) {
    write("if_eventsSearch", "bridge");
    hands.use(button);
    EXPECT_EQ(tree.shown().size(), ++count) << button;
  }
}

TEST_F(Events, keepWhatWasTypedWhenAnotherIsSelected) {
  open("DrownedChapel");
  select("The bridge falls");
  write("titleRow/value", "Splash");
  select("The abbot falls");
  EXPECT_TRUE(window().GetTriggerById("bridge")->title.ends_with("Splash"));
  EXPECT_EQ(window().GetSelectedTrigger()->title, "The abbot falls");
}

TEST_F(Events, keepWhatIsBeingTypedWhenTheMapIsWritten) {
  open("DrownedChapel");
  write("titleRow/value", "Splash");
  EXPECT_NE(saved().find("Splash"), std::string::npos);
}

TEST_F(Events, areThoseOfTheMapThatIsOpen) {
  open("DrownedChapel");
  hands.use("tgl_scenarioEnabled");
  write("titleRow/value", "Splash");
  hands.use("btn_addCondition");
  write("conditionWindow/text_row/value", "777");
  openMap("TollHouse");
  EXPECT_EQ(window().Scenario_GetMap(), manager().CurrentMap);
  EXPECT_FALSE(Visitor::find("conditionWindow"));
  EXPECT_EQ(saved().find("Splash"), std::string::npos);
  EXPECT_TRUE(scenario().enabled && window().tgl_scenarioEnabled->value());
  const std::size_t before = scenario().triggers.size();
  hands.use("btn_createEvent");
  EXPECT_EQ(scenario().triggers.size(), before + 1);
}

// Titles are not in the undo history, so it doesn't show that the map has changed.
TEST_F(Events, areInTheBackupWhenAnotherMapOpens) {
  makeMap();
  openWindow();
  hands.use("btn_createEvent");
  write("titleRow/value", "Splash");
  hands.use("scenarioWindow/Btn_Close");
  makeMap();
  hands.use("question/btn_third");  // does not save it
  EXPECT_TRUE(scenario().triggers.empty());
  engine::scenes::load("EDITOR_Scene_New");  // as after a crash
  game.run(0.5);
  ASSERT_EQ(scenario().triggers.size(), 1u);
  EXPECT_EQ(scenario().triggers[0]->title, "Splash");
}

TEST_F(Events, happenInTestPlay) {
  makeMap();
  openWindow();
  hands.use("btn_createEvent");
  hands.use("btn_actionFlowAddLeaf");
  choose("flow_add/combo", "UI & Messages");
  hands.use("flow_add/Button1");
  auto& actions = *window().get<InEditor_ActionFlowPanel>()->tv_actionFlowTree;
  hands.point(placeOf(actions, actions.root().children().at(0)->name, 0.5f));
  write("window_actionEditor/text_row/value", "Welcome");
  hands.use("test");
  ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
  const auto isSaid = [] {
    return std::ranges::any_of(engine::findAll<engine::Label>(), [](const auto& label) {
      return label->text().find("Welcome") != std::string::npos;
    });
  };
  for (int i = 0; i < 50 && !isSaid(); ++i) game.run(0.1);
  EXPECT_TRUE(isSaid());
}

TEST_F(Events, haveAColour) {
  open("DrownedChapel");
  hands.use("colourRow/colour");
  hands.use("hex");
  hands.press("Backspace");
  hands.type("FF0000");
  hands.use("acceptColour");
  EXPECT_EQ(window().GetSelectedTrigger()->treeLabelColor, engine::rgb(0xFF0000));
}

TEST_F(Events, haveConditionsThatAreDraggedAndUndone) {
  makeMap();
  openWindow();
  hands.use("btn_createEvent");
  const auto values = [] {
    std::string all;
    for (const auto& condition : scenario().triggers[0]->conditions)
      all += condition->compareValue + ",";
    return all;
  };
  for (const char* value : {"1", "2"}) {
    hands.use("btn_addCondition");
    write("conditionWindow/text_row/value", value);
    hands.use("conditionWindow/Btn_Close");
  }
  EXPECT_EQ(values(), "1,2,");
  tapWithCtrl("Z");
  EXPECT_EQ(values(), "1,0,");
  tapWithCtrl("Y");
  auto& list = *window().get<InEditor_ScenarioConditionsList>()->lv_conditionsList;
  const auto& rows = list.root().children();
  hands.drag(placeOf(list, rows[1]->name, 0.5f), placeOf(list, rows[0]->name, 0.9f));
  game.run(0.1);
  EXPECT_EQ(values(), "2,1,");
}

TEST_F(Events, haveTheParameterOfTheirType) {
  open("DrownedChapel");
  struct Type {
    const char* name;
    bool isChosen, isTyped;
  };
  const std::vector<Type> types = {
      {"On Map Start", false, false},     {"On Timer Elapsed", true, false},
      {"On Unit Died", false, true},      {"On Object Destroyed", false, true},
      {"Creature Group", true, false},    {"On Variable Changed", true, false},
      {"On Enter Zone", true, false},     {"On Custom Event", false, true},
      {"Object Interacted", true, false}, {"Custom Menu", false, true},
      {"Player Respawned", false, false}};
  for (int i = 0; i < std::ssize(types); ++i) {
    const Type& type = types[std::size_t(i)];
    choose("typeRow/combo", type.name);
    EXPECT_EQ(int(window().GetSelectedTrigger()->eventData.type), i) << type.name;
    EXPECT_EQ(bool(Visitor::find("row_eventVariableParam")), type.isChosen) << type.name;
    EXPECT_EQ(bool(Visitor::find("row_eventStringParam")), type.isTyped) << type.name;
  }

  // The row for a new timer must disappear when another event is selected.
  for (int i = 0; i < 2; ++i)
    scenario().triggers.at(std::size_t(i))->eventData = {QD_EventData::EventTypes::OnTimerElapsed,
                                                         "flood"};
  window().SelectTriggerByIndex(0);
  game.run(0.4);
  choose("row_eventVariableParam/combo", "— new");
  write("row_eventStringParam/value", " wave ");  // trimmed, as in the timer's action
  hands.press("Return");
  EXPECT_EQ(scenario().triggers[0]->eventData.stringParam, "wave");
  const auto focus = engine::selection::get();
  EXPECT_TRUE(focus && focus->isBelow(*Visitor::find("row_eventStringParam")))
      << "another Return would close the window";
  window().SelectTriggerByIndex(1);
  EXPECT_FALSE(Visitor::find("row_eventStringParam"));
}

TEST_F(Events, ofBuiltInMapsAreNotChangedByLookingAtThem) {
  for (const char* name : {"AstronomersHouse", "CuratorsHall", "DrownedChapel", "FloodedWell",
                           "GrubnaksRing", "TollHouse"}) {
    open(name);
    // These repairs are intended. By now, the window has also added every event to the tree.
    for (const auto& trigger : scenario().triggers)
      QD_ScenarioEventContext::SyncLocalVariablesForTrigger(*trigger);
    const std::string before = saved();
    for (const auto& trigger : scenario().triggers) {
      window().SelectTriggerByIndex(window().GetTriggerIndexById(trigger->id));
      game.frame();
    }
    hands.use("scenarioWindow/Btn_Close");
    EXPECT_EQ(saved(), before) << name;
  }
}

}  // namespace
