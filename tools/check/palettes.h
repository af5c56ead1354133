/*
 * Finds gaps, repeats and unusable entries in the map editor's palettes.
 */
#pragma once

void checkPalettes();
