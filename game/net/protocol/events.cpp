#include "game/net/protocol/events.h"

namespace {

// A boss's triggers, by the codes as which they travel. 0 is none.
constexpr std::string_view bossAttacks[] = {
    "",          "changePhase_Killer", "atckSpikes",    "pumpkins",      "atckStr2",
    "atckStr",   "atckKick",           "atckShake",     "dushBackArch",  "dushBack",
    "atckKus",   "atckFire",           "atckArchMulti", "atckArchPumpk", "atckArch",
    "atckDist2", "atckDist",           "atck360"};

}  // namespace

int AttackEvent_BossAttack::codeOf(std::string_view attack) {
  const auto found = std::ranges::find(bossAttacks, attack);
  return found == std::end(bossAttacks) ? 0 : int(found - bossAttacks);
}

std::string_view AttackEvent_BossAttack::attackOf(int code) {
  return code > 0 && code < int(std::size(bossAttacks)) ? bossAttacks[code] : "";
}
