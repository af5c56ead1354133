/*
 * Paints a toolbar button in the given colour and switches its optional mark. A chosen button
 * becomes white and others grey, and a null button is ignored.
 */
#include "game/editor/view/tool_looks.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"

void showTool(const engine::Ref<engine::Button>& button, engine::Colour face, bool on) {
  if (!button) return;
  button->get<engine::Image>()->colour = face;
  if (const auto mark = button->object().child("mark")) mark->setActive(on);
}

void showChosen(const engine::Ref<engine::Button>& button, bool on) {
  showTool(button, on ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.5f, 0.5f, 0.5f, 1}, on);
}
