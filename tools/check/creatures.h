#pragma once

// Reports monsters that the bestiary cannot describe.
void checkCreatures();
