#!/bin/sh
# The compiler's cache. It would take the shared headers for unchanged while it finds them compiled already, and their
# 90 MB differ from folder to folder: a checksum of their text stands for them.
text() {
  left=$#
  while [ $left -gt 0 ]; do
    word=$1 left=$((left - 1))
    shift
    if [ "$word" = -o ]; then shift; left=$((left - 1)); else set -- "$@" "$word"; fi
  done
  "$@" -E -P
}
export CCACHE_PCH_EXTSUM=true
# CCACHE_DEPEND is quicker, but with a space in the folder's name the cache would keep full names of headers: a copy
# would look for its changes in the old folder.
case $CCACHE_BASEDIR in *" "*) ;; *) export CCACHE_DEPEND=true ;; esac
for word; do case $word in *.gch) headers=$word ;; esac; done
if [ "$headers" ]; then
  rm -f "$headers"
  text "$@" | sha1sum >"$headers.sum"
fi
exec ccache "$@"
