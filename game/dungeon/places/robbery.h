#pragma once

#include "engine/core/ref.h"
#include "engine/core/types/values.h"

class Character;

// Notes the place of a chest or tomb that is broken or opened.
namespace robbery {

void note(engine::Vec2 place);
engine::Ref<Character> robber();  // the living hero nearest to the last such place

}  // namespace robbery
