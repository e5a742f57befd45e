#!/bin/sh
# The compiler's cache. It would take the shared headers for unchanged while it finds them compiled already, and read
# their 90 MB again for each file; a checksum beside them is enough.
for word; do case $word in *.gch) headers=$word; rm -f "$word" ;; esac; done
export CCACHE_PCH_EXTSUM=true CCACHE_DEPEND=true
[ "$headers" ] || exec ccache "$@"
ccache "$@" && sha1sum <"$headers" >"$headers.sum"
