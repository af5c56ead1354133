#include "game/camp/fortress/base_changelog.h"

#include <sstream>

#include "engine/storage/trimmed.h"
#include "engine/storage/whole_number.h"
#include "game/foundation/prefs.h"

namespace {

std::vector<std::string> numbersOf(const std::string& version) {
  std::vector<std::string> numbers;
  std::istringstream parts(version);
  for (std::string part; std::getline(parts, part, '.');) {
    const std::string_view bare = engine::texts::trimmed(part);
    const std::string_view digits = bare.substr(0, bare.find_first_not_of("0123456789"));
    if (digits.empty()) break;
    numbers.emplace_back(digits);
  }
  return numbers;
}

int valueAt(const std::vector<std::string>& numbers, std::size_t i) {
  return i < numbers.size() ? engine::texts::wholeNumber(numbers[i]).value_or(0) : 0;
}

}  // namespace

std::string BaseChangelog::NormalizeVersion(const std::string& text) {
  std::string joined;
  for (const std::string& number : numbersOf(text)) joined += (joined.empty() ? "" : ".") + number;
  return joined;
}

int BaseChangelog::CompareVersions(const std::string& a, const std::string& b) {
  const auto first = numbersOf(a), second = numbersOf(b);
  if (first.empty() || second.empty()) return int(second.empty()) - int(first.empty());
  for (std::size_t i = 0; i < std::max(first.size(), second.size()); ++i)
    if (valueAt(first, i) != valueAt(second, i))
      return valueAt(first, i) < valueAt(second, i) ? -1 : 1;
  return 0;
}

std::string BaseChangelog::GetCurrentVersion() {
  return NormalizeVersion(Instance && !Instance->version.empty()
                              ? Instance->version
                              : FileBasedPrefs::GetString("version", "1.0"));
}
