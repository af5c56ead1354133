#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/platform/device.h"

// The running program: starts the parts of the engine, runs frames, and shuts everything down.
namespace engine {

struct GameOptions {
  std::string content;  // folder of scenes, templates, assets and texts
  std::string baked;    // folder of pictures, fonts and sounds that the build made
  std::string data;     // folder of saves; empty: the store lives in memory only
  std::string title = "Quarrydeep";
  int width = 1280, height = 720;
  bool headless = false;          // no window, sound or waiting: frames run as fast as possible
  bool pictures = false;          // headless, but drawn all the same: for screenshots
  std::uint64_t seed = 0;         // 0: a new one each time, or 1 if headless
  double frameSeconds = 1 / 60.;  // of a headless frame
  platform::Device device = platform::Device::PC;
};

// Returns a path beside the program, where the build puts content and baked files.
std::string besideProgram(const std::string& name);

// Only one can exist at a time. The next one starts from scratch.
class Game {
 public:
  explicit Game(GameOptions options);
  ~Game();
  Game(const Game&) = delete;

  const GameOptions& options() const { return options_; }
  void reseed(std::uint64_t seed);  // restarts all random numbers

  // Runs one frame. Returns false once the game has been closed.
  bool frame();
  // Headless only: runs as many frames as fit into this time.
  void run(double seconds);
  // Saves the last frame as a PNG file.
  void screenshot(const std::string& file);
  void quit();  // at the end of the frame
  // Called when the window loses or regains the focus.
  void focus(bool hasFocus);

  bool draws;         // and plays sounds; false speeds up frames that nobody will see
  int frameCap = 60;  // frames a second; 0: no limit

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
