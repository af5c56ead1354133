#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <span>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/ui/settings/settings_manager.h"

namespace {

constexpr const char* firstScene = "Base";

struct Wishes {
  engine::GameOptions game;
  std::string scene = firstScene, screenshot;
  long frames = 0;  // 0: until the player leaves
};

[[noreturn]] void refuse(const std::string& why) {
  std::fprintf(stderr, "%s\n", why.c_str());
  std::exit(2);
}

// Where saves go unless the player says otherwise.
std::string dataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
    return std::string(data) + "/quarrydeep";
  const char* home = std::getenv("HOME");
  return home ? std::string(home) + "/.local/share/quarrydeep" : "quarrydeep-data";
}

template <class Number>
Number number(const std::string& flag, std::string_view text) {
  Number value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size())
    refuse(flag + " needs a whole number, not \"" + std::string(text) + "\"");
  return value;
}

// "1920x1080"
void readSize(std::string_view text, engine::GameOptions& options) {
  const std::size_t cross = text.find('x');
  const auto side = [&](std::string_view digits) {
    int pixels = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), pixels);
    const bool whole = error == std::errc() && end == digits.data() + digits.size();
    if (!whole || pixels < 100 || pixels > 8192)
      refuse("--size needs width and height in pixels, such as 1920x1080, not \"" +
             std::string(text) + "\"");
    return pixels;
  };
  options.width = side(text.substr(0, cross));
  options.height = side(cross == text.npos ? "" : text.substr(cross + 1));
}

Wishes read(std::span<char*> arguments) {
  Wishes wishes;
  std::string data;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    std::string flag = arguments[i];
    auto value = [&]() -> std::string_view {
      if (i + 1 == arguments.size()) refuse(flag + " needs a value");
      return arguments[++i];
    };
    if (flag == "--scene")
      wishes.scene = value();
    else if (flag == "--seed")
      wishes.game.seed = number<std::uint64_t>(flag, value());
    else if (flag == "--frames")
      wishes.frames = number<long>(flag, value());
    else if (flag == "--screenshot")
      wishes.screenshot = value();
    else if (flag == "--size")
      readSize(value(), wishes.game);
    else if (flag == "--data")
      data = value();
    else if (flag == "--headless")
      wishes.game.headless = true;
    else
      refuse("Unknown flag " + flag +
             ". There are: --scene NAME, --seed N, --headless, --frames N, " +
             "--screenshot FILE, --size WIDTHxHEIGHT, --data DIR");
  }
  // Headless runs leave no traces unless they are told where.
  wishes.game.data = data.empty() && !wishes.game.headless ? dataFolder() : data;
  wishes.game.pictures = !wishes.screenshot.empty();
  return wishes;
}

void checkScene(const std::string& name) {
  if (engine::scenes::exists(name)) return;
  std::string all;
  for (const std::string& scene : engine::scenes::names()) all += (all.empty() ? "" : ", ") + scene;
  refuse("There is no scene " + name + ". There are: " + all);
}

}  // namespace

int main(int count, char** arguments) {
  Wishes wishes = read(std::span(arguments, std::size_t(count)).subspan(1));
  wishes.game.content = engine::besideProgram("content");
  wishes.game.baked = engine::besideProgram("baked");
  engine::resources::open(wishes.game.content);
  checkScene(wishes.scene);  // before a window opens

  engine::Game game(wishes.game);
  SettingsManager::FollowSystemLanguage();
  engine::scenes::load(wishes.scene);
  for (long frame = 1;; ++frame) {
    game.draws = !wishes.game.headless || frame + 3 > wishes.frames;  // else only the screenshot
    if (!game.frame() || frame == wishes.frames) break;
  }
  if (!wishes.screenshot.empty()) game.screenshot(wishes.screenshot);
}
