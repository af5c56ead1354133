#pragma once

// Reports texts that address the player in the plural, or too formally.
void checkTexts();
