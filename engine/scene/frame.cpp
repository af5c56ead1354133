/*
 * Starts the parts of the engine, drives them frame by frame and shuts them down in a fixed order.
 * Each frame advances clockState, takes in input and messages, runs the physics steps that are due
 * and then the callbacks; only afterwards does it free destroyed objects, draw and change scenes.
 * One Game at a time, held in `running`, owns this sequence. Quitting only sets a flag, which a
 * frame checks after reading the devices.
 */
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/later.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/routine_task.h"
#include "engine/core/time.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"
#include "engine/scene/lifecycle.h"
#include "engine/storage/store.h"

namespace engine {

namespace {

Game* running = nullptr;

constexpr int mostSteps = 5;  // in one frame; after a hitch the game slows down instead of jumping

void seedRandom(std::uint64_t seed) {
  // A seed of 7 gives the four generators 7, 8, 9 and 10, so drawing from one does not shift the
  // numbers of another.
  if (!seed) seed = std::uint64_t(std::chrono::system_clock::now().time_since_epoch().count());
  random().seed(seed);
  shuffleRandom().seed(seed + 1);
  floorRandom().seed(seed + 2);
  cosmeticRandom().seed(seed + 3);
}

}  // namespace

// Asks Linux for the program's own path, so the working directory does not matter.
std::string besideProgram(const std::string& name) {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
}

Game::Game(GameOptions options)
    : draws(!options.headless || options.pictures), options_(std::move(options)) {
  if (running) throw std::logic_error("a game is running already");
  running = this;
  clockState = {};
  log::forget();
  // Headless games are tests and tools, which must give the same result every time.
  seedRandom(options_.headless && !options_.seed ? 1 : options_.seed);
  steps::openContent();
  try {
    steps::openStore();
  } catch (const store::FolderInUse&) {
    // A destructor does not run when its constructor throws, so this must be cleared here or no
    // later game could start.
    running = nullptr;
    throw;
  }
  steps::openPictures();
  steps::openSounds();
  Lifecycle::beginScenes();
}

void Game::reseed(std::uint64_t seed) {
  options_.seed = seed;
  seedRandom(seed);
}

Game::~Game() {
  // The callbacks for focus and quitting need living objects, so they come before endScenes.
  close();
  steps::forgetPlayers();
  Lifecycle::endScenes();
  steps::flushStore();  // the last callbacks still write to it
  RoutineTask::forgetAll();
  delayed::forgetAll();
  steps::forgetPhysics();
  steps::forgetAnimation();
  steps::forgetInterface();
  steps::forgetInput();
  steps::forgetAudio();
  steps::forgetRender();
  steps::forgetNet();
  steps::forgetAccount();
  steps::forgetServices();
  steps::forgetStore();
  running = nullptr;
}

Game* Game::current() { return running; }
void Game::quit() { quitting_ = true; }
void Game::screenshot(const std::string& file) { steps::saveScreenshot(file); }

void Game::focus(bool hasFocus) {
  if (focused_ == hasFocus) return;
  focused_ = hasFocus;
  Lifecycle::focusChanged(hasFocus);
  if (!hasFocus) store::flush();
}

// Losing the focus saves the floor, so that callback comes first, even if the game has already lost
// the focus: it may have run on since.
void Game::close() {
  if (closed_) return;
  closed_ = true;
  focused_ = false;
  Lifecycle::focusChanged(false);
  Lifecycle::quitting();
}

void Game::run(double seconds) {
  // The small addend keeps a quotient such as 59.9999999 from being cut to 59.
  int frames = int(seconds / options_.frameSeconds + 1e-6);
  for (int i = 0; i < frames; ++i)
    if (!frame()) return;
}

void Game::tick() {
  double real = time::sinceStart(), passed = options_.frameSeconds;
  if (!options_.headless && lastTick_ >= 0) passed = real - lastTick_;
  lastTick_ = real;
  ClockState& c = clockState;
  ++c.frame;
  c.unscaledDelta = float(passed);
  c.unscaledNow += passed;
  // With a step of 0.02 and a scale of 1, a hitch of 0.5 s adds only 0.1 s of game time, while
  // unscaledDelta stays 0.5.
  double game = std::min(passed * c.scale, double(mostSteps) * c.step);
  c.delta = float(game);
  c.now += game;
  c.owed += game;
}

void Game::physicsSteps() {
  ClockState& c = clockState;
  // Owing 0.05 s at a step of 0.02 runs two steps and keeps 0.01 s for the next frame. The
  // tolerance accepts a sum that rounding left just short of a step.
  for (int i = 0; i < mostSteps && c.scale != 0 && c.owed >= c.step - 1e-9; ++i) {
    Lifecycle::startNew();
    c.owed -= c.step;
    ++c.steps;
    c.inStep = true;
    steps::beginStep();
    Lifecycle::physicsStep();
    steps::animatePhysics(c.step);
    steps::movePathAgents(c.step);
    steps::simulate(c.step);
    steps::reportContacts();
    RoutineTask::afterPhysicsStep();
    steps::endStep();
    c.inStep = false;
  }
  // A callback that sets the scale to 0 ends the loop early; this drops all but one of the steps
  // still owed.
  c.owed = std::min(c.owed, double(c.step));
}

bool Game::frame() {
  if (closed_) return false;
  tick();
  Lifecycle::tidyCalls();
  steps::pollWindow();
  steps::readDevices();
  if (quitting_) {
    close();
    return false;
  }
  steps::deliverAnswers();
  steps::answerServices();
  steps::receiveFromPlayers();
  Lifecycle::startNew();
  physicsSteps();

  steps::pointAtColliders();
  steps::runInterface();
  Lifecycle::startNew();
  Lifecycle::frame();
  RoutineTask::afterFrameCallbacks();
  delayed::runDue();
  const ClockState& c = clockState;
  steps::runTweens(c.delta, c.unscaledDelta);
  steps::animate(c.delta, c.unscaledDelta);
  Lifecycle::lateFrame();
  Lifecycle::startNew();  // so that nothing is drawn before it has started
  steps::sendToPlayers();

  Lifecycle::freeDestroyed();
  steps::rebuildTilemaps();
  steps::layOutInterface();
  steps::advanceParticles(c.delta);
  steps::playSounds();
  if (draws) steps::draw();
  RoutineTask::afterDrawing();

  if (Lifecycle::changeScenes()) {
    // Loading is not play time, and the next frame follows at once.
    lastTick_ = time::sinceStart() - options_.frameSeconds;
    store::flush();
  }
  steps::flushStore();
  waitForNextFrame();
  return true;
}

void Game::waitForNextFrame() {
  if (options_.headless || frameCap <= 0) return;
  // Counted from the frame's tick: at a cap of 50, 12 ms of work leaves 8 ms to sleep.
  double early = lastTick_ + 1. / frameCap - time::sinceStart();
  if (early > 0) std::this_thread::sleep_for(std::chrono::duration<double>(early));
}

}  // namespace engine
