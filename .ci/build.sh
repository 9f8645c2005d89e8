# Sourced by ./play and ./test: packages, configuration, build. Sets $build.
missing=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $(cat .ci/packages) 2>/dev/null | awk '$2 == "installed" { print $1 }' | sort |
    comm -13 - <(sort .ci/packages) | tr '\n' ' ')
if [ -n "$missing" ]; then
    echo "Installing: $missing"
    as_root=; [ "$(id -u)" = 0 ] || as_root=sudo
    $as_root apt-get update -q && DEBIAN_FRONTEND=noninteractive $as_root apt-get install -y -q --no-install-recommends $missing ||
        { echo "Some packages could not be installed; install them by hand: $missing" >&2; exit 1; }
fi

make() {    # folder, target, options
    mkdir -p "$1"
    [ -f "$1/build.ninja" ] || cmake -S . -B "$1" -G Ninja $3 > "$1/configure.log" 2>&1 || { cat "$1/configure.log" >&2; rm -f "$1/build.ninja"; exit 1; }
    ninja -C "$1" --quiet "$2" || exit 1
}
build=build
if [ "${sanitize:-}" ]; then
    make build content ""
    build=build-sanitize
    make "$build" all "-DSANITIZE=ON -DCONTENT_FROM=build"
else
    make "$build" all ""
fi
