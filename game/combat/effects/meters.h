#pragma once

// How much one point of poison adds to its meter. Other meters take full points.
constexpr float poisonShare = 0.35f;
