#include "game/heroes/statistics.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(CharacterStatisticDatabase::CharStatsData, childsData)

ASSET(CharacterStatisticDatabase, _statsData)

int CharacterStatisticDatabase::GetValue_Main(StatisticTypes type) { return UNBUILT(); }

int CharacterStatisticDatabase::GetValue_Main(StatisticTypes type,
                                              CharacterClasses characterClass) {
  return UNBUILT();
}

int CharacterStatisticDatabase::GetValue_CurrentRaid(StatisticTypes type) { return UNBUILT(); }

int CharacterStatisticDatabase::GetValue_CurrentRaid(StatisticTypes type,
                                                     CharacterClasses characterClass) {
  return UNBUILT();
}

int CharacterStatisticDatabase::GetValue_Main(StatisticTypesChilds type) { return UNBUILT(); }

int CharacterStatisticDatabase::GetValue_Main(StatisticTypesChilds type,
                                              CharacterClasses characterClass) {
  return UNBUILT();
}

int CharacterStatisticDatabase::GetValue_CurrentRaid(StatisticTypesChilds type) {
  return UNBUILT();
}

int CharacterStatisticDatabase::GetValue_CurrentRaid(StatisticTypesChilds type,
                                                     CharacterClasses characterClass) {
  return UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_Main(StatisticTypes type, int newValue,
                                                  bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_Main(StatisticTypes type,
                                                  CharacterClasses characterClass, int newValue,
                                                  bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_CurrentRaid(StatisticTypes type, int newValue,
                                                         bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_CurrentRaid(StatisticTypes type,
                                                         CharacterClasses characterClass,
                                                         int newValue, bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_All(StatisticTypes type, int newValue,
                                                 bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_Main(StatisticTypesChilds type, int newValue,
                                                  bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_Main(StatisticTypesChilds type,
                                                  CharacterClasses characterClass, int newValue,
                                                  bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_CurrentRaid(StatisticTypesChilds type, int newValue,
                                                         bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_CurrentRaid(StatisticTypesChilds type,
                                                         CharacterClasses characterClass,
                                                         int newValue, bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::UpdateValue_All(StatisticTypesChilds type, int newValue,
                                                 bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::AddValue_Main(StatisticTypes type, int newValue) { UNBUILT(); }

void CharacterStatisticDatabase::AddValue_CurrentRaid(StatisticTypes type, int newValue,
                                                      bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::AddValue_All(StatisticTypes type, int newValue, bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::AddValue_All_Simple(StatisticTypes type, bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::AddValue_Main(StatisticTypesChilds type, int newValue) {
  UNBUILT();
}

void CharacterStatisticDatabase::AddValue_CurrentRaid(StatisticTypesChilds type, int newValue,
                                                      bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::AddValue_All(StatisticTypesChilds type, int newValue,
                                              bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::AddValue_All_Simple(StatisticTypesChilds type, bool onlyLarger) {
  UNBUILT();
}

void CharacterStatisticDatabase::RemoveCurrentRaidData() { UNBUILT(); }
