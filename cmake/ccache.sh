#!/bin/sh
# The compiler's cache would take the shared headers for unchanged while it finds them compiled already.
for word; do case $word in *.gch) rm -f "$word" ;; esac; done
exec ccache "$@"
