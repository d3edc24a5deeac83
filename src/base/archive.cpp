#include "base/archive.hpp"

#include <charconv>

namespace base {
struct SavedTypes {
  std::unordered_map<std::type_index, const char*> names;
  std::unordered_map<std::string_view, SavedMaker> makers;
};
static SavedTypes& TypesSaved() {
  static SavedTypes types;
  return types;
}
bool RegisterSaved(const std::type_info& type, const char* name, SavedMaker make) {
  TypesSaved().names[type] = name;
  return TypesSaved().makers.emplace(name, make).second;
}
const char* SavedName(const Saved& object) {
  auto found = TypesSaved().names.find(typeid(object));
  return found == TypesSaved().names.end() ? nullptr : found->second;
}
SavedMaker MakerOf(std::string_view name) {
  auto found = TypesSaved().makers.find(name);
  return found == TypesSaved().makers.end() ? nullptr : found->second;
}

void Archive::Problem(std::string_view what) {
  if (problems.size() < 20) problems.push_back(fmt::format("{}: {}", path.empty() ? "/" : path, what));
}
bool Archive::Wrong(const Json& from, const char* wanted) {
  Problem(fmt::format("{} instead of {}", from.type_name(), wanted));
  return false;
}

const Json* Archive::Find(const char* name) {
  if (!in->is_object()) return nullptr;
  auto& members = in->get_ref<const Json::object_t&>();
  for (size_t n = members.size(), k = 0, i = hint; k < n; ++k, ++i) {
    if (i >= n) i = 0;
    auto& member = members.begin()[static_cast<std::ptrdiff_t>(i)];
    if (member.first != name) continue;
    hint = i + 1;
    return &member.second;
  }
  return nullptr;
}

void Archive::Separate() {
  if (!std::exchange(fresh, false)) out->push_back(',');
  if (form.indent) out->append("\n").append(static_cast<size_t>(depth) * 2, ' ');
}
void Archive::Open(char bracket) {
  out->push_back(bracket);
  fresh = true;
  ++depth;
}
void Archive::Close(char bracket) {
  --depth;
  if (form.indent && !fresh) out->append("\n").append(static_cast<size_t>(depth) * 2, ' ');
  out->push_back(bracket);
  fresh = false;
}
void Archive::Key(const char* name) {
  Separate();
  out->append("\"").append(name).append(form.indent ? "\": " : "\":");
}
void Archive::Key(const std::string& name) {
  Separate();
  PutText(name);
  out->append(form.indent ? ": " : ":");
}

void Archive::PutText(std::string_view text) {
  const bool plain =
      std::all_of(text.begin(), text.end(), [](char c) { return c >= ' ' && c < 127 && c != '"' && c != '\\'; });
  if (plain)
    out->append("\"").append(text).append("\"");
  else
    out->append(Json(text).dump(-1, ' ', false, Json::error_handler_t::replace));
}
template <class N>
static void AppendNumber(std::string& out, N value) {
  char digits[32];
  out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}
void Archive::PutNumber(int64_t value) { AppendNumber(*out, value); }
void Archive::PutNumber(uint64_t value) { AppendNumber(*out, value); }
void Archive::PutNumber(double value) {
  if (!std::isfinite(value)) return void(out->append("null"));
  const size_t start = out->size();
  AppendNumber(*out, value);
  // A real number stays one when it is read back.
  if (out->find_first_of(".e", start) == out->npos) out->append(".0");
}
void Archive::PutJson(const Json& value) { out->append(value.dump(-1, ' ', false, Json::error_handler_t::replace)); }
}
