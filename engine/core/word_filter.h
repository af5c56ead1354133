#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace engine {

// Finds bad words and shouting in what players send each other.
class WordFilter {
 public:
  enum class Check : int { All, BadWords, Capitals };

  void add(std::string_view words);  // separated by spaces or lines; case does not matter

  bool finds(std::string_view text, Check check = Check::All) const;
  // Replaces each letter of a bad word by a star, and writes shouted words in lower case.
  std::string clean(std::string_view text, Check check = Check::All) const;
  // Puts `before` and `after` around each word found.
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
