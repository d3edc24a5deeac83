#pragma once
#include "base/event.hpp"
#include "engine/fields.hpp"

namespace engine {
struct Animation;
struct Clip;
struct MachineState;

// Plays the states and clips written in a template. Activating its object starts it from the first state.
class Machine : public Component {
 public:
  Machine();
  ~Machine() override;
  bool realTime = false;  // not slowed or hurried with the game
  float speed = 1;
  FIELDS(Component, realTime, speed)

  void Set(std::string_view trigger);  // stays set until a state uses it
  void Set(std::string_view name, bool value);
  void Reset(std::string_view trigger);
  void Play(std::string_view state, float phase = 0);  // at once; phase 0 to 1 within its clip
  void Use(const std::string& view);                   // the states of another template, from their first one

  const std::string& State() const;
  float Phase() const;  // 0 at the start of the state, 1 after one play, growing on
  bool Has(std::string_view state) const;
  Event<const std::string&> entered, left;

  void Step(float seconds);

 protected:
  void Enabled() override;
  void Disabled() override;

 private:
  friend class Builder;
  struct Parameter {
    std::string name;
    bool value = false;
  };
  Parameter* Find(std::string_view name);
  struct Change {
    int to = -1;
    float rest = 0;  // time that is left for the next state
  };
  Change Next();
  void Enter(int state, float time, bool posed = false);
  void Pose();
  bool RunCalls();
  void Bind(std::shared_ptr<const Animation> from);

  std::shared_ptr<const Animation> animation;
  std::unique_ptr<MachineState> now;
  std::vector<Parameter> parameters;
  std::vector<std::vector<Ref<class StateBehaviour>>> behaviours;  // by state
  int current = -1;
  long visit = 0;
  float time = 0;
};

// Attached to a state in a template: `Closing plays close does DialogDismissed field=value`. A component of the
// machine's object, so it reaches the screen with Owner().GetInParents<T>().
class StateBehaviour : public Component {
 public:
  virtual void Entered(Machine&) {}
  virtual void Updated(Machine&) {}  // every frame; see Phase()
  virtual void Left(Machine&) {}
  virtual bool EndsScreen() const { return false; }  // true: whoever waits for the screen hangs on this one
};
}
