#pragma once

#include <string>

#include "engine/core/component.h"

class QDUI_Controller;

// The game's version, and the window that tells what is new in it.
class BaseChangelog : public engine::Component {
 public:
  static inline engine::Ref<BaseChangelog> Instance;

  std::string version = "1.0";
  engine::Ref<engine::Label> title, versionText, contentText1;
  engine::Ref<QDUI_Controller> ChangelogOBJ;  // the window

  void created() override;
  void started() override;
  void ShowChangelog();
  void Okay();
  void DisplayText();

  // Its leading numbers: "1.34.1b" gives "1.34.1". Empty: it has none.
  static std::string NormalizeVersion(const std::string& text);
  // -1: the first is older, 1: newer.
  static int CompareVersions(const std::string& a, const std::string& b);
  static std::string GetCurrentVersion();  // outside the fortress that of the last visit, if any
  static bool IsSaveNewerThanClient(const std::string& saveVersion) {
    return CompareVersions(saveVersion, GetCurrentVersion()) > 0;
  }
  static std::string refusalOf(const std::string& saveVersion);  // what its player can do
};
