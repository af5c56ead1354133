#pragma once

// Reports items whose names are unfit for keys.
void checkItems();
