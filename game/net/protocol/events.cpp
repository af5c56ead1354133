#include "game/net/protocol/events.h"

namespace {

// Triggers of the Pumpkin Head, by the codes that are sent. 0: none.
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
