#pragma once
#include <string>
#include <string_view>

// UTF-8 texts by the rules of Unicode.
namespace base {
std::u32string ToCharacters(std::string_view utf8);  // damaged bytes become U+FFFD
std::string ToUtf8(std::u32string_view characters);
std::string Composed(std::string_view text);  // letters and their marks as one character (NFC)
std::string Upper(std::string_view text);
bool IsLetter(char32_t character);
bool IsPlainLetterOrDigit(char32_t character);  // no marks, modifiers, title case or Roman numerals
std::string Trimmed(std::string_view text);     // without white space at both ends
size_t Utf16Length(std::string_view text);
std::string CutToUtf16(std::string_view text, size_t limit);  // never inside a character

struct CultureFacts {
  std::string name, language, group, decimal;  // "English (United States)", "English", how numbers are written
  std::string currency;                        // "USD"; empty for a culture without a country
};
CultureFacts FactsOf(const std::string& cultureCode);
}
