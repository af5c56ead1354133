#pragma once

// Controller::Attack takes class * 9 + branch * 3 + skill; other players' games get the same
// number. These are the numbers of each branch's first skill.
namespace attacks {

constexpr int warriorSpeed = 0, warriorStrength = 3, archerSpeed = 9, archerStrength = 12,
              wizardSpeed = 18, wizardStrength = 21, hunterSpeed = 27, hunterStrength = 30,
              berserkerSpeed = 36, berserkerStrength = 39, necromancerSpeed = 45;

}  // namespace attacks
