/*
 * Turns a JSON value into the anchors, position and size of a rectangle. Both axes work alike:
 * readRect binds one Side per axis to the fields of the rectangle and collects the given values in
 * it, then apply writes the result through the references. The rectangle stays untouched until the
 * JSON value has been read.
 */
#include "engine/ui/rect_reader.h"

namespace engine {

namespace {

// One direction: `low` is left or bottom, `high` is right or top.
struct Side {
  float &anchorMin, &anchorMax, &anchored, &size;
  const float pivot;
  std::optional<float> low, high, length, middle;

  void apply() {
    // Two edges settle the axis, so length and middle are ignored. Margins of 20 and 10 with a
    // pivot of 0.5 give size -30 and anchored 20 - 15 = 5.
    if (low && high) {
      anchorMin = 0, anchorMax = 1;
      size = -*low - *high;
      anchored = *low - (*low + *high) * pivot;
      return;
    }
    bool stretches = anchorMin != anchorMax;
    if (!low && !high && !middle) {
      if (!length) return;
      // The anchored edge stays where it is.
      float anchor = stretches ? 0.5f : anchorMin;
      // With anchor 0, pivot 0.5, anchored 60 and size 100, the left edge is at 10. A new length
      // of 200 then needs anchored = 10 + 100 = 110. A stretched axis has no such edge and is
      // centred instead.
      float fixed = stretches ? 0 : anchored + (anchor - pivot) * size;
      anchorMin = anchorMax = anchor;
      size = *length;
      anchored = fixed - (anchor - pivot) * size;
      return;
    }
    if (length) size = *length;
    float anchor = low ? 0.f : high ? 1.f : 0.5f;
    anchorMin = anchorMax = anchor;
    // `high` is measured inwards, hence the minus: right 10, width 200 and pivot 0.5 give -10 -
    // 100 = -110.
    anchored = (low ? *low : high ? -*high : *middle) - (anchor - pivot) * size;
  }
};

}  // namespace

void readRect(RectTransform& rect, json::Reader& in,
              const std::function<void(const std::string&)>& complain) {
  using json::Token;
  Side x{rect.anchorMin.x,
         rect.anchorMax.x,
         rect.anchored.x,
         rect.size.x,
         rect.pivot.x,
         {},
         {},
         {},
         {}};
  Side y{rect.anchorMin.y,
         rect.anchorMax.y,
         rect.anchored.y,
         rect.size.y,
         rect.pivot.y,
         {},
         {},
         {},
         {}};
  Token token = in.peek();
  if (token == Token::Number || token == Token::Text) {
    float margin = 0;
    if (token == Token::Number)
      margin = json::toFloat(in.number());
    else if (in.text() != "fill")
      complain("expected \"fill\", a margin or an object");
    x.low = x.high = y.low = y.high = margin;
  } else if (token == Token::Object) {
    const std::pair<std::string_view, std::optional<float>*> members[] = {
        {"left", &x.low},   {"right", &x.high}, {"width", &x.length},  {"x", &x.middle},
        {"bottom", &y.low}, {"top", &y.high},   {"height", &y.length}, {"y", &y.middle}};
    std::string_view name;
    in.beginObject();
    while (in.member(name)) {
      auto* member = std::find_if(std::begin(members), std::end(members),
                                  [&](const auto& m) { return m.first == name; });
      // A rejected value still has to be skipped, so that the reader reaches the next name.
      if (member == std::end(members) || in.peek() != Token::Number) {
        complain("\"" + std::string(name) + "\" is no number of a rectangle");
        in.skip();
      } else {
        *member->second = json::toFloat(in.number());
      }
    }
  } else {
    complain("expected \"fill\", a margin or an object");
    in.skip();
  }
  // An axis for which nothing was given is left as it was.
  x.apply();
  y.apply();
}

}  // namespace engine
