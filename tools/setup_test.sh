#!/usr/bin/env bash
# A project that was copied or moved builds its own sources, also when its build folder stands elsewhere.

setup=$(dirname "$(readlink -f "$0")")/setup.sh
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
cd "$work"

mkdir -p old/tools old/node_modules
echo '{}' >old/package.json
touch old/node_modules  # newer than package.json, so that npm is not called
echo cmake >old/tools/packages.txt
cat >old/CMakeLists.txt <<'END'
cmake_minimum_required(VERSION 3.25)
project(place LANGUAGES NONE)
add_custom_target(tell COMMAND ${CMAKE_COMMAND} -E touch ${PROJECT_SOURCE_DIR}/built VERBATIM)
END

# builds FOLDER [BUILD_FOLDER]
builds() {
  rm -f ./*/built
  (cd "$1" && BUILD_FOLDER=${2:-} BUILD_OPTIONS='' && . "$setup" && build_all tell) || exit 1
  if [ "$(echo ./*/built)" != "./$1/built" ]; then echo "$1 has built $(echo ./*/built)"; exit 1; fi
}

builds old
cp -a old copy
builds copy
mv old "Ann's client"
builds "Ann's client"
builds copy "$work/elsewhere"
builds "Ann's client" "$work/elsewhere"
mv elsewhere further
builds "Ann's client" "$work/further"
