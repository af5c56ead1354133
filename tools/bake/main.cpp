/*
 * Turns the command line into Options, runs the build and prints a summary with the time it took.
 * Wrong arguments are thrown as an exception that holds the usage text, so they take the same way
 * out as a failed build: a message on stderr and exit code 1.
 */
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <string>
#include <thread>

#include "tools/bake/build.h"

namespace {

constexpr char usage[] =
    "usage: bake --content DIR --icons FILE --fonts DIR --out DIR [--cache DIR] [--jobs N]\n"
    "            [--sheet FILE.png]\n"
    "  --content  the project's content folder, with art/ and sounds/\n"
    "  --icons    icons.json of the icon package\n"
    "  --fonts    node_modules, with the font packages\n"
    "  --out      the folder that the game reads\n"
    "  --cache    results that several builds share (QUARRYDEEP_BAKE_CACHE)\n"
    "  --sheet    draws all pictures side by side\n";

// The first variable that is set and not empty decides. The tool's own variable is the folder
// itself, while the others get a subfolder. Without HOME the cache goes under /tmp.
std::string defaultCache() {
  if (const char* own = std::getenv("QUARRYDEEP_BAKE_CACHE"); own && *own) return own;
  if (const char* user = std::getenv("XDG_CACHE_HOME"); user && *user)
    return std::string(user) + "/quarrydeep-bake";
  const char* home = std::getenv("HOME");
  return std::string(home && *home ? home : "/tmp") + "/.cache/quarrydeep-bake";
}

bake::Options optionsFrom(int count, char** arguments) {
  bake::Options options;
  options.cache = defaultCache();
  // hardware_concurrency may return 0 when the number is unknown.
  options.threads = std::max(1u, std::thread::hardware_concurrency());
  for (int i = 1; i < count; i++) {
    const std::string flag = arguments[i];
    // Every flag takes a value, so a last argument without one, such as a lone --help, ends in the
    // usage text.
    if (i + 1 == count) throw std::runtime_error(usage);
    const std::string value = arguments[++i];
    // A repeated flag replaces the earlier value. For --jobs, 0 or a word that isn't a number
    // gives one thread.
    if (flag == "--content")
      options.content = value;
    else if (flag == "--icons")
      options.icons = value;
    else if (flag == "--fonts")
      options.fonts = value;
    else if (flag == "--out")
      options.out = value;
    else if (flag == "--cache")
      options.cache = value;
    else if (flag == "--jobs")
      options.threads = unsigned(std::max(1, std::atoi(value.c_str())));
    else if (flag == "--sheet")
      options.sheet = value;
    else
      throw std::runtime_error(usage);
  }
  // The cache and the threads have defaults and the sheet is optional; these four must be given.
  if (options.content.empty() || options.icons.empty() || options.fonts.empty() ||
      options.out.empty())
    throw std::runtime_error(usage);
  return options;
}

}  // namespace

int main(int count, char** arguments) try {
  const auto start = std::chrono::steady_clock::now();
  const bake::Summary summary = bake::build(optionsFrom(count, arguments));
  const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
  std::printf("bake: %d of %d pictures and %d of %d sounds made, %d files changed, %.1f s\n",
              summary.picturesMade, summary.pictures, summary.soundsMade, summary.sounds,
              summary.filesChanged, time.count());
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "bake: %s\n", error.what());
  return 1;
}
