// Controller: levels of a hero's class skills.
#include <charconv>

#include "game/combat/controller/controller.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/net/character_net_controller.h"

using C = Controller;
using Level = float C::*;

namespace {

// In the order in which they are sent to other players.
struct Row {
  const char* key;
  int first;  // for a new hero
  Level level;
};
constexpr Row rows[] = {
    {"skill_spdAtck", 1, &C::warSpAtck1},
    {"skill_spdAtckStun", 0, &C::warSpAtck2},
    {"skill_spdAtckDmg", 0, &C::warSpAtck3},
    {"skill_strAtck", 1, &C::warStrAtck1},
    {"skill_strAtckRange", 0, &C::warStrAtck3},
    {"skill_strAtck360", 0, &C::warStrAtck2},
    {keys::blockWalkable, 0, &C::warSpec3},
    {"skill_spdArch", 1, &C::archSpAtck1},
    {"skill_spdArchSpeed", 0, &C::archSpAtck2},
    {"skill_spdArchMulti", 0, &C::archSpAtck3},
    {"skill_strArch", 1, &C::archStrAtck1},
    {"skill_strAtckSniper", 0, &C::archStrAtck2},
    {"skill_strArchThrough", 0, &C::archStrAtck3},
    {"skill_spcArchHide", 1, &C::archSpec1},
    {"skill_spcArchExpl", 0, &C::archSpec2},
    {"skill_spcArchRoll", 0, &C::archSpec3},
    {"skill_wizFireball", 1, &C::wizSpAtck1},
    {"skill_wizLightball", 0, &C::wizSpAtck2},
    {"skill_wizLightblade", 0, &C::wizSpAtck3},
    {"skill_wizControl", 1, &C::wizStrAtck1},
    {"skill_wizPoison", 0, &C::wizStrAtck2},
    {"skill_wizHeal", 1, &C::wizStrAtck3},
    {"skill_wizInferno", 0, &C::wizSpec1},
    {"skill_wizBlackFire", 0, &C::wizSpec2},
    {"skill_huntAtckSpd", 1, &C::huntSpAtck1},
    {"skill_huntAtckBlood", 0, &C::huntSpAtck2},
    {"skill_huntAtckRange", 0, &C::huntSpAtck3},
    {"skill_huntArchMain", 1, &C::huntStrAtck1},
    {"skill_huntArchMulti", 0, &C::huntStrAtck2},
    {"skill_huntArchStun", 0, &C::huntStrAtck3},
    {"skill_huntSpecStep", 1, &C::huntSpec1},
    {"skill_huntSpecThrow", 0, &C::huntSpec2},
    {"skill_huntSpecSign", 0, &C::huntSpec3},
    {"skill_bersAtckStun", 1, &C::bersSpAtck1},
    {"skill_bersAtckDefence", 0, &C::bersSpAtck2},
    {"skill_bersAtckBloodMP", 0, &C::bersSpAtck3},
    {"skill_bersStrRotate", 1, &C::bersStrAtck1},
    {"skill_bersStrRandom", 0, &C::bersStrAtck2},
    {"skill_bersStrRangeOnce", 0, &C::bersStrAtck3},
    {"skill_bersSpecAngry", 1, &C::bersSpec1},
    {"skill_bersSpecMad", 0, &C::bersSpec2},
    {"skill_bersSpecBloodHP", 0, &C::bersSpec3},
    {"skill_necrSpd_DarkSphere", 1, &C::necrSpAtck1},
    {"skill_necrSpd_Flame", 0, &C::necrSpAtck2},
    {"skill_necrSpd_Soul", 0, &C::necrSpAtck3},
    {"skill_necrStr_Spawner", 1, &C::necrStrAtck1},
    {"skill_necrStr_Blood", 0, &C::necrStrAtck2},
    {"skill_necrStr_Ress", 0, &C::necrStrAtck3},
    {"skill_necrSpec_Skeletons", 1, &C::necrSpec1},
    {"skill_necrSpec_Archers", 0, &C::necrSpec2},
    {"skill_necrSpec_Zombies", 0, &C::necrSpec3},
};
constexpr std::size_t rowCount = std::size(rows);

int stored(const Row& row) { return FileBasedPrefs::GetInt(row.key, row.first); }

// Indexed by class, then by the chosen skill.
constexpr Level speedLevels[][3] = {{&C::warSpAtck1, &C::warSpAtck2, &C::warSpAtck3},
                                    {&C::archSpAtck1, &C::archSpAtck2, &C::archSpAtck3},
                                    {&C::wizSpAtck1, &C::wizSpAtck2, &C::wizSpAtck3},
                                    {&C::huntSpAtck1, &C::huntSpAtck2, &C::huntSpAtck3},
                                    {&C::bersSpAtck1, &C::bersSpAtck2, &C::bersSpAtck3},
                                    {&C::necrSpAtck1, &C::necrSpAtck2, &C::necrSpAtck3}};
constexpr Level strengthLevels[][3] = {{&C::warStrAtck1, &C::warStrAtck2, &C::warStrAtck3},
                                       {&C::archStrAtck1, &C::archStrAtck2, &C::archStrAtck3},
                                       {&C::wizStrAtck1, &C::wizStrAtck2, &C::wizStrAtck3},
                                       {&C::huntStrAtck1, &C::huntStrAtck2, &C::huntStrAtck3},
                                       {&C::bersStrAtck1, &C::bersStrAtck2, &C::bersStrAtck3},
                                       {&C::necrStrAtck1, &C::necrStrAtck2, &C::necrStrAtck3}};
constexpr Level specialLevels[][3] = {{},  // stored in the creature
                                      {&C::archSpec1, &C::archSpec2, &C::archSpec3},
                                      {&C::wizSpec1, &C::wizSpec2, nullptr},
                                      {&C::huntSpec1, &C::huntSpec2, &C::huntSpec3},
                                      {&C::bersSpec1, &C::bersSpec2, &C::bersSpec3},
                                      {&C::necrSpec1, &C::necrSpec2, &C::necrSpec3}};
constexpr int Creature::*warriorSpecials[] = {&Creature::warSpec1, &Creature::warSpec2,
                                              &Creature::warSpec3};

// Where the level of a chosen skill is stored. Both null: nowhere.
struct Place {
  float* level = nullptr;
  int* ofCreature = nullptr;

  int get() const { return level ? int(*level) : ofCreature ? *ofCreature : 0; }
  void set(int value) const {
    value = std::clamp(value, 0, 25);
    if (level) *level = float(value);
    if (ofCreature) *ofCreature = value;
  }
};

template <class... Choices>
Place place(C& controller, const Level (&levels)[6][3], Choices... chosen) {
  engine::Ref<Character> hero = as<Character>(controller._creature);
  const int choices[] = {int(chosen)...};
  if (!hero || std::size_t(hero->charClass) >= std::size(choices)) return {};
  int skill = choices[std::size_t(hero->charClass)];
  if (skill < 0 || skill > 2) return {};
  if (Level level = levels[std::size_t(hero->charClass)][skill]) return {&(controller.*level)};
  return {nullptr, hero->charClass == CharacterClasses::WARRIOR ? &((*hero).*warriorSpecials[skill])
                                                                : &hero->wizSpec3};
}

Place speed(C& c) {
  return place(c, speedLevels, c.warriorSkill_Speed, c.archerSkill_Speed, c.wizardSkill_Speed,
               c.hunterSkill_Speed, c.bersSkill_Speed, c.NecroSPD);
}
Place strength(C& c) {
  return place(c, strengthLevels, c.warriorSkill_Strength, c.archerSkill_Strength,
               c.wizardSkill_Strength, c.hunterSkill_Strength, c.bersSkill_Strength, c.NecroSTR);
}
Place special(C& c) {
  return place(c, specialLevels, c.warriorSkill_Special, c.archerSkill_Special,
               c.wizardSkill_Special, c.hunterSkill_Special, c.bersSkill_Special, c.NecroSPEC);
}

}  // namespace

int Controller::curSkillLvl_Spd() const { return speed(const_cast<C&>(*this)).get(); }

void Controller::curSkillLvl_Spd(int value) { speed(*this).set(value); }

int Controller::curSkillLvl_Str() const { return strength(const_cast<C&>(*this)).get(); }

void Controller::curSkillLvl_Str(int value) { strength(*this).set(value); }

int Controller::curSkillLvl_Spec() const { return special(const_cast<C&>(*this)).get(); }

void Controller::curSkillLvl_Spec(int value) { special(*this).set(value); }

// Only loads the skills that the hero's kind of weapon can use.
void Controller::LoadPrefs() {
  engine::Ref<Character> hero = as<Character>(_creature);
  if (!hero) return;
  auto load = [this](std::size_t from, std::size_t to) {
    for (std::size_t i = from; i < to; ++i) this->*rows[i].level = float(stored(rows[i]));
  };
  if (hero->weaponType == WeaponTypes::melee) load(0, 7), load(24, 42);
  if (hero->weaponType == WeaponTypes::bows) load(7, 16);
  if (hero->weaponType == WeaponTypes::stuffs) load(16, 24), load(42, rowCount);

  if (!IsConnected() || !hero->NetConfirm()) return;
  if (auto entity = get<CharacterNetController>()) entity->UpdateCharacterStats();
}

std::string Controller::GetSkillPrefsForRPC() {
  std::string text;
  for (const Row& row : rows) text += std::to_string(stored(row)) + ":";
  return text;
}

// Ignores the whole text if a part is not a number: the rest would be read into the wrong skills.
void Controller::LoadSkillPrefs_RPC(const std::string& text) {
  int levels[rowCount];
  const char *at = text.data(), *end = at + text.size();
  auto skipBlanks = [&] {
    while (at != end && std::isspace(static_cast<unsigned char>(*at))) ++at;
  };
  for (int& level : levels) {
    skipBlanks();
    if (at != end && *at == '+') ++at;
    auto [next, error] = std::from_chars(at, end, level);
    if (error != std::errc()) return;
    at = next;
    skipBlanks();
    if (at != end && *at != ':') return;
    if (at != end) ++at;
  }
  for (std::size_t i = 0; i < rowCount; ++i) this->*rows[i].level = float(levels[i]);
}
