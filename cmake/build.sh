#!/usr/bin/env bash
# Builds the project; on a new Debian machine it installs first what is missing.
# cmake/build.sh release|debug|checked|threads [target...]
set -euo pipefail
cd "$(dirname "$0")/.."
preset=$1
shift

packages=(
  g++ cmake ninja-build pkg-config
  libfreetype-dev libfontconfig-dev libcairo2-dev libpng-dev libjpeg-dev libxcb1-dev libxcb-shm0-dev
  libxcb-xkb-dev libxkbcommon-x11-dev
  libgtest-dev libgmock-dev libbenchmark-dev libboost-dev xvfb xauth xdotool
  fonts-dejavu-core fonts-dejavu-extra fonts-wqy-microhei
)
missing=()
for package in "${packages[@]}"; do
  [[ $(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null) == installed ]] || missing+=("$package")
done
if ((${#missing[@]})); then
  echo "Missing packages: ${missing[*]}"
  root=()
  ((EUID)) && root=(sudo)
  "${root[@]}" apt-get update -q
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends "${missing[@]}"
fi

# What was configured before the project's folder was renamed or moved doesn't fit any more.
fresh=()
cache=build/$preset/CMakeCache.txt
[[ ! -f $cache || $(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache") -ef . ]] || fresh=(--fresh)
cmake "${fresh[@]}" --preset "$preset"
cmake --build --preset "$preset" ${@:+--target "$@"}
