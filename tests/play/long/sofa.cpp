/*
 * Starts and closes the game as a player at home would, with one data folder that outlives each
 * program, so progress is kept between starts.
 */
#include "tests/play/long/sofa.h"

#include "engine/scene/scene.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "tests/scratch.h"
#include "tests/start.h"

Sofa::Sofa(std::uint64_t seed) : dice_(seed), seed_(seed), data_(newScratchFolder()) {}

Sofa::~Sofa() {
  // The game must be gone before its folder is removed.
  game_.reset();
  removeScratchFolder(data_);
}

bool Sofa::isAt(const char* scene) {
  return engine::scenes::active()->name() == scene && Fading::GameStarted();
}

void Sofa::startProgram() {
  // Each start gets another seed that can still be repeated: 5 gives 1005, then 2005.
  game_.emplace(engine::GameOptions{.content = "content",
                                    .baked = "baked",
                                    .data = data_,
                                    .headless = true,
                                    .seed = seed_ + 1000 * ++starts_});
}

void Sofa::closeProgram() {
  // The frame after quit lets the game act on it before it is destroyed.
  game_->quit();
  game_->frame();
  game_.reset();
  pad_ = -1;
}

void Sofa::enterFortress() {
  FileBasedPrefs::SetInt("helloWorld", 1);
  startNewGame();
  storeProgress();
}
