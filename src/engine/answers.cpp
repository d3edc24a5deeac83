#include "engine/answers.hpp"

#include "base/log.hpp"
#include "engine/awaited.hpp"
#include "engine/layoutcheck.hpp"
#include "engine/machine.hpp"
#include "engine/origins.hpp"
#include "engine/textfield.hpp"
#include "engine/world.hpp"

namespace engine {
static void Let(double seconds, const std::function<bool()>& over) {
  for (double t = 0; t < seconds && !over(); t += .05) TheWorld().Step(.05);
}

class Answers {
 public:
  explicit Answers(std::string view) : view(std::move(view)) {}
  std::string Run() {
    Show();
    if (!root) return {};
    if (MeantToEnd() || HasListener()) CheckHeard();
    if (Shuts() && !Top().GetInParents<Awaited>() && !Closes())
      Add(Top(), fmt::format("nothing closes it: neither the back key nor {}", fmt::join(tried, ", ")));
    return lines;
  }

 private:
  void Add(const Object& object, const std::string& what) { lines += Origins::Finding(object, what) + "\n"; }
  // The view itself stands in a scene that was made for it.
  const Object& Top() const {
    const Object& scene = *root->Children().front();
    return scene.Children().empty() ? scene : *scene.Children().front();
  }
  void Show() {
    if (root) root->Destroy();
    Origins::Keep();
    root = &ShowSample(view);
    Let(2.4, [&] { return !root; });
  }
  // Whether it keeps all fingers from what lies below.
  bool Shuts() const {
    if (!root) return false;
    const Vec size = TheScreen().Size();
    const auto takes = [&](Vec point) {
      const Object* under = TheScreen().Under(point);
      return under && under->IsWithin(*root);
    };
    return takes({3, 3}) && takes({size.x - 3, size.y - 3}) && takes({3, size.y - 3});
  }
  std::vector<Ref<Tap>> Taps() const {
    std::vector<Ref<Tap>> taps;
    if (root)
      for (auto* tap : root->GetAllInChildren<Tap>())
        if (tap->ActiveAndEnabled()) taps.emplace_back(*tap);
    return taps;
  }

  // Whoever uses a view wires what it is itself.
  void CheckHeard() {
    for (auto& tap : Taps()) {
      const Object& object = tap->Owner();
      const bool answersItself = dynamic_cast<Toggle*>(tap.Get()) || dynamic_cast<DropDown*>(tap.Get());
      if (!tap->clicked && !answersItself && &object != &Top() && !object.GetInParents<Awaited>())
        Add(object, "nobody listens to this button");
    }
  }

  // Leafs through it as an impatient player would: the back key, then each button that is there by now; else each
  // button alone.
  bool Closes() {
    std::set<const Tap*> pressed;
    for (int idle = 0; idle < 2; ++idle) {
      TheInput().Back();
      if (Closed()) return true;
      for (auto& tap : Taps()) {
        if (!tap || !tap->ActiveAndEnabled() || !pressed.insert(tap.Get()).second) continue;
        idle = -1;
        tried.push_back(tap->Owner().name);
        if (Press(*tap)) return true;
      }
    }
    if (tried.empty() && !MeantToEnd()) return true;
    for (size_t i = 0;; ++i) {
      Show();
      const auto taps = Taps();
      if (i >= taps.size()) return !root;
      if (Press(*taps[i])) return true;
    }
  }
  bool Press(Tap& tap) {
    const Vec at = tap.Owner().Bounds().Center();
    TheInput().Press(at);
    Let(.1, [] { return TheWorld().isOver; });
    TheInput().Release(at);
    return Closed();
  }
  bool Closed() {
    const auto over = [&] { return !Shuts() || TheWorld().isOver; };
    Let(3, over);
    return over();
  }
  // Covers that only code takes away have no end of their own.
  bool MeantToEnd() const {
    const auto all = root->GetAllInChildren<StateBehaviour>(true);
    return std::any_of(all.begin(), all.end(), [](auto* behaviour) { return behaviour->EndsScreen(); });
  }

  // Without a class that knows its buttons a view is a picture, or a piece of a screen that listens.
  bool HasListener() const {
    for (auto* component : root->GetAllInChildren<Component>(true)) {
      FieldList fields(component);
      component->ListFields(fields);
      for (auto& field : fields.all)
        if (field.kind == Field::Child && (*field.type == typeid(Tap) || *field.type == typeid(Button))) return true;
    }
    return false;
  }

  std::string view, lines;
  Ref<Object> root;
  std::vector<std::string> tried;
};

std::string CheckAnswers(const std::string& view) { return Answers(view).Run(); }
}
