# Sourced by ./play and ./check: installs what is missing, and builds.

here=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)
export ASAN_SYMBOLIZER_PATH=/usr/lib/llvm-19/bin/llvm-symbolizer
export LSAN_OPTIONS="suppressions='$here/tests/support/foreign_leaks.supp':print_suppressions=0"

packages=(
  clang-19 llvm-19 libclang-rt-19-dev mold ccache ninja-build cmake pkg-config
  libbullet-dev librecast-dev libsdl2-dev libgl-dev libegl-dev libgl1-mesa-dri
  libfreetype-dev libstb-dev zlib1g-dev libcurl4-openssl-dev libssl-dev libutf8proc-dev libsqlite3-dev
  libgtest-dev libgmock-dev
  fonts-roboto-unhinted fonts-materialdesignicons-webfont fonts-droid-fallback)

install_packages() {
  local missing=() package
  for package in "${packages[@]}"; do
    [ "$(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  local root=()
  [ "$(id -u)" -eq 0 ] || root=(sudo)
  if command -v apt-get >/dev/null && { [ ${#root[@]} -eq 0 ] || command -v sudo >/dev/null; }; then
    echo "Installing ${missing[*]}" >&2
    "${root[@]}" apt-get update -qq &&
      "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null &&
      return
  fi
  printf '%s\n' "Packages are missing. On Debian, somebody who may install them must run:" \
    "  apt-get update && apt-get install --no-install-recommends ${missing[*]}" >&2
  return 1
}

# On a terminal, the builder's last line stands in one place; all of them go into the log.
follow() {
  if [ ! -t 2 ]; then cat >>"$1"; return; fi
  tee -a "$1" | while IFS= read -r line; do
    [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]] && printf '\rBuilding: %s of %s\033[K' "${BASH_REMATCH[1]}" "${BASH_REMATCH[2]}" >&2
  done
  printf '\r\033[K' >&2
}

# build FLAVOUR TARGET...: what changed, quietly; the compiler's words only when it fails.
build() {
  local flavour=$1
  shift
  install_packages || return
  # One cache for all work trees: the paths in it are relative to each.
  export CCACHE_BASEDIR=$here CCACHE_NOHASHDIR=1 CCACHE_MAXSIZE=${CCACHE_MAXSIZE:-20G}
  export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
  local folder=$here/build/$flavour log status
  # A checkout that was moved or copied would go on building the sources at the old place.
  [ ! -f "$folder/CMakeCache.txt" ] || grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$here" "$folder/CMakeCache.txt" || rm -rf "$folder"
  log=$(mktemp)
  {
    { [ -f "$folder/build.ninja" ] || cmake -S "$here" -B "$folder" -G Ninja -DFLAVOUR="$flavour" \
      -DCMAKE_CXX_COMPILER=clang++-19 -DCMAKE_CXX_COMPILER_LAUNCHER=ccache; } &&
      ninja -C "$folder" -k 0 ${JOBS:+-j "$JOBS"} "$@"
  } 2>&1 | follow "$log"
  status=${PIPESTATUS[0]}
  # Each change of a core header leaves a precompiled copy behind: those that nobody used for two weeks go.
  if [ -d "$folder/headers" ]; then
    touch "$folder/headers"
    find "$folder/headers/.." -mindepth 1 -maxdepth 1 -mtime +14 -exec rm -rf {} +
  fi
  [ "$status" -eq 0 ] || grep -v '^\[[0-9]*/[0-9]*\] \|^ccache ' "$log" >&2
  rm -f "$log"
  return "$status"
}

# test_programs [TEXT]: the names of the test programs, or of those that hold the text.
test_programs() {
  (cd "$here/tests" && find . -name '*.cpp' -not -path './support/*' -printf '%h\n') |
    sort -u | sed 's|^\.|test|; s|/|-|g' | grep -F -- "${1:-test}"
}
