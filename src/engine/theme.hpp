#pragma once
#include <map>

#include "engine/fields.hpp"

// The look of the whole game: assets/theme.txt. Templates use its names, never bare colours.
namespace engine {
struct Color {
  uint8_t r = 255, g = 255, b = 255, a = 0;
  bool operator==(const Color&) const = default;
};
inline constexpr Color kWhite{255, 255, 255, 255};
Color Mixed(Color a, Color b, float t);

struct Art {
  std::string name;  // of a picture in assets/art
  bool operator==(const Art&) const = default;
};
// Text with tags: <brass>350</> takes a colour, <small>..</> a text style, <coin> is a picture.
struct Rich : std::string {
  using std::string::string;
  Rich(std::string text = {}) : std::string(std::move(text)) {}
};
ENUMERATION(Align, Left, Center, Right)

struct TextStyle {
  std::string font;
  float size = 30, outline = 0, spacing = 0;
  Color color, low, outlineColor;  // low: towards the foot of the letters
  void ListFields(FieldList& list);
};
struct Surface {
  Color top, bottom, border, borderLow, line, glow;
  float radius = 0, width = 0, shadow = 0, inset = 0;
  std::string grain;
  void ListFields(FieldList& list);
};

struct Theme {
  std::map<std::string, Color> colors;
  std::map<std::string, TextStyle> texts;
  std::map<std::string, Surface> surfaces;
  std::map<std::string, float> numbers;
};
Theme& TheTheme();
void ReadTheme();                                               // again
std::string ArtFile(const std::string& name);                   // empty: there is none
void AddArt(const std::string& name, const std::string& file);  // drawings that came later
std::vector<std::string> ArtNames();

bool FindColor(const std::string& text, Color& x);  // a name of the theme, #rrggbb or #rrggbbaa
std::string Read(const std::string& text, Color& x);
std::string Read(const std::string& text, Art& x);
std::string Read(const std::string& text, Rich& x);
std::string Read(const std::string& text, const TextStyle*& x);
std::string Read(const std::string& text, const Surface*& x);
}
