#include "engine/animation.hpp"

#include "engine/fields.hpp"

namespace engine {
int Animation::FindState(std::string_view name) const {
  for (size_t i = 0; i < states.size(); ++i)
    if (states[i].name == name) return int(i);
  return -1;
}
const Clip* Animation::FindClip(std::string_view name) const {
  for (auto& clip : clips)
    if (clip.name == name) return &clip;
  return nullptr;
}
float Animation::Length(const StateText& state) const {
  if (state.seconds >= 0) return state.seconds;
  if (auto* clip = FindClip(state.clip)) return clip->length;
  return 0;
}

static float NumberAt(const Where& where, const std::string& object, const std::string& text) {
  float x = 0;
  if (auto wrong = Read(text, x); !wrong.empty()) Report(where, object, wrong);
  return x;
}

// Goes through the words of one line.
class WordReader {
 public:
  WordReader(const Line& line, size_t from) : line(line), at(from) {}
  bool More() const { return at < line.words.size(); }
  const Word& Next() { return line.words[at++]; }
  const Word* NextField() { return More() && !line.words[at].key.empty() ? &line.words[at++] : nullptr; }
  std::string After(const std::string& word) {
    if (More()) return Next().value;
    Report(line.where, line.words[0].value, fmt::format("'{}' needs a word after it", word));
    return {};
  }

 private:
  const Line& line;
  size_t at;
};

// on TRIGGER, when BOOLEAN, unless BOOLEAN, then; any number of them before the name of the next state.
static bool ReadCondition(const std::string& word, WordReader& words, std::vector<Condition>& into) {
  if (word == "then")
    into.push_back({Condition::Ended, {}});
  else if (word == "on")
    into.push_back({Condition::Trigger, words.After(word)});
  else if (word == "when")
    into.push_back({Condition::True, words.After(word)});
  else if (word == "unless")
    into.push_back({Condition::False, words.After(word)});
  else
    return false;
  return true;
}

static StateText ReadState(const Line& line) {
  StateText state{.name = line.words[0].value, .where = line.where};
  std::vector<Condition> conditions;
  for (WordReader words(line, 1); words.More();) {
    const std::string word = words.Next().value;
    if (ReadCondition(word, words, conditions)) continue;
    if (!conditions.empty())
      state.transitions.push_back({std::exchange(conditions, {}), word});
    else if (word == "plays")
      state.clip = words.After(word);
    else if (word == "for")
      state.seconds = NumberAt(line.where, state.name, words.After(word));
    else if (word == "loops")
      state.loops = true;
    else if (word == "does") {
      state.does.push_back({words.After(word), {}});
      while (auto* field = words.NextField()) state.does.back().fields.push_back(*field);
    } else {
      const std::vector<std::string> known{"plays", "for", "loops", "does", "then", "on", "when", "unless"};
      Report(line.where, state.name, fmt::format("'{}' in a state{}", word, Suggest(word, known)));
    }
  }
  if (!conditions.empty()) Report(line.where, state.name, "the conditions lead to no state");
  return state;
}

void ReadStates(Animation& into, const Line& block) {
  for (auto& line : block.below) {
    auto state = ReadState(line);
    if (state.name == "always") {
      into.always.insert(into.always.end(), state.transitions.begin(), state.transitions.end());
      continue;
    }
    const int old = into.FindState(state.name);
    if (old < 0)
      into.states.push_back(std::move(state));
    else
      into.states[size_t(old)] = std::move(state);
  }
}

// call Closed at end | call Points.Count at .2
static void ReadCall(Clip& clip, const Line& line) {
  const auto& words = line.words;
  if (words.size() != 4 || words[2].value != "at")
    return Report(line.where, clip.name, "write: call Operation at 0.2, or at end");
  const bool end = words[3].value == "end";
  Clip::Call call{end ? clip.length : NumberAt(line.where, clip.name, words[3].value), ".", words[1].value, line.where};
  if (const auto dot = call.operation.rfind('.'); dot != call.operation.npos) {
    call.target = call.operation.substr(0, dot);
    call.operation.erase(0, dot + 1);
  }
  if (call.at > clip.length)
    Report(line.where, clip.name,
           fmt::format("the call comes at {}, after the clip's end at {}", call.at, clip.length));
  clip.calls.push_back(std::move(call));
}

// Frame scale .9 > 1@.2 > 1  back
static void ReadTrack(Clip& clip, const Line& line) {
  const auto& words = line.words;
  if (words.size() < 3) return Report(line.where, clip.name, "write: Child property 0 > 1");
  Clip::Track track{.target = words[0].value, .property = words[1].value, .where = line.where};
  size_t i = 2;
  for (bool more = true; more && i < words.size();) {
    const std::string& value = words[i].value;
    const auto at = value.rfind('@');
    const float when = at == value.npos ? -1 : NumberAt(line.where, clip.name, value.substr(at + 1));
    track.keys.push_back({when, 0, value.substr(0, at)});
    Read(track.keys.back().text, track.keys.back().number);  // the check knows whether it should be one
    more = ++i < words.size() && words[i].value == ">";
    if (more && ++i == words.size()) Report(line.where, clip.name, "a value is missing after >");
  }
  if (i < words.size())
    if (auto wrong = Read(words[i].value, track.ease); !wrong.empty()) Report(line.where, clip.name, wrong);
  for (size_t k = 0; k < track.keys.size(); ++k)
    if (track.keys[k].at < 0)
      track.keys[k].at = clip.length * float(k) / float(std::max<size_t>(1, track.keys.size() - 1));
  clip.tracks.push_back(std::move(track));
}

void ReadClip(Animation& into, const Line& block) {
  if (block.words.size() != 3) return Report(block.where, "clip", "a clip needs a name and a length");
  Clip clip{.name = block.words[1].value, .where = block.where};
  clip.length = NumberAt(block.where, clip.name, block.words[2].value);
  for (auto& line : block.below) line.words[0].value == "call" ? ReadCall(clip, line) : ReadTrack(clip, line);
  std::stable_sort(clip.calls.begin(), clip.calls.end(), [](auto& a, auto& b) { return a.at < b.at; });
  std::erase_if(into.clips, [&](auto& old) { return old.name == clip.name; });
  into.clips.push_back(std::move(clip));
}
}
