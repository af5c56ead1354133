/*
 * Tests when components are created, enabled, started, called, disabled and destroyed, and in
 * which order. Components write each callback with their object's name into a diary; readDiary()
 * returns and empties it, so some calls only discard what is not of interest. frames() advances
 * the game, which separates callbacks that run inside a call from those that wait for a frame.
 * Where a test has to act in the middle of a frame, it does so in the hooks of an Actor.
 */
#include "support.h"

using namespace engine;

// Like the game's services: created before all other components, wherever its object is.
class Service : public Witness {
 public:
  static constexpr int createdOrder = 1;
  static constexpr int startedOrder = 1;  // but started after them
  void frame() override { note("frame"); }
};
class Walker : public Witness {
 public:
  void frame() override { note("frame"); }
};
class EarlyWalker : public Walker {
 public:
  // Affects only the frame callbacks; such a walker is started in the usual order.
  static constexpr int frameOrder = 2;
};
class Stepper : public Witness {
 public:
  void physicsStep() override { note("step"); }
};

COMPONENT(Service)
COMPONENT(Walker)
COMPONENT(EarlyWalker)
COMPONENT(Stepper)

namespace {

// A template named "parent" with the children "a" and "b".
Ref<SceneObject> family() {
  // Templates are not part of the running scene: their components get no callbacks, and only
  // copies made by spawn() do.
  auto parent = createTemplate("parent");
  parent->add<Witness>();
  createObject("a", parent)->add<Witness>();
  createObject("b", parent)->add<Witness>();
  return parent;
}

}  // namespace

TEST_F(SceneTest, spawningRunsCreatedAndEnabledInsideTheCallAndStartedLater) {
  auto model = family();
  EXPECT_EQ(readDiary(), Diary{});
  auto copy = spawn(model, {{1, 2}});
  // First the whole family is created, then the whole family is enabled, so each object can rely
  // on the others in `enabled`.
  EXPECT_EQ(readDiary(), (Diary{"parent (Clone).created", "a.created", "b.created",
                                "parent (Clone).enabled", "a.enabled", "b.enabled"}));
  copy->name = "rat";  // set before `started`, which must see it
  // Under a living parent no spawn() is needed; the component is created and enabled while it is
  // added.
  createObject("c", copy)->add<Witness>();
  EXPECT_EQ(readDiary(), (Diary{"c.created", "c.enabled"}));
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"rat.started", "a.started", "b.started", "c.started"}));
  destroy(copy);
  EXPECT_EQ(readDiary(), Diary{});
  frames(1);
  // Here the order goes by object: each is disabled and destroyed before the next one's turn.
  EXPECT_EQ(readDiary(), (Diary{"rat.disabled", "rat.destroyed", "a.disabled", "a.destroyed",
                                "b.disabled", "b.destroyed", "c.disabled", "c.destroyed"}));
}

TEST_F(SceneTest, spawnedObjectsStartBeforeTheirFirstStepOrFrame) {
  auto actor = makeActor();
  auto walker = createTemplate("walker"), stepper = createTemplate("stepper");
  walker->add<Walker>();
  stepper->add<Stepper>();
  actor->onFrame = [&] { actor->onFrame = nullptr, spawn(walker)->name = "w"; };
  frames(2);
  // Two frames ran but there is one `w.frame`: the walker came during the first frame and took
  // part from the second. The name was set after spawn(), so only `started` sees it.
  EXPECT_EQ(readDiary(),
            (Diary{"walker (Clone).created", "walker (Clone).enabled", "w.started", "w.frame"}));
  actor->onStep = [&] { actor->onStep = nullptr, spawn(stepper)->name = "s"; };
  frames(2);
  // Steps run before frames. The stepper came during a step, was started before the walker's
  // frame, and had its first step in the next round.
  EXPECT_EQ(readDiary(), (Diary{"stepper (Clone).created", "stepper (Clone).enabled", "s.started",
                                "w.frame", "s.step", "w.frame"}));
}

TEST_F(SceneTest, objectsThatAreSwitchedOffSleep) {
  auto model = family();
  // Switched off in the template, so it is off in the copy too, and even `created` waits until it
  // is first switched on.
  model->child("a")->setActive(false);
  auto copy = spawn(model);
  copy->name = "p";
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"parent (Clone).created", "b.created", "parent (Clone).enabled",
                                "b.enabled", "p.started", "b.started"}));
  auto sleeper = copy->child("a");
  EXPECT_FALSE(sleeper->isActiveInHierarchy());
  sleeper->setActive(true);
  EXPECT_EQ(readDiary(), (Diary{"a.created", "a.enabled"}));
  sleeper->setActive(false);
  EXPECT_EQ(readDiary(), (Diary{"a.disabled"}));
  frames(1);
  EXPECT_EQ(readDiary(), Diary{});  // not started while inactive
  sleeper->setActive(true);
  frames(1);
  // Created only once, but enabled each time. Starting waits for a frame in which the object is
  // active.
  EXPECT_EQ(readDiary(), (Diary{"a.enabled", "a.started"}));

  // Objects that were never active get no callbacks at all.
  model->setActive(false);
  destroy(spawn(model));
  frames(1);
  EXPECT_EQ(readDiary(), Diary{});
}

TEST_F(SceneTest, anObjectCanSwitchItselfOffOrDestroyItselfWhenCreated) {
  int enabled = 0, started = 0, created = 0;
  auto count = [&](Actor& a) {
    ++created;
    a.onEnabled = [&] { ++enabled; };
    a.onStarted = [&] { ++started; };
  };
  // `prepare` runs as part of creation, so the object is switched off before it could be enabled.
  Actor::prepare = [&](Actor& a) { count(a), a.object().setActive(false); };
  auto sleeper = makeActor();
  frames(1);
  EXPECT_EQ(enabled + started, 0);
  sleeper->object().setActive(true);
  frames(1);
  // Switching it on continues where it stopped and does not create it again.
  EXPECT_EQ(created, 1);
  EXPECT_EQ(enabled, 1);
  EXPECT_EQ(started, 1);

  Actor::prepare = [&](Actor& a) { count(a), destroy(Ref(&a.object())); };
  auto object = createObject("short life");
  object->add<Actor>();
  // Gone already when add() returns; the count of started stays at 1 below.
  EXPECT_FALSE(object);
  frames(2);
  EXPECT_EQ(created, 2);
  EXPECT_EQ(started, 1);
}

TEST_F(SceneTest, servicesAreCalledFirstThenParentsThenChildren) {
  auto model = createTemplate("1");
  model->add<Walker>();
  auto child = createObject("2", model);
  child->add<Walker>();
  createObject("3", child)->add<Service>();
  createObject("4", model)->add<EarlyWalker>();
  spawn(model)->name = "1";
  readDiary();
  frames(1);
  // The objects form the tree 1 > 2 > 3 with 4 below 1. The Service on 3 starts last but has its
  // frame first, and the EarlyWalker on 4 follows it. The plain walkers come after, parent before
  // child.
  EXPECT_EQ(readDiary(), (Diary{"1.started", "2.started", "4.started", "3.started",  //
                                "3.frame", "4.frame", "1.frame", "2.frame"}));

  // A newer parent still comes before its children.
  auto late = createObject("0");
  late->add<Walker>();
  findByName("1")->setParent(late);
  readDiary();
  frames(1);
  frames(1);
  Diary calls = readDiary();
  // Only the last five calls are compared, which is one full frame of the five components; what
  // came before includes the start of `0`.
  EXPECT_EQ(Diary(calls.end() - 5, calls.end()),
            (Diary{"3.frame", "4.frame", "0.frame", "1.frame", "2.frame"}));
}

TEST_F(SceneTest, destroyedMeansGoneAtOnce) {
  auto root = createObject("root"), victim = createObject("victim", root),
       below = createObject("below", victim);
  Ref<Walker> part(&below->add<Walker>());
  frames(1);
  readDiary();

  // The walker therefore has had its frame when the victim is destroyed.
  auto killer = makeActor();  // newer, so it runs after the walker in each frame
  int ownFrames = 0;
  killer->onFrame = [&] {
    killer->onFrame = [&] { ++ownFrames; };
    destroy(victim);
    // Destroying an object empties the references to everything below it, components included, and
    // no search finds them, not even one that includes inactive objects.
    EXPECT_FALSE(victim || below || part);
    EXPECT_EQ(victim, nullptr);
    EXPECT_EQ(root->childCount(), 0);
    EXPECT_FALSE(root->child("victim"));
    EXPECT_FALSE(root->getInChildren<Walker>());
    EXPECT_FALSE(findByName("below"));
    EXPECT_TRUE(findAll<Walker>(SceneObject::Inactive::Include).empty());
    // Using an empty reference throws instead of reaching the dead component.
    EXPECT_THROW(part->note("used"), NoneReference);
    EXPECT_THROW(root->child(0), std::out_of_range);
    destroy(victim);  // destroying it again is harmless
  };
  killer->onLateFrame = [&] {
    killer->onLateFrame = nullptr;
    SceneObject& self = killer->object();
    destroy(Ref(&self));
    self.name = "still at work";  // running code may finish
    EXPECT_TRUE(self.isGone());
    // Still active, since `disabled` has not been called yet.
    EXPECT_TRUE(self.isActiveInHierarchy());
  };
  frames(3);
  // The killer destroyed itself in the late part of the same frame, so its new frame hook never
  // ran.
  EXPECT_EQ(ownFrames, 0);
  EXPECT_EQ(readDiary(), (Diary{"below.frame", "below.disabled", "below.destroyed"}));
}

// The children's references are empty from destroy() until the parent's `destroyed` runs in the
// next frame. There they are valid again, and a child moved out of the parent survives with its
// components.
TEST_F(SceneTest, aDestroyedParentCanSaveItsChildren) {
  auto chest = createObject("chest"), coin = createObject("coin", chest);
  Ref<Walker> walker(&coin->add<Walker>());
  chest->add<Actor>().onDestroyed = [&] {
    ASSERT_TRUE(coin);  // valid again
    coin->setParent(nullptr);
  };
  frames(1);
  destroy(chest);
  EXPECT_FALSE(coin);
  frames(1);
  ASSERT_TRUE(coin && walker);
  readDiary();
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"coin.frame"}));
  EXPECT_EQ(coin->parent(), nullptr);
}

TEST_F(SceneTest, componentsCanBeRemovedAtOnceOrWhileTheyAreUsed) {
  auto thing = createObject("thing");
  Ref<Witness> first(&thing->add<Witness>()), second(&thing->add<Witness>());
  frames(1);
  readDiary();
  // remove() calls `disabled` and `destroyed` before it returns, whereas destroy() empties the
  // reference and leaves the callbacks to the next frame.
  thing->remove(*first);
  EXPECT_FALSE(first);
  EXPECT_EQ(readDiary(), (Diary{"thing.disabled", "thing.destroyed"}));
  for (Ref<Witness> w : thing->getAll<Witness>()) destroy(Ref<Component>(w));
  EXPECT_FALSE(second || thing->get<Witness>());
  EXPECT_EQ(readDiary(), Diary{});
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"thing.disabled", "thing.destroyed"}));
  EXPECT_TRUE(thing);
}

TEST_F(SceneTest, activeInTheHierarchyIsMoreThanTheOwnFlag) {
  auto parent = createObject("parent"), child = createObject("child", parent);
  Ref<Walker> walker(&child->add<Walker>());
  frames(1);
  readDiary();

  parent->setActive(false);
  // The own flag is unchanged; only the state that includes the parents is off.
  EXPECT_TRUE(child->isActive());
  EXPECT_FALSE(child->isActiveInHierarchy() || walker->isActiveAndEnabled());
  EXPECT_TRUE(findAll<Walker>().empty());
  EXPECT_EQ(findAll<Walker>(SceneObject::Inactive::Include).size(), 1u);
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"child.disabled"}));

  parent->setActive(true);
  parent->setActive(false);
  parent->setActive(true);
  // No frame lies between, so these callbacks run inside setActive().
  EXPECT_EQ(readDiary(), (Diary{"child.enabled", "child.disabled", "child.enabled"}));

  walker->setEnabled(false);
  // A disabled component can still be found on its object, which stays active.
  EXPECT_TRUE(child->isActiveInHierarchy() && child->get<Walker>());
  frames(1);
  parent->setActive(false);
  parent->setActive(true);
  // Switching the parent off and on does not touch a component that is disabled itself, hence the
  // single entry.
  EXPECT_EQ(readDiary(), (Diary{"child.disabled"}));
  walker->setEnabled(true);
  frames(1);
  // No `started` here: that happened in the first frame and does not come again.
  EXPECT_EQ(readDiary(), (Diary{"child.enabled", "child.frame"}));
}

TEST_F(SceneTest, copiesBearTheTemplatesNameAndOneMark) {
  auto rat = createTemplate("Rat (old)");
  auto copy = spawn(rat), copyOfCopy = spawn(copy);
  // The copy of a copy gets no second mark, and the brackets in the template's own name are left
  // alone.
  EXPECT_EQ(copy->name, "Rat (old) (Clone)");
  EXPECT_EQ(copyOfCopy->name, "Rat (old) (Clone)");
  EXPECT_EQ(copyOfCopy->templateName(), "Rat (old)");
}

TEST_F(SceneTest, searchesKeepTheOrderInWhichObjectsWereMade) {
  auto a = createObject("a"), b = createObject("b"), c = createObject("c", a);
  // Components are added in the order c, a, b, which differs from the order of the objects a, b,
  // c. This shows that findAll() goes by the age of the components and findByTag() by that of the
  // objects.
  for (auto& o : {c, a, b}) o->add<Witness>(), o->tag = "T";
  b->setParent(a);
  // Puts b before c among the children of a, which changes the search below a but not the one in
  // the scene.
  a->child("b")->siblingIndex(0);
  Ref<Witness> ofA = a->get<Witness>(), ofB = b->get<Witness>(), ofC = c->get<Witness>();

  // In the scene: by age, even after moves. Below an object: itself first, then depth first.
  EXPECT_EQ(findAll<Witness>(), (std::vector{ofC, ofA, ofB}));
  EXPECT_EQ(findByTag("T"), (std::vector{a, b, c}));
  EXPECT_EQ(a->getAllInChildren<Witness>(), (std::vector{ofA, ofB, ofC}));
  b->setActive(false);
  b->setActive(true);
  c->setParent(nullptr);
  scenes::keep(c);
  // Neither switching off and on, nor a new parent, nor being kept across scenes makes a component
  // younger.
  EXPECT_EQ(findAll<Witness>(), (std::vector{ofC, ofA, ofB}));
}
