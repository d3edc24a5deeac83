#pragma once
#include "engine/ease.hpp"
#include "engine/lines.hpp"

// States and clips as they stand in a template.
namespace engine {
struct Clip {
  struct Key {
    float at = -1, number = 0;
    std::string text;
  };
  struct Track {
    std::string target, property;
    Ease ease = Ease::Linear;
    std::vector<Key> keys;
    Where where;
  };
  struct Call {
    float at = 0;
    std::string target, operation;
    Where where;
  };
  std::string name;
  float length = 0;
  std::vector<Track> tracks;
  std::vector<Call> calls;
  Where where;
};

struct Condition {
  enum Kind { Trigger, True, False, Ended } kind;
  std::string name;
};
struct Transition {
  std::vector<Condition> conditions;  // all of them
  std::string to;
};
struct StateText {
  std::string name, clip;
  float seconds = -1;
  bool loops = false;
  std::vector<Transition> transitions;
  struct Does {
    std::string type;
    std::vector<Word> fields;
  };
  std::vector<Does> does;
  Where where;
};

struct Animation {
  std::vector<Clip> clips;
  std::vector<StateText> states;
  std::vector<Transition> always;  // from any state
  int FindState(std::string_view name) const;
  const Clip* FindClip(std::string_view name) const;
  float Length(const StateText& state) const;  // below 0: it has no end
};
void ReadStates(Animation& into, const Line& block);
void ReadClip(Animation& into, const Line& block);
}
