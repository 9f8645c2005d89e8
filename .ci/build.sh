# Sourced by ./play and ./test: packages, configuration, build. Sets $build.
missing=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $(cat .ci/packages) 2>/dev/null | awk '$2 == "installed" { print $1 }' | sort |
    comm -13 - <(sort .ci/packages) | tr '\n' ' ')
if [ -n "$missing" ]; then
    echo "Installing: $missing"
    as_root=; [ "$(id -u)" = 0 ] || as_root=sudo
    $as_root apt-get update -q && DEBIAN_FRONTEND=noninteractive $as_root apt-get install -y -q --no-install-recommends $missing ||
        { echo "Some packages could not be installed; install them by hand: $missing" >&2; exit 1; }
fi

build=build
options=
if [ "${sanitize:-}" ]; then build=build-sanitize; options=-DSANITIZE=ON; fi
mkdir -p "$build"
[ -f "$build/build.ninja" ] || cmake -S . -B "$build" -G Ninja $options > "$build/configure.log" 2>&1 || { cat "$build/configure.log" >&2; exit 1; }
ninja -C "$build" --quiet || exit 1
