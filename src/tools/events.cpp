#include <algorithm>
#include <iostream>
#include <regex>

#include "cloud/sdk/AnalyticsEventQueue.hpp"
#include "cloud/sdk/StorageManager.hpp"
#include "engine/files.hpp"
#include "engine/sqlite.hpp"
#include "services/analytics/event_journal.hpp"
#include "tools/command.hpp"

// What players did, as the game reported it and as each service was told.
namespace tools {
using base::Json;
using Entries = std::vector<services::JournalEntry>;

static void AddMakersEvent(Entries& entries, const std::string& text) {
  cribbage::AnalyticsEvent event;
  if (!base::FromText(text, event).empty()) return;
  services::JournalEntry entry;
  engine::FromIso(event.eventDate, entry.time);
  entry.service = "Corvane", entry.name = event.eventName, entry.parameters = event.eventData;
  entries.push_back(std::move(entry));
}
// The maker's cloud has some; others still wait in files for their way there.
static void AddMakersEvents(Entries& entries) {
  if (const auto file = engine::DataFolder() / "cloud.db"; std::filesystem::exists(file)) {
    engine::Database cloud(file);
    auto rows = cloud.Prepare("SELECT event FROM events ORDER BY rowid");
    while (rows.Step()) AddMakersEvent(entries, rows.Text(0));
  }
  using Storage = cribbage::ZentoCloudSDK::StorageManager;
  constexpr auto folder = cribbage::AnalyticsEventQueue::QueueStoragePath;
  for (auto& file : Storage::ListFiles(folder))
    if (const auto waiting = Storage::ReadJson<std::vector<std::string>>(folder, file))
      for (auto& event : *waiting) AddMakersEvent(entries, event);
}

static Json LineOf(const services::JournalEntry& entry) {
  Json line = {{"time", engine::ToIso(entry.time)}, {"service", entry.service}, {"name", entry.name}};
  if (entry.value) line["value"] = *entry.value;
  if (!entry.parameters.is_null()) line["parameters"] = entry.parameters;
  if (!entry.method.empty()) line["method"] = entry.method;
  return line;
}

// The methods that report, from the headers that list them.
static std::vector<std::string> ReportingMethods() {
  static const std::regex method(R"(\n  static [\w:]+ (\w+)\()");
  std::vector<std::string> methods;
  for (auto& header : std::filesystem::directory_iterator("src/analytics/events")) {
    if (header.path().extension() != ".hpp" || header.path().stem() == "EventPipeline") continue;
    const auto text = engine::ReadFile(header.path()).value_or("");
    const auto shown = text.substr(0, text.find(" private:"));
    for (std::sregex_iterator at(shown.begin(), shown.end(), method), end; at != end; ++at) methods.push_back((*at)[1]);
  }
  std::ranges::sort(methods);
  methods.erase(std::ranges::unique(methods).begin(), methods.end());
  return methods;
}
static bool IsListOfNames(const std::string& path) {
  return path.starts_with("src/analytics/events/") || path.starts_with("src/analytics/providers/");
}
static std::set<std::string> WordsOfSources() {
  static const std::regex word(R"(\w+)");
  std::set<std::string> words;
  for (auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    if (!entry.is_regular_file() || IsListOfNames(entry.path())) continue;
    const auto text = engine::ReadFile(entry.path()).value_or("");
    for (std::sregex_iterator at(text.begin(), text.end(), word), end; at != end; ++at) words.insert(at->str());
  }
  return words;
}
static void PrintMissing(const Entries& entries) {
  const auto words = WordsOfSources();
  std::set<std::string> sent;
  for (auto& entry : entries) sent.insert(entry.method);
  for (auto& method : ReportingMethods())
    if (!words.contains(method))
      fmt::print("{:45} no source calls it\n", method);
    else if (!sent.contains(method))
      fmt::print("{:45} sent nothing\n", method);
}
}

COMMAND(events, "events [WORD | missing] [--data FOLDER]",
        "what the game reported, and what each service was told of it; or which reports are missing") {
  if (const auto folder = arguments.Option("--data"); !folder.empty()) engine::SetDataFolder(folder);
  auto entries = services::EventJournal::Read(engine::DataFolder());
  const std::string word = arguments.Count() ? arguments[0] : "";
  if (word == "missing") return tools::PrintMissing(entries), 0;
  tools::AddMakersEvents(entries);
  std::ranges::stable_sort(entries, {}, &services::JournalEntry::time);
  for (auto& entry : entries)
    if (const auto line = tools::LineOf(entry).dump(); line.find(word) != line.npos) std::cout << line << "\n";
  return 0;
}
