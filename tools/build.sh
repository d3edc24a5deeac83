#!/usr/bin/env bash
# build.sh PRESET TARGET...: installs what is missing, then builds. Speaks only when something is wrong.
set -u
cd "$(dirname "$0")/.." || exit 1
preset=$1
shift

packages="git clang-16 clang-format-16 libclang-rt-16-dev lld-16 mold ccache ninja-build cmake pkg-config
  libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev libegl1 libgl1 libgles2 libgl1-mesa-dri librsvg2-bin
  nlohmann-json3-dev libfmt-dev libsqlite3-dev zlib1g-dev liblzf-dev libasio-dev libcurl4-openssl-dev libicu-dev
  libgtest-dev libgmock-dev fonts-lato fonts-quicksand fonts-vollkorn fonts-dejavu-core fonts-noto-color-emoji python3 python3-fonttools"

fail() {
  echo "$1" >&2
  [ -s "${2:-}" ] && tail -n 40 "$2" >&2
  exit 1
}

missing=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $packages 2>/dev/null | awk '$2 == "installed" { print $1 }' |
  sort | comm -13 - <(tr -s ' \n' '\n' <<<"$packages" | sed '/^$/d' | sort) | tr '\n' ' ')
mkdir -p build
if [ -n "$missing" ]; then
  sudo=
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || fail "These packages are missing and only root can install them: $missing"
    sudo=sudo
  fi
  echo "Installing what is missing: $missing" >&2
  $sudo apt-get update -qq >build/install.log 2>&1 || fail "The package lists can't be fetched: is there a network?" build/install.log
  $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >>build/install.log 2>&1 ||
    fail "Some packages can't be installed." build/install.log
fi

log=build/$preset.log
if [ ! -f "build/$preset/build.ninja" ]; then
  cmake --preset "$preset" >"$log" 2>&1 || fail "The build can't be set up." "$log"
fi
ninja -C "build/$preset" "$@" >"$log" 2>&1 || fail "The build failed; all of it is in $log." "$log"
