#pragma once

// Reports monsters that the bestiary could not describe.
void checkCreatures();
