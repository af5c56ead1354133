/*
 * Plays small graphs and clips on a body without a window and checks which states, positions and
 * calls come out. fighter() builds the graph that several tests share, while the fixture's
 * animate() binds a graph and frames() moves time on by 0.02 s each. Clip events and Watchers
 * write to one diary, which readDiary() empties, so each expectation sees just what came since the
 * last reading. The expected numbers follow from frame time, lengths and speeds, so a change to
 * these in a helper shifts them.
 */
#include "engine/animation/animator.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "support.h"

using namespace engine;
using Kind = AnimatorParameter::Kind;

COMPONENT(Dancer, strength, Say, Hit, Act)

// Records its calls, and can hold the body in place.
class Watcher : public StateBehaviour {
 public:
  std::string name;
  bool holds = false;
  // Counts over the Watcher's whole life, and so shows that the same one stays when the body is
  // switched off and on.
  int times = 0;

  void entered(Animator&) override {
    diary.push_back(name + " entered " + std::to_string(++times));
  }
  void left(Animator&) override { diary.push_back(name + " left"); }
  bool takeMovement(Animator&, Vec2) override { return holds; }
};
RECORD(Watcher, name, holds)

namespace {

Ref<Clip> clip(float length, std::vector<ClipEvent> events = {}, bool loop = false) {
  Ref<Clip> c = makeAsset<Clip>();
  c->length = length;
  c->loop = loop;
  c->events = std::move(events);
  return c;
}

// Takes an object with the type under "is" and its fields, or the bare type name as a JSON string;
// an unknown field throws.
StateBehaviourSetup watched(std::string json) {
  StateBehaviourSetup setup;
  setup.fromJson(json);
  return setup;
}

// The states Idle, Walk, Swing, Stunned and Flinch.
Ref<AnimatorGraph> fighter() {
  Ref<AnimatorGraph> g = makeAsset<AnimatorGraph>();
  g->parameters = {{"Attack"},
                   {"GetDamage"},
                   {"Move", Kind::Bool},
                   {"stun", Kind::Bool},
                   {"speed", Kind::Float, 1},
                   {"ClassIndex", Kind::Int}};
  AnimatorLayer base;
  // A waiting trigger may replace a state only after the share in holds: Swing gives way from 0.5
  // * 0.25 s = 0.125 s on. With -1, Stunned keeps Attack waiting, but Flinch interrupts it. One
  // test addresses Swing and Flinch as states[3] and states[4], so their order matters.
  base.states = {{.name = "Idle"},
                 {.name = "Walk", .length = 1},
                 {.name = "Stunned", .holds = -1, .on = "stun", .then = "Idle"},
                 {.name = "Swing",
                  .length = 0.25f,
                  .speedParameters = {"speed"},
                  .holds = 0.5f,
                  .on = "Attack",
                  .then = "Idle"},
                 {.name = "Flinch",
                  .length = 0.05f,
                  .holds = 1,
                  .on = "GetDamage",
                  .then = "Idle",
                  .interrupts = true}};
  base.transitions = {
      {.from = "Idle", .to = "Walk", .conditions = {{"Move"}}},
      {.from = "Walk", .to = "Idle", .conditions = {{"Move", AnimatorCondition::Test::IsNot}}}};
  g->layers = {base};
  return g;
}

}  // namespace

TEST_F(AnimationTest, takesTriggersWhenAStateIsReadyForThem) {
  Animator& a = animate(fighter());
  // Each row goes on from the state, time and waiting triggers that the row before left. Swing
  // stands at 0.02 / 0.25 = 0.08 after one frame and at 0.48 after five more. The next frame
  // reaches 0.14 s, so the waiting Attack restarts Swing at 0.125 s, and the 0.015 s left over
  // give 0.06.
  const struct {
    const char* calls;  // "+" sets a bool, "-" clears it, "~" resets a trigger
    int frames;
    const char* state;
    float share;  // share of the state's clip; -1: any
  } story[] = {
      {"", 1, "Idle", -1},
      {"+Move", 1, "Walk", 0.02f},
      {"Attack", 1, "Swing", 0.08f},
      {"Attack", 5, "Swing", 0.48f},  // the trigger waits, because the first blow has not hit yet
      {"", 1, "Swing", 0.06f},        // 0.015 s after the blow
      {"Attack ~Attack", 7, "Swing", 0.62f},
      {"", 5, "Walk", -1},                    // the blow is over, and the figure still walks
      {"Attack GetDamage", 1, "Flinch", -1},  // may interrupt the blow
      {"-Move", 3, "Idle", -1},
      {"+stun", 1, "Stunned", -1},
      {"Attack", 50, "Stunned", -1},
      {"GetDamage", 1, "Flinch", -1},
      {"", 3, "Stunned", -1},
      {"~Attack -stun", 1, "Idle", -1},
      {"Nonsense +Attack +Nonsense stun", 1, "Idle", -1},  // ignored: unknown, or of another type
  };
  for (const auto& s : story) {
    SCOPED_TRACE(std::string(s.calls) + " -> " + s.state);
    std::istringstream calls(s.calls);
    for (std::string call; calls >> call;) {
      // The comparison yields 1 or 0, so a prefix is cut off if there is one; a call without a
      // prefix stays equal to its name.
      std::string name = call.substr(call[0] == '+' || call[0] == '-' || call[0] == '~');
      if (call[0] == '~')
        a.resetTrigger(name);
      else if (call == name)
        a.trigger(name);
      else
        a.set(name, call[0] == '+');
    }
    frames(s.frames);
    EXPECT_EQ(a.state(), s.state);
    if (s.share >= 0) EXPECT_NEAR(a.stateTime(), s.share, 1e-3f);
  }
}

TEST_F(AnimationTest, easesNumbersToExactlyTheirGoal) {
  Animator& a = animate(fighter());
  int steps = 0;
  // The limit of 60 ends the loop even if the value only creeps towards 3 without ever being equal
  // to it.
  for (; a.getFloat("speed") != 3 && steps < 60; ++steps) a.ease("speed", 3, 0.03f, 0.02f);
  EXPECT_GT(steps, 3);
  EXPECT_LT(steps, 20);
  a.set("speed", 7);  // ignored: a whole number is another type
  a.set("ClassIndex", 2);
  EXPECT_EQ(a.getFloat("speed"), 3);
  EXPECT_EQ(a.getInt("ClassIndex"), 2);
}

TEST_F(AnimationTest, callsOperationsInTheirOrder) {
  Ref<AnimatorGraph> g = makeAsset<AnimatorGraph>();
  g->parameters = {{"speed", Kind::Float, 1}};
  g->layers.resize(1);
  // The clip's events are listed out of order, but must be called by time. No component has an
  // operation Nobody, and that must not disturb the rest.
  g->layers[0].states = {{.name = "Loop",
                          .clip = clip(0.05f, {{0.04f, "Say", "b"}, {0, "Say", "a"}}, true),
                          .events = {{0.02f, "Hit", 1.5}, {0.02f, "Nobody"}},
                          .speedParameters = {"speed"}}};
  Animator& a = animate(g);
  frames(1);
  EXPECT_EQ(readDiary(), (Lines{"a", "hit 15"}));
  // The frame now covers 0.02 * 5.2 = 0.104 s, from 0.02 to 0.124 s in a loop of 0.05 s: b at
  // 0.04, a at 0.05, hit at 0.07, then the same at 0.09, 0.10 and 0.12. The hit at 0.02 belonged
  // to the frame before.
  a.set("speed", 5.2f);  // twice round the clip in one frame
  frames(1);
  EXPECT_EQ(readDiary(), (Lines{"b", "a", "hit 15", "b", "a", "hit 15"}));
  a.speed = 0;
  frames(10);
  EXPECT_EQ(readDiary(), Lines{});
  a.speed = 1;
  time::scale(0);
  frames(10);
  EXPECT_EQ(readDiary(), Lines{});
  // Real time ignores the scale of 0. The parameter is still 5.2, so one frame again makes six
  // calls.
  a.timing = Animator::Timing::Real;
  frames(1);
  EXPECT_EQ(readDiary().size(), 6u);
}

TEST_F(AnimationTest, stopsWhenAnEventEndsItsObject) {
  struct {
    const char* how;
    std::function<void()> act;
  } cases[] = {{"switched off", [this] { body->setActive(false); }},
               {"played something else", [this] { body->get<Animator>()->play("Rest"); }},
               {"destroyed", [this] { destroy(body); }}};
  Ref<AnimatorGraph> g = makeAsset<AnimatorGraph>();
  g->layers.resize(1);
  // Both events fall due in the same frame, so "late" would be recorded if the animator went on
  // through its events after the first one had ended the state.
  g->layers[0].states = {
      {.name = "Act", .length = 0.02f, .events = {{0.01f, "Act"}, {0.01f, "Say", "late"}}},
      {.name = "Rest"}};
  animate(g);
  for (auto& c : cases) {
    SCOPED_TRACE(c.how);
    dancer.onAct = c.act;
    // Restarts the graph in Act, whatever the case before has left. Destroying must be the last
    // case, because the others need the body again.
    body->setActive(false);
    body->setActive(true);
    frames(2);
    EXPECT_EQ(readDiary(), Lines{"act"});
  }
}

TEST_F(AnimationTest, tellsBehavioursWhenTheirStateEndsInAnyWay) {
  Ref<AnimatorGraph> g = fighter();
  std::vector<AnimatorState>& states = g->layers[0].states;
  states[3].behaviours = {watched(R"({"is": "Watcher", /* its name */ "name": "swing"})")};
  states[4].behaviours = {watched(R"("Watcher")")};
  EXPECT_ANY_THROW(watched(R"({"is": "Watcher", "nam": "swing"})"));
  Animator& a = animate(g);
  auto swing = [&] {
    a.trigger("Attack");
    frames(2);
  };
  swing();
  a.trigger("GetDamage");
  frames(1);
  EXPECT_EQ(readDiary(), (Lines{"swing entered 1", "swing left", " entered 1"}));
  frames(5);
  swing();
  // Drops the end of Flinch and the second Swing, so that the next reading shows what switching
  // off does at once, without a frame.
  readDiary();
  body->setActive(false);
  EXPECT_EQ(readDiary(), Lines{"swing left"});
  body->setActive(true);
  EXPECT_EQ(a.state(), "Idle");
  swing();
  destroy(body);
  frames(1);
  EXPECT_EQ(readDiary(), (Lines{"swing entered 3", "swing left"}));
}

// Is enabled before the animator, but the trigger that it sets then must work.
class Opener : public Component {
 public:
  void enabled() override { get<Animator>()->trigger("Attack"); }
};
COMPONENT(Opener)

TEST_F(AnimationTest, beginsAnewWheneverItIsSwitchedOn) {
  body->setActive(false);
  body->add<Opener>();
  Animator& a = body->add<Animator>();
  a.graph = fighter();
  // The second round shows that nothing survives switching off: a Swing that went on would stand
  // at 0.16, not at 0.02 / 0.25 = 0.08.
  for (int i = 0; i < 2; ++i) {
    a.trigger("GetDamage");  // ignored while inactive
    body->setActive(true);
    frames(1);
    EXPECT_EQ(a.state(), "Swing");
    EXPECT_NEAR(a.stateTime(), 0.08f, 1e-3f);
    body->setActive(false);
  }
}

TEST_F(AnimationTest, movesPartsAndPutsThemBack) {
  Ref<SceneObject> arm = createObject("arm", body), hand = createObject("hand", arm);
  arm->localPosition({1, 2});
  hand->localAngle(10);
  Ref<Clip> wave = clip(0.1f);
  // A key holds time, value and the slopes before and after it, so the hand turns evenly by 400
  // degrees a second. Added tracks count from the starting value and the others replace it: x
  // becomes 5, y becomes 2 + 5 = 7. The path "nowhere" matches no object and must do no harm.
  wave->tracks = {{.path = "arm", .what = ClipTrack::What::X, .curve = {{{0, 5, 0, 0}}}},
                  {.path = "arm", .curve = {{{0, 5, 0, 0}}}, .added = true},
                  {.path = "hand",
                   .what = ClipTrack::What::Angle,
                   .curve = {{{0, 0, 0, 400}, {0.1f, 40, 400, 0}}},
                   .added = true},
                  {.path = "nowhere", .curve = {{{0, 5, 0, 0}}}},
                  {.field = "Dancer.strength", .curve = {{{0, 3, 0, 0}}}}};
  // Without this, the second track would act on x too, the default.
  wave->tracks[1].what = ClipTrack::What::Y;
  Ref<AnimatorGraph> g = makeAsset<AnimatorGraph>();
  g->parameters = {{"wave"}};
  g->layers.resize(2);
  g->layers[0].states = {
      {.name = "Idle"},
      {.name = "Wave", .clip = wave, .on = "wave", .then = "Idle", .blend = 0.04f}};
  Ref<Clip> strong = clip(1);
  strong->tracks = {{.field = "Dancer.strength", .curve = {{{0, 5, 0, 0}}}}};
  g->layers[1] = {.weight = 0, .states = {{.name = "Strong", .clip = strong}}};
  Animator& a = animate(g);
  // One frame is half of the 0.04 s blend, so x is midway between 1 and 5, and y between 2 and 7.
  // After three frames the hand has turned by 0.06 * 400 = 24.
  a.trigger("wave");
  frames(1);
  EXPECT_EQ(Vec2(arm->localPosition()), Vec2(3, 4.5f));  // half-way there
  frames(2);
  EXPECT_EQ(Vec2(arm->localPosition()), Vec2(5, 7));
  EXPECT_NEAR(hand->localAngle(), 10 + 24, 1e-3f);
  EXPECT_EQ(dancer.strength, 3);
  // The upper layer draws the value from 3 towards its own 5 by its weight: 3 + 0.5 * (5 - 3) = 4.
  a.layerWeight(1, 0.5f);
  frames(1);
  EXPECT_EQ(dancer.strength, 4);
  a.layerWeight(1, 0);
  frames(5);
  EXPECT_EQ(Vec2(arm->localPosition()), Vec2(1, 2));
  EXPECT_EQ(hand->localAngle(), 10);
  EXPECT_EQ(dancer.strength, 0);
  arm->localPosition({7, 7});  // the animator no longer moves it
  frames(1);
  EXPECT_EQ(Vec2(arm->localPosition()), Vec2(7, 7));
}

TEST_F(AnimationTest, movesTheBodyUnlessABehaviourDoes) {
  Ref<Clip> roll = clip(0.1f);
  // The clip goes 2 forward and 1 sideways. For a body turned by 90 degrees, forward is +y and
  // sideways is -x, which leads from (4, 4) to (3, 6).
  roll->forwardMotion.keys = {{0, 0, 20, 20}, {0.1f, 2, 20, 20}};
  roll->sideMotion.keys = {{0, 0, 10, 10}, {0.1f, 1, 10, 10}};
  Ref<AnimatorGraph> g = makeAsset<AnimatorGraph>();
  g->parameters = {{"roll"}, {"held"}};
  g->layers.resize(1);
  g->layers[0].states = {{.name = "Idle"},
                         {.name = "Roll", .clip = roll, .on = "roll", .then = "Idle"},
                         {.name = "Held",
                          .clip = roll,
                          .behaviours = {watched(R"({"is": "Watcher", "holds": true})")},
                          .on = "held",
                          .then = "Idle"}};
  Animator& a = animate(g);
  body->angle(90);
  body->position({4, 4});
  a.timing = Animator::Timing::Physics;
  // The order matters: roll brings the body to (3, 6), and held, with the same clip, must leave it
  // there because its Watcher takes the movement.
  for (const char* way : {"roll", "held"}) {
    a.trigger(way);
    frames(7);
    EXPECT_EQ(a.state(), "Idle");
    EXPECT_LT(distance(body->position(), Vec3(3, 6)), 1e-4f) << way;
  }
}

TEST_F(AnimationTest, playsClipsByName) {
  ClipPlayer& p = body->add<ClipPlayer>();
  Ref<Clip> show = clip(0.05f, {{0.05f, "Say", "shown"}}),
            hover = clip(0.04f, {{0, "Say", "hover"}}, true),
            hide = clip(0.05f, {{0.02f, "Say", "hidden"}});
  show->name = "show", hover->name = "hover", hide->name = "hide";
  show->tracks = {{.curve = {{{0, 0, 0, 60}, {0.05f, 3, 60, 0}}}}};
  p.clips = {show, hover, hide};
  p.play();
  p.queue("hover");
  EXPECT_TRUE(p.isPlaying("show"));
  // Covers 0.06 s: show ends at 0.05 s with its event, and hover gets the remaining 0.01 s, enough
  // for its event at 0.
  frames(3);
  EXPECT_EQ(readDiary(), (Lines{"shown", "hover"}));
  EXPECT_TRUE(p.isPlaying("hover"));
  EXPECT_EQ(body->position().x, 3);  // keeps its last position
  // A looping clip has no end of its own, yet must make way for the queued one.
  p.queue("hide");
  frames(2);
  EXPECT_TRUE(p.isPlaying("hide"));
  p.speed = 2;
  frames(2);
  EXPECT_FALSE(p.isPlaying());
  p.play("hide");
  p.stop();
  p.play("nothing");
  frames(5);
  EXPECT_FALSE(p.isPlaying());
}
