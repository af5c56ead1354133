#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct pcre2_real_code_8;

namespace engine::texts {

// A regular expression for UTF-8 texts, with lookbehind and the letters of all alphabets. The
// constructor throws std::invalid_argument if the expression is invalid.
class Pattern {
 public:
  enum class Case { Matters, Ignored };

  explicit Pattern(const std::string& pattern, Case letters = Case::Matters);

  struct Match {
    std::size_t begin, length;
    std::vector<std::string> groups;  // the first is the whole match
  };
  std::optional<Match> find(std::string_view text, std::size_t from = 0) const;

  // Replace all matches
  std::string replace(std::string_view text,
                      const std::function<std::string(const Match&)>& replacement) const;
  std::string replace(std::string_view text, const std::string& with) const;  // literally

  static std::string escaped(std::string_view text);  // matches exactly this text

 private:
  std::shared_ptr<pcre2_real_code_8> code_;
};

}  // namespace engine::texts
