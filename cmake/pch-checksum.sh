#!/usr/bin/env bash
# Compiler launcher for precompiled headers. They differ from one compilation to the next and hold absolute paths. Beside each one this writes
# a checksum of its text, which ccache uses in its place: files compiled with it are found again after a change of branch and in other checkouts.
set -eu -o pipefail
compile=("$@")
preprocess=("$1" -E -P -dD)
shift
while [ $# -gt 0 ]; do
    case $1 in
    -o) output=$2; shift ;;
    -I* | -D* | -O* | -std=* | -fsanitize=*) preprocess+=("$1") ;;
    esac
    shift
done
rm -f "$output" # or g++ would read the old one
"${compile[@]}"
case $output in *.gch | *.pch) ;; *) exit 0 ;; esac
"${preprocess[@]}" -w -x c++ "${output%.*}" | sed "s|${0%/cmake/*}||g" | sha1sum > "$output.sum"
