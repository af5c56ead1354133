#pragma once

// Controller::Attack takes class * 9 + branch * 3 + skill, and so do other players' games. These
// are the first skills of the branches.
namespace attacks {

constexpr int warriorSpeed = 0, warriorStrength = 3, archerSpeed = 9, archerStrength = 12,
              wizardSpeed = 18, wizardStrength = 21, hunterSpeed = 27, hunterStrength = 30,
              berserkerSpeed = 36, berserkerStrength = 39, necromancerSpeed = 45;

}  // namespace attacks
