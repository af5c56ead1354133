/*
 * Tests what happens when callbacks fail and how calls find their receivers: through events, by
 * name, and through the network functions without a connection. Witnesses and Hearers write their
 * calls into a diary, which readDiary() returns and empties, so each expectation covers only what
 * came since the last one. Failures do not reach the test as exceptions; it finds them by counting
 * logged errors.
 */
#include "engine/net/session.h"
#include "support.h"

using namespace engine;

namespace {

int errors() { return log::count(log::Level::Error); }

[[noreturn]] void fail() { throw std::runtime_error("failed"); }

// Adds handlers in all ways that an event offers.
class Hearer : public Component {
 public:
  void hear(int number) { diary.push_back(object().name + std::to_string(number)); }
  void breakDown(int) { fail(); }
  void Act(std::string text) { diary.push_back(object().name + "." + text); }
};

}  // namespace

// Registers `Act` by name, which wired handlers and send() rely on.
COMPONENT(Hearer, Act)

TEST_F(SceneTest, anExceptionEndsAtTheBorderOfItsCallback) {
  Actor::prepare = [](Actor& a) {
    a.onCreated = a.onEnabled = a.onStarted = a.onFrame = a.onLateFrame = a.onStep = a.onDisabled =
        a.onDestroyed = a.onQuitting = fail;
    a.onFocus = [](bool) { fail(); };
  };
  auto broken = createObject("broken");
  broken->add<Actor>();
  broken->add<Witness>();
  broken->get<Actor>()->later("later", 0, fail);
  frames(1);
  destroy(broken);
  frames(1);
  createObject("broken")->add<Actor>();
  game->focus(false);
  // The Witness on the same object got all its calls, although the Actor beside it failed each
  // time.
  EXPECT_EQ(readDiary(), (Diary{"broken.created", "broken.enabled", "broken.started",
                                "broken.disabled", "broken.destroyed"}));
  // One error for each callback and one for the delayed call. A repeated error is not logged again.
  EXPECT_EQ(errors(), 10);
}

TEST_F(SceneTest, aMistakeThatComesBackIsOnlyCounted) {
  auto actor = makeActor();
  int frame = 0;
  // The text differs in each frame, yet it counts as the same mistake: 150 failures give three log
  // entries, the last one at the hundredth.
  actor->onFrame = [&] { throw std::out_of_range("entry " + std::to_string(++frame)); };
  frames(150);
  EXPECT_EQ(errors(), 3);
  EXPECT_EQ(log::recent().back().text, "Actor, frame: entry 100 (100 times) [actor]");
}

TEST_F(SceneTest, eventsReachWhoLivesWhoeverComesGoesOrFails) {
  Event<int> event;
  auto make = [](const char* name) { return Ref<Hearer>(&createObject(name)->add<Hearer>()); };
  auto a = make("a"), b = make("b"), c = make("c");
  event.add(a.get(), &Hearer::breakDown);
  event.add(a.get(), &Hearer::hear);
  event.add(b.get(), &Hearer::hear);
  event.add(c.get(), &Hearer::hear);
  event.add(c.get(), &Hearer::hear);
  // Changes the list while it is being called. The handler removed from `a` has already run, and
  // the one added to `b` must wait for the next raise, so `b1` appears once.
  event.add(c.get(), [&](int n) {
    if (n == 1) event.remove(a.get(), &Hearer::hear), event.add(b.get(), &Hearer::hear);
  });
  // Wired handlers come after the added ones and pass their own argument, not the event's number.
  event.wired.push_back({Ref<Object>(&b->object()), "Act", Argument("wired")});

  event.raise(1);
  EXPECT_EQ(readDiary(), (Diary{"a1", "b1", "c1", "c1", "b.wired"}));
  EXPECT_EQ(errors(), 1);
  destroy(Ref(&b->object()));
  event.remove(c.get(), &Hearer::hear);  // removes one of two handlers
  // Handlers of the destroyed `b` are skipped, the wired one too, and `a` has only the failing one
  // left.
  event.raise(2);
  EXPECT_EQ(readDiary(), (Diary{"c2"}));
  event.removeAll(c.get());
  event.raise(3);
  EXPECT_EQ(readDiary(), Diary{});
}

TEST_F(SceneTest, operationsAreCalledByNameOnAllThatHaveThem) {
  auto thing = createObject("thing");
  thing->add<Hearer>();
  thing->add<Witness>();
  thing->add<Hearer>();
  readDiary();
  // Both Hearers are called, and the Witness, which has no such operation, is passed over. The
  // result tells whether anyone was found.
  EXPECT_TRUE(thing->send("Act", "x"));
  EXPECT_FALSE(thing->send("Unknown"));
  EXPECT_EQ(readDiary(), (Diary{"thing.x", "thing.x"}));
}

TEST_F(SceneTest, offlineThisProgramDecidesAndSharedObjectsAreOrdinaryOnes) {
  EXPECT_FALSE(net::connected() || net::isHost() || net::isClient() || net::peerCount());
  auto copy = net::spawn(createTemplate("rat"), {3, 4}, 90);
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->position(), Vec3(3, 4));
  EXPECT_FALSE(net::isShared(*copy));
  EXPECT_TRUE(net::decides(*copy));
  net::destroy(copy);
  EXPECT_FALSE(copy);
}
