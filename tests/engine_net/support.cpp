#include "tests/engine_net/support.h"

#include <filesystem>
#include <fstream>

#include "tests/scratch.h"

const net::Definition<CrateState> crateState(1);
const net::Definition<Knock> knock(2);

COMPONENT(Crate)
COMPONENT(OpenDoor)

namespace {

engine::Ref<engine::AnimatorGraph> jumper() {
  const auto graph = engine::makeAsset<engine::AnimatorGraph>();
  graph->parameters = {{"hop"}, {"wobble", engine::AnimatorParameter::Kind::Float}};
  engine::AnimatorLayer base;
  base.states = {{.name = "Rest", .speedParameters = {"wobble"}},
                 {.name = "Hop", .length = 0.1f, .on = "hop", .then = "Rest"}};
  graph->layers = {base};
  return graph;
}

}  // namespace

void Crate::Attached() {
  ++all;
  animator = engine::Ref<engine::Animator>(&object().add<engine::Animator>());
  animator->graph = jumper();
  animator->rebind();
  state().animator(animator);
  animator->onTrigger.add(this, std::function<void(std::string)>([this](auto) { ++hops; }));
  state().place.bind(engine::Ref<engine::SceneObject>(&object()));
  state().changed("label").add(
      this, std::function<void(int)>([this](int) { told += state().label() + ";"; }));
  state().opened.raised.add(this, std::function<void()>([this] {
                              ++opened;
                              for (const net::Text& thing : state().contents)
                                found += thing().size();
                            }));
}

void Crate::OnEvent(Knock& event) {
  if (!event.FromSelf() && event.with()) knocks += event.times();
}

Content::Content() : path(newScratchFolder()) {
  std::filesystem::create_directories(path + "/scenes");
  std::filesystem::create_directories(path + "/Objects");
  std::ofstream(path + "/Objects/crate.json") << R"({"components": [
      {"is": "engine::net::Entity", "stateClass": "CrateState", "isGuestsToo": true}, {"is": "Crate"}]})";
  std::ofstream(path + "/Objects/stone.json")
      << R"({"components": [{"is": "engine::net::Entity"}]})";
  std::ofstream(path + "/Objects/riddle.json")
      << R"({"components": [{"is": "engine::net::Entity", "stateClass": "Nobody"}]})";
  std::ofstream(path + "/scenes/cave.json") << R"({"objects": [{"name": "rock"}]})";
}

Content::~Content() { std::filesystem::remove_all(path); }

std::string valueIn(const std::string& json, const std::string& name) {
  std::size_t at = json.find("\"" + name + "\":") + name.size() + 3;
  if (json[at] == '"') ++at;
  return json.substr(at, json.find_first_of("\",}", at) - at);
}

net::Link linkBy(const net::server::Answer& answer, const std::string& forHost) {
  return {answer.host, std::stoi(valueIn(answer.body, "port")), valueIn(answer.body, "ticket"),
          forHost};
}

bool Online::until(const std::function<bool()>& happened) {
  const auto start = std::chrono::steady_clock::now();
  while (!happened()) {
    if (std::chrono::steady_clock::now() - start > std::chrono::seconds(60)) return false;
    game.frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}

net::server::Answer Online::ask(const std::string& path, const std::string& json) {
  std::optional<net::server::Answer> answer;
  net::server::ask(path, json, [&](const net::server::Answer& a) { answer = a; });
  EXPECT_FALSE(answer) << "answers come in a later frame";
  EXPECT_TRUE(until([&] { return answer.has_value(); }));
  return answer.value_or(net::server::Answer());
}
