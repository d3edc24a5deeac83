#pragma once
#include "base/archive.hpp"

namespace cribbage {
// Names and numbers are both stored and sent: never change them.
ENUMERATION(AvatarId, Default, Male, Female, PegsBlue, PegBlueFace, Desert, Hills, Mountain, RedStar, Skunk)
ENUMERATION(FrameId, DefaultBasicWhite, BasicBlue, BasicRed, BasicGreen, BasicOrange, BasicPink, RedBanner, Skunk)

// A player's picture and the frame around it. Read from names or numbers; what is unknown is the first one.
struct PlayerPortrait {
  cribbage::AvatarId AvatarId{};
  cribbage::FrameId FrameId{};
  PlayerPortrait() = default;
  PlayerPortrait(cribbage::AvatarId avatar, cribbage::FrameId frame) : AvatarId(avatar), FrameId(frame) {}
  PlayerPortrait(std::string_view avatar, std::string_view frame)
      : AvatarId(Read<cribbage::AvatarId>(avatar)), FrameId(Read<cribbage::FrameId>(frame)) {}
  bool operator==(const PlayerPortrait&) const = default;
  void Fields(Archive& a) { Member(a, "AvatarId", AvatarId), Member(a, "FrameId", FrameId); }

 private:
  template <class E>
  static E Read(std::string_view text) {
    E value{};
    if (TryParse(text, E{}, value)) return value;
    int number = 0;
    const auto end = text.data() + text.size();
    if (const auto read = std::from_chars(text.data(), end, number); read.ec != std::errc() || read.ptr != end)
      return {};
    return IsMember(E(number)) ? E(number) : E{};
  }
  template <class E>
  static void Member(Archive& a, const char* name, E& value) {
    if (!a.Reading()) return a(name, value);
    Json read;
    a(name, read);
    value = Read<E>(read.is_string() ? read.get_ref<const std::string&>() : read.dump());
  }
};
}
