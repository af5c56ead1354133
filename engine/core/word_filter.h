#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace engine {

// Finds words that players should not send each other, and words that shout.
class WordFilter {
 public:
  enum class Check : int { All, BadWords, Capitals };

  void add(std::string_view words);  // between blanks or on lines, in any letter case

  bool finds(std::string_view text, Check check = Check::All) const;
  // A star for each letter of a bad word; shouting in small letters.
  std::string clean(std::string_view text, Check check = Check::All) const;
  std::string mark(std::string_view text, std::string_view before, std::string_view after,
                   Check check = Check::All) const;

 private:
  struct Finding {
    std::size_t begin, end;
    std::string clean;
  };
  std::vector<Finding> search(std::string_view text, Check check) const;

  std::unordered_set<std::string> words_;
};

}  // namespace engine
