#pragma once

#include "engine/core/ref.h"
#include "engine/core/types/values.h"

class Character;

// The chest or tomb that was broken or opened last.
namespace robbery {

void note(engine::Vec2 place);
engine::Ref<Character> robber();  // the living hero nearest to it

}  // namespace robbery
