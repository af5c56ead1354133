/*
 * Parses the text of an enum's member list at run time into pairs of name and value, and searches
 * these by number or by name. Values follow the rule of C++: a member without one gets the
 * previous value plus 1, and the first gets 0.
 */
#include "engine/core/types/enums.h"

#include <charconv>
#include <stdexcept>

#include "engine/storage/trimmed.h"

namespace engine {

using texts::trimmed;

EnumTable::EnumTable(std::string_view text) {
  int next = 0;
  while (!text.empty()) {
    std::size_t comma = std::min(text.find(','), text.size());
    std::string_view entry = trimmed(text.substr(0, comma));
    text.remove_prefix(std::min(comma + 1, text.size()));
    if (entry.empty()) continue;
    std::size_t equals = entry.find('=');
    std::string_view name = trimmed(entry.substr(0, equals));
    if (equals != entry.npos) {
      std::string_view number = trimmed(entry.substr(equals + 1));
      if (auto r = std::from_chars(number.data(), number.data() + number.size(), next);
          r.ec != std::errc() || r.ptr != number.data() + number.size()) {
        // The value may also be the name of an earlier member: in `A = 2, B = A, C`, B gets 2 and
        // C gets 3.
        const int* other = value(number);
        if (!other) throw std::logic_error("an enum member's value must be a plain number");
        next = *other;
      }
    }
    if (name.size() > 1 && name.back() == '_') name.remove_suffix(1);
    members.push_back({std::string(name), next++});
  }
}

const std::string* EnumTable::name(int wanted) const {
  // Members numbered from 0 without gaps stand at the index of their value and need no search.
  if (wanted >= 0 && std::size_t(wanted) < members.size() && members[wanted].value == wanted)
    return &members[wanted].name;
  for (const Member& m : members)
    if (m.value == wanted) return &m.name;
  return nullptr;
}

const int* EnumTable::value(std::string_view wanted) const {
  for (const Member& m : members)
    if (m.name == wanted) return &m.value;
  return nullptr;
}

}  // namespace engine
