# Sourced by ./play and ./test: installs packages, configures, and builds $target. Sets $build. In CI, warnings are errors. CXX chooses
# another compiler than clang++.
missing=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $(cat .ci/packages) 2>/dev/null | awk '$2 == "installed" { print $1 }' | sort |
    comm -13 - <(sort .ci/packages) | tr '\n' ' ')
if [ -n "$missing" ]; then
    echo "Installing: $missing"
    as_root=; [ "$(id -u)" = 0 ] || as_root=sudo
    $as_root apt-get update -q && DEBIAN_FRONTEND=noninteractive $as_root apt-get install -y -q --no-install-recommends $missing ||
        { echo "Some packages could not be installed; install them by hand: $missing" >&2; exit 1; }
fi

set -o pipefail     # only from here on: dpkg-query fails for a package that this machine has never seen
make() {    # preset, folder, target
    mkdir -p "$2"
    local cache=$2/CMakeCache.txt old settings first= configure=(--preset "$1" --fresh ${CI:+-DWERROR=ON} ${CXX:+-DCMAKE_CXX_COMPILER="$CXX"})
    if ! [ -f "$2/build.ninja" ] || ! grep -q "^CMAKE_CXX_COMPILER:.*[=/]${CXX:-.*}\$" "$cache"; then
        first=yes
    elif old=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache") && ! [ "$old" -ef . ]; then
        # This folder was moved or copied, and Ninja would build in the old one. The chosen settings are kept.
        first=yes configure=(-S . -B "$2")
        rm -rf "$2"/{build.ninja,.ninja_*,CMakeFiles}
        settings=$(< "$cache")
        printf '%s\n' "${settings//"$old"/"$PWD"}" > "$cache"
    fi
    [ -z "$first" ] || cmake "${configure[@]}" > "$2/configure.log" 2>&1 ||
        { cat "$2/configure.log" >&2; rm -f "$2/build.ninja"; exit 1; }
    echo "Building $3 in $2/ (the first time takes some minutes)"
    if [ -t 1 ]; then
        (cd "$2" && NINJA_STATUS='[%f/%t] ' ninja "$3") || exit 1
    else    # every 50th step is enough for a log
        ninja -C "$2" "$3" | awk '/^\[[0-9]+\/[0-9]+\]/ && ++steps % 50 { next } { print; fflush() }' || exit 1
    fi
    [ -z "$first" ] || cmake "$2" >> "$2/configure.log" # finds the headers that the first build has generated
}
build=build
if [ "${sanitize:-}" ]; then
    make default build content
    build=build-sanitize
    CXX= make sanitize "$build" "$target"
else
    make default "$build" "$target"
fi
