#include "game/ui/kit/key_icon_object.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(KeyIconObject, ID, autoHide, _image)

void KeyIconObject::Refresh() { UNBUILT(); }

void KeyIconObject::ManualChange(int newID) { UNBUILT(); }
