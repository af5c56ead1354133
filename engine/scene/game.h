#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/platform/device.h"

// The running program: it starts the facilities, runs frames, and ends them.
namespace engine {

struct GameOptions {
  std::string content;  // folder of scenes, templates, assets and texts
  std::string baked;    // folder of pictures, fonts and sounds that the build made
  std::string data;     // folder of saves; empty: the store lives in memory only
  std::string title = "Quarrydeep";
  int width = 1280, height = 720;
  bool headless = false;          // no window, speakers or clock: a frame passes as fast as it can
  bool pictures = false;          // headless, but drawn all the same: for screenshots
  std::uint64_t seed = 0;         // 0: a new one each time, or 1 if headless
  double frameSeconds = 1 / 60.;  // of a headless frame
  platform::Device device = platform::Device::PC;
};

// The build puts content and what it baked beside the program.
std::string besideProgram(const std::string& name);

// One game at a time; the next one starts from nothing.
class Game {
 public:
  explicit Game(GameOptions options);
  ~Game();
  Game(const Game&) = delete;

  const GameOptions& options() const { return options_; }
  void reseed(std::uint64_t seed);  // other dice from now on

  // One frame with everything in its order. False: the player closed the window.
  bool frame();
  // Headless: as many frames as fit into this time.
  void run(double seconds);
  // The last frame as a PNG file.
  void screenshot(const std::string& file);
  void quit();  // at the end of the frame
  // The player went to another window, or came back.
  void focus(bool hasFocus);

  bool draws;         // and plays sounds; off: frames that nobody will look at pass faster
  int frameCap = 60;  // frames a second; 0: as many as the machine can

  static Game* current();

 private:
  void tick();
  void physicsSteps();
  void waitForNextFrame();
  void close();

  GameOptions options_;
  double lastTick_ = -1;  // real time
  bool focused_ = true, quitting_ = false, closed_ = false;
};

}  // namespace engine
