#pragma once

// Must run before the other checks, because it finds the fields that content may not set: those
// whose declaration says "not read". Every field that is not read must say so. Classes that nothing
// uses belong into game/unused, or must say "Not used" if other code still asks for them.
void checkUnread();
