/*
 * Reads the command line into Options, sets up the engine, loads a scene and runs frames until the
 * game ends or the frame limit is reached. One table of flags drives both the parsing and the help
 * text, and wrong input goes to refuse, which does not return. Some flags act on static state
 * while they are read; the rest wait in Options until main uses them. The order in main matters:
 * the content folder is set before a scene name is checked against it, and the server and services
 * are chosen before the scene loads.
 */
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <span>

#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/net/server.h"
#include "engine/platform/game_services.h"
#include "engine/platform/web.h"
#include "engine/platform/window.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/store.h"
#include "engine/storage/whole_number.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/pc_platform_input.h"
#include "game/ui/settings/settings_manager.h"
#include "services/program.h"
#include "services/server.h"

namespace {

// Starting here skips both checkScene and prepareWithoutMenu, which are meant for scenes named
// with --scene.
constexpr const char* firstScene = "launch";

struct Options {
  engine::GameOptions game;
  std::string scene = firstScene, screenshot;
  // Unset means that the flag was not given and the stored server counts; an empty text means
  // "none" and replaces the stored one.
  std::optional<std::string> server;
  engine::services::Provider services = engine::services::Provider::None;
  long frames = 0;  // 0: unlimited
  engine::log::Level leastPrinted = engine::log::Level::Error;
};

template <class Number>
Number number(const std::string& flag, std::string_view text) {
  Number value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // Comparing the end refuses text with a number only at its start, such as "12x". Numbers too
  // large for the type are reported through error.
  if (error != std::errc() || end != text.data() + text.size())
    refuse(flag + " needs a whole number, not \"" + std::string(text) + "\"");
  return value;
}

// Expects text like "1920x1080".
void readSize(std::string_view text, engine::GameOptions& options) {
  const std::size_t cross = text.find('x');
  const auto side = [&](std::string_view digits) {
    const auto pixels = engine::texts::wholeNumber(digits);
    if (!pixels || *pixels < 100 || *pixels > 8192)
      refuse("--size needs width and height in pixels, such as 1920x1080, not \"" +
             std::string(text) + "\"");
    return *pixels;
  };
  options.width = side(text.substr(0, cross));
  // Without an x, cross is npos and cross + 1 would wrap to 0. The height would then be read from
  // the whole text, and "800" would pass as 800x800.
  options.height = side(cross == text.npos ? "" : text.substr(cross + 1));
}

engine::platform::Device deviceNamed(std::string_view name) {
  using engine::platform::Device;
  if (name == "pc") return Device::PC;
  if (name == "phone") return Device::Phone;
  if (name == "tv") return Device::TV;
  refuse("--device needs pc, phone or tv, not \"" + std::string(name) + "\"");
}

engine::Date dayNamed(std::string_view text) {
  // Noon UTC falls on the named day in time zones less than twelve hours away.
  if (const auto noon = engine::Date::fromIso(std::string(text) + "T12:00:00.0000000Z"))
    return *noon;
  refuse("--date needs a day such as 2030-10-31, not \"" + std::string(text) + "\"");
}

// Returns an empty text for "none": the game's own server.
std::string serverNamed(std::string_view text) try {
  // The Invitation is built just to check the text: its constructor throws invalid_argument for a
  // bad one, which the handler below turns into a refusal.
  return text == "none" ? "" : (services::Invitation(std::string(text)), std::string(text));
} catch (const std::invalid_argument& e) {
  refuse(std::string(e.what()) + "; --server needs the text that ./play --serve prints, or none");
}

// Declared ahead because the table calls it for --help, while its definition reads the table.
[[noreturn]] void explainFlags();

struct Flag {
  const char *name, *value, *meaning;  // value: null for flags without one
  // A flag without a value receives its own name here and ignores it.
  void (*read)(Options&, std::string_view value);
};

// The order is that of the help text. The lambdas capture nothing, as they must to become plain
// function pointers.
constexpr Flag flags[] = {
    {"--size", "WIDTHxHEIGHT", "of the window, in pixels",
     [](Options& o, std::string_view value) {
       readSize(value, o.game);
       SettingsManager::keepsWindow = true;
     }},
    {"--device", "pc|phone|tv", "play as on that device; on a phone the mouse is a finger",
     [](Options& o, std::string_view value) { o.game.device = deviceNamed(value); }},
    {"--data", "DIR", "where saves go, instead of ~/.local/share/quarrydeep",
     [](Options& o, std::string_view value) { o.game.data = value; }},
    {"--local-services", nullptr,
     "files stand in for a platform's cloud, and this computer's clock for the internet's",
     [](Options& o, std::string_view) { o.services = engine::services::Provider::Local; }},
    {"--server", "ADDRESS", "play with others there; kept from now on, \"none\" forgets it",
     [](Options& o, std::string_view value) { o.server = serverNamed(value); }},
    {"--scene", "NAME", "begin in this scene of content/scenes",
     [](Options& o, std::string_view value) { o.scene = value; }},
    {"--date", "YEAR-MONTH-DAY", "play as on that day: some seasons have visitors of their own",
     [](Options&, std::string_view value) { engine::Date::startAt(dayNamed(value)); }},
    {"--seed", "N", "the same number gives the same floors and dice",
     [](Options& o, std::string_view value) {
       o.game.seed = number<std::uint64_t>("--seed", value);
     }},
    {"--headless", nullptr, "no window, sound or waiting; saves nothing without --data",
     [](Options& o, std::string_view) { o.game.headless = true; }},
    {"--frames", "N", "quit after so many frames",
     [](Options& o, std::string_view value) {
       o.frames = number<long>("--frames", value);
       // The number is signed, so negative input gets this far. 0 is refused too, because it means
       // unlimited inside Options.
       if (o.frames < 1) refuse("--frames needs at least 1, not " + std::string(value));
     }},
    {"--screenshot", "FILE", "write the last frame as a PNG",
     [](Options& o, std::string_view value) { o.screenshot = value; }},
    {"--verbose", nullptr, "print the whole log, not only errors",
     [](Options& o, std::string_view) {
       o.leastPrinted = engine::log::Level::Info;
       PlayerController::debugSkillAnimRouting = true;
     }},
    {"--help", nullptr, "this text", [](Options&, std::string_view) { explainFlags(); }},
};

std::string usageOf(const Flag& flag) {
  return flag.value ? std::string(flag.name) + " " + flag.value : flag.name;
}

void explainFlags() {
  std::printf("Usage: ./play [FLAG...]\nBuilds Quarrydeep and starts it.\n\n");
  for (const Flag& flag : flags) std::printf("  %-24s%s\n", usageOf(flag).c_str(), flag.meaning);
  std::printf("\n./play --serve [PORT] runs a server instead, on which players meet.\n");
  // Ends the program while flags are still being read, so those after --help have no effect.
  std::exit(0);
}

const Flag& flagNamed(const std::string& name) {
  std::string all;
  for (const Flag& flag : flags) {
    if (name == flag.name) return flag;
    all += (all.empty() ? "" : ", ") + usageOf(flag);
  }
  refuse("Unknown flag " + name + ". There are: " + all);
}

Options read(std::span<char*> arguments) {
  Options options;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const Flag& flag = flagNamed(arguments[i]);
    // Moves on to the value, whatever it looks like: in "--frames 60" the index goes from the flag
    // to "60". When a flag is repeated, the later value replaces the earlier one.
    if (flag.value && ++i == arguments.size()) refuse(std::string(flag.name) + " needs a value");
    flag.read(options, arguments[i]);
  }
  // Headless runs only save to a folder that was given explicitly.
  if (options.game.data.empty() && !options.game.headless) options.game.data = dataFolder();
  options.game.pictures = !options.screenshot.empty();
  return options;
}

// Opens the resources itself, because the check runs before the Game exists.
void checkScene(const Options& options) {
  engine::resources::open(options.game.content);
  const std::string& name = options.scene;
  if (engine::scenes::exists(name)) return;
  std::string all;
  for (const std::string& scene : engine::scenes::names()) all += (all.empty() ? "" : ", ") + scene;
  refuse("There is no scene " + name + ". There are: " + all);
}

// Uses the given server and stores it for later starts. Without one, uses the stored server.
void chooseServer(const std::optional<std::string>& told) {
  constexpr const char* file = "server";
  // An empty text is written as well, which is how "none" makes the game forget a stored server.
  if (told) engine::files::write(file, *told);
  try {
    // A missing file counts as an empty text. Text from the flag was checked while reading, so the
    // handler is there for a stored file with other content.
    engine::net::server::use(engine::files::read(file).value_or(""));
  } catch (const std::invalid_argument&) {
    engine::log::warning("The file \"server\" names none: the game uses its own.");
  }
}

// Makes a scene that was started by name look as if the player had come through the menu.
void prepareWithoutMenu() {
  SettingsManager::FollowSystemLanguage();
  // Without a current character in the prefs, the settings start from their defaults.
  if (!FileBasedPrefs::HasKey(keys::curChar)) SettingsManager::StaticResetAllSettings();
  // Buildings get level 1 if they have no entry yet, so existing progress is not overwritten.
  for (const char* given : {keys::bld_base, "bld_war"})
    if (!FileBasedPrefs::HasKey(given)) FileBasedPrefs::SetInt(given, 1);
}

}  // namespace

int main(int count, char** arguments) try {
  // Drops the first argument, which is the program's name.
  Options options = read(std::span(arguments, std::size_t(count)).subspan(1));
  engine::log::leastPrinted = options.leastPrinted;
  options.game.content = engine::besideProgram("content");
  options.game.baked = engine::besideProgram("baked");
  if (options.scene != firstScene) checkScene(options);  // before opening a window

  engine::Game game(options.game);
  if (!options.game.headless && !engine::window::open()) return 2;  // the reason is in the log
  PcMouseBridge::Bootstrap();
  SettingsManager::FollowDevice();
  chooseServer(options.server);
  engine::services::provider(options.services);
  if (options.services == engine::services::Provider::Local)
    engine::web::useStandIn(engine::web::localServer);
  if (options.scene != firstScene && options.scene != "mainMenu") prepareWithoutMenu();
  engine::scenes::load(options.scene);
  // Frames count from 1, so a limit of 0 is never met and the loop runs until the game stops.
  // Headless with 60 frames, drawing starts at frame 58, since 58 + 3 is the first sum above 60.
  for (long frame = 1;; ++frame) {
    // Headless runs only draw the last frames, for the screenshot.
    game.draws = !options.game.headless || frame + 3 > options.frames;
    if (!game.frame() || frame == options.frames) break;
  }
  // Taken after the loop but before the Game goes out of scope.
  if (!options.screenshot.empty()) game.screenshot(options.screenshot);
} catch (const engine::store::FolderInUse& second) {
  refuse(second.what());
}
