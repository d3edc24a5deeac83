#!/usr/bin/env bash
# The developer's commands: ./tool lists them.
set -eu
cd "$(dirname "$0")"
tools/build.sh release tool
exec build/release/tool "$@"
