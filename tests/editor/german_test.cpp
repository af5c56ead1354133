// In German, the editor must not show Russian letters, English words or names of templates.
#include <fstream>
#include <set>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/widgets/combo_box.h"
#include "engine/ui/widgets/context_menu.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/action_flow/flow_clipboard.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/actions/pick_targets.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/drawing/tiles_dropdown.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/form_window.h"
#include "game/foundation/players_language.h"
#include "game/items/item.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/placed_settings.h"
#include "game/monsters/saveable.h"
#include "game/scenario/actions/flow_copy.h"
#include "game/ui/kit/tooltip.h"
#include "tests/editor/form_author.h"

using engine::Ref;
using engine::SceneObject;
using Flow = QD_ActionFlowTreeUi;
using Nodes = QD_List<QD_ActionNode>;
using Types = QD_ActionData::ActionTypes;

namespace {

// Collects the English words that German texts do not share and looks for them in labels, tips and
// lists after every use(). A word found in both vocabularies is accepted, as it cannot be told
// which language is meant. Failures do not stop a test, so one run can report many texts.
class GermanAuthor : public FormAuthor {
 protected:
  // The order matters: vocabularyOf() also switches the language of the game, so "de" must come
  // last. The scene is loaded after that, so that its captions come up in German.
  GermanAuthor() {
    english = vocabularyOf("en");
    for (const std::string& word : vocabularyOf("de")) english.erase(word);
    for (const auto& item : engine::resources::all<SO_Item>()) allow(item->name);
    // The words are accepted separately and wherever they appear: "CustomMaps" becomes "custom"
    // and "maps". Some of them are values that the tests enter themselves, such as "lost", "stage"
    // and "broken".
    allow("Quarrydeep Data CustomMaps New Map broken lost stage name flow case");
    engine::scenes::load("EDITOR_Scene_New");
    game.run(0.5);
  }
  // Both clipboards are cleared through their classes, not through an object of this test. What a
  // menu copied would otherwise still be there for the next test.
  ~GermanAuthor() override {
    InEditor_ScenarioFlowClipboard::Clear();
    InEditor_ScenarioFlowSwitchCaseClipboard::Clear();
  }

  void read() {
    for (const auto& label : engine::findAll<engine::Label>()) read(label->text(), *label);
    for (const auto& tip : engine::findAll<TipOnSelect>()) read(tip->GetText(), *tip);
    // The options are read from the list itself, so it does not have to be opened.
    for (const auto& list : engine::findAll<engine::ComboBox>())
      for (const std::string& option : list->options) read(option, *list);
  }
  // In UTF-8, Russian letters start with the byte D0 or D1, whereas ä, ö, ü and ß start with C3.
  // Searching for these two bytes therefore finds no German letter.
  void read(const std::string& text, const engine::Component& from) {
    const bool isRussian = text.find_first_of("\xD0\xD1") != text.npos;
    // The text is inserted after the other checks, so that complaints holds faulty texts only and
    // a text that is read again after the next click is not reported twice.
    if ((isRussian || isEnglish(text) || namesATemplate(text)) && complaints.insert(text).second)
      ADD_FAILURE() << from.object().parent()->name << "/" << from.object().name << ": " << text;
  }
  // Accepts names given by players.
  void allow(const std::string& names) {
    // This changes only the search for English words. Russian letters and names of templates are
    // still reported in accepted texts.
    for (const std::string& word : wordsOf(names)) english.erase(word);
  }
  void openItsMap(const char* name) {
    openMap(name);
    // A map's own names and texts may be English and appear in captions. Its saved text contains
    // them, so the map must be open before its words can be accepted.
    allow(saved());
  }
  void use(const std::string& name) {
    hands.use(name);
    read();
  }
  // The question is read before it is confirmed, because it disappears afterwards. If there is
  // none, this is just another reading.
  void answer() {
    read();
    if (Visitor::find("question")) use("question/btn_confirm");
  }

  // Selects every option of every list. The last lists come first, as earlier ones change them.
  void chooseEverything(const std::string& window) {
    // The loop ends when a round finds no new option or the window is gone. A frame passes after
    // each choice, since a choice can rebuild the other lists.
    std::set<std::string> chosen;
    while (chooseSomething(window, chosen)) {
      game.frame();
      read();
    }
  }

  // Reads the table of German captions in the guide for map makers.
  static void readGuide() {
    const std::set<std::string> captions = vocabularyOf("de");
    // The path is relative to the working directory. If the file cannot be opened, the row stays
    // empty and the ASSERT below fails, instead of the test passing without having compared
    // anything.
    std::ifstream guide("content/Maps/README.md");
    std::string row;
    while (std::getline(guide, row) && row != "| here | in German |") continue;
    std::getline(guide, row);  // the line below the heading
    ASSERT_TRUE(row.starts_with("|---"));
    // The table ends at the first empty line. The text from the first " | " on is the German
    // column: "| Map | Karte |" leaves "karte". Each row needs this separator, as substr() throws
    // without it. The text is lowered first, so that wordsOf() does not split it at capitals.
    while (std::getline(guide, row) && !row.empty())
      for (const std::string& word : wordsOf(engine::texts::lower(row.substr(row.find(" | ")))))
        EXPECT_TRUE(word.empty() || captions.contains(word)) << word;
  }

  static InEditor_UI_ScenarioWindow& window() { return *system().Window_Scenario; }
  static engine::TreeView& tree() {
    return *window().get<InEditor_ActionFlowPanel>()->tv_actionFlowTree;
  }
  // Needs an event in the map, as the flow goes into the first one. The map gets clones, so that a
  // test can change or show its own nodes again after the editor has worked on the clones.
  void showFlow(const Nodes& roots) {
    map().scenarioData.triggers[0]->actionFlowRoots = QD_ActionFlowSerialization::CloneRoots(roots);
    window().SelectTriggerByIndex(0);
    game.frame();
  }

 private:
  // Words in lower case. "NearestPlayer" has two, and ids such as "main_altar" have none.
  static std::vector<std::string> wordsOf(std::string text) {
    // Replaces whole ids by a space. In "open main_altar now", the search stops at the underscore,
    // from goes back to "m" and end goes on to the space after "r". Each round removes at least
    // one underscore or digit, so the loop ends.
    for (std::size_t at; (at = text.find_first_of("_0123456789")) != text.npos;) {
      std::size_t from = at, end = at;
      while (from > 0 && std::isalnum(text[from - 1])) --from;
      while (end < text.size() && (std::isalnum(text[end]) || text[end] == '_')) ++end;
      text.replace(from, end - from, " ");
    }
    // There is always a last word to append to, so the result may end with an empty one: "Ja!"
    // gives "ja" and "". Callers have to accept that.
    std::vector<std::string> words(1);
    for (std::size_t i = 0; i < text.size(); ++i) {
      // Bytes above 127 count as letters, which keeps a word such as "für" in one piece.
      const bool isLetter = std::isalpha(text[i]) || text[i] & 0x80;
      // A capital starts a word only after a small letter. "OpenHTMLFile" gives "open" and
      // "htmlfile", and a word in capitals is not cut into letters.
      const bool isStart = std::isupper(text[i]) && i > 0 && std::islower(text[i - 1]);
      if ((!isLetter || isStart) && !words.back().empty()) words.emplace_back();
      if (isLetter) words.back() += char(std::tolower(text[i]));
    }
    return words;
  }
  // Leaves the game in the given language, because translate() needs it. Whoever calls this last
  // decides what the editor shows.
  static std::set<std::string> vocabularyOf(const std::string& language) {
    engine::texts::language(language);
    std::set<std::string> all;
    for (const std::string& term : engine::texts::terms(language))
      for (const std::string& word : wordsOf(engine::texts::translate(term))) all.insert(word);
    return all;
  }
  // Words of one or two letters are ignored, which also skips the empty word that wordsOf() may
  // add.
  bool isEnglish(const std::string& text) const {
    return std::ranges::any_of(wordsOf(engine::plainText(text)), [this](const std::string& word) {
      return word.size() > 2 && english.contains(word);
    });
  }

  // Finds names such as "Chest1" or "SkeletonWarrior", but not "Rat", which could be a word.
  static bool namesATemplate(const std::string& text) {
    // Built at the first call and then kept for the later tests in this program.
    static const std::set<std::string> names = [] {
      std::set<std::string> all;
      for (const auto& saving : engine::resources::all<SavingObject>()) {
        const std::string& name = saving->object().name;
        const auto isInner = [](char c) { return c == '_' || std::isupper(c) || std::isdigit(c); };
        // The first letter is skipped, because a capital there proves nothing: "Rat" has no
        // further sign and is left out, while the "W" in "SkeletonWarrior" and the "1" in "Chest1"
        // are enough. Names must not be empty, or begin() + 1 would pass the end.
        if (std::any_of(name.begin() + 1, name.end(), isInner)) all.insert(name);
      }
      return all;
    }();
    // Compares whole names, so "Chest1" is found in "Chest1: 3" but not in "Chest12". Two
    // separators in a row give an empty name, which the set cannot contain.
    for (std::size_t from = 0, end; from < text.size(); from = end + 1) {
      end = from;
      while (end < text.size() && (std::isalnum(text[end]) || text[end] == '_')) ++end;
      if (names.contains(text.substr(from, end - from))) return true;
    }
    return false;
  }

  // Chooses a single new option and returns, because the handler may replace the lists found here.
  // The caller then searches again. False means that nothing is left to choose.
  static bool chooseSomething(const std::string& window, std::set<std::string>& chosen) {
    const auto open = Visitor::find(window);
    if (!open) return false;
    const auto lists = open->getAllInChildren<engine::ComboBox>();
    for (std::size_t i = lists.size(); i-- > 0;)
      for (int option = 0; option < std::ssize(lists[i]->options); ++option) {
        const std::string text = lists[i]->options[std::size_t(option)];
        // An option of a later list counts as new for each text of the first list. If that shows
        // "A", the option "x" of the third list is noted as "A2x"; once it shows "B", "B2x" is new
        // and "x" is chosen again. Options of the first list are noted by their text alone.
        const std::string kind = i == 0 ? "" : lists[0]->text() + std::to_string(i);
        if (!chosen.insert(kind + text).second) continue;
        lists[i]->setSilent(option);
        // The handler is called directly, after the list already shows the option. The text is a
        // copy, so it stays valid even if the handler changes the options.
        lists[i]->onChosen(option, text);
        return true;
      }
    return false;
  }

  std::set<std::string> complaints, english;  // english: words that no German text contains
};

std::shared_ptr<QD_ScenarioVariable> variable(const char* id,
                                              QD_ScenarioVariable::ValueTypes type) {
  return std::make_shared<QD_ScenarioVariable>(QD_ScenarioVariable{id, type});
}

}  // namespace

TEST_F(GermanAuthor, keepsHisMaps) {
  read();
  for (const auto& tiles : engine::findAll<InEditor_TilesDropdown>()) {
    tiles->ShowDropdown();
    read();
    tiles->HideDropdown();
  }
  makeMap();
  for (const char* tab : {"objectsTab", "creaturesTab", "itemsTab", "tilesTab"}) use(tab);
  use("kindWalls");
  use("catacombsWall [1]");
  drawAt({12, 12});
  // Makes sure that the click really drew a wall, as a single step.
  EXPECT_EQ(manager().HistoryCommands().size(), 1u);
  use("showSteps");
  use("showLog");
  use("saveMap");  // asks nothing, because the map has no name yet
  use("saveMap");
  const std::string folder = InEditor_System::Path_MapsFolder;
  engine::files::write(folder + "/broken.qdm", "{}");
  // The first name belongs to the file just written. The window has to stay open after each of the
  // three, since the next round and Btn_Close still use it.
  for (const char* name : {"broken", "ab", ""}) {
    hands.use("saveWindow/fileName");
    hands.press("Backspace");
    hands.type(name);
    use("saveWindow/save");
  }
  use("saveWindow/Btn_Close");
  use("openMap");
  // An empty file, one that breaks off and one without any content must all be refused, and what
  // the editor says about them is read.
  for (const char* text : {"", "{", "{}"}) {
    engine::files::write(folder + "/broken.qdm", text);
    EXPECT_FALSE(system().LoadFile_Function(folder + "/broken.qdm"));
    read();
  }
  engine::log::forget();
}

TEST_F(GermanAuthor, findsTheCaptionsOfTheGuide) { readGuide(); }

TEST_F(GermanAuthor, setsUpHisEvents) {
  makeMap();
  use("scenario");
  // Deletes once before anything has been created, and once with the new folder there.
  for (const char* part : {"btn_deleteEvent", "btn_createFolder", "btn_deleteEvent"}) use(part);
  answer();
  use("btn_createEvent");
  // The title is stored in the map, so it is checked there and not only as a caption.
  EXPECT_EQ(map().scenarioData.triggers[0]->title, "Ereignis 1");
  for (const char* part : {"tgl_scenarioEnabled", "tgl_scenarioEnabled", "btn_addCondition"})
    use(part);
  // The new condition is not filled in yet, so the refreshed status has to describe a mistake. Its
  // beginning shows that the place of the mistake is in German, too.
  window().RefreshScenarioUiAfterCommand();
  const std::string mistake = window().txt_status->text();
  EXPECT_TRUE(mistake.starts_with("Ort: Bedingung des Ereignisses #1 |")) << mistake;
  chooseEverything("conditionWindow");
  use("conditionWindow/delete");
  answer();
  chooseEverything("scenarioWindow");
  use("btn_openScenarioVariablesWindow");
  use("variablesWindow/add");
  chooseEverything("variablesWindow");
  use("variablesWindow/Btn_Close");
}

TEST_F(GermanAuthor, readsWhatHeWrote) {
  allow("Count Victory AND loot");  // accepted in captions, too
  makeMap();
  // The variable is named like an English word that the editor could translate. The list must
  // still show "Count", as must the row of the action below.
  map().scenarioData.variables = {variable("Count", QD_ScenarioVariable::ValueTypes::String)};
  for (const char* part : {"scenario", "btn_createEvent", "btn_addCondition"}) use(part);
  EXPECT_EQ(shown("Variable:"), "Count");

  const auto message = Flow::CreateLeafForActionType(Types::ShowMessage);
  // The message resembles captions and has brackets, yet its row must quote it unchanged.
  message->leafAction->stringParam = "Victory AND [loot]";
  const auto choice = Flow::CreateIfNode();
  auto& condition = *choice->ifConditions[0];
  condition.type = QD_ConditionData::ConditionTypes::VariableCompare;
  condition.variableId = "Count";
  condition.compareValue = "Victory";
  showFlow({message, choice});
  EXPECT_NE(tree().shown()[0]->name.find("'Victory AND [loot]'"), std::string::npos);
  EXPECT_EQ(tree().shown()[1]->name, "If ([Global] <color=yellow>Count</color> = Victory)");
}

// Wherever a name can be selected, its object may have been deleted.
TEST_F(GermanAuthor, isToldOfLostNames) {
  makeMap();
  auto& triggers = map().scenarioData.triggers;
  // Makes an event of each type, so that the types which refer to something by its name come up
  // without being listed here.
  for (const auto& event : engine::enumTable<QD_EventData::EventTypes>().members) {
    const auto trigger = triggers.emplace_back(std::make_shared<QD_TriggerData>());
    trigger->eventData = {.type = QD_EventData::EventTypes(event.value), .stringParam = "lost"};
  }
  QD_TriggerData& first = *triggers[0];
  for (const Types type : {Types::EditCreature, Types::EditObject, Types::ShowMessage}) {
    const auto leaf = first.actionFlowRoots.emplace_back(Flow::CreateLeafForActionType(type));
    // Each leaf gets all the lost names, whatever its type, so the same lines serve all three.
    leaf->leafAction->editCreatureSource = QD_CreatureSelectionSource::MapCreature;
    leaf->leafAction->editCreatureMapCreatureId = leaf->leafAction->editObjectUniqueId = "lost";
    leaf->leafAction->stringParam = "{{lost}}";
  }
  int marks = 0;
  for (const auto& issue :
       QD_ScenarioValidator::Validate(&map(), QD_CustomMenuCostUse::Editing).issues) {
    // The messages are read directly. The window only tells a complaint where to say the text came
    // from.
    if (issue.isLost) read(inPlayersLanguage(issue.message), window());
    marks += issue.isLost;
  }
  // The number depends on the table of event types: another type that refers to a name can change
  // it.
  EXPECT_EQ(marks, 10);
}

TEST_F(GermanAuthor, setsUpHisActions) {
  using Value = QD_ScenarioVariable::ValueTypes;
  makeMap();
  use("scenario");
  use("btn_createEvent");
  for (const char* button : {"btn_actionFlowAddLeaf", "btn_actionFlowAddStructuredNode"}) {
    use(button);
    chooseEverything("flow_add");
    use("flow_add/Button1");
  }
  showFlow({Flow::CreateLeafForActionType(Types::Wait)});
  tree().onSelected(*tree().shown()[0]);
  chooseEverything("window_actionEditor");
  use("window_actionEditor/delete");
  answer();

  // Makes a new leaf at each call, so that the branches do not share one.
  const auto wait = [] { return Flow::CreateLeafForActionType(Types::Wait); };
  const auto branches = Flow::CreateSwitchNode();
  // Adds an empty value and the same value twice to the cases of the new node, so that the form
  // has to cope with both.
  for (const char* value : {"", "x", "x"})
    branches->switchCases.push_back(
        std::make_shared<QD_SwitchCaseBlock>(QD_SwitchCaseBlock{value, {wait()}}));
  branches->switchDefaultChildren = {wait()};
  const auto form = [&] {
    showFlow({branches});
    tree().onSelected(*tree().shown()[0]);
    game.frame();
    read();
  };
  form();  // without variables
  map().scenarioData.variables = {variable("stage", Value::Int), variable("name", Value::String)};
  // The form is read for a variable that does not exist, for a number and for a text.
  for (const char* id : {"lost", "stage", "name"}) {
    branches->switchVariableId = id;
    form();
  }
  chooseEverything("flow_switch");
  answer();
  // The form must also get by without the template of its rows, so it is shown and read once more
  // without it.
  Visitor::find("flow_switch")->get<InEditor_UI_DynamicEditorFormWindow>()->_switchBranchRowPrefab =
      {};
  form();
}

TEST_F(GermanAuthor, readsTheActionsOfAMap) {
  openItsMap("TollHouse");
  use("scenario");
  for (std::size_t event = 0; event < map().scenarioData.triggers.size(); ++event) {
    window().SelectTriggerByIndex(int(event));
    game.frame();
    // The size is asked again in each round, because selecting a row may change the tree.
    for (std::size_t row = 0; row < tree().shown().size(); ++row) {
      read(tree().shown()[row]->name, tree());
      tree().onSelected(*tree().shown()[row]);
      game.frame();
      read();
    }
  }
}

TEST_F(GermanAuthor, worksWithTheMenusOfHisActions) {
  makeMap();
  use("scenario");
  use("btn_createEvent");
  const auto wait = [] { return Flow::CreateLeafForActionType(Types::Wait); };
  const auto choice = Flow::CreateIfNode(), loop = Flow::CreateLoopWhileNode(),
             branches = Flow::CreateSwitchNode();
  choice->thenChildren = loop->loopBody = branches->switchDefaultChildren = {wait()};
  branches->switchCases[0]->children = {wait()};
  const Nodes flow = {wait(), choice, loop, branches};
  showFlow(flow);
  // Counted before any menu is used, as the items may add or remove rows.
  const std::size_t rows = tree().shown().size();
  for (std::size_t row = 0; row < rows; ++row)
    for (std::size_t item = 0;; ++item) {
      // Starts from the same flow for every item, because the item before may have changed it. How
      // many items a row offers is known only once its menu is open: with four, rounds 0 to 3
      // choose one and round 4 leaves the loop.
      showFlow(flow);
      tree().onClicked(*tree().shown()[row], {.position = {640, 360}, .button = 1});
      game.frame();
      read();
      const auto items = engine::findAll<engine::MenuRow>();
      if (item >= items.size()) break;
      hands.point(items[item]->get<engine::RectTransform>()->onScreen().centre());
      game.frame();
      answer();
    }
  // The additional last round presses the buttons with no row selected.
  for (std::size_t row = 0; row <= rows; ++row)
    for (const char* button : {"btn_actionFlowEditIfCondition", "btn_actionFlowOpenLeaf",
                               "btn_actionFlowDeleteSelected"}) {
      showFlow(flow);
      row == rows ? tree().deselect() : tree().select(*tree().shown()[row]);
      use(button);
    }
}

TEST_F(GermanAuthor, choosesCreaturesAndItems) {
  openItsMap("CuratorsHall");
  use("properties");
  use("tabEditors");
  edit("Creature Spawn Pools");
  use("poolsWindow/addPool");
  use("poolsWindow/creatures/add");
  chooseEverything("creature_picker");
  // The choices above have left the lists at some other value, so the category is set again before
  // the creature is looked up by its German name.
  choose("category", "Catacombs");
  press("Ratte");
  use("poolsWindow/deletePool");
  answer();
  use("poolsWindow/Btn_Close");
  use("mapProperties/Btn_Close");
  const auto creature = engine::findFirst<EditorProperties_Creature>();
  // Set before the window opens, so that it is built with this setting when its add button is
  // used.
  creature->useGuaranteedDeathLootOverride = true;
  system().ShowProperties(creature);
  game.run(0.2);
  use("creatureProperties/add");
  chooseEverything("item_picker");
  use("item_picker/Btn_Close");
  use("creatureProperties/Btn_Close");
}

TEST_F(GermanAuthor, changesProperties) {
  openItsMap("CuratorsHall");
  use("properties");
  for (const char* tab :
       {"tabGeneral", "tabStart", "tabEnvironment", "tabRules", "tabDebug", "tabEditors"}) {
    use(tab);
    chooseEverything("mapProperties");
  }
  use("mapProperties/Btn_Close");
  // Choosing everything has changed settings, so closing may raise a question. The test goes on
  // either way.
  if (Visitor::find("question")) use("question/btn_third");
  for (SceneObject* thing : manager().ObjectsParent->children()) {
    system().ShowProperties(thing);
    game.frame();
    read();
  }
  for (const auto& creature : engine::findAll<EditorProperties_Creature>()) {
    system().ShowProperties(creature);
    game.frame();
    read();
  }
  // Which of the two windows is still open depends on what was shown last.
  for (const char* open : {"creatureProperties", "objectProperties"})
    if (Visitor::find(open)) use(open + std::string("/Btn_Close"));
  use("scenario");
  for (SceneObject* thing : manager().ObjectsParent->children()) {
    std::string id, reason;
    // Only the reason matters here, not whether an id was found. It is put into the status line so
    // that read() sees it.
    QD_ScenarioObjectPickResolve::TryResolveUniqueId(
        thing, QD_MapObjectDropdownMode::InteractableOnly, id, reason);
    window().SetStatus(reason);
    read();
  }
}
