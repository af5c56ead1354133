/*
 * Checks when routines, the engine's coroutines, run within a frame, how they wait for one
 * another, where their exceptions go and what ends them. The small routines write into the shared
 * diary, and the tests step the game frame by frame and compare what was written with the expected
 * order. A routine runs up to its first wait inside `start`, so text can be in the diary before a
 * frame has passed. Reading the diary also empties it, so an expectation covers just the time
 * since the last read.
 */
#include "support.h"

using namespace engine;

namespace {

// A routine owns its parameters, so all tests can use these.
Routine note(std::string text) {
  diary.push_back(std::move(text));
  co_return;
}
Routine waitAndNote(Wait wait, std::string text) {
  co_await wait;
  diary.push_back(std::move(text));
}
// The exception leaves on the resume after the wait. With a wait that is already over, such as
// `ended({})`, it leaves inside `start` instead.
Routine fail(Wait wait) {
  co_await wait;
  throw std::runtime_error("failed");
}
// Runs for ever, and records when it is left, for any reason.
Routine guardedLoop(std::string name) {
  diary.push_back(name + " begins");
  // The guard lives in the coroutine's own frame. Destroying a suspended routine destroys its
  // locals too, so the note is written even though the loop below never finishes.
  OnExit leave([name] { diary.push_back(name + " ends"); });
  for (;;) co_await nextFrame();
}

int errors() { return log::count(log::Level::Error); }

}  // namespace

TEST_F(SceneTest, everyWaitEndsInItsFrame) {
  // Larger than the 20 frames the loop below allows, so it stands for "still running when the loop
  // gives up".
  constexpr int never = 99;
  const struct {
    const char* name;
    std::function<Wait()> wait;
    // Frames until the routine ends at time scale 1 and at 0. A frame is 0.02 seconds, so 0.1
    // seconds take 5 of them; in a pause the game's clock stands still and just the real one gets
    // there.
    int frames, framesInPause;
  } cases[] = {
      {"frame", nextFrame, 1, 1},
      {"game frame", nextGameFrame, 1, never},
      {"frame end", frameEnd, 1, 1},
      {"physics step", nextPhysicsStep, 1, never},
      {"no time", [] { return seconds(0); }, 1, never},
      {"game time", [] { return seconds(0.1); }, 5, never},
      {"no real time", [] { return realSeconds(0); }, 1, 1},
      {"real time", [] { return realSeconds(0.1); }, 5, 5},
      {"condition", [] { return until([] { return true; }); }, 1, 1},
      {"ended routine", [] { return ended({}); }, 0, 0},
  };
  auto actor = makeActor();
  for (float scale : {1.f, 0.f})
    for (const auto& c : cases) {
      time::scale(scale);
      RoutineHandle routine = actor->start(waitAndNote(c.wait(), c.name));
      int expected = scale == 0 ? c.framesInPause : c.frames, passed = 0;
      // `passed` stays 0 if the routine has already ended inside `start`, which is what the case
      // with the empty handle expects.
      for (; routine.running() && passed < 20; ++passed) game->frame();
      EXPECT_EQ(passed, expected == never ? 20 : expected) << c.name << ", scale " << scale;
      // Cases that never end in a pause leave their routine waiting, so it is removed before the
      // next case begins.
      actor->stopAllRoutines();
    }
}

TEST_F(SceneTest, routinesHaveTheirPlacesInAFrame) {
  auto actor = makeActor();
  actor->onStep = [] { diary.push_back("step"); };
  actor->onFrame = [] { diary.push_back("frame"); };
  actor->onLateFrame = [] { diary.push_back("late frame"); };
  // A whole frame passes and its notes are thrown away, so that the routines start between two
  // frames and the diary then holds exactly one frame.
  frames(1);
  readDiary();
  // The three are started in a different order from the expected one, which shows that the kind of
  // wait decides the place and not the order of starting.
  actor->start(waitAndNote(frameEnd(), "at the end"));
  actor->start(waitAndNote(nextFrame(), "after frame"));
  actor->start(waitAndNote(nextPhysicsStep(), "after step"));
  frames(1);
  EXPECT_EQ(readDiary(),
            (Diary{"step", "after step", "frame", "after frame", "late frame", "at the end"}));
}

namespace {

Routine parent(Ref<Actor> actor) {
  diary.push_back("parent");
  co_await waitAndNote(nextFrame(), "child");  // runs as part of this routine
  // Unlike the child above, this is a routine of its own with its own handle. It starts in the
  // frame in which the child ended, so its own wait lasts until the frame after.
  co_await ended(actor->start(waitAndNote(nextFrame(), "started")));
  diary.push_back("parent goes on");
  // `note` has no wait and is over before `start` returns, so the parent goes on without losing a
  // frame.
  co_await ended(actor->start(note("at once")));
  co_await note("and again");
}

}  // namespace

TEST_F(SceneTest, theFirstStretchRunsInsideStartAndParentsGoOnInTheFrameOfTheirChild) {
  auto actor = makeActor();
  RoutineHandle routine = actor->start(parent(actor));
  EXPECT_EQ(readDiary(), (Diary{"parent"}));
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"child"}));
  EXPECT_TRUE(routine.running());
  frames(1);
  // All four come in one frame: the started routine ends, which resumes the parent in the same
  // frame, and nothing after that has to wait.
  EXPECT_EQ(readDiary(), (Diary{"started", "parent goes on", "at once", "and again"}));
  EXPECT_FALSE(routine.running());
}

namespace {

Routine catches(Ref<Actor> actor) {
  try {
    co_await fail(nextFrame());
  } catch (const std::runtime_error& e) {
    diary.push_back(std::string("caught: ") + e.what());
  }
  // The failure of a started routine is logged and not thrown here. The wait just ends, and the
  // parent goes on.
  co_await ended(actor->start(fail(nextFrame())));
  diary.push_back("goes on after a failure");
  // The condition is first called while the routine waits for it. What it throws is not caught
  // here, so it ends this routine and becomes the second logged error.
  Wait broken = until([]() -> bool { throw std::runtime_error("bad condition"); });
  co_await broken;
}

}  // namespace

TEST_F(SceneTest, exceptionsOfChildrenAreTheParentsAndThoseOfStartedRoutinesAreLogged) {
  auto actor = makeActor();
  RoutineHandle routine = actor->start(catches(actor));
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"caught: failed"}));
  // The first failure was caught by the parent, so it doesn't count as an error.
  EXPECT_EQ(errors(), 0);
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"goes on after a failure"}));
  EXPECT_EQ(errors(), 1);
  frames(1);
  EXPECT_EQ(errors(), 2);
  EXPECT_FALSE(routine.running());
  EXPECT_FALSE(actor->start(fail(ended({}))).running());  // fails before its first wait
}

TEST_F(SceneTest, cleanUpRunsOnEveryWayOutOfARoutine) {
  const struct {
    const char* name;
    std::function<void(Ref<Actor>, RoutineHandle)> leave;
  } cases[] = {
      {"stopped", [](auto actor, auto routine) { actor->stop(routine), actor->stop(routine); }},
      {"all stopped", [](auto actor, auto) { actor->stopAllRoutines(); }},
      {"switched off", [](auto actor, auto) { actor->object().setActive(false); }},
      {"parent switched off", [](auto actor, auto) { actor->object().parent()->setActive(false); }},
      {"destroyed", [](auto actor, auto) { destroy(Ref(&actor->object())); }},
      {"parent destroyed", [](auto actor, auto) { destroy(actor->object().parent()); }},
      {"component destroyed", [](auto actor, auto) { destroy(Ref<Component>(actor)); }},
      {"component removed", [](auto actor, auto) { actor->object().remove(*actor); }},
  };
  for (const auto& c : cases) {
    // Each case needs a new actor under a parent of its own, because most of the ways out destroy
    // or switch off one of the two.
    Ref<Actor> actor(&createObject("actor", createObject("parent"))->add<Actor>());
    RoutineHandle routine = actor->start(guardedLoop(c.name));
    frames(2);
    actor->setEnabled(false);  // disabling alone doesn't end routines
    frames(1);
    EXPECT_TRUE(routine.running()) << c.name;
    c.leave(actor, routine);
    frames(1);
    // Exactly one "ends" is expected, so stopping twice must not run the clean-up twice.
    EXPECT_EQ(readDiary(), (Diary{std::string(c.name) + " begins", std::string(c.name) + " ends"}));
    EXPECT_FALSE(routine.running()) << c.name;
  }
}

namespace {

Routine stopsItself(Ref<Actor> actor, std::shared_ptr<RoutineHandle> self) {
  OnExit leave([] { diary.push_back("left"); });
  // The first stretch runs inside `start`, before the caller has stored the handle in `*self`. The
  // handle can be read only after this wait.
  co_await nextFrame();
  actor->stop(*self);
  // A routine that is running can't be destroyed under its own feet: the stop takes effect at its
  // next wait, and a second stop changes nothing.
  actor->stop(*self);
  diary.push_back("runs on to its next wait");
  co_await nextFrame();
  diary.push_back("never");
}

}  // namespace

TEST_F(SceneTest, aRoutineCanStopItselfOrEndItsOwnObject) {
  auto actor = makeActor();
  // Shared with the routine, because the handle exists only after `start` returns, when the
  // routine already has its parameters.
  auto self = std::make_shared<RoutineHandle>();
  *self = actor->start(stopsItself(actor, self));
  frames(3);
  EXPECT_EQ(readDiary(), (Diary{"runs on to its next wait", "left"}));
}

TEST_F(SceneTest, routinesDoNotStartWhereNobodyWouldEndThem) {
  auto actor = makeActor();
  Ref<Actor> inTemplate(&createTemplate("template")->add<Actor>());
  EXPECT_FALSE(inTemplate->start(note("in a template")));
  actor->object().setActive(false);
  EXPECT_FALSE(actor->start(note("on a sleeping object")));
  // Switched on again, so that the refusals below are due to the destruction and not to a sleeping
  // object.
  actor->object().setActive(true);

  // A plain pointer for calling `start` from the callbacks and after `destroy`. Its last direct
  // use comes before the next frame.
  Actor* dying = actor.get();
  dying->onDisabled =
      dying->onDestroyed = [&] { dying->start(guardedLoop("in the last callbacks")); };
  destroy(actor);
  EXPECT_FALSE(dying->start(note("on a destroyed component")));
  frames(3);
  EXPECT_EQ(readDiary(), Diary{});
}

TEST_F(SceneTest, delayedCallsWaitByTheirClockAndDieWithTheirComponent) {
  auto actor = makeActor();
  auto say = [](const char* text) { return [text] { diary.push_back(text); }; };
  actor->later("now", 0, say("soon"));
  // Due after 5 frames of 0.02 seconds. The calls of `frames` below add up to 1 + 3 + 1, so it
  // must be missing after the fourth and present after the fifth.
  actor->later("a", 0.1, say("later"));
  actor->later("b", 0.04, say("cancelled"));
  actor->cancel("b");
  EXPECT_TRUE(actor->isWaiting("a") && !actor->isWaiting("b"));
  EXPECT_EQ(readDiary(), Diary{});  // never runs inside the call
  // Delayed calls are no routines: neither this nor switching off the object cancels them.
  actor->stopAllRoutines();
  actor->object().setActive(false);
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"soon"}));
  frames(3);
  EXPECT_EQ(readDiary(), Diary{});
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"later"}));

  time::scale(0);
  actor->later("game", 0, say("game time"));
  actor->later("real", 0.04, say("real time"), Clock::Real);
  auto effect = createObject("effect"), window = createObject("window");
  destroy(effect, 0.04);
  destroy(window, 0.04, Clock::Real);
  // Two frames are 0.04 seconds of real time, while the game's clock stands still. So the call and
  // the window on the real clock are due, and the others are not.
  frames(2);
  EXPECT_EQ(readDiary(), (Diary{"real time"}));
  EXPECT_TRUE(effect && !window);
  // Ends the component while its "game" call is still waiting. With time running again the effect
  // goes within the three frames, but the call must never come.
  destroy(actor);
  time::scale(1);
  frames(3);
  EXPECT_EQ(readDiary(), Diary{});
  EXPECT_FALSE(effect);
}
