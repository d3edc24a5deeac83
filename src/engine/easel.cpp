#include "engine/easel.hpp"

namespace engine {
// How many commands from the first one are the same as in the last frame, outside of groups and clips.
size_t Easel::RestingPart(const std::vector<DrawCommand>& commands) const {
  size_t end = 0;
  int groups = 0;
  bool clipped = false;
  for (size_t i = 0; i < commands.size() && i < shown.size() && commands[i] == shown[i]; ++i) {
    const DrawCommand& c = commands[i];
    if (c.kind == DrawCommand::Begin) ++groups;
    if (c.kind == DrawCommand::End) --groups;
    if (c.kind == DrawCommand::Clip) clipped = c.clip != PixelBox();
    if (!groups && !clipped) end = i + 1;
  }
  return end;
}

bool Easel::Show(const DrawList& list) {
  const auto& commands = list.commands;
  if (std::exchange(size, Size()) != size || list.dropped) Forget();
  const size_t same = RestingPart(commands);
  if (same == commands.size() && commands.size() == shown.size() && !shown.empty()) return false;

  constexpr size_t kWorthKeeping = 12;
  rested = same == resting ? rested + 1 : 0;
  resting = same;
  const bool kept =
      !layer.empty() && layer.size() <= commands.size() && std::equal(layer.begin(), layer.end(), commands.begin());
  const bool better = rested > 2 && same >= kWorthKeeping && (!kept || same > layer.size() + kWorthKeeping);
  size_t from = 0;
  if (kept) {
    ShowLayer();
    from = layer.size();
  } else {
    Start();
  }
  if (better) {
    Run(list, from, same);
    KeepLayer();
    layer.assign(commands.begin(), commands.begin() + std::ptrdiff_t(same));
    from = same;
  }
  Run(list, from, commands.size());
  Present();
  shown = commands;
  return true;
}
}
