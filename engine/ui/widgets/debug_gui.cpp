/*
 * Connects Dear ImGui to the engine for simple debug boxes, texts and scrolling areas. The first
 * box, label or area in a frame starts a library frame through beginFrame(), and later calls add
 * to it. Interface::drawDebugGui() then ends that frame and turns its triangles into batch quads.
 * Callers give places from the top left corner in units of a window 720 high, while the batch
 * counts y from the bottom, so y is flipped on the way.
 */
#include "engine/ui/widgets/debug_gui.h"

#include <imgui.h>
#include <filesystem>

#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/render/batch.h"
#include "engine/render/textures/texture.h"
#include "engine/scene/game.h"
#include "engine/ui/tree.h"

namespace engine {

namespace {

struct State {
  ImGuiContext* context = nullptr;
  std::unique_ptr<Texture> letters;
  int frame = -1;  // last frame started
  // True from NewFrame() until the frame is rendered or ended.
  bool isOpen = false;
};
State state;

// A window 1080 high gives 1.5. Below 360 the factor stays at 0.5, to keep text legible.
float scale() { return std::max(0.5f, float(window::size().y) / 720); }

// Runs at the first use, and again after forgetDebugGui(). The letters are made for the window
// size of that moment: at a height of 1080, 17 * 1.5 = 25.5 is rounded to 26.
void open() {
  state.context = ImGui::CreateContext();
  ImGuiIO& io = ImGui::GetIO();
  // Keeps the library from writing its settings and log files.
  io.IniFilename = io.LogFilename = nullptr;
  // A promise that the drawing code adds VtxOffset to each index, as drawDebugGui() does.
  io.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
  const std::string font = Game::current()->options().baked + "/fonts/text.ttf";
  const float size = std::round(17 * scale());
  // Pairs of first and last character, ended by 0.
  static constexpr ImWchar characters[] = {0x20, 0x17F, 0x400, 0x52F, 0x2010, 0x2193, 0};
  if (std::filesystem::exists(font))
    io.Fonts->AddFontFromFileTTF(font.c_str(), size, nullptr, characters);
  unsigned char* pixels = nullptr;
  int width = 0, height = 0;
  // Builds the atlas, with the library's built-in font if no file was added. Plain shapes use a
  // white spot in it, so this one texture serves everything drawn.
  io.Fonts->GetTexDataAsAlpha8(&pixels, &width, &height);
  state.letters = std::make_unique<Texture>(width, height, Texture::Format::Coverage);
  state.letters->fill(0, 0, width, height, pixels);
  ImGui::StyleColorsDark();
}

// Starts a frame of the library at the first call in each of our frames.
void beginFrame() {
  if (!state.context) open();
  const int now = time::frameNumber();
  // Stores the new number and compares the old one, so further calls in the same frame stop here.
  if (std::exchange(state.frame, now) == now) return;
  // The library demands that a frame is ended before the next one starts.
  if (std::exchange(state.isOpen, true)) ImGui::EndFrame();  // it was not drawn
  ImGuiIO& io = ImGui::GetIO();
  const Vec2 screen = window::size(), mouse = input::mouse();
  io.DisplaySize = {screen.x, screen.y};
  // The library doesn't accept a step of zero.
  io.DeltaTime = std::max(0.001f, time::unscaledDelta());
  // The library counts y from the top: in a window 720 high, a mouse at 700 becomes 20.
  io.MousePos = {mouse.x, screen.y - mouse.y};
  io.MouseWheel = input::wheel() * 10;
  ImGui::NewFrame();
}

ImVec2 corner(Rect place) { return {place.x * scale(), place.y * scale()}; }
ImVec2 opposite(Rect place) { return {place.max().x * scale(), place.max().y * scale()}; }

}  // namespace

void debug_gui::box(Rect place) {
  beginFrame();
  // The foreground list lies in front of all areas and needs no open window.
  ImDrawList& list = *ImGui::GetForegroundDrawList();
  list.AddRectFilled(corner(place), opposite(place), IM_COL32(16, 14, 24, 215), 5 * scale());
  list.AddRect(corner(place), opposite(place), IM_COL32(185, 133, 70, 255), 5 * scale());
}

void debug_gui::label(Rect place, const std::string& text) {
  beginFrame();
  // Null and 0 stand for the current font and size. The last argument is the width at which lines
  // wrap.
  ImGui::GetForegroundDrawList()->AddText(nullptr, 0, corner(place), IM_COL32(239, 228, 205, 255),
                                          text.data(), text.data() + text.size(),
                                          place.width * scale());
}

// Needs a matching endArea(). line(), gap() and the scroll calls belong between the two, as they
// don't start a frame themselves.
void debug_gui::beginArea(const std::string& name, Rect place) {
  beginFrame();
  const ImVec2 from = corner(place), to = opposite(place);
  ImGui::SetNextWindowPos(from);
  ImGui::SetNextWindowSize({to.x - from.x, to.y - from.y});
  ImGui::Begin(
      name.c_str(), nullptr,
      ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoSavedSettings);
}
void debug_gui::line(const std::string& text) {
  // 0 wraps at the right edge of the area.
  ImGui::PushTextWrapPos(0);
  ImGui::TextUnformatted(text.data(), text.data() + text.size());
  ImGui::PopTextWrapPos();
}
void debug_gui::gap(float height) { ImGui::Dummy({0, height * scale()}); }
void debug_gui::beginScroll(float height) {
  // A height of 0 takes the room that is left in the area.
  ImGui::BeginChild("list", {0, height * scale()}, true);
}
void debug_gui::endScroll() { ImGui::EndChild(); }
void debug_gui::endArea() { ImGui::End(); }

void Interface::drawDebugGui(Batch& batch) {
  // If nothing was requested in this frame, the picture of an earlier one must not be drawn again.
  if (state.frame != time::frameNumber() || !state.context) return;
  // Rendered once per frame; a further call in the same frame finds the same draw data.
  if (std::exchange(state.isOpen, false)) ImGui::Render();
  const ImDrawData* data = ImGui::GetDrawData();
  const float height = window::size().y;
  batch.alpha(1);
  batch.material(nullptr);
  for (int i = 0; data && i < data->CmdListsCount; ++i) {
    const ImDrawList& list = *data->CmdLists[i];
    for (const ImDrawCmd& command : list.CmdBuffer) {
      const ImVec4& clip = command.ClipRect;
      batch.clip(Rect::between({clip.x, height - clip.y}, {clip.z, height - clip.w}));
      for (unsigned at = 0; at + 2 < command.ElemCount; at += 3) {
        Batch::Corners corners;  // triangles, with one corner repeated
        // The batch takes four corners, so the third is used twice (0, 1, 2, 2), which adds no
        // area.
        for (unsigned c = 0; c < 4; ++c) {
          // Indices count from the command's own start in both buffers, hence the two offsets.
          const unsigned index = list.IdxBuffer[int(command.IdxOffset + at + std::min(c, 2u))];
          const ImDrawVert& v = list.VtxBuffer[int(command.VtxOffset + index)];
          const ImVec4 colour = ImGui::ColorConvertU32ToFloat4(v.col);
          corners[c] = {{v.pos.x, height - v.pos.y},
                        {v.uv.x, v.uv.y},
                        {colour.x, colour.y, colour.z, colour.w}};
        }
        batch.letter(corners, *state.letters);
      }
    }
  }
  // Otherwise whatever is drawn next would be cut to the last command's rectangle.
  batch.clip({});
}

void Interface::forgetDebugGui() {
  if (state.context) ImGui::DestroyContext(state.context);
  // Drops the texture and the pointer to the destroyed context, so the next use starts afresh in
  // open().
  state = {};
}

}  // namespace engine
