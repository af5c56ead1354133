#pragma once

// Reports things that would not exist for all players of a shared run.
void checkShared();
