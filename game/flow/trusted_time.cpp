#include "game/flow/trusted_time.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(TimeService)

engine::Ref<TimeService> TimeService::Instance;

DateTime TimeService::UtcNow() const { return UNBUILT(); }
