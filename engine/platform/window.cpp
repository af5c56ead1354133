/*
 * Opens one SDL window with an OpenGL ES 3.0 context, which outlives the single game, and passes
 * its events to the game and the input. The outcome of window::open is remembered, so
 * steps::pollWindow can call it every time at little cost. Headless games take their sizes from
 * the options and do not change the window's mode, even if an earlier game left a window behind.
 */
#include "engine/platform/window.h"

#include <SDL.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/input/raw.h"
#include "engine/render/gl.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"

namespace engine {

namespace {

constexpr Int2 leastSize{640, 360};  // smaller texts are unreadable below this size

SDL_Window* opened = nullptr;  // never closed, because some drivers crash when unloaded
// Keeps open from trying again, and logging the same error again, on each poll.
bool failed = false;
window::Mode lastMode;
bool isFull = false;  // also set by the window manager, which SDL does not notice

// Without a current game the options count as headless, so show and verticalSync do nothing.
const GameOptions& options() {
  static const GameOptions none{.headless = true};
  return Game::current() ? Game::current()->options() : none;
}

bool fail() {
  log::error(std::string("The game cannot draw here: ") + SDL_GetError());
  failed = true;
  return false;
}

// Recognises full screen by comparing the window's place and size with its display's.
// SDL_GetDisplayBounds returns 0 on success, and a negative display index, which means an error,
// becomes the first display.
bool fillsDisplay() {
  SDL_Rect display, now;
  SDL_GetWindowPosition(opened, &now.x, &now.y);
  SDL_GetWindowSize(opened, &now.w, &now.h);
  return !SDL_GetDisplayBounds(std::max(0, SDL_GetWindowDisplayIndex(opened)), &display) &&
         SDL_RectEquals(&display, &now);
}

void showIcon() {
  const Ref<Picture> picture = resources::find<Picture>("art/window_icon");
  Int2 size;
  std::vector<std::uint8_t> pixels;
  if (picture) pixels = pages::pixels(*picture, size);
  if (pixels.empty()) return;
  // i | 3 is the index of the alpha byte in the same pixel: 7 for bytes 4 to 6. With alpha 128, a
  // stored 64 becomes 64 * 255 / 128 = 127. Alpha bytes stay as they are, and zero alpha is
  // skipped, since it would divide by zero.
  for (std::size_t i = 0; i < pixels.size(); ++i)  // icons are not premultiplied by alpha
    if (const int alpha = pixels[i | 3]; alpha && i % 4 != 3)
      pixels[i] = std::uint8_t(std::min(255, pixels[i] * 255 / alpha));
  // The surface only borrows the pixels, so the vector must live until the surface is freed.
  SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), size.x, size.y, 32,
                                                         size.x * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(opened, icon);
  SDL_FreeSurface(icon);
}

}  // namespace

bool window::open() {
  const GameOptions& wanted = options();
  // Comes before the test of `opened`, as a window from an earlier game must not count for a
  // headless game without pictures.
  if (wanted.headless && !wanted.pictures) return false;
  if (opened) return true;
  if (failed) return false;
  if (wanted.headless) {
    // SDL reads these hints while it starts, so they must be set before SDL_InitSubSystem. Without
    // the second one, SDL would turn an interrupt such as Ctrl+C into a quit event.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  }
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) return fail();
  // SDL uses these attributes when it creates the window and the context, so setting them later
  // would have no effect on either.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  SDL_Window* made = SDL_CreateWindow(wanted.title.c_str(), SDL_WINDOWPOS_CENTERED,
                                      SDL_WINDOWPOS_CENTERED, wanted.width, wanted.height, flags);
  if (!made || !SDL_GL_CreateContext(made)) return fail();
  // Assigned only once the context exists, so a window in `opened` can be drawn to.
  opened = made;
  if (!wanted.headless) {
    SDL_SetWindowMinimumSize(opened, leastSize.x, leastSize.y);
    showIcon();
  }
  SDL_GL_SetSwapInterval(wanted.headless ? 0 : 1);
  return true;
}

bool window::isOpen() { return opened && (!options().headless || options().pictures); }

// Headless pictures have their own render target, so they can have any size.
Int2 window::size() {
  Int2 s{options().width, options().height};
  if (!options().headless && opened) SDL_GL_GetDrawableSize(opened, &s.x, &s.y);
  return s;
}

void window::show() {
  if (!options().headless) SDL_GL_SwapWindow(opened);
}

Int2 window::displaySize() {
  SDL_DisplayMode display;
  if (options().headless || !open() || SDL_GetDesktopDisplayMode(0, &display)) return size();
  return {display.w, display.h};
}

window::Mode window::mode() { return lastMode; }

void window::mode(Mode wanted) {
  // The request is stored even if nothing can be changed below, so mode() reports it in headless
  // games too.
  if (std::exchange(lastMode, wanted) == wanted) return;
  // With no window to change, the flag alone lets fullScreen() report what was requested.
  if (options().headless) isFull = wanted.fullScreen;
  if (options().headless || options().device != platform::Device::PC || !open()) return;
  fullScreen(wanted.fullScreen);
  if (wanted.fullScreen) return;
  const Int2 display = displaySize();  // may be smaller than the one for which the size was chosen
  // A wanted size of 1920 x 1080 on a display of 1366 x 768 becomes 1366 x 768. The window is
  // centred afterwards, because its position depends on its size.
  resize({std::min(wanted.size.x, display.x), std::min(wanted.size.y, display.y)});
  const int centred =
      SDL_WINDOWPOS_CENTERED_DISPLAY(std::max(0, SDL_GetWindowDisplayIndex(opened)));
  SDL_SetWindowPosition(opened, centred, centred);
}

void window::resize(Int2 size) {
  if (opened) SDL_SetWindowSize(opened, size.x, size.y);
}

bool window::fullScreen() { return isFull; }
void window::fullScreen(bool on) {
  // The exchange comes last, so isFull keeps its value if the game is headless or there is no
  // window yet.
  if (options().headless || !opened || std::exchange(isFull, on) == on) return;
  const auto ask = [](bool full) {
    SDL_SetWindowFullscreen(opened, full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  };
  ask(!on);  // the opposite first, or SDL may think that nothing has changed
  // Without a window manager, the window must be resized by hand, or the picture would be cut off.
  if (SDL_Rect display; on && !SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(opened), &display)) {
    resize({display.w, display.h});
    SDL_SetWindowPosition(opened, display.x, display.y);
  }
  ask(on);
}
void window::verticalSync(bool on) {
  if (opened && !options().headless) SDL_GL_SetSwapInterval(on);
}

std::string window::clipboard() {
  if (!opened) return {};
  // SDL hands over memory that must be released with SDL_free, so the text is copied first.
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}
void window::clipboard(const std::string& text) {
  if (opened) SDL_SetClipboardText(text.c_str());
}

void steps::pollWindow() {
  window::open();
  // Opening may have failed or been skipped. The event system starts together with video, and
  // without it there is nothing to poll.
  if (!SDL_WasInit(SDL_INIT_EVENTS)) return;
  Game& game = *Game::current();
  for (SDL_Event event; SDL_PollEvent(&event);) {
    if (event.type == SDL_QUIT) game.quit();
    if (event.type == SDL_WINDOWEVENT && !options().headless) {
      isFull = fillsDisplay();
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) game.focus(false);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) game.focus(true);
    }
    input::receive(event);
  }
}

}  // namespace engine
