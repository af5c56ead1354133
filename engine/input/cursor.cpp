/*
 * Holds the wanted visibility, lock and picture of the mouse cursor in one static record and hands
 * changes to SDL. The flags are stored first and passed on by `apply()`, so they can be set and
 * read with no window open. A cursor made from a picture belongs to this record until the next
 * picture or `forgetCursor()` frees it.
 */
#include <SDL.h>

#include "engine/input/state.h"
#include "engine/platform/window.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/scene/game.h"

namespace engine::input {

namespace {

struct Cursor {
  bool visible = true, locked = false;
  SDL_Cursor* made = nullptr;
};
Cursor cursor;

// Without a window there is nothing to do, but the state can still be read.
void apply() {
  if (!window::isOpen() || !Game::current() || Game::current()->options().headless) return;
  SDL_SetRelativeMouseMode(SDL_bool(cursor.locked));
  // A locked cursor stays hidden even while `visible` is true.
  SDL_ShowCursor(cursor.visible && !cursor.locked);
}

}  // namespace

bool cursorVisible() { return cursor.visible; }
bool cursorLocked() { return cursor.locked; }

// Called every frame, so only changes are passed on.
void cursorVisible(bool on) {
  if (std::exchange(cursor.visible, on) != on) apply();
}
void cursorLocked(bool on) {
  if (std::exchange(cursor.locked, on) != on) apply();
}

void cursorPicture(const Ref<Picture>& picture, Vec2 hot) {
  if (!window::isOpen()) return;
  SDL_Cursor* old = cursor.made;
  cursor.made = nullptr;
  Int2 size;
  if (std::vector<std::uint8_t> rgba = picture ? pages::pixels(*picture, size) : decltype(rgba){};
      !rgba.empty()) {
    // The surface borrows the memory of `rgba`, so it must be freed before that vector goes.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(rgba.data(), size.x, size.y, 32,
                                                              size.x * 4, SDL_PIXELFORMAT_RGBA32);
    cursor.made = SDL_CreateColorCursor(surface, int(hot.x), int(hot.y));
    SDL_FreeSurface(surface);
  }
  SDL_SetCursor(cursor.made ? cursor.made : SDL_GetDefaultCursor());
  // Freed only after SDL has switched to another cursor, as the old one was in use until then.
  if (old) SDL_FreeCursor(old);
}

void forgetCursor() {
  if (cursor.made) SDL_FreeCursor(cursor.made);
  cursor = {};
}

}  // namespace engine::input
