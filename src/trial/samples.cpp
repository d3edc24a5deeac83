#include "trial/samples.hpp"

namespace trial {
REGISTER(SampleDialog)
REGISTER(SampleRow)
REGISTER(SampleBoard)
REGISTER(SampleWidgets)
REGISTER(SampleNotice)

void SampleDialog::Created() {
  yes->clicked = [this] { Finish(true); };
  no->clicked = [this] { Finish(false); };
}
void SampleDialog::Show(const Options& options) {
  title->text = options.title;
  message->text = options.message;
  yes->SetText(options.yes);
  no->SetText(options.no);
}

void SampleRow::Show(const Standing& standing, int index) {
  place->text = std::to_string(index + 1);
  name->text = standing.name;
  score->text = fmt::format("{},{:03}", standing.score / 1000, standing.score % 1000);
  portrait->art.name = standing.portrait;
  Owner().Get<Panel>()->surface = standing.me ? mine : others;
}

void SampleBoard::Sample() {
  const char* names[] = {"Marguerite", "Old Tom", "Ines", "Captain Pegg", "Beatrix", "Nils", "Aunt Dora", "Felix"};
  const char* faces[] = {"fox", "owl", "bear"};
  Options all;
  for (int i = 0; i < 1000; ++i) all.push_back({names[i * 5 % 8], faces[i % 3], 48200 - i * 37 - i % 7 * 5, i == 3});
  Show(std::move(all));
}

void SampleNotice::Created() {
  Owner().Get<Tap>()->clicked = [this] { dismiss.Set(); };
}
void SampleNotice::Show(int score, const std::string& why) {
  total = score;
  points->text = "+0";
  reason->text = why;
}
Routine SampleNotice::Count() {
  for (int i = 0; i <= total; ++i) {
    points->text = fmt::format("+{}", i);
    co_await Seconds(.03);
  }
}
}
