#pragma once

// Before the rest, since it tells which fields content may not set: those whose declaration says
// "not read". Whatever nobody reads must say it. A class that nothing uses belongs into
// game/unused, or says "Not used" where other code still asks for it.
void checkUnread();
