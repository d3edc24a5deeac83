#include "engine/bidi.hpp"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/ushape.h>

#include <algorithm>
#include <memory>

namespace engine {
bool RunsBackwards(std::u32string_view text) {
  return std::ranges::any_of(text, [](char32_t letter) {
    const auto direction = letter < 0x590 ? U_LEFT_TO_RIGHT : u_charDirection(UChar32(letter));
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
  });
}

std::vector<TextRun> RunsOf(std::u32string_view line) {
  constexpr char32_t kNeutral = 0xfffc;
  std::u16string units;  // one for each character, so that both count alike
  for (const char32_t letter : line) units += char16_t(letter > 0xffff ? kNeutral : letter);
  UErrorCode error = U_ZERO_ERROR;
  const std::unique_ptr<UBiDi, decltype(&ubidi_close)> rules(ubidi_open(), ubidi_close);
  ubidi_setPara(rules.get(), units.data(), int32_t(units.size()), 0, nullptr, &error);
  std::vector<TextRun> runs;
  for (int32_t i = 0, count = ubidi_countRuns(rules.get(), &error); U_SUCCESS(error) && i < count; ++i) {
    int32_t from = 0, length = 0;
    const bool backwards = ubidi_getVisualRun(rules.get(), i, &from, &length) == UBIDI_RTL;
    runs.push_back({size_t(from), size_t(from + length), backwards});
  }
  return U_SUCCESS(error) ? runs : std::vector<TextRun>{{0, line.size(), false}};
}

std::u32string Backwards(std::u32string_view run) {
  std::u32string turned;
  size_t end = run.size();
  for (size_t i = run.size(); i-- > 0;) {
    if (i > 0 && u_charType(UChar32(run[i])) == U_NON_SPACING_MARK) continue;
    turned += char32_t(u_charMirror(UChar32(run[i])));
    turned += run.substr(i + 1, end - i - 1);
    end = i;
  }
  return turned;
}

std::u32string Joined(std::u32string_view word) {
  if (std::ranges::none_of(word, [](char32_t letter) { return letter >= 0x600 && letter < 0x700; }))
    return std::u32string(word);
  const auto plain = icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(word.data()), int32_t(word.size()));
  icu::UnicodeString shaped;
  UErrorCode error = U_ZERO_ERROR;
  const int32_t room = plain.length() * 2;
  const int32_t length = u_shapeArabic(plain.getBuffer(), plain.length(), shaped.getBuffer(room), room,
                                       U_SHAPE_LETTERS_SHAPE | U_SHAPE_LENGTH_GROW_SHRINK, &error);
  shaped.releaseBuffer(U_SUCCESS(error) ? length : 0);
  if (U_FAILURE(error)) return std::u32string(word);
  std::u32string letters;
  for (int32_t i = 0; i < shaped.length(); i = shaped.moveIndex32(i, 1)) letters += char32_t(shaped.char32At(i));
  return letters;
}
}
