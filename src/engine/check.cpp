#include "engine/check.hpp"

#include "engine/builder.hpp"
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

static bool HasEnd(Object& object, std::vector<Trigger*>& triggers) {
  bool ends = false;
  for (auto& component : object.Components()) {
    FieldList list(component.get());
    component->ListFields(list);
    for (auto& field : list.all) {
      ends |= field.ends;
      if (field.kind == Field::Signal) triggers.push_back(static_cast<Trigger*>(field.at));
    }
  }
  return ends;
}

// A screen that has an end must reach it, at normal and at tenfold speed.
static void PlayToEnd(const Blueprint& from) {
  for (const double scale : {1., 10.}) {
    Object& object = TheWorld().Add(Builder().Run(from));
    Ref<Object> alive(object);
    std::vector<Trigger*> triggers;
    const bool ends = HasEnd(object, triggers);
    TheClock().SetScale(scale);
    for (int i = 0; i < 400 && ends && alive; ++i) {
      if (i == 30)
        for (auto* trigger : triggers) trigger->Set();
      TheWorld().Step(.05);
    }
    TheClock().SetScale(1);
    if (ends && alive)
      Report(from.where, from.name, fmt::format("still there 20 s after it was told to end, at time scale {}", scale));
    if (alive) object.Destroy();
    TheWorld().Step(0);
  }
}

std::vector<std::string> CheckViews(const std::string& only) {
  Findings findings;
  for (auto& name : ViewNames()) {
    if (!only.empty() && name != only) continue;
    const size_t before = findings.all.size();
    try {
      const Blueprint& blueprint = Load(name);
      if (blueprint.part) continue;  // checked in every view that includes it
      Builder().Run(blueprint);
      if (findings.all.size() == before) PlayToEnd(blueprint);
    } catch (const std::exception& error) {
      findings.all.push_back(fmt::format("{}: {}", name, error.what()));
    }
  }
  return findings.all;
}
}
