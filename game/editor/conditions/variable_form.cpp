#include "game/editor/conditions/variable_form.h"
