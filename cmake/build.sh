# Shared by play and test: installs missing packages, then builds.

root=$(cd "$(dirname "$0")" && pwd)

programs="clang++-16:clang-16 mold:mold ccache:ccache ninja:ninja-build cmake:cmake
  clang-format-14:clang-format-14 pkg-config:pkg-config npm:npm"
packages="libclang-rt-16-dev libsdl2-dev libbox2d-dev libopenal-dev libvorbis-dev libfreetype-dev
  libharfbuzz-dev libutf8proc-dev libunibreak-dev libimgui-dev nlohmann-json3-dev
  libsqlite3-dev libenet-dev libcpp-httplib-dev libssl-dev libsodium-dev librsvg2-dev libpng-dev libfmt-dev libpcre2-dev
  libgtest-dev libgmock-dev libbenchmark-dev libgles-dev libegl-dev libgl1-mesa-dri"

install_missing() {
  missing=
  for pair in $programs; do
    command -v "${pair%%:*}" >/dev/null || missing="$missing ${pair#*:}"
  done
  for package in $packages; do
    [ -e "/var/lib/dpkg/info/$package.list" ] || [ -e "/var/lib/dpkg/info/$package:$arch.list" ] ||
      missing="$missing $package"
  done
  [ -n "$missing" ] || return 0

  echo "Installing what the build needs, once; this takes some minutes:$missing"
  sudo=
  [ "$(id -u)" = 0 ] || sudo=sudo
  log=$(mktemp)
  # If another program is installing packages, the update fails, but the lists are fresh anyway.
  { $sudo apt-get update
    $sudo env DEBIAN_FRONTEND=noninteractive \
      apt-get -o DPkg::Lock::Timeout=300 install -y --no-install-recommends $missing
  } >"$log" </dev/null 2>&1 || { tail -n 20 "$log"; echo "The installation failed."; exit 1; }
  rm -f "$log"
}

# Prints the compilers' messages and, on a terminal, the progress. Silent if nothing was built.
show_build() {
  wipe=
  while IFS= read -r line; do
    case $line in
      "ninja: no work to do." | *"Re-checking globbed directories"*) ;;
      \[[0-9]*/[0-9]*\]*)
        if [ -t 1 ]; then
          wipe='\r\033[K'
          printf "${wipe}Building %s]" "${line%%]*}"
        fi ;;
      *)
        printf "$wipe%s\n" "$line"
        [ "$line" != "The build failed." ] || return 1 ;;
    esac
  done
  printf "$wipe"
}

# build PRESET [TARGET...]
build() {
  folder=$root/build/$1
  if [ ! "$folder/build.ninja" -nt "$root/CMakePresets.json" ]; then
    echo "Preparing the $1 build. The first one takes some minutes."
    (cd "$root" && cmake --preset "$1" >/dev/null) || exit 1
  fi
  shift
  { cmake --build "$folder" ${1:+--target "$@"} 2>&1 || echo "The build failed."; } | show_build ||
    exit 1
}

arch=$(dpkg --print-architecture)
install_missing
