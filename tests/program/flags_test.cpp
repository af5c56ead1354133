/*
 * Runs the built program as a child process and checks its exit status and what it printed. Each
 * Played is one whole run, over when its constructor returns. The tests expect 2 when the game
 * refuses to start or cannot draw, and 0 otherwise.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>

#include "engine/storage/store.h"

// Starts the game with these flags, like a player.
struct Played {
  std::string printed;
  int status = 0;

  explicit Played(const std::string& flags) {
    // The shell joins both output streams, so printed also holds error messages.
    FILE* out = popen(("./quarrydeep " + flags + " 2>&1").c_str(), "r");
    char line[1000];
    while (std::fgets(line, sizeof line, out)) printed += line;
    // pclose waits for the child and returns its wait status, from which the macro takes the exit
    // code.
    status = WEXITSTATUS(pclose(out));
  }
};

TEST(Program, saysInOneLineWhatExistsWhenAskedForSomethingElse) {
  const struct {
    const char *flags, *mentions;
  } cases[] = {{"--colour red", "--screenshot"},
               {"--headless --scene nowhere", "sandbox"},
               {"--seed", "value"},
               {"--frames many", "number"},
               {"--frames -5", "at least 1"},
               {"--device toaster", "phone"},
               {"--date tomorrow", "2030-10-31"},
               {"--size 1920", "1920x1080"},
               {"--size 0x0", "1920x1080"},
               {"--server somewhere", "HOST:PORT"}};
  for (auto [flags, mentions] : cases) {
    Played run(flags);
    EXPECT_EQ(run.status, 2) << flags;
    EXPECT_NE(run.printed.find(mentions), run.printed.npos) << run.printed;
    EXPECT_EQ(std::count(run.printed.begin(), run.printed.end(), '\n'), 1) << run.printed;
  }
}

TEST(Program, explainsItsFlags) {
  Played run("--help");
  EXPECT_EQ(run.status, 0);
  EXPECT_NE(run.printed.find("--scene NAME"), run.printed.npos) << run.printed;
}

TEST(Program, refusesInOneLineToShareItsSaves) {
  const std::string flags = "--headless --frames 1 --data data_in_use";
  // This process holds the store open while the second game tries the same folder. The path is
  // relative, and the child shares the working directory. After close, the same flags have to
  // succeed.
  engine::store::open("data_in_use");
  const Played second(flags);
  engine::store::close();
  EXPECT_EQ(second.status, 2);
  EXPECT_EQ(second.printed, "The game is already running with the saves in data_in_use.\n");
  EXPECT_EQ(Played(flags).status, 0);
  std::filesystem::remove_all("data_in_use");
}

TEST(Program, playsSomeFramesInSilenceAndEnds) {
  for (std::string scene : {"", " --scene floor_catacombs"}) {
    Played run("--headless --frames 30 --seed 7" + scene);
    EXPECT_EQ(run.status, 0);
    EXPECT_EQ(run.printed, "");
  }
}

TEST(Program, endsWhereItCannotDraw) {
  // The child inherits this variable. It is unset right after the run so that later tests do not
  // inherit it.
  setenv("SDL_VIDEODRIVER", "none of these", 1);
  const Played run("--data data_of_test");
  unsetenv("SDL_VIDEODRIVER");
  EXPECT_EQ(run.status, 2);
  EXPECT_NE(run.printed.find("cannot draw"), run.printed.npos) << run.printed;
  std::filesystem::remove_all("data_of_test");
}

TEST(Program, makesTheSameFloorOfASeedInAWindowAndWithout) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  const std::string flags =
      "--scene floor_catacombs --seed 11 --frames 2 --verbose --data data_of_test ";
  // Cuts from "CreateCharacter" to the end of that line, or gives an empty text if the word is
  // missing. The check for an empty text below keeps two runs without the line from passing as
  // equal.
  auto start = [](const std::string& printed) {
    const std::size_t line = printed.find("CreateCharacter");
    return line == printed.npos ? "" : printed.substr(line, printed.find('\n', line) - line);
  };
  std::filesystem::remove_all("data_of_test");
  const std::string windowed = start(Played(flags).printed);
  EXPECT_NE(windowed, "");
  EXPECT_EQ(start(Played(flags + "--headless").printed), windowed);
  std::filesystem::remove_all("data_of_test");
}
