/*
 * Reads an id from a cell's text, names a skill's state and writes titles and descriptions into a
 * sheet.
 */
#include "game/unused/pet_skills_sheet.h"

#include <sstream>

#include "game/camp/people/pet_skills.h"

void PetSkillsDB_Parser::ReadCell(const std::string& text) {
  std::vector<std::string> parts;
  std::istringstream cell(text);
  for (std::string part; std::getline(cell, part, ',');)
    if (!part.empty()) parts.push_back(part);
  // "revive,icon" sets the id to "revive"; one part or three leave it unchanged.
  if (parts.size() == 2) id = parts[0];
}

std::string PetSkillsDB_Parser::State() const {
  // The order matters: a disabled skill is reported as such even if it is available by default.
  if (!skill) return "-EMPTY-";
  if (!skill->IsEnabled()) return "-DISABLED-";
  if (skill->IsDefaultAvailable()) return "DEFAULT";
  return skill->IsAvailable() ? "AVAILABLE" : "NOT AVAILABLE";
}

void PetSkillsDB_Parser::ParseTo(Sheet& sheet, const std::vector<engine::Ref<PetSkill>>& skills) {
  if (sheet.size() < skills.size()) sheet.resize(skills.size());
  for (std::size_t row = 0; row < skills.size(); ++row) {
    // Short rows grow to four cells so that indices 2 and 3 exist.
    if (sheet[row].size() < 4) sheet[row].resize(4);
    sheet[row][2] = skills[row]->GetTitle(-1);
    sheet[row][3] = skills[row]->GetDescription(0);
  }
}
