/*
 * Plays one run with a simulated player, frame by frame, and sums up how it went. `play` sets out
 * from the fortress and then repeats one cycle: the player acts, the game advances by a frame, and
 * the witness and the optional callbacks look at the outcome. The loop ends on death, on the last
 * floor, when `isDone` agrees or when the game time is used up. After that `endRun` can bring up
 * the result screen, and the faults are gathered in the returned `End`.
 */
#include "tests/play/runs/journey.h"

#include <fmt/format.h>
#include <time.h>

#include "engine/core/types/enums.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "game/ui/result/death_screen.h"
#include "tests/play/player/player.h"
#include "tests/play/player/witness.h"
#include "tests/start.h"

namespace {

// The CPU time of this thread.
double milliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

void setOut(const Journey& journey) {
  if (!engine::scenes::loaded("Base")) startNewGame();
  if (!journey.isNew) storeProgress();
  if (!journey.place.empty() && FileBasedPrefs::GetInt(journey.place) == 0)
    FileBasedPrefs::SetInt(journey.place, 1);  // as if found
  beginRaid({.hero = journey.hero, .place = journey.place, .prepare = journey.prepare});
}

// Returns whether the result's buttons have appeared.
bool endRun(engine::Game& game, Player& player, Witness& witness) {
  // Waits for a minute at most, since 3600 frames are a minute of game time. FinishGame is called
  // again in each frame that allows it, until the button is usable.
  for (int frame = 0; frame < 60 * 60; ++frame) {
    if (const auto run = GameManager::Instance) {  // null: on the way to a floor
      if (run->ButLeave->isUsable()) return true;
      if (Fading::GameStarted() && GameManager::isInGame() && !run->isCrossReviving)
        run->FinishGame();
    }
    player.play();
    game.frame();
    if (player.hero() && !DeathScreenNew::isOpen()) witness.look(player);
  }
  return false;
}

}  // namespace

std::string Journey::End::text() const {
  std::string text = fmt::format("{}{} floor {} after {:.1f} minutes, longest frame {:.1f} ms",
                                 faults.empty() ? "" : "faults: ", died ? "died on" : "reached",
                                 floor, minutes, longestFrame);
  for (const std::string& fault : faults) text += "\n    " + fault;
  return text;
}

Journey::End Journey::play() const {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = seed});
  return play(game);
}

Journey::End Journey::play(engine::Game& game) const {
  game.draws = draws;
  setOut(*this);
  Player player;
  player.style = style;
  player.patience = patience;
  Witness witness;
  End end;
  engine::Ref<GameManager> place;
  long arrived = 0;
  float health = 0;
  std::vector<engine::Ref<Mob>> monsters;
  const long frames = long(minutes * 3600);
  bool isHome = false;
  for (long frame = 1; frame <= frames && !end.died && !isHome && end.floor < lastFloor; ++frame) {
    player.play();
    const double begun = milliseconds();
    game.frame();
    const double spent = milliseconds() - begun;
    end.minutes = double(frame) / 3600;
    const auto body = player.hero();
    if (!body) continue;
    // Another GameManager means another floor. Taking this frame as the arrival keeps health and
    // monsters of the previous floor from being compared with the new ones.
    if (!place || place != GameManager::Instance) arrived = frame;
    place = GameManager::Instance;
    if (frame > arrived) {
      // Healing must not cancel earlier damage: a change from 80 to 65 adds 15, and one from 65 to
      // 90 adds 0.
      end.damage += std::max(0.f, health - body->HP);
      end.kills +=
          int(std::ranges::count_if(monsters, [](const auto& m) { return m && !m->alive; }));
    }
    health = body->HP;
    // The list keeps only living monsters, so that a death is counted once, in the next frame.
    monsters = engine::findAll<Mob>();
    std::erase_if(monsters, [](const auto& monster) { return !monster->alive; });
    if (frame > arrived + 60) end.longestFrame = std::max(end.longestFrame, spent);
    witness.look(player);
    // The stored depth counts from 0: a value of 4 is floor 5, which ends the loop if `lastFloor`
    // is 5.
    if (frame == arrived) end.floor = FileBasedPrefs::GetInt(keys::realDeep) + 1;
    end.died = !body->alive;
    if (look) look(player, frame);
    isHome = isDone && isDone(player);
  }
  if (endsRun && endRun(game, player, witness))
    witness.checkResult(*player.hero());
  else if (endsRun)
    witness.faults.push_back("the result never ended");
  end.faults = witness.faults;
  if (const std::string missing = missingScene(); !missing.empty()) end.faults.push_back(missing);
  if (!end.died && !isHome && end.floor < lastFloor) end.faults.push_back("ran out of time");
  return end;
}
