#pragma once

// Before the rest, since it tells which fields content may not set: those whose declaration says
// "not read". Whatever nobody reads must say it, and a class that nothing uses "Not used".
void checkUnread();
