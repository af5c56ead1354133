// Dialogues: their typewriter effect, their graphs, and the full-screen view.
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_view.h"
#include "game/camp/people/text_reveal.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

// The shown part is wrapped in the given colour and the rest stays in the text in a transparent
// one. Where the cut falls inside a tag such as i, the tag is closed before the colour ends and
// opened again after it. At length 3, "ab<i>cd</i>e" therefore shows "ab<i>c</i>" and hides
// "<i>d</i>e".
TEST(Typewriter, keepsTagsBalancedAndTheRestUnseen) {
  const std::string white = "<color=white>", unseen = "<color=#00000000>", end = "</color>";
  // Colour tags inside the text would make hidden letters visible, so while some letters are
  // hidden each such tag, in upper or lower case, is replaced by a new transparent stretch. Once
  // such a text is complete it is returned as written, without the white. A "<" that is never
  // closed does not count as a tag, and the text from there on is shown at once.
  const struct {
    const char* text;
    // Counts visible letters, neither tags nor bytes: one step into "жук" shows the whole two-byte
    // "ж".
    int length;
    std::string shown;
  } cases[] = {
      {"ab<i>cd</i>e", 0, white + end + unseen + "ab<i>cd</i>e" + end},
      {"ab<i>cd</i>e", 2, white + "ab" + end + "<i>" + unseen + "cd</i>e" + end},
      {"ab<i>cd</i>e", 3, white + "ab<i>c</i>" + end + "<i>" + unseen + "d</i>e" + end},
      {"ab<i>cd</i>e", 5, white + "ab<i>cd</i>e" + end},
      {"<b><i>ab", 1, white + "<b><i>a</i></b>" + end + "<b><i>" + unseen + "b" + end},
      {"жук", 1, white + "ж" + end + unseen + "ук" + end},
      {"ab<COLOR=red>c</color>d", 1,
       white + "a" + end + unseen + "b" + end + unseen + "c" + end + unseen + "d" + end},
      {"a<color=red>b</color>", 2, "a<color=red>b</color>"},
      {"a<b", 1, white + "a<b" + end},
  };
  for (const auto& [text, length, shown] : cases)
    EXPECT_EQ(TextAnimationHelper::CreateAnimatedText(text, length, "white"), shown)
        << text << " at " << length;
}

// Gives each test a game and an empty graph to build in. The fixed seed makes random choices
// repeatable, and an error logged at any time fails the test when the fixture is destroyed.
// Subclasses may choose another frame length.
class Dialogues : public testing::Test {
 protected:
  engine::Game game;
  // Declared after the game, so it is created later and released earlier.
  Ref<DialogueGraph> graph = engine::makeAsset<DialogueGraph>();

  explicit Dialogues(double frameSeconds = 1 / 60.)
      : game{{.content = "content",
              .baked = "baked",
              .headless = true,
              .seed = 3,
              .frameSeconds = frameSeconds}} {}
  ~Dialogues() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // The graph owns the new node; the returned reference has the node's own type, so that tests can
  // set its links.
  template <class Kind>
  Ref<Kind> add(const std::string& words = "") {
    // Kinds without this field ignore the words.
    const auto node = engine::as<Kind>(Ref(&graph->add(std::make_unique<Kind>())));
    if constexpr (requires { node->localizedTextPreview; }) node->localizedTextPreview = words;
    return node;
  }
};

TEST_F(Dialogues, leadToTheFirstOpenLineTheLastEventAndOpenAnswers) {
  // Open from 100 gold on, so 99 and 100 below are the two sides of the limit.
  const DialogueCondition rich{.condType = DialogueCondition::CondtionTypes::GoldCount,
                               .condValue = 100,
                               .logicalType = SerializedVariable::LogicalTypes::GreaterOrEquals};
  const auto flattery = add<DialogueNode>(), root = add<DialogueNode>(),
             plain = add<DialogueNode>();
  const auto listed = add<DialogueAnswerNode>(), bribe = add<DialogueAnswerNode>();
  const auto early = add<DialogueEvent>(), late = add<DialogueEvent>();
  flattery->dialogueConditions = listed->dialogueConditions = bribe->dialogueConditions = {rich};
  root->answersList = {listed};
  // The order matters: the first open line is the next one, while of the events the last one wins.
  root->outputNodes = {early, flattery, bribe, listed, plain, late};
  // When no start node is open, the dialogue begins with root, the one node that nothing here
  // leads to.
  graph->startNodes = {flattery};
  // Called after the last link is set, since the nodes are wired by hand.
  graph->loaded();

  Prefs::SetInt("money", 99);
  EXPECT_EQ(graph->GetStartNode(), root);
  EXPECT_EQ(root->TryGetNextNode(), plain);
  // An answer from answersList is offered even though its condition fails; one that is only among
  // the outputs, like bribe, must be open. With 100 gold listed still appears once, although it is
  // in both lists.
  EXPECT_EQ(root->GetAnswerNodes(), DialogueAnswers{listed});
  Prefs::SetInt("money", 100);
  EXPECT_EQ(graph->GetStartNode(), flattery);
  EXPECT_EQ(root->TryGetNextNode(), flattery);
  EXPECT_EQ(root->GetAnswerNodes(), (DialogueAnswers{listed, bribe}));
  Ref<DialogueEvent> event;
  EXPECT_TRUE(root->TryGetEvent(event));
  EXPECT_EQ(event, late);
}

TEST_F(Dialogues, beginWithAnyPieceOfTheMentorsAdvice) {
  const auto advice = engine::resources::find<DialogueGraph>("Mentor_Advice");
  std::set<DialogueNode*> heard;
  // If the five beginnings are equally likely, 100 talks miss one of them about once in a billion
  // runs.
  for (int talk = 0; talk < 100; ++talk) heard.insert(advice->GetStartNode().get());
  EXPECT_EQ(heard.size(), 5u);
}

// Searches depth first for one way to the end, which is a null line. The set of seen lines is
// passed by value, so each branch knows only its own path: a line met twice on one path is a loop
// and fails, but two answers may lead to the same line. With needsAnswer, a line that has neither
// answers nor a successor is a dead end instead of an end.
static bool canEnd(const Ref<DialogueNode>& line, bool needsAnswer, std::set<DialogueNode*> seen) {
  if (!line) return true;
  if (!seen.insert(line.get()).second) return false;
  const auto answers = line->GetAnswerNodes();
  if (answers.empty())
    return (line->TryGetNextNode() || !needsAnswer) &&
           canEnd(line->TryGetNextNode(), needsAnswer, seen);
  return std::ranges::any_of(answers, [&](const auto& answer) {
    return canEnd(answer->GetNextNode(), needsAnswer, seen);
  });
}

// The speech box, whose graphs have no speaker, cannot show a last line without an answer.
TEST_F(Dialogues, allHaveTheirWordsAndCanBeEndedFromEveryLine) {
  const auto all = engine::resources::all<DialogueGraph>();
  // Without this, a folder with no graphs would pass the loop below.
  ASSERT_FALSE(all.empty());
  for (const auto& one : all)
    for (const auto& node : one->nodes) {
      SCOPED_TRACE(one->name + "#" + node->name);
      if (auto* answer = dynamic_cast<DialogueAnswerNode*>(node.get()))
        EXPECT_NE(answer->GetAnswer(), "");
      if (auto* line = dynamic_cast<DialogueNode*>(node.get())) {
        EXPECT_NE(line->GetDialogue(), "");
        // A brace left after the hero's name is filled in means that a placeholder was not
        // replaced.
        EXPECT_EQ(line->spokenTo("Warrior").find('{'), std::string::npos);
        EXPECT_TRUE(canEnd(line, !one->speaker, {}));
      }
    }
}

// Opens the view over the loaded shop scene and counts how often it reports an end. Game time is
// stopped last, so whatever the view shows afterwards must move by unscaled time.
class FullScreenDialogue : public Dialogues {
 protected:
  Ref<VisualNovel_DialogueSystem> view;
  int ends = 0;

  explicit FullScreenDialogue(double frameSeconds = 1 / 60.) : Dialogues(frameSeconds) {
    SettingsManager::StaticResetAllSettings();
    engine::scenes::load("_shop");
    game.run(1.5);
    view = engine::spawn(engine::resources::find<engine::SceneObject>("ui/talk/dialogue_view"))
               ->get<VisualNovel_DialogueSystem>();
    view->_onDialogueEnd.add(view.get(), [this] { ++ends; });
    engine::time::scale(0);
  }
  // True only once the line is completely written, since the transparent colour marks letters
  // still to come.
  bool says(const std::string& words) const {
    const std::string& text = view->tmp_dialogue->text();
    return text.find(words) != text.npos && text.find("#00000000") == text.npos;
  }
  Ref<engine::SceneObject> answer(int i) const { return view->rect_answersRoot->object().child(i); }
};

class FullScreenDialogueWith : public FullScreenDialogue,
                               public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(EveryDevice, FullScreenDialogueWith,
                         testing::ValuesIn(Visitor::everyDevice));

// The first press completes a line that is still being written, the next one moves on. That is why
// the same action is checked for two different effects.
TEST_P(FullScreenDialogueWith, isReadAnsweredAndEndedWhileTimeStandsStill) {
  Visitor visitor(GetParam());
  const auto press = [&] {
    GetParam() == With::Gamepad ? visitor.press("a") : visitor.use("img_BG");
  };
  const auto portrait = view->img_npcPreview->get<engine::RectTransform>();
  view->ShowDialogue(engine::resources::find<DialogueGraph>("Fortress_Welcome"));
  // Long enough for the view to open, too short for the line to be written up to the name.
  game.run(0.6);
  EXPECT_FALSE(says("Warrior"));
  press();
  EXPECT_TRUE(says("Welcome to the fortress, Warrior."));
  press();
  game.run(2);
  EXPECT_TRUE(says("It has no roof!"));
  EXPECT_EQ(view->tmp_npcName->text(), "Blacksmith");
  // The portrait changes sides during the talk: 440 here, -440 after the next line.
  EXPECT_EQ(portrait->anchored.x, 440);
  press();
  game.run(4);
  EXPECT_EQ(portrait->anchored.x, -440);
  // The visitor finds things by name, so the answer is given one of its own.
  answer(1)->name = "second";
  visitor.use("second");
  game.run(3);
  EXPECT_TRUE(says("carrying people back"));
  press();
  game.run(4);
  EXPECT_FALSE(says("carrying people back"))
      << "a piece of advice follows, and not always the same";
  EXPECT_EQ(ends, 0);
  answer(0)->name = "thanks";
  visitor.use("thanks");
  game.run(2);
  EXPECT_EQ(ends, 1);
  // The end is reported before the view has gone, which needs a little longer.
  game.run(0.6);
  EXPECT_FALSE(view->IsActive());
  EXPECT_FALSE(Visitor::find("img_BG"));

  // The same graph starts with another line the second time.
  view->ShowDialogue(engine::resources::find<DialogueGraph>("Fortress_Welcome"));
  game.run(4);
  EXPECT_TRUE(says("The walls still stand, Warrior"));
}

struct DialogueOnAWeakPhone : FullScreenDialogue {
  DialogueOnAWeakPhone() : FullScreenDialogue(1 / 15.) {}
};

// The typewriter has to go by elapsed time and not by frames: 2.5 seconds are about 37 frames
// here, but 150 at the usual 60 a second.
TEST_F(DialogueOnAWeakPhone, isWrittenAsFastAsElsewhere) {
  view->ShowDialogue(engine::resources::find<DialogueGraph>("Fortress_Welcome"));
  game.run(2.5);
  EXPECT_TRUE(says("Welcome to the fortress, Warrior."));
}

TEST_F(FullScreenDialogue, namesNoKeyOnAPhone) {
  // In the order of engine::texts::languages(), which is indexed with the same number below.
  const char* const lines[] = {"Tap to continue", "Коснись, чтобы продолжить",
                               "Торкнися, щоб продовжити", "Toque para continuar",
                               "Tippe zum Fortfahren"};
  using Presses = VisualNovel_DialogueSystem::pressTypes;
  for (int i = 0; i < 5; ++i) {
    engine::texts::language(engine::texts::languages()[std::size_t(i)]);
    view->_cachedPressType = i == 1 || i == 2 ? Presses::RU : Presses::OTHER;
    EXPECT_EQ(view->GetPressToContinueString(), lines[i]);
  }
}

TEST_F(FullScreenDialogue, isOfferedInTheFortressUntilItWasHeard) {
  // The fixture has stopped the time, but the camp needs it.
  engine::time::scale(1);
  skipLessons();
  Prefs::SetInt(keys::bld_base, 1);
  engine::scenes::load("Base");
  game.run(4);
  Visitor visitor(With::Mouse);
  visitor.use("board/base");
  EXPECT_TRUE(Visitor::find("base/DialogueIcon"));
  visitor.use("btn_dialogueActivate");
  EXPECT_TRUE(BaseManager::Instance->VN_dialogues->IsActive());
  engine::scenes::load("Base");
  game.run(4);
  EXPECT_TRUE(Visitor::find("base/DialogueIcon"));  // because the dialogue was not finished
  visitor.use("board/base");
  visitor.use("btn_dialogueActivate");
  // Hiding the dialogue counts as having heard it, unlike leaving the scene while it is open.
  BaseManager::Instance->VN_dialogues->HideDialogue();
  engine::scenes::load("Base");
  game.run(4);
  EXPECT_FALSE(Visitor::find("base/DialogueIcon"));
}

// The path is first, then inner, which plays the other graph's only line, and then inner's own
// four answers. The second answer leads through the event knock to last.
TEST_F(FullScreenDialogue, comesBackFromAnotherGraphAndTakesNoAnswerThatStillFliesIn) {
  const auto first = add<DialogueNode>("One"), last = add<DialogueNode>("Last");
  const auto inner = add<DialogueContainer>();
  const auto knock = add<DialogueEvent>();
  const auto other = engine::makeAsset<DialogueGraph>();
  static_cast<DialogueNode&>(other->add(std::make_unique<DialogueNode>())).localizedTextPreview =
      "Inner";
  inner->_dialogueGraph = other;
  first->outputNodes = {inner};
  for (const char* words : {"a", "b", "c", "d"})
    inner->outputNode.push_back(add<DialogueAnswerNode>(words));
  engine::as<DialogueAnswerNode>(inner->outputNode[1])->outputNodes = {knock};
  knock->outputNode = {last};
  int knocks = 0;
  knock->OnActivate.add(view.get(), [&] { ++knocks; });

  Visitor keyboard(With::Mouse);
  view->ShowDialogue(graph);
  game.run(0.6);
  keyboard.press("E");
  game.run(0.6);
  EXPECT_TRUE(says("Inner"));
  keyboard.press("E");
  // Pressed while the answers are still flying in, so it must be ignored. Had it been taken, "a",
  // which leads nowhere, would have ended the dialogue and the four answers would not be there.
  keyboard.press("1");
  game.run(1.4);
  ASSERT_EQ(view->rect_answersRoot->object().childCount(), 4);
  // Each answer's resting place is 119 below the one before: 424.5 down to 67.5 in three steps.
  EXPECT_EQ(answer(0)->get<engine::RectTransform>()->anchored, (engine::Vec2{-10, 424.5f}));
  EXPECT_EQ(answer(3)->get<engine::RectTransform>()->anchored, (engine::Vec2{-10, 67.5f}));
  // Now the answers rest and the key picks "b", whose event must fire exactly once on the way.
  keyboard.press("2");
  game.run(1);
  EXPECT_TRUE(says("Last"));
  EXPECT_EQ(knocks, 1);
}
