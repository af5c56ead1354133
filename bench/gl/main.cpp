// bench_gl SCENE: the time of a frame with real OpenGL, measured in plain textured passes over the
// screen. With a software driver, that is CPU time, but the ratio is the same as on a cheap phone.
// This is a separate program, because bench has no real OpenGL.
#include <GLES3/gl3.h>

#include <cstdio>
#include <ctime>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/render/gl.h"
#include "engine/render/textures/texture.h"
#include "engine/scene/game.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/engine_render/room.h"

namespace {

constexpr engine::Int2 screen{1280, 720};

// Includes all threads, also those of the driver.
template <class Work>
double millisecondsOf(Work work) {
  const std::clock_t start = std::clock();
  work();
  glFinish();
  return double(std::clock() - start) * 1e3 / CLOCKS_PER_SEC;
}

// Copies a picture of the screen's size onto the screen, smoothed and with the shortest shader.
class PlainPass {
 public:
  PlainPass() {
    std::vector<std::uint8_t> pixels(std::size_t(screen.x * screen.y * 4));
    for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i] = std::uint8_t(i * 7 % 251);
    picture_.fill(0, 0, screen.x, screen.y, pixels.data());
    target_.require(screen, GL_RGBA8);
  }
  void operator()() {
    target_.bind();
    program_.use();
    program_.texture("picture", 0, picture_.name());
    glDisable(GL_BLEND);
    engine::gl::fillTarget();
  }

 private:
  engine::Texture picture_{screen.x, screen.y};
  engine::gl::Target target_;
  engine::gl::Program program_{std::string(engine::gl::source("screen.vert")),
                               "in vec2 uv; out vec4 result; uniform sampler2D picture;"
                               "void main() { result = texture(picture, uv); }"};
};

double median(std::vector<double> values) {
  std::ranges::sort(values);
  return values[values.size() / 2];
}

// Measures both in turns, so that other programs affect them equally.
void compare(engine::Game& game, const std::string& what) {
  PlainPass pass;
  std::vector<double> frames, passes;
  for (int i = 0; i < 31; ++i) {
    frames.push_back(millisecondsOf([&] { game.frame(); }));
    passes.push_back(millisecondsOf([&] { pass(); }));
  }
  std::printf("%s: frame %.1f ms, pass %.2f ms, ratio %.2f\n", what.c_str(), median(frames),
              median(passes), median(frames) / median(passes));
}

// Adds thirty objects and ten figures, all of them visible.
void furnish() {
  const engine::Vec2 middle = engine::CameraView::main()->seen().centre();
  const char* props[] = {"barrel", "chest", "coffin", "amphora", "wooden-crate"};
  for (int i = 0; i < 40; ++i) {
    const engine::Vec2 at =
        middle + engine::Vec2{float(i % 10) - 4.5f, float(i / 10) * 1.5f - 2.5f};
    if (i % 4 == 0)
      room::person({"skeleton", "ribcage", "gladius"}, at, 0);
    else
      room::prop(props[i % 5], at);
  }
}

struct Day {
  const char* name;
  int month, day;
};
constexpr Day days[] = {{"summer", 6, 3}, {"snow", 12, 27}, {"lanterns", 10, 31}};

void measure(const std::string& scene, const Day& day) {
  engine::Date::startAt(engine::Date::of(2030, day.month, day.day, 12));
  engine::Game game({.content = "content",
                     .baked = "baked",
                     .width = screen.x,
                     .height = screen.y,
                     .headless = true,
                     .pictures = true,
                     .seed = 1});
  SettingsManager::StaticResetAllSettings();  // with the options of a new game
  engine::scenes::load(scene);
  game.draws = false;
  game.run(6);  // until the floor's title is gone
  game.draws = true;
  compare(game, day.name + std::string(" floor"));
  furnish();
  compare(game, day.name + std::string(" crowd"));
}

}  // namespace

int main(int count, char** arguments) {
  engine::log::leastPrinted = engine::log::Level::Warning;
  const std::string scene = count > 1 ? arguments[1] : "floor_catacombs";
  for (const Day& day : days) measure(scene, day);
}
