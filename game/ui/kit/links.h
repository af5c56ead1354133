// Components for labels: links, language and font size.
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// Links in a text that do something in the game.
class RichLinksHandler : public engine::Component, public engine::PointerListener {
 public:
  engine::Ref<engine::Label> richText;            // empty: on its own object
  engine::Ref<engine::SceneObject> targetObject;  // has the component that links control

  void HandleLinkClick(const std::string& linkID);
  bool pointerClicked(const engine::PointerEvent& event) override;
};

// Links to web pages. A link's id is its position in `links`.
class RichOnlineLink : public engine::Component, public engine::PointerListener {
 public:
  struct LinkEntry {
    std::string url;
    std::vector<std::string> languageUrls;  // by language; where empty, `url` is used
  };

  std::vector<LinkEntry> links;
  bool gamepadSupport = false;       // with a gamepad, A opens all links
  engine::Ref<engine::Label> _text;  // empty: on its own object

  void OpenAllLinks();
  void OpenLink(int urlIndex);
  static std::string ResolveUrl(const LinkEntry& entry);
  bool IsFocused() const;

  void created() override;
  void frame() override;
  bool pointerClicked(const engine::PointerEvent& event) override;
};

// A text in English and one other language.
class SimpleTextLanguage : public engine::Component {
 public:
  std::string txt_RU;  // empty: the label's own text
  std::string txt_EN;

  void ChangeLanguage();
  void enabled() override;
};

class FontSizeByPlatform : public engine::Component {
 public:
  int fontSizePC = -1;      // no effect: all devices use `fontSizeMobile`
  int fontSizeMobile = -1;  // -1: the label's own size
  engine::Ref<engine::Label> textComponent;

  void enabled() override;
};

// Adapts the size of its parent, a frame around the text.
class DynamicTextBehavior : public engine::Component {
 public:
  int HorizontalMargin = 0, VerticalMargin = 0;  // on each side
  bool horizontal = true, vertical = true;

  void resized() override;
};
