// Talks to everyone in both views, until every answer has been given.
#include <gtest/gtest.h>

#include <map>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/dialogue_view.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/ui/popups/popup_events_manager.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

// Explores dialogues by repetition: each round picks the answer given least often so far, and
// rounds go on until one brings no new answer. The counts are kept for the whole test, so later
// beginnings that reach the same lines build on them.
class EveryDialogue : public testing::Test {
 protected:
  // A dialogue that is still open after this many lines is taken to be endless.
  static constexpr int mostLines = 40;

  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  std::map<std::pair<std::string, int>, int> given;  // uses of each answer, by the line before it
  bool isNew = false;  // the last dialogue had an answer that was never given before

  EveryDialogue() {
    SettingsManager::StaticResetAllSettings();
    // Set before the scene is loaded, so that the camp is built with these values.
    for (const char* key : {keys::bld_trader, "bld_campLevel", "bld_campForge", "bld_petTrapper",
                            "bld_petSkills", "mysticInCamp"})
      Prefs::SetInt(key, 4);
    Prefs::SetInt(keys::curDeep, 6);
    engine::scenes::load("_shop");
    game.run(1.5);
  }
  ~EveryDialogue() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Needs at least one answer. Ties go to the first, so uses of 1, 0, 0 pick index 1. Missing
  // entries start at 0, and the first use of an answer sets isNew, which the caller has to clear
  // before each round.
  int leastGiven(const std::string& line, int answers) {
    int best = 0;
    for (int i = 1; i < answers; ++i)
      if (given[{line, i}] < given[{line, best}]) best = i;
    isNew |= given[{line, best}]++ == 0;
    return best;
  }

  // Returns false if the dialogue never ends.
  bool talk(const Ref<NPC>& person, const Ref<DialogueNode>& first) {
    const auto box = DialogueSystem::Instance;
    const auto hero = GameManager::localHero();
    hero->object().position(engine::Vec2(person->object().position()) + engine::Vec2{0, -1});
    // With a single node in the list, the dialogue must begin with the one under test.
    person->NodesList = {first};
    person->dialogueIndex = 0;
    box->StartDialogue(person, hero);
    EXPECT_TRUE(box->show);
    for (int line = 0; box->show && line < mostLines; ++line) {
      game.run(0.2);
      // Skips the typewriter, so that the answer buttons are there after a few frames.
      box->_forcedDrawText = true;
      game.run(0.1);
      const int answers = int(box->currentButtons.size());
      EXPECT_GT(answers, 0);
      // The box can only be left through an answer, so without one the talk is stuck.
      if (answers == 0) return false;
      const std::string said = box->currentNode->graph->name + "#" + box->currentNode->name;
      box->currentButtons[std::size_t(leastGiven(said, answers))]->get<engine::Button>()->onClick();
    }
    game.run(0.5);
    PopupEventsManager::Instance()->ClosePopup();  // in case it was a gift
    // An answer may have opened a window. The game is brought back to its normal state, or the
    // next talk would start behind it.
    GameManager::Instance->ShowInventory(false, 0, false);
    GameManager::Instance->ChangeState(GameManager::ScreenStates::GAME);
    game.run(0.5);
    return !box->show;
  }

  bool watch(VisualNovel_DialogueSystem& view, const Ref<DialogueGraph>& graph) {
    view.ShowDialogue(graph);
    game.run(0.6);
    // A line may take several presses, one to complete it and one to move on, hence four times the
    // limit.
    for (int press = 0; view.IsActive() && press < 4 * mostLines; ++press) {
      const auto buttons = view.rect_answersRoot->object().getAllInChildren<engine::Button>();
      if (!view._activeAnswers || buttons.empty()) {
        view.OnPressKey();
        game.run(0.3);
        continue;
      }
      // The buttons take no clicks while they fly in, so the wait grows with their number: 1.6
      // seconds for four.
      game.run(0.4 * double(buttons.size()));
      const std::string said = graph->name + view.tmp_dialogue->text();
      buttons[std::size_t(leastGiven(said, int(buttons.size())))]->onClick();
      game.run(0.8);
    }
    return !view.IsActive();
  }
};

TEST_F(EveryDialogue, ofThePeopleInTheCampEndsWhateverOneAnswers) {
  int graphs = 0;
  for (const auto& person : engine::findAll<NPC>()) {
    std::vector<Ref<DialogueNode>> beginnings = person->RandomNodes;
    for (const auto& graph : person->DialoguesList) {
      ++graphs;
      beginnings.insert(beginnings.end(), graph->startNodes.begin(), graph->startNodes.end());
      // A graph that lists no start nodes begins where GetStartNode decides.
      if (graph->startNodes.empty()) beginnings.push_back(graph->GetStartNode());
    }
    for (const auto& entry : person->ContextNodes) beginnings.push_back(entry.nodes);
    // Repeats this beginning until a whole talk has given only answers known before.
    for (const auto& first : beginnings) do {
        isNew = false;
        ASSERT_TRUE(talk(person, first)) << first->graph->name << "#" << first->name;
      } while (isNew);
  }
  // Guards against passing because the camp was empty.
  EXPECT_GE(graphs, 5);
}

TEST_F(EveryDialogue, ofTheFullScreenEndsWhateverOneAnswers) {
  const auto view =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/talk/dialogue_view"))
          ->get<VisualNovel_DialogueSystem>();
  for (const auto& graph : engine::resources::all<DialogueGraph>()) {
    // Graphs without a speaker belong to the speech box, which has other rules for the last line.
    if (!graph->speaker) continue;
    do {
      isNew = false;
      ASSERT_TRUE(watch(*view, graph)) << graph->name;
    } while (isNew);
  }
}
