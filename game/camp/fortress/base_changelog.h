#pragma once

#include <string>

#include "engine/core/component.h"

class QDUI_Controller;

// The game's version, and the window that shows what is new.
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

  // Returns the leading numbers: "1.34.1" for "1.34.1b". Empty if there are none.
  static std::string NormalizeVersion(const std::string& text);
  // Returns -1 if the first version is older, 1 if it is newer.
  static int CompareVersions(const std::string& a, const std::string& b);
  static std::string GetCurrentVersion();  // outside the fortress: at the last visit
  static bool IsSaveNewerThanClient(const std::string& saveVersion) {
    return CompareVersions(saveVersion, GetCurrentVersion()) > 0;
  }
  // Returns the message for a save from a newer version, with what the player can do.
  static std::string refusalOf(const std::string& saveVersion);
};
