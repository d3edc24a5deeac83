#include "engine/textfield.hpp"

#include "base/unicode.hpp"
#include "engine/groups.hpp"
#include "engine/painter.hpp"
#include "engine/scroll.hpp"
#include "engine/template.hpp"

namespace engine {
REGISTER(TextField)
REGISTER(DropDown)

static size_t LetterStart(const std::string& text, size_t at) {  // of the letter before `at`
  while (at > 0 && (uint8_t(text[--at]) & 0xc0) == 0x80) {
  }
  return at;
}
static size_t LetterEnd(const std::string& text, size_t at) {
  if (at < text.size()) ++at;
  while (at < text.size() && (uint8_t(text[at]) & 0xc0) == 0x80) ++at;
  return at;
}
// The user's text is shown as it is: no tags.
static std::string AsShown(const std::string& text, bool hidden) {
  if (hidden) return ToUtf8(std::u32string(ToCharacters(text).size(), U'\u2022'));
  std::string plain;
  for (char c : text) plain += c == '<' ? std::string("\xe2\x80\xb9") : std::string(1, c);
  return plain;
}

void TextField::Created() {
  if (text.empty()) text = shown->text;
  caret = text.size();
  Put(text, caret);
}
void TextField::Disabled() {
  if (TheInput().HasFocus(*this)) TheInput().DropFocus();
}
void TextField::SetText(const std::string& to) { Put(to, to.size()); }
void TextField::Put(std::string to, size_t at) {
  const bool differs = to != text;
  text = std::move(to);
  caret = std::min(at, text.size());
  if (shown) shown->text = AsShown(text, hidden);
  if (hint) hint->Owner().SetActive(text.empty());
  if (differs) changed(std::string(text));
}

bool TextField::Pointer(const PointerEvent& event) {
  if (event.kind == PointerEvent::Click && interactable && Interactable(Owner())) Focus();
  return event.kind == PointerEvent::Down;
}

void TextField::Type(const std::string& typed) {
  for (char32_t letter : ToCharacters(typed)) {
    if (letter < U' ' || (limit > 0 && int(ToCharacters(text).size()) >= limit)) continue;
    if (validate) letter = validate(text, caret, letter);
    if (!letter) continue;
    const std::string put = ToUtf8(std::u32string(1, letter));
    Put(text.substr(0, caret) + put + text.substr(caret), caret + put.size());
  }
}

void TextField::Press(Key key) {
  const size_t before = LetterStart(text, caret), after = LetterEnd(text, caret);
  switch (key) {
    case Key::Backspace: return Put(text.substr(0, before) + text.substr(caret), before);
    case Key::Delete: return Put(text.substr(0, caret) + text.substr(after), caret);
    case Key::Left: caret = before; break;
    case Key::Right: caret = after; break;
    case Key::Home: caret = 0; break;
    case Key::End: caret = text.size(); break;
    case Key::Tab: break;
    case Key::Enter:
      TheInput().DropFocus();
      submitted(std::string(text));
      break;
  }
}

void TextField::Draw(Painter& painter, Vec) {
  if (!TheInput().HasFocus(*this) || !shown) return;
  const Box box = shown->Owner().Rect();
  const float width = MeasureText(shown->text, shown->Style()).x;
  const float before = MeasureText(AsShown(text.substr(0, caret), hidden), shown->Style()).x;
  const float room = box.w - width;
  const float start = shown->align == Align::Left ? 0 : shown->align == Align::Center ? room / 2 : room;
  const float high = shown->Style().size * 1.1f, x = box.x + start + before, y = box.y + (box.h - high) / 2;
  const Color color = shown->color.a ? shown->color : shown->Style().color;
  const Vertex corners[] = {
      {{x, y}, color, {}}, {{x + 3, y}, color, {}}, {{x + 3, y + high}, color, {}}, {{x, y + high}, color, {}}};
  const int triangles[] = {0, 1, 2, 0, 2, 3};
  painter.Mesh(corners, triangles);
}

void DropDown::Created() {
  list->SetActive(false);
  SetOptions(options, chosen);
}
void DropDown::SetOptions(std::vector<std::string> to, int nowChosen) {
  options = std::move(to);
  chosen = nowChosen;
  label->text = size_t(chosen) < options.size() ? options[size_t(chosen)] : "";
}
void DropDown::Choose(int index) {
  if (size_t(index) >= options.size()) throw std::out_of_range("no such option");
  Close();
  label->text = options[size_t(index)];
  if (std::exchange(chosen, index) != index) changed(index);
}
// One that scrolls is as high as its rows and the screen allow, and moves up where it would leave it.
static void FitOnScreen(Object& list, const Object& rows) {
  constexpr float kEdge = 8, kGap = 4;
  const auto* group = rows.Get<LayoutGroup>();
  const float screen = TheScreen().Size().y, below = list.Parent()->Bounds().y + list.Parent()->Size().y + kGap;
  const float height = std::min(group ? group->ContentSize(list.Size()).y : rows.Size().y, screen - 2 * kEdge);
  list.place.size.y = height;
  list.place.pos.y = list.Parent()->Size().y + kGap - std::max(0.f, below + height - screen + kEdge);
}
void DropDown::Open() {
  if (list->ActiveSelf()) return;
  auto* scroll = list->Get<Scroll>();
  Object& rows = scroll ? *scroll->content : *list;
  for (auto& child : rows.Children()) child->Destroy();
  for (size_t i = 0; i < options.size(); ++i) {
    auto& row = Make<Button>(item.name, rows);
    row.SetText(options[i]);
    row.clicked = [this, i] { Choose(int(i)); };
  }
  list->SetActive(true);
  if (scroll) FitOnScreen(*list, rows);
  elsewhere = TheInput().any.Subscribe([this](const PointerEvent& event) {
    if (event.kind != PointerEvent::Down) return;
    const Object* under = TheScreen().Under(event.at);
    if (!under || !under->IsWithin(Owner())) Close();
  });
}
void DropDown::Close() {
  list->SetActive(false);
  elsewhere.Drop();
}
bool DropDown::Pointer(const PointerEvent& event) {
  if (event.kind == PointerEvent::Click && Answers()) list->ActiveSelf() ? Close() : Open();
  return Tap::Pointer(event);
}
}
