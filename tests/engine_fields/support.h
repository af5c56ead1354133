#pragma once

#include <gtest/gtest.h>

#include <map>
#include <string>

// A temporary folder that is deleted at the end of the test.
class Folder {
 public:
  explicit Folder(const std::map<std::string, std::string>& files = {});
  ~Folder();
  Folder(const Folder&) = delete;

  const std::string& path() const { return path_; }
  void write(const std::string& file, const std::string& text) const;

 private:
  std::string path_;
};
