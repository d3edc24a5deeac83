#pragma once
#include <array>
#include <string>
#include <vector>

namespace engine {
struct Device {
  const char* name;
  int width, height;           // in pixels
  std::array<float, 4> inset;  // taken by notches: left, top, right, bottom
  float millimetres;           // how high the picture is
};
// The screens that everything must look right on.
inline constexpr Device kDevices[] = {{"1920x1080", 1920, 1080, {}, 70},
                                      {"2400x1080", 2400, 1080, {132, 0, 0, 0}, 70},
                                      {"2048x1536", 2048, 1536, {}, 148}};

// Shows a view with its samples, as a picture of it would be; the root is yours to destroy.
class Object;
Object& ShowSample(const std::string& view);

// Texts that are cut off, what leaves the safe area, buttons that are covered or too small for a thumb: a line each.
std::vector<std::string> CheckLayout(const std::string& only = {});
}
