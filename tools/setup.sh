# What ./play and ./test do first: install what is missing, build, and make the data. What is done is skipped at once.
# Sourced, with the project's folder as the present one.

set -euo pipefail
build=${BUILD_FOLDER:-build}

say() { printf '%s\n' "$*"; }
stop() { printf '%s\n' "$*" >&2; exit 1; }

# Why a step failed, in one sentence, when it is one of the usual reasons.
explain() {
  local free
  free=$(df --output=avail -k . | tail -n 1)
  if [ "$free" -lt 200000 ]; then stop "The disk is full: this needs some 2 GB, and $((free / 1024)) MB are left."; fi
  [ -w . ] || stop "This folder cannot be written by $(id -un): $PWD"
  stop "$1"
}

# The folders of the last build, as CMake has noted them: HOME_DIRECTORY is the project's, CACHEFILE_DIR the build's.
noted() { sed -n "s/^CMAKE_$1:INTERNAL=//p" "$build/CMakeCache.txt"; }

# A folder that was moved or copied is prepared anew, or it would build the sources of the old place. Its packages
# are checked again, since it may come from another computer.
leave_old_place() {
  if [ ! -f "$build/CMakeCache.txt" ]; then return; fi
  if [ "$(noted HOME_DIRECTORY)" -ef . ] && [ "$(noted CACHEFILE_DIR)" -ef "$build" ]; then return; fi
  rm -f "$build/build.ninja" "$build/set-up/packages"
}

install_packages() {
  local wanted missing stamp as_root=
  stamp=$build/set-up/packages
  if [ -f "$stamp" ] && cmp -s tools/packages.txt "$stamp"; then return; fi
  command -v apt-get >/dev/null || stop "This needs Debian 12 or a system like it: there is no apt-get here."
  wanted=$(grep -v '^#' tools/packages.txt | awk 'NF { print $1 }')
  # Node.js may have been installed otherwise than by Debian.
  if command -v npm >/dev/null; then wanted=$(grep -vx npm <<<"$wanted"); fi
  missing=$(for package in $wanted; do
    [ "$(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || printf '%s ' "$package"
  done)
  if [ -n "$missing" ]; then
    if [ "$(id -u)" != 0 ]; then
      command -v sudo >/dev/null || stop "Some packages of Debian are missing, and only an administrator can install them:
run this once as root, or install sudo. Missing: $missing"
      as_root=sudo
    fi
    say "Installing $(wc -w <<<"$missing") packages of Debian ..."
    $as_root env DEBIAN_FRONTEND=noninteractive sh -c '
      apt-get -q -o DPkg::Lock::Timeout=300 update &&
      apt-get -q -y -o DPkg::Lock::Timeout=300 install --no-install-recommends "$@"' sh $missing \
      >"$build/set-up/install.log" 2>&1 ||
      { tail -n 3 "$build/set-up/install.log" >&2; explain "Debian's packages could not be installed; see $build/set-up/install.log."; }
  fi
  cp tools/packages.txt "$stamp"
}

install_symbols() {
  if [ -d node_modules ] && [ ! package.json -nt node_modules ]; then return; fi
  say "Installing the symbols that pictures are made of ..."
  npm install --no-package-lock --no-audit --no-fund --ignore-scripts >"$build/set-up/npm.log" 2>&1 ||
    { tail -n 3 "$build/set-up/npm.log" >&2; explain "The npm packages could not be installed; see $build/set-up/npm.log."; }
  touch node_modules
}

# Shows how far the build is, in one line, and whatever else it says, such as a compiler's error.
progress() {
  local line
  while IFS= read -r line; do
    case $line in
      "ninja: Entering directory"* | "ninja: no work to do."* | *"Re-checking globbed directories"*) ;;
      "Building: "*) if [ -t 1 ]; then printf '\r%s\033[K' "${line%% | *}"; fi ;;
      *) if [ -t 1 ]; then printf '\r\033[K'; fi; say "$line" ;;
    esac
  done
  if [ -t 1 ]; then printf '\r\033[K'; fi
}

# build_all TARGET...: with nothing to do it takes a moment.
build_all() {
  if [ ! -f "$build/build.ninja" ]; then
    say "Preparing the build ..."
    cmake --fresh -G Ninja -B "$build" ${BUILD_OPTIONS:-} >"$build/set-up/cmake.log" 2>&1 ||
      { grep -A 4 'CMake Error' "$build/set-up/cmake.log" >&2; explain "The build could not be prepared; see $build/set-up/cmake.log."; }
  fi
  NINJA_STATUS='Building: %f of %t parts | ' ninja -C "$build" "$@" 2>&1 | progress ||
    explain "The build failed: what stopped it stands above."
}

mkdir -p "$build/set-up" 2>/dev/null || explain "The folder $build cannot be made."
leave_old_place
install_packages
install_symbols
