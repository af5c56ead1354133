// Forms must show what the map contains, even if a selected object no longer exists.
#include <functional>
#include <set>

#include "engine/core/types/enums.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/colour_dialog.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/conditions/condition_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/event_details.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/properties/creature_window.h"
#include "game/editor/properties/object_window.h"
#include "game/editor/rows/combobox_row.h"
#include "game/editor/rows/value_rows.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/placed_settings.h"
#include "game/scenario/actions/flow_copy.h"
#include "tests/editor/author.h"

namespace {

using engine::ComboBox;
using engine::Ref;
using engine::SceneObject;
using engine::TextInput;
using Node = std::shared_ptr<QD_ActionNode>;
using Flow = QD_ActionFlowSerialization;

// Lists the visible parts of a form in a stable order, so callers can use a position as the name
// of a control. Controls called "type" are left out: changing one would turn the form into that of
// another type, and forms() already covers the types of actions one by one.
template <class Part>
std::vector<Ref<Part>> parts(const SceneObject& form) {
  auto all = form.getAllInChildren<Part>();
  std::erase_if(all, [](const auto& part) {
    return !part->object().isActiveInHierarchy() || part->object().name == "type";
  });
  return all;
}

// Climbs from the part towards the root and takes the first object named "label" among the
// children of each level, so the nearest label wins. Without any, the part's own name is used,
// which keeps messages readable.
std::string labelOf(const engine::Component& part) {
  for (const SceneObject* above = &part.object(); above; above = above->parent().get())
    for (const SceneObject* child : above->children())
      if (const auto label = child->get<engine::Label>(); label && child->name == "label")
        return label->text();
  return part.object().name;
}

// Enters again what each control of a form shows. This changes nothing, unless the form showed
// something wrong. Some fields ignore equal text, so they get `otherText` in between.
void repeatAll(const SceneObject& form, const std::string& otherText,
               const std::function<void(const std::string&)>& check) {
  // The pointer is always null and only tells the lambda which class of control to visit. Entering
  // a value can rebuild the form, so the parts are listed again for each access instead of being
  // kept.
  const auto each = [&]<class Part>(const Part*, const auto& repeat) {
    for (std::size_t i = 0; i < parts<Part>(form).size(); ++i) {
      const auto part = [&] { return parts<Part>(form).at(i); };  // the form may have been rebuilt
      // The label is read before the value is entered, because the row may be gone afterwards.
      const std::string label = labelOf(*part());
      repeat(part);
      check(label);
    }
  };
  each((ComboBox*)nullptr, [](const auto& choice) {
    // A combo box without a chosen option has nothing to enter again.
    if (choice()->value() != ComboBox::none)
      choice()->onChosen(choice()->value(), choice()->text());
  });
  each((TextInput*)nullptr, [&](const auto& field) {
    if (field()->readOnly || !field()->isUsable()) return;
    const std::string shown = field()->text();
    // With "7" as otherText, a field showing "3" gets "7" and then "3", so the second entry is a
    // real change. With an empty otherText it gets "3" twice.
    for (const std::string& text : {otherText.empty() ? shown : otherText, shown}) {
      field()->setSilent(text);
      field()->onEndEdit(text);
    }
  });
  each((engine::Toggle*)nullptr,
       [](const auto& toggle) { toggle()->onChanged(toggle()->value()); });
}

// Describes how a form looks by its visible labels and the state of its toggles, so two states of
// it can be compared as text.
std::string contentOf(const SceneObject& form) {
  std::string text;
  for (const auto& label : parts<engine::Label>(form)) text += label->text() + "\n";
  for (const auto& toggle : parts<engine::Toggle>(form)) text += toggle->value() ? "on " : "off ";
  return text;
}

// Opens the dialog of each colour and accepts it untouched, so the colour must survive the way
// into the dialog and back.
void repeatColours(const SceneObject& form) {
  for (const auto& row : parts<InEditor_UI_DynamicFormColorRow>(form)) {
    row->_btnColor->onClick();
    engine::findFirst<engine::ColourDialog>()->accept();
  }
}

// Returns what is new in a text, starting shortly before the first difference.
std::string newIn(const std::string& text, const std::string& former) {
  // Only 120 characters are returned, as a whole map would drown the message. If the first
  // difference is at 200, the result starts at 140; if it is at 30, it starts at 0.
  const auto [at, there] = std::ranges::mismatch(text, former);
  const std::size_t place = std::size_t(at - text.begin());
  return text == former ? "" : text.substr(place < 60 ? 0 : place - 60, 120);
}

// A form of the scenario, and the empty data with which filling it in starts.
struct Form {
  const char* name;
  std::vector<Node> blank;
  // Shows the node in its form and returns the object below which the form's controls are found.
  // The form works on the node itself, so changes can be read from the node at once.
  std::function<const SceneObject&(const Node&)> open;
};

// The work has two halves. fillIn() tries the options of a form and collects nodes that together
// show each row it could reach; compare() then opens such a node and enters again what is shown,
// which must leave the data alone. Both use the single event made by openScenario().
class ShownValues : public Author {
 protected:
  ShownValues() { makeMap(); }

  // Provides a pool of creatures and one variable of each type in both scopes, so that choices
  // which depend on the map have something to offer.
  void openMapWithEverything() {
    openMap("FloodedWell");
    auto& scenario = map().scenarioData;
    scenario.triggers.clear();
    scenario.creatureSpawnPools = {std::make_shared<QD_CreatureSpawnPoolData>()};
    scenario.creatureSpawnPools[0]->poolId = "rabble";
    // This has to come before the loop, because event() refers to the trigger created here.
    openScenario();
    for (auto* variables : {&scenario.variables, &event().localVariables})
      for (const auto& type : engine::enumTable<QD_ScenarioVariable::ValueTypes>().members) {
        variables->push_back(std::make_shared<QD_ScenarioVariable>());
        variables->back()->id = "the " + type.name;
        variables->back()->valueType = QD_ScenarioVariable::ValueTypes(type.value);
      }
  }
  // The other case is a fresh map without variables and pools. Nodes filled in on the full map
  // then refer to things that don't exist here.
  void openMapWith(bool everything) {
    if (everything) return openMapWithEverything();
    makeMap();
    openScenario();
  }

  static InEditor_UI_ScenarioWindow& host() { return *system().Window_Scenario; }
  // There must be a trigger, so openScenario() has to run first; at() throws otherwise.
  static QD_TriggerData& event() { return *map().scenarioData.triggers.at(0); }
  // The list is replaced by one empty event before the window opens, so the window shows this
  // event and it can be selected by index 0.
  void openScenario() {
    map().scenarioData.triggers = {std::make_shared<QD_TriggerData>()};
    system().Btn_OpenScenarioWindow();
    host().SelectTriggerByIndex(0);
  }

  // Opens the form directly instead of clicking through the list of actions. The functions passed
  // along ask the scenario window when they are called, so the form sees the variables and zones
  // of the present map.
  static const SceneObject& openAction(const Node& leaf) {
    const auto& window = host().window_actionEditor;
    window->ShowEditor(
        leaf->leafAction,
        {.getVariablesByScope = [](auto scope) { return host().GetVariableIdsByScope(scope); },
         .getVariableByScopeAndId =
             [](auto scope, const auto& id) { return host().GetVariableByScopeAndId(scope, id); },
         .getSpawnZoneIds = [] { return host().GetSpawnZoneIds(); },
         .conditionEditor = host().window_conditionEditor});
    return window->object();
  }
  // The block needs at least one condition, which forms() puts there; the form edits the first
  // one.
  static const SceneObject& openCondition(const Node& block) {
    const auto& window = host().window_conditionEditor;
    window->ShowEditor(
        block->ifConditions.at(0),
        {.getVariablesByScope = [](auto scope) { return host().GetVariableIdsByScope(scope); },
         .getVariableByScopeAndId =
             [](auto scope, const auto& id) {
               return host().GetVariableByScopeAndId(scope, id).get();
             }});
    return window->object();
  }
  // The inner form is reached through the button "open" in a list of the action's form, so the
  // action must already have an entry in that list.
  const SceneObject& openFirstOf(const char* list, const char* form, const Node& leaf) {
    openAction(leaf);
    Visitor::find(std::string(list) + "/open")->get<engine::Button>()->onClick();
    return *Visitor::find(form);
  }

  // The form of actions starts with one blank node for each type, as the type is never changed
  // there. The other three start with a single node holding just the entry they edit.
  std::vector<Form> forms() {
    Form actions{"action", {}, openAction};
    for (const auto& type : engine::enumTable<QD_ActionData::ActionTypes>().members)
      actions.blank.push_back(leaf(QD_ActionData::ActionTypes(type.value)));
    // Conditions are shown inside an If node, so they can be copied and written as text in the
    // same way as actions.
    Node condition = std::make_shared<QD_ActionNode>();
    condition->kind = QD_ActionNodeKind::If;
    condition->ifConditions = {std::make_shared<QD_ConditionData>()};
    const Node spawning = leaf(QD_ActionData::ActionTypes::SpawnCreature);
    spawning->leafAction->spawnBehaviors = {std::make_shared<QD_SpawnBehaviorData>()};
    const Node menu = leaf(QD_ActionData::ActionTypes::ShowCustomButtons);
    menu->leafAction->showCustomButtonsEntries = {std::make_shared<QD_CustomMenuButtonData>()};
    menu->leafAction->showCustomButtonsEntries[0]->costs = {
        std::make_shared<QD_CustomMenuCostEntryData>()};
    return {actions,
            {"condition", {condition}, openCondition},
            {"behaviour",
             {spawning},
             [this](const Node& node) -> const SceneObject& {
               return openFirstOf("behaviours", "behaviour", node);
             }},
            {"button of a menu", {menu}, [this](const Node& node) -> const SceneObject& {
               return openFirstOf("menuButtons", "menu_button_form", node);
             }}};
  }
  // The lists get one entry each, because the rows of an entry couldn't be seen in an empty list.
  static Node leaf(QD_ActionData::ActionTypes type) {
    const Node node = std::make_shared<QD_ActionNode>();
    node->leafAction = std::make_shared<QD_ActionData>();
    node->leafAction->type = type;
    node->leafAction->showMessageColor = {};
    node->leafAction->spawnCreatureEntries = {std::make_shared<QD_SpawnCreatureEntryData>()};
    node->leafAction->spawnObjectEntries = {std::make_shared<QD_SpawnObjectEntryData>()};
    return node;
  }

  static void compare(const Form& form, const Node& node) {
    const SceneObject& shown = form.open(node);
    // The text is taken after opening, so each message names the row that changed something. What
    // opening alone changes is found by the comparison of the whole map in the test.
    const std::string held = Flow::SerializeRoots({node});
    const auto check = [&](const std::string& row) {
      EXPECT_EQ(newIn(Flow::SerializeRoots({node}), held), "") << form.name << ", " << row;
    };
    repeatAll(shown, "7", check);
    repeatColours(shown);
    check("colours");
    engine::Game::current()->frame();
    // The inner windows are closed before the next node is shown, so its form starts afresh.
    host().closeInnerWindows();
  }

  // Shows the event's own settings.
  static const SceneObject& open(const QD_EventData& data) {
    event().eventData = data;
    host().RefreshScenarioUiAfterCommand();
    return host().get<InEditor_ScenarioEventDetails>()->row_eventVariableParam->object();
  }
  // A parameter that is already set must survive being shown, even if what it refers to is missing
  // in this map. An empty one may be filled in by the form, so the repetition is measured against
  // the value after opening.
  static void compare(const QD_EventData& data) {
    const SceneObject& shown = open(data);
    const std::string held = event().eventData.stringParam, type = engine::enumName(data.type);
    if (!data.stringParam.empty()) EXPECT_EQ(held, data.stringParam) << type;
    repeatAll(shown, "7", [&](const std::string& row) {
      EXPECT_EQ(event().eventData.stringParam, held) << type << ", " << row;
    });
  }

  // After a change, a form must look the same as when it is opened again.
  static void expectShown(const Form& form, const SceneObject& shown, const Node& node,
                          const std::string& change) {
    // The look is recorded before the form is opened again, since opening may rebuild the very
    // object that shown refers to.
    const std::string after = contentOf(shown);
    engine::Game::current()->frame();
    EXPECT_EQ(after, contentOf(form.open(node))) << form.name << ", " << change;
  }
  // Enters a negative number, a decimal number with a comma and a text that is no number into each
  // of the given fields. Whatever the data makes of it, the form must show that result and not the
  // typed text.
  static void typeInto(const Form& form, const QD_ActionNode& filled,
                       const std::vector<std::size_t>& fields) {
    for (const std::size_t i : fields)
      for (const char* text : {"-5", "2,5", "x"}) {
        // Each attempt starts from a copy of its own, as CloneSubtree separates it from the filled
        // node. Otherwise the text before would influence the next one.
        const Node node = Flow::CloneSubtree(std::make_shared<QD_ActionNode>(filled));
        event().actionFlowRoots = {node};
        const SceneObject& shown = form.open(node);
        const auto field = parts<TextInput>(shown).at(i);
        const std::string label = labelOf(*field);
        if (label == "New timer id:" || label.ends_with("[+ Add]")) break;  // these add something
        field->setSilent(text);
        field->onEndEdit(text);
        expectShown(form, shown, node, label + " " + text);
      }
  }

  // Selects all options, until every row that can appear has been seen.
  static std::vector<Node> fillIn(const Form& form) {
    // Works through a list of nodes still to be examined. A node is added only if it shows a row
    // not seen before, so the search ends without trying every combination of options.
    std::vector<Node> found, next = form.blank;
    std::set<std::string> seen;
    while (!next.empty()) {
      const Node node = Flow::CloneSubtree(next.back());
      next.pop_back();
      const std::string type = node->leafAction ? engine::enumName(node->leafAction->type) : "";
      // Rows are remembered together with the type of action, so the same label counts again for
      // another type. The type itself is in the set too, which makes a type without rows count as
      // new once. Both sets are sorted, as std::ranges::includes requires.
      const auto hasNewRow = [&](const SceneObject& shown) {
        std::set<std::string> rows{type};
        for (const auto& part : parts<engine::Control>(shown)) rows.insert(type + labelOf(*part));
        return !std::ranges::includes(seen, rows);
      };
      event().actionFlowRoots = {node};
      const SceneObject& first = form.open(node);
      // Since this node was put on the list, another one may have shown its rows.
      if (!hasNewRow(first)) continue;
      // New choices and fields are collected before their labels go into seen, or none would be
      // new. Each label is thus tried once per type, and controls are remembered by position
      // because the form is opened again for each option.
      std::vector<std::size_t> newChoices;
      const auto choices = parts<ComboBox>(first);
      for (std::size_t i = 0; i < choices.size(); ++i)
        if (!seen.contains(type + labelOf(*choices[i]))) newChoices.push_back(i);
      std::vector<std::size_t> newFields;
      const auto fields = parts<TextInput>(first);
      for (std::size_t i = 0; i < fields.size(); ++i)
        if (!fields[i]->readOnly && !seen.contains(type + labelOf(*fields[i])))
          newFields.push_back(i);
      seen.insert(type);
      for (const auto& part : parts<engine::Control>(first)) seen.insert(type + labelOf(*part));
      // A copy is kept, as the options tried below change the node itself.
      found.push_back(Flow::CloneSubtree(node));
      const std::string text = Flow::SerializeRoots({node});
      typeInto(form, *node, newFields);
      for (const std::size_t i : newChoices) {
        engine::Game::current()->frame();
        for (int option = 0;; ++option) {
          const SceneObject& shown = form.open(node);
          const auto choice = parts<ComboBox>(shown).at(i);
          // The number of options is only known once the form is open, so the loop ends here.
          if (option >= int(choice->options.size())) break;
          const std::string label = labelOf(*choice), chosen = choice->options[std::size_t(option)];
          choice->setSilent(option);
          choice->onChosen(option, chosen);
          expectShown(form, shown, node, label + " " + chosen);
          // Without a new row the chosen option simply stays, and the next one replaces it.
          if (!hasNewRow(shown)) continue;
          next.push_back(Flow::CloneSubtree(node));
          *node = *Flow::DeserializeRoots(text).at(0);
        }
      }
    }
    return found;
  }
};

}  // namespace

// Forms are filled in on a map with or without variables and pools, and then opened on a map with
// or without them. Of these four cases, the one made with and opened without everything shows
// references to things that no longer exist.
TEST_F(ShownValues, areThoseOfTheMap) {
  for (const bool made : {true, false}) {
    openMapWith(made);
    std::vector<std::pair<Form, std::vector<Node>>> filled;
    for (const Form& form : forms()) filled.emplace_back(form, fillIn(form));
    std::vector<QD_EventData> events;
    for (const auto& type : engine::enumTable<QD_EventData::EventTypes>().members) {
      open({QD_EventData::EventTypes(type.value)});
      // The data is read back from the event, so it includes what the form filled in by itself.
      events.push_back(event().eventData);
    }
    for (const bool opened : {true, false}) {
      SCOPED_TRACE(std::string(made ? "made with" : "made without") + " everything, opened " +
                   (opened ? "with" : "without"));
      openMapWith(opened);
      for (const auto& [form, nodes] : filled) {
        // The nodes are used for two maps, so the event gets copies. The list shown holds the
        // event's own nodes, which means that saved() notices any change made to them.
        event().actionFlowRoots = Flow::CloneRoots(nodes);
        const Flow::Nodes shown = event().actionFlowRoots;
        const std::string before = saved();
        for (const Node& node : shown) compare(form, node);
        EXPECT_EQ(newIn(saved(), before), "") << form.name;
      }
      for (const QD_EventData& data : events) compare(data);
    }
  }
}

TEST_F(ShownValues, areThoseOfPlacedThings) {
  std::set<std::string> seen;
  for (const char* name : {"FloodedWell", "CuratorsHall", "DrownedChapel"}) {
    openMap(name);
    const std::string before = saved();
    for (const auto& parent : {manager().ObjectsParent, manager().CreaturesParent})
      for (SceneObject* thing : parent->children()) {
        // Things made from the same template have the same rows, so one of each is enough for all
        // three maps.
        if (!seen.insert(thing->templateName()).second) continue;
        const auto settings = thing->get<EditorProperties_Creature>();
        settings ? system().ShowProperties(settings) : system().ShowProperties(Ref(thing));
        const auto& window = settings ? system().CreaturePreferences->object()
                                      : system().Window_ObjectPreferences->object();
        // The texts are entered again just as they are shown, with no other text in between.
        // Nothing is checked for single rows, as the whole map is compared after its last thing.
        repeatAll(window, "", [](const std::string&) {});
      }
    EXPECT_EQ(newIn(saved(), before), "") << name;
  }
  // Makes sure that the loops really met many kinds of things; with empty maps the comparisons
  // would succeed without testing anything.
  EXPECT_GT(seen.size(), 20u);
}
