/*
 * Shows a fixed button's picture in the style of the active gamepad. Refresh starts a routine that
 * waits until KeyBinding exists and then asks GetKeyIcon, which reads the ControllerGlyphs on the
 * container's object, not DATA.
 */
#include "game/ui/kit/key_icon_object.h"

#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"

RECORD(KeyIconData, ID, icon_XBox, icon_PS4, icon_Switch)
COMPONENT(KeyIconsContainer, DATA)
COMPONENT(KeyIconObject, ID, autoHide, _image)

using engine::Ref;
using KeyID = KeyIconData::KeyID;

Ref<KeyIconsContainer> KeyIconsContainer::Instance;

Ref<engine::Picture> KeyIconsContainer::GetKeyIcon(KeyID ID,
                                                   const Ref<KeyIconsContainer>& container) {
  const auto glyphs = container ? container->get<ControllerGlyphs>() : nullptr;
  return glyphs ? glyphs->forActiveGamepad(int(ID), AxisRange::Full) : nullptr;
}

void KeyIconsContainer::FillDataList() {
  DATA.clear();
  // Relies on Pause being the last KeyID and on numbers without gaps: 0 to 17 gives 18 entries.
  for (int id = 0; id <= int(KeyID::Pause); ++id) DATA.push_back({KeyID(id)});
}

void KeyIconObject::Refresh() {
  if (!_image) _image = get<engine::Image>();
  // A hidden object is skipped; enabled() calls this again when it appears.
  if (!_image || !object().isActiveInHierarchy()) return;
  stopAllRoutines();
  start(showIcon());
}

void KeyIconObject::ManualChange(KeyID newID) {
  ID = newID;
  Refresh();
}

engine::Routine KeyIconObject::showIcon() {
  while (!KeyBinding::Instance) co_await engine::nextFrame();
  const bool gamepad = KeyBinding::Instance->isGamepad();
  if (autoHide) _image->setEnabled(gamepad);
  // With autoHide and no gamepad, the image is off and keeps its old picture.
  if (gamepad || !autoHide) _image->picture = KeyIconsContainer::GetKeyIcon(ID);
}
