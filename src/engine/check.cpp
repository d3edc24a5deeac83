#include "engine/check.hpp"

#include "base/log.hpp"
#include "engine/answers.hpp"
#include "engine/builder.hpp"
#include "engine/childrun.hpp"
#include "engine/property.hpp"
#include "engine/world.hpp"

namespace engine {
// Everything that the states and clips of one object name must be there.
class MachineCheck {
 public:
  MachineCheck(Object& object, const Animation& animation) : object(object), animation(animation) {}
  void Run(const Where& where) {
    for (auto& state : animation.states) CheckState(state);
    for (auto& clip : animation.clips) CheckClip(clip);
    for (auto& transition : animation.always) CheckTransition(transition, animation.states[0]);
    CheckEnd(where);
  }
  // The first step on the shortest way from a state to one that ends the screen; null: it is there.
  const Transition* WayOut(int state) {
    std::map<int, const Transition*> first{{state, nullptr}};
    for (std::deque<int> todo{state}; !todo.empty(); todo.pop_front()) {
      const int at = todo.front();
      if (at < 0) continue;
      if (Ends(animation.states[size_t(at)])) return first[at];
      for (auto* transitions : {&animation.states[size_t(at)].transitions, &animation.always})
        for (auto& t : *transitions)
          if (const int to = animation.FindState(t.to); !first.contains(to)) {
            first[to] = first[at] ? first[at] : &t;
            todo.push_back(to);
          }
    }
    return nullptr;
  }

 private:
  void Wrong(const Where& where, const std::string& text) { Report(where, object.Path(), text); }

  void CheckTransition(const Transition& transition, const StateText& from) {
    if (animation.FindState(transition.to) >= 0) return;
    std::vector<std::string> known;
    for (auto& state : animation.states) known.push_back(state.name);
    Wrong(from.where,
          fmt::format("'{}' leads to no state '{}'{}", from.name, transition.to, Suggest(transition.to, known)));
  }
  void CheckState(const StateText& state) {
    for (auto& transition : state.transitions) CheckTransition(transition, state);
    if (state.clip.empty() || animation.FindClip(state.clip)) return;
    std::vector<std::string> known;
    for (auto& clip : animation.clips) known.push_back(clip.name);
    Wrong(state.where, fmt::format("'{}' plays no clip '{}'{}", state.name, state.clip, Suggest(state.clip, known)));
  }

  void CheckClip(const Clip& clip) {
    for (auto& track : clip.tracks) {
      Object* target = FindTarget(object, track.target);
      if (!target) {
        Wrong(track.where, fmt::format("clip '{}' finds no child '{}'{}", clip.name, track.target,
                                       SuggestChild(object, track.target)));
        continue;
      }
      const auto property = FindProperty(*target, track.property);
      const auto wrong = property ? property->Check(track)
                                  : "is nothing that a clip can move" + Suggest(track.property, PropertyNames(*target));
      if (!wrong.empty()) Wrong(track.where, fmt::format("'{}' of '{}': {}", track.property, track.target, wrong));
    }
    for (auto& call : clip.calls)
      if (Object* target = FindTarget(object, call.target); !target)
        Wrong(call.where, fmt::format("clip '{}' finds no child '{}'{}", clip.name, call.target,
                                      SuggestChild(object, call.target)));
      else if (!FindField(*target, call.operation, Field::Operation).owner)
        Wrong(call.where, fmt::format("no operation '{}' in '{}'", call.operation, target->name));
  }

  bool Ends(const StateText& state) {
    if (auto* clip = animation.FindClip(state.clip))
      for (auto& call : clip->calls)
        if (Object* target = FindTarget(object, call.target))
          if (FindField(*target, call.operation, Field::Operation).field.ends) return true;
    for (auto& does : state.does)
      if (auto type = ComponentTypes().find(does.type); type != ComponentTypes().end())
        if (auto made = type->second(); auto* behaviour = dynamic_cast<StateBehaviour*>(made.get()))
          if (behaviour->EndsScreen()) return true;
    return false;
  }
  std::set<int> ReachedFrom(int state) {
    std::set<int> seen;
    for (std::vector<int> todo{state}; !todo.empty();) {
      const int at = todo.back();
      todo.pop_back();
      if (at < 0 || !seen.insert(at).second) continue;
      for (auto& t : animation.states[size_t(at)].transitions) todo.push_back(animation.FindState(t.to));
      for (auto& t : animation.always) todo.push_back(animation.FindState(t.to));
    }
    return seen;
  }
  std::string EndingOperation() {
    for (auto& component : object.Components()) {
      FieldList list(component.get());
      component->ListFields(list);
      for (auto& field : list.all)
        if (field.ends) return std::string(field.name);
    }
    return {};
  }
  void CheckEnd(const Where&) {
    const auto ending = EndingOperation();
    for (size_t i = 0; i < animation.states.size() && !ending.empty(); ++i) {
      const auto reached = ReachedFrom(int(i));
      if (std::any_of(reached.begin(), reached.end(), [&](int s) { return Ends(animation.states[size_t(s)]); }))
        continue;
      const auto& state = animation.states[i];
      Wrong(state.where,
            fmt::format("from '{}' nothing ever calls {}: whoever waits would wait for ever", state.name, ending));
    }
  }

  Object& object;
  const Animation& animation;
};

void CheckMachine(Object& object, const Blueprint& from) { MachineCheck(object, *from.animation).Run(from.where); }

static bool HasEnd(Object& object) {
  for (auto& component : object.Components()) {
    FieldList list(component.get());
    component->ListFields(list);
    for (auto& field : list.all)
      if (field.ends) return true;
  }
  return false;
}

// Fulfils what the next state on the way out asks for.
static void Push(Object& object, const Animation& animation) {
  auto* machine = object.Get<Machine>();
  const auto* step = machine ? MachineCheck(object, animation).WayOut(animation.FindState(machine->State())) : nullptr;
  for (size_t i = 0; step && i < step->conditions.size(); ++i)
    if (auto& c = step->conditions[i]; c.kind != Condition::Ended) machine->Set(c.name, c.kind != Condition::False);
}

// A screen that has an end must reach it, at normal and at tenfold speed.
static void PlayToEnd(const Blueprint& from) {
  const auto before = Log::SetListener(
      [&](LogKind, const std::string& line) { Report(from.where, from.name, "while it was played: " + line); },
      LogKind::Error);
  for (const double scale : {1., 10.}) {
    auto built = Builder().Run(from);
    if (!HasEnd(*built)) return;
    Object& object = TheWorld().Add(std::move(built));
    Ref<Object> alive(object);
    for (auto* component : object.GetAllInChildren<Component>()) component->Sample();
    TheClock().SetScale(scale);
    for (int i = 0; i < 400 && alive; ++i) {
      if (i % 20 == 19) Push(object, *from.animation);
      TheWorld().Step(.05);
    }
    TheClock().SetScale(1);
    if (alive) {
      const std::string state = object.Get<Machine>() ? object.Get<Machine>()->State() : "";
      Report(from.where, from.name,
             fmt::format("still in '{}' 20 s after it was told to end, at time scale {}", state, scale));
    }
    if (alive) object.Destroy();
    TheWorld().Step(0);
  }
  Log::SetListener(before);
}

std::vector<std::string> CheckedViews(const std::string& only) {
  if (!only.empty() && Load(only).part)
    throw std::invalid_argument(only + " is a part of views: it is checked in each of them");
  if (!only.empty()) return {only};
  std::vector<std::string> names;
  for (auto& name : ViewNames())
    if (!Load(name).part) names.push_back(name);
  return names;
}

static bool Has(const Blueprint& b, const std::set<std::string>& types) {
  return std::any_of(b.components.begin(), b.components.end(), [&](auto& type) { return types.contains(type.name); });
}
// A piece of a screen draws on the canvas that it will stand in.
static bool NeedsCanvas(const Blueprint& b) {
  return !Has(b, {"Canvas"}) &&
         (Has(b, {"Label", "Panel", "Picture"}) || std::any_of(b.children.begin(), b.children.end(), NeedsCanvas));
}

// Inside another canvas a layer means nothing, unless it overrides: it would lie below what it should cover.
static void CheckCanvases(const Blueprint& b, const std::string& around) {
  const auto given = [&](std::string_view name) -> const Blueprint::Value* {
    const auto value = std::find_if(b.values.rbegin(), b.values.rend(), [&](auto& v) { return v.name == name; });
    return value == b.values.rend() ? nullptr : &*value;
  };
  const bool isCanvas = Has(b, {"Canvas"});
  const auto *overrides = given("overrides"), *layer = given("layer");
  if (isCanvas && !around.empty() && layer && layer->text != around && !(overrides && overrides->text == "yes"))
    Report(b.where, b.name, "its layer has no effect inside another canvas: add overrides=yes");
  const std::string own = isCanvas ? (layer ? layer->text : "0") : around;
  for (auto& child : b.children) CheckCanvases(child, around.empty() ? own : around);
}

static std::string CheckView(const std::string& name) {
  Log::SetListener([](auto...) {}, LogKind::Error);  // only findings are told
  Findings findings;
  const Blueprint& blueprint = Load(name);
  Builder().Run(blueprint);
  CheckCanvases(blueprint, !blueprint.scene && NeedsCanvas(blueprint) ? "somebody else's" : "");
  if (findings.all.empty() && !blueprint.scene) {  // a scene starts the game
    PlayToEnd(blueprint);
    return fmt::format("{}\n", fmt::join(findings.all, "\n")) + CheckAnswers(name);
  }
  return fmt::format("{}\n", fmt::join(findings.all, "\n"));
}

std::vector<std::string> CheckViews(const std::string& only) {
  Findings reading;
  const auto names = CheckedViews(only);
  std::vector<std::string> faults = ViewsOfOneName();
  faults.insert(faults.end(), reading.all.begin(), reading.all.end());
  InProcesses(
      names, [&](size_t i) { return CheckView(names[i]); },
      [&](size_t, const std::string& line) {
        if (std::find(faults.begin(), faults.end(), line) == faults.end()) faults.push_back(line);
      });
  return faults;
}
}
