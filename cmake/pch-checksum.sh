#!/usr/bin/env bash
# Compiler launcher for clang's precompiled headers. They hold absolute paths, so each checkout builds its own. Beside each one this writes a
# checksum of its text, which ccache uses in its place: files compiled with it can then be shared between checkouts.
set -eu -o pipefail
"$@"
preprocess=("$1" -E -P -dD)
shift
while [ $# -gt 0 ]; do
    case $1 in
    -o) output=$2; shift ;;
    -I* | -D* | -O* | -std=* | -fsanitize=*) preprocess+=("$1") ;;
    esac
    shift
done
"${preprocess[@]}" -w -x c++ "${output%.pch}" | sed "s|${0%/cmake/*}||g" | sha1sum > "$output.sum"
