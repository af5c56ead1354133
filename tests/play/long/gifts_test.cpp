/*
 * Kills a raid in a child process at chosen moments of handing over gifts, then resumes it here
 * and checks that none is lost or doubled.
 */
#include "tests/play/runs/gifts.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "tests/play/runs/saved_run.h"

using gifts::Moment;

TEST(Gifts, surviveAPowerCutAtEveryStep) {
  const struct {
    Moment moment;
    int frames;  // after that moment
  } cases[] = {{Moment::Fetched, 0},   {Moment::Staged, 0},    {Moment::Staged, 1},
               {Moment::Forgotten, 0}, {Moment::Announced, 0}, {Moment::InTheBag, 0},
               {Moment::InTheBag, 1},  {Moment::InTheBag, 5},  {Moment::Saved, 0},
               {Moment::Saved, 3},     {Moment::Saved, 30}};
  for (const auto& [moment, frames] : cases) {
    SCOPED_TRACE(testing::Message() << "moment " << int(moment) << ", frame " << frames);
    SavedRun saved(7);
    // Otherwise, text still in the buffers could be printed by both processes.
    std::fflush(nullptr);
    const int child = fork();
    if (child == 0) {
      gifts::raid(saved, moment, frames);
      // Reached only if the kill never came, which the check for SIGKILL then reports.
      _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "it ended by itself";
    // If the power went before there was a run to resume, a new raid must bring the gifts.
    if (!saved.resume()) {
      saved.game.reset();
      gifts::raid(saved);
    }
    EXPECT_EQ(gifts::totems(), gifts::given);
    saved.end();
    // Another raid must not bring them a second time.
    gifts::raid(saved);
    EXPECT_EQ(gifts::totems(), 0);
  }
}
