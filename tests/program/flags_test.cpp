#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>

// Starts the program as a player does.
struct Played {
  std::string printed;
  int status = 0;

  explicit Played(const std::string& flags) {
    FILE* out = popen(("./quarrydeep " + flags + " 2>&1").c_str(), "r");
    char line[1000];
    while (std::fgets(line, sizeof line, out)) printed += line;
    status = WEXITSTATUS(pclose(out));
  }
};

TEST(Program, saysInOneLineWhatExistsWhenAskedForSomethingElse) {
  const struct {
    const char *flags, *mentions;
  } cases[] = {{"--colour red", "--screenshot"},
               {"--headless --scene nowhere", "sandbox"},
               {"--seed", "value"},
               {"--frames many", "number"}};
  for (auto [flags, mentions] : cases) {
    Played run(flags);
    EXPECT_EQ(run.status, 2) << flags;
    EXPECT_NE(run.printed.find(mentions), run.printed.npos) << run.printed;
    EXPECT_EQ(std::count(run.printed.begin(), run.printed.end(), '\n'), 1) << run.printed;
  }
}

TEST(Program, playsSomeFramesAndEnds) {
  Played run("--headless --frames 30 --seed 7");
  EXPECT_EQ(run.status, 0) << run.printed;
}
