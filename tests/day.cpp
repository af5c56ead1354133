#include "engine/core/date.h"

// Tests start on a date without holiday visitors, so that floors are the same all year round.
static const bool isOrdinaryDay = (engine::Date::startAt(engine::Date::of(2030, 6, 3, 12)), true);
