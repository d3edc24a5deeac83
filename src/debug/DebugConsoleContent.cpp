#include "debug/DebugConsoleContent.hpp"

#include "base/unicode.hpp"
#include "debug/LogText.hpp"
#include "engine/painter.hpp"

namespace cribbage {
REGISTER(DebugConsoleContent)

void DebugConsoleContent::FirstFrame() {
  consoleText = Owner().Get<Label>();
  entries = DebugListener::onNewLogEntry.Subscribe([this] { HandleNewEntry(); });
  DebugListener::CleanErrorCount();
}

// Whoever reads the end goes on reading the end.
void DebugConsoleContent::Frame() {
  auto* sheet = newest ? nullptr : Owner().GetInParents<Scroll>();
  if (!std::exchange(changed, false)) {
    if (sheet && std::exchange(readsOn, false)) sheet->SetPart({0, 1});
    return;
  }
  readsOn = sheet && (sheet->Room().y <= 0 || sheet->Part().y > .98f);
  consoleText->text = newest ? Newest() : Whole();
}

std::string DebugConsoleContent::Whole() const {
  std::string all;
  for (auto& statement : DebugListener::Statements())
    if (!filter || filter(statement)) all += statement.text + '\n';
  return all.empty() ? "EMPTY" : WithBreaks(all);
}

std::string DebugConsoleContent::Newest() const {
  const auto& all = DebugListener::Statements();
  const std::string sample(50, '0');  // all letters are as wide as this one
  const auto letters = size_t(Owner().Size().x / engine::MeasureText(sample, consoleText->Style()).x * 50);
  std::string lines;
  for (size_t i = all.size() - std::min(all.size(), size_t(newest)); i < all.size(); ++i) {
    const auto text = std::string_view(all[i].text);
    const auto tag = text.find('>') + 1;
    std::string line(text.substr(tag, text.size() - tag - std::strlen("</color>")));
    std::ranges::replace(line, '\n', ' ');
    lines += fmt::format("{}{}</>\n", text.substr(0, tag), CutToUtf16(line, letters));
  }
  return lines;
}
}
