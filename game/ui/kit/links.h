// What sits on a label: its links, its language, its size.
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// Links in a description that do something in the game.
class RichLinksHandler : public engine::Component, public engine::PointerListener {
 public:
  engine::Ref<engine::Label> richText;            // none: of its own object
  engine::Ref<engine::SceneObject> targetObject;  // has the skill's details, or leads the camp

  void HandleLinkClick(const std::string& linkID);
  bool pointerClicked(const engine::PointerEvent& event) override;
};

// Links to web pages. The id of each is its position in `links`.
class RichOnlineLink : public engine::Component, public engine::PointerListener {
 public:
  struct LinkEntry {
    std::string url;
    std::vector<std::string> languageUrls;  // by the stored language; empty ones: url
  };

  std::vector<LinkEntry> links;
  bool gamepadSupport = false;       // A opens all of them
  engine::Ref<engine::Label> _text;  // none: of its own object

  void OpenAllLinks();
  void OpenLink(int urlIndex);
  static std::string ResolveUrl(const LinkEntry& entry);
  bool IsFocused() const;

  void created() override;
  void frame() override;
  bool pointerClicked(const engine::PointerEvent& event) override;
};

// A text that exists in English and in one other language.
class SimpleTextLanguage : public engine::Component {
 public:
  std::string txt_RU;  // empty: what the label holds
  std::string txt_EN;

  void ChangeLanguage();
  void enabled() override;
};

class FontSizeByPlatform : public engine::Component {
 public:
  int fontSizePC = -1;      // kept, but every device shows the other one
  int fontSizeMobile = -1;  // -1: as the label has it
  engine::Ref<engine::Label> textComponent;

  void enabled() override;
};

// Its parent is a frame that grows with it.
class DynamicTextBehavior : public engine::Component {
 public:
  int HorizontalMargin = 0, VerticalMargin = 0;  // on each side
  bool horizontal = true, vertical = true;

  void resized() override;
};
