#pragma once

// What one point of poison fills of its meter. Other meters take whole points.
constexpr float poisonShare = 0.35f;
