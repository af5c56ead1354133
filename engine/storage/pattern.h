#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct pcre2_real_code_8;

namespace engine::texts {

// A regular expression over UTF-8 texts, with look-behind and the letters of all alphabets.
// Throws std::invalid_argument when it is none.
class Pattern {
 public:
  enum class Case { Matters, Ignored };

  explicit Pattern(const std::string& pattern, Case letters = Case::Matters);

  struct Match {
    std::size_t begin, length;
    std::vector<std::string> groups;  // the first is the whole match
  };
  std::optional<Match> find(std::string_view text, std::size_t from = 0) const;

  // All matches
  std::string replace(std::string_view text,
                      const std::function<std::string(const Match&)>& replacement) const;
  std::string replace(std::string_view text, const std::string& with) const;  // taken as it stands

  static std::string escaped(std::string_view text);  // a pattern that matches this text

 private:
  std::shared_ptr<pcre2_real_code_8> code_;
};

}  // namespace engine::texts
