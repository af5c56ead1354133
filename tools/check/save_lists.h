#pragma once

// Reports things that saves would lose, and lists of saves whose order has changed.
void checkSaveLists();
