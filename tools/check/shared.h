#pragma once

// What several players meet must be there for all of them.
void checkShared();
