#include "engine/world.hpp"

#include "base/log.hpp"
#include "engine/input.hpp"
#include "engine/template.hpp"

namespace engine {
World& TheWorld() {
  static World world;
  return world;
}

World::World() {
  TheScheduler(), TheClock();  // used until the last object has gone
  makeScene = BuildScene;
  kept = std::make_unique<Object>("Kept");
  kept->isRoot = true;
  kept->Refresh(true);
  AddScene("", std::make_unique<Object>("Scene"));
}
World::~World() { TheScheduler().CancelAll(); }

void World::Step(double seconds) {
  TheClock().Advance(seconds);
  RunPosted();
  TheScheduler().RunReady();
  for (auto& object : std::exchange(keeping, {}))
    if (object) object->SetParent(*kept);
  std::optional<Completion<>> loaded;
  if (!requests.empty()) {
    auto request = std::move(requests.front());
    requests.pop_front();
    loaded = request.done;
    Serve(std::move(request));
  }
  RunFirstFrames();
  constexpr double kFixedStep = 0.02;
  for (fixedRest += TheClock().Delta(); fixedRest >= kFixedStep - 1e-9; fixedRest -= kFixedStep)
    Run(Fixed, &Component::FixedStep);
  RunFirstFrames();
  Run(Frames, &Component::Frame);
  TheScheduler().RunFrame();
  animate.Raise();
  Run(Late, &Component::LateFrame);
  draw.Raise();
  TheScheduler().RunFrameEnd();
  Bury();
  if (untidy) Tidy();
  frameEnded.Raise();
  if (loaded) loaded->Set();
}

void World::Enlist(Component& c) {
  if (!c.started) starting.push_back(&c);
  for (size_t kind = 0; kind < lists.size(); ++kind) {
    const auto bit = uint8_t(1 << kind);
    if (!(c.wants & bit) || (c.listed & bit)) continue;
    c.listed |= bit;
    lists[kind].push_back(&c);
  }
}

void World::RunFirstFrames() {
  for (size_t i = 0; i < starting.size(); ++i) {
    Component& c = *starting[i];
    if (!c.live || !c.Alive() || std::exchange(c.started, true)) continue;
    Guarded("FirstFrame", [&] { c.FirstFrame(); });
  }
  starting.clear();
}

void World::Run(Kind kind, void (Component::*method)()) {
  auto& list = lists[kind];
  const size_t count = list.size();
  for (size_t i = 0; i < count; ++i) {
    try {
      for (; i < count; ++i) {
        Component& c = *list[i];
        if (c.live && c.started && c.Alive()) (c.*method)();
      }
    } catch (const std::exception& error) {
      LogError("{}: {}", list[i]->OwnerName(), error.what());
    } catch (...) {
      LogError("{}: unknown error", list[i]->OwnerName());
    }
  }
}

void World::Tidy() {
  untidy = false;
  for (size_t kind = 0; kind < lists.size(); ++kind) {
    const auto bit = uint8_t(1 << kind);
    std::erase_if(lists[kind], [&](Component* c) {
      if (c->live && (c->wants & bit)) return false;
      c->listed &= uint8_t(~bit);
      return true;
    });
  }
}

void World::Bury() {
  while (!doomed.empty() || !doomedComponents.empty()) {
    const auto objects = std::exchange(doomed, {});
    const auto single = std::exchange(doomedComponents, {});
    for (auto* o : objects) o->Disable(), o->EndLife();
    for (auto* c : single) {
      if (std::exchange(c->live, false)) Guarded("Disabled", [&] { c->Disabled(); });
      if (std::exchange(c->created, false)) Guarded("Destroyed", [&] { c->Destroyed(); });
    }
    std::erase_if(starting, [](Component* c) { return !c->live; });  // whoever is enabled again enters again
    Tidy();
    for (auto* c : single) std::erase_if(c->object->components, [&](auto& own) { return own.get() == c; });
    for (auto* o : objects) Free(*o);
  }
}
void World::Free(Object& object) {
  if (object.parent)
    std::erase_if(object.parent->children, [&](auto& child) { return child.get() == &object; });
  else
    std::erase_if(scenes, [&](auto& scene) { return scene.root.get() == &object; });
  if (scenes.empty()) AddScene("", std::make_unique<Object>("Scene"));
}
void World::AddScene(std::string name, std::unique_ptr<Object> root) {
  Object& added = *root;
  scenes.push_back({std::move(name), std::move(root)});
  added.isRoot = true;
  added.Refresh(true);
}

Task<> World::Load(std::string scene, bool keepOthers) {
  return requests.emplace_back(Request{std::move(scene), keepOthers, {}}).done.Get();
}

void World::Serve(Request request) {
  try {
    if (!makeScene) throw std::runtime_error("nothing makes scenes");
    auto root = makeScene(request.name);
    if (!root) throw std::runtime_error(fmt::format("no scene '{}'", request.name));
    if (!request.keepOthers)
      for (auto& scene : scenes) scene.root->Destroy();
    AddScene(request.name, std::move(root));
    lastArrival = TheClock().Frame();
  } catch (const std::exception& error) {
    LogError("scene '{}': {}", request.name, error.what());
    request.done.Fail(std::current_exception());
  }
}

Task<> World::Unload(std::string name) {
  for (auto& scene : scenes)
    if (scene.name == name && scene.root->Alive()) {
      scene.root->Destroy();
      break;
    }
  co_await NextFrame();
}

const std::string& World::ActiveScene() const { return scenes.back().name; }
bool World::IsLoaded(const std::string& name) const {
  return std::any_of(scenes.begin(), scenes.end(), [&](auto& s) { return s.name == name && s.root->Alive(); });
}
bool World::ChangesScene() const {
  constexpr int kFramesToSettle = 3;  // whoever waited for it goes on, and unloads the one before
  return !requests.empty() || TheClock().Frame() - lastArrival < kFramesToSettle;
}
void World::Keep(Object& object) { keeping.push_back(object); }

Object& World::Add(std::string name) { return scenes.back().root->AddChild(std::move(name)); }
Object& World::Add(std::unique_ptr<Object> tree) { return scenes.back().root->AddChild(std::move(tree)); }

std::vector<Object*> World::Roots() const {
  std::vector<Object*> roots;
  for (auto& child : scenes.back().root->Children())
    if (child->Alive()) roots.push_back(child.get());
  return roots;
}
std::vector<Object*> World::AllRoots() const {
  std::vector<Object*> roots{kept.get()};
  for (auto& scene : scenes)
    if (scene.root->Alive()) roots.push_back(scene.root.get());
  return roots;
}
Object* World::Find(std::string_view path) const {
  for (auto* root : AllRoots())
    if (auto* found = root->Find(path)) return found;
  return nullptr;
}

template <class F>
void World::TellAll(F tell) {
  for (auto* root : AllRoots())
    for (auto* component : root->GetAllInChildren<Component>())
      if (component->live && component->Alive()) Guarded("application state", [&] { tell(*component); });
}
void World::SendPause(bool toBackground) {
  if (std::exchange(background, toBackground) == toBackground) return;
  TellAll([&](Component& c) { c.Paused(toBackground); });
  if (toBackground) TheInput().Lose();
  paused.Raise(toBackground);
}
void World::SendQuit() {
  TellAll([](Component& c) { c.Quitting(); });
  quitting.Raise();
}
}
